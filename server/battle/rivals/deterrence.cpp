// Newcomers who send too few against a rival's city are told so while they can still turn back.

#include <map>

#include "config/battlefield.hpp"
#include "config/combat.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/kinds.hpp"
#include "server/battle/logs/notices.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/rivals/rivals.hpp"
#include "server/battle/rivals/staff.hpp"
#include "server/words.hpp"
#include "server/world.hpp"

namespace server {

/// Of a player: when he was warned of a rival's city.
struct Deterrence {
  struct Warning {
    int64_t quietUntil = 0;  ///< on the battle's clock
    float sent = 0;          ///< what he had sent by then
  };
  std::map<int32_t, Warning> byCity;
};

namespace {

constexpr float HOPELESS = 0.85f;  ///< the share of a city's strength below which no army has taken it
constexpr float ENOUGH = 1.1f;

/// All of a rival's troops come to the aid of his cities.
float StrengthOfCity(const Unit& city) {
  return static_cast<float>(PowerOf(*city.Owner()) + PowerOfAll(BuildingsAt(city)));
}

/// What a player has at a city or on the way there; 0 when none of that is on its way to attack.
float PowerSentAgainst(const Commander& player, const Unit& city) {
  constexpr float SURROUNDINGS_OF_CITY = 230;
  std::vector<Unit*> sent;
  bool isAttackComing = false;
  for (Unit* troop : player.battle.UnitsOf(player.id)) {
    if (troop->IsBuilding() || troop->IsInside()) continue;
    bool isComing = false, attacks = false;
    for (const ExecuteListBean& order : troop->orders) {  // it may go round by another place
      const bool leadsThere = IsWithin(order.despos, city.Place(), SURROUNDINGS_OF_CITY);
      isComing |= leadsThere;
      attacks |= leadsThere && order.eventType == ExecuteListBean::Attack;
    }
    const bool isThere = IsWithin(troop->Place(), city.Place(), SURROUNDINGS_OF_CITY);
    if (isComing || isThere) sent.push_back(troop);
    isAttackComing |= attacks && !isThere;
  }
  return isAttackComing ? StormingPowerOf(sent) : 0;
}

void WarnOf(Commander& player, const Unit& city) {
  constexpr int64_t PAUSE = 3 * MINUTE;
  constexpr float ANOTHER_ARMY = 1.5f;
  const Battle& battle = player.battle;
  Deterrence::Warning& last = player.State<Deterrence>().byCity[city.Id().instance];
  const float sent = PowerSentAgainst(player, city), strength = StrengthOfCity(city);
  const bool hasHeard = battle.Elapsed() < last.quietUntil && sent < last.sent * ANOTHER_ARMY;
  if (sent == 0 || hasHeard || sent >= strength * HOPELESS) return;
  last = {battle.Elapsed() + PAUSE, sent};
  const auto* tank = battle.world.tables.GetConfig<kx::path::TCombatWeaponInfo>().Get(Kind::LIGHT_TANK);
  const int32_t tens = static_cast<int32_t>(std::ceil(strength * ENOUGH / static_cast<float>(tank->armyStrength) / 10));
  player.Explain(kx::client::protocol::AttackToReq::PROTOCOL_TYPE, CityTooStrong);  // news come some seconds later
  Notify(&player, PushMsgType::ArmyUnderAttack,
         Words("PUSH_CITY_TOO_STRONG", city.seen.name, tens * 10, battle.FindKind(Kind::LIGHT_TANK)->name),
         city.Place());
}

void WarnNewcomers(Battle& battle) {
  const auto* settings = battle.world.tables.GetConfig<kx::path::TInitGConfig>().Get(battle.prototype);
  if (!settings || settings->eNPCStrengthShow != 1) return;
  for (auto& [id, player] : battle.commanders) {
    if (IsRival(player)) continue;
    for (const auto& [rivalId, rival] : battle.commanders) {
      if (!IsRival(rival) || !AreEnemies(battle, id, rivalId)) continue;
      for (const Unit* city : CitiesOf(rival)) WarnOf(player, *city);
    }
  }
}

const Feature deterrence = {Every(2, WarnNewcomers)};

}  // namespace
}  // namespace server
