/*
 * Keeps a commander's experience and level in one battle and works out from them how many troops
 * he may have, how large they may be and how much leadership he has. GainExperience moves the
 * saved Career on; the limits are worked out anew at each call from the level's row, his cities
 * and his VIP level, so they follow a change in any of these at once. DescribeLevel and
 * ExplainTroopLimit tell clients the same numbers that the limit functions return.
 */
#include "server/battle/commanders/levels.hpp"

#include "config/battlefield.hpp"
#include "config/production.hpp"
#include "protocol/ls/quick.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/leadership.hpp"
#include "server/battle/commanders/own_state.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/economy/income.hpp"
#include "server/battle/work/queues.hpp"
#include "server/handlers.hpp"
#include "server/saved.hpp"
#include "server/world.hpp"

namespace server {

// The level is kept beside the experience and only ever raised by GainExperience, so it stays when
// experience is lost.
struct Career {
  int32_t level = 1;
  int32_t experience = 0;  ///< since the battle began
};

namespace {

using kx::ls::protocol::login::TroopsMaxLimitRep;
using kx::ls::protocol::login::TroopsMaxLimitReq;
using kx::ls::protocol::quick::QuickFunction;
using kx::path::RoleLevel;

constexpr int32_t GARRISON_LEVEL = 3;  ///< from which a city raises the troop limit, as `LEVEL_CITY_TO_3` tells
constexpr int32_t TROOPS_PER_CITY = 1;

const RoleLevel* FindLevel(const Commander& commander, int32_t level) {
  return commander.battle.world.tables.GetConfig<kx::path::TRoleLevel>().Get(commander.battle.prototype, level);
}

// Levels are listed for each battle prototype. Where there is no row for the level reached,
// UNLIMITED stands in, so callers needn't check for null. Its level is 1 whatever Career says;
// LevelReached gives the stored one.
const RoleLevel& LevelOf(const Commander& commander) {
  static const RoleLevel UNLIMITED{.level = 1, .name = "", .armyNum = 100, .leaderShip = 100};
  const RoleLevel* row = FindLevel(commander, commander.State<Career>().level);
  return row ? *row : UNLIMITED;
}

int32_t TroopsOfCities(const Commander& commander) {
  int32_t troops = 0;
  // Cities of levels 2, 3 and 5 bring 2 troops.
  for (const Unit* city : CitiesOf(commander)) troops += city->seen.level >= GARRISON_LEVEL ? TROOPS_PER_CITY : 0;
  return troops;
}

int32_t LeadershipLimit(const Commander& commander) {
  return LeadershipOfLevel(commander) + LeadershipStudied(commander) + PrivilegesOf(commander).leadershipPlusNum;
}

void DescribeLevel(const Commander& commander, RoleInfo& info) {
  const RoleLevel &level = LevelOf(commander), *next = FindLevel(commander, level.level + 1);
  info.level = level.level;
  info.rank = level.name;
  // Rows count experience from the start of the battle, clients from the start of the level. With
  // rows at 500 and 800, an experience of 620 is shown as 120 of 300.
  info.curXp = commander.State<Career>().experience - level.exp;
  // Without a next level the bar is full, and the 1 keeps its length above zero.
  info.maxXp = next ? next->exp - level.exp : std::max(1, info.curXp);
  // What is still being formed when the battle ends never becomes a troop.
  info.curArmyNum = commander.battle.IsOver() ? CountTroops(commander) : CountTroopPlaces(commander);
  info.maxArmyNum = TroopLimit(commander);
  info.maxLeaderPower = LeadershipLimit(commander);
  // What is left is taken from the limit again, which gives the sum that his centres cost.
  info.curLeaderPower = info.maxLeaderPower - LeadershipLeft(commander);
}

TroopsMaxLimitRep::Data ExplainTroopLimit(Commander& commander, const TroopsMaxLimitReq::Data&) {
  // The total also holds what the VIP level adds, so it can exceed levelValue and cityValue
  // together. The list below names all his cities, even those still under limitLevel.
  TroopsMaxLimitRep::Data reply{.totalArmy = TroopLimit(commander),
                                .level = LevelReached(commander),
                                .levelValue = LevelOf(commander).armyNum,
                                .cityValue = TroopsOfCities(commander),
                                .step = TROOPS_PER_CITY,
                                .limitLevel = GARRISON_LEVEL};
  for (const Unit* city : CitiesOf(commander)) {
    reply.cityList.Add({city->seen.name, city->kind.id, city->seen.level, city->Place()});
    ++reply.cityNum;
  }
  return reply;
}

const Feature levels = {
    Saved<Career>("career"),
    When(RoleDescribed, DescribeLevel),
    On<TroopsMaxLimitReq, TroopsMaxLimitRep>(ExplainTroopLimit),
};

}  // namespace

void GainExperience(Commander& commander, int32_t experience) {
  Career& career = commander.State<Career>();
  // Summed in 64 bits and then clamped, so a large gain stops at INT32_MAX instead of overflowing
  // and a loss stops at 0.
  career.experience = static_cast<int32_t>(std::clamp<int64_t>(int64_t(career.experience) + experience, 0, INT32_MAX));
  // A single gain can pass several levels: with rows at 100 and 250, going from 90 to 290 passes
  // both. The loop ends at the last row or at the first one not yet reached.
  while (const RoleLevel* next = FindLevel(commander, career.level + 1)) {
    if (career.experience < next->exp) break;
    ++career.level;
    commander.NoteChange();
  }
}

int32_t LevelReached(const Commander& commander) { return commander.State<Career>().level; }

const kx::path::VipLevel& PrivilegesOf(const Commander& commander) {
  return commander.battle.world.tables.GetConfig<kx::path::TVipLevel>().Privileges(commander.role.vip);
}

int32_t CountTroops(const Commander& commander) {
  return static_cast<int32_t>(std::ranges::count_if(commander.battle.UnitsOf(commander.id), [](const Unit* unit) {
    return !unit->IsBuilding() && !unit->IsBeaten();
  }));
}

int32_t CountTroopPlaces(const Commander& commander) {
  int32_t places = CountTroops(commander);
  for (const Unit* unit : commander.battle.UnitsOf(commander.id)) {
    // Only an entry with the empty id as its target takes a new place; one that names a target
    // adds none.
    for (const Process& entry : QueueOf(*unit, QuickFunction::ArmyForm)) places += entry.target == MapObjId();
  }
  return places;
}

int32_t TroopLimit(const Commander& commander) {
  // A row that allows 10, two cities of level 3 or above and 2 from the VIP level make 14.
  return LevelOf(commander).armyNum + TroopsOfCities(commander) + PrivilegesOf(commander).armyPlusNum;
}

int32_t SizeLimit(const Commander& commander, const WeaponInfoBean& kind) {
  const auto& formations = commander.battle.world.tables.GetConfig<kx::path::TArmyOrganization>();
  const auto* largest = formations.Get(commander.battle.prototype, LevelOf(commander).establishment);
  // A maxBuildNum of 50 in a formation of at most 4 allows 200. The least is 1, when the kind
  // gives no number and there is no row for the formation.
  return std::max(1, kind.maxBuildNum) * (largest ? largest->max : 1);
}

int32_t LeadershipOfLevel(const Commander& commander) { return LevelOf(commander).leaderShip; }

int32_t LeadershipCost(const Unit& centre) { return RatesOf(centre).costLeaderShip; }

// Falls below zero when the centres that he holds cost more than his limit, so callers must not
// expect a count.
int32_t LeadershipLeft(const Commander& commander) {
  int32_t left = LeadershipLimit(commander);
  for (const Unit* centre : CentresOf(commander)) left -= LeadershipCost(*centre);
  return left;
}

}  // namespace server
