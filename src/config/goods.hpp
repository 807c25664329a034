#pragma once

#include "config/table.hpp"

namespace kx::path {

/// Anything that can lie in a bag or a store.
struct Goods {
  int32_t id = 0;
  Text name;
  int32_t goodsType = 0;  ///< 3: a weapon
  int32_t armyType = 0;   ///< of a weapon
  int32_t labelId = 0;    ///< the icon bundle, see `IconBundleType`
  int32_t price = 0;      ///< what selling one brings; 0: can't be sold
  Text vKey;
  float vVal = 0;
  Text vVals;
  int32_t includeid = 0;
  Text description = "0";
  Text functionDeclaration = "0";
  float maintainFee = 0;
  float desNum = 0;
  float loadFactor = 0;  ///< weight of one in a transport
  float minPrice = 0;
  float maxPrice = 0;
  Text icon = "0";  ///< in the bundle of `labelId`
  int32_t flag = 0;
  Text explain = "0";
  int32_t quality = 0;  ///< picks the frame
  int32_t canUse = 0;   ///< 1: can be used from the bag
  int32_t roleLevel = 0;
  int32_t mark = 0;      ///< sprite number of the corner mark, from 1
  int32_t fragment = 0;  ///< 1: a card, one of many that unlock a weapon or a policy
  int32_t pri = 0;       ///< place in sorted lists
  Text tipsdesc;
  int32_t tipstype = 0;    ///< its label is the text "TipsType" and this number
  float diamondprice = 0;  ///< of one, where diamonds stand in for missing ones
};
struct TGoods : Table<Goods> {};

/// What the next refresh costs; 0 is free.
struct CurrencyCost {
  int32_t id = 0;               ///< how many-th refresh, from 1
  int32_t lobbyMissionRe = 0;   ///< crystals, for the daily missions
  int32_t battleMissionRe = 0;  ///< crystals, for the missions of a battle
  int32_t refreshBusinessCenterShop = 0;
  Text refreshBusinessCenterGoodsId;
  int32_t gangContributeNeedGold = 0, gangContributeNeedDiamond = 0;  ///< price of a contribution to the alliance
};
struct TCurrencyCost : Table<CurrencyCost> {};

/// The reward of one day's check-in.
struct DailySign {
  int32_t id = 0;  ///< the day
  int32_t goodsId = 0;
  int32_t goodsNum = 0;
  int32_t vipLevel = 0;  ///< from this level on the count is multiplied
  int32_t vipRate = 0;   ///< by this; below 2: not at all

  int32_t CountFor(int32_t vip) const { return vip >= vipLevel && vipRate > 1 ? goodsNum * vipRate : goodsNum; }
};
struct TDailySign : Table<DailySign> {};

struct LobbyRandomKey {
  int32_t id = 0, rate = 0;
};

/// One entry of a random reward pool.
struct LobbyRandom {
  int32_t id = 0;    ///< the pool
  int32_t rate = 0;  ///< the entry
  Text reward;       ///< "goods,count"
  int32_t contribution = 0;
  int32_t flag = 0;
  int32_t display = 0;  ///< 1: shown among a battle's awards
};

struct TLobbyRandom {
  Map<LobbyRandomKey, LobbyRandom> randomMap;
};

/// Goods that an alliance's reward chests can hold.
struct GangMemberShareGoods {
  int32_t goodsId = 0;
  Text howToGain = "0";  ///< a text for people

  int32_t key() const { return goodsId; }
};
struct TGangMemberShareGoods : Table<GangMemberShareGoods> {};

}  // namespace kx::path

namespace kx::resouce::tech {

/// What a hit or a victory may drop.
struct DropBean {
  int32_t id = 0;
  Text dropContent;  ///< "goods_chance_count#goods_chance_count"; a chance of 10000 is certain
  int32_t rule = 0;
};

struct Drops {
  Map<int32_t, DropBean> drops;
};

}  // namespace kx::resouce::tech
