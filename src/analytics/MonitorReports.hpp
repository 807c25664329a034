/*
 * Turns a call such as `BuildOrUpgradeBuilding(7, 3)` into an event with named values. The
 * parameter types `Id`, `Level`, `Time`, `Diamonds` and `Name` convert plain arguments implicitly,
 * and each fixes how its value is written. The `Report` object then drops the event if it is
 * switched off, or hands it to `Send` with its names and values. `Reports` is the table of these
 * objects. They are all constants, so a wrong number of names stops the compilation, and calls
 * share no changing state and need no order among themselves.
 */
#pragma once

#include <algorithm>
#include <concepts>
#include <initializer_list>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

#include "analytics/MonitorEvent.hpp"
#include "base/enum_name.hpp"

namespace kx::monitor {

/// What an event tells besides its name: a number, or a text.
struct Value : std::variant<int64_t, double, std::string> {
  using variant::variant;
};
using Parameters = std::vector<std::pair<std::string, Value>>;

// How analytics wants values written.
std::string IdToStr(int64_t id);                                     ///< "id_7"
std::string LevelToStr(int32_t level);                               ///< "lv_3"
std::string CheckId(const std::string& param);                       ///< a number as an id, anything else as it is
std::string ToStr(const std::string& affix, const std::string& id);  ///< "T_12:30"

// A number and a text of the same digits end up alike: 7 and "7" both become "id_7", while "tank"
// stays as it is. A string literal must be made a `std::string` before it is passed to a report,
// as the language allows one user-defined conversion per argument. The type adds no data to
// `Value`, so nothing is lost when a report copies it into a plain `Value`.
struct Id : Value {
  Id(std::integral auto id) : Value(IdToStr(id)) {}
  Id(const std::string& id) : Value(CheckId(id)) {}
};
// As a type of its own it makes a plain 3 arrive as the text "lv_3", where an `int32_t` parameter
// would arrive as a number.
struct Level : Value {
  Level(int32_t level) : Value(LevelToStr(level)) {}
};
// Takes a `std::string` but no literal, for the same reason as `Id`.
struct Time : Value {
  Time(const std::string& time) : Value(ToStr("T", time)) {}
};
// 50 becomes the text "D_50".
struct Diamonds : Value {
  Diamonds(int32_t count) : Value(ToStr("D", std::to_string(count))) {}
};
/// A text, the digits of a number, or the name of an enumeration's value.
struct Name : Value {
  Name(std::string name) : Value(std::move(name)) {}
  // Lets a literal be passed to a report directly, which would otherwise take two conversions in a
  // row. The pointer must not be null, since `std::string` can't be built from a null pointer.
  Name(const char* name) : Value(std::string(name)) {}
  // `bool` and `char` are integral too: `true` becomes "1" and 'A' becomes "65". Enumerations are
  // not, and go to the constructor below.
  Name(std::integral auto number) : Value(std::to_string(number)) {}
  template <class E>
  requires std::is_enum_v<E> Name(E value) : Value(base::EnumName(value)) {}
};

// Names and values belong together by position, the first name to the first value. The array
// behind `values` lives only until the call ends, so whatever is needed later has to be copied out
// of it.
void Send(MonitorEvent event, std::string_view names, bool isInBattle, std::initializer_list<Value> values);

/// Reports an event when it is called, with the values of its parameters.
template <class... Values>
class Report {
 public:
  /// `names` are those of the parameters, parted by blanks. An event that is switched off needs none, and a report
  /// without an event goes nowhere. In battle, it tells in which one, too.
  constexpr Report(MonitorEvent event = MonitorEvent{-1}, std::string_view names = {}, bool isInBattle = false)
      : _event(event), _names(names), _isInBattle(isInBattle) {
    // One more name than there are blanks: "buildType level" has one blank and gives 2. Empty
    // names are handled apart, as they would otherwise give 1 and not fit a `Report<>`. Names must
    // be parted by exactly one blank, because a doubled or trailing one is counted as another
    // name.
    const size_t count = names.empty() ? 0 : 1 + static_cast<size_t>(std::count(names.begin(), names.end(), ' '));
    // In a `constexpr` object a throw that is reached is a compile error, so a mismatch in the
    // table below never gets as far as running. Only a report built at run time would really
    // throw. Events that are switched off skip the check.
    if (IsOn() && count != sizeof...(Values)) throw std::logic_error("as many names as values");
  }

