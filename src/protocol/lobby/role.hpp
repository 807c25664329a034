#pragma once

#include "net/record.hpp"
#include "protocol/common.hpp"
#include "protocol/lobby/battle.hpp"
#include "protocol/lobby/common.hpp"
#include "protocol/lobby/honor_info.hpp"
#include "protocol/lobby/pay.hpp"
#include "protocol/lobby/shop.hpp"

namespace kx::lobby::protocol::role {

/// Asks for the role of an account that has just signed in. The one request of the lobby without a role.
struct LobbyGetRoleIdReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1211);
  struct Data {
    int64_t userId = 0;
    Text platform;
    Text acquisitionChannel;  ///< the store the build comes from
    Text userCountry;
    Text sessionID;     ///< made by the client for this sign-in
    bool isNew = true;  ///< the account was made a moment ago
    Text installChannel;
  };
};

/// The account's role.
struct LobbyGetRoleIdRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1212);
  struct Data {
    int64_t roleId = 0;  ///< 0 or less: the account has no role yet
  };
};

/// A kind of medal and how many of it the role owns.
struct MedalBean {
  int32_t id = 0;
  int32_t num = 0;
};

/// A role's battles in figures.
struct DataInfoBean {
  int64_t gameTime = 0;  ///< seconds
  int32_t score = 0;
  int32_t killCount = 0;
  int32_t deadCount = 0;
  int32_t winCount = 0;
  int32_t joinBattleCount = 0;
  int32_t privateBattleChampionCnt = 0;
  int32_t totalSccre = 0;           ///< of all battles
  Map<int32_t, int32_t> assessMap;  ///< rating 1 to 6 → battles that earned it
};

/// A role's officers in figures.
struct OfficerInfoBean {
  int32_t officerTotalPower = 0;
  Map<int32_t, int32_t> officerNumInfo;  ///< quality → officers
  int32_t topOfficerId = 0;
  int32_t topOfficerPower = 0;
  int32_t topOfficereEnhanceLevel = 0;
};

/// A role's policies in figures.
struct PolicyInfoBean {
  Map<int32_t, int32_t> policyUseNum;  ///< policy → times used
  int32_t learnedPolicyNum = 0;
  int32_t usePolicyPointCount = 0;
};

/// Asks for the profile of any role, the player's own included.
struct LobbyRoleInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1209);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t targetRoleId = 0;
    Text targetRoleName;
  };
};

/// The profile of a role.
struct LobbyRoleInfoRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1210);
  struct Data {
    Text roleName;
    Text gangName;
    Text headId;
    int32_t curVipLevel = 0;
    int32_t level = 0;
    int32_t curExp = 0;     ///< within the level
    int32_t needExp = 0;    ///< still missing to the next level
    int32_t gangLevel = 0;  ///< below 1: not shown
    int32_t achievementPoint = 0;
    List<MedalBean> medalList;
    int32_t curVipPoint = 0;
    int32_t needVipPoint = 0;
    int32_t nextVipLevel = 0;
    Map<int32_t, int32_t> specialGiftBagNumMap;  ///< VIP level → bags bought
    Map<int32_t, int32_t> dailyGiftBagNumMap;    ///< VIP level → bags bought
    Map<int32_t, int32_t> activeMedalList;       ///< place from 1 → medal worn
    HonorInfoBean honorInfo;
    DataInfoBean dataStatistics;
    OfficerInfoBean officerInfo;
    PolicyInfoBean policyInfo;
    int32_t battleScorelevel = 0;
    int32_t tNumber = 0;  ///< the army's number, chosen by the player
    int32_t armyType = 0;
    int32_t armyGrade = 0;
  };
};

/// Asks for name parts before there is a role: `roleId` is 0 and `sessionId` empty.
struct LobbyRandNameReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1203);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// Parts of names to be put together.
struct LobbyRandNameRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1204);
  struct Data {
    List<Text> firstNameList;
    List<Text> secondNameList;
    List<Text> thirdNameList;
  };
};

/// Asks for one whole name, for a role that has none yet.
struct LobbyRoleRandomNameReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1241);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// A name to choose.
struct LobbyRoleRandomNameRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1242);
  struct Data {
    Text name;
  };
};

/// Saves the name of the role, its army, or both.
struct LobbySaveNameReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1208);
  static constexpr int32_t NAME = 0, FIRST_NAME = 1, ARMY = 2;  ///< what may change
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    Text name;
    int32_t tNumber = 0;
    int32_t armyType = 0;
    int32_t armyGrade = 0;
    int32_t changeType = NAME;  ///< the first name is the account's, and an army comes with a name
  };
};

/// The name as saved.
struct LobbySaveNameRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1251);
  struct Data {
    int32_t result = 0;
    Text name;
    int32_t changeType = 0;
  };
};

