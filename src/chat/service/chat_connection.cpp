// The chat's sign-in to the messaging service, and what it knows of the player.

#include "app/CommonConfig.hpp"
#include "app/GameUtils.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "chat/ChatManager.hpp"
#include "chat/groups/ChatGroups.hpp"
#include "chat/service/ChatMutes.hpp"
#include "chat/window/PanelNewChat.hpp"
#include "engine/device/device.hpp"
#include "friends/FriendsManager.hpp"
#include "lobby/role/RoleSync.hpp"
#include "protocol/lobby/chat.hpp"
#include "resources/Localization.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

constexpr int32_t SERVER_ZONE = 1;
// Counted from the last connected frame or the last attempt, whichever is later.
constexpr double RECONNECT_SECONDS = 30;
constexpr int64_t HISTORY_SECONDS = 30 * 24 * 3600;

}  // namespace

COMPONENT(ChatManager) {}

void ChatManager::Wake() {
  GetObject().name = "_ChatMangaer";
  _groups = GetObject().Add<ChatGroups>();
  _mutes = GetObject().Add<ChatMutes>();
  _service.OnLogin.Add(this, &Self::OnLogin);
  _service.OnLogout.Add(this, &Self::OnLogout);
  _service.OnJoinRoom.Add(this, &Self::OnJoinRoom);
  _service.OnRecvMessage.Add(this, &Self::OnRecvMessage);
  _service.OnSendMessageStatus.Add(this, &Self::OnSendMessageStatus);
  _service.OnContacts.Add(this, &Self::OnContacts);
  _service.OnConversation.Add(this, &Self::OnConversation);
  _service.OnRoomHistory.Add(this, &Self::OnRoomHistory);
  SocketWorker::AddProtListener<ls::protocol::role::EnterBattleFromLobbyRep>(this, &Self::OnEnterBattleFromLobbyRep);
  SocketWorker::AddProtListener<lobby::protocol::chat::LobbySendBirdUpadateNameRep>(
      this, &Self::OnLobbySendBirdUpadateNameRep);
  SocketWorker::AddProtListener<lobby::protocol::pay::GetDailyBoonUIRep>(this, &Self::OnGetDailyBoonUIRep);
  FriendsManager::OnList.Add(this, &Self::DropBlocked);
  World::Current().Service<Device>().onPause.Add(this, &Self::OnPause);
}

ChatGroups& ChatManager::Groups() const { return *_groups; }

void ChatManager::Frame() {
  // Polled even when nobody is logged in, so that the notice of a logout still gets out.
  _service.Poll();
  if (!_isLogin) return;
  ShowConnecting();
  if (_isConnect) {
    // Moves along while connected, so that after a loss the wait starts from the last good frame
    // and not from the sign-in.
    _lastConnectTime = World::Current().GameTime();
    FollowGangs();
  } else if (World::Current().GameTime() - _lastConnectTime > RECONNECT_SECONDS) {
    ConnectChatServer();
  }
  _groups->HandleCmdMessage();
}

/// While the service can't be reached, the player may read and write all the same.
void ChatManager::ShowConnecting() {
  const bool isWaiting = _openUICount > 0 && !_isConnect && !_isUnreachable;
  // Only a change gets past this line, so each beginning of the wait is matched by one end.
  if (isWaiting == std::exchange(_isShowWaiting, isWaiting) || !UIManager::Instance()) return;
  isWaiting ? UIManager::BeginWaiting(this) : UIManager::EndWaiting(this);
}

// The player.

int64_t ChatManager::RoleId() { return GameLobbyManager::EnterBattleData.roleId; }

std::string ChatManager::RoleName() { return GameLobbyManager::EnterBattleData.userName.Stored(); }

void ChatManager::OnRoleNameChanged(const std::string& name) { GameLobbyManager::EnterBattleData.userName = name; }

// In a battle the player's data there decide; elsewhere it is the lobby's alliance.
int64_t ChatManager::GetGangID() {
  const auto players = PlayerManager::Instance();
  return players ? players->MainPlayer()._ganId : GameLobbyManager::EnterBattleData.gangId;
}

// Outside a battle both sides read the same value, so this is true for anybody with an alliance.
bool ChatManager::HasOneGang() { return GetGangID() > 0 && GetGangID() == GameLobbyManager::EnterBattleData.gangId; }

// Falls back from the capital to the first of the player's cities, and to {-1, -1} when there is
// none or no battle is loaded.
Vector2D ChatManager::GetCapitalPos() {
  const auto players = PlayerManager::Instance();
  if (!players) return {-1, -1};
  if (const CityAttr* capital = players->GetCapitalCityAttr()) return capital->pos;
  const List<CityAttr>& cities = players->MainPlayer()._citiesMine;
  return cities.IsEmpty() ? Vector2D{-1, -1} : cities.First().pos;
}

