#pragma once

#include "config/table.hpp"

namespace kx::path {

/// A level of the role.
struct LobbyRoleLevel {
  int32_t level = 0;
  int32_t exp = 0;
  Text name = "0";  ///< the military rank
  int32_t policyPoint = 0;
  int32_t officerNum = 0;
  int32_t officerRank = 0;  ///< rank that officers can reach from here on
  Text icon = "0";          ///< sprite

  int32_t key() const { return level; }
};
struct TLobbyRoleLevel : Table<LobbyRoleLevel> {};

/// A level of honour, by battle score.
struct LobbyRoleBattlescoreLevel {
  int32_t level = 0;
  int32_t battlescore = 0;
  Text name;
  Text icon;  ///< sprite

  int32_t key() const { return level; }
};
struct TLobbyRoleBattlescoreLevel : Table<LobbyRoleBattlescoreLevel> {};

/// A portrait.
struct LobbyRoleHead {
  int32_t id = 0;
  Text name;         ///< in the hero icons
  Text description;  ///< its name for people
};
struct TLobbyRoleHead : Table<LobbyRoleHead> {};

/// The branch that players choose for their role.
struct LobbyArmyType {
  int32_t id = 0;
  Text desc;
};
struct TLobbyArmyType : Table<LobbyArmyType> {};

/// The grade that players choose for their role.
struct LobbyArmyGrade {
  int32_t id = 0;
  Text desc;
};
struct TLobbyArmyGrade : Table<LobbyArmyGrade> {};

/// Something to achieve, in steps.
struct LobbyAchievement {
  int32_t id = 0;
  int32_t category = 0;  ///< 1 one's own, 2 the alliance's
  Text name;
  int32_t maxSteps = 0;
  int32_t awardMetalId = 0;  ///< a `LobbyAchievementMetal`
};
struct TLobbyAchievement : Table<LobbyAchievement> {};

struct LobbyAchievementStepsKey {
  int32_t id = 0, step = 0;
};

/// One step of an achievement.
struct LobbyAchievementSteps {
  int32_t id = 0;
  int32_t step = 0;  ///< from 1
  int32_t target = 0;
  Text value1Condition;
  int32_t value1 = 0, value2 = 0, value3 = 0;  ///< see `Goal`
  Text description;
  int32_t awardAchievementPoints = 0;
  int32_t awardDiamonds = 0;
  int32_t generalExp = 0;
  int32_t viewRule = 0;  ///< 1: shown as done or not done

  LobbyAchievementStepsKey key() const { return {id, step}; }
  /// How far one must get.
  int32_t Goal() const { return value3 >= 1 ? value3 : value2 >= 1 ? value2 : value1; }
};
struct TLobbyAchievementSteps : Table<LobbyAchievementSteps> {};

/// A medal.
struct LobbyAchievementMetal {
  int32_t id = 0;
  Text name;
  Text description;
  int32_t designationId = 0;  ///< its title, an `ArmyDesignation`
  Text icon;                  ///< in the medal icons
  int32_t type = 0;
  int32_t specialType = 0;
};
struct TLobbyAchievementMetal : Table<LobbyAchievementMetal> {};

/// Portraits that achievement points unlock.
struct LobbyAchievementHead {
  int32_t id = 0;
  int32_t achievementPoints = 0;
  Text headIds;  ///< "head|head"
};
struct TLobbyAchievementHead : Table<LobbyAchievementHead> {};

}  // namespace kx::path
