#pragma once

#include "net/record.hpp"

namespace kx::lobby::protocol::shop {

/// Goods in the game store. The flags are 1 or 0.
struct ShopItemBean {
  Text name;
  int32_t itemId = 0;
  Text icon;
  Text describetion;
  int32_t quality = 0;
  int32_t goodsId = 0;
  int32_t pri = 0;  ///< place in the list
  int32_t coner_mark = 0;
  int32_t isHot = 0;
  int32_t isNew = 0;
  int32_t costType = 0;  ///< 2 money, else diamonds
  int32_t isDiscount = 0;
  int32_t originalPrice = 0;
  int32_t specialPrice = 0;  ///< with a discount
  int32_t isLimitTime = 0;
  int32_t remainTime = 0;  ///< seconds
  int32_t isLimitSingleCnt = 0;
  int32_t remainSingleCnt = 0;  ///< left for the role
  int32_t isLimitServerCnt = 0;
  int32_t remainServerCnt = 0;  ///< left for everybody

  int32_t Price() const { return isDiscount == 1 ? specialPrice : originalPrice; }
  /// How many the role may buy for what it has.
  int32_t MostFor(int32_t balance) const;
  /// Key of the text in the corner; empty: no mark.
  std::string Mark() const;
};

/// Goods received.
struct PurchaseResult {
  Text name;
  int32_t itemId = 0;
  Text icon;
  int32_t quality = 0;
  int32_t cnt = 0;
};

/// A place in the random shop.
struct RandomShopCommodityBean {
  int32_t storageId = 0;
  int32_t id = 0;  ///< with `rate` the key of its RandomshopInfo
  int32_t rate = 0;
  int32_t buyCount = 0;  ///< bought by the role
};

/// When the sale of a gift bag ends.
struct RoleGiftInfoBean {
  int32_t id = 0;
  int64_t time = 0;  ///< milliseconds of the server's clock
};

/// Asks for the goods of the game store.
struct LobbyShopListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1301);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The goods of the game store.
struct LobbyShopListRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1302);
  struct Data {
    List<ShopItemBean> shopItemList;
  };
};

/// Buys goods of the game store.
struct LobbyPurchaseItemReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1303);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t itemId = 0;
    int32_t purchaseCnt = 0;
  };
};

/// The goods bought.
struct LobbyPurchaseItemRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1304);
  struct Data {
    List<PurchaseResult> purchaseList;  ///< empty: nothing was bought
  };
};

/// Asks for the goods of the random shop.
struct LobbyRandomShopListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1305);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The goods of the random shop.
struct LobbyRandomShopListRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1306);
  struct Data {
    List<RandomShopCommodityBean> commodityList;
    int64_t refreshTime = 0;  ///< seconds until the goods change
  };
};

/// Buys goods of the random shop.
struct LobbyBuyRandomShopItemReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1307);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t itemId = 0;  ///< the place's storageId
    int32_t purchaseCnt = 0;
  };
};

/// The goods bought.
struct LobbyBuyRandomShopItemRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1308);
  struct Data {
    List<PurchaseResult> purchaseList;  ///< empty: nothing was bought
  };
};

/// Asks for the gift bags on sale.
struct LobbyGiftInfoListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1309);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The gift bags on sale.
struct LobbyGiftInfoListRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1310);
  struct Data {
    List<RoleGiftInfoBean> gifts;
  };
};

/// Asks when the random shop changes its goods.
struct LobbyRandomShopTimeReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1311);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// When the random shop changes its goods.
struct LobbyRandomShopTimeRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1312);
  struct Data {
    int64_t refreshTime = 0;
    int64_t nextRefreshTime = 0;  ///< milliseconds of the server's clock; -1: none
  };
};

/// Asks for a push message about the new goods of the random shop.
struct LobbyRandomShopPushReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1313);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// Whether there will be one.
struct LobbyRandomShopPushRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1314);
  struct Data {
    int32_t errorCode = 0;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::lobby::protocol::shop
