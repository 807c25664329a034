#pragma once

#include "config/table.hpp"

namespace kx::path {

/// A commander.
struct Officer {
  int32_t id = 0;
  int32_t quality = 0;  ///< picks colour and frame
  Text name;
  Text icon;  ///< portrait; with "_b" in the hero icons
  Text country;
  int32_t serviceType = 0;  ///< 1 army, 2 navy, 3 air
  int32_t sex = 0;
  Text description;
  Text born_skills;
  int32_t born_rank = 0;
  int32_t historical = 0;  ///< above 0: a historical figure; the highest come first
  int32_t army_addition_land = 0;
  int32_t army_addition_sea = 0;
  int32_t army_addition_air = 0;
  int32_t enhance_group = 0;
  int32_t equip_group = 0;  ///< the `id` of his `OfficerRankKey`s
};

struct TOfficer {
  Map<int32_t, Officer> officerMap;
};

/// A commander's skill.
struct OfficerSkill {
  int32_t id = 0;
  Text name;
  Text major;
  int32_t level = 0;
  Text buffs;
  Text condition;
  float ratio = 0;
  float atk_infantry = 0;
  float atk_vehicle = 0;
  float atk_armor = 0;
  float atk_build = 0;
  float atk_air = 0;
  float atk_ship = 0;
  float max_hp = 0;
  float defence = 0;
  float power = 0;
  Text icon;
  Text explain;
  Text talk;
  Text cast_effect;
  Text receive_effect;
};

struct TOfficerSkill {
  Map<int32_t, OfficerSkill> officerSkillMap;
};

struct OfficerEnhanceKey {
  int32_t group = 0, level = 0;
};

/// What training adds to a group of officers. Only kept, not read.
struct OfficerEnhance {
  int32_t group = 0;
  int32_t level = 0;
  int32_t addition_army = 0;
  int32_t addition_navy = 0;
  int32_t addition_air = 0;
};

struct TOfficerEnhance {
  Map<OfficerEnhanceKey, OfficerEnhance> officerEnhanceMap;
};

struct OfficerEnhanceLevelKey {
  int32_t quality = 0, level = 0;
};

/// What training costs. Only kept, not read.
struct OfficerEnhanceLevel {
  int32_t quality = 0;
  int32_t level = 0;
  int32_t fullexp = 0;
  float price = 0;
  Text decompose;
};

struct TOfficerEnhanceLevel {
  Map<OfficerEnhanceLevelKey, OfficerEnhanceLevel> officerEnhanceLevelMap;
};

struct OfficerRankKey {
  int32_t id = 0, armyLevel = 0;
};

/// A rank with the equipment that it asks for, as ids of `OfficerEquiment`.
struct OfficerRank {
  int32_t manageGang = 0;
  int32_t slot_dress = 0;
  int32_t slot_weapon = 0;
  int32_t slot_medal = 0;
  int32_t slot_book = 0;
  int32_t slot_decorate = 0;
  int32_t slot_flag = 0;
  float hpVal = 0;
  float infantryVal = 0;
  float vehicleVal = 0;
  float armorVal = 0;
  float buildVal = 0;
  float airVal = 0;
  float shipVal = 0;
  int32_t defenceVal = 0;
  float power_factor = 0;
};

struct TOfficerRank {
  Map<OfficerRankKey, OfficerRank> officerRankMap;
};

/// A piece of equipment.
struct OfficerEquiment {
  int32_t id = 0;  ///< its goods id
  Text name;
  int32_t isUnload = 0;
  /// What it adds to the troop.
  float hpVal = 0, infantryVal = 0, vehicleVal = 0, armorVal = 0, buildVal = 0, airVal = 0, shipVal = 0;
  int32_t defenceVal = 0;
  Text rankCondition, typeCondition;  ///< who can wear it, as a text for people
  int32_t type = 0;
};

struct TOfficerEquiment {
  Map<int32_t, OfficerEquiment> officerEquimentMap;
};

struct OfficerRankProKey {
  int32_t serviceType = 0, officerLevel = 0;
};

/// The badge of a rank in one branch.
struct OfficerRankPro {
  int32_t serviceType = 0;
  int32_t officerLevel = 0;  ///< the rank
  Text icon;                 ///< sprite
  Text rankName = "0";
  int32_t armyLevel = 0;

