/*
 * Keeps the friend list and the black list in step with the lobby and answers who is on them.
 * Requests only send: the lists change when a reply reaches a listener set in `Wake`, either as a
 * whole new list or as single changes that `Apply` works in. The handlers update `_data` first,
 * then the online count, and raise `OnList` or `OnChange` last, so listeners read lists that are
 * already new. `_data` is shared by all through static access, while the order of answers and the
 * announced count belong to the manager of the scene.
 */
#include "friends/FriendsManager.hpp"

#include <algorithm>

#include "analytics/Monitor.hpp"
#include "base/format.hpp"
#include "pushes/push_actions.hpp"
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

// Compares with the stored form of the name, so a caller must pass the name as the player wrote it
// and not a form made for display.
bool Lists(const List<LobbyFriendResume>& players, const std::string& name) {
  return std::ranges::any_of(players, [&](const LobbyFriendResume& player) { return player.name.Stored() == name; });
}

void RemovePlayer(List<LobbyFriendResume>& players, int64_t id) {
  players.RemoveIf([id](const LobbyFriendResume& player) { return player.roleId == id; });
}

/// Those who are online go to the front. A role is listed once, with what was last said of it.
void AddPlayer(List<LobbyFriendResume>& players, const LobbyFriendResume& player) {
  // An entry that is equal in every field keeps its place, so a repeated report does not move the
  // row.
  if (std::ranges::any_of(players, [&](const LobbyFriendResume& each) { return kxio::Equals(each, player); })) return;
  // Goes before the insert, so that the role is not listed twice and `Size()` below is the end of
  // the shortened list. With A online and B offline, news that B is online takes B out and gives
  // B, A.
  RemovePlayer(players, player.roleId);
  players.Insert(player.online ? 0 : players.Size(), player);
}

/// The manager listens for the reply. Without one, or after a refusal, the lists may have changed all the same.
template <class Req>
void RequestChange(typename Req::Data data) {
  // Sent on behalf of the `UIManager` and not of the panel that asked, since the add box closes
  // right after sending. The empty handler leaves the work to `OnLobbyFriendRes`, and a failure
  // fetches both lists again.
  Request<Req, LobbyFriendRes>(UIManager::Instance().Get(), std::move(data))
      .Always([](const LobbyFriendRes::Data&) {})
      .Else([](int32_t) { FriendsManager::RequestFriendList(); });
}

}  // namespace

COMPONENT(FriendsManager) {}

// Both listeners hear replies whoever sent the request, which is why the request functions can be
// static and need no manager.
void FriendsManager::Wake() {
  SocketWorker::AddProtListener<LobbyFriendListRes>(this, &Self::OnLobbyFriendListRes);
  SocketWorker::AddProtListener<LobbyFriendRes>(this, &Self::OnLobbyFriendRes);
}

bool FriendsManager::IsInFriendList(int64_t playerId) { return Lists(FriendList(), playerId); }
bool FriendsManager::IsInFriendList(const std::string& playerName) { return Lists(FriendList(), playerName); }
bool FriendsManager::IsInBlack(int64_t playerId) { return Lists(BlackList(), playerId); }
bool FriendsManager::IsInBlack(const std::string& playerName) { return Lists(BlackList(), playerName); }

// Counts friends only, by the flag of the last report. It is 0 while the lists are empty.
int32_t FriendsManager::GetOnlineCount() {
  return static_cast<int32_t>(std::ranges::count_if(FriendList(), &LobbyFriendResume::online));
}

/// Until the lists are known, those who are blocked can write to the player.
void FriendsManager::RequestFriendList() {
  Request<LobbyFriendListReq, LobbyFriendListRes>(UIManager::Instance().Get(), {},
                                                  {.isMasked = false, .isRepeated = true});
}

// Changes no list here: the friend appears once a reply with `BEFRIENDED` comes. The monitor
// counts the request, whatever the other player answers.
void FriendsManager::RequestAddFriend(const std::string& targetName) {
  Request<LobbyAddFriendByPushReq>(UIManager::Instance().Get(), {.targetRoleName = targetName}, {.isMasked = false});
  Monitor::AddFriend();
}

// `msgId` is the id of the push message that is being answered. Like `RequestChange`, but without
// the mask and with one more step after a failure.
void FriendsManager::ResponseAddFriend(int64_t msgId, bool agree) {
  Request<LobbyHandleAddFriendReq, LobbyFriendRes>(UIManager::Instance().Get(), {.agree = agree, .id = msgId},
                                                   {.isMasked = false})
      .Always([](const LobbyFriendRes::Data&) {})
      .Else([](int32_t) {
        // After a failure it is open whether the answer counted, so both the lists and the pushes
        // are asked for again.
        RequestFriendList();
        AskForPushes();
      });
}

void FriendsManager::RequestAddBlack(const std::string& targetName) {
  RequestChange<LobbyAddBlackReq>({.targetName = targetName});
}

void FriendsManager::RequestRemovePlayer(int64_t targetId) {
  RequestChange<LobbyRemoveFriendReq>({.targetId = targetId});
}

// Replaces both lists at once, so nothing of the former ones is merged in.
void FriendsManager::OnLobbyFriendListRes(const LobbyFriendListRes::Data& reply) {
  // A late list is dropped and asked for anew, or it would overwrite changes that
  // `OnLobbyFriendRes` has worked in since.
  if (_order.IsLate()) return RequestFriendList();
  _data = reply;
  CountOnline();
  OnList();
}

void FriendsManager::OnLobbyFriendRes(const LobbyFriendRes::Data& reply) {
  if (reply.retCode == 0) {
    // Marks list requests already on their way as outdated before the lists change.
    _order.Outdate();
    for (const auto& [id, player] : reply.friendResume) Apply(reply.flag, player);
  }
  CountOnline();
  // Raised after a refusal too, with false, so that a listener can tell the two cases apart.
  OnChange(reply.retCode == 0);
  ErrCodeManager::ShowServerError(reply.retCode);
}

// Keeps a role on one list at most: whichever list takes it, the other lets it go. A flag without
// a case changes nothing.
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
    // The reply does not say which list held the role, so both are searched. Removing from a list
    // without it does nothing.
    case LobbyFriendRes::REMOVED:
      RemovePlayer(_data.friendsList, player.roleId);
      RemovePlayer(_data.blackList, player.roleId);
      break;
  }
}

// Stores the new count before telling it, and tells it only when it differs. With 3 announced and
// a fourth friend online, listeners get 4; a second reply with 4 is silent. A new manager starts
// from 0, so it announces the first count that is not 0.
void FriendsManager::CountOnline() {
  const int32_t count = GetOnlineCount();
  if (std::exchange(_onlineCount, count) != count) OnFriendsOnlineCountChange(count);
}

}  // namespace kx
