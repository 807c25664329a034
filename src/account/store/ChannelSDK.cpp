/*
 * Carries the game's requests to the store and the store's answers back to the game. Init and
 * Login each keep a callback that the matching answers call, so they must run before those answers
 * can come. Payments take other ways: success and failure poll the lobby for the player's state,
 * while a cancel goes to the current pay channel. Logging out leads back to the logo scene.
 */
#include "account/store/ChannelSDK.hpp"

#include "account/AccountManager.hpp"
#include "account/ChannelManager.hpp"
#include "account/store/StoreSdk.hpp"
#include "app/device/GameAndroidManager.hpp"
#include "app/scenes/Logo.hpp"
#include "base/text.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

StoreSdk& TheStore() { return *World::Current().Service<PlatformStore>().sdk; }

void ShowLog(std::string_view title, const std::string& message = {}) {
  Log::Info("title: {}, message: {}", title, message);
}

/// Without his token, which signs him in.
std::string ToLogLine(const qvsdk::UserInfo& user) {
  return "uid: " + user.uid + " ,username: " + user.userName + ", msg: " + user.errMsg;
}

// Joins channel, uid and token: channel abc, uid 7 and token t give ABC@#@7@#@t. An empty user
// still yields the channel and both separators.
std::string StoreAccountOf(const qvsdk::UserInfo& user) {
  return Format("{0}@#@{1}@#@{2}", ToUpper(ChannelManager::Instance().GetStoreChannel()), user.uid, user.token);
}

}  // namespace

COMPONENT(ChannelSDK) {
  Bind<&Self::onInitSuccess, &Self::onInitFailed, &Self::onLoginSuccess, &Self::onSwitchAccountSuccess,
       &Self::onLoginFailed, &Self::onLogoutSuccess, &Self::onPaySuccess, &Self::onPayFailed, &Self::onPayCancel,
       &Self::onExitSuccess, &Self::onCreatRole, &Self::onEnterGame, &Self::onUpdateRoleInfo,
       &Self::WaitforSecondPayFailedResult>(type);
}

// What the game asks.

void ChannelSDK::Init(const DoneCallback& callback) {
  Log::Info("ChannelSDK  Init...");
  _initCallback = callback;
  TheStore().Init();
  // Reports success without waiting for the store. The store's own answer calls the same callback
  // again, so it has to bear more than one call.
  OnInitSuccess();
}

void ChannelSDK::Login(const SignInCallback& callback) {
  Log::Info("ChannelSDK  Login...");
  _loginCallback = callback;
  TheStore().Login();
}

void ChannelSDK::Logout() {
  Log::Info("ChannelSDK  Logout...");
  TheStore().Logout();
  // Does not wait for the store either; its answer, if one comes, reloads once more through
  // OnLogoutSuccess.
  Logo::Reload();
}

void ChannelSDK::Pay(const std::string& orderId) {
  Log::Info("ChannelSDK  Pay...");
  // One channel pays as OTHERS and the rest as GOOGLE, so a further store that pays differently
  // needs a case here.
  const char* kind = ChannelManager::Instance().GetStoreChannel() == "felnorax" ? "OTHERS" : "GOOGLE";
  TheStore().Pay(PayManager::ToBuy_gemItemBean().waresId.Stored(), orderId, kind,
                 qvsdk::QvSdk::GetGameRoleInfo().gameRoleLevel);
}

void ChannelSDK::Exit() {
  Log::Info("ChannelSDK  Exit...");
  // The game's own quit box asks the player; the store is not called.
  GameAndroidManager::ShowQuitBox();
}

void ChannelSDK::UpdateData(std::string_view occasion) {
  const qvsdk::GameRoleInfo role = qvsdk::QvSdk::GetGameRoleInfo();
  ShowLog(occasion, Format("role {0}, level {1}", role.gameRoleID, role.gameRoleLevel));
  TheStore().RequestUpdateRoleInfo(role);
}

// What the store answers.

void ChannelSDK::OnInitSuccess() {
  ShowLog("onInitSuccess");
  _initCallback(true, "");
}

void ChannelSDK::OnInitFailed(const qvsdk::ErrorMsg& err) {
  ShowLog("onInitFailed", err.errMsg);
  _initCallback(false, err.errMsg);
}

void ChannelSDK::OnLoginSuccess(const qvsdk::UserInfo& user) {
  ShowLog("onLoginSuccess", ToLogLine(user));
  // The game's id is the piece after the first underscore: practice_bob gives bob. A uid without
  // an underscore gives an empty text, and the sign-in still counts as a success.
  const auto parts = Split(user.uid, "_");
  _loginCallback(true, parts.size() > 1 ? parts[1] : "", StoreAccountOf(user));
}

void ChannelSDK::OnSwitchAccountSuccess(const qvsdk::UserInfo& user) {
  ShowLog("onSwitchAccountSuccess", ToLogLine(user));
  AccountManager::Instance()->SwitchAccountSuccessCallback(user.userName, StoreAccountOf(user));
}

void ChannelSDK::OnLoginFailed(const qvsdk::ErrorMsg& err) {
  ShowLog("onLoginFailed", "msg: " + err.errMsg);
  // The error text takes the place in which a success passes the account.
  _loginCallback(false, StoreAccountOf({}), err.errMsg);
}

void ChannelSDK::OnLogoutSuccess() {
  ShowLog("onLogoutSuccess");
  Logo::Reload();
}

void ChannelSDK::OnPaySuccess(const qvsdk::PayResult&) {
  SynPlayerGem();
  CallLater(&Self::SynPlayerGem, 1);
}

void ChannelSDK::OnPayCancel(const qvsdk::PayResult& result) {
  const std::string text =
      "orderId: " + result.orderId + ", cpOrderId: " + result.cpOrderId + " ,extraParam" + result.extraParam;
  ShowLog("onPayCancel", text);
  // There may be no current channel by the time the answer comes, and the cancel is then only
  // logged.
  if (const auto channel = PayManager::Instance()->CurPayChannel()) {
    channel->OnPayChannelCallback(static_cast<int32_t>(PayCode::Error_userCanceled), text);
  }
}

void ChannelSDK::OnExitSuccess() {
  ShowLog("onExitSuccess");
  GameAndroidManager::CustomApplicationQuit();
}

void ChannelSDK::WaitforSecondPayFailedResult(std::string seconds) {
  // The delay arrives as text: 5 reports the failure five seconds later, and what is no number
  // counts as 0.
  CallLater(&Self::PayFailedResult, static_cast<float>(ParseOr<int32_t>(seconds, 0)));
}

/// The order stays open: its money may arrive all the same.
void ChannelSDK::PayFailedResult() {
  ResourceLoader::IsForceNoPause = false;
  UIManager::EndWaiting(PayManager::Instance());
  UIManager::ShowErrorMessage(Localization::Get("PayCode_Error_transactionFailed"));
  SynPlayerGem();
}

/// The poll's reply tells of a payment.
void ChannelSDK::SynPlayerGem() {
  constexpr double PAUSE = 10;
  const double now = World::Current().GameTime();
  // Keeps more than 10 seconds between two polls: after one at 100, calls at 101 and 110 are
  // dropped and one at 111 goes out. A dropped call is not made up for later.
  if (now - _reqTime <= PAUSE) return;
  _reqTime = now;
  Tell<lobby::protocol::common::LobbySynPoolReq>({});
}

}  // namespace kx
