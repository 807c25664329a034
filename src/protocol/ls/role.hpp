#pragma once

#include "net/record.hpp"
#include "protocol/common.hpp"

namespace kx::ls::protocol::role {

/// Unused.
struct RoleOffline {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 199);
  struct Data {
    int32_t userId = 0;
  };
};

/// Unused.
struct CreateRole {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 200);
  struct Data {
    Text roleName;
  };
};

/// Unused.
struct CreateRoleRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 201);
  struct Data {
    int64_t roleId = 0;
    Text roleName;
    int32_t retCode = 0;
  };
};

/// Logs in to a battle. The lobby fills one such record for the whole session, and every Challenge is answered with it.
struct EnterBattleFromLobbyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 202);
  struct Data {
    Text userName;
    int32_t userId = 0;
    int64_t roleId = 0;
    int64_t gangId = 0;  ///< -1 after the role has left its alliance
    Text gangName;
    Text badgeId;
    int32_t id = 0;        ///< the battle copy
    int32_t battleId = 0;  ///< row of the battlefield table
    Text ip;               ///< the battle server's "host:port"
    int64_t startTime = 0;
    Text lobbyIp;
    int32_t lobbyPort = 0;
    Text lobbyIntranetIp;  ///< the lobby as the battle server reaches it
    int32_t lobbyIntranetPort = 0;
    List<int32_t> withPolicy;   ///< always empty
    List<int32_t> withOfficer;  ///< always empty
    int32_t contribution = 0;
    int32_t lobbyRoleLevel = 0;
  };
};

/// Whether the role is in.
struct EnterBattleFromLobbyRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 203);
  struct Data {
    int32_t retCode = 0;
    Text battleChatChannelUrl;
  };
};

/// Asks how many officers the role may take along.
struct AdjustBattleInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 220);
  struct Data {
    int32_t sceneId = 0;  ///< the battle copy
  };
};

/// How many it may.
struct AdjustBattleInfoRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 221);
  struct Data {
    int32_t sceneId = 0;
    int32_t maxEnterCnt = 0;
    int32_t curEnterCnt = 0;  ///< taken now
    int64_t leftTime = 0;     ///< milliseconds until the choice may change again
    int32_t retCode = 0;
  };
};

/// Asks which officers the role may take along.
struct AdjustBattleReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 222);
  struct Data {
    int32_t sceneId = 0;  ///< the battle copy
  };
};

/// A piece of an officer's equipment.
struct BattleEquitDetail {
  int32_t status = 0;
  int32_t equipId = 0;
};

/// An officer whom the role may take along.
struct BattleOfficerDetail {
  int32_t officerId = 0;
  int32_t prototypeId = 0;  ///< row of the officer table
  int32_t rank = 0;
  int32_t enhance_level = 0;  ///< shown as "+1" and so on
  int32_t status = 0;
  int32_t power = 0;
  int32_t army_addition_land = 0;
  int32_t army_addition_sea = 0;
  int32_t army_addition_air = 0;
  Map<int32_t, int32_t> skills;
  Map<int32_t, BattleEquitDetail> equips;
  int32_t directionLevel = 0;
};

/// Who can come.
struct AdjustBattleRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 223);
  struct Data {
    int32_t sceneId = 0;
    int32_t maxEnterCnt = 0;
    Text limits;
    List<BattleOfficerDetail> result;
    Set<int32_t> adjust;  ///< those who come now
    int32_t retCode = 0;
  };
};

/// Chooses who comes along.
struct SaveAdjustBattleReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 224);
  struct Data {
    int32_t sceneId = 0;  ///< the battle copy
    List<int32_t> ids;    ///< the officers
  };
};

/// Whether the choice counts.
struct SaveAdjustBattleRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 225);
  struct Data {
    int32_t sceneId = 0;
    int32_t retCode = 0;
  };
};

/// The role has unlocked a technology in the lobby.
struct NoticeTechChangeReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 226);
  struct Data {
    int64_t roleId = 0;
    int32_t techId = 0;  ///< the weapon's id
  };
};

/// The battle knows.
struct NoticeTechChangeRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 227);
  struct Data {
    int32_t retCode = 0;
  };
};

/// The role has a new name.
struct NotifyChangeNameReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 228);
  struct Data {};
};

/// Whether the battle has taken it.
struct NotifyChangeNameRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 229);
  struct Data {
    int32_t retCode = 0;
  };
};

/// Asks for the role's officers.
struct LogicOfficerReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 230);
  struct Data {
    int64_t roleId = 0;
  };
};

/// The role's officers.
struct LogicOfficerRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 231);
  struct Data {
    List<OfficerInfo> officerList;
  };
};

/// The role has a new officer from the lobby.
struct LogicSycOfficerReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 232);
  struct Data {
    int64_t roleId = 0;
  };
};

/// The battle knows.
struct LogicSycOfficerRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 233);
  struct Data {
    int32_t code = 0;
  };
};

/// Tells which officers are in use.
struct LogicOfficerModifyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 234);
  struct Data {
    int64_t roleId = 0;
    List<int32_t> officerList;  ///< all of them
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::ls::protocol::role
