// A newcomer whose ships set off for a coast with too few aboard is told what the strongest place there takes, while
// more can still board.

#include <algorithm>

#include "base/text.hpp"
#include "config/battlefield.hpp"
#include "config/combat.hpp"
#include "server/battle/behaviours/behaviours.hpp"
#include "server/battle/kinds.hpp"
#include "server/battle/logs/notices.hpp"
#include "server/battle/rivals/rivals.hpp"
#include "server/battle/rivals/staff.hpp"
#include "server/battle/troops/orders.hpp"
#include "server/words.hpp"
#include "server/world.hpp"

namespace server {

/// Of a player: until when he isn't told again, on the battle's clock.
struct LandingAdvice {
  int64_t quietUntil = 0;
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

void AdviseLanding(const Unit& ship, const ExecuteListBean& order) {
  constexpr float HINTERLAND = 900, ENOUGH = 1.1f;
  constexpr int64_t PAUSE = 3 * MINUTE;
  Commander* player = ship.Owner();
  const Conduct* conduct = ship.FindState<Conduct>();
  if (!player || IsRival(*player) || !conduct || conduct->command != CommandId::Landing) return;
  Battle& battle = ship.battle;
  if (!AdvisesNewcomers(battle) || battle.Elapsed() < player->State<LandingAdvice>().quietUntil) return;

  const Vector2D beach = battle.ground.NearestOpen(order.despos, ON_FOOT);
  const Unit* strongest = nullptr;
  int32_t resistance = 0;
  battle.ForEachNear(beach, HINTERLAND, [&](const Unit& unit) {
    if (!unit.IsCentre() || unit.Owner() || battle.ground.AreApart(beach, unit.Place(), ON_FOOT)) return;
    const int32_t power = ResistanceAt(*player, unit);
    if (power > resistance) std::tie(strongest, resistance) = std::pair(&unit, power);
  });
  if (!strongest || PowerBrought(*player, beach) >= resistance * ENOUGH) return;
  const auto advice = AdviceFor(*strongest);
  if (advice.empty()) return;
  player->State<LandingAdvice>().quietUntil = battle.Elapsed() + PAUSE;
  const auto nameOf = [&](int32_t weapon) { return battle.FindKind(weapon)->name; };
  Notify(player, PushMsgType::ArmyUnderAttack,
         Words("PUSH_TOO_FEW_ABOARD", strongest->seen.name, nameOf(advice[0][0]), advice[0][1], nameOf(advice[1][0]),
               advice[1][1]),
         strongest->Place());
}

const Feature landingAdvice = {When(OrderTaken, AdviseLanding)};

}  // namespace
}  // namespace server
