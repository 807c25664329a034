// The part of the lobby that signs a role in: where the data are, the account, the role, and the lobby itself.

#include "account/AccountManager.hpp"
#include "account/ChannelManager.hpp"
#include "alliance/GangSceneManager.hpp"
#include "alliance/membership.hpp"
#include "analytics/Monitor.hpp"
#include "analytics/services/GPSLocationManager.hpp"
#include "app/CommonConfig.hpp"
#include "app/device/NotifySystem.hpp"
#include "app/device/SystemInfoConfig.hpp"
#include "app/scenes/Logo.hpp"
#include "app/session/AutoEnterBattle.hpp"
#include "app/session/ConnectErrorCode.hpp"
#include "app/session/GameDataManager.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "base/clock.hpp"
#include "base/random.hpp"
#include "base/text.hpp"
#include "chat/ChatManager.hpp"
#include "city/CommonInfoManager.hpp"
#include "engine/device/device.hpp"
#include "engine/program/milestones.hpp"
#include "events/DeadlineMissionManager.hpp"
#include "friends/FriendsManager.hpp"
#include "lobby/role/panelCreatRoleName.hpp"
#include "mail/MailManager.hpp"
#include "mission/guide/UIGuide.hpp"
#include "protocol/auth.hpp"
#include "protocol/lobby/gang.hpp"
#include "resources/Localization.hpp"
#include "resources/LocalizationAssistant.hpp"
#include "resources/ResourceLoader.hpp"
#include "store/pay/PayManager.hpp"
#include "tech/TechAndPolicyManager.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {
namespace {

using namespace lobby::protocol::login;
using lobby::protocol::gang::LobbyHandleMeetBattleReq;
using lobby::protocol::role::LobbyGetRoleIdReq;
using protocol::auth::AuthReq;

// Results.
constexpr int32_t ROLE_EXISTS = 5, SIGNED_OUT = 154, ALREADY_QUEUED = 243;

/// Without these there is no way into the lobby.
constexpr int32_t ROAD[] = {DataURLReq::PROTOCOL_TYPE, AuthReq::PROTOCOL_TYPE, LobbyGetRoleIdReq::PROTOCOL_TYPE,
                            LobbyCreateRoleReq::PROTOCOL_TYPE, LobbyLoginReq::PROTOCOL_TYPE};

struct Address {
  std::string host;
  int32_t port;
};
/// Of "host:port"; none when it is no such text.
std::optional<Address> ParseAddress(const std::string& text) {
  // The last colon splits the text, so colons inside the host stay with it: "a:b:80" gives "a:b"
  // and 80. Without a colon, or when TryParse rejects what follows it, there is no address.
  const size_t colon = text.rfind(':');
  const auto port = colon == std::string::npos ? std::nullopt : TryParse<int32_t>(text.substr(colon + 1));
  if (!port) return {};
  return Address{text.substr(0, colon), *port};
}

/// Writes what the lobby tells of the role into the session.
void TakeRole(const LobbyLoginRep::Data& reply) {
  // Stored whole, because later steps read it: BeginFirstBattle takes teachBattle from here and
  // AfterLobbyLogin takes sevenActivityEndTime.
  GameLobbyManager::RoleData = reply;
  SetRoleGang(reply.gangId, reply.gangName, reply.badgeId);
  LobbyGuideManager::Instance()->SetGuideStep(reply.step);
  UIGuide::SetRunningId(reply.step);
  // RequestLogin took this flag down. It goes up again only after the guide's step is in place.
  LobbyGuideManager::Instance()->isGetGuideData = true;
  // OnLobbySynPoolRep holds each answer against this id and restarts the client on a mismatch, so
  // it has to be stored before ToggleSyncPool starts a poll.
  GameLobbyManager::SessionId = reply.sessionId.Stored();
  GameLobbyManager::SetServerTime(reply.serverTimeWithTimeZone);
  GameLobbyManager::Entry& entry = GameLobbyManager::EnterBattleData;
  entry.contribution = reply.contribution;
  entry.lobbyRoleLevel = reply.level;
  entry.userName = reply.roleName;
  // An address that cannot be parsed leaves the earlier values alone. The same holds for the two
  // below.
  if (const auto address = ParseAddress(reply.lobbyIntranetServer.Stored())) {
    entry.lobbyIntranetIp = address->host;
    entry.lobbyIntranetPort = address->port;
  }
  // Until now the entry held the address that OnDataUrlRep copied from SocketWorker; the lobby may
  // name another one here.
  if (const auto address = ParseAddress(reply.lobbyServer.Stored())) {
    entry.lobbyIp = address->host;
    entry.lobbyPort = address->port;
  }
  if (const auto address = ParseAddress(reply.lobbyLoopServer.Stored())) {
    GameDataManager::LoopServerIp = address->host;
    GameDataManager::LoopServerPort = address->port;
    // The id is the one RequestLogin stored before it sent the request; this function does not
    // take it from the reply.
    SocketWorker::Instance()->ConnectLobbySync(address->host, address->port, std::to_string(entry.roleId));
  }
}

/// Begins what works for a role that has signed in: a feature that has to gets its line here.
void ServeRole(const LobbyLoginRep::Data& reply) {
  NotifySystem::Instance()->Register();
  FriendsManager::RequestFriendList();
  MailManager::Instance()->MailRequest();
  LocalizationAssistant::OnLoginOk();
  // A return from battle skips these four calls. For a role with an id, Start has told the monitor
  // BackToLobby instead.
  if (!GameLobbyManager::BackFromeBattle) {
    CommonInfoManager::Init();
    Monitor::Login();
    Monitor::EnterLobby();
    GPSLocationManager::Instance()->GPSStart();
  }
  PayManager::Instance()->Init();
  ChatManager::Instance()->OnLoginOk(reply.addressChatServer.Stored());
}

}  // namespace

