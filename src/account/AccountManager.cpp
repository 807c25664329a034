/*
 * Leads from an account to a role in the lobby. Wake picks the channel, Init readies it, and Login
 * chooses between the remembered account, the channel and the login panel. RequestAuthReq then
 * stores the id and sends it to the server. OnAuthRep either has it forgotten or goes on to
 * AfterAuteRep, which connects to the lobby and asks for the role; OnLobbyGetRoleIdRep logs that
 * role in or has one created. The stored account ties these steps together, as each reply is
 * applied to whatever id is stored at that moment.
 */
#include "account/AccountManager.hpp"

#include <optional>

#include "account/ChannelManager.hpp"
#include "account/PanelLoginAccount.hpp"
#include "account/SecretPreference.hpp"
#include "account/official/OfficialManager.hpp"
#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "app/Utility.hpp"
#include "app/device/SystemInfoConfig.hpp"
#include "app/scenes/Logo.hpp"
#include "app/session/ConnectErrorCode.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "app/testers/Cheater.hpp"
#include "base/clock.hpp"
#include "base/text.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "city/CommonInfoManager.hpp"
#include "engine/program/milestones.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

using lobby::protocol::role::LobbyGetRoleIdRep;
using lobby::protocol::role::LobbyGetRoleIdReq;
using protocol::auth::AuthRep;
using protocol::auth::AuthReq;

// Two values mean that there is no account. The empty text, left by a log-out, lets Login ask the
// channel; Empty_Account, left by a refusal, leads to the login panel in builds that don't ask
// every time.
const SecretPreference curAccount{"CurAccount"};

/// Whether the id stands for one of the game's own accounts. It names the device alone, so only the build that keeps
/// their passwords can sign in with it.
bool IsOfficial(const std::string& account) { return account.starts_with("QV@"); }

/// What kind of account an id belongs to, as the server counts them.
int32_t AccountTypeOf(const std::string& account) {
  // The "@" closes each prefix, so none is the beginning of another and their order doesn't
  // matter. The device's own "D@" isn't listed and counts as 0.
  static constexpr std::pair<std::string_view, int32_t> TYPES[] = {
      {"GC@", 1},        {"FB@", 2},  {"GP@", 3},    {"UC@", 4},           {"VIVO@", 8},
      {"SHOUMENG@", 9},  {"NB@", 10}, {"QIYU@", 11}, {"FELNORAXIOS@", 12}, {"FELNORAXANDROID@", 13},
      {"FELNORAX@", 14},
  };
  if (IsOfficial(account)) {
    // The id doesn't tell how the player signed in, so the type comes from officialLoginType.
    const auto type = AccountManager::officialLoginType;
    return type == OfficialLoginType::Mail ? 6 : type == OfficialLoginType::Phone ? 5 : 0;
  }
  if (account.starts_with("QUICK_") && account.find("[@]") != std::string::npos) return 7;
  for (const auto& [prefix, type] : TYPES) {
    if (account.starts_with(prefix)) return type;
  }
  return 0;
}

/// In these builds an account goes by the store's own id and name, whatever the server calls it.
bool KeepsStoresId() {
  return ChannelManager::Instance().GetIsQuickSDK() || ChannelManager::Instance().GetIsFelnoraxSDK();
}

/// The id by which the device remembers an account that was checked. What a store's program said about it once, its
/// token, is left out, and so is the device's own id.
std::string ToRemembered(const std::string& account, const AuthRep::Data& reply) {
  const ChannelManager& channels = ChannelManager::Instance();
  const std::string separator = channels.GetIsQuickSDK() ? "[@]" : channels.GetIsFelnoraxSDK() ? "@#@" : "@";
  const size_t first = account.find(separator);
  // An id without a separator stays whole, such as the empty one that the debug login may use.
  if (first == std::string::npos) return account;
  // Cuts at the second separator: "QUICK_1[@]77[@]abc" becomes "QUICK_1[@]77". Without a second
  // one, find gives npos and the whole id is kept.
  if (KeepsStoresId()) return account.substr(0, account.find(separator, first + separator.size()));
  // The separator is a single character here, so the prefix stays complete: "GC@abc" becomes
  // "GC@100001" for user 100001, or "GC@A7" when the server sends "A7" as aliId.
  return account.substr(0, first + 1) + (reply.aliId.IsEmpty() ? std::to_string(reply.userId) : reply.aliId.Stored());
}

}  // namespace

