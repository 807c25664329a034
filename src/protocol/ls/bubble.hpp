#pragma once

#include "net/record.hpp"
#include "protocol/common.hpp"

namespace kx::ls::protocol::bubble {

/// Asks for the role's events.
struct BubbleEventReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5501);
  struct Data {
    int32_t type = 0;
  };
};

/// A timed event of the role, placed on the map.
struct BubbleEvent {
  static constexpr int32_t Type_All = 0;  ///< in BubbleEventReq alone
  static constexpr int32_t Type_Tax = 1;
  static constexpr int32_t Type_Affairs = 2;
  static constexpr int32_t Type_Gold = 3;
  static constexpr int32_t Type_MoveCapital = 4;  ///< a role has at most one
  static constexpr int32_t State_Trigger = 101;   ///< can be operated
  static constexpr int32_t State_CD = 102;
  static constexpr int32_t State_Start = 103;
  static constexpr int32_t State_End = 104;  ///< to be forgotten

  int32_t type = 0;
  MapObjId id;         ///< the map object it belongs to
  Vector2D pos;        ///< logic units
  int64_t cd = 0;      ///< ms until it can be operated
  int64_t cd_max = 0;  ///< ms
  int32_t state = 0;
  int32_t price = 0;  ///< crystals, for moving the capital
  int32_t goldNum = 0;

  /// Both are the same event, whatever became of it since.
  bool IsSame(const BubbleEvent& other) const {
    return type == other.type && (type == Type_MoveCapital || id == other.id);
  }
};

/// New and changed events.
struct BubbleEventRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5502);
  struct Data {
    List<BubbleEvent> bubleEventList;
  };
};

/// Operates an event: collects it, moves the capital, or tells that its time is up.
struct BubbleEventOprateReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5503);
  struct Data {
    BubbleEvent bubble;  ///< as last received; for a new capital with the city's id
  };
};

/// The event's new state and what it gave.
struct BubbleEventOprateRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5504);
  struct Data {
    BubbleEvent bubble;
    Map<int32_t, int32_t> goods;  ///< goods id → amount
    Text dialogue;                ///< the story of an affairs event
    float expRate = 0;            ///< factor for goods 10 in that story's box
  };
};

/// Asks for the gift packages; unused.
struct GiftPackageListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5505);
  struct Data {};
};

/// The gift packages.
struct GiftPackageListRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5506);
  struct Data {
    List<int32_t> giftList;
  };
};

/// Asks which rewards of a package the role has received.
struct GiftPackageRecieveListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5507);
  struct Data {
    int32_t giftId = 0;
  };
};

/// The rewards received. It does not say of which package.
struct GiftPackageRecieveListRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5508);
  struct Data {
    List<int32_t> recieveList;  ///< their levels
    bool bought = false;
  };
};

/// Buys a package.
struct GiftPackageBuyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5509);
  struct Data {
    int32_t giftId = 0;
    int32_t buyType = 0;  ///< 2: with diamonds
  };
};

/// Whether the package is bought.
struct GiftPackageBuyRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5510);
  struct Data {
    int32_t code = 0;
  };
};

/// Claims a package's reward for a level.
struct GiftRecieveReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5511);
  struct Data {
    int32_t giftId = 0;
    int32_t level = 0;
  };
};

/// Whether the reward is given.
struct GiftRecieveRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5512);
  struct Data {
    int32_t code = 0;
  };
};

/// Tells that a package was paid in the store.
struct RefreshGiftReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5513);
  struct Data {
    int32_t goodsId = 0;  ///< the store item; -1: unknown
  };
};

/// The answer to it.
struct RefreshGiftRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5514);
  struct Data {
    int32_t code = 0;
  };
};

/// Invites to the battle's chat; unused.
struct InviteBattleChatReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5515);
  struct Data {};
};

/// The battle package that goes with the capital's level.
struct L2CGiftNewRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5516);
  struct Data {
    int32_t giftId = 0;
    bool buyType = true;             ///< it is unlocked already
    int64_t startTime = 0;           ///< ms left to unlock it
    int32_t level = 0;               ///< of the capital
    Map<int32_t, int32_t> goodsMap;  ///< goods id → how many the role has for the unlocking
    bool success = true;             ///< the last unlocking went well
  };
};

/// Unlocks the battle package. L2CGiftNewRep answers.
struct GiftPackageNewBuyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5517);
  struct Data {
    int32_t giftId = 0;
    Map<int32_t, int32_t> goodsMap;  ///< goods id → how many are spent
  };
};

/// Asks for the battle package.
struct L2CGiftNewReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5518);
  struct Data {};
};

void Register(ProtocolRows& rows);

}  // namespace kx::ls::protocol::bubble
