#pragma once

#include <functional>

#include "app/MonitorEvent.hpp"

namespace kx {

/// Tells analytics what players do: each fact is one call, and nobody waits for what becomes of it. So far it goes into
/// the log. The testers' switch "UseMonitor" turns all of it off.
class Monitor {
  template <class... Values>
  using Event = monitor::Event<Values...>;
  using Id = monitor::Id;
  using Level = monitor::Level;
  using Number = monitor::Number;
  using Flag = monitor::Flag;
  using Name = monitor::Name;
  using Time = monitor::Time;
  using Diamonds = monitor::Diamonds;
  static constexpr bool InBattle = true;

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

  // Currencies and goods. `item` is the id of goods, their name or a kind of purchase.
  enum class PurchaseType { None, newLeague, vipGift_, vipDailyGift_, finishBuild, finishRebuild, finishPacify,
                            finishTrain, finishArmament, finishSupply };
  enum class RewardType { achievement, chest, dailyLoginReward, dailyBattleReward, monthCardMail, mail, redeemCode,
                          activityReward };
  static void Reward(double diamonds, const Name& reason);
  static void Purchase(const Name& item, int32_t count, double price);
  static void Purchase(int32_t goodId, int32_t count, double price) { Purchase(std::to_string(goodId), count, price); }
  static void Use(const Name& item, int32_t count);
  static void Use(int32_t goodId, int32_t count) { Use(std::to_string(goodId), count); }
  /// Every order counts once, and its success only after it.
  static void ChargeRequest(const std::string& orderId, const std::string& product, double price,
                            const std::string& currency, double diamonds, const std::string& payChannel);
  static void ChargeSuccess(const std::string& orderId);

  // From the first frame to the first battle.
  static constexpr Event<> ConnectGatewayOK{"Load_ConnectGateway_Success"};
  static constexpr Event<> GetDataUrlOK{"GetDataUrlOK"};
  static void BeginDownloadConfig(bool isFirstTime);  ///< there were no tables yet
  static constexpr Event<> EndDownloadConfig{"EndDownloadConfig"};
  static constexpr Event<> CheckAllMapVersionOK{"CheckAllMapVersionOK"};
  static constexpr Event<> CheckBundleVersionOK{"CheckBundleVersionOK"};
  static void BeginDownloadBundles();
  static void EndDownloadBundles();
  static void BeginLogin(const std::string& loginType);
  static void LoginSuccess();
  static void BeginGetGameCenterAccount();
  static void EndGetGameCenterAccount();
  static void FreshmanLogin();
  static void BeginDownloadBattle(int32_t battleId);
  static void EndDownloadBattle(int32_t battleId);
  static constexpr Event<> FreshmanClickStart{"FreshmanClickStart"};
  static constexpr Event<> SkipTeachBattle{"SkipTeachBattle"};
  static constexpr Event<Name> ConnectError{"ConnectError", "errorMsg"};
  static constexpr Event<> ChatConnectFailed{"ChatConnectFailed"};

  // Missions and guides.
  static void MissionCompleted(const Name& missionId);
  static void CompleteBattleMission(int32_t missionId, int32_t battleId);
  static void GuideStepFinished(int32_t missionId, int32_t stepId);  ///< of the battle's present mission
  static void GuideLobbyStepFinished(int32_t guideId, int32_t stepId);

  // On the battlefield.
  static constexpr Event<Level> BattleLevelUp{"BattleLevelUp", "level"};
  static constexpr Event<Id, Level> BuildOrUpgradeBuilding{"Build", "buildType level", InBattle};
  static constexpr Event<Id, Level> BuildOrUpgradeGangBuilding{"BuildGangBuilding", "buildType level", InBattle};
  static constexpr Event<Id, Flag> Attack{"Attack_new", "targetType hasSpecialTarget", InBattle};
  static constexpr Event<> AirDropSupply{"AirDropSupply"};
  static constexpr Event<Number, Flag, Flag> ScrollScreen{"ScrollScreen",
                                                          "cameraLevel isAltitudeChanged isPositionChanged"};
  static constexpr Event<> DirectToCoords{"DirectToCoords"};
  static constexpr Event<Name> AddCoords{"AddCoords", "tagType"};
  static constexpr Event<Name> DeleteCoords{"DeleteCoords", "tagType"};
  static constexpr Event<Name> AddGangCoords{"AddAllianceCoords", "tagType"};
  static constexpr Event<Name> DeleteGangCoords{"DeleteAllianceCoords", "tagType"};
  static constexpr Event<Id, Id> AddToGroup{"AddToGroup", "troopTypeName groupId"};
  static constexpr Event<Id, Id> DeleteFromGroup{"DeleteFromGroup", "troopTypeName groupId"};
  static constexpr Event<> ClickZhanKuang{"ClickZhanKuang"};
  static constexpr Event<> ViewMiniMap{"ViewMiniMap"};
  static constexpr Event<> DirectOnMiniMap{"DirectOnMiniMap"};
  static constexpr Event<> ChooseSection{"ChooseSection"};
  static constexpr Event<Name> QuitBattle{"DesertBattle", "battleType"};
  static constexpr Event<> BackToLobby{"BackToLobby"};
  static constexpr Event<Id, Name, Number> GetBattleResultRewards{"GetBattleResultRewards", "battleId result duration"};
  static constexpr Event<Time> FinishPVEBattle{"FinishPVEBattle", "time"};

