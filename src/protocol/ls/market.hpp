#pragma once

#include "net/record.hpp"
#include "protocol/common.hpp"

namespace kx::ls::protocol::market {

/// Asks what a market offers.
struct TradingMarketInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 4001);
  struct Data {
    MapObjId id;
  };
};

/// One ware on offer. It can be bought once.
struct TradingMarketWare {
  int32_t instanceId = 0;  ///< its number in this market
  int32_t goodsId = 0;
  int32_t goodsNumber = 0;
  int32_t costId = 0;  ///< goods id of the price
  int32_t costNumber = 0;
  bool wasBought = false;
  int32_t mark = 0;  ///< above 0: shown marked
};

/// What a market offers, and the means at hand.
struct TradingMarketInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 4002);
  struct Data {
    MapObjId id;
    int64_t nextRefreshTime = 0;  ///< ms until new wares come by themselves
    int32_t diamond = 0;
    int32_t militaryExpenditure = 0;
    int32_t people = 0;
    int32_t steel = 0;
    int32_t oil = 0;
    int32_t rubber = 0;
    int32_t rareMineral = 0;
    List<TradingMarketWare> wares;
    int32_t refreshNum = 0;  ///< of refreshMaxNum
    int32_t refreshMaxNum = 0;
    int32_t goodsId = 0;  ///< what a refresh costs
    int32_t costNum = 0;  ///< how many of it
    int32_t maxNum = 0;   ///< how many of it the player has
    int32_t costDiamond = 0;

    /// The stock of one of the resources above by its goods id; null for other goods.
    int32_t* Stock(int32_t goods) {
      switch (goods) {
        case 1:
          return &militaryExpenditure;
        case 2:
          return &people;
        case 3:
          return &steel;
        case 4:
          return &rareMineral;
        case 5:
          return &rubber;
        case 8:
          return &oil;
        case 12:
          return &diamond;
        default:
          return nullptr;
      }
    }
  };
};

/// Buys a ware.
struct TradingMarketBuyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 4003);
  struct Data {
    MapObjId id;
    int32_t wareId = 0;  ///< its instanceId
  };
};

/// Whether the ware is bought.
struct TradingMarketBuyRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 4004);
  struct Data {
    int32_t retCode = 0;
    MapObjId id;
    int32_t wareId = 0;
  };
};

/// Asks what a refresh costs in diamonds.
struct TradingMarketRefreshDiamondReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 4005);
  struct Data {
    MapObjId id;
  };
};

/// The price of a refresh.
struct TradingMarketRefreshDiamondRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 4006);
  struct Data {
    MapObjId id;
    int32_t diamond = 0;  ///< for all of its costNum goods
  };
};

/// Has new wares brought. The next TradingMarketInfoRes has them.
struct TradingMarketRefreshReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 4007);
  struct Data {
    MapObjId id;
    int32_t goodsId = 0;
    int32_t costNum = 0;      ///< the goods paid
    int32_t costDiamond = 0;  ///< for the goods that the player lacks
  };
};

/// Has the server send the player's diamonds again, with the next SynRoleInfo.
struct UpdateGemReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 4009);
  struct Data {};
};

void Register(ProtocolRows& rows);

}  // namespace kx::ls::protocol::market
