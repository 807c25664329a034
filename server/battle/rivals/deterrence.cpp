// Newcomers who send too few against a rival's land are told so while they can still turn back.

#include <map>

#include "config/battlefield.hpp"
#include "config/combat.hpp"
#include "config/kinds.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/logs/notices.hpp"
#include "server/battle/map/distances.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/rivals/rivals.hpp"
#include "server/battle/rivals/staff.hpp"
#include "server/words.hpp"
#include "server/world.hpp"

namespace server {

/// Of a player: how he was last warned of each of his rivals' places.
struct Deterrence {
  struct Warning {
    int64_t quietUntil = 0;  ///< on the battle's clock
    float sent = 0;          ///< what he had sent by then
    bool wasClose = false;   ///< they had almost got there
    int64_t repeatAt = 0;    ///< on the battle's clock; 0: he has been told twice
  };
  std::map<int32_t, Warning> byCentre;
};

namespace {

using kx::client::protocol::MapFightErrorResult;

constexpr float ENOUGH = 1.1f;  ///< the share that he is advised to send

/// What a player has at a place or on the way there.
struct Raid {
  std::vector<Unit*> troops;
  const Unit* head = nullptr;  ///< of those that are still on their way to attack, the nearest; null for none
};

Raid FindRaid(const Commander& player, const Unit& centre) {
  const auto distance = [&](const Unit* troop) { return SquaredDistance(troop->Place(), centre.Place()); };
  Raid raid;
  for (Unit* troop : player.battle.UnitsOf(player.id)) {
    if (troop->IsBuilding() || troop->IsInside()) continue;
    bool isComing = false, attacks = false;
    for (const ExecuteListBean& order : troop->orders) {  // it may go round by another place
      const bool leadsThere = IsWithin(order.despos, centre.Place(), SURROUNDINGS);
      isComing |= leadsThere;
      attacks |= leadsThere && order.eventType == ExecuteListBean::Attack;
    }
    const bool isThere = IsWithin(troop->Place(), centre.Place(), SURROUNDINGS);
    if (isComing || isThere) raid.troops.push_back(troop);
    if (attacks && !isThere && (!raid.head || distance(troop) < distance(raid.head))) raid.head = troop;
  }
  return raid;
}

/// A result carries no numbers, so there is one for each answer.
Code WarningOf(const Unit& centre, float timesAsStrong) {
  if (!centre.IsCity()) return ArmyComesToAid;
  return timesAsStrong < 1.75f  ? CityTooStrong
         : timesAsStrong < 2.5f ? CityTwiceAsStrong
         : timesAsStrong < 4    ? CityThriceAsStrong
                                : CityFarTooStrong;
}

void TellNumber(Commander& player, const Unit& centre, const Unit& head) {
  const Battle& battle = player.battle;
  const auto* tank = battle.world.tables.GetConfig<kx::path::TCombatWeaponInfo>().Get(Kind::STUART);
  const int32_t tens =
      static_cast<int32_t>(std::ceil(PowerToTake(player, centre) / static_cast<float>(tank->armyStrength) / 10));
  const kxio::Text& tanks = battle.FindKind(Kind::STUART)->name;
  Notify(&player, PushMsgType::ArmyUnderAttack,
         centre.IsCity()
             ? Words("PUSH_CITY_TOO_STRONG", head.kind.name, centre.seen.name, tens * 10, tanks)
             : Words("PUSH_ARMY_COMES", head.kind.name, centre.seen.name, centre.Owner()->role.name, tens * 10, tanks),
         head.Place());
}

/// In the middle of the screen, and twice, since he may still be giving orders. News come some seconds later. They are
/// all that he gets where he doesn't see the place: his client couldn't name it.
void WarnOf(Commander& player, const Unit& centre) {
  constexpr int64_t PAUSE = 3 * MINUTE, PAUSE_AFTER_ARRIVAL = 20 * SECOND, REPEAT = 4 * SECOND;
  constexpr float ANOTHER_ARMY = 1.5f, CLOSE = 450;
  const int64_t now = player.battle.Elapsed();
  Deterrence::Warning& last = player.State<Deterrence>().byCentre[centre.Id().instance];
  const Raid raid = FindRaid(player, centre);
  if (!raid.head) {  // whoever comes now is another army
    last.quietUntil = std::min(last.quietUntil, now + PAUSE_AFTER_ARRIVAL);
    return;
  }
  const float sent = StormingPowerOf(raid.troops), needed = PowerToTake(player, centre);
  if (sent == 0 || sent >= needed / ENOUGH * HOPELESS) return;

  const bool isClose = IsWithin(raid.head->Place(), centre.Place(), CLOSE);
  const bool isNews = now >= last.quietUntil || sent >= last.sent * ANOTHER_ARMY || (isClose && !last.wasClose);
  if (!isNews && (last.repeatAt == 0 || now < last.repeatAt)) return;
  if (std::ranges::count(centre.viewers, &player) > 0)
    player.Send<MapFightErrorResult>({raid.head->Id(), centre.Id(), WarningOf(centre, needed / sent)});
  if (isNews) {
    TellNumber(player, centre, *raid.head);
    last = {now + PAUSE, sent, isClose, now + REPEAT};
  } else {
    last.repeatAt = 0;
  }
}

void WarnNewcomers(Battle& battle) {
  const auto* settings = battle.world.tables.GetConfig<kx::path::TInitGConfig>().Get(battle.prototype);
  if (!settings || settings->eNPCStrengthShow != 1) return;
  for (auto& [id, player] : battle.commanders) {
    if (IsRival(player)) continue;
    for (const auto& [rivalId, rival] : battle.commanders) {
      if (!IsRival(rival) || !AreEnemies(battle, id, rivalId)) continue;
      for (const Unit* centre : CentresOf(rival)) WarnOf(player, *centre);
    }
  }
}

/// All of a commander's troops defend his cities, and his land troops whatever else they can walk to.
int32_t PowerOfHelp(const Unit& centre) {
  constexpr int32_t ON_FOOT = 1;
  if (centre.IsCity()) return PowerOf(*centre.Owner());
  std::vector<Unit*> army = centre.battle.UnitsOf(centre.OwnerId());
  std::erase_if(army, [&](const Unit* unit) {
    return !unit->IsLandTroop() || centre.battle.ground.AreApart(unit->Place(), centre.Place(), ON_FOOT);
  });
  return PowerOfAll(army);
}

const Feature deterrence = {When(SecondPasses, WarnNewcomers)};

}  // namespace

float PowerToTake(const Commander& attacker, const Unit& centre) {
  const std::vector<Unit*> buildings = BuildingsAt(centre);
  const int32_t defence = std::ranges::all_of(buildings, &Unit::IsBeaten) ? PowerOfAll(EnemiesAround(attacker, centre))
                                                                          : PowerOfHelp(centre) + PowerOfAll(buildings);
  return static_cast<float>(defence) * ENOUGH;
}

}  // namespace server