  // Production and supply.
  static void ProduceWeapon(int32_t weaponType);
  static constexpr Event<Id> CancelProduceWeapon{"CancelProduceWeapon", "weaponType", InBattle};
  static constexpr Event<Id> TrainTroop{"TrainTroop", "weaponType", InBattle};
  static constexpr Event<Id> CancelTrainTroop{"CancelTrainTroop", "weaponType", InBattle};
  static constexpr Event<Id> SetOutFromBase{"SetOut_new", "troopTypeId"};
  static constexpr Event<Id> SetOutFromCarrier{"SetOutFromCarrier_new", "troopType"};
  static constexpr Event<Id> MakeSupply{"ProduceSupply", "weaponType"};
  static constexpr Event<Id> CancelMakeSupply{"CancelProduceSupply", "weaponType"};
  static constexpr Event<> Supply{"Supply"};
  static constexpr Event<Flag, Flag, Flag, Flag> Transport{"Transport",
                                                           "hasSupply hasNormalResource hasRareResource hasWeapons"};
  static constexpr Event<Flag, Flag, Flag, Flag> GangTransport{
      "TransportAlliance", "hasSupply hasNormalResource hasRareResource hasWeapons"};

  // Technology and policy.
  static void UsePolicy(const std::string& policyName, int32_t policyId);
  static constexpr Event<Id> UseFreelimitTech{"UseFreelimitTech", "techId", InBattle};
  static constexpr Event<Id> UseFreelimitPolicy{"UseFreelimitPolicy", "policyId", InBattle};
  static constexpr Event<Id, Diamonds> DiamondUnlock{"DiamondUnlockTechAndPolicy", "unlockId diamonds"};
  static void SaleDiamondUnlock(int32_t id, int32_t costDiamondNum, int32_t leftTime);
  static constexpr Event<Id, Diamonds, Level> DiamondLevelUpTechAndPolicy{"DiamondLevelUpTechAndPolicy",
                                                                          "id diamonds level"};
  /// Whether a technology or policy is free for a time, and locked otherwise.
  static inline std::function<bool(int32_t id)> IsFreelimit;

  // Ways into battles.
  static constexpr Event<Name> ChooseBattleMode{"ChooseBattleMode", "mode"};
  static constexpr Event<Id, Name> ChooseBattleServerEnter{"ChooseBattleServerEnter_new", "mapId serverId"};
  static constexpr Event<Id, Name, Number, Number> EnterBattleOk{"EnterBattleOk_new",
                                                                 "mapId serverId tacticNumber officerNumber"};
  static constexpr Event<Id, Name> EnterBattleBack{"EnterBattleBack_new", "mapId serverId"};
  static constexpr Event<> RoleBattleCancelMatch{"RoleBattleCancelMatch"};
  static constexpr Event<> RoleBattleCreateGangRoom{"RoleBattleCreateGangRoom"};
  static constexpr Event<> RoleBattleEnterGangRoom{"RoleBattleEnterGangRoom"};
  static constexpr Event<> RoleBattleOpenGangRoom{"RoleBattleOpenGangRoom"};
  static constexpr Event<> RoleBattleCloseGangRoom{"RoleBattleCloseGangRoom"};
  static constexpr Event<> RoleBattleGangRoomStart{"RoleBattleGangRoomStart"};
  static constexpr Event<> RoleBattleGangRoomCancelStart{"RoleBattleGangRoomCancelStart"};
  static constexpr Event<> RoleBattleGangRoomEnter{"RoleBattleGangRoomEnter"};
  static constexpr Event<> BackToBattleFromGangBattleUI{"EnterBattle_FromLeagueBattleList"};
  static constexpr Event<Id> ProposeChallenge{"ProposeChallenge_new", "mapId"};
  static void ExamineChallenge(bool isAccepted);

