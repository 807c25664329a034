#pragma once

#include "net/record.hpp"
#include "protocol/common.hpp"

namespace kx::ls::protocol::mission {

/// How the role stands in one mission.
struct LogicMissionData {
  int32_t id = 0;         ///< row of the mission table
  uint8_t state = 0;      ///< one of those below
  int32_t progress1 = 0;  ///< toward the first target
  int32_t progress2 = 0;
  int32_t progress3 = 0;
  int32_t fail = 0;

  static constexpr uint8_t Unfinished = 0;
  static constexpr uint8_t Finished = 1;   ///< can be handed in
  static constexpr uint8_t Completed = 2;  ///< was handed in
};

/// What one target of a mission means on this map.
struct ParamBean {
  int32_t index = 0;
  Text name;  ///< of the area or object
  MapObjId mapObjId;
  Vector2D point;  ///< logic units
};

/// The targets of a mission, in order.
struct ParamListBean {
  List<ParamBean> paramBeans;
};

/// Asks for the role's missions.
struct LogicSynMissionDataReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5001);
  struct Data {};
};

/// The role's missions.
struct LogicSynMissionDataRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5002);
  struct Data {
    int32_t retCode = 0;
    List<uint8_t> mainMissionDoneList;  ///< a bit for each mission id
    List<LogicMissionData> curMissionList;
    Map<int32_t, ParamListBean> paramMap;  ///< by mission
    float expRate = 0;                     ///< multiplies the goods 10

    /// Whether a main mission is done.
    bool IsDone(int32_t mission) const {
      const auto byte = static_cast<size_t>(mission) / 8;
      return byte < mainMissionDoneList.Size() && mainMissionDoneList[byte] >> mission % 8 & 1;
    }
  };
};

/// LogicSynMissionDataRep as the tutorial battle stores it. Never sent.
struct LogicSynMissionDataRepOld {
  static constexpr int32_t PROTOCOL_TYPE = LogicSynMissionDataRep::PROTOCOL_TYPE;
  struct Data {
    int32_t retCode = 0;
    List<uint8_t> mainMissionDoneList;
    List<LogicMissionData> curMissionList;
    Map<int32_t, ParamListBean> paramMap;
  };
};

/// Hands a mission in.
struct LogicSubmitMissionReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5003);
  struct Data {
    int32_t missionId = 0;
  };
};

/// Whether it counts.
struct LogicSubmitMissionRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5004);
  struct Data {
    int32_t retCode = 0;
    int32_t missionId = 0;
    List<LogicMissionData> curMainMissionList;  ///< what the role has now
    List<int32_t> actMissionIdList;
  };
};

/// A mission can be handed in.
struct LogicMissionCanSubmitRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5005);
  struct Data {
    bool needDisplay = true;  ///< the client should ask for the missions
  };
};

/// A new level has brought missions. Unused.
struct LogicMissionLevelUpNewMissionNotify {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5006);
  struct Data {
    bool havNewMission = true;
  };
};

/// Claims the reward of the beginners' missions.
struct LogicSubmitNoobMissionReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5007);
  struct Data {};
};

/// How many beginners' missions are finished.
struct LogicNoobMissionNumRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5008);
  struct Data {
    int32_t targetNum = 0;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::ls::protocol::mission
