#pragma once

#include "net/record.hpp"
#include "protocol/lobby/common.hpp"

namespace kx::lobby::protocol::cluster {

// What the lobby's servers tell each other. The client only knows how to read it.

/// A web request on behalf of a role.
struct NCRequest {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1701);
  struct Data {
    int64_t roleId = 0;
    int32_t action = 0;
    Octets data;
    Text path;
    Text query;
    List<Text> headers;
  };
};

/// What came of it.
struct NCResponse {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1702);
  struct Data {
    bool success = true;
    int32_t errCode = 0;
    Text errMsg;
    Octets data;
  };
};

/// Starts the flags of a role anew.
struct BBInitDirtyFlags {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1703);
  struct Data {
    int64_t roleId = 0;
  };
};

/// Sets flags of a role.
struct BBAddDirtyFlags {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1704);
  struct Data {
    int64_t roleId = 0;
    Set<int32_t> flagSet;
    bool unset = false;
  };
};

/// Takes flags of a role back.
struct BBDelDirtyFlags {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1705);
  struct Data {
    int64_t roleId = 0;
    Set<int32_t> flagSet;
  };
};

/// A push message for a role.
struct BBAddPushMsg {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1706);
  struct Data {
    int64_t roleId = 0;
    Octets data;
  };
};

/// A line for a role's chat bar.
struct BBAddChatBarMsg {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1707);
  struct Data {
    int64_t roleId = 0;
    common::ChatBarMsg msg;
  };
};

/// The attributes of a role.
struct BBSetAttrs {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1708);
  struct Data {
    int64_t roleId = 0;
    Octets data;
  };
};

/// A sign of life.
struct BBTick {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1709);
  struct Data {
    Text seq;
  };
};

/// The tutorial battle of a role.
struct BBSetTeachInfo {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1710);
  struct Data {
    int64_t roleId = 0;
    int32_t flag = 0;
    int32_t sceneId = 0;
    int32_t battleId = 0;
    Text host;
    int32_t port = 0;
  };
};

/// Sets flags of everybody.
struct BBAddDirtyFlagsAllUser {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1711);
  struct Data {
    int64_t roleId = 0;
    Set<int32_t> flagSet;
    bool unset = false;
  };
};

/// A role's battle has changed.
struct BBChangeBattleCopy {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1712);
  struct Data {
    int64_t roleId = 0;
    int32_t battleId = 0;
    int32_t sceneId = 0;
    bool type = false;
  };
};

/// An alliance's battle has changed.
struct BBChangeBattleCopyGang {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1713);
  struct Data {
    int64_t roleId = 0;
    int64_t gangId = 0;
    int32_t battleId = 0;
    int32_t sceneId = 0;
    bool type = false;
  };
};

/// A value of a battle has changed.
struct BBChangeBattleCopyParemeter {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1714);
  struct Data {
    int32_t type = 0;
    int32_t battleId = 0;
    int32_t sceneId = 0;
    int32_t pareInt = 0;
    int64_t pareLong = 0;
    bool pareBool = false;
  };
};

/// A member of an alliance made weapons.
struct BBMissionStatistics_GangMemberArmamentIncrease {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1715);
  struct Data {
    int64_t roleId = 0;
    int32_t serviceType = 0;
    int32_t num = 0;
  };
};

/// A member of an alliance raised troops.
struct BBMissionStatistics_GangMemberArmyIncrease {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1716);
  struct Data {
    int64_t roleId = 0;
    int32_t serviceType = 0;
    int32_t num = 0;
  };
};

/// The battle score of an alliance.
struct BBMissionStatistics_GangBattleScore {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1717);
  struct Data {
    int64_t roleId = 0;
    int32_t battleScore = 0;
  };
};

/// The level of an alliance.
struct BBMissionStatistics_GangLevel {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1718);
  struct Data {
    int64_t roleId = 0;
    int32_t gangLevel = 0;
  };
};

/// A place that an alliance won in a battle.
struct BBMissionStatistics_GangGainBattlefieldRank {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1719);
  struct Data {
    int64_t roleId = 0;
    int32_t rank = 0;
  };
};

/// What a member made, by kind.
struct BBMissionTransmitBean {
  int64_t roleId = 0;
  Map<int32_t, int32_t> armamentIncrease;
  Map<int32_t, int32_t> produceArmyIncrease;
  Map<int32_t, int32_t> produceArmyIncreaseWhole;
};

/// Everything that a member made.
struct BBMissionStatistics_Transmit {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1720);
  struct Data {
    int64_t roleId = 0;
    BBMissionTransmitBean data;
  };
};

/// A payment came in.
struct BBPayment2LobbyNotify {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1721);
  struct Data {
    int64_t roleId = 0;
    Map<Text, Text> data;
  };
};

/// A payment for a product came in.
struct BBPayItemNotify {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1722);
  struct Data {
    int64_t roleId = 0;
    int32_t itemId = 0;
    Text orderId;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::lobby::protocol::cluster
