#pragma once

#include "net/record.hpp"
#include "protocol/common.hpp"

namespace kx::ls::protocol::quick {

// Crystals finish a running process now. Each way has two steps: ask for the price, then pay.

/// What is finished.
struct QuickFunction {
  static constexpr int32_t Build = 1;
  static constexpr int32_t BuildUpLevel = 2;
  static constexpr int32_t ArmyForm = 3;  // from here on queues
  static constexpr int32_t ArmySupply = 4;
  static constexpr int32_t ArmyAugment = 5;
  static constexpr int32_t Armament = 6;
  static constexpr int32_t Supplies = 7;
  static constexpr int32_t Rebuild = 8;  // and again a building
  static constexpr int32_t Pacify = 9;
  static constexpr int32_t Destroy = 10;

  int32_t type = 0;
};

/// Asks for the price of finishing an object's process.
struct QuickProgressDiamondReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 3001);
  struct Data {
    MapObjId id;
    QuickFunction qucickFunction;
  };
};

/// The price of finishing an object's process.
struct QuickProgressDiamondRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 3002);
  struct Data {
    int32_t retCode = 0;
    MapObjId id;
    QuickFunction qucickFunction;
    int32_t diamond = 0;   ///< crystals
    int64_t restTime = 0;  ///< ms left of the process
  };
};

/// Finishes an object's process.
struct QuickProgressReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 3003);
  struct Data {
    MapObjId id;
    QuickFunction qucickFunction;
  };
};

/// Whether the process is finished.
struct QuickProgressRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 3004);
  struct Data {
    int32_t retCode = 0;
    MapObjId id;
    QuickFunction qucickFunction;
    int32_t diamond = 0;
  };
};

/// Asks for the price of finishing one entry of a queue.
struct QuickQueueSingleDiamondReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 3005);
  struct Data {
    MapObjId buildId;
    int32_t index = 0;  ///< 0 is in production
    int32_t id = 0;     ///< army type or goods id of the entry
    QuickFunction qucickFunction;
  };
};

/// The price of finishing one entry of a queue.
struct QuickQueueSingleDiamondRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 3006);
  struct Data {
    MapObjId buildId;
    int32_t index = 0;
    int32_t id = 0;
    QuickFunction qucickFunction;
    int32_t diamond = 0;   ///< crystals
    int64_t restTime = 0;  ///< ms
  };
};

/// Finishes one entry of a queue.
struct QuickQueueSingleReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 3007);
  struct Data {
    MapObjId buildId;
    int32_t index = 0;
    int32_t id = 0;
    QuickFunction qucickFunction;
  };
};

/// Whether the entry is finished.
struct QuickQueueSingleRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 3008);
  struct Data {
    int32_t retCode = 0;
    MapObjId buildId;
    int32_t index = 0;
    int32_t id = 0;
    QuickFunction qucickFunction;
    int32_t diamond = 0;
  };
};

/// Asks for the price of finishing a whole queue.
struct QuickQueueAllDiamondReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 3009);
  struct Data {
    MapObjId buildId;
    QuickFunction qucickFunction;
  };
};

/// The price of finishing a whole queue.
struct QuickQueueAllDiamondRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 3010);
  struct Data {
    MapObjId buildId;
    QuickFunction qucickFunction;
    int32_t diamond = 0;   ///< crystals
    int64_t restTime = 0;  ///< ms
  };
};

/// Finishes a whole queue.
struct QuickQueueAllReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 3011);
  struct Data {
    MapObjId buildId;
    QuickFunction qucickFunction;
  };
};

/// Whether the queue is finished.
struct QuickQueueAllRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 3012);
  struct Data {
    int32_t retCode = 0;
    MapObjId buildId;
    QuickFunction qucickFunction;
    int32_t diamond = 0;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::ls::protocol::quick
