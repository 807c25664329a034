#include "friends/FriendsManager.hpp"

#include <algorithm>

#include "analytics/Monitor.hpp"
#include "base/format.hpp"
#include "resources/Localization.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

using namespace lobby::protocol::social;

bool Lists(const List<LobbyFriendResume>& players, int64_t id) {
  return std::ranges::find(players, id, &LobbyFriendResume::roleId) != players.end();
}

bool Lists(const List<LobbyFriendResume>& players, const std::string& name) {
  return std::ranges::any_of(players, [&](const LobbyFriendResume& player) { return player.name.Stored() == name; });
}

void RemovePlayer(List<LobbyFriendResume>& players, int64_t id) {
  players.RemoveIf([id](const LobbyFriendResume& player) { return player.roleId == id; });
}

/// Those who are online go to the front. A role is listed once, with what was last said of it.
void AddPlayer(List<LobbyFriendResume>& players, const LobbyFriendResume& player) {
  if (std::ranges::any_of(players, [&](const LobbyFriendResume& each) { return kxio::Equals(each, player); })) return;
  RemovePlayer(players, player.roleId);
  players.Insert(player.online ? 0 : players.Size(), player);
}

}  // namespace

COMPONENT(FriendsManager) {}

void FriendsManager::Wake() {
  SocketWorker::AddProtListener<LobbyFriendListRes>(this, &Self::OnLobbyFriendListRes);
  SocketWorker::AddProtListener<LobbyFriendRes>(this, &Self::OnLobbyFriendRes);
}

bool FriendsManager::IsInFriendList(int64_t playerId) { return Lists(FriendList(), playerId); }
bool FriendsManager::IsInFriendList(const std::string& playerName) { return Lists(FriendList(), playerName); }
bool FriendsManager::IsInBlack(int64_t playerId) { return Lists(BlackList(), playerId); }
bool FriendsManager::IsInBlack(const std::string& playerName) { return Lists(BlackList(), playerName); }

int32_t FriendsManager::GetOnlineCount() {
  return static_cast<int32_t>(std::ranges::count_if(FriendList(), &LobbyFriendResume::online));
}

void FriendsManager::RequestFriendList() { Tell<LobbyFriendListReq>({}); }

void FriendsManager::RequestAddFriend(const std::string& targetName) {
  Tell<LobbyAddFriendByPushReq>({.targetRoleName = targetName});
  Monitor::AddFriend();
}

void FriendsManager::ResponseAddFriend(int64_t msgId, bool agree) {
  Tell<LobbyHandleAddFriendReq>({.agree = agree, .id = msgId});
}

void FriendsManager::RequestAddBlack(const std::string& targetName) {
  Tell<LobbyAddBlackReq>({.targetName = targetName});
  UIManager::BeginWaiting();
}

void FriendsManager::RequestRemovePlayer(int64_t targetId) {
  Tell<LobbyRemoveFriendReq>({.targetId = targetId});
  UIManager::BeginWaiting();
}

void FriendsManager::OnLobbyFriendListRes(const LobbyFriendListRes::Data& reply) {
  _data = reply;
  CountOnline();
  OnList();
}

void FriendsManager::OnLobbyFriendRes(const LobbyFriendRes::Data& reply) {
  UIManager::EndWaiting();
  if (reply.retCode == 0) {
    for (const auto& [id, player] : reply.friendResume) Apply(reply.flag, player);
  }
  CountOnline();
  OnChange(reply.retCode == 0);
  ErrCodeManager::ShowServerError(reply.retCode);
}

void FriendsManager::Apply(int32_t flag, const LobbyFriendResume& player) {
  switch (flag) {
    case LobbyFriendRes::BEFRIENDED:
      RemovePlayer(_data.blackList, player.roleId);
      AddPlayer(_data.friendsList, player);
      break;
    case LobbyFriendRes::BLACK_LISTED:
      RemovePlayer(_data.friendsList, player.roleId);
      AddPlayer(_data.blackList, player);
      UIManager::ShowErrorMessage(Format(Localization::Get("Friends_Msg_AddBlack"), player.name.Verbatim()));
      break;
    case LobbyFriendRes::REMOVED:
      RemovePlayer(_data.friendsList, player.roleId);
      RemovePlayer(_data.blackList, player.roleId);
      break;
  }
}

void FriendsManager::CountOnline() {
  const int32_t count = GetOnlineCount();
  if (std::exchange(_onlineCount, count) != count) OnFriendsOnlineCountChange(count);
}

}  // namespace kx
