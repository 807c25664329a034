/*
 * Reports what happens in the game as analytics lines in the log, and tells the store's account
 * object about a few role changes. Tell writes only while the monitor switch is on, whereas
 * TellChannel doesn't look at the switch itself. One shared State links calls that belong
 * together: for bundle downloads, sign-ins and Game Center an end counts only after its begin, and
 * a charge's success only after its request. Server changes are reported only after Login has seen
 * a valid user id.
 */
#include "app/Monitor.hpp"

#include <map>

#include "app/Cheater.hpp"
#include "app/GameLobbyManager.hpp"
#include "app/GameUtils.hpp"
#include "app/Utility.hpp"
#include "base/text.hpp"

namespace kx {
namespace {

/// The tutorial's battle, which new players enter first.
constexpr int32_t FIRST_BATTLE = 10;

/// What lasts from one call to the next.
struct State {
  bool isNewInstallation = false;  ///< this run began without tables, and nobody has signed in since
  bool isDownloadingBundles = false;
  bool isAskingGameCenter = false;
  // Set from BeginLogin until LoginSuccess. If it is still set at the next BeginLogin, the attempt
  // before didn't succeed.
  bool isLoggingIn = false;
  // Kept because LoginSuccess isn't told the type.
  std::string loginType;
  int32_t honour = 0;                    ///< as last told
  std::map<std::string, bool> charges;  ///< by order: whether it succeeded
  // Set by Login and not cleared again during the run.
  bool hasAccount = false;
} state;

bool IsOn() { return Cheater::GetValue(Cheater::KEY_UseMonitor); }

template <class... Args>
void Tell(fmt::format_string<Args...> format, Args&&... args) {
  if (IsOn()) Log::Info("analytics: {}", fmt::format(format, std::forward<Args>(args)...));
}

/// The store's own program learns about the role, too, where the game comes from a store that has one.
void TellChannel(const char* message) {
  if (const auto account = World::Current().FindShown("_AccountManager")) account->Send(message);
}

const GameLobbyManager::Entry& Entry() { return GameLobbyManager::EnterBattleData; }

}  // namespace

// Numbers get a prefix and other texts stay as they are: "42" becomes "id_42", "abc" remains
// "abc".
monitor::Id::Id(const std::string& id) : Value{TryParse<int32_t>(id) ? "id_" + std::to_string(Parse(id)) : id} {}

void monitor::Count(std::string_view id, std::string_view parameters, bool isInBattle,
                    const std::vector<std::string>& values) {
  std::string line;
  if (isInBattle) line += " battleId=" + Id(Entry().battleId).text;
  const auto names = SplitFilled(parameters, " ");
  // The names are separated by spaces and matched with the values by position: "missionId
  // battleId" with "id_5" and "id_10" adds " missionId=id_5 battleId=id_10". Fewer values than
  // names make at() throw std::out_of_range, even with the switch off, because the line is built
  // before Tell checks it.
  for (size_t i = 0; i < names.size(); ++i) line += " " + names[i] + "=" + values.at(i);
  Tell("{}{}", id, line);
}

// The session and its account.

void Monitor::Start() { Tell("session begins"); }
void Monitor::End() { Tell("session ends"); }

void Monitor::Login() {
  if (!IsOn() || Entry().userId < 1) return;
  // Has to come before UpdateServer below, which returns at once without it.
  state.hasAccount = true;
  // Remembered so that UpdateAccount reports only a later change.
  state.honour = GameLobbyManager::RoleData.battleScoreLevel;
  Tell("account {} honour {}", Entry().userId, state.honour);
  UpdateServer();
  Event<>{"OpenGame"}();
}

void Monitor::EnterLobby() { TellChannel("onEnterGame"); }

void Monitor::UpdateServer() {
  if (!state.hasAccount) return;
  const std::string battle = GameLobbyManager::IsTeachBattle ? "tutorial" : std::to_string(Entry().battleId);
  // The entry data can still name a battle while the player is in the lobby, so IsInBattle
  // decides. The results look like "battle_12", "battle_tutorial" or "battle_lobby".
  Tell("server battle_{}", GameUtils::IsInBattle() ? battle : "lobby");
}

void Monitor::UpdateAccount(bool isForceUpdate) {
  const int32_t honour = GameLobbyManager::RoleData.battleScoreLevel;
  // The role id matters only for a changed honour. A forced update is reported without a role,
  // too.
  const bool isNews = honour != state.honour && Entry().roleId > 0;
  if (!IsOn() || (!isNews && !isForceUpdate)) return;
  state.honour = honour;
  Tell("honour {}", honour);
  TellChannel("onUpdateRoleInfo");
}

void Monitor::ChangeName() { Event<>{"ChangeName"}(); }

// Currencies and goods.

void Monitor::Reward(double diamonds, const Name& reason) { Tell("reward {} for {}", diamonds, reason.text); }
void Monitor::Purchase(const Name& item, int32_t count, double price) { Tell("purchase {} x {} at {}", item.text, count, price); }
void Monitor::Use(const Name& item, int32_t count) { Tell("use {} x {}", item.text, count); }

void Monitor::ChargeRequest(const std::string& orderId, const std::string& product, double price,
                            const std::string& currency, double diamonds, const std::string& payChannel) {
  // The insertion fails for an order that is already known, so a repeated request is reported
  // once. With the switch off the order isn't even remembered, and its success will then not be
  // reported either.
  if (!IsOn() || !state.charges.emplace(orderId, false).second) return;
  Tell("charge {} {} at {} {} for {} diamonds by {}", orderId, product, price, currency, diamonds, payChannel);
}

void Monitor::ChargeSuccess(const std::string& orderId) {
  const auto charge = state.charges.find(orderId);
  // The check for an unknown order has to stand before the exchange, which reads through the
  // iterator. The exchange marks the order as paid and returns the former mark, so a second
  // success for it stays silent.
  if (!IsOn() || charge == state.charges.end() || std::exchange(charge->second, true)) return;
  Tell("charge {} succeeded", orderId);
}

// From the first frame to the first battle.

void Monitor::BeginDownloadConfig(bool isFirstTime) {
  state.isNewInstallation = isFirstTime;
  Event<>{"BeginDownloadConfig"}();
}

void Monitor::BeginDownloadBundles() {
  Event<>{"BeginDownloadBundles"}();
  // The flag was already set if an earlier download has not ended. Such a restart means that the
  // run no longer counts as a new installation.
  if (std::exchange(state.isDownloadingBundles, true)) state.isNewInstallation = false;
}

void Monitor::EndDownloadBundles() {
  if (std::exchange(state.isDownloadingBundles, false)) Event<>{"EndDownloadBundles"}();
}

// Only the very first sign-in on a device counts as one of a new installation, and only if it succeeds at once.
void Monitor::BeginLogin(const std::string& loginType) {
  state.loginType = loginType;
  // Has to happen before the next line reads isNewInstallation, or a second attempt would be
  // reported as the first sign-in of a new installation.
  if (std::exchange(state.isLoggingIn, true)) state.isNewInstallation = false;
  if (state.isNewInstallation) Event<Name>{"NewInstall_Login_Start", "LoginType"}(loginType);
  Event<Name>{"BeginLogin", "LoginType"}(loginType);
}

void Monitor::LoginSuccess() {
  // A success without a BeginLogin before it, or a second one, is ignored.
  if (!std::exchange(state.isLoggingIn, false)) return;
  // Taking the flag back here keeps later sign-ins of the same run from counting as new.
  if (std::exchange(state.isNewInstallation, false)) Event<Name>{"NewInstall_Login_Success", "LoginType"}(state.loginType);
  Event<Name>{"LoginSuccess", "LoginType"}(state.loginType);
}

void Monitor::BeginGetGameCenterAccount() {
  state.isAskingGameCenter = true;
  Event<>{"BeginGetGameCenterAccount"}();
}

void Monitor::EndGetGameCenterAccount() {
  if (std::exchange(state.isAskingGameCenter, false)) Event<>{"EndGetGameCenterAccount"}();
}

void Monitor::FreshmanLogin() {
  Event<>{"NewInstall_Login"}();
  TellChannel("onCreatRole");
}

void Monitor::BeginDownloadBattle(int32_t battleId) {
  // The tutorial's battle has an event of its own that carries no battle id; other battles share
  // one event and are told apart by the id.
  if (battleId == FIRST_BATTLE) return Event<>{"NewInstall_DownloadBattle_Success"}();
  Event<Id>{"BeginDownloadBattle", "battleId"}(battleId);
}

void Monitor::EndDownloadBattle(int32_t battleId) {
  if (battleId == FIRST_BATTLE) return Event<>{"FreshmanEndDownloadBattle"}();
  Event<Id>{"EndDownloadBattle", "battleId"}(battleId);
}

// Missions and guides.

void Monitor::MissionCompleted(const Name& missionId) { Tell("mission {}", missionId.text); }

void Monitor::CompleteBattleMission(int32_t missionId, int32_t battleId) {
  Event<Id, Id>{"CompleteBattleTask_new", "missionId battleId"}(missionId, battleId);
  // The event above goes out for every battle, what follows only for the tutorial's. Mission 3
  // there also gives "mission 3" and the event "GuideMissionCompleted-3".
  if (battleId != FIRST_BATTLE) return;
  MissionCompleted(std::to_string(missionId));
  Event<>{fmt::format("GuideMissionCompleted-{}", missionId)}();
}

void Monitor::GuideStepFinished(int32_t missionId, int32_t stepId) {
  Event<>{fmt::format("GuideMissionStep-{}-{}", missionId, stepId)}();
  // Step 2 of mission 3 counts as a mission of its own, "3-2", next to the event
  // "GuideMissionStep-3-2".
  MissionCompleted(fmt::format("{}-{}", missionId, stepId));
}

void Monitor::GuideLobbyStepFinished(int32_t guideId, int32_t stepId) {
  Event<>{fmt::format("LobbyGuideStep-{}-{}", guideId, stepId)}();
}

// Events with a turn of their own.

void Monitor::ProduceWeapon(int32_t weaponType) {
  Event<Id>{"ProduceWeapon", "weaponType", InBattle}(weaponType);
  // IsFreelimit may be unset, so it is tested before it is called. UsePolicy does the same with
  // the policy's id.
  if (IsFreelimit && IsFreelimit(weaponType)) UseFreelimitTech(weaponType);
}

void Monitor::UsePolicy(const std::string& policyName, int32_t policyId) {
  Event<Name>{"UseTactic", "tacticTypeName"}(policyName);
  if (IsFreelimit && IsFreelimit(policyId)) UseFreelimitPolicy(policyId);
}

void Monitor::SaleDiamondUnlock(int32_t id, int32_t costDiamondNum, int32_t leftTime) {
  // The three values follow the order of the names. The time left goes out as text, not as a
  // number of seconds.
  Event<Id, Diamonds, Time>{"SaleDiamondUnlockTechAndPolicy", "unlockId diamonds leftTime"}(
      id, costDiamondNum, Utility::SecondsToTimeLeftString(leftTime));
}

void Monitor::ExamineChallenge(bool isAccepted) {
  Event<Name>{"ExamineChallenge_new", "result"}(isAccepted ? "approved" : "denied");
}

void Monitor::SevenDayGetReward(const std::string& rewards) {
  Event<Name, Id>{"SevenDayGetReward", "rewards roleId"}(rewards, Entry().roleId);
}

}  // namespace kx
