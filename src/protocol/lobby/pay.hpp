#pragma once

#include "net/record.hpp"

namespace kx::lobby::protocol::pay {

/// A product that is sold for money.
struct GemItemBean {
  int32_t itemId = 0;
  Text waresId;  ///< the product in the store of the device
  Text name;
  Text icon;
  Text desc;
  Text extraDesc;
  int32_t gem = 0;           ///< diamonds in it
  int32_t giftGem = 0;       ///< diamonds on top
  int32_t firstGiftGem = 0;  ///< on top the first time, in place of giftGem
  double price = 0;          ///< US dollars
  bool isHot = true;
  bool isDiscount = true;
  int32_t type = 0;           ///< 0 diamonds, 1 officer, 2 gift bag of the lobby, 3 gift bag of a battle
  int32_t productId = 0;      ///< the officer or gift bag
  int32_t limitBattleId = 0;  ///< the battle that it is sold in; below 1: any
  int32_t buyCount = 0;       ///< times that the role has bought it
  Text nameCopy;              ///< the name that analytics get

  /// All diamonds that it brings now.
  int32_t Diamonds() const { return gem + (firstGiftGem != 0 ? firstGiftGem : giftGem); }
};

/// Asks for the products.
struct GetGemShopReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1801);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The products.
struct GetGemShopRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1802);
  struct Data {
    List<GemItemBean> gemItems;
  };
};

/// Never sent: the lobby hears of payments from the pay centre.
struct NotifyServerAddGemReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1803);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    Text appleReceitp;
  };
};

/// Whether the receipt holds.
struct NotifyServerAddGemRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1804);
  struct Data {
    int32_t resultCode = 0;
    Text msg;
  };
};

/// Asks for the state of the daily gifts.
struct GetDailyBoonUIReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1805);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The free gift of the day ("normal") and that of the month card.
struct GetDailyBoonUIRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1806);
  struct Data {
    int32_t curGem = 0;
    int32_t curCrystal = 0;
    int32_t curHorn = 0;
    int32_t monthCardSwitch = 0;
    Text monthCardItemId;         ///< its waresId
    int32_t normalBoonState = 0;  ///< 1 to be collected, 2 collected
    int32_t normalBoonGemCnt = 0;
    int32_t normalBoonCrystalCnt = 0;
    int32_t normalBoonHornCnt = 0;
    int32_t monthCardState = 0;  ///< 1 and 2 running, 3 for sale
    int32_t monthCardBuyGem = 0;
    int32_t monthCardBoonPerDay = 0;  ///< diamonds
    int32_t monthCardBoonPerDayCrystal = 0;
    int32_t monthCardBoonRemainDays = 0;
    int64_t waitQueueEndTime = 0;  ///< of a bought queue, in milliseconds of the server's clock
  };
};

/// Collects a daily gift.
struct GainDailyBoonReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1807);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t boonType = 0;  ///< 1 the free gift, 2 that of the month card
  };
};

/// What the role has afterwards. The client asks for it anew.
struct GainDailyBoonRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1808);
  struct Data {
    int32_t curGem = 0;
    int32_t curCrystal = 0;
    int32_t curHorn = 0;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::lobby::protocol::pay