  // Arguments are converted to `Values` before the body runs, so a text like "id_7" is built even
  // for an event that is switched off. The number and types of the arguments are checked by the
  // compiler in either case.
  void operator()(Values... values) const {
    // The braces build the values from left to right, in the order of the names. A `bool` or
    // `int32_t` becomes the `int64_t` of `Value`, as the variant refuses the narrowing to
    // `double`; `true` is thus sent as 1.
    if (IsOn()) Send(_event, _names, _isInBattle, {Value(std::move(values))...});
  }

 private:
  // `MonitorEvent{}` is 0, the first event that is switched on, so the comparison has to include
  // equality.
  constexpr bool IsOn() const { return _event >= MonitorEvent{}; }

  MonitorEvent _event;
  // Only a view: the text must live as long as the report. The literals in the table last for the
  // whole run.
  std::string_view _names;
  bool _isInBattle;
};

/// Every event that needs no more than its values.
struct Reports {
  using E = MonitorEvent;
  // Gives the third argument of a report a readable name. It must stand before its first use, as
  // the initializers of static members see only what is declared above them.
  static constexpr bool InBattle = true;

  // Buildings, commands, the camera and marks on the map.
  static constexpr Report<Level> BattleLevelUp{E::BattleLevelUp, "level"};
  // The event's name may differ from the report's, here `Build`. A call with 7 and 3 sends
  // `buildType` as "id_7" and `level` as "lv_3", and `Send` is told that it happened in battle.
  static constexpr Report<Id, Level> BuildOrUpgradeBuilding{E::Build, "buildType level", InBattle};
  static constexpr Report<Id, Level> BuildOrUpgradeGangBuilding{E::BuildGangBuilding, "buildType level", InBattle};
  // Switched off, like the three reports after it, which is why they can do without names.
  // Switching one on takes two names here, for its `Id` and its `Level`.
  static constexpr Report<Id, Level> RemoveBuilding{E::RemoveBuilding_new};
  static constexpr Report<Id, Level> RemoveGangBuilding{E::RemoveAllianceBuilding_new};
  static constexpr Report<Id, Level> RepairBuilding{E::RepairBuilding_new};
  static constexpr Report<Id, Level> RepairGangBuilding{E::RepairAllianceBuilding_new};
  // `hasSpecialTarget` is sent as the number 1 or 0.
  static constexpr Report<Id, bool> Attack{E::Attack_new, "targetType hasSpecialTarget", InBattle};
  static constexpr Report<> Move{E::Move_new};
  static constexpr Report<Id> Enter{E::Enter_new};
  static constexpr Report<Id> Occupy{E::Occupy_new};
  static constexpr Report<Id> Abandon{E::Abandon_new};
  static constexpr Report<Id> Detect{E::Detect_new};
  static constexpr Report<Id> Pacify{E::Pacify_new};
  static constexpr Report<> RebuiltGangCity{E::RebuiltGangCity};
  static constexpr Report<> ApplyJoinGang{};
  static constexpr Report<> AirDropSupply{E::AirDropSupply};
  // All of these commands are switched off. As they have no parameters, switching one on needs no
  // change here.
  static constexpr Report<> CmdAirDrop{E::CmdAirDrop}, CmdLanding{E::CmdLanding}, CmdHold{E::CmdHold},
      CmdActorDetail{E::CmdActorDetail}, CmdCannonade{E::CmdCannonade}, CmdCancelCannonade{E::CmdCancelCannonade},
      CmdSetup{E::CmdSetup}, CmdCancelSetup{E::CmdCancelSetup}, CmdCovert{E::CmdCovert},
      CmdCancelCovert{E::CmdCancelCovert}, CmdStrategyMove{E::CmdStrategyMove},
      CmdCancelStrategyMove{E::CmdCancelStrategyMove}, CmdAssault{E::CmdAssault}, CmdCancelAssault{E::CmdCancelAssault},
      CmdBomb{E::CmdBomb}, CmdCancelBomb{E::CmdCancelBomb}, CmdGuardAir{E::CmdGuardAir},
      CmdCancelGuardAir{E::CmdCancelGuardAir}, CmdPatrol{E::CmdPatrol}, CmdCancelPatrol{E::CmdCancelPatrol},
      CmdGuard{E::CmdGuard}, CmdCancelGuard{E::CmdCancelGuard};
  // Neither numbers nor flags are turned into text: a call with 2, `true` and `false` sends 2, 1
  // and 0.
  static constexpr Report<int32_t, bool, bool> ScrollScreen{E::ScrollScreen,
                                                            "cameraLevel isAltitudeChanged isPositionChanged"};
  static constexpr Report<> DirectToCoords{E::DirectToCoords};
  // An enumeration's value can be passed as it is and is sent by its name.
  static constexpr Report<Name> AddCoords{E::AddCoords, "tagType"};
  static constexpr Report<Name> DeleteCoords{E::DeleteCoords, "tagType"};
  static constexpr Report<Name> AddGangCoords{E::AddAllianceCoords, "tagType"};
  static constexpr Report<Name> DeleteGangCoords{E::DeleteAllianceCoords, "tagType"};
  static constexpr Report<Id, Id> AddToGroup{E::AddToGroup, "troopTypeName groupId"};
  static constexpr Report<Id, Id> DeleteFromGroup{E::DeleteFromGroup, "troopTypeName groupId"};
  static constexpr Report<> ClickZhanKuang{E::ClickZhanKuang};

