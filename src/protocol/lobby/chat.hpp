#pragma once

#include "net/record.hpp"
#include "protocol/common.hpp"

namespace kx::lobby::protocol::chat {

// Chat runs over a messaging service of its own; little of it passes through the lobby.

/// A message of the alliance's channel.
struct LobbyMessage {
  int64_t roleId = 0;
  int32_t type = 0;
  Text roleName;
  Text gangName;
  Text message;
};

/// Asks for the alliance's messages; unused.
struct LobbySynGangChatMsgReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 901);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The alliance's messages.
struct LobbySynGangChatMsgRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 902);
  struct Data {
    List<LobbyMessage> gangMsg;
  };
};

/// Says something to the alliance; unused.
struct LobbyChatGangReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 903);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    Text message;
  };
};

/// Whether it was said.
struct LobbyChatGangRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 904);
  struct Data {
    int32_t retCode = 0;
  };
};

/// Asks who bears a name, to chat with him.
struct LobbyGetRoleBaseInfoByNameReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 905);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    Text roleName;
  };
};

/// The role of that name, and its alliance.
struct LobbyGetRoleBaseInfoByNameRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 906);
  struct Data {
    int32_t retCode = 0;
    int64_t targetRoleId = 0;
    bool isInBlackList = false;
    Text targetRoleGangBadge;
    int32_t targetRoleGangFlagLevel = 0;
    Text targetRoleGangName;
    int64_t targetRoleGangId = 0;
  };
};

/// Asks for the address of the alliance's channel; unused.
struct LobbyGetRoleGangChatUrlReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 907);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The address of the alliance's channel.
struct LobbyGetRoleGangChatUrlRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 908);
  struct Data {
    int32_t retCode = 0;
    Text channelUrl;
  };
};

/// Pays a horn for a message to the lobby channel.
struct LobbyReduceMyHornReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 909);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The horns that are left. The client counts for itself.
struct LobbyReduceMyHornRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 910);
  struct Data {
    int32_t retCode = 0;
    int32_t hornCnt = 0;
  };
};

/// Reports a private message; unused.
struct LobbySendBirdAfterPrivateChatReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 911);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t myRoleId = 0;
    int64_t toRoleId = 0;
    Text msg;
  };
};

/// Whether it was noted.
struct LobbySendBirdAfterPrivateChatRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 912);
  struct Data {
    int32_t retCode = 0;
  };
};

/// Opens a group; unused.
struct LobbySendBirdCreateSmallGroupReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 913);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    Text groupName;
  };
};

/// Whether it was opened.
struct LobbySendBirdCreateSmallGroupRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 914);
  struct Data {
    int32_t retCode = 0;
  };
};

/// Removes a member from a group; unused.
struct LobbySendBirdKickMemberReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 915);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t kickRoleId = 0;
    Text kickFromGroupUrl;
  };
};

/// Whether the member was removed.
struct LobbySendBirdKickMemberRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 916);
  struct Data {
    int32_t retCode = 0;
  };
};

/// Looks for roles by a part of their name, by id, or among the friends.
struct LobbySendBirdSearchRoleReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 917);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    Text keyName;
    List<int64_t> roleIds;
    bool isFriend = false;
  };
};

/// The roles found, by id.
struct LobbySendBirdSearchRoleRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 918);
  struct Data {
    Map<int64_t, SendBirdSearchRoleBean> gangRoles;
    Map<int64_t, SendBirdSearchRoleBean> singleRole;
  };
};

/// Renames a group; unused.
struct LobbySendBirdUpadateNameReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 919);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    Text groupUrl;
    Text newName;
  };
};

/// Whether a group got its new name.
struct LobbySendBirdUpadateNameRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 920);
  struct Data {
    int32_t retCode = 0;
  };
};

/// Invites a role into a group; unused.
struct LobbySendBirdInviteRoleToGroupReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 921);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t targetRoleId = 0;
    Text groupUrl;
    Text groupName;
  };
};

/// Whether the role was invited.
struct LobbySendBirdInviteRoleToGroupRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 922);
  struct Data {
    int32_t retCode = 0;
  };
};

/// Answers an invitation into a group.
struct LobbySendBirdHandleInviteReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 923);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t id = 0;  ///< of the push message
    bool isAgree = true;
  };
};

/// Whether the answer was taken.
struct LobbySendBirdHandleInviteRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 924);
  struct Data {
    int32_t retCode = 0;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::lobby::protocol::chat
