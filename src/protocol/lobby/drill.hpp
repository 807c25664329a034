#pragma once

#include "net/record.hpp"
#include "protocol/lobby/officer.hpp"

namespace kx::lobby::protocol::drill {

/// A commander in training.
struct DrillOfficer {
  int32_t id = 0;
  int32_t modelId = 0;
  int32_t power = 0;
};

/// A military training.
struct DrillInfo {
  static constexpr int32_t UnStarted = 1;
  static constexpr int32_t Drilling = 2;
  static constexpr int32_t Done = 3;
  int32_t modelId = 0;   ///< names the drill in every request
  int64_t restTime = 0;  ///< milliseconds; 0 before the start: as long as the drill takes
  int32_t state = 0;
  List<DrillOfficer> drillOfficers;
};

/// Asks for the role's drills.
struct LobbyDrillInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1851);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The role's drills.
struct LobbyDrillInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1852);
  struct Data {
    List<DrillInfo> drills;
  };
};

/// Asks for the commanders that can take part.
struct LobbyDrillOfficerListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1853);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The commanders that can take part.
struct LobbyDrillOfficerListRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1854);
  struct Data {
    List<officer::LobbyOfficerDetail> officers;
  };
};

/// Starts a drill.
struct LobbyDrillStartReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1855);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t drillId = 0;
  };
};

/// Whether it started.
struct LobbyDrillStartRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1856);
  struct Data {
    int32_t retCode = 0;
  };
};

/// Collects the reward of a drill that is done.
struct LobbyDrillRewardReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1857);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t drillId = 0;
  };
};

/// What the drill brought.
struct LobbyDrillRewardRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1858);
  struct Data {
    int32_t retCode = 0;
    int32_t drillId = 0;
    int32_t additiveExp = 0;  ///< on top of the drill's own
    int32_t additiveGold = 0;
    bool goods = true;  ///< the drill's special goods were won too
  };
};

/// Chooses the commanders of a drill that has not started.
struct LobbyDrillSetOfficerReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1859);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t drillId = 0;
    List<int32_t> officers;
  };
};

/// Whether they were taken.
struct LobbyDrillSetOfficerRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1860);
  struct Data {
    int32_t retCode = 0;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::lobby::protocol::drill