  // Troops, production and supply.
  static constexpr Report<Id> CancelProduceWeapon{E::CancelProduceWeapon, "weaponType", InBattle};
  static constexpr Report<Id> TrainTroop{E::TrainTroop, "weaponType", InBattle};
  static constexpr Report<Id> CancelTrainTroop{E::CancelTrainTroop, "weaponType", InBattle};
  static constexpr Report<Id> FillupTroop{E::FillTroop_new};
  static constexpr Report<Id> CancelFillupTroop{E::CancelFillTroop_new};
  static constexpr Report<Id, Level> LevelupTroop{E::ExpandTroop_new};
  static constexpr Report<Id, Level> CancelLevelupTroop{E::CancelExpandTroop_new};
  static constexpr Report<> DissolveTroop{E::DissolveTroop};
  // Parameter names belong to the single event: the same kind of value is `troopTypeId` here and
  // `troopType` in the next report.
  static constexpr Report<Id> SetOutFromBase{E::SetOut_new, "troopTypeId"};
  static constexpr Report<Id> SetOutFromCarrier{E::SetOutFromCarrier_new, "troopType"};
  static constexpr Report<Id> MakeSupply{E::ProduceSupply, "weaponType"};
  static constexpr Report<Id> CancelMakeSupply{E::CancelProduceSupply, "weaponType"};
  static constexpr Report<> Supply{E::Supply};
  // Shared by both transports, so a change of names or order affects both. Callers must pass the
  // four flags in this order, since the compiler can't tell one `bool` from another.
  static constexpr std::string_view CARGO = "hasSupply hasNormalResource hasRareResource hasWeapons";
  static constexpr Report<bool, bool, bool, bool> Transport{E::Transport, CARGO};
  static constexpr Report<bool, bool, bool, bool> GangTransport{E::TransportAlliance, CARGO};