int64_t ChatManager::GetNowTimeMilliseconds() { return GameLobbyManager::ServerTime(); }

// Signing in and out.

void ChatManager::OnLoginOk(const std::string& appID) {
  RoleSync::Instance()->OnLoginOk();
  _isLogin = true;
  Init(appID);
  if (_roleId != RoleId()) {
    Reset();
    _roleId = RoleId();
    InitDefaultChannel();
  }
  if (!GameLobbyManager::IsBackFromLobby || !_isConnect) {
    _isConnect = _isUnreachable = false;
    ConnectChatServer();
  }
  _mutes->RequestSelectDisableChat();
}

/// Another lobby may name another service.
void ChatManager::Init(const std::string& appId) {
  // The id is split at the first '@': "k:1@s" gives the key "k:1" and the secret "s". Without one,
  // the service keeps what it had.
  const size_t at = appId.find('@');
  if (appId.empty()) return Log::Warning("Chat app id is null");
  if (at == std::string::npos) return Log::Warning("Chat app id has no secret");
  _service.Init(appId.substr(0, at), appId.substr(at + 1), SERVER_ZONE);
}

void ChatManager::Reset() {
  _isConnect = false;
  _messageStatus.clear();
  _groups->Reset();
  _log.Clear();
  _hasNewMsg.clear();
  _lastChatTime = 0;
  // No channel has this id, so the next ResetChannel sees End and chooses one.
  _curChannelId = -1;
  _channelInfos.Clear();
  PanelNewChat::Reset();
}

void ChatManager::ReLogin() {
  if (GameLobbyManager::IsBackFromLobby) return;
  // Cleared before the logout, because OnLogout signs in again at once as long as this is set.
  _isLogin = false;
  LogOut();
}

void ChatManager::ConnectChatServer() {
  _lastConnectTime = World::Current().GameTime();
  const int32_t result =
      _service.Login(_roleId, CommonConfig::Instance().ChatSignInWord(), GameLobbyManager::SessionId);
  if (result == messaging::Result::AlreadySignedIn) LogOut();  // its notice signs in again
  // This only ever sets the flag; an answer to the sign-in, or a fresh login, can clear it.
  _isUnreachable |= result == messaging::Result::Unreachable;
}

void ChatManager::OnLogin(const messaging::SignedIn& result) {
  _isUnreachable = result.code != messaging::Result::Success;
  if (_isUnreachable) return Log::Info("Chat sign-in failed: {}", result.code);
  // An answer for a role that is no longer the player's is ignored.
  if (result.userId != RoleId()) return;
  _isConnect = true;
  _mutes->WatchForbidden();
  // Rooms end with the connection. Groups come back with the profile.
  for (auto& [id, channel] : _channelInfos) {
    const bool isRoom = channel.chanelType != ChatChannel::CHAT_CHANNEL_PRIVATE && !IsGroupId(id);
    // The placeholders are no rooms at the service. The other rooms are joined again, with their
    // history marked as not loaded.
    if (!isRoom || id == GANG_CHANNEL_ID || id == GANG2_CHANNEL_ID) continue;
    channel.isLoadHistory = false;
    JoinChatRoomByID(id);
  }
  _service.Send(messaging::AskProfile{});
  // The server's time is in milliseconds and the request in seconds: at 1,000,000,000,000 ms the
  // limit is 1,000,000,000 - 2,592,000 = 997,408,000.
  _service.Send(messaging::DeleteHistory{GetNowTimeMilliseconds() / 1000 - HISTORY_SECONDS});
  CallLater(&Self::AskForContacts, 0);
}

void ChatManager::OnLogout() {
  _isConnect = false;
  _messageStatus.clear();
  // If the role has changed meanwhile, OnLoginOk does the connecting, after it has reset the chat.
  if (_isLogin && _roleId == RoleId()) ConnectChatServer();
}

// Not a silent question: without a connection the player gets to see a message.
bool ChatManager::CheckIsConnected() const {
  if (!_isConnect) UIManager::ShowErrorMessage(Localization::Get("CHAT_CONNECTING"));
  return _isConnect;
}

void ChatManager::JoinChatRoomByID(int64_t id) {
  if (!_service.IsInitialized()) return Log::Info("Not Init");
  if (id <= 0) return Log::Error("ID is Error");
  // Dropped by the service while nobody is signed in; OnLogin joins the rooms in _channelInfos
  // later.
  _service.Send(messaging::Join{id});
}

}  // namespace kx
