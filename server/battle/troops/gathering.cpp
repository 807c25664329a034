// Troops that are sent against a place together, but start from different places or march at different speeds, go in
// together. Rivals see to that by themselves.

#include "server/battle/troops/gathering.hpp"

#include "protocol/client.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/rivals/rivals.hpp"
#include "server/battle/rivals/staff.hpp"
#include "server/battle/troops/fighting.hpp"
#include "server/clock.hpp"

namespace server {

/// Of a commander: when any of his troops last waited before each place, on the battle's clock.
struct Gatherings {
  std::map<int32_t, int64_t> byCentre;
};

namespace {

constexpr float SURROUNDINGS = 230;  ///< of a centre: who comes within them is in the fight
constexpr float GATE = 340;          ///< where troops wait, at the latest
constexpr float CLOSE = 450;         ///< near enough to go in with the others

bool Storms(const Unit& troop, const Unit& centre) {
  if (!troop.IsLandTroop() || troop.IsInside() || troop.IsBeaten() || !troop.Does(ExecuteListBean::Attack))
    return false;
  Unit* target = troop.battle.Find(troop.orders.First().targetId);
  return target && target->IsBuilding() && &CentreOf(*target) == &centre;
}

void TellOfWaiting(Commander& commander, const Unit& troop, const Unit& centre) {
  constexpr int64_t PAUSE = 20 * SECOND;
  const int64_t now = commander.battle.Elapsed();
  const auto [last, isFirst] = commander.State<Gatherings>().byCentre.try_emplace(centre.Id().instance, now);
  if (isFirst || now - last->second > PAUSE)
    commander.Send<kx::client::protocol::MapFightErrorResult>({troop.Id(), centre.Id(), WaitsForOthers});
  last->second = now;
}

}  // namespace

bool AwaitsComrades(const Unit& troop, Unit& target) {
  Commander* commander = troop.Owner();
  if (!commander || IsRival(*commander) || !troop.IsLandTroop() || !target.IsBuilding()) return false;
  const Unit& centre = CentreOf(target);
  const float distance = Distance(troop.Place(), centre.Place());
  if (distance <= SURROUNDINGS || distance > GATE) return false;

  std::vector<Unit*> present;
  bool isAnyComing = false;
  for (Unit* other : troop.battle.UnitsOf(commander->id)) {
    if (!Storms(*other, centre)) continue;
    const bool hasBegun = IsWithin(other->Place(), centre.Place(), SURROUNDINGS) ||
                          IsInReach(*other, *troop.battle.Find(other->orders.First().targetId));
    if (hasBegun) return false;
    const bool isHere = IsWithin(other->Place(), centre.Place(), CLOSE);
    isAnyComing |= !isHere && other->seen.objAttr.speed > 0;
    if (isHere) present.push_back(other);
  }
  const auto power = static_cast<float>(PowerOfAll(present));
  if (!isAnyComing || power >= static_cast<float>(ResistanceAt(*commander, centre)) * HOPELESS) return false;
  TellOfWaiting(*commander, troop, centre);
  return true;
}

}  // namespace server