// The listeners for the sign-in are added here, and Start sends the first request. SocketWorker
// drops them along with this object, so they need no removal by hand.
void GameLobbyManager::Wake() {
  RemindMap = {};
  IsTeachBattle = false;
  Monitor::UpdateServer();
  SocketWorker::AddProtListener<DataURLRep>(this, &Self::OnDataUrlRep);
  SocketWorker::AddProtListener<LobbyCreateRoleRep>(this, &Self::OnLobbyCreateRoleRep);
  SocketWorker::AddProtListener<LobbyLoginRep>(this, &Self::OnLobbyLoginRep);
  SocketWorker::AddProtListener<LobbyRequestRes>(this, &Self::OnLobbyRequestRes);
  SocketWorker::AddProtListener<LobbySynPoolRep>(this, &Self::OnLobbySynPoolRep);
  World::Current().Service<Device>().onPause.Add(this, &Self::OnPause);
  World::Current().Service<Device>().onQuit.Add(this, &Self::OnQuit);
}

// Chooses where the sign-in begins. Back from battle, a role with id 42 goes straight to
// RequestLogin(42), and a player without one goes to RequestCreateRole. Otherwise the way leads
// over the data URL, the resources and the account, unless the panel of servers is to be shown
// first.
void GameLobbyManager::Start() {
  UIManager::ShowLoadingBkg(0, true);
  ChatManager::Instance()->OnEnterLobby();
  if (BackFromeBattle && EnterBattleData.roleId > 0) {
    Monitor::BackToLobby();
    RequestLogin(EnterBattleData.roleId);
  } else if (BackFromeBattle) {
    RequestCreateRole();
  } else if (ShowDebugServers) {
    // If this stayed true, OnLobbyLoginRep would call HandleMeetBattle instead of opening the
    // lobby.
    GameDataManager::SetIsInBattle(false);
    UIManager::AddFlatPanel(UIManager::Instance()->_anchorCenter, {}, "panelServer");
  } else {
    RequestDataUrl(SocketWorker::_ServerIP, SocketWorker::_ServerPort);
  }
}

// A pause ends the monitor's session. Each resume starts it and reports a login again, whether or
// not a role has signed in by then.
void GameLobbyManager::OnPause(bool isPaused) {
  if (isPaused) return Monitor::End();
  Monitor::Start();
  Monitor::Login();
}

void GameLobbyManager::OnQuit() { Monitor::End(); }

