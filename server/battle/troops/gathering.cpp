// Troops that are sent against a place together, but start from different places or march at different speeds, go in
// together. Rivals see to that by themselves.

#include "server/battle/troops/gathering.hpp"

#include "protocol/client.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/map/distances.hpp"
#include "server/battle/rivals/rivals.hpp"
#include "server/battle/rivals/staff.hpp"
#include "server/battle/troops/fighting.hpp"
#include "server/clock.hpp"

namespace server {

/// Of a commander: when he was last told that troops wait before each place, on the battle's clock.
struct Gatherings {
  std::map<int32_t, int64_t> byCentre;
};

namespace {

constexpr float GATE = 340;  ///< where they wait who come marching
constexpr float CAMP = 500;  ///< who stands within it waits there, be it aside of the others

/// The unit may be null.
bool IsPartOf(Unit* unit, const Unit& centre) { return unit && unit->IsBuilding() && &CentreOf(*unit) == &centre; }

bool Storms(const Unit& troop, const Unit& centre) {
  return troop.IsLandTroop() && !troop.IsInside() && !troop.IsBeaten() && troop.Does(ExecuteListBean::Attack) &&
         IsPartOf(troop.battle.Find(troop.orders.First().targetId), centre);
}

/// Be it without an order.
bool FiresAt(const Unit& troop, const Unit& centre) {
  return troop.IsLandTroop() && troop.Is(MapObjState::ATTACK) && IsPartOf(troop.battle.Find(troop.target), centre);
}

/// Not for who only steps aside, or goes after an enemy.
bool IsMarchingOn(const Unit& troop) {
  const kxio::List<Vector2D>& way = troop.seen.destList;
  return !way.IsEmpty() && IsWithin(way.Last(), troop.orders.First().pathList.Last(), 0);
}

bool IsAtGate(const Unit& troop, const Unit& centre) {
  return IsWithin(troop.Place(), centre.Place(), IsMarchingOn(troop) ? GATE : CAMP);
}

/// Again and again: he may look there only later.
void TellOfWaiting(Commander& commander, const Unit& centre) {
  const int64_t now = commander.battle.Elapsed();
  const auto [last, isFirst] = commander.State<Gatherings>().byCentre.try_emplace(centre.Id().instance, now);
  if (!isFirst && now - last->second < MINUTE) return;
  commander.Explain(kx::client::protocol::AttackToReq::PROTOCOL_TYPE, FirstWaitForOthers);
  last->second = now;
}

}  // namespace

bool AwaitsComrades(const Unit& troop, Unit& target) {
  constexpr float WORTH_WAITING = 0.25f;  // the share of those who are there already
  Commander* commander = troop.Owner();
  if (!commander || IsRival(*commander) || !troop.IsLandTroop() || !target.IsBuilding()) return false;
  if (!MayAttack(troop, target)) return false;  // it has fallen, and who is still on his way there joins the others
  const Unit& centre = CentreOf(target);
  if (IsWithin(troop.Place(), centre.Place(), SURROUNDINGS) || !IsAtGate(troop, centre)) return false;

  std::vector<Unit*> present, coming;
  for (Unit* other : troop.battle.UnitsOf(commander->id)) {
    if (FiresAt(*other, centre)) return false;
    if (!Storms(*other, centre)) continue;
    const bool hasBegun = IsWithin(other->Place(), centre.Place(), SURROUNDINGS) ||
                          IsInReach(*other, *troop.battle.Find(other->orders.First().targetId));
    if (hasBegun) return false;
    (IsAtGate(*other, centre) ? present : coming).push_back(other);
  }
  std::erase_if(coming, [](const Unit* other) { return other->seen.objAttr.speed <= 0; });
  const auto power = static_cast<float>(PowerOfAll(present));
  if (static_cast<float>(PowerOfAll(coming)) < power * WORTH_WAITING) return false;
  const float resistance = centre.Owner() ? PowerToTake(*commander, centre)  // his army comes to its aid
                                          : static_cast<float>(ResistanceAt(*commander, centre));
  if (coming.empty() || power >= resistance * HOPELESS) return false;
  TellOfWaiting(*commander, centre);
  return true;
}

}  // namespace server