/// Never sent: LobbySaveNameReq saves the army too.
struct LobbyArmyOccupationReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1249);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t tNumber = 0;
    int32_t armyType = 0;
    int32_t armyGrade = 0;
  };
};

/// The army as saved.
struct LobbyArmyOccupationRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1250);
  struct Data {
    int32_t tNumber = 0;
    int32_t armyType = 0;
    int32_t armyGrade = 0;
  };
};

/// Never sent: LobbyRoleOfficerHeadListReq asks for all heads.
struct LobbyRoleHeadListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1201);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// Head pictures.
struct LobbyRoleHeadListRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1202);
  struct Data {
    List<Text> headList;
  };
};

/// Asks for the head pictures to choose from.
struct LobbyRoleOfficerHeadListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1205);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The head pictures to choose from.
struct LobbyRoleOfficerHeadListRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1206);
  struct Data {
    List<Text> headList;           ///< officer heads that the role may use
    List<Text> allHeadList;        ///< every officer head; the others are shown locked
    List<Text> extraRoleHeadList;  ///< role heads granted besides, as "role_icon_…"
  };
};

/// Chooses the head picture. Only a refusal is answered, by LobbyRequestRes.
struct LobbySaveHeadReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1207);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    Text headId;  ///< an officer's head in its large form, "…_b"
  };
};

/// Tells the lobby the language of its texts. Answered by LobbyRequestRes.
struct LobbySaveLanguageReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1223);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    Text language;  ///< "en", "tc", …
  };
};

/// Asks whether the role may chat.
struct LobbySelectDisableChatReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1228);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// Whether the role may chat.
struct LobbySelectDisableChatRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1229);
  struct Data {
    int32_t disableChatType = 0;  ///< 1 lobby and battle channels are muted, 2 all channels
    int64_t disableChatTime = 0;  ///< milliseconds left; 0 or less: not muted
  };
};

/// Asks for the achievements of one tab.
struct LobbyAchievementCategorizedReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1213);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t category = 0;  ///< 1 personal, 2 alliance
  };
};

/// The achievements of one tab, and a summary of both.
struct LobbyAchievementCategorizedRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1214);
  struct Data {
    int32_t category = 0;
    Map<int32_t, common::AchievementState> categorizedAchievements;
    common::CategorizedAchievementsSummary roleAchievementsSummary;
    common::CategorizedAchievementsSummary gangAchievementsSummary;
    int32_t achievementPoints = 0;
  };
};

/// Asks for the finished achievements; unused.
struct LobbyAchievementFinishedReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1215);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The finished achievements.
struct LobbyAchievementFinishedRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1216);
  struct Data {
    Set<int32_t> finishedAchievements;
    int32_t achievementPoints = 0;
    Map<int32_t, int32_t> wearMetalId;
  };
};

/// Collects the reward of an achievement's current step.
struct LobbyAchievementReceiveReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1217);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t achievementId = 0;
  };
};

/// The achievement afterwards.
struct LobbyAchievementReceiveRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1218);
  struct Data {
    common::AchievementState achievementState;  ///< at its next step, or finished
    common::CategorizedAchievementsSummary roleAchievementsSummary;
    common::CategorizedAchievementsSummary gangAchievementsSummary;
    int32_t achievementPoints = 0;
  };
};

/// Puts a medal on or takes it off.
struct LobbyAchievementMetalWearReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1219);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t wearMetalId = 0;
    bool isWear = true;
  };
};

/// The medal that the role wears now.
struct LobbyAchievementMetalWearRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1220);
  struct Data {
    int32_t wearMetalId = 0;  ///< the medal worn now
  };
};

/// Asks whether the role owns and wears a medal.
struct LobbyAchievementMetalInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1221);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t metalId = 0;
  };
};

/// Whether the role owns and wears a medal.
struct LobbyAchievementMetalInfoRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1222);
  struct Data {
    int32_t metalId = 0;
    common::AchievementState achievementState;  ///< of the one that awards it; finished: the role owns it
    bool isWearing = true;
  };
};

/// How far the role is with a task.
struct TaskData {
  int32_t taskId = 0;
  int32_t state = 0;  ///< 0 not finished, 1 reward to be collected, 2 collected
  int32_t progress = 0;
};

/// An activity of the role with its tasks.
struct ActivityData {
  int32_t activityId = 0;
  int32_t state = 0;
  Map<int32_t, TaskData> taskMap;  ///< by task id
};

/// Asks for the activities that run for a limited time once more. At first they come with LobbyActivityPageInfoRes.
struct LobbyRoleActivityListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1233);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The activities that run for a limited time.
struct LobbyRoleActivityListRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1234);
  struct Data {
    List<ActivityData> activityList;
    int64_t firstDayStartTime = 0;  ///< of the role's seven days, in milliseconds since 1970
    int64_t firstDayEndTime = 0;
  };
};