  // Officers, technology and policy.
  static constexpr Report<> AppointOfficer{E::AppointOfficer}, EquipOfficer{E::EquipOfficer},
      EnhanceOfficer{E::EnhanceOfficer}, NormalRecruit{E::NormalRecruit}, NormalRecruit10{E::NormalRecruit10},
      SpecialRecruit{E::SpecialRecruit}, SpecialRecruit10{E::SpecialRecruit10};
  static constexpr Report<int32_t> DismissOfficer{E::DismissOfficer};
  // What is a policy in the reports is a tactic in the events, here `LearnTactic` and further down
  // `ChooseTactic_new`.
  static constexpr Report<Name> LearnPolicy{E::LearnTactic};
  static constexpr Report<> ResetPolicy{E::ResetTactic};
  static constexpr Report<Name, Level> UpgradeWeaponTech{E::UpgradeWeaponTech_new};
  static constexpr Report<Name, Name> ModifyWeapon{E::ModifyWeapon};
  static constexpr Report<Id> UseFreelimitTech{E::UseFreelimitTech, "techId", InBattle};
  static constexpr Report<Id> UseFreelimitPolicy{E::UseFreelimitPolicy, "policyId", InBattle};
  // A call with 12 and 50 sends `unlockId` as "id_12" and `diamonds` as "D_50".
  static constexpr Report<Id, Diamonds> DiamondUnlock{E::DiamondUnlockTechAndPolicy, "unlockId diamonds"};
  static constexpr Report<Id, Diamonds, Level> DiamondLevelUpTechAndPolicy{E::DiamondLevelUpTechAndPolicy,
                                                                           "id diamonds level"};

  // The course of a battle and its end.
  static constexpr Report<Id, Level, int32_t, int32_t, int32_t> EnterBattle{};
  static constexpr Report<int32_t> Rebirth{}, Surrendered{};
  static constexpr Report<> ViewMiniMap{E::ViewMiniMap};
  static constexpr Report<> DirectOnMiniMap{E::DirectOnMiniMap};
  static constexpr Report<> ChooseSection{E::ChooseSection};
  static constexpr Report<Name> QuitBattle{E::DesertBattle, "battleType"};
  static constexpr Report<> BackToLobby{E::BackToLobby};
  static constexpr Report<Time> FinishPVEBattle{E::FinishPVEBattle, "time"};

  // Ways into battles.
  static constexpr Report<Name> ChooseBattleMode{E::ChooseBattleMode, "mode"};
  static constexpr Report<Id> ChooseBattleServer{E::ChooseBattleServer_new, "mapId"};
  // The two numbers are written differently: 3 and 7 are sent as `mapId` "id_3" and `serverId`
  // "7".
  static constexpr Report<Id, Name> ChooseBattleServerEnter{E::ChooseBattleServerEnter_new, "mapId serverId"};
  static constexpr Report<Id> OpenChoosePolicyUI{E::OpenChooseTacticUI_new, "mapId"};
  static constexpr Report<Id, int32_t> ChoosePolicy{E::ChooseTactic_new, "mapId tacticNumber"};
  static constexpr Report<Id> OpenChooseOfficerUI{E::OpenChooseOfficersUI_new};
  static constexpr Report<Id, int32_t, int32_t, int32_t> ChooseOfficer{E::ChooseOfficers_new};
  static constexpr Report<Id> ChooseStartNow{E::ChooseStartNow_new};
  // All four parameters accept plain integers, so swapped arguments still compile. The order of
  // the names is the one to follow.
  static constexpr Report<Id, Name, int32_t, int32_t> EnterBattleOk{E::EnterBattleOk_new,
                                                                    "mapId serverId tacticNumber officerNumber"};
  static constexpr Report<Id, Name> EnterBattleBack{E::EnterBattleBack_new, "mapId serverId"};
  static constexpr Report<> RoleBattleCancelMatch{E::RoleBattleCancelMatch};
  static constexpr Report<> RoleBattleCreateGangRoom{E::RoleBattleCreateGangRoom};
  static constexpr Report<> RoleBattleEnterGangRoom{E::RoleBattleEnterGangRoom};
  static constexpr Report<> RoleBattleOpenGangRoom{E::RoleBattleOpenGangRoom};
  static constexpr Report<> RoleBattleCloseGangRoom{E::RoleBattleCloseGangRoom};
  static constexpr Report<> RoleBattleGangRoomStart{E::RoleBattleGangRoomStart};
  static constexpr Report<> RoleBattleGangRoomCancelStart{E::RoleBattleGangRoomCancelStart};
  static constexpr Report<> RoleBattleGangRoomEnter{E::RoleBattleGangRoomEnter};
  static constexpr Report<Id, int32_t> ActiveGangBattle{E::ActiveAllianceBattle_new};
  // Of the reports from `ActiveGangBattle` to `EnterGangBattle` this alone is switched on, and so
  // it alone names its parameter.
  static constexpr Report<Id> EnterGangBattleRoom{E::EnterAllianceBattleRoom_new, "mapId"};
  static constexpr Report<Id> ViewGangBattleRoom{E::ViewAllianceBattleRoom_new};
  static constexpr Report<Id> QuitGangBattleRoom{E::QuitAllianceBattleRoom_new};
  static constexpr Report<Id> StartGangBattle{E::StartAllianceBattle_new};
  static constexpr Report<Id> CancelStartGangBattle{E::CancelStartAllianceBattle_new};
  static constexpr Report<Id> EnterGangBattle{E::EnterAllianceBattle_new};
  static constexpr Report<> BackToBattleFromGangBattleUI{E::EnterBattle_FromLeagueBattleList};
  static constexpr Report<Id> ProposeChallenge{E::ProposeChallenge_new, "mapId"};