void GameLobbyManager::WaitFor(const char* code) {
  // Ends the wait of the step before, so that one wait at a time belongs to this object and
  // carries the code of the current step. OnLobbyCreateRoleRep relies on this: on success it ends
  // no wait itself, as RequestLogin replaces it.
  UIManager::EndWaiting(Instance());
  UIManager::BeginWaiting(Instance(), UIWaitingEndType::Login, code);
}

// The data.

void GameLobbyManager::RequestDataUrl(const std::string& hostIp, int32_t port) {
  // Kept because OnDataUrlRep copies both into EnterBattleData. Start passes the stored values
  // themselves, which changes nothing; another caller can name another server.
  SocketWorker::_ServerIP = hostIp;
  SocketWorker::_ServerPort = port;
  // The lobby spreads its players over several machines by these ids.
  const int64_t role = EnterBattleData.roleId;
  // Without a role the id is 0, and sending that would lead all such players to one machine. A
  // random number such as 4821 spreads them instead; role 42 stays "42".
  SocketWorker::Instance()->ConnectLobby(std::to_string(role != 0 ? role : Random::Main().Whole(0, 9999)));
  WaitFor(ConnectErrorCode::RequestDataUrl);
  SocketWorker::Send<DataURLReq>({.clientVersion = CommonConfig::Instance().Version()});
}

void GameLobbyManager::OnDataUrlRep(const DataURLRep::Data& reply) {
  UIManager::EndWaiting(this);
  Monitor::GetDataUrlOK();
  // A first address for the entry. TakeRole replaces it if the login reply brings one that can be
  // parsed.
  EnterBattleData.lobbyIp = SocketWorker::_ServerIP;
  EnterBattleData.lobbyPort = SocketWorker::_ServerPort;
  ResourceLoader::LoadConfigAndBundles(reply);
  // The resources may still be loading at this point, so the account's turn comes in a task that
  // waits for them.
  Run(SignIn());
}

Task GameLobbyManager::SignIn() {
  co_await Until(&ResourceLoader::IsReady);
  // Read and cleared in one step, so a change of account shows the login panel once and the next
  // pass calls Login again. As this happens after the wait, a flag raised during loading still
  // counts.
  if (std::exchange(IsChangeAccountLogin, false)) {
    AccountManager::Instance()->ShowLoginPanel();
  } else {
    AccountManager::Instance()->Login();
  }
}

// The role.

void GameLobbyManager::RequestCreateRole() {
  // There is no role until the reply comes; RequestLogin puts the new id here.
  EnterBattleData.roleId = 0;
  // The user's id stands in for the role's in the routing. RequestLogin connects again under the
  // real id.
  SocketWorker::Instance()->ConnectLobby(std::to_string(EnterBattleData.userId));
  WaitFor(ConnectErrorCode::LobbyCreateRoleReq);
  SocketWorker::Send<LobbyCreateRoleReq>({.roleName = AccountManager::NickName,
                                          .wid = AccountManager::CurrentAccount(),
                                          .userId = EnterBattleData.userId,
                                          .platform = SystemInfoConfig::GetPlatform(),
                                          .acquisitionChannel = ChannelManager::Instance().GetStoreChannel(),
                                          .sessionID = MonitorSessionId});
}

void GameLobbyManager::OnLobbyCreateRoleRep(const LobbyCreateRoleRep::Data& reply) {
  // Two results lead on: 0 for a new role and 5 for one that exists already. With 5 the reply's
  // roleId is signed in just the same, only not as a first login.
  if (reply.retCode != 0 && reply.retCode != ROLE_EXISTS) {
    Log::Error("create role rep error retCode:{}", reply.retCode);
    // Emptied before the restart, so that the client does not begin again with the account that
    // was refused.
    AccountManager::SetCurrentAccount("");
    return UIManager::Restart("LobbyCreateRoleRep.DB_CON_ERR", Localization::Get("ERROR"),
                              Localization::GetErrMsg(reply.retCode));
  }
  IsFirstLogin = reply.retCode == 0;
  if (IsFirstLogin) {
    EnterBattleData.userName = reply.roleName;
    EnterBattleData.roleId = reply.roleId;
    // No login reply has come yet, so the time is that of the local clock, converted to server
    // time.
    RoleData.registerTime = UtilityTools::ClientTimeToServerTime(Clock::LocalNow());
    Monitor::FreshmanLogin();  // has the store's program told of this role
  }
  RequestLogin(reply.roleId);
}