COMPONENT(AccountManager) {}

std::string AccountManager::CurrentAccount() { return curAccount.Get(); }
void AccountManager::SetCurrentAccount(const std::string& account) { curAccount.Set(account); }

// The channel.

void AccountManager::Wake() {
  // Added whatever the build, so that there is a channel to fall back on when the store's class
  // can't be found.
  _deviceChannel = GetObject().Add<DeviceAccountChannel>();
  _channel = _deviceChannel;
  const AppChannel* store = ChannelManager::Instance().GetAppChannel();
  const std::string name = store ? store->accountClassName : "";
  if (const auto* type = engine::Type::Find(name); !type) {
    Log::Error("{} is missing!!", name);
  } else if (type != &DeviceAccountChannel::StaticType()) {
    GetObject().Add(*type);
    // The list contains the device's channel as well, so this relies on the component added last
    // being the last in it.
    _channel = GetObject().GetAll<IAccountChannel>().back();
  }
  SocketWorker::AddProtListener<AuthRep>(this, &Self::OnAuthRep);
  SocketWorker::AddProtListener<LobbyGetRoleIdRep>(this, &Self::OnLobbyGetRoleIdRep);
}

void AccountManager::Init() {
  // Does nothing once the channel is ready, so it can be called again for another try.
  if (!_isInit) _channel->Init({this, &Self::InitCallback});
}

void AccountManager::InitCallback(bool isSuccess, const std::string& msg) {
  _isInit = isSuccess;
  if (!isSuccess) Log::Error("AccountManager channel init fail {}", msg);
  // Filled by OfferInit when Login came too early. Emptying it keeps a later callback from
  // starting Login a second time.
  if (std::exchange(_waitingLobby, {})) Login();  // offers another try when this one has failed
}

void AccountManager::OfferInit() {
  // Noted before the box is answered: if an Init already under way succeeds meanwhile, Login goes
  // ahead by itself, and the button's Init then has nothing to do.
  _waitingLobby = GameLobbyManager::Instance();
  UIManager::ShowMessageBox({.title = Localization::Get("SDKInitError_Notice"),
                             .text = Localization::Get("SDKInitError_Reinit"),
                             .buttons = {Localization::Get("OK")}},
                            {this, [this](int) { Init(); }});
}

// Signing in.

void AccountManager::Login() {
  World::Current().Service<Milestones>().Reach("login");
  const ChannelManager& channels = ChannelManager::Instance();
  const bool asksEveryTime = channels.GetIsUcStoreOrQuickSDK() || channels.GetIsOfficialLogin();
  const std::string account = CurrentAccount();
  // True for a remembered id such as "GC@100001" in a build that doesn't ask every time.
  // RequestAuthReq passes it on to the server as isQuick.
  _isAutoLogin = !asksEveryTime && !account.empty() && account != Empty_Account && !IsOfficial(account);

  // Has to come before the branches below, since several of them ask the channel.
  if (!_isInit) return OfferInit();
  PlayerManager::_showAttackRemoveProtect = true;
  if (GameLobbyManager::ShowDebugLogin()) {
    if (!asksEveryTime) return ShowLoginPanel();
    // The channel's answer is ignored: whether it worked or not, the panel decides who signs in.
    return AskChannel({this, [this](bool, const std::string&, const std::string&) { ShowLoginPanel(); }});
  }
  if (channels.GetIsOfficialLogin()) return AskChannel({this, &Self::OfficialLoginCallback});
  if (_isAutoLogin) return RequestAuthReq("", "", account);
  // Reached when no remembered account signs in by itself. The account from a switch is emptied as
  // it is used, so a refused one isn't tried again.
  if (!_wid.empty()) return LoginCallback(true, NickName, std::exchange(_wid, ""));
  if (!asksEveryTime && account == Empty_Account) return ShowLoginPanel();
  AskChannel({this, &Self::LoginCallback});
}

