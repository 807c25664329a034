#pragma once

#include "config/table.hpp"

namespace kx::path {

/// The card of a unit's technology.
struct LobbyTechInfo {
  int32_t weaponId = 0;     ///< the unit
  int32_t itemId = 0;       ///< goods that serve as the card
  int32_t defenceType = 0;  ///< group on the screen
  int32_t phase = 0;        ///< heading on the screen, from 1
  int32_t sortNum = 0;      ///< place on the screen
  int32_t init = 0;
  int32_t levelUpByDiamond = 0, unlockByDiamond = 0;  ///< 1: diamonds can pay for missing cards

  int32_t key() const { return weaponId; }
};
struct TLobbyTechInfo : Table<LobbyTechInfo> {};

struct LobbyTechCostKey {
  int32_t weaponId = 0, level = 0;
};

/// One level of a unit's technology. The last row is the highest level.
struct LobbyTechCost {
  int32_t weaponId = 0;
  int32_t level = 0;
  Text cost;  ///< of reaching it: "goods|count,goods|count"
  /// What the unit has at this level, on top of its own values.
  float hpFactor = 0, dfFactor = 0, infantryFactor = 0, vehicleFactor = 0, armorFactor = 0, buildFactor = 0,
        airFactor = 0, shipFactor = 0, subFactor = 0, loadFactor = 0;
  int32_t roleExp = 0;

  LobbyTechCostKey key() const { return {weaponId, level}; }
};
struct TLobbyTechCost : Table<LobbyTechCost> {};

struct PolicyKey {
  int32_t id = 0, level = 0;
};

/// One level of a policy.
struct Policy {
  int32_t id = 0;
  int32_t level = 0;
  Text cost;  ///< of reaching it: "goods|count,goods|count"
  Text name;
  int32_t battleCostPoint = 0;  ///< policy points for each use
  int32_t coolingTime = 0;      ///< seconds
  Text describe;
  Text range;      ///< as a text for people
  Text rangeType;  ///< "single", "area" or "circle"
  int32_t circleRadius = 0;
  Text target;  ///< "MapObject" or another kind
  Text camp;
  Text group;
  Text armyType;
  Text weaponType;
  Text buff;         ///< id of the `Buff`
  Text icon;         ///< texture of the policy icons
  Text effect;       ///< template played at a success; empty: none
  int32_t idX = 0;   ///< place in lists
  int32_t flag = 0;  ///< 0: listed
  int32_t type = 0;
  int32_t addArmyFlag = 0;  ///< 1: brings troops
  Text addArmyParam;        ///< "weapon,..."
  int32_t isBornKnew = 0;
  uint8_t effectFlag = 0;  ///< of a circle: 0 once at its centre, else on each unit in it
  Text content;            ///< "label,now,next|label,now,next"
  int32_t roleExp = 0;
  Text showEffect;  ///< over the units: "icon", a template, or empty for nothing

  PolicyKey key() const { return {id, level}; }
};
struct TPolicy : Table<Policy> {};

/// The card of a policy.
struct PolicyInfo {
  int32_t id = 0;
  int32_t itemId = 0;  ///< goods that serve as the card
  Text name;
  int32_t type = 0;     ///< group on the screen
  int32_t phase = 0;    ///< heading on the screen, from 1
  int32_t sortNum = 0;  ///< place on the screen
  Text icon;
  int32_t init = 0;
  int32_t levelUpByDiamond = 0, unlockByDiamond = 0;  ///< 1: diamonds can pay for missing cards
};
struct TPolicyInfo : Table<PolicyInfo> {};

}  // namespace kx::path

namespace kx::resouce::tech {

/// A branch of the technology tree.
struct TechFirstType {
  int32_t id = 0;
  Text name;
  Text description;
};

/// A technology in the tree.
struct TechSecondType {
  int32_t id = 0;
  Text name;
  Text description;
  int32_t firstType = 0;       ///< its branch
  Text preSecondType;          ///< what must be known before
  int32_t posX = 0, posY = 0;  ///< place in the tree
};

/// One level of a technology.
struct TechInfo {
  int32_t id = 0;
  Text name;
  Text description;
  Text tips;
  int32_t firstType = 0;
  int32_t secondType = 0;  ///< the technology
  int32_t historicalYear = 0;
  int32_t level = 0;
  int32_t maxLevel = 0;
  int32_t techScore = 0;
  int32_t difficulty = 0;
  Text preRequisites;
  int32_t costPeople = 0;
  int32_t costMoney = 0;
  int32_t costTime = 0;
  /// Up to five goods and their counts.
  int32_t resId_key1 = 0, num_value1 = 0, resId_key2 = 0, num_value2 = 0, resId_key3 = 0, num_value3 = 0,
          resId_key4 = 0, num_value4 = 0, resId_key5 = 0, num_value5 = 0;
  int32_t drawingid = 0;
  Text effects;
};

/// Goods as technologies once knew them. Only kept, not read: see `Goods`.
struct Good {
  int32_t id = 0;
  Text name;
  int32_t goodType = 0;
  Text description;
};

struct Tech {
  Map<int32_t, TechFirstType> firstTechTypes;
  Map<int32_t, TechSecondType> secondTechTypes;
  Map<int32_t, TechInfo> techInfos;
  Map<int32_t, Good> goods;
};

}  // namespace kx::resouce::tech
