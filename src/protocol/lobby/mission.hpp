#pragma once

#include "net/record.hpp"

namespace kx::lobby::protocol::mission {

/// How far the role is with a mission.
struct MissionData {
  int32_t id = 0;
  uint8_t state = 0;      ///< 0 unfinished, 1 finished, 2 submitted
  int32_t progress1 = 0;  ///< towards the mission's three targets
  int32_t progress2 = 0;
  int32_t progress3 = 0;
};

/// Asks for the main mission.
struct SynMissionDataReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1501);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The main mission, whenever the lobby sees it move.
struct SynMissionDataRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1502);
  struct Data {
    int32_t retCode = 0;
    List<MissionData> curMainMissionList;  ///< the first one counts; empty: no mission
  };
};

/// Hands a finished mission in for its reward.
struct SubmitMissionReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1503);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t missionId = 0;
    bool isMain = true;  ///< false: a daily mission
  };
};

/// Whether the mission counts.
struct SubmitMissionRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1504);
  struct Data {
    int32_t retCode = 0;
    int32_t missionId = 0;
    bool isMain = true;
    List<MissionData> curMainMissionList;  ///< the next main mission
  };
};

/// Asks for other daily missions.
struct RefreshDayMissionReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1505);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The new daily missions.
struct RefreshDayMissionRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1506);
  struct Data {
    int32_t retCode = 0;
    List<MissionData> missionList;
  };
};

/// Opens a chest that the stars of the daily missions have earned.
struct PickChestReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1507);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t chestId = 0;
  };
};

/// Whether the chest was opened.
struct PickChestRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1508);
  struct Data {
    int32_t retCode = 0;
    int32_t chestId = 0;
  };
};

/// A chest that the stars of the daily missions open.
struct StarChest {
  int32_t stars = 0;  ///< needed
  int32_t chestId = 0;
};

std::vector<StarChest> StarChests(const std::string& chestConf);

/// Asks for the daily missions.
struct SynDailyMissionDataReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1509);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The daily missions and their chests.
struct SynDailyMissionDataRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1510);
  struct Data {
    int32_t retCode = 0;
    int32_t refreshCount = 0;
    int32_t totalStarCount = 0;
    List<MissionData> dayMissionList;
    List<int32_t> pickedChest;
    Text chestConf;  ///< "stars:chest|stars:chest|…", read by StarChests
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::lobby::protocol::mission