/// Collects the reward of a finished task.
struct LobbyRoleActivityGetRewardReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1235);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t activityId = 0;
    int32_t taskId = 0;
  };
};

/// The task afterwards.
struct LobbyRoleActivityRewardRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1236);
  struct Data {
    int32_t activityId = 0;
    int32_t taskId = 0;
    int32_t state = 0;  ///< as in TaskData
    int32_t progress = 0;
  };
};

/// Asks for the activities of the role's first seven days.
struct LobbyRoleSevenActivityListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1239);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The activities of the first seven days.
struct LobbyRoleSevenActivityListRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1240);
  struct Data {
    List<ActivityData> sevenActivityList;
    int64_t firstDayStartTime = 0;
    int64_t firstDayEndTime = 0;
  };
};

/// The time for which a policy or technology card is free or on sale.
struct PTData {
  int32_t level = 0;     ///< of a free card: the level that may be used
  int64_t endTime = 0;   ///< in milliseconds of the server's clock
  int32_t discount = 0;  ///< of a card on sale: its price in ten-thousandths of the full one
};

/// Asks which cards are free or on sale.
struct LobbyRoleFreeLimitOrDiscountReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1237);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t type = 0;  ///< 1 policies, 2 technologies, 3 both
  };
};

/// Which cards are free or on sale.
struct LobbyRoleFreeLimitOrDiscountRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1238);
  struct Data {
    int32_t type = 0;  ///< as asked: only the maps of that kind count
    Map<int32_t, PTData> freeLimitPolicyMap;
    Map<int32_t, PTData> freeLimitTechMap;
    Map<int32_t, PTData> discountPolicyMap;
    Map<int32_t, PTData> discountTechMap;
  };
};

/// Laid out as login::LobbyRedSignRes.
struct LobbyRedSignResBean {
  static constexpr int32_t DAILYSIGN = 0;  ///< key of the daily check-in
  Map<int32_t, bool> sign;
};

// The events window gets all its pages in one reply. They are the very replies that the lobby also sends alone.
using PageVersionNotice = battle::VersionNotice;
using LobbyVersionNoticeRepBean = battle::LobbyVersionNoticeRes::Data;
using LobbyRoleActivityListRepBean = LobbyRoleActivityListRep::Data;
using LobbyRoleSevenActivityListRepBean = LobbyRoleSevenActivityListRep::Data;
using PageRoleGiftBean = shop::RoleGiftInfoBean;
using LobbyGiftInfoListRepBean = shop::LobbyGiftInfoListRep::Data;
using LobbyRandomShopTimeRepBean = shop::LobbyRandomShopTimeRep::Data;
using LobbyRoleFreeLimitOrDiscountRepBean = LobbyRoleFreeLimitOrDiscountRep::Data;
using PageGemItemBean = pay::GemItemBean;
using GetGemShopRepBean = pay::GetGemShopRep::Data;

/// Asks for all pages of the events window.
struct LobbyActivityPageInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1247);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t type = 0;  ///< always 3
    Text language;
  };
};

/// All pages of the events window.
struct LobbyActivityPageInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1248);
  struct Data {
    LobbyVersionNoticeRepBean notice;
    LobbyRoleActivityListRepBean activity;
    LobbyRoleSevenActivityListRepBean sevenActivity;
    LobbyGiftInfoListRepBean gift;
    LobbyRoleFreeLimitOrDiscountRepBean freeOrDiscount;
    LobbyRedSignResBean redSign;
    GetGemShopRepBean gemShop;
    LobbyRandomShopTimeRepBean randomShop;
  };
};

/// Asks for the role's own gift code, which it may pass on.
struct LobbyCdkeyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1224);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The role's own gift code.
struct LobbyCdkeyRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1225);
  struct Data {
    Text cdkey;
    int32_t goodsId = 0;  ///< what the code gives
    int32_t value = 0;    ///< how many of it
  };
};

/// Redeems a gift code.
struct LobbyUseCdkeyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1226);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    Text cdkey;
  };
};

/// Whether the code was good.
struct LobbyUseCdkeyRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1227);
  struct Data {
    bool success = true;
    int32_t code = 0;  ///< of the message to show, also on success; 0 shows none
  };
};

/// Redeems a coupon; unused.
struct LobbyUseCouponCodeReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1230);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    Text code;
  };
};

/// Buys a gift bag of a VIP level.
struct LobbyBuyVipBagReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1231);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t type = 0;  ///< 1 the daily bag, 2 the special one
    int32_t vipLevel = 0;
  };
};

/// Whether the bag was bought.
struct LobbyBuyVipBagRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1232);
  struct Data {
    int32_t ret = 0;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::lobby::protocol::role