void GameLobbyManager::RequestLogin(int64_t roleId) {
  // Has to precede the reply, since TakeRole reads this id when it connects to the loop server.
  EnterBattleData.roleId = roleId;
  SocketWorker::Instance()->ConnectLobby(std::to_string(roleId));
  WaitFor(ConnectErrorCode::RequestLogin);
  // Down until TakeRole has written the guide's step, so that a step from an earlier login does
  // not pass for the current one.
  LobbyGuideManager::Instance()->isGetGuideData = false;
  const Device& device = World::Current().Service<Device>();
  const std::string model = SystemInfoConfig::GetDeviceModel();
  // Positive where local time is ahead of UTC, negative where it is behind.
  const int64_t aheadOfUtc = Clock::LocalNow() - Clock::UtcNow();
  SocketWorker::Send<LobbyLoginReq>({.roleId = roleId,
                                     .token = NotifySystem::DeviceToken(),
                                     .channel = NotifySystem::MobileSystem,
                                     .sessionID = MonitorSessionId,
                                     .platform = SystemInfoConfig::GetPlatform(),
                                     .deviceName = model,
                                     .hardwareVersion = model,
                                     .deviceType = model,
                                     .operatingSystem = SystemInfoConfig::GetOperatingSystem(),
                                     .manufacturer = device.info.id,
                                     .timezoneOffset = SystemInfoConfig::TimezoneOffset(aheadOfUtc),
                                     .userLanguage = std::string(NameOf(Localization::CurLanguage())),
                                     .userLocale = SystemInfoConfig::UserLocale(),
                                     .acquisitionChannel = ChannelManager::Instance().GetStoreChannel(),
                                     .clientVersion = CommonConfig::Instance().Version(),
                                     .loginWay = SystemInfoConfig::GetLoginType()});
}

// The lobby.

void GameLobbyManager::OnLobbyLoginRep(const LobbyLoginRep::Data& reply) {
  UIManager::EndWaiting(this);
  // A refusal ends here, before anything of the reply is written into the session.
  if (reply.retCode != 0) return ReLoginForError(reply.retCode);
  // Counts the accepted logins that happen while a battle is marked as running.
  if (GameDataManager::IsInBattle()) GameDataManager::TryEnterTime = GameDataManager::TryEnterTime + 1;

  // The role and the session id are stored first, so that what ServeRole starts finds them in
  // place.
  TakeRole(reply);
  ServeRole(reply);

  const bool isNamed = reply.isRandomName != 0;
  // A player with a name still goes to the first battle if he is waiting to enter one and the
  // server gives its id, which has to be above 0.
  const bool isAwaited = GameDataManager::IsIWaitEnterBattle && reply.teachBattle.battleId > 0;
  // A running battle comes before all else. Otherwise a named player with battle 7 who is not
  // waiting gets the lobby; if he is waiting, BeginFirstBattle(true) runs. A player without a name
  // goes to BeginFirstBattle(false), unless IsBackFromLobby is set.
  if (GameDataManager::IsInBattle()) {
    UIManager::ShowEvents({});
    IsBackFromLobby = false;
    HandleMeetBattle(true, GameDataManager::BattleInstanceId);
  } else if (IsBackFromLobby || (isNamed && !isAwaited)) {
    AfterLobbyLogin();
  } else {
    BeginFirstBattle(isNamed);
  }
}

/// New players come to the lobby out of their first battle, if the server has one for them. While they choose a name it
/// finds them a place there.
void GameLobbyManager::BeginFirstBattle(bool isNamed) {
  UIManager::ShowLoadingBkg(0, false);
  ToggleSyncPool(true);  // the name needs a session that is still alive
  Ref<AutoEnterBattle> entry;
  // With an id of 0 or less no entry is made, and the panel's callback below leads to the lobby
  // instead of a battle.
  if (const int32_t battle = RoleData.teachBattle.battleId; battle > 0) {
    entry = GetObject().Add<AutoEnterBattle>();
    entry->Init(battle, true);
  }
  const auto panel = OpenPopup<panelCreatRoleName>();
  panel->Init({this, [this, panel, entry](const std::string&) {
                 if (entry) return entry->EnterBattle();
                 ClosePopup(panel);
                 AfterLobbyLogin();
               }});
  // A player who has a name is not asked for one: the panel is closed at once, and the milestone
  // "name" is not reached.
  if (isNamed) return panel->OnClose();
  World::Current().Service<Milestones>().Reach("name");
}

