#pragma once

#include <vector>

#include "config/table.hpp"

namespace kx::path {

/// A level of an alliance.
struct LobbyGangLevel {
  int32_t level = 0;
  int32_t exp = 0;  ///< fills the level
  Text curResult;   ///< what the level brings: the key of a text
};

struct TLobbyGangLevel {
  Map<int32_t, LobbyGangLevel> levelMap;
};

/// A technology of the alliance.
struct LobbyGangTechinfo {
  int32_t id = 0;
  Text name;
  Text description;
  Text tips;
  int32_t effectType = 0;  ///< what `effectId` is: 1 goods, else a policy; 2: sold in the technology store
  int32_t effectId = 0;
  Text preRequisites;             ///< "technology|technology"
  int32_t needBuildingLevel = 0;  ///< of the technology centre
  int32_t costTechPoints = 0;
  int32_t costGold = 0;
  int32_t costTime = 0;         ///< seconds
  int32_t chooseGold = 0;       ///< for each use
  int32_t maintenanceGold = 0;  ///< for each day
  int32_t posX = 0, posY = 0;   ///< place in the tree
  int32_t isSuper = 0;          ///< not 0: framed
  int32_t isInit = 0;

  bool IsWeapon() const { return effectType == 1; }
  bool IsEffect() const { return effectType == 2; }
  std::vector<int32_t> Prerequisites() const;
};
struct TLobbyGangTechinfo : Table<LobbyGangTechinfo> {};

struct LobbyTechLevelKey {
  int32_t id = 0, level = 0;
};

/// One level of an alliance technology.
struct LobbyTechLevel {
  int32_t id = 0;
  int32_t level = 0;
  int32_t policy = 0;  ///< whose first level shows name, icon and description
  int32_t exp = 0;
  int32_t contribution = 0;
  int32_t unlock = 0;
};

struct TLobbyTechLevel {
  Map<LobbyTechLevelKey, LobbyTechLevel> techLevel;

  const LobbyTechLevel* Get(int32_t id, int32_t level) const { return techLevel.Find(LobbyTechLevelKey{id, level}); }
};

/// A badge for the flag.
struct LobbyGangBadgeEnum {
  int32_t id = 0;
  Text enumName;  ///< in the badge icons
  Text description;
  int32_t unlockLevel = 0;  ///< of the alliance; 99: never
  int32_t locked = 0;       ///< 1: only for alliances that were given it
};
struct TLobbyGangBadgeEnum : Table<LobbyGangBadgeEnum> {};

/// A level of an alliance's battle score.
struct LobbyGangBattlescoreLevel {
  int32_t level = 0;
  int32_t battlescore = 0;
  Text name;
  Text icon;  ///< sprite

  int32_t key() const { return level; }
};
struct TLobbyGangBattlescoreLevel : Table<LobbyGangBattlescoreLevel> {};

/// An award for an alliance's money. Only kept, not read.
struct LobbyGangAwardLevel {
  int32_t level = 0;
  int32_t needGangMoney = 0;
  int32_t awardGoodsId = 0;

  int32_t key() const { return level; }
};
struct TLobbyGangAwardLevel : Table<LobbyGangAwardLevel> {};

/// A building of the alliance's base.
struct LobbyGangBuild {
  int32_t id = 0;
  Text name;
  Text explain;
};

struct TLobbyGangBuild {
  Map<int32_t, LobbyGangBuild> buildMap;
};

struct LobbyGangBuildLevelKey {
  int32_t id = 0, level = 0;
};

/// One level of such a building.
struct LobbyGangBuildLevel {
  int32_t id = 0;
  int32_t level = 0;
  Text name;
  int32_t exp = 0;
  int32_t member = 0;
  int32_t drop = 0;
  int32_t space = 0;
  Text curResult;
};

struct TLobbyGangBuildLevel {
  Map<LobbyGangBuildLevelKey, LobbyGangBuildLevel> buildLevelMap;
};

/// A technology that refits a group of units. Only kept, not read.
struct LobbyGangRefitTech {
  int32_t armyGroup = 0;
  Text techName = "0";
  int32_t rank = 0;
  Text icon = "0";

  int32_t key() const { return armyGroup; }
};
struct TLobbyGangRefitTech : Table<LobbyGangRefitTech> {};

struct LobbyGangRefitTechLevelKey {
  int32_t armyGroup = 0, level = 0;
};

/// One level of such a technology. Only kept, not read.
struct LobbyGangRefitTechLevel {
  int32_t armyGroup = 0;
  int32_t level = 0;
  int32_t maxExp = 0;
  int32_t load = 0;
  Text desc = "0";

  LobbyGangRefitTechLevelKey key() const { return {armyGroup, level}; }
};
struct TLobbyGangRefitTechLevel : Table<LobbyGangRefitTechLevel> {};

/// A group of rights.
struct GangFirstFunction {
  int32_t id = 0;
  Text name;
  Text description;
};

struct TGangFirstFunction {
  Map<int32_t, GangFirstFunction> functions;
};

/// A right that members can have.
struct GangPrivilege {
  int32_t id = 0;
  Text name;
  int32_t firstFunction = 0;            ///< its group
  Map<int32_t, bool> defaultOpenState;  ///< on or off at first
  bool configurable = true;
  Text description;
};

struct TGangDuty {
  Map<int32_t, Text> duties;
};

struct TGangPrivilege {
  Map<int32_t, GangPrivilege> privileges;
};

}  // namespace kx::path
