#pragma once

#include "config/table.hpp"

namespace kx::path {

/// A battlefield, as lists, rooms and the battle itself show it.
struct BattlefieldLegacy {
  int32_t id = 0;
  Text name;
  int32_t type = 0;
  Text map_file;            ///< base name of its map data and map texts
  int32_t playerLimit = 0;  ///< of one running copy
  Text playerNum;
  Text relation;      ///< toward other players: 1 enemy, 2 friend, else neutral; the first of "a,b"
  Text gangRelation;  ///< toward other alliances, in the same way
  int32_t npcRelation = 0, factionNpcRelation = 0, factionGangRelation = 0;  ///< 1 enemy, 2 friend, else neutral
  Text entryMode;
  Text level;   ///< battle score level that it takes to enter: the first of "a,b"
  Text player;  ///< members a room needs and can hold: "low,high"
  Text officerCondition;
  List<int32_t> armyProduceList, airProduceList, navyProduceList;  ///< weapon ids
  List<int32_t> armamentProduceList;
  List<int32_t> builidngCreateList;
  List<int32_t> gangBuilidngCreateList;
  List<int32_t> transportTruck;
  List<int32_t> centerBuilidng;
  List<int32_t> npcArmyList;
  Text description;
  Text availableButton;
  Text background;
  Text policyLimit;
  Text gangDrop;
  int32_t memberType = 0;  ///< 1 personal, 2 alliance
  int32_t rewardType = 0;
  Text icon;  ///< texture of the campaign icons
  int32_t needGangLevel = 0;
  int32_t needPersonlPass = 0;
  int32_t needGangPass = 0;
  int32_t hardLevel = 0;  ///< lit stars
  int32_t camp = 0;       ///< see `CountryEnum`
  Text areaLimitGang;     ///< the limit for alliances: the sum of the numbers in "x,number|x,number"; 0: none
  Text bgMusic;           ///< "clip|clip"
  int32_t timeLimit = 0;  ///< minutes
  Text winDescription;
  Text operationTarget;
  bool areaSwitch = true;  ///< players without a city may join an area or be born again
  int32_t defaultGang = 0;
  int32_t officerNum = 0;
  int32_t vPoint = 0;  ///< victory points
  int32_t vPointDisplay = 0;
  int32_t vPointSize = 0;
  Text vPointRule;  ///< ways to earn them: "name#points*name#points"
  int32_t vGoldSmall = 0;
  int32_t vGoldBig = 0;
  Text vGoldRule;
  Text weaponName;
};

struct TBattlefieldLegacy {
  Map<int32_t, BattlefieldLegacy> battlefieldMap;
};

/// The servers' own definition of a battlefield. The client reads only the fields with a comment.
struct Battlefield {
  int32_t id = 0;  ///< the same as in `BattlefieldLegacy`
  Text name;
  int32_t type = 0;
  Text mapFile;
  int32_t playerLimit = 0;
  Text playerNum;
  Text relation;
  Text gangRelation;
  int32_t npcRelation = 0;
  int32_t factionNpcRelation = 0;
  int32_t factionGangRelation = 0;
  Text entryMode;
  Text level;
  Text player;
  Text officerCondition;
  Text armyProduceList;
  Text airProduceList;
  Text navyProduceList;
  Text armamentProduceList;
  Text gangArmamentProduceList;
  Text builidngCreateList;
  Text gangBuilidngCreateList;
  Text transportTruck;
  Text centerBuilidng;
  Text npcArmyList;
  Text description;
  Text availableButton;
  Text background;
  Text policyLimit;
  Text gangDrop;
  int32_t memberType = 0;
  int32_t rewardType = 0;
  Text icon;
  int32_t initPeopleOfFirstCity = 0;
  Text initGoodsOfFirstCity;
  int32_t initPeopleOfNotFirstCity = 0;
  Text initGoodsOfNotFirstCity;
  int32_t initRoleMoney = 0;
  int32_t needGangLevel = 0;
  int32_t needPersonlPass = 0;
  int32_t needGangPass = 0;
  int32_t hardLevel = 0;
  int32_t camp = 0;
  int32_t openCostGangMoney = 0;
  int32_t bonus = 0;
  int32_t peopleCost = 0;
  int32_t endEnterTime = 0;
  Text areaLimitGang;
  Text bgMusic;
  int32_t timeLimit = 0;
  Text winDescription = "0";
  int32_t endPlayerNumber = 0;
  Text operationTarget = "0";
  int32_t unlockTime = 0;
  bool areaSwitch = false;
  int32_t defaultGang = 0;
  int32_t officerNum = 0;
  bool dayReward = false;
  float weight = 10;
  int32_t vPoint = 0;
  int32_t vPointDisplay = 0;
  int32_t vPointSize = 0;
  Text vPointRule = "0";
  int32_t vGoldSmall = 0;
  int32_t vGoldBig = 0;
  Text vGoldRule = "0";
  int32_t order = 0;
  Text weaponName = "0";
  int32_t showable = 0;
  int32_t canVoteTime = 0;
  int32_t voteType = 0;  ///< 1: the vote for a winner looks like a championship
  int32_t voteNeedPercent = 0;
  int32_t isShowWhenCantEnter = 0;
  int32_t isNew = 0;
  int32_t voteExtendMinutes = 0;
  int32_t policyCD = 0;
  int32_t policyNum = 0;          ///< policies that may be studied in the battle
  int32_t missiongoalisOpen = 0;  ///< 1 and 2: made for newcomers, 2 as a fast battle
  int32_t missionGuide = 0;       ///< 1: missions point at what is to be done
  Text mapMorvelName = "0";       ///< texture of the situation map, and template of the area selection
  int32_t filterRule = 0;
  Text canVoteCauseNoPeople = "0";
  int32_t matchRuleId = 0;
  Text matchRuleDesc = "0";
};
struct TBattlefield : Table<Battlefield> {};

/// Why a battle ended.
struct BattlefieldEndDescription {
  Text id = "0";
  Text description;  ///< with {0}, {1} for the parameters of the cause

