#pragma once

#include "config/table.hpp"

namespace kx::path {

/// An item of the lobby's store.
struct LobbyShop {
  int32_t id = 0;  ///< equals the goods sold
  Text name = "0";
  int32_t showType = 0;
  int32_t costType = 0;
  int32_t status = 0;
  Text icon = "0";
  int32_t goodsId = 0;
  int32_t goodsCount = 0;
  int32_t isHot = 0;
  int32_t isNew = 0;
  int32_t isLimitTime = 0;
  Text limitTimeStartTime = "0";
  Text limitTimeEndTime = "0";
  int32_t originalPrice = 0;  ///< diamonds for one
  int32_t specialPrice = 0;
  Text specialPriceStartTime = "0";
  Text specialPriceEndTime = "0";
  int32_t limitSingleCount = 0;
  int32_t limitServerCount = 0;
  Text describetion = "0";
  int32_t isClearLimitCnt = 0;
  int32_t pri = 0;
  int32_t conerMark = 0;
  int32_t gangMemberShareGoods = 0;
};
struct TLobbyShop : Table<LobbyShop> {};

/// A bag of goods sold for money.
struct LobbyGiftbag {
  int32_t id = 0;  ///< the pay product of the offer
  Text name = "0";
  int32_t status = 0;
  Text icon = "0";
  int32_t diamond = 0;
  int32_t diamondshare = 0;
  int32_t crystal = 0;
  int32_t crystalshare = 0;
  int32_t gold = 0;
  int32_t goldshare = 0;
  Text goodsIds = "0";     ///< "goods|goods"
  Text goodsCounts = "0";  ///< "count|count", one for each of `goodsIds`
  Text goodsshare = "0";
  Text officerIds = "0";
  Text officershare = "0";
  int32_t isHot = 0;
  int32_t isNew = 0;
  int32_t isLimitTime = 0;
  Text limitTimeStartTime = "0", limitTimeEndTime = "0";  ///< date and time
  int32_t limitSingleCount = 0;                           ///< purchases a player may make; 0: it is sold out
  Text describetion = "0";
  int32_t pri = 0;        ///< place in the list
  int32_t conerMark = 0;  ///< number of the corner mark
  int32_t type = 0;       ///< the group; what a player has seen is kept for each group
  Text typeName;          ///< the group's name
  Text content1;
  Text content2;
  Text bonus;
  Text limitDesc;
  int32_t vipLevel = 0;
  int32_t roleLevel = 0;
  int32_t preGiftBagId = 0;  ///< the bag that must be bought before
  int32_t order = 0;
  int32_t displayCondition = 0;
  int32_t displayDurTime = 0;
  int32_t displayCoolDown = 0;
  int32_t displayTimes = 0;
};
struct TLobbyGiftbag : Table<LobbyGiftbag> {};

/// The price of the next exchange of diamonds for gold.
struct LobbyGold {
  int32_t num = 0;  ///< how many-th exchange, from 1
  int32_t diamond = 0;
  int32_t gold = 0;
  int32_t randomId = 0;

  int32_t key() const { return num; }
};
struct TLobbyGold : Table<LobbyGold> {};

/// A product that is paid with real money.
struct PayPrototype {
  int32_t itemId = 0;
  Text waresId = "0";  ///< the product's id in the platform's store
  Text name = "0";
  Text nameCopy = "0";
  Text icon = "0";
  Text desc = "0";
  Text extraDesc = "0";
  int32_t gem = 0;           ///< diamonds bought
  int32_t giftGem = 0;       ///< diamonds on top
  int32_t firstGiftGem = 0;  ///< diamonds on top of the first purchase
  double price = 0;
  int32_t gangShareGoods = 0;
  bool isHot = false;
  int32_t type = 0;
  int32_t productId = 0;
  int32_t limitBattleId = 0;
  int32_t pri = 0;
  int32_t isDiscount = 0;

  int32_t key() const { return itemId; }
};
struct TPayPrototype : Table<PayPrototype> {};

/// A shelf of the random store.
struct RandomshopStorage {
  int32_t id = 0;
  int32_t showType = 0;
  int32_t isLimitTime = 0;
  int32_t dropIds = 0;
  Text limitTimeStartTime = "0";
  Text limitTimeEndTime = "0";
  int32_t isOpen = 0;
  int32_t order = 0;
  int32_t isSale = 0;
  int32_t goodsSale = 0;
  int32_t saleDisplayMode = 0;
};
struct TRandomshopStorage : Table<RandomshopStorage> {};

struct RandomshopInfoKey {
  int32_t id = 0, rate = 0;
};

/// An item of the random store.
struct RandomshopInfo {
  int32_t id = 0;    ///< the group
  int32_t rate = 0;  ///< the entry in it
  Text icon = "0";
  Text name = "0";
  int32_t goodsId = 0;
  int32_t goodsCount = 0;
  int32_t originalPrice = 0;
  int32_t limitBuycount = 0;  ///< purchases allowed
  int32_t costType = 0;       ///< the currency
  Text describetion = "0";
  Text priceSetting = "0";  ///< the price by the number already bought

  RandomshopInfoKey key() const { return {id, rate}; }
};
struct TRandomshopInfo : Table<RandomshopInfo> {};

/// What a VIP level costs and brings. Levels run from 0 without a gap, in order; a bonus below 1 is none.
struct VipLevel {
  int32_t level = 0;
  Text name;
  double payPrice = 0;               ///< VIP points needed
  Text specialGiftBag;               ///< "goods|count,goods|count"
  int32_t specialGiftBagMaxNum = 0;  ///< how many may be bought
  int32_t specialGiftBagPrice = 0;
  int32_t oldSpecialGiftBagPrice = 0;  ///< shown beside the price
  Text dailyGiftBag;                   ///< as `specialGiftBag`
  int32_t dailyGiftBagMaxNum = 0;
  int32_t dailyGiftBagPrice = 0;
  int32_t oldDailyGiftBagPrice = 0;
  int32_t pressGoldPlusNum = 0;
  Text medals;
  Text headicons;  ///< unlocked from here on: "icon|icon"
  int32_t friendsPlusNum = 0;
  int32_t armyPlusNum = 0;        ///< troops
  int32_t leadershipPlusNum = 0;  ///< leadership points
  int32_t cityBagPlusNum = 0;
  Text buffPlus;
  int32_t closePlus = 0;            ///< percent on top of a day's battle reward
  int32_t crystalPlusNum = 0;       ///< crystals on top of what a tip shows
  int32_t procQueuePlusNum = 0;     ///< places in production queues
  int32_t policyPlusNum = 0;        ///< policy points
  int32_t tradeRefreshPlusNum = 0;  ///< refreshes of the trade store
  int32_t transPlusNum = 0;         ///< transport teams
  Text description;                 ///< one privilege a line, parted by '|'

  int32_t key() const { return level; }
};
struct TVipLevel : Table<VipLevel> {
  /// What a level brings. One that the table lacks brings nothing.
  const VipLevel& Privileges(int32_t level) const;
};

}  // namespace kx::path