// Hands the channel's answer to the caller. It neither stores the account nor sends anything to
// the server.
void AccountManager::Login(const SignInCallback& callback) {
  PlayerManager::_showAttackRemoveProtect = true;
  UIManager::BeginWaiting(this, UIWaitingEndType::Never, ConnectErrorCode::WaitingTimeOut);
  // The closure keeps its own copy of the callback, as the channel may answer long after this call
  // has returned.
  AskChannel({this, [this, callback](bool isSuccess, const std::string& nickName, const std::string& account) {
                ResourceLoader::IsForceNoPause = false;
                UIManager::EndWaiting(this);
                callback(isSuccess, nickName, account);
              }});
}

void AccountManager::AskChannel(const SignInCallback& callback) {
  ResourceLoader::IsForceNoPause = true;  // the player may be away in another program
  _channel->Login(callback);
}

void AccountManager::LoginCallback(bool isSuccess, const std::string& nickName, const std::string& account) {
  Log::Info("LoginCallback isSuccess {}", isSuccess);
  ResourceLoader::IsForceNoPause = false;
  if (isSuccess) {
    NickName = nickName;
    return RequestAuthReq("", "", account);
  }
  // In place of name and id there are the channel's own title and reason, which only testers can use.
  MessageBoxText box{.title = nickName, .text = account, .buttons = {Localization::Get("OK")}};
  if (!Cheater::GetValue(Cheater::KEY_ShowLog)) {
    // A reason that mentions "session_id" has an explanation of its own; the others share a
    // general one.
    const bool isKnown = account.find("session_id") != std::string::npos;
    box.title = Localization::Get("MsgBox_Title");
    box.text = Localization::Get(isKnown ? "QUICKSDK_LOGIN_FAILED_PHONE_STATE" : "QUICKSDK_LOGIN_FAILED");
  }
  // Once the box is answered, Login chooses the way anew, so a failure doesn't leave the player
  // stuck.
  UIManager::ShowMessageBox(box, {this, [this](int) { Login(); }});
}

// Has the shape of a channel's callback, but brings a user name and password in place of a
// nickname and id. The id comes from DeviceAccount, so it is the name and password that tell who
// the player is.
void AccountManager::OfficialLoginCallback(bool isSuccess, const std::string& userName, const std::string& password) {
  if (!isSuccess) return LoginCallback(false, "", "");
  ResourceLoader::IsForceNoPause = false;
  RequestAuthReq(userName, password, OfficialManager::DeviceAccount());
}

void AccountManager::RequestAuthReq(const std::string& userName, const std::string& psw, const std::string& userId) {
  // With the debug login, a name and password will do without an id. Elsewhere an empty id has
  // nothing to sign in with.
  if (userId.empty() && !GameLobbyManager::ShowDebugLogin()) {
    Log::Warning("wid is null");
    return ShowLoginPanel();
  }
  // Stored before the server has agreed, because AfterAuteRep reads it back to shorten it.
  // OnRefused overwrites it if the server says no.
  SetCurrentAccount(userId);
  GameLobbyManager::WaitFor(ConnectErrorCode::AuthReq);
  Log::Info("======= Login to lobby server at {}:{} =======", SocketWorker::_ServerIP, SocketWorker::_ServerPort);
  SocketWorker::Send<AuthReq>(
      {.username = userName, .password = psw, .wid = userId, .type = AccountTypeOf(userId), .isQuick = _isAutoLogin});
}

void AccountManager::OnAuthRep(const AuthRep::Data& reply) {
  CommonInfoManager::ReInit();
  UIManager::EndWaiting(GameLobbyManager::Instance());
  if (reply.authCode != 0) return OnRefused(reply.authCode);
  if (!ChannelManager::Instance().GetIsOfficialLogin() || officialLoginType != OfficialLoginType::Phone) {
    return AfterAuteRep(reply);
  }
  // After a login by phone, the token is fetched before anything else goes on. The reply is copied
  // into the closure, since the reference ends with this call.
  OfficialManager::Instance()->SendGetPhoneToken({this, [this, reply] { AfterAuteRep(reply); }});
}