  // The role and the alliance.
  static constexpr Event<Id> CompleteAchievement{"CompleteAchievement", "achievementId"};
  static constexpr Event<Name> ChangeHeadIcon{"ChangeHeadIcon", "name"};
  static constexpr Event<Number> WearMedal{"WearMedal", "id"};
  static constexpr Event<> ClickFAQ{"ClickFAQ"};
  static constexpr Event<> ClickContact{"ClickContact"};
  static constexpr Event<Name, Number, Number> ApplyLoots{"ApplyLoots", "buyItemTypeName buyNumber credit"};
  static constexpr Event<Name, Number, Number> CancelApplyLoots{"CancelApplyLoots", "buyItemTypeName buyNumber credit"};
  static constexpr Event<Name, Name> SetGangPosition{"SetAlliancePosition", "oldPosition newPosition"};
  static constexpr Event<> QuitGang{"QuitGang"};
  static constexpr Event<> DissolveGang{"DissolveGang"};
  static constexpr Event<Name> ChangeGangBadge{"ChangeGangBadge", "name"};

  // Chat, mail and friends.
  static constexpr Event<Name> SendChat{"SendChat", "channel"};
  static constexpr Event<Number> ChooseChatTab{"ChooseChatTab", "channel"};
  static constexpr Event<Name> UseChatEmotion{"UseChatEmotion", "name"};
  static constexpr Event<> SendMail{"SendMail"};
  static constexpr Event<> SendGangMail{"SendGangMail"};
  static constexpr Event<> AddFriend{"AddFriend"};

  // Stores, gifts and rewards.
  static constexpr Event<Id, Id, Id, Id, Id, Id, Id> LobbyRandomStorePurchase{
      "LobbyRandomStorePurchase", "goodsId buyCount isSale goodsCount storageID showType costPrice"};
  static constexpr Event<Flag> GetCDKey{"GetCDKey", "isSuccess"};
  static constexpr Event<Name> ShareCDKey{"ShareCDKey", "channel"};
  static constexpr Event<> ViewRewards{"ViewRewards"};
  static constexpr Event<> GetDayResultRewards{"GetDayResultRewards"};
  static constexpr Event<Id, Id, Time> GetDeadlineReward{"GetDeadlineReward", "infoID taskID time"};
  static void SevenDayGetReward(const std::string& rewards);
  static constexpr Event<Time> SevenDayOneDayFinished{"SevenDayOneDayFinished", "time"};

  // No longer counted.
  static inline const Event<> EnterGameScene, Move, RebuiltGangCity, DissolveTroop, AppointOfficer, EquipOfficer;
  static inline const Event<> CmdAirDrop, CmdLanding, CmdCannonade, CmdCancelCannonade, CmdSetup, CmdCancelSetup,
      CmdCovert, CmdCancelCovert, CmdStrategyMove, CmdCancelStrategyMove, CmdAssault, CmdCancelAssault, CmdBomb, CmdCancelBomb,
      CmdGuardAir, CmdCancelGuardAir, CmdPatrol, CmdCancelPatrol, CmdGuard, CmdCancelGuard, CmdActorDetail, CmdHold;
  static inline const Event<Name, Level> RemoveBuilding, RemoveGangBuilding, RepairBuilding, RepairGangBuilding;
  static inline const Event<Name> Abandon, Detect, Pacify, LearnPolicy, CreateGang;
  static inline const Event<Id> Occupy, FillupTroop, CancelFillupTroop, ChooseStartNow, ViewGangBattleRoom,
      QuitGangBattleRoom, StartGangBattle, CancelStartGangBattle, EnterGangBattle;
  static inline const Event<Id, Level> LevelupTroop, CancelLevelupTroop, UpgradeGangTech;
  static inline const Event<Id, Number> ActiveGangBattle;
  static inline const Event<> ApplyJoinGang, OpenGangGift, OpenGangGiftAll, DeleteGangGift, ClickBBS, ClickFB, ClickTwitter;
  static inline const Event<Flag> ExamineMember, ExamineGangHelp;
  static inline const Event<Name, Number> CallForHelp;
  static inline const Event<Id, Flag> ResponseDiplomacyAlliance, ResponseDiplomacyNeutrality;
  static inline const Event<> ChargeOpenStoreSuccess;
  static inline const Event<Name> ChargeOpenStoreFail;
  static inline const Event<Number> Rebirth, Surrendered;
  static inline const Event<Id, Level, Number, Number, Number> EnterBattle;
  static inline const Event<Level> SetRoleRongYuLevel, SetGangZhanJiLevel;
};

}  // namespace kx
