#pragma once

#include "net/record.hpp"
#include "protocol/common.hpp"

namespace kx::ls::protocol::prizepool {

/// Asks for the battle's prizes.
struct PrizePoolInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5201);
  struct Data {};
};

/// A phase of the battle's prize pool.
struct PhaseInfo {
  static constexpr int32_t NotStart = 0;
  static constexpr int32_t Start = 1;
  static constexpr int32_t Done = 2;

  int32_t index = 0;          ///< from 1 on
  int64_t max = 0;            ///< what the pool must reach
  int64_t addTotalPrize = 0;  ///< to the pool
  int64_t addGangBase = 0;    ///< to the alliance's prize
  int32_t state = 0;

  /// The state that a pool of `total` puts the phase in; `begin` is the `max` of the phase before, or 0.
  int32_t StateAt(int64_t total, int64_t begin) const {
    return total >= max ? Done : total >= begin ? Start : NotStart;
  }
};

/// The battle's prizes.
struct PrizePoolInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5202);
  struct Data {
    int64_t totalPrize = 0;
    Map<int32_t, PhaseInfo> phases;  ///< by index, without gaps
    int32_t gangRank = 0;
    int64_t gangTotalPrize = 0;
    int32_t personalRank = 0;
    int64_t personalPrize = 0;
  };
};

/// Collects the prize of a stage that the player's camp has reached.
struct SingleBattleGainCampStagePrizeReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5203);
  struct Data {
    int32_t stageId = 0;
  };
};

/// Whether the prize is given.
struct SingleBattleGainCampStagePrizeRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5204);
  struct Data {
    int32_t result = 0;
  };
};

/// Asks which stages the player's camp has reached.
struct SingleBattleCheckCampStagePrizeReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5205);
  struct Data {};
};

/// Which stages are reached, and which prizes collected.
struct SingleBattleCheckCampStagePrizeRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5206);
  struct Data {
    Map<int32_t, int32_t> gainedStagePrizes;  ///< stage → above 0: collected
    int32_t serverCurStage = 0;               ///< the highest reached
  };
};

/// Goods were dropped on the map.
struct LogicSendArmyDropRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5207);
  struct Data {
    Map<int32_t, int32_t> dropMap;  ///< goods id → amount
    Vector2D pos;                   ///< logic units
    MapObjId deadId;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::ls::protocol::prizepool