void GameLobbyManager::AfterLobbyLogin() {
  UIManager::HideLoadingBkg();
  const auto middle = UIManager::Instance()->_anchorCenter;
  const auto backdrop = UIManager::AddFlatPanel(middle, {}, "panelLobbyScene");
  // The base draws on the backdrop just added, so the backdrop has to exist first. Scenes without
  // a base skip this.
  if (const auto base = GangSceneManager::Instance()) base->InitLobbyScene(backdrop);
  UIManager::AddFlatPanel(middle, {}, "panelGameLobby");
  UIManager::AddFlatPanel(UIManager::Instance()->_anchorTop, {}, "panelPushNotify");
  UIManager::ShowEvents({});
  RequestSynRoleInfo();
  TechAndPolicyManager::RequestTechData();
  PanelEvents::SendLobbyVersionNoticeReq(false);
  DeadlineMissionManager::SetSevenDayAllEndTime(RoleData.sevenActivityEndTime);
  DeadlineMissionManager::sendLobbyGetSevenDayActivitys(false);
  // BeginFirstBattle may have started a poll already. ToggleSyncPool stops the old one before it
  // starts another, so there are never two.
  ToggleSyncPool(true);
  IsBackFromLobby = false;
  ShowGameMode();
  _isOpen = true;
  World::Current().Service<Milestones>().Reach("lobby");
  // Comes last, so that whoever listens finds the panels added, the poll running and _isOpen set.
  OnEnterLobby();
}

/// What was paid and which alliance took him in shows only by the answer.
void GameLobbyManager::RequestSynRoleInfo() {
  // The handler is empty because nothing is taken from the answer here. OnReturnBtnClick makes the
  // same request whenever the player steps back.
  Request<LobbySynRoleInfoReq, LobbySynRoleInfoRep>(UIManager::Instance().Get(), {},
                                                    {.isMasked = false, .isRepeated = true})
      .Always([](const LobbySynRoleInfoRep::Data&) {});
}

// Refusals.

void GameLobbyManager::ReLoginForError(int32_t errCode) {
  // The number goes into the cause, so error 12 restarts as "LoginError_12", while the text comes
  // from GetErrMsg.
  const std::string cause = fmt::format("LoginError_{}", errCode);
  UIManager::Restart(cause, Localization::Get("ERROR"), Localization::GetErrMsg(errCode));
}

void GameLobbyManager::ReLoginForError(const std::string& code) {
  // Here the code serves twice, as the cause of the restart and as the key of the text.
  UIManager::Restart(code, Localization::Get("ERROR"), Localization::Get(code));
}

void GameLobbyManager::OnLobbyRequestRes(const LobbyRequestRes::Data& result) {
  if (result.ret == 0) return;
  // Tested first because it ends the session whichever request was refused. The order below
  // matters too: a refusal on the way into the lobby restarts the client, and a milder one only
  // shows a message.
  if (result.ret == SIGNED_OUT) {
    UIManager::Restart("LobbyRequestRes 154", Localization::Get("ERROR"), Localization::GetErrMsg(SIGNED_OUT));
  } else if (std::ranges::find(ROAD, result.reqType) != std::end(ROAD)) {
    ReLoginForError(result.ret);
  } else if (result.reqType == LobbyHandleMeetBattleReq::PROTOCOL_TYPE && GameDataManager::IsInBattle()) {
    Log::Info("LobbyHandleMeetBattleReq return error id {}", result.ret);
    // Cleared before the reload. Otherwise the next login would find the battle still marked as
    // running and send the player back to HandleMeetBattle.
    GameDataManager::SetIsInBattle(false);
    Logo::Reload();
  } else if (result.ret != ALREADY_QUEUED || !GameDataManager::IsIWaitEnterBattle) {
    // Result 243 is kept quiet while the player waits to enter a battle, and shown at other times.
    // A refused LobbyHandleMeetBattleReq also ends here when no battle is running.
    ErrCodeManager::ShowServerError(result.ret);
  }
}

}  // namespace kx
