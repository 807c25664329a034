#pragma once

#include "net/record.hpp"
#include "protocol/common.hpp"

namespace kx::lobby::protocol::push {

/// Whether the player wants push messages of a kind.
struct LobbyPushSetting {
  int32_t type = 0;  ///< a PushMsgType
  bool state = true;
};

/// Asks for the role's push messages.
struct LobbyPushInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1601);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// All push messages.
struct LobbyPushInfoRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1602);
  struct Data {
    List<LobbyPushInfo> lobbyPushInfoList;
  };
};

/// Asks which messages the player wants.
struct LobbyPushSettingsReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1603);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// Which messages the player wants.
struct LobbyPushSettingsRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1604);
  struct Data {
    List<LobbyPushSetting> innerSettingsList;
    List<LobbyPushSetting> outSettingsList;
  };
};

/// Asks for the latest messages alone.
struct LobbyNewPushInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1605);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t count = 0;
  };
};

/// The latest push messages.
struct LobbyNewPushInfoRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1606);
  struct Data {
    List<LobbyPushInfo> lobbyPushInfoList;
  };
};

/// Answers a message that asks to join a battle.
struct LobbyPushReplyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1607);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t id = 0;
    bool agree = true;
  };
};

/// Says which messages the player wants.
struct LobbyPushSettingChangeReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1608);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    List<LobbyPushSetting> innerChangeList;  ///< all settings, changed or not
    List<LobbyPushSetting> outChangeList;
  };
};

/// Tells the lobby where to send messages while the game is off.
struct DeviceIsReceiveOfflinePush {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1609);
  struct Data {
    int64_t roleId = 0;
    Text token;           ///< from the device's push service
    int32_t channel = 0;  ///< always 2
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::lobby::protocol::push
