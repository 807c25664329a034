// A troop takes a centre that lies in ruins with all its annexes, by standing at it for a while.

#include <ranges>

#include "protocol/ls/army.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/map/distances.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/troops/orders.hpp"
#include "server/battle/work/processes.hpp"
#include "server/handlers.hpp"
#include "server/lobby/pushes.hpp"

namespace server {

/// Of a commander: the captures that wait for their turn and for which his leadership doesn't suffice, as far as he has
/// been told.
struct CapturesBeyondHim {
  int64_t told = 0;
};

namespace {

using kx::client::protocol::MoveToTargetThenActionStateOfOccupy;
using kx::ls::protocol::army::OccupyRep;
using kx::ls::protocol::army::OccupyReq;

constexpr int64_t CAPTURE_TIME = 15'000;  ///< milliseconds

Code CheckCapture(const Unit& troop, const Unit& centre) {
  if (!troop.CanCapture()) return NotPossible;
  if (!centre.IsCentre() || AreFriends(troop.battle, troop.OwnerId(), centre.OwnerId())) return CannotCapture;
  if (centre.figures.isInvincible) return Protected;
  if (!centre.IsBeaten()) return StillDefended;
  if (!std::ranges::all_of(AnnexesOf(centre), &Unit::IsBeaten)) return OutworksStand;
  const Commander* owner = troop.Owner();
  return owner && LeadershipLeft(*owner) < LeadershipCost(centre) ? NotEnoughLeadership : Success;
}

void TellOutcome(const Commander& owner, const Unit& troop, Code code) {
  owner.Send<MoveToTargetThenActionStateOfOccupy>(
      {OccupyReq::PROTOCOL_TYPE, troop.kind.id, troop.Count(), troop.seen.name, code});
}

void BeginCapture(Unit& troop, Unit* centre) {
  StartProcess(troop, {.kind = MapObjState::Occupying, .duration = CAPTURE_TIME, .target = centre->Id()});
  if (const Commander* owner = troop.Owner()) TellOutcome(*owner, troop, Success);
}

/// Where somebody was quicker, or has pacified it, the order finds that out and says so.
void CompleteCapture(Unit& troop, const Process& process) {
  Unit* centre = troop.battle.Find(process.target);
  if (!centre || CheckCapture(troop, *centre) != Success) return;
  HandOver(*centre, troop.OwnerId());
  EndOrder(troop);
}

/// The attack by which a troop storms a place, or fights the guards of one that no commander holds: whoever is to
/// capture such a place afterwards storms it, too. The end of its orders for none.
auto FindStorm(const Unit& troop, const Unit& place) {
  return std::ranges::find_if(troop.orders, [&](const ExecuteListBean& order) {
    if (order.eventType != ExecuteListBean::Attack) return false;
    Unit* target = troop.battle.Find(order.targetId);
    if (target && target->IsBuilding()) return &CentreOf(*target) == &place;
    return !place.Owner() && IsWithin(order.despos, place.Place(), SURROUNDINGS);
  });
}

/// Who falls before he gets to a capture, or is sent elsewhere, leaves it to the nearest of his comrades that storm the
/// place, too.
void PassOnCapture(const Unit& former, const ExecuteListBean& order) {
  const Unit* place = former.battle.Find(order.targetId);
  if (order.eventType != ExecuteListBean::Capture || !place || !former.Owner()) return;
  if (IsAnyToCapture(*former.Owner(), *place)) return;
  std::vector<Unit*> comrades = former.battle.UnitsOf(former.OwnerId());
  std::erase_if(comrades, [&](const Unit* troop) {
    return troop == &former || !troop->CanCapture() || FindStorm(*troop, *place) == troop->orders.end();
  });
  const auto heir = std::ranges::min_element(
      comrades, {}, [&](const Unit* troop) { return SquaredDistance(troop->Place(), place->Place()); });
  if (heir == comrades.end()) return;
  ResultOf([&] { InsertOrder(**heir, FindStorm(**heir, *place) - (*heir)->orders.begin(), order); });
}

/// A commander hears at once that his leadership doesn't suffice for a capture that he has queued, be it so from the
/// beginning or since he has taken another place. The order stands: he may find the leadership before its turn comes.
void WarnOfLeadership(Commander& commander) {
  const int32_t leadership = LeadershipLeft(commander);
  const auto isBeyondHim = [&](const ExecuteListBean& order) {
    const Unit* place = commander.battle.Find(order.targetId);
    return order.eventType == ExecuteListBean::Capture && place && LeadershipCost(*place) > leadership;
  };
  int64_t count = 0;
  const Unit* captor = nullptr;
  for (const Unit* troop : commander.battle.UnitsOf(commander.id)) {
    if (troop->orders.Size() < 2) continue;  // the order at work ends by itself, and says why
    const int64_t own = std::ranges::count_if(std::span(troop->orders).subspan(1), isBeyondHim);
    if (own > 0) captor = troop;
    count += own;
  }
  if (std::exchange(commander.State<CapturesBeyondHim>().told, count) < count)
    TellOutcome(commander, *captor, NotEnoughLeadership);
}

OccupyRep::Data OrderCapture(Commander& commander, const OccupyReq::Data& ask) {
  GiveOrder(commander.OwnTroop(ask.srcid), {.eventType = ExecuteListBean::Capture, .targetId = ask.dstid});
  // He may not have heard yet that he could do this: clients ask for news every few seconds.
  if (const Unit* ruin = commander.battle.Find(ask.dstid))
    SparePushes(commander.role, PushMsgType::ArmyUnderAttack, ruin->Place());
  return {Success, ask.srcid, ask.dstid};
}

const Feature capture = {
    Carries({.kind = ExecuteListBean::Capture, .check = CheckCapture, .arrive = BeginCapture}),
    WhenDone(MapObjState::Occupying, CompleteCapture),
    When(OrderDropped, PassOnCapture),
    When(SecondPasses,
         [](Battle& battle) {
           for (Commander& commander : battle.commanders | std::views::values) {
             if (commander.link) WarnOfLeadership(commander);
           }
         }),
    On<OccupyReq, OccupyRep>(OrderCapture),
};

}  // namespace
}  // namespace server
