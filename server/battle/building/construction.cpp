// Annexes are built on the plots around a centre, and demolished again.

#include "config/kinds.hpp"
#include "protocol/ls/build.hpp"
#include "server/battle/alliances/accounts.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/alliances/works.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/building/costs.hpp"
#include "server/battle/building/jobs.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/occasions.hpp"
#include "server/handlers.hpp"
#include "server/lobby/deeds.hpp"

namespace server {
namespace {

using kx::ls::protocol::army::BuildingListRes;
using kx::ls::protocol::army::CreateCommonBuildingReq;
using kx::ls::protocol::army::DestroyBuildingReq;
using kx::ls::protocol::build::BuildBuildingListReq;

// The place is the site's own plot, not the coordinates that the client sent.
struct Plot {
  Unit& centre;
  Vector2D place;
};

bool IsSamePlot(const Vector2D& a, const Vector2D& b) { return IsWithin(a, b, 1); }

// Searches the commander's own centres first, then those shared by the gang, and passes over a
// centre whose territory has no site. A place that matches no plot is refused as NotYours.
Plot OwnPlot(const Commander& commander, const Vector2D& place) {
  std::vector<Unit*> centres = CentresOf(commander);
  for (Unit* shared : GangCentresOf(commander)) centres.push_back(shared);
  for (const Unit* centre : centres) {
    const Site* site = commander.battle.ground.FindSite(centre->territory);
    if (!site) continue;
    for (const Vector2D& plot : site->plots) {
      if (IsSamePlot(plot, place)) return {InChargeOf(commander, centre->Id()), plot};
    }
  }
  throw Refusal(NotYours);
}

/// The annexes that stand at a centre or wait to be built there.
std::vector<WaitQueueBean> ListPlanned(const Unit& centre) {
  std::vector<WaitQueueBean> planned;
  // Standing annexes are written as building orders too, so that Construct can compare places and
  // count kinds in a single list.
  for (const Unit* annex : AnnexesOf(centre)) planned.push_back(OrderFor(*annex, MapObjState::Buiding));
  for (const WaitQueueBean& order : ListWaiting(centre)) {
    if (order.type == MapObjState::Buiding) planned.push_back(order);
  }
  return planned;
}

BuildingListRes::Data OfferBuildings(Commander& commander, const BuildBuildingListReq::Data& ask) {
  const Unit& centre = OwnOrShared(commander, ask.id);
  if (!centre.IsCentre()) throw Refusal(NotPossible);
  return {centre.Place(), AmountHeld(centre, Good::MONEY), AmountHeld(centre, Good::PEOPLE), MaterialsHeld(centre),
          ListBuildable(centre)};
}

// Makes its checks before Commission changes anything. The offers are worked out afresh here, so a
// kind that has no place at this centre is refused whatever the client was shown.
void Construct(Commander& commander, const CreateCommonBuildingReq::Data& ask) {
  const Plot plot = OwnPlot(commander, ask.pos);
  const kxio::List<CreateUnitInfo> offers = ListBuildable(plot.centre);
  const CreateUnitInfo* offer = std::ranges::find(offers, ask.type, &CreateUnitInfo::type);
  if (offer == offers.end() || !commander.battle.FindKind(ask.type)) throw Refusal(WrongPlace);
  // ListBuildable still lists kinds at a centre without a city, marked as cannot, so the city has
  // to be asked for separately.
  if (!CityOf(plot.centre)) throw Refusal(NoCity);
  if (!AreMet(offer->conditions)) throw Refusal(ConditionUnmet);
  const std::vector<WaitQueueBean> planned = ListPlanned(plot.centre);
  for (const WaitQueueBean& other : planned) {
    if (IsSamePlot(other.pos, plot.place)) throw Refusal(PlotTaken);
  }
  // Waiting orders count as well: with a maxnum of 2, one annex standing and one waiting make 2,
  // and a third is refused.
  if (std::ranges::count(planned, ask.type, &WaitQueueBean::weapType) >= offer->maxnum) throw Refusal(EnoughOfThatKind);
  // Can be dereferenced because the offer came from a level 1 row for this battle's prototype, the
  // same keys that are looked up here.
  const BuildingCost& cost = *FindCost(commander.battle, ask.type, 1);
  Commission(plot.centre, {{MapObjState::Buiding, ask.type, plot.place}, cost.costTime, PriceOf(cost)});
  // Noted after Commission, which throws when the work is refused, so that no expense is written
  // for work that never came about.
  NoteGangExpense(commander, plot.centre, GangExpense::Building, PriceOf(cost));
}

void CompleteConstruction(Unit& annex, const Process&) {
  annex.Refresh();
  // An annex without an owner is completed and announced all the same, but counts as nobody's
  // deed.
  if (Commander* owner = annex.Owner()) {
    Count(annex.battle.world, owner->role, Deed::Build, {1, annex.kind.id, annex.battle.id});
  }
  AnnounceDone(annex, BuildNews::Built);
}

void ClearPlot(Unit& annex) {
  if (Commander* owner = annex.Owner()) owner->NoteChange();
  annex.battle.Remove(annex);
}

void Demolish(Commander& commander, const DestroyBuildingReq::Data& ask) {
  constexpr int32_t USUAL_SECONDS = 15;  // where the table names none
  Unit& annex = InChargeOf(commander, ask.targetId);
  if (!annex.IsAnnex()) throw Refusal(NotPossible);
  if (!annex.cargo.IsEmpty()) throw Refusal(TroopsInside);
  const BuildingCost* cost = FindCost(commander.battle, annex.kind.id, annex.seen.level);
  // A row with 40 seconds gives 40; a missing row, or one with 0, gives 15.
  const int32_t seconds = cost && cost->buildDestroyTime > 0 ? cost->buildDestroyTime : USUAL_SECONDS;
  // Carries no price, so nothing is paid, yet the demolition takes a build queue of the centre or
  // waits for one like other work.
  Commission(CentreOf(annex), {OrderFor(annex, MapObjState::Destroying), seconds});
}

// Goes through a copy of the cargo, so that putting troops outside can't disturb the loop.
void CompleteDemolition(Unit& annex, const Process&) {
  // Those who went in meanwhile.
  for (const MapObjId& troop : annex.cargo.Copy()) annex.battle.PutOutside(*annex.battle.Find(troop), annex.Place());
  ClearPlot(annex);
  AnnounceDone(annex, BuildNews::Demolished);
}

const Feature construction = {
    On<BuildBuildingListReq, BuildingListRes>(OfferBuildings),
    On<CreateCommonBuildingReq>(Construct),
    WhenDone(MapObjState::Buiding, CompleteConstruction),
    // A building site that is given up or beaten leaves no ruin.
    When(ProcessCancelled, MapObjState::Buiding, [](Unit& site, const Process&) { ClearPlot(site); }),
    When(FiguresCounted,
         [](const Unit& unit, Figures& figures) {
           // Holds while the building bit is set, so an armed annex can't fire before it is
           // finished.
           if (unit.Is(MapObjState::Buiding)) figures.canAttack = false;
         }),
    On<DestroyBuildingReq>(Demolish),
    WhenDone(MapObjState::Destroying, CompleteDemolition),
};

}  // namespace
}  // namespace server
