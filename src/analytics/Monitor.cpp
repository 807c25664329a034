/*
 * Turns what happens in the game into analytics and attribution events, which end up as lines in
 * the log. Most calls build named parameters and pass through `AddAnalyticsEvent` or
 * `SendAttributionEvent` to `Tell`, which drops them when monitoring is switched off. `State`
 * remembers what has begun, so that an end without its beginning, a repeated charge or an
 * unchanged level isn't told. `Login` has to come before account details are sent, and
 * `ChargeRequest` before `ChargeSuccess`. Some steps are passed on to the store's program as well,
 * through `TellChannel`.
 */
#include "analytics/Monitor.hpp"

#include <array>
#include <map>

#include "account/AccountManager.hpp"
#include "account/ChannelManager.hpp"
#include "app/CommonConfig.hpp"
#include "app/GameUtils.hpp"
#include "app/Preference.hpp"
#include "app/Utility.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/testers/Cheater.hpp"
#include "base/text.hpp"
#include "engine/data/json.hpp"

namespace kx {

using namespace monitor;

namespace {

/// The first battle of new players.
constexpr int32_t FRESHMAN_BATTLE = 10;
/// The one whose end attribution hears of.
constexpr int32_t FRESHMAN_CLOSING_BATTLE = 106;

/// What lasts from one call to the next.
struct State {
  // Set by `Login`; until then `UpdateServer` tells nothing, and `UpdateAccount` and `ChangeName`
  // leave out the account.
  bool hasAccount = false;
  // The `battleScoreLevel` last told, against which `UpdateAccount` looks for a change.
  int32_t lastLobbyLevel = 0;
  std::map<std::string, Monitor::ChargeInfo> chargeDic;  ///< by order

