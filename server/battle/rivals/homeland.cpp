// A rival's buildings and stocks.

#include "config/kinds.hpp"
#include "server/battle/building/costs.hpp"
#include "server/battle/building/jobs.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/economy/income.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/production/depots.hpp"
#include "server/battle/production/lines.hpp"
#include "server/battle/rivals/staff.hpp"
#include "server/battle/supply/rations.hpp"
#include "server/battle/supply/supplying.hpp"

namespace server {
namespace {

using namespace kx::ls::protocol::army;

/// One of each, in this order, where it has a place. Districts get the first ones only.
constexpr int32_t WANTED_ANNEXES[] = {Kind::STEELWORKS, Kind::OIL_WELL,     Kind::RUBBER_WORKS,
                                      Kind::GUN_TOWER,  Kind::NAVAL_BASE,   Kind::ARSENAL,
                                      Kind::BARRACKS,   Kind::SUPPLY_DEPOT, Kind::AIR_BASE};
// Counts from the front of the list above, so districts stop after NAVAL_BASE, and the rest, from
// ARSENAL on, go up at the capital alone. Reordering the list changes what districts build.
constexpr size_t WANTED_IN_DISTRICTS = 5;

/// Troops come first: so much has to be left when a building is paid.
bool CanSpare(const Unit& centre, const BuildingCost& cost) {
  constexpr int32_t MONEY_KEPT = 5000, STEEL_KEPT = 3000;
  Amounts price = PriceOf(cost);
  // The first level of a building that yields a good is exempt from the reserve, so that a poor
  // rival can still start his income. For others, a price of 1000 money is checked as 6000.
  if (!ProductOf(cost.buildingId) || cost.level > 1) {
    price.GetOrAdd(Good::MONEY) += MONEY_KEPT;
    price.GetOrAdd(Good::STEEL) += STEEL_KEPT;
  }
  return CanPay(centre, price);
}

// Null when the territory has no site or its plots are all taken. The result points into the
// site's own list, not to a copy.
const Vector2D* FindFreePlot(const Unit& centre) {
  const Site* site = centre.battle.ground.FindSite(centre.territory);
  if (!site) return nullptr;
  const std::vector<Unit*> annexes = AnnexesOf(centre);
  for (const Vector2D& plot : site->plots) {
    if (std::ranges::none_of(annexes, [&](const Unit* annex) { return IsWithin(annex->Place(), plot, 1); }))
      return &plot;
  }
  return nullptr;
}

// True once a request is made, whatever came of it; the caller then starts nothing else on this
// visit.
bool RestoreRuin(Commander& rival, const Unit& centre) {
  for (const Unit* building : BuildingsAt(centre)) {
    if (!building->IsBeaten()) continue;
    RequestAs<StartPacifyReq>(rival, {building->Id()});
    return true;
  }
  return false;
}

bool BuildAnnex(Commander& rival, const Unit& centre) {
  const Vector2D* plot = FindFreePlot(centre);
  if (!plot) return false;
  const kxio::List<CreateUnitInfo> offers = ListBuildable(centre);
  const size_t wanted = &centre == rival.Capital() ? std::size(WANTED_ANNEXES) : WANTED_IN_DISTRICTS;
  for (const int32_t kind : std::span(WANTED_ANNEXES).first(wanted)) {
    const CreateUnitInfo* offer = std::ranges::find(offers, kind, &CreateUnitInfo::type);
    if (offer == offers.end() || offer->currnum > 0 || offer->state.value != ToBuildState::can) continue;
    // Moves on instead of waiting, so a kind that is too dear now doesn't hold up a cheaper one
    // further down the list.
    if (!CanSpare(centre, *FindCost(rival.battle, kind, 1))) continue;
    RequestAs<CreateCommonBuildingReq>(rival, {kind, *plot});
    return true;
  }
  return false;
}

/// The lowest first.
void UpgradeBuilding(Commander& rival, const Unit& centre) {
  std::vector<Unit*> buildings = BuildingsAt(centre);
  std::ranges::stable_sort(buildings, {}, [](const Unit* building) { return building->seen.level; });
  for (const Unit* building : buildings) {
    const BuildingCost* cost = FindNextLevel(*building);
    // Skips what has no further level or is still being worked on; the next lowest gets its
    // chance.
    if (!cost || !building->processes.IsEmpty()) continue;
    if (!CanSpare(centre, *cost) || !AreMet(ConditionsOf(*cost, centre))) continue;
    return RequestAs<UpgradeBuildingReq>(rival, {building->Id()});
  }
}

void Develop(Commander& rival, const Unit& centre) {
  if (!IntrudersAt(rival, centre).empty()) return;  // nobody builds under fire
  RequestAs<CollectionResourceReq>(rival, {centre.Id()});
  for (const Unit* building : BuildingsAt(centre)) {
    // Beaten buildings are left to RestoreRuin. Repairs are requested before the build queues are
    // looked at, so busy queues don't hold them back.
    const bool isDamaged = !building->IsBeaten() && building->Strength() < building->seen.objAttr.maxHp;
    if (isDamaged && building->processes.IsEmpty()) RequestAs<StartRepairReq>(rival, {building->Id()});
  }
  // The order is the priority: ruins, then missing annexes, then upgrades. Each step runs only if
  // the one before asked for nothing.
  if (IdleBuildQueuesOf(centre) == 0 || RestoreRuin(rival, centre) || BuildAnnex(rival, centre)) return;
  UpgradeBuilding(rival, centre);
}

void SupplyTroopsAt(Commander& rival, const Unit& centre) {
  kxio::List<MapObjId> needy;
  for (const Unit* troop : TroopsInReach(centre)) {
    const auto isHalfEmpty = [&](int32_t goods) {
      // With a need of 60 and 40 in hand the troop counts, with 50 and 50 it doesn't.
      return RationOf(*troop, goods).Need() > RationOf(*troop, goods).amount;
    };
    if (troop->OwnerId() == rival.id && std::ranges::any_of(Good::SUPPLIES, isHalfEmpty)) needy.Add(troop->Id());
  }
  if (!needy.IsEmpty()) Attempt([&] { Supply(rival, centre.Id(), needy); });
}

// One order at a time, for the good that is lowest: with 2500 of it left, 2000 more are ordered,
// while at 3000 nothing happens.
void StockSupplies(Commander& rival) {
  constexpr int32_t LOW_STOCK = 3000, ORDER_SIZE = 2000;
  const Unit* depot = FindWorks(rival, Kind::SUPPLY_DEPOT);
  if (!depot || !QueueOf(*depot, QuickFunction::Supplies).IsEmpty()) return;
  const auto held = [&](int32_t goods) { return AmountHeld(*depot, goods); };
  const int32_t scarcest = std::ranges::min(Good::SUPPLIES, {}, held);
  if (held(scarcest) < LOW_STOCK) Attempt([&] { OrderSupplies(rival, depot->Id(), scarcest, ORDER_SIZE); });
}

}  // namespace

/// The capital gets his attention each time, and one other place by chance.
void RunHomeland(Commander& rival) {
  // Relies on there being a capital: TakeTurns makes a rival without one surrender before his
  // turn. By ROUND this comes up once in 12 seconds.
  const std::vector<Unit*> centres = CentresOf(rival);
  const Unit* visited = centres[rival.battle.world.random.Whole(0, static_cast<int32_t>(centres.size()) - 1)];
  Develop(rival, *rival.Capital());
  if (visited != rival.Capital()) Develop(rival, *visited);
  // Only the place drawn hands out supplies, so troops at the capital wait until it is drawn
  // itself.
  SupplyTroopsAt(rival, *visited);
  StockSupplies(rival);
}

}  // namespace server
