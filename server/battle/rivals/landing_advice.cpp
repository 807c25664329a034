// A newcomer is told what the strongest places across the water take while he can still form such troops: when he gets
// his first transport ship, and when one sets off for a coast with too few aboard.

#include <algorithm>
#include <set>

#include "base/text.hpp"
#include "config/battlefield.hpp"
#include "config/combat.hpp"
#include "config/kinds.hpp"
#include "server/battle/behaviours/behaviours.hpp"
#include "server/battle/building/costs.hpp"
#include "server/battle/command_ids.hpp"
#include "server/battle/logs/notices.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/rivals/rivals.hpp"
#include "server/battle/rivals/staff.hpp"
#include "server/battle/troops/orders.hpp"
#include "server/words.hpp"
#include "server/world.hpp"

namespace server {

/// Of a player: the territories of which he knows what they take.
struct LandingAdvice {
  std::set<int32_t> told, warned;
};

namespace {

constexpr int32_t ON_FOOT = 1;

bool AdvisesNewcomers(const Battle& battle) {
  const auto* settings = battle.world.tables.GetConfig<kx::path::TInitGConfig>().Get(battle.prototype);
  return settings && settings->eNPCStrengthShow == 1;
}

/// What the tables recommend against a place, as weapons and their counts; empty where any troop will do.
std::vector<std::vector<int32_t>> AdviceFor(const Unit& centre) {
  const Battle& battle = centre.battle;
  for (const auto& row : battle.world.tables.GetConfig<kx::path::TRecommendTroops>()) {
    if (row.battlefieldId != battle.prototype || row.buildingId != centre.kind.id || row.level != centre.seen.level)
      continue;
    const auto troops = base::ParseRows<int32_t>(row.recommendtroops.Stored(), "#", "|", 0);
    const auto isWhole = [](const auto& troop) { return troop.size() == 2; };
    if (troops.size() == 2 && std::ranges::all_of(troops, isWhole)) return troops;
  }
  return {};
}

/// The player's troops that are aboard ships, or ashore there already.
int32_t PowerBrought(const Commander& player, const Vector2D& beach) {
  int32_t power = 0;
  for (const Unit* troop : player.battle.UnitsOf(player.id)) {
    const Unit* carrier = player.battle.Find(troop->carrier);
    const bool isThere = carrier
                             ? carrier->IsShip()
                             : troop->IsLandTroop() && !player.battle.ground.AreApart(troop->Place(), beach, ON_FOOT);
    if (isThere) power += PowerOf(*troop);
  }
  return power;
}

/// Whether it takes an arsenal of level 2.
bool IsAdvanced(const Battle& battle, int32_t weapon) {
  const BuildingCost* stage = FindCost(battle, Kind::ARSENAL, 2);
  return stage && std::ranges::count(base::ParseNumbers(stage->unLock.Stored(), ","), weapon) > 0;
}

/// Once for each place.
void Advise(Commander& player, const Unit& centre, std::set<int32_t>& told) {
  const Battle& battle = player.battle;
  const auto advice = AdviceFor(centre);
  if (advice.empty() || !told.insert(centre.territory).second) return;
  const auto nameOf = [&](int32_t weapon) { return battle.FindKind(weapon)->name; };
  Notify(&player, PushMsgType::ArmyUnderAttack,
         Words(IsAdvanced(battle, advice[0][0]) ? "PUSH_BRING_BOTH" : "PUSH_BRING_SIMPLE", centre.seen.name,
               nameOf(advice[0][0]), advice[0][1], nameOf(advice[1][0]), advice[1][1]),
         centre.Place());
}

/// Who has such a ship means to cross the water. What earns the most there is worth preparing for.
void AdviseShipowner(const Unit& ship) {
  Commander* player = ship.Owner();
  if (ship.kind.armyType != eArmyType::TransportShip || !player || IsRival(*player) || !player->Capital()) return;
  if (!AdvisesNewcomers(ship.battle)) return;
  const Ground& ground = ship.battle.ground;
  const Unit* prize = nullptr;
  int32_t most = 0;
  ship.battle.ForEachUnit([&](const Unit& unit) {
    const Site* site = unit.IsCentre() && !unit.Owner() ? ground.FindSite(unit.territory) : nullptr;
    if (!site || site->points <= most || !ground.AreApart(player->Capital()->Place(), unit.Place(), ON_FOOT)) return;
    std::tie(prize, most) = std::pair(&unit, site->points);
  });
  if (prize) Advise(*player, *prize, player->State<LandingAdvice>().told);
}

void AdviseLanding(const Unit& ship, const ExecuteListBean& order) {
  constexpr float HINTERLAND = 900, ENOUGH = 1.1f;
  Commander* player = ship.Owner();
  const Conduct* conduct = ship.FindState<Conduct>();
  if (!player || IsRival(*player) || !conduct || conduct->command != CommandId::Landing) return;
  Battle& battle = ship.battle;
  if (!AdvisesNewcomers(battle)) return;

  const Vector2D beach = battle.ground.NearestOpen(order.despos, ON_FOOT);
  const Unit* strongest = nullptr;
  int32_t resistance = 0;
  battle.ForEachNear(beach, HINTERLAND, [&](const Unit& unit) {
    if (!unit.IsCentre() || unit.Owner() || battle.ground.AreApart(beach, unit.Place(), ON_FOOT)) return;
    const int32_t power = ResistanceAt(*player, unit);
    if (power > resistance) std::tie(strongest, resistance) = std::pair(&unit, power);
  });
  const bool areTooFew = static_cast<float>(PowerBrought(*player, beach)) < static_cast<float>(resistance) * ENOUGH;
  if (strongest && areTooFew) Advise(*player, *strongest, player->State<LandingAdvice>().warned);
}

const Feature landingAdvice = {When(UnitPlaced, AdviseShipowner), When(OrderTaken, AdviseLanding)};

}  // namespace
}  // namespace server