  bool isFirstTime = false;  ///< this run began without tables, and nobody has signed in since
  bool isWaitingDownloadBundlesFinished = false;
  bool isConnectingGameCenter = false;
  bool isLogin = false;  ///< somebody is signing in
  std::string loginType;
};
State& state = base::PerWorld<State>();

bool IsOn() { return Cheater::GetValue(Cheater::KEY_UseMonitor); }

/// This build has no analytics service. What one would be told goes into the log.
void Tell(std::string_view what, const Parameters& parameters = {}) {
  if (!IsOn()) return;
  Json json = Json::object();
  // The visit hands over the plain value, so numbers stay numbers in the JSON. Of two parameters
  // with the same name the later one remains.
  for (const auto& [name, value] : parameters) std::visit([&](const auto& plain) { json[name] = plain; }, value);
  Log::Info("analytics: {} {}", what, WriteJson(json));
}

/// Stores with a program of their own learn about the role, too.
void TellChannel(const char* message) {
  // Without an account manager in the world the message is dropped. The monitoring switch isn't
  // asked here.
  if (const auto account = World::Current().First<AccountManager>()) account->GetObject().Send(message);
}

const GameLobbyManager::Entry& Entry() { return GameLobbyManager::EnterBattleData; }

/// The kinds of accounts that analytics knows; empty for any other.
std::string AccountType() {
  constexpr std::array Types = {"ANONYMOUS", "REGISTERED", "SINA_WEIBO", "QQ",    "QQ_WEIBO", "ND91",
                                "TYPE1",     "TYPE2",      "TYPE3",      "TYPE4", "TYPE5",    "TYPE6",
                                "TYPE7",     "TYPE8",      "TYPE9",      "TYPE10"};
  const AppChannel* channel = ChannelManager::Instance().GetAppChannel();
  // Put into capitals before the search, so "qq" is found as "QQ". No channel gives an empty type,
  // which isn't in the list and so stays empty.
  const std::string type = channel ? ToUpper(channel->accountType) : "";
  return std::ranges::find(Types, type) == Types.end() ? "" : type;
}

}  // namespace

// Values.

std::string monitor::IdToStr(int64_t id) { return ToStr("id", std::to_string(id)); }
std::string monitor::LevelToStr(int32_t level) { return ToStr("lv", std::to_string(level)); }
std::string monitor::CheckId(const std::string& param) {
  // "12" becomes "id_12", while a text that isn't a number stays as it is.
  const auto id = TryParse<int32_t>(param);
  return id ? IdToStr(*id) : param;
}
std::string monitor::ToStr(const std::string& affix, const std::string& id) {
  // An affix of "lv" and an id of "7" give "lv_7"; without an affix it is "default_7".
  return (affix.empty() ? "default" : affix) + "_" + id;
}

// Events.

void monitor::Send(MonitorEvent event, std::string_view names, bool isInBattle, std::initializer_list<Value> values) {
  Parameters parameters;
  if (isInBattle) parameters.emplace_back("battleId", Id(Entry().battleId));
  auto value = values.begin();
  // Names and values are paired by position, so "unlockId diamonds leftTime" needs three values in
  // that order. There must be at least as many values as names, since nothing checks for the end
  // of the list; surplus values are ignored.
  for (std::string& name : SplitFilled(names, " ")) parameters.emplace_back(std::move(name), *value++);
  Monitor::AddAnalyticsEvent(event, std::move(parameters));
}

void Monitor::AddAnalyticsEvent(MonitorEvent event, Parameters parameters) {
  // The number of names known to `EnumName` is derived from this event, so one added behind it
  // would lie outside the range.
  constexpr size_t Events = static_cast<size_t>(E::DiamondLevelUpTechAndPolicy) + 1;
  // Events with a negative value are dropped without a word.
  if (event >= MonitorEvent{}) AddAnalyticsEvent(base::EnumName<MonitorEvent, Events>(event), std::move(parameters));
}

void Monitor::AddAnalyticsEvent(const std::string& eventId, Parameters parameters) {
  if (parameters.empty()) parameters = {{"null", "null"}};  // no event goes without a parameter
  Tell(eventId, parameters);
}

void Monitor::SendAttributionEvent(const std::string& eventName, const Parameters& parameters) {
  Tell("attribution " + eventName, parameters);
}

// The session and its account.

void Monitor::Start() {
  Tell("session begins", {{"application", CommonConfig::Instance().BRelease() ? "release" : "test"},
                          {"channel", ChannelManager::Instance().GetStoreChannel()}});
}

void Monitor::End() { Tell("session ends"); }

void Monitor::Login() {
  // Without a valid user id nothing is told, and `hasAccount` stays as it was.
  if (!IsOn() || Entry().userId < 1) return;
  state.hasAccount = true;
  state.lastLobbyLevel = GameLobbyManager::RoleData.battleScoreLevel;
  Tell("account", {{"id", std::to_string(Entry().userId)},
                   {"type", AccountType()},
                   {"name", Entry().userName.Stored()},
                   {"level", state.lastLobbyLevel}});
  // Comes after `hasAccount` is set, because `UpdateServer` returns at once without it.
  UpdateServer();
  AddAnalyticsEvent(E::OpenGame);
}

void Monitor::EnterLobby() { TellChannel("onEnterGame"); }

void Monitor::UpdateServer() {
  if (!state.hasAccount) return;
  const std::string battle = GameLobbyManager::IsTeachBattle ? "tutorial" : std::to_string(Entry().battleId);
  // Gives "battle_lobby" outside a battle, "battle_tutorial" in the teaching battle and, for
  // example, "battle_12" in the battle with that id.
  Tell("account", {{"server", "battle_" + (GameUtils::IsInBattle() ? battle : "lobby")}});
}

void Monitor::UpdateAccount(bool isForceUpdate) {
  const int32_t level = GameLobbyManager::RoleData.battleScoreLevel;
  // If 5 was told last and the role is now at 6, that is news once; the next call at 6 is silent
  // unless forced. A change without a role doesn't count.
  const bool isNews = level != state.lastLobbyLevel && Entry().roleId > 0;
  if (!IsOn() || (!isNews && !isForceUpdate)) return;
  state.lastLobbyLevel = level;
  // The channel below hears of the change even when there is no account to update.
  if (state.hasAccount) Tell("account", {{"level", level}});
  TellChannel("onUpdateRoleInfo");
}

void Monitor::ChangeName() {
  if (state.hasAccount) Tell("account", {{"name", Entry().userName.Stored()}});
  AddAnalyticsEvent(E::ChangeName);
  SendAttributionEvent("ChangeName");
}

// Currencies and goods.

void Monitor::Reward(double diamonds, const Name& reason) {
  Tell("reward", {{"diamonds", diamonds}, {"reason", reason}});
}

void Monitor::Purchase(const Name& item, int32_t count, double perPrice) {
  Tell("purchase", {{"item", item}, {"count", count}, {"price", perPrice}});
}

void Monitor::Use(const Name& item, int32_t count) { Tell("use", {{"item", item}, {"count", count}}); }

void Monitor::ChargeRequest(const ChargeInfo& charge) {
  // The first request for an order is the one kept; a repeated one fails to insert and isn't told.
  // With monitoring off the order isn't stored either, so its success won't be told later.
  if (!IsOn() || !state.chargeDic.emplace(charge.orderId, charge).second) return;
  Tell("charge requested", {{"order", charge.orderId},
                            {"product", charge.iapId},
                            {"price", charge.currencyAmount},
                            {"currency", charge.currencyType},
                            {"diamonds", charge.virtualCurrencyAmount},
                            {"payment", charge.paymentType}});
}

void Monitor::ChargeSuccess(const std::string& orderId) {
  const auto found = state.chargeDic.find(orderId);
  // The order has to be known before its entry is read, so the checks must stay in this sequence.
  // The entry is marked rather than removed: a second success is ignored, and a new request with
  // the same id still counts as a repetition.
  if (!IsOn() || found == state.chargeDic.end() || std::exchange(found->second.success, true)) return;
  Tell("charge succeeded", {{"order", orderId}});
  SendAttributionEvent("Revenue", {{"Amount", found->second.currencyAmount}, {"Currency", found->second.currencyType}});
}

// From the start of the client to the first battle.

void Monitor::BeginDownloadConfig(bool isFirstTime) {
  state.isFirstTime = isFirstTime;
  AddAnalyticsEvent(E::BeginDownloadConfig);
}

void Monitor::BeginDownloadBundles() {
  AddAnalyticsEvent(E::BeginDownloadBundles);
  // If the flag was set already, an earlier download began and never ended. Such a second attempt
  // no longer counts as a first start.
  if (std::exchange(state.isWaitingDownloadBundlesFinished, true)) state.isFirstTime = false;
}

void Monitor::EndDownloadBundles() {
  // An end without a beginning is ignored, so each beginning leads to one end at most.
  if (!std::exchange(state.isWaitingDownloadBundlesFinished, false)) return;
  AddAnalyticsEvent(E::EndDownloadBundles);
  SendAttributionEvent("DownloadBundlesOk");
}

// Only the very first sign-in on a device counts as one of a new installation, and only if it succeeds at once.
void Monitor::BeginLogin(const std::string& loginType) {
  state.loginType = loginType;
  // Still being set means that the attempt before never reached `LoginSuccess`. This one is then a
  // retry, and the events of a new installation are left out.
  if (std::exchange(state.isLogin, true)) state.isFirstTime = false;
  if (state.isFirstTime) AddAnalyticsEvent(E::NewInstall_Login_Start, {{"LoginType", loginType}});
  AddAnalyticsEvent(E::BeginLogin, {{"LoginType", loginType}});
}

void Monitor::LoginSuccess() {
  // A success that no `BeginLogin` came before is ignored, as is a second one for the same
  // sign-in.
  if (!std::exchange(state.isLogin, false)) return;
  const Parameters type = {{"LoginType", state.loginType}};
  // The flag is cleared with the first success, so later sign-ins send just the ordinary event
  // unless `BeginDownloadConfig` sets it again.
  if (std::exchange(state.isFirstTime, false)) AddAnalyticsEvent(E::NewInstall_Login_Success, type);
  AddAnalyticsEvent(E::LoginSuccess, type);
}

void Monitor::BeginGetGameCenterAccount() {
  state.isConnectingGameCenter = true;
  AddAnalyticsEvent(E::BeginGetGameCenterAccount);
}

void Monitor::EndGetGameCenterAccount() {
  // Sent just when a connection was begun and hasn't been ended yet.
  if (std::exchange(state.isConnectingGameCenter, false)) AddAnalyticsEvent(E::EndGetGameCenterAccount);
}

void Monitor::FreshmanLogin() {
  AddAnalyticsEvent(E::NewInstall_Login);
  TellChannel("onCreatRole");
}

// A role's first click counts twice for attribution.
void Monitor::FreshmanClickStart() {
  static const Preference<int64_t> lastFreshman{"PREF_LAST_FRESHMAN_ID"};
  AddAnalyticsEvent(E::FreshmanClickStart);
  SendAttributionEvent("ClickStart");
  // Role 42 sends "ClickStart" twice on its first click and once on the next. Just the last role
  // is remembered, so after role 43 has clicked, 42 counts twice again.
  if (lastFreshman > 0 && lastFreshman == Entry().roleId) return;
  lastFreshman = Entry().roleId;
  SendAttributionEvent("ClickStart");
}

void Monitor::BeginDownloadBattle(int32_t battleId) {
  // Battle 10 goes to its own method and doesn't send the general event below; `EndDownloadBattle`
  // makes the same choice.
  if (battleId == FRESHMAN_BATTLE) return FreshmanBeginDownloadBattle();
  AddAnalyticsEvent(E::BeginDownloadBattle, {{"battleId", IdToStr(battleId)}});
}

void Monitor::EndDownloadBattle(int32_t battleId) {
  if (battleId == FRESHMAN_BATTLE) return FreshmanEndDownloadBattle();
  AddAnalyticsEvent(E::EndDownloadBattle, {{"battleId", IdToStr(battleId)}});
}

// Coming back into the same battle is no news.
void Monitor::EnterGameScene() {
  static const Preference<int32_t> lastRoleBattle{"LastRoleBattleId"}, lastGangBattle{"LastGangBattleId"};
  if (Entry().battleId == FRESHMAN_BATTLE) return;
  const bool isOfAlliances = GameLobbyManager::IsInGangBattle();
  if (!isOfAlliances && !GameLobbyManager::IsInPersonalBattle()) return;
  // Personal and alliance battles are remembered apart, so going back and forth between one of
  // each sends nothing new.
  const auto& last = isOfAlliances ? lastGangBattle : lastRoleBattle;
  // Compares the `id` of the entry, not its `battleId`, so another battle with the same `battleId`
  // but a different `id` is still news.
  if (last == Entry().id) return;
  SendAttributionEvent(isOfAlliances ? "EnterGangBattle" : "EnterPersonBattle");
  last = Entry().id;
}

void Monitor::SkipTeachBattle() {
  AddAnalyticsEvent(E::SkipTeachBattle);
  SendAttributionEvent("SkipTutorial");
}

void Monitor::FirstEnterBattle() {
  AddAnalyticsEvent(E::FirstEnterBattle);
  SendAttributionEvent("FirstEnterBattle");
}

// Missions and guides.

void Monitor::MissionCompleted(const Name& missionId) {
  // The beginning is told together with the completion, so that the two come as a pair.
  Tell("mission begins", {{"mission", missionId}});
  Tell("mission completed", {{"mission", missionId}});
}

void Monitor::CompleteBattleMission(int32_t missionId, int32_t battleId) {
  AddAnalyticsEvent(E::CompleteBattleTask_new, {{"missionId", IdToStr(missionId)}, {"battleId", IdToStr(battleId)}});
  // Every battle sends the event above; just those in battle 10 are told as missions, too.
  if (battleId != FRESHMAN_BATTLE) return;
  MissionCompleted(missionId);
  AddAnalyticsEvent(fmt::format("GuideMissionCompleted-{}", missionId));
}

void Monitor::GuideStepFinished(int32_t stepId) {
  // Without a `CurGoalMission` to ask, the mission counts as 0 and the step isn't told.
  const int32_t mission = CurGoalMission ? CurGoalMission() : 0;
  if (mission == 0) return;
  AddAnalyticsEvent(fmt::format("GuideMissionStep-{}-{}", mission, stepId));
  // Step 2 of mission 3 is told as a mission of its own, "3-2", beside the event
  // "GuideMissionStep-3-2".
  MissionCompleted(fmt::format("{}-{}", mission, stepId));
}

void Monitor::GuideLobbyStepFinished(int32_t guideId, int32_t stepId) {
  AddAnalyticsEvent(fmt::format("LobbyGuideStep-{}-{}", guideId, stepId));
}

// Production, policies and battles.

void Monitor::ProduceWeapon(int32_t weaponType) {
  Report<Id>{E::ProduceWeapon, "weaponType", InBattle}(weaponType);
  // `IsFreelimit` may be unset, in which case nothing counts as limited. Otherwise the second
  // event comes in addition to the first; `UsePolicy` works the same way.
  if (IsFreelimit && IsFreelimit(weaponType)) UseFreelimitTech(weaponType);
}

void Monitor::UsePolicy(const std::string& policyName, int32_t policyId) {
  AddAnalyticsEvent(E::UseTactic, {{"tacticTypeName", policyName}});
  if (IsFreelimit && IsFreelimit(policyId)) UseFreelimitPolicy(policyId);
}

void Monitor::RefillPolicyPoint(int32_t diamonds, int32_t refillPoint) {
  Parameters parameters = {{"diamonds", diamonds}};
  // A refill of 0 or less is left out instead of being sent as a number.
  if (refillPoint > 0) parameters.emplace_back("refillPoint", refillPoint);
  AddAnalyticsEvent(E::RefillTacticPoint, std::move(parameters));
}

void Monitor::SaleDiamondUnlock(int32_t id, int32_t costDiamondNum, int32_t leftTime) {
  // The names in the string follow the order of the types and of the arguments, so a change to one
  // of them has to be made in all three. The seconds left are sent as text.
  Report<Id, Diamonds, Time>{E::SaleDiamondUnlockTechAndPolicy, "unlockId diamonds leftTime"}(
      id, costDiamondNum, Utility::SecondsToTimeLeftString(leftTime));
}

void Monitor::ExamineChallenge(bool isAccepted) {
  AddAnalyticsEvent(E::ExamineChallenge_new, {{"result", isAccepted ? "approved" : "denied"}});
}

void Monitor::GetBattleResultRewards(int32_t battleId, const Name& result, int32_t duration) {
  AddAnalyticsEvent(E::GetBattleResultRewards,
                    {{"battleId", IdToStr(battleId)}, {"result", result}, {"duration", duration}});
  // Attribution hears of battle 106 in addition to the general event, whatever the result was.
  if (battleId == FRESHMAN_CLOSING_BATTLE) SendAttributionEvent("FreshmanBattleClosed");
}

void Monitor::SevenDayGetReward(const std::string& rewards) {
  AddAnalyticsEvent(E::SevenDayGetReward, {{"rewards", rewards}, {"roleId", IdToStr(Entry().roleId)}});
}

}  // namespace kx