/// Forgets the account, so that the next try doesn't fail in the same way.
void AccountManager::OnRefused(int32_t code) {
  ErrCodeManager::ShowServerError(code);
  UIManager::ShowErrorMessage(Localization::Get("ERROR"));
  SetCurrentAccount(Empty_Account);
  const ChannelManager& channels = ChannelManager::Instance();
  if (GameLobbyManager::ShowDebugLogin()) return ShowLoginPanel();
  // ShowLoginPanel would go straight back to Login in these builds. This way a message stands
  // between a refusal and the next try.
  if (channels.GetIsUcStoreOrQuickSDK()) return LoginCallback(false, "", "");
  if (!channels.GetIsOfficialLogin()) return ShowLoginPanel();
  if (!UIManager::Popuping()) OfficialManager::Instance()->OpenOfficialLoginSelect(true);  // his form may still be open
}

void AccountManager::AfterAuteRep(const AuthRep::Data& reply) {
  const bool isOfficial = ChannelManager::Instance().GetIsOfficialLogin();
  if (isOfficial) OfficialManager::Instance()->SaveAutoLogin();
  GameLobbyManager::WaitFor(ConnectErrorCode::LobbyGetRoleIdReq);
  SocketWorker::Instance()->ConnectLobby(std::to_string(reply.userId));
  // The full id has been sent by now. From here on the short form is stored, and it is what the
  // next automatic sign-in sends.
  SetCurrentAccount(ToRemembered(CurrentAccount(), reply));
  if (reply.aliId.IsEmpty() && !KeepsStoresId()) NickName.clear();

  // Set before the request below, which sends the same value along.
  GameLobbyManager::MonitorSessionId = std::to_string(Clock::LocalNow());
  GameLobbyManager::EnterBattleData.userName = reply.username;
  GameLobbyManager::EnterBattleData.userId = reply.userId;
  const std::string store = ChannelManager::Instance().GetStoreChannel();
  SocketWorker::Send<LobbyGetRoleIdReq>({.userId = reply.userId,
                                         .platform = SystemInfoConfig::GetPlatform(),
                                         .acquisitionChannel = store,
                                         .userCountry = Utility::GetCurrentContry(),
                                         .sessionID = GameLobbyManager::MonitorSessionId,
                                         .isNew = reply.isNew,
                                         .installChannel = store});
  Monitor::Regist();
  if (isOfficial) OfficialManager::Instance()->SendCheckBindEx();
}

void AccountManager::OnLobbyGetRoleIdRep(const LobbyGetRoleIdRep::Data& reply) {
  Monitor::LoginSuccess();
  // The panel outlasts a refusal, so the player can try again on it. A sign-in without the panel
  // comes through here too, hence the check.
  if (_panelLogin) _panelLogin->Destroy();
  // Zero or less means that the account has no role yet.
  if (reply.roleId > 0) {
    GameLobbyManager::Instance()->RequestLogin(reply.roleId);
  } else {
    GameLobbyManager::Instance()->RequestCreateRole();
  }
}

void AccountManager::ShowLoginPanel() {
  // What is entered on the panel is no automatic sign-in, so the next request must not say
  // isQuick.
  _isAutoLogin = false;
  if (ChannelManager::Instance().GetIsUcStoreOrQuickSDK() && !GameLobbyManager::ShowDebugLogin()) return Login();
  // Several failures in a row may lead here; they share the panel that is already open.
  if (_panelLogin) return;
  _panelLogin = UIManager::AddFlatPanel(UIManager::Instance()->_anchorCenter, "Panels", "panelLoginAccount");
}

// Changes.

void AccountManager::SwitchAccountSuccessCallback(const std::string& nickname, const std::string& token) {
  // Both have to be in place before the reload, as the next Login takes the account from _wid and
  // its name from NickName.
  NickName = nickname;
  _wid = token;
  Logo::Reload();
}

void AccountManager::LoginOut(const DoneCallback& callback) {
  // Empty_Account is left alone, so a log-out after a refusal still leads to the panel. This is
  // done before the channel is called, because its LoginOut may restart the client.
  if (CurrentAccount() != Empty_Account) SetCurrentAccount("");
  _channel->LoginOut(callback);
}

}  // namespace kx
