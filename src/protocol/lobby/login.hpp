#pragma once

#include "net/record.hpp"
#include "protocol/common.hpp"
#include "protocol/lobby/battle.hpp"
#include "protocol/lobby/honor_info.hpp"

namespace kx::lobby::protocol::login {

// Addresses are "host:port".

/// Makes a role for a user.
struct LobbyCreateRoleReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 101);
  struct Data {
    Text roleName;
    Text wid;
    int32_t userId = 0;
    Text headId;  ///< sprite of the head
    Text platform;
    Text acquisitionChannel;  ///< the store the build comes from
    Text ipAddress;
    Text sessionID;  ///< made by the client for this sign-in
  };
};

/// The new role.
struct LobbyCreateRoleRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 102);
  struct Data {
    int64_t roleId = 0;
    Text roleName;
    int32_t retCode = 0;  ///< 0 made; 5 there is one already, go on with it; else an error code
  };
};

/// Signs a role in.
struct LobbyLoginReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 103);
  struct Data {
    int64_t roleId = 0;
    Text token;           ///< where push messages go
    int32_t channel = 0;  ///< the mobile system's code
    Text sessionID;       ///< made by the client for this sign-in
    Text platform;
    Text deviceName;
    Text hardwareVersion;
    Text deviceType;
    Text operatingSystem;
    Text manufacturer;    ///< the device's id
    Text timezoneOffset;  ///< "+0800"
    Text userLanguage;
    Text userLocale;
    Text acquisitionChannel;  ///< the store the build comes from
    Text ipAddress;
    Text clientVersion;
    /// 1 device, 2 to 4 other channels, 5 any other, 6 to 8 own account as guest, by mail, by phone, 9 store
    int32_t loginWay = 0;
  };
};

/// The role's record, which the client keeps up to date for the whole session.
struct LobbyLoginRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 104);
  struct Data {
    int32_t retCode = 0;
    Text roleName;
    int32_t level = 0;
    int32_t curXp = 0;  ///< within the level
    int32_t maxXp = 0;  ///< completes the level
    int32_t money = 0;  ///< gold
    int32_t gem = 0;    ///< diamonds
    int32_t crystal = 0;
    int32_t maxCrystal = 0;
    int64_t gangId = 0;  ///< 0 for no alliance
    Text gangName;
    Text badgeId;
    int32_t contribution = 0;
    int32_t policyPoint = 0;
    List<LobbyBattleType> battleTypeList;
    battle::LobbyBattlecopyBean teachBattle;  ///< a new role's first battle; only its prototype counts
    Text headId;                              ///< sprite of the head
    Map<int32_t, int32_t> activeMedals;       ///< medals worn
    bool canReceiveAchievement = true;        ///< a reward waits
    Text sessionId;                           ///< goes into all later requests
    Text addressChatServer;                   ///< what signs in to the chat service, two parts joined by "@"
    Text lobbyServer;
    Text lobbyIntranetServer;
    Text lobbyLoopServer;  ///< where the client asks for news
    Text payServer;
    role::HonorInfoBean honorInfo;
    int32_t step = 0;           ///< the guide's steps done, as bits
    bool isCheckServer = true;  ///< hides some features
    int32_t watchMatchOverAnimationDelay = 0;
    int64_t serverTimeWithTimeZone = 0;  ///< server clock: milliseconds since 1970, UTC
    int32_t serverTimeOffsetHours = 0;   ///< the server's local time is ahead of UTC by this
    Text chatLobbyChannelUrl;
    Text chatGangChannelUrl;
    int32_t hornCnt = 0;        ///< loudspeakers for the world channel
    bool isGM = true;           ///< a game master
    double totalPayDollor = 0;  ///< spent so far
    int32_t totalOnlineHour = 0;
    int64_t registerTime = 0;  ///< milliseconds since 1970, UTC
    int32_t rankLevel = 0;
    int32_t battleScoreLevel = 0;  ///< honour
    int32_t vipLevel = 0;
    int64_t sevenActivityEndTime = 0;  ///< server clock, in milliseconds
    int32_t isRandomName = 0;          ///< 0 sends the role into its first battle before the lobby
    int32_t isViewVip = 0;             ///< below 1 hides what has to do with VIP levels

    bool IsHideVip() const { return isCheckServer || isViewVip < 1; }
  };
};

/// Asks for the role's present figures.
struct LobbySynRoleInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 105);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The role's present figures.
struct LobbySynRoleInfoRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 106);
  struct Data {
    int32_t state = 0;  ///< 1: the alliance may be another one
    int32_t retCode = 0;
    int64_t gangId = 0;  ///< 0 for no alliance
    Text gangName;
    Text gangBadge;
    int32_t contribution = 0;
    int32_t gem = 0;    ///< diamonds
    int32_t money = 0;  ///< gold
    int32_t crystal = 0;
    int32_t level = 0;
    int32_t vip = 0;
    int32_t costPrice = 0;  ///< spent so far, toward the next VIP level
    int32_t policyPoint = 0;
    int32_t curExp = 0;
    int32_t maxExp = 0;
    bool canReceiveAchievement = true;  ///< a reward waits
    role::HonorInfoBean honorInfoBean;
  };
};

/// Asks where the tables and languages can be had. The first request of all.
struct DataURLReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 107);
  struct Data {
    Text clientVersion;
  };
};

/// Where they can be had.
struct DataURLRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 108);
  struct Data {
    Text urlPrefix;
    Text dataFolder;       ///< the tables' archive under `urlPrefix`, named by its version up to the first "_"
    Text translateFolder;  ///< the languages' archive, likewise
  };
};

/// Where a battlefield's files lie.
struct MapUrl {
  Text url;
  int64_t version = 0;
};

/// Asks where the files of all battlefields lie.
struct AllMapVersionReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 109);
  struct Data {};
};

/// Where they lie.
struct AllMapVersionRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 110);
  struct Data {
    Map<int32_t, MapUrl> versions;  ///< by battlefield
  };
};

/// Keeps how far the guide has come.
struct LobbyGuideStepSaveReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 111);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t step = 0;  ///< the steps done, as bits
  };
};

/// Whether it is kept.
struct LobbyGuideStepSaveRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 112);
  struct Data {
    int32_t retCode = 0;
  };
};

/// Asks about today's check-in, or makes it.
struct LobbyDailySignReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 113);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    bool sign = true;  ///< make it
  };
};

/// How the check-in stands.
struct LobbyDailySignRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 114);
  struct Data {
    bool isSign = true;   ///< made today
    int32_t signNum = 0;  ///< days so far
  };
};

/// Asks which events of the lobby wait for the player.
struct LobbyRedSignReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 115);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// Which do.
struct LobbyRedSignRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 116);
  struct Data {
    Map<int32_t, bool> sign;
  };
};

/// Exchanges diamonds for gold.
struct LobbyBuyGoldReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 117);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// What the exchange brought.
struct LobbyBuyGoldRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 118);
  struct Data {
    int32_t diamond = 0;  ///< left
    int32_t gold = 0;     ///< held now
    int32_t useDiamond = 0;
    int32_t buyGold = 0;  ///< gained, `rate` included
    int32_t rate = 0;     ///< a lucky factor
    int32_t buyTimes = 0;
  };
};

/// Asks how many exchanges are left.
struct LobbySelectGoldReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 119);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// How many there were.
struct LobbySelectGoldRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 120);
  struct Data {
    int32_t num = 0;
    int32_t maxNum = 0;
  };
};

/// Reports where the device is.
struct LobbyLBSReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 121);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    Text lat;  ///< degrees
    Text log;  ///< longitude in degrees
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::lobby::protocol::login