  const Text& key() const { return id; }
};
struct TBattlefieldEndDescription : Table<BattlefieldEndDescription> {};

/// The tournament cups of a battlefield.
struct BattlefieldCup {
  int32_t battleId = 0;
  int32_t openNeedCopper = 0;
  int32_t openNeedCopperMax = 0;
  int32_t openNeedSilver = 0;
  int32_t openNeedSilverMax = 0;
  int32_t openNeedGold = 0;
  int32_t openNeedGoldMax = 0;
  int32_t openNeedTopx = 0;
  int32_t openNeedPlayedHours = 0;
  int32_t openNeedPlayedHoursMax = 0;
  /// What one cup counts; the first row holds for all battlefields.
  int32_t cupGoldScore = 0, cupSilverScore = 0, cupCopperScore = 0;
  int32_t championScale = 0;
  int32_t winnerScale = 0;
  int32_t needGangMatchLevel = 0;  ///< 1 to 3

  int32_t key() const { return battleId; }
};
struct TBattlefieldCup : Table<BattlefieldCup> {};

/// The settings of one battlefield.
struct InitGConfig {
  int32_t battlefieldId = 0;
  Text eRepairHp;
  Text eRepairCost;
  Text eInBuildingRange;
  Text eCityWideLayer;
  Text eInitPeopleOfGangtCity;
  Text eInitGoodsOfGangCity;
  Text eBuildingQuickProductX;  ///< price of ending a construction now: "x|y|z" for each of four ranges of time
  Text eArmyQuickProductX;      ///< the same for a production
  Text eBattleScoreNpc;
  Text eBattleScorePlayer;
  Text landMoveSpeedScale;
  Text airMoveSpeedScale;
  Text seaMoveSpeedScale;
  Text attackSpeedScale;
  Text resScale;
  Text attackValScale;
  Text armyCreateTimeScale;
  Text techStudyTimeScale;
  Text npcTimeScale;
  Text techTimeScale;
  Text eBuildDestroy;
  Text eDistrictBuildNum;        ///< build queues: "centre building|count,..."
  int32_t eNPCStrengthShow = 0;  ///< 1: newcomers are warned of battles that they can't win
  /// "low|high": with at most the enemy's strength times low one can't win, times high not easily.
  Text eNPCStrengthNum;
  int32_t eBattleCleanOutRoleTime = 0;
  Text eBuildingQuickPacifyX;  ///< the same for a repair
  int32_t eNotHaveCityTime = 0;

  int32_t key() const { return battlefieldId; }
};
struct TInitGConfig : Table<InitGConfig> {};

struct MapTerrainEffectKey {
  int32_t pathType = 0, terrainType = 0;
};

/// How a kind of movement gets along on a kind of terrain.
struct MapTerrainEffect {
  int32_t pathType = 0;     ///< of the army type
  int32_t terrainType = 0;  ///< passability type of the cell
  int32_t pass = 0;
  int32_t speed = 0;  ///< relative to the table's first row
  int32_t attack = 0;
  int32_t defend = 0;

  MapTerrainEffectKey key() const { return {pathType, terrainType}; }
};
struct TMapTerrainEffect : Table<MapTerrainEffect> {};

/// The model of a decoration on the map.
struct TerrainDecoration {
  int32_t id = 0;
  Text decName = "0";  ///< the model's asset
  Text decPath = "0";
};
struct TTerrainDecoration : Table<TerrainDecoration> {};

struct RoleLevelKey {
  int32_t battlefieldId = 0, level = 0;
};

/// A player's level inside one battlefield.
struct RoleLevel {
  int32_t battlefieldId = 0;
  int32_t level = 0;
  int32_t exp = 0;
  Text name = "0";  ///< the rank
  Text monsters = "0";
  Text armys = "0";
  int32_t armyNum = 0;
  int32_t leaderShip = 0;
  Text resId = "0";
  int32_t establishment = 0;  ///< the `armyLevel` of the `ArmyOrganization`

  RoleLevelKey key() const { return {battlefieldId, level}; }
};
struct TRoleLevel : Table<RoleLevel> {};

/// A level of leadership study. The highest is the number of rows less one.
struct LeaderShipPointLevel {
  int32_t level = 0;
  int32_t exp = 0;  ///< needed for the next level
  int32_t lSP = 0;  ///< leadership points that it brings

  int32_t key() const { return level; }
};
struct TLeaderShipPointLevel : Table<LeaderShipPointLevel> {};

}  // namespace kx::path
