#pragma once

#include "net/record.hpp"

namespace kx::lobby::protocol::social {

/// A player in the list of friends or the black list.
struct LobbyFriendResume {
  int64_t roleId = 0;
  Text name;
  Text head;
  int64_t gangId = 0;
  Text gangName;              ///< empty: none
  int64_t lastLoginTime = 0;  ///< seconds since 1970, or milliseconds; see LastLogin
  bool online = true;

  int64_t LastLogin(int64_t now) const { return lastLoginTime > now ? lastLoginTime / 1000 : lastLoginTime; }
};

/// A member of the player's alliance.
struct Contact {
  int64_t roleId = 0;
  Text name;
  Text head;
  bool online = true;
  int32_t duty = 0;
};

/// Asks for the friends and the black list.
struct LobbyFriendListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1101);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The friends and the black list.
struct LobbyFriendListRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1102);
  struct Data {
    List<LobbyFriendResume> friendsList;
    List<LobbyFriendResume> blackList;
  };
};

/// Never sent: LobbyAddFriendByPushReq asks for a friend.
struct LobbyAddFriendReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1103);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    Text targetName;
  };
};

/// Puts a player on the black list.
struct LobbyAddBlackReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1104);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    Text targetName;
  };
};

/// Takes a player off both lists.
struct LobbyRemoveFriendReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1105);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t targetId = 0;
  };
};

/// What changed in the two lists.
struct LobbyFriendRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1106);
  static constexpr int32_t BEFRIENDED = 1, BLACK_LISTED = 2, REMOVED = 3;
  struct Data {
    int32_t retCode = 0;
    int32_t flag = 0;  ///< what has become of the players
    Map<int64_t, LobbyFriendResume> friendResume;
  };
};

/// Asks for the members of the player's alliance, to pick from.
struct LobbyGangMemberListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1119);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The members of the player's alliance.
struct LobbyGangMemberListRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1120);
  struct Data {
    Text gangName;
    List<Contact> members;
  };
};

/// Asks a player to be friends. He answers by LobbyHandleAddFriendReq.
struct LobbyAddFriendByPushReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1121);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    Text targetRoleName;
  };
};

/// Answers a player who wants to be friends.
struct LobbyHandleAddFriendReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1122);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    bool agree = true;
    int64_t id = 0;  ///< of the push message that asked
  };
};

/// A mail as the list shows it.
struct LobbyMail {
  static constexpr int32_t PersionalMail = 1, GangMail = 2, SystemMail = 3;

  int32_t type = 0;
  int32_t id = 0;
  Text title;
  Text senderName;
  int64_t senderId = 0;
  int64_t sendTime = 0;     ///< seconds since 1970
  bool hasAppendix = true;  ///< not taken yet
  bool readState = true;    ///< true: unread
};

/// What came with a mail.
struct LobbyMailAppendixes {
  int32_t id = 0;
  Map<int32_t, int32_t> appendixes;  ///< goods → count
};

/// Asks for the mails that the client doesn't hold yet.
struct LobbyMailListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1107);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    List<int32_t> exists;  ///< mails that the client holds
  };
};

/// What changed in the list of mails.
struct LobbyMailListRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1108);
  struct Data {
    List<LobbyMail> mailList;  ///< new or changed
    List<int32_t> deleted;
  };
};

/// Opens a mail.
struct LobbyReadMailReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1109);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t mailId = 0;
  };
};

/// A whole mail.
struct LobbyReadMailRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1110);
  struct Data {
    int32_t id = 0;
    Text title;
    Text senderName;
    int32_t type = 0;
    int64_t sendTime = 0;
    Text content;
    Map<int32_t, int32_t> appendixes;  ///< goods → count
  };
};

/// Sends a mail to a player.
struct LobbySendPersionalMailReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1111);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    Text receiverName;
    Text title;
    Text content;
  };
};

/// Whether it was sent.
struct LobbySendPersionalMailRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1112);
  struct Data {
    int32_t retCode = 0;
  };
};

/// Sends a mail to the alliance.
struct LobbySendGangMailReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1113);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    Text title;
    Text content;
    bool sendAllMembers = true;
  };
};

/// Whether it was sent.
struct LobbySendGangMailRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1114);
  struct Data {
    int32_t retCode = 0;
  };
};

/// Takes what came with mails.
struct LobbyTakeAppendixReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1115);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    List<int32_t> mailId;
  };
};

/// What came with them.
struct LobbyTakeAppendixRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1116);
  struct Data {
    int32_t retCode = 0;
    List<LobbyMailAppendixes> atts;
  };
};

/// Deletes mails.
struct LobbyRemoveMailReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1117);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    List<int32_t> mailIds;
  };
};

/// Whether they are gone.
struct LobbyRemoveMailRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1118);
  struct Data {
    int32_t retCode = 0;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::lobby::protocol::social
