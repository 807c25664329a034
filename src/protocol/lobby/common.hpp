#pragma once

#include "net/record.hpp"

namespace kx::lobby::protocol::common {

/// The lobby's answer to requests that have none of their own, and to those that it refuses.
struct LobbyRequestRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1);
  struct Data {
    int32_t reqType = 0;  ///< id of the request
    int32_t ret = 0;      ///< 0 success, else an error code
    Map<Text, Text> paramMap;
    Text msgFormat;
  };
};

/// A line of the chat bar.
struct ChatBarMsg {
  int32_t content = 0;
  List<Text> paramaters;
};

/// What the keys of `remindMap` announce. Most of them light a red point.
struct RemindKey {
  static constexpr int32_t Gang = 1;
  static constexpr int32_t Mission = 4;  ///< a mission can be submitted
  static constexpr int32_t Officer = 5;
  static constexpr int32_t Achievement = 6;
  static constexpr int32_t GangApproval = 7;  ///< somebody applies to the player's alliance
  static constexpr int32_t Bag = 8;
  static constexpr int32_t Mail = 9;
  static constexpr int32_t BattleHistory = 10;
  static constexpr int32_t MissionReward = 11;
  static constexpr int32_t DailyReward = 13;
  static constexpr int32_t Tech = 14;
  static constexpr int32_t BindAccount = 15;
  static constexpr int32_t LikePage = 18;  ///< a reward for liking the game's page
  static constexpr int32_t ChatMute = 20;  ///< the role has been muted, or may speak again
  static constexpr int32_t Policy = 21;
  static constexpr int32_t MessageNotice = 23;
  static constexpr int32_t ActivityReward = 24;
  static constexpr int32_t TechSale = 25;  ///< technology cards are free or on sale
  static constexpr int32_t PolicySale = 26;
  static constexpr int32_t SevenDayReward = 27;
  static constexpr int32_t QueueBought = 29;
  static constexpr int32_t Quit = 30;  ///< the client must stop
  static constexpr int32_t NoNewBattle = 31;
  static constexpr int32_t Push = 100;

  static bool IsOn(const Map<int32_t, bool>& remindMap, int32_t key) {
    const bool* on = remindMap.Find(key);
    return on && *on;
  }
};

/// Asks what is new. Sent over and over, in the lobby and in a battle.
struct LobbySynPoolReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 3);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// What is new.
struct LobbySynPoolRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 4);
  struct Data {
    int32_t isRefreshRoom = 0;               ///< above 0: the battle room has changed
    int32_t isRefreshRoleActiveBattles = 0;  ///< above 0: so have the role's running battles
    int32_t totalPushNum = 0;                ///< push messages waiting
    int32_t newPushNum = 0;                  ///< those since the last reply
    Map<int32_t, bool> remindMap;            ///< by RemindKey; what is missing is off
    List<ChatBarMsg> chatBarMsgs;
    Map<int64_t, Text> versionNotcie;  ///< the first one is shown
    bool teachFlag = false;
    int32_t teachSceneId = 0;
    int32_t teachBattleId = 0;
    Text teachHost;  ///< with a payment: the text of its success
    int32_t teachPort = 0;
    Text sessionId;
    int64_t noticeTime = 0;  ///< changes with the announcements
    bool pushMessage = false;
    int32_t payItemId = -1;  ///< a payment that was credited; -1: none
    List<int32_t> giftIds;   ///< new gift bags

    /// `type` for role::LobbyRoleFreeLimitOrDiscountReq; 0: no card has become free or cheaper.
    int32_t SaleType() const;
    /// Whether the session still stands. It ends when the account signs in elsewhere.
    bool IsOfSession(const std::string& session) const {
      return sessionId.Stored() == session && session != "sessionError";
    }
    /// The map, with what the reply tells beside it.
    Map<int32_t, bool> Reminders() const {
      Map<int32_t, bool> all = remindMap.Copy();
      all.Set(RemindKey::Push, totalPushNum > 0);
      all.Set(RemindKey::MessageNotice, pushMessage);
      return all;
    }
  };
};

/// Neither sent nor read.
struct LobbyHttpRequest {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 5);
  struct Data {
    Text method;
    Text path;
    Map<Text, Text> headers;
    Octets content;
  };
};

/// The technology that an alliance is studying.
struct LobbyGangTechInfoStudyingState {
  int32_t id = 0;
  int64_t startTime = 0;
  int64_t leftTime = 0;  ///< seconds
  bool valid = true;     ///< false: it studies none
};

/// A technology of a role.
struct LobbyRoleTechBean {
  int32_t weaponId = 0;
  int32_t status = 0;
  int32_t level = 0;
  int64_t time = 0;
  int32_t tip = 0;
};

/// How far a role is with an achievement.
struct AchievementState {
  int32_t achievementId = 0;
  bool isFinished = true;
  int32_t step = 0;      ///< the current one, from 1
  int32_t progress = 0;  ///< towards it
};

/// How far one category of achievements is.
struct CategorizedAchievementsSummary {
  int32_t finishedAchievementsCount = 0;
  int32_t achievementsTotal = 0;
  bool canReceive = true;  ///< a reward waits
};

void Register(ProtocolRows& rows);

}  // namespace kx::lobby::protocol::common