  // The role, and links to the outside.
  static constexpr Report<Id> CompleteAchievement{E::CompleteAchievement, "achievementId"};
  static constexpr Report<Name> ChangeHeadIcon{E::ChangeHeadIcon, "name"};
  // The parameter is called `id` but is a plain number, so 5 is sent as 5 and not as "id_5".
  static constexpr Report<int32_t> WearMedal{E::WearMedal, "id"};
  static constexpr Report<Level> SetRoleRongYuLevel{E::RoleRongYuLevel}, SetGangZhanJiLevel{E::GangZhanJiLevel};
  static constexpr Report<> ClickFAQ{E::ClickFAQ}, ClickContact{E::ClickContact};
  static constexpr Report<> ClickBBS{E::ClickBBS}, ClickFB{E::ClickFB}, ClickTwitter{E::ClickTwitter};

  // The alliance.
  static constexpr Report<Name> CreateGang{E::CreateGang};
  // Three names for the `Name` and the two numbers of each of the four reports below, in the order
  // item, number, credit.
  static constexpr std::string_view LOOTS = "buyItemTypeName buyNumber credit";
  static constexpr Report<Name, int32_t, int32_t> ApplyLoots{E::ApplyLoots, LOOTS};
  static constexpr Report<Name, int32_t, int32_t> CancelApplyLoots{E::CancelApplyLoots, LOOTS};
  static constexpr Report<Name, int32_t, int32_t> DistributeLoots{E::DistributeLoots, LOOTS};
  static constexpr Report<Name, int32_t, int32_t> BuyInLootStore{E::BuyInLootStore, LOOTS};
  // The old position comes first. Both are of the same type, so the compiler doesn't notice when
  // they are swapped.
  static constexpr Report<Name, Name> SetGangPosition{E::SetAlliancePosition, "oldPosition newPosition"};
  static constexpr Report<> QuitGang{E::QuitGang};
  static constexpr Report<> DissolveGang{E::DissolveGang};
  static constexpr Report<Name> ChangeGangBadge{E::ChangeGangBadge, "name"};
  // From here down to `CallForHelp` every event is switched off. The types still fix what callers
  // have to pass.
  static constexpr Report<int32_t> DonateToGang{E::DonateToAlliance};
  static constexpr Report<Id> GetDonateBox{E::GetDonateBox_new};
  static constexpr Report<Name, Level> UpgradeGangTech{E::UpgradeScience_new};
  static constexpr Report<Name> ChooseGangTech{E::ChooseeScience_new};
  static constexpr Report<int32_t> RefreshGangRandomStore{E::RefreshAllianceRandomStore};
  static constexpr Report<Name, int32_t, int32_t> PurchaseInGangRandomStore{E::BuyInAllianceRandomStore};
  static constexpr Report<> OpenGangGift{E::OpenAllianceGift}, OpenGangGiftAll{E::OpenAllianceGiftAll},
      DeleteGangGift{E::DeleteAllianceGift};
  static constexpr Report<bool> ExamineMember{E::ExamineMember}, ExamineGangHelp{E::ExamineAllianceHelp};
  static constexpr Report<Name, int32_t> CallForHelp{E::CallForHelp_new};

