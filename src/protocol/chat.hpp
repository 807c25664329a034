#pragma once

#include "net/record.hpp"
#include "protocol/common.hpp"

namespace kx::chat::protocol {

// The chat server's messages. The client chats through another service and uses none of them.

/// Signs a role in.
struct ChatAuthReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(15, 1);
  struct Data {
    int32_t userId = 0;
    int64_t roleId = 0;
    Text roleName;
    int64_t gangId = 0;
    Text gangName;
    Text lobbyHost;
    int32_t lobbyPort = 0;
    Text token;
    int64_t lastreadPrivate = 0;  ///< the last private message that it has read
  };
};

/// Whether the role is in.
struct ChatAuthRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(15, 2);
  struct Data {
    int32_t result = 0;
    Text errmsg;
    int32_t speakerCount = 0;
    int64_t unreadPrivate = 0;  ///< how many
    int64_t serverCurTime = 0;
  };
};

/// The role's name or alliance has changed.
struct UpdateInfo {
  static constexpr int32_t PROTOCOL_TYPE = Id(15, 3);
  struct Data {
    int64_t roleId = 0;
    Text roleName;
    int64_t gangId = -1;
    Text gangName;
  };
};

/// Sends a message to a role or channel.
struct SendMessage {
  static constexpr int32_t PROTOCOL_TYPE = Id(15, 4);
  struct Data {
    int64_t roleId = 0;
    int32_t level = 0;
    int32_t battleId = 0;
    Map<int32_t, int32_t> medals;
    uint8_t channel = 0;
    int64_t toRoleId = -1;
    Text toRoleName;
    Text message;
    Text fromHead;
    int32_t msgType = 0;
    int64_t fromGangId = 0;
    Text lobbyIp;  ///< the sender's lobby server; each installation sets its own
    int32_t lobbyPort = 10001;
    int32_t fromRoleType = 0;
    Vector2D pos;
    int32_t fromCampId = 0;
    Text fromGangBadge;
    int32_t fromGangFlagLevel = 0;
  };
};

/// The message as it was sent.
struct SendMessageRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(15, 5);
  struct Data {
    uint8_t channel = 0;
    int32_t result = 0;
    Text errmsg;
    RecvMessageBean sentMsg;
  };
};

/// Asks for newer messages of the lobby and the system.
struct SynPublicMsgReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(15, 6);
  struct Data {
    int64_t lastLobbyMsgId = 0;
    int64_t lastSysMsgId = 0;
  };
};

/// The newer ones.
struct SynPublicMsgRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(15, 7);
  struct Data {
    List<RecvMessageBean> sysMsgs;
    List<RecvMessageBean> lobbyMsgs;
  };
};

/// Asks for newer messages of the alliance, the room and other roles.
struct SynPrivateMsgReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(15, 8);
  struct Data {
    int64_t lastGangMsgId = 0;
    int64_t lastPrivateMsgId = 0;
    int64_t lastRoomMsgId = 0;
    int64_t roleId = 0;
    int64_t gangId = 0;
    int32_t userId = 0;
    Text roleName;
    Text gangName;
    int64_t roomId = -1;
  };
};

/// The newer ones.
struct SynPrivateMsgRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(15, 9);
  struct Data {
    List<RecvMessageBean> gangMsgs;
    List<RecvMessageBean> privateMsgs;
    List<RecvMessageBean> roomMsgs;
    int64_t roomId = 0;
  };
};

/// Asks for older messages of a channel.
struct GetChannalMsgReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(15, 10);
  struct Data {
    int64_t earlyMsgId = 0;  ///< the oldest one at hand
    int32_t channalId = 0;
    int64_t roleId = 0;
    int64_t gangId = 0;
  };
};

/// The older ones.
struct GetChannalMsgRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(15, 11);
  struct Data {
    List<RecvMessageBean> msgs;
    int64_t earlyMsgId = 0;
    int32_t channalId = 0;
  };
};

/// Sends a message to several roles.
struct SendMessageToMany {
  static constexpr int32_t PROTOCOL_TYPE = Id(15, 12);
  struct Data {
    int64_t roleId = 0;
    int32_t level = 0;
    int32_t battleId = 0;
    Map<int32_t, int32_t> medals;
    uint8_t channel = 0;
    Set<int64_t> toRoleIds;
    Text message;
    int64_t roomId = 0;
    int32_t msgType = 0;
    Text fromHead;
  };
};

/// Asks whether there are newer messages.
struct SynRedPointReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(15, 14);
  struct Data {
    int64_t roleId = 0;
    int64_t lastLobbyMsgId = 0;
    int64_t lastGangMsgId = 0;
    int64_t lastPrivateMsgId = 0;
    int64_t lastSysMsgId = 0;
  };
};

/// Whether there are.
struct SynRedPointRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(15, 15);
  struct Data {
    bool haveLobby = false;
    bool haveGang = false;
    int32_t privateCnt = 0;
    List<RecvMessageBean> sysMsgs;
  };
};

/// New private messages wait.
struct NotifyPrivateMsg {
  static constexpr int32_t PROTOCOL_TYPE = Id(15, 16);
  struct Data {
    int64_t roleId = 0;
    int32_t privateCnt = 0;
  };
};

/// Asks the role's lobby server for its name and alliance.
struct NotifyServerUpdateRoleInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(15, 17);
  struct Data {
    int64_t roleId = 0;
    Text lobbyHost;
    int32_t lobbyPort = 0;
  };
};

/// The role's name and alliance.
struct NotifyServerUpdateRoleInfoRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(15, 18);
  struct Data {
    Text roleName;
    int64_t gangId = 0;
    Text gangName;
    int64_t roleId = 0;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::chat::protocol
