#include "server/battle/commanders/levels.hpp"

#include "config/battlefield.hpp"
#include "config/production.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/own_state.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/economy/income.hpp"
#include "server/saved.hpp"
#include "server/world.hpp"

namespace server {

struct Career {
  int32_t level = 1;
  int32_t experience = 0;  ///< since the battle began
};

namespace {

using kx::path::RoleLevel;

const RoleLevel* FindLevel(const Commander& commander, int32_t level) {
  return commander.battle.world.tables.GetConfig<kx::path::TRoleLevel>().Get(commander.battle.prototype, level);
}

const RoleLevel& LevelOf(const Commander& commander) {
  static const RoleLevel UNLIMITED{.level = 1, .name = "", .armyNum = 100, .leaderShip = 100};
  const RoleLevel* row = FindLevel(commander, commander.State<Career>().level);
  return row ? *row : UNLIMITED;
}

void DescribeLevel(const Commander& commander, RoleInfo& info) {
  const RoleLevel &level = LevelOf(commander), *next = FindLevel(commander, level.level + 1);
  info.level = level.level;
  info.rank = level.name;
  info.curXp = commander.State<Career>().experience - level.exp;
  info.maxXp = next ? next->exp - level.exp : std::max(1, info.curXp);
  info.curArmyNum = CountTroops(commander);
  info.maxArmyNum = TroopLimit(commander);
  info.maxLeaderPower = level.leaderShip;
  info.curLeaderPower = level.leaderShip - LeadershipLeft(commander);
}

const Feature levels = {
    Saved<Career>("career"),
    When(RoleDescribed, DescribeLevel),
};

}  // namespace

void GainExperience(Commander& commander, int32_t experience) {
  Career& career = commander.State<Career>();
  career.experience = static_cast<int32_t>(std::clamp<int64_t>(int64_t(career.experience) + experience, 0, INT32_MAX));
  while (const RoleLevel* next = FindLevel(commander, career.level + 1)) {
    if (career.experience < next->exp) break;
    ++career.level;
    commander.NoteChange();
  }
}

int32_t LevelReached(const Commander& commander) { return commander.State<Career>().level; }

int32_t CountTroops(const Commander& commander) {
  return static_cast<int32_t>(std::ranges::count_if(commander.battle.UnitsOf(commander.id), [](const Unit* unit) {
    return !unit->IsBuilding() && !unit->IsBeaten();
  }));
}

int32_t TroopLimit(const Commander& commander) { return LevelOf(commander).armyNum; }

int32_t SizeLimit(const Commander& commander, const WeaponInfoBean& kind) {
  const auto& formations = commander.battle.world.tables.GetConfig<kx::path::TArmyOrganization>();
  const auto* largest = formations.Get(commander.battle.prototype, LevelOf(commander).establishment);
  return std::max(1, kind.maxBuildNum) * (largest ? largest->max : 1);
}

int32_t LeadershipCost(const Unit& centre) { return RatesOf(centre).costLeaderShip; }

int32_t LeadershipLeft(const Commander& commander) {
  int32_t left = LevelOf(commander).leaderShip;
  for (const Unit* centre : CentresOf(commander)) left -= LeadershipCost(*centre);
  return left;
}

}  // namespace server