  OfficerRankProKey key() const { return {serviceType, officerLevel}; }
};
struct TOfficerRankPro : Table<OfficerRankPro> {};

/// An officer who can be bought.
struct OfficerInfoNew {
  int32_t id = 0;
  Text name;
  Text title;
  Text dec;
  Text icon;                ///< portrait; with "_b" in the officer icons
  int32_t diamond = 0;      ///< price; below 0: not sold for diamonds
  int32_t gold = 0;         ///< price; below 0: not sold for gold
  int32_t dollar = 0;       ///< above 0: sold for real money
  int32_t expType = 0;      ///< the curve, see `OfficerLevelNew`
  Text propertyType;        ///< "property,property", see `OfficerPropertyNew`
  Text propertyName;        ///< one name for each
  Text startTime, endTime;  ///< when he is sold; empty: always
  Text headIds;
  Text discount;
  Text discountEndTime;
  Text diffNewOldTime;                                ///< parts old players from new ones
  int32_t showNewOldtype = 0;                         ///< 0 for everybody, 1 for old players, else for new ones
  int32_t exchangeGoodsId = 0, exchangeGoodsNum = 0;  ///< price in goods, where both are set
  int32_t isExchange = 0;
};
struct TOfficerInfoNew : Table<OfficerInfoNew> {};

struct OfficerLevelNewKey {
  int32_t expType = 0, level = 0;
};

/// A level on an officer's way up.
struct OfficerLevelNew {
  int32_t expType = 0;  ///< the curve
  int32_t level = 0;
  int32_t exp = 0;  ///< needed for the next level

  OfficerLevelNewKey key() const { return {expType, level}; }
};
struct TOfficerLevelNew : Table<OfficerLevelNew> {};

struct OfficerPropertyNewKey {
  int32_t propertyId = 0, level = 0;
};

/// All that a property adds at one level of the officer.
struct OfficerPropertyNew {
  int32_t propertyId = 0;
  int32_t level = 0;
  int32_t attrType = 0;  ///< 2: percentages
  Text armyType;
  float hpFactor = 0;
  float moveSpeed = 0;
  float viewRadius = 0;
  int32_t maxFood = 0;
  int32_t maxBullet = 0;
  int32_t maxFuel = 0;
  float foodFactor = 0;
  float bulletFactor = 0;
  float fuelFactor = 0;
  float infantryFactor = 0;
  float vehicleFactor = 0;
  float armorFactor = 0;
  float buildFactor = 0;
  float airFactor = 0;
  float shipFactor = 0;
  float defenceVal = 0;
  float attackRange = 0;
  float loadFactor = 0;
  float transportMaxLoad = 0;
  float repairHp = 0;
  float rebuildTime = 0;
  float rebuildHpFactor = 0;
  float money = 0;
  float oil = 0;
  float steel = 0;
  float rubber = 0;
  float people = 0;
  float supplyReduce = 0;
  int32_t areaEffect = 0;
  Text targetweaponType;
  float attackVal = 0;
  float morale = 0;  ///< 1: named as morale
  float moraleFactor = 0;

  OfficerPropertyNewKey key() const { return {propertyId, level}; }
};
struct TOfficerPropertyNew : Table<OfficerPropertyNew> {};

/// A training for officers in the lobby.
struct MilitaryTraining {
  int32_t iD = 0;
  Text name = "0";
  Text icon = "0";                     ///< with "_b" in the campaign icons
  int32_t minlevel = 0, maxlevel = 0;  ///< officers that it takes
  int32_t time = 0;                    ///< minutes
  int32_t maxofficernum = 0;           ///< places
  int32_t exp = 0, gold = 0;           ///< before the bonus
  int32_t goodsid = 0;                 ///< special goods
  float goodsrate = 0;                 ///< their chance in percent
  int32_t base1 = 0, base2 = 0;        ///< how the officers' strength makes the bonus
  float minrate = 0, maxrate = 0;      ///< its range

  int32_t key() const { return iD; }
};
struct TMilitaryTraining : Table<MilitaryTraining> {};

}  // namespace kx::path