  // Chat, mail, friends and diplomacy.
  static constexpr Report<Name> SendChat{E::SendChat, "channel"};
  static constexpr Report<Name> ChooseChatTab{E::ChooseChatTab, "channel"};
  static constexpr Report<Name> UseChatEmotion{E::UseChatEmotion, "name"};
  static constexpr Report<> SendMail{E::SendMail};
  static constexpr Report<> SendGangMail{E::SendGangMail};
  static constexpr Report<> AddFriend{E::AddFriend};
  static constexpr Report<Id, Name> RequestDiplomacy{E::RequestDiplomacy, "battleId relation"};
  static constexpr Report<Id, bool> ResponseDiplomacyAlliance{E::ResponseRelationAlliance};
  static constexpr Report<Id, bool> ResponseDiplomacyNeutrality{E::ResponseRelationNeutrality};

  // Stores, gifts and rewards.
  static constexpr Report<Id, Id, Id, Id, Id, Id, Id> LobbyRandomStorePurchase{
      E::LobbyRandomStorePurchase, "goodsId buyCount isSale goodsCount storageID showType costPrice"};
  static constexpr Report<Name, int32_t, Name, int32_t> PurchaseInTradeStore{E::PurchaseInTradeStore};
  static constexpr Report<> ChargeOpenStoreSuccess{E::ChargeOpenStoreSuccess};
  static constexpr Report<Name> ChargeOpenStoreFail{E::ChargeOpenStoreFail};
  // Sent as 1 or 0, not as a text.
  static constexpr Report<bool> GetCDKey{E::GetCDKey, "isSuccess"};
  static constexpr Report<Name> ShareCDKey{E::ShareCDKey, "channel"};
  static constexpr Report<> ViewRewards{E::ViewRewards};
  static constexpr Report<> GetDayResultRewards{E::GetDayResultRewards};
  static constexpr Report<Id, Id, Time> GetDeadlineReward{E::GetDeadlineReward, "infoID taskID time"};
  static constexpr Report<Time> SevenDayOneDayFinished{E::SevenDayOneDayFinished, "time"};

  // From the start of the client to the first battle.
  static constexpr Report<> ConnectGatewayOK{E::Load_ConnectGateway_Success};
  static constexpr Report<> GetDataUrlOK{E::GetDataUrlOK};
  static constexpr Report<> EndDownloadConfig{E::EndDownloadConfig};
  static constexpr Report<> CheckAllMapVersionOK{E::CheckAllMapVersionOK};
  static constexpr Report<> CheckBundleVersionOK{E::CheckBundleVersionOK};
  static constexpr Report<> FreshmanBeginDownloadBattle{E::NewInstall_DownloadBattle_Success};
  static constexpr Report<> FreshmanEndDownloadBattle{E::FreshmanEndDownloadBattle};
  // A text is sent unchanged, and an enumeration's value by its name.
  static constexpr Report<Name> ConnectError{E::ConnectError, "errorMsg"};
  static constexpr Report<> ChatConnectFailed{E::ChatConnectFailed};
};

}  // namespace kx::monitor
