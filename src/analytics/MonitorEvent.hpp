/*
 * Lists the events a report can carry and splits them by sign into those that are sent and those
 * that are dropped. `monitor::Report` compares an event with `MonitorEvent{}`, which is 0, both
 * when the report is declared and when it is called. An event therefore changes sides when its
 * name is moved from one block of the list to the other. An event with parameters that is switched
 * on this way also needs their names in its report, or the constant there no longer compiles.
 */
#pragma once

#include <cstdint>

namespace kx {

/// What analytics counts, by the names that it knows. Those below 0 are switched off: they are still reported, but go
/// nowhere.
enum class MonitorEvent : int32_t {
  // Counting starts here and goes up by one for each name: `Abandon_new` is -1000,
  // `DeleteAllianceGift` -999, `AppointOfficer` -998. The block must stay below 1000 names. The
  // 1000th would be -1, which `Report` uses for having no event, and the 1001st would be 0 and
  // count as switched on.
  Abandon_new = -1000, DeleteAllianceGift, AppointOfficer, CancelExpandTroop_new, CancelFillTroop_new,
  BuyInAllianceRandomStore, CallForHelp_new, CancelProduceAllianceItem, EnhanceOfficer, ChooseStartNow_new, Enter_new,
  ActiveAllianceBattle_new, StartAllianceBattle_new, CancelStartAllianceBattle_new, EnterAllianceBattle_new,
  QuitAllianceBattleRoom_new, ViewAllianceBattleRoom_new, ChargeOpenStoreFail, ChargeOpenStoreSuccess,
  ChooseeScience_new, ChooseOfficers_new, ClickBBS, ClickFB, ClickTwitter, CmdAirDrop, CmdActorDetail, CmdAssault,
  CmdBomb, CmdCancelAssault, CmdCancelBomb, CmdCancelCannonade, CmdCancelCovert, CmdCancelGuard, CmdCancelGuardAir,
  CmdCancelPatrol, CmdCancelSetup, CmdCancelStrategyMove, CmdCannonade, CmdCovert, CmdLanding, CmdGuard, CmdGuardAir,
  CmdHold, CmdPatrol, CmdSetup, CmdStrategyMove, CreateGang, Detect_new, DismissOfficer, DissolveTroop,
  DonateToAlliance, EquipOfficer, ExamineAllianceHelp, ExamineMember, ExpandTroop_new, FillTroop_new, GangZhanJiLevel,
  GetDonateBox_new, Pacify_new, LearnTactic, ModifyWeapon, Move_new, NormalRecruit, NormalRecruit10, Occupy_new,
  OpenAllianceGift, OpenAllianceGiftAll, OpenChooseOfficersUI_new, ProduceAllianceItem, PurchaseInTradeStore,
  RebuiltGangCity, RefreshAllianceRandomStore, RemoveAllianceBuilding_new, RemoveBuilding_new,
  RepairAllianceBuilding_new, RepairBuilding_new, ResetTactic, ResponseRelationAlliance, ResponseRelationNeutrality,
  RoleRongYuLevel, SpecialRecruit, SpecialRecruit10, UpgradeAllianceBuilding_new, UpgradeScience_new,
  UpgradeWeaponTech_new,

  // The explicit 0 puts this name on the threshold, which itself counts as switched on.
  // `BattleLevelUp` is then 1, `Build` 2, and so on. Without it the numbers would go on from the
  // block above, stay negative, and switch off everything down to the end of the list.
  BattleMissionCompleted = 0, BattleLevelUp, Build, BuildGangBuilding, ProduceWeapon, CancelProduceWeapon, TrainTroop,
  CancelTrainTroop, Attack_new, SetOut_new, SetOutFromCarrier_new, ProduceSupply, CancelProduceSupply, Supply,
  AirDropSupply, UseTactic, RefillTacticPoint, ViewRewards, BackToLobby, DesertBattle, ChooseSection, Transport,
  TransportAlliance, ViewMiniMap, DirectOnMiniMap, DirectToCoords, AddCoords, DeleteCoords, AddAllianceCoords,
  DeleteAllianceCoords, ScrollScreen, AddToGroup, DeleteFromGroup, ApplyLoots, CancelApplyLoots, DistributeLoots,
  BuyInLootStore, SetAlliancePosition, ChooseBattleMode, ChooseBattleServer_new, ChooseBattleServerEnter_new,
  RoleBattleCancelMatch, RoleBattleCreateGangRoom, RoleBattleEnterGangRoom, RoleBattleOpenGangRoom,
  RoleBattleCloseGangRoom, RoleBattleGangRoomStart, RoleBattleGangRoomCancelStart, RoleBattleGangRoomEnter,
  OpenChooseTacticUI_new, ChooseTactic_new, EnterBattleOk_new, EnterBattleBack_new, EnterAllianceBattleRoom_new,
  ProposeChallenge_new, ExamineChallenge_new, CompleteBattleTask_new, CompleteAchievement, QuitGang, DissolveGang,
  EnterBattle_FromLeagueBattleList, ChangeName, AddFriend, ChangeHeadIcon, ChangeGangBadge, WearMedal, SendMail,
  SendGangMail, GetDayResultRewards, GetBattleResultRewards, ClickFAQ, ClickContact, ClickZhanKuang,
  GuideStepFinished, SendChat, ChooseChatTab, UseChatEmotion, SkipTeachBattle, FirstEnterBattle, BeginDownloadConfig,
  EndDownloadConfig, BeginDownloadBundles, EndDownloadBundles, BeginGetGameCenterAccount, EndGetGameCenterAccount,
  BeginDownloadBattle, EndDownloadBattle, NewInstall_Login, NewInstall_DownloadBattle_Success,
  FreshmanEndDownloadBattle, FreshmanClickStart, GetCDKey, ShareCDKey, OpenGame, Load_ConnectGateway_Success,
  GetDataUrlOK, CheckAllMapVersionOK, CheckBundleVersionOK, ConnectError, ChatConnectFailed, FreshmanBattleStart,
  FreshmanBattleClosed, StartRoleBattle, StartGangBattle, RequestDiplomacy, ApplyJoinGang, EnterLobby, EnterBattle,
  Surrendered, Rebirth, FirstTimeBeginDownloadConfig, FirstTimeEndDownloadConfig, FirstTimeBeginDownloadBundles,
  FirstTimeEndDownloadBundles, BeginLogin, LoginSuccess, NewInstall_Login_Start, NewInstall_Login_Success,
  GetDeadlineReward, FinishPVEBattle, DiamondUnlockTechAndPolicy, SaleDiamondUnlockTechAndPolicy, UseFreelimitPolicy,
  UseFreelimitTech, LobbyRandomStorePurchase, SevenDayGetReward, SevenDayOneDayFinished, DiamondLevelUpTechAndPolicy,
};

}  // namespace kx
