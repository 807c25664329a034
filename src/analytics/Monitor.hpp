#pragma once

#include "analytics/MonitorReports.hpp"
#include "base/per_world.hpp"

namespace kx {

/// Tells analytics what players do. Each fact is one call, which returns at once:
///
///     Monitor::BuildOrUpgradeBuilding(weaponType, level);
///     Monitor::Purchase(goodsId, 1, price);
///
/// The testers' switch "UseMonitor" turns all of it off.
class Monitor : public monitor::Reports {
  using Name = monitor::Name;

 public:
  // The session and its account.
  static void Init() { Start(); }
  static void Start();
  static void End();
  static void Regist() { Login(); }
  static void Login();
  static void EnterLobby();
  /// Where the player is: in the lobby or in which battle.
  static void UpdateServer();
  /// The role's honour, if it has changed; in any case when forced to.
  static void UpdateAccount(bool isForceUpdate);
  static void ChangeName();

  // Currencies and goods. An item is the id of goods, a name, or a kind of purchase; a reason is a name or a kind of
  // reward.
  enum class PurchaseType {
    None,
    newLeague,
    vipGift_,
    vipDailyGift_,
    finishBuild,
    finishRebuild,
    finishPacify,
    finishTrain,
    finishArmament,
    finishSupply
  };
  enum class RewardType {
    achievement,
    chest,
    dailyLoginReward,
    dailyBattleReward,
    monthCardMail,
    mail,
    redeemCode,
    activityReward
  };
  static void Reward(double diamonds, const Name& reason);
  static void Purchase(const Name& item, int32_t count, double perPrice);
  static void Use(const Name& item, int32_t count);

  struct ChargeInfo {
    std::string orderId;
    std::string iapId;  ///< the product
    double currencyAmount = 0;
    std::string currencyType;
    double virtualCurrencyAmount = 0;  ///< diamonds
    std::string paymentType;           ///< the way it is paid
    bool success = false;
  };
  /// Every order counts once, and its success only after it.
  static void ChargeRequest(const ChargeInfo& charge);
  static void ChargeSuccess(const std::string& orderId);

  // From the start of the client to the first battle.
  static void BeginDownloadConfig(bool isFirstTime);  ///< there were no tables yet
  static void BeginDownloadBundles();
  static void EndDownloadBundles();
  static void BeginLogin(const std::string& loginType);
  static void LoginSuccess();
  static void BeginGetGameCenterAccount();
  static void EndGetGameCenterAccount();
  static void FreshmanLogin();
  static void FreshmanClickStart();
  static void BeginDownloadBattle(int32_t battleId);
  static void EndDownloadBattle(int32_t battleId);
  static void EnterGameScene();
  static void SkipTeachBattle();
  static void FirstEnterBattle();

  // Missions and guides.
  static void MissionCompleted(const Name& missionId);
  static void CompleteBattleMission(int32_t missionId, int32_t battleId);
  static void GuideStepFinished(int32_t stepId);
  static void GuideLobbyStepFinished(int32_t guideId, int32_t stepId);
  /// The battle's current goal; 0 without one. The missions put themselves in here.
  static inline auto& CurGoalMission = base::PerWorld<int32_t (*)()>();

  // Production, policies and battles.
  static void ProduceWeapon(int32_t weaponType);
  static void UsePolicy(const std::string& policyName, int32_t policyId);
  static void RefillPolicyPoint(int32_t diamonds, int32_t refillPoint);
  static void SaleDiamondUnlock(int32_t id, int32_t costDiamondNum, int32_t leftTime);
  /// Whether a technology or policy is free for a time, and locked otherwise. Their manager puts itself in here.
  static inline auto& IsFreelimit = base::PerWorld<bool (*)(int32_t id)>();
  static void ExamineChallenge(bool isAccepted);
  static void GetBattleResultRewards(int32_t battleId, const Name& result, int32_t duration);
  static void SevenDayGetReward(const std::string& rewards);

  // What all of it comes down to.
  static void AddAnalyticsEvent(MonitorEvent event, monitor::Parameters parameters = {});
  static void AddAnalyticsEvent(const std::string& eventId, monitor::Parameters parameters = {});
  /// For the services that find out which advertisement a player came from.
  static void SendAttributionEvent(const std::string& eventName, const monitor::Parameters& parameters = {});
};

}  // namespace kx
