#pragma once

#include "config/table.hpp"

namespace kx::path {

struct BattlefieldCampStagePrizeKey {
  int32_t battleId = 0, stage = 0;
};

/// A stage on the way to victory. Stages count from 1 without a gap, in order.
struct BattlefieldCampStagePrize {
  int32_t battleId = 0;
  int32_t stage = 0;
  Text rewardGoods = "0";  ///< "goods,count|goods,count"
  int32_t needVPoint = 0;  ///< victory points that reach it
  Text refreshBoss = "0";
  Text desc = "0";

  BattlefieldCampStagePrizeKey key() const { return {battleId, stage}; }
};
struct TBattlefieldCampStagePrize : Table<BattlefieldCampStagePrize> {};

struct BattlefieldDayRewardKey {
  int32_t id = 0;
  Text rank;
};

/// The daily reward by rank.
struct BattlefieldDayReward {
  int32_t id = 0;   ///< the battlefield
  Text rank = "0";  ///< "#1" that rank, "3,10" from the third to the tenth, else everybody
  int32_t exp = 0;
  int32_t gold = 0;
  int32_t diamond = 0;
  int32_t crystal = 0;
  Text goods = "0";  ///< "goods,count;goods,count"

  BattlefieldDayRewardKey key() const { return {id, rank}; }
};
struct TBattlefieldDayReward : Table<BattlefieldDayReward> {};

/// A pack of goods sold during a battle.
struct BattlefieldGiftpackage {
  int32_t id = 0;  ///< also its pay product
  Text name;
  Text content;
  int32_t gold = 0;
  int32_t diamond = 0;    ///< the price, where `dollar` is 0
  int32_t dollar = 0;     ///< above 0: sold for real money
  int32_t sceneId = 0;    ///< the battlefield
  Text icon;              ///< sprite
  int32_t timeLimit = 0;  ///< seconds on offer
  Text goods;             ///< "goods,count;goods,count"
  int32_t fake = 0;       ///< the price before the discount
  int32_t itemNum = 0;    ///< goods needed to unlock it
  int32_t itemId = 0;     ///< which ones; missing ones are paid in diamonds
};
struct TBattlefieldGiftpackage : Table<BattlefieldGiftpackage> {};

struct BattlefieldGiftpackageInfoKey {
  int32_t id = 0, level = 0;
};

/// A part of a bought pack that can be taken from some level on.
struct BattlefieldGiftpackageInfo {
  int32_t id = 0;     ///< the pack
  int32_t level = 0;  ///< the player's
  Text prize;         ///< "goods,count|goods,count"

  BattlefieldGiftpackageInfoKey key() const { return {id, level}; }
};
struct TBattlefieldGiftpackageInfo : Table<BattlefieldGiftpackageInfo> {};

struct BattlefieldGiftpackagenewKey {
  int32_t capitalLevel = 0, sceneId = 0;
};

/// The pack that a capital's level brings on offer.
struct BattlefieldGiftpackagenew {
  int32_t capitalLevel = 0;
  int32_t sceneId = 0;  ///< the battlefield
  int32_t giftId = 0;   ///< the pack

  BattlefieldGiftpackagenewKey key() const { return {capitalLevel, sceneId}; }
};
struct TBattlefieldGiftpackagenew : Table<BattlefieldGiftpackagenew> {};

struct BattlefieldPrizePoorDistributionlKey {
  int32_t battlefieldId = 0, rank = 0;
};

/// What a final rank takes from the prize pool.
struct BattlefieldPrizePoorDistributionl {
  int32_t battlefieldId = 0;
  int32_t rank = 0;  ///< from 1
  int32_t gangScale = 0;
  int32_t memberScale = 0;
  int32_t techPoint = 0;
  int32_t gangExp = 0;
  int32_t cupGoldCnt = 0;
  int32_t cupSilverCnt = 0;
  int32_t cupCopperCnt = 0;
  int32_t rankPrivateAddition = 0;  ///< percent that members of the alliance in this place earn more
  int32_t winGangAddition = 0;
  int32_t battleScore = 0;
  int32_t winPrivateMoneyIncome = 0;
  int32_t winPrivateExpIncome = 0;
  int32_t winPrivateBattleScoreIncome = 0;
  int32_t privateRewardAdd = 0;

  BattlefieldPrizePoorDistributionlKey key() const { return {battlefieldId, rank}; }
};
struct TBattlefieldPrizePoorDistributionl : Table<BattlefieldPrizePoorDistributionl> {};

/// What hurting an enemy brings.
struct KillRewards {
  int32_t weaponId = 0;  ///< of who is hurt
  int32_t exp = 0;       ///< for each unit lost
  int32_t dropId = 0;    ///< a `DropBean`, for each unit lost
  Text supply = "0";
  Text army = "0";
  int32_t officerSkillDrop = 0;
  int32_t winPoint = 0;
  Text dropGoods = "0";

  int32_t key() const { return weaponId; }
};
struct TKillRewards : Table<KillRewards> {};

}  // namespace kx::path
