/*
 * A popup that passes the name and id of one tapped player to its caller and then closes.
 * `SetData` decides which of the two groups are visible, subscribes to the data each one needs and
 * requests it. Friends are drawn at once from the known lists and again on every `OnList`; members
 * wait for the reply.
 */
#include "friends/PanelFriendsToSelect.hpp"

#include "friends/FriendGroup.hpp"
#include "friends/PanelFriendAddBox.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {

using namespace lobby::protocol::social;

COMPONENT(PanelFriendsToSelect) {
  Bind<&Self::_friends, &Self::_gang, &Self::OnPlayerItemClick, &Self::OnAddFriend, &Self::OnCancel>(type);
}

Ref<PanelFriendsToSelect> PanelFriendsToSelect::Open() {
  return OpenPopup<PanelFriendsToSelect>(
      {.panel = "panelFriendsToSelect", .isDimming = false, .anchor = UIManager::Instance()->_anchorRight});
}

void PanelFriendsToSelect::SetData(Callback<const std::string&, int64_t> onSelCallback, ShowPanelType type) {
  _onSelCallback = std::move(onSelCallback);
  // Each group is hidden only by the type that names the other one, so `Show_ALL` passes both
  // tests and loads both.
  _friends->GetObject().SetActive(type != Show_Gang);
  _gang->GetObject().SetActive(type != Show_Frind);
  if (type != Show_Gang) {
    FriendsManager::OnList.Add(this, &Self::ShowFriends);
    // Shows what is known already, so the group need not stay empty until the reply.
    ShowFriends();
    FriendsManager::RequestFriendList();  // some have come or gone since
  }
  if (type != Show_Frind) {
    // The listener stands before the request goes out, so the reply finds it.
    SocketWorker::AddProtListener<LobbyGangMemberListRes>(this, &Self::OnLobbyGangMemberListRes);
    Request<LobbyGangMemberListReq, LobbyGangMemberListRes>(this, {}, {.isMasked = false, .isRepeated = true});
  }
  (type == Show_Gang ? _gang : _friends)->OnShowGroup();
}

void PanelFriendsToSelect::ShowFriends() {
  _friends->Show(FriendsManager::FriendList(), FriendGroup::Presence::Status);
  _friends->ShowOnlineCount();
}

void PanelFriendsToSelect::OnLobbyGangMemberListRes(const LobbyGangMemberListRes::Data& reply) {
  // Members keep the order of the reply, and the alliance's name comes from the player's own data.
  _gang->Show(AsPlayers(reply.members, GameLobbyManager::EnterBattleData.gangName), FriendGroup::Presence::Hidden);
}

void PanelFriendsToSelect::OnPlayerItemClick(Ref<Object> row) {
  // A copy, because the callback runs foreign code that may change the lists before the id and the
  // name are done with.
  const LobbyFriendResume player = FriendGroup::PlayerOf(row);
  _onSelCallback(player.name.Stored(), player.roleId);
  OnCancel();
}

void PanelFriendsToSelect::OnAddFriend() { PanelFriendAddBox::Open(GroupType::FriendList); }
void PanelFriendsToSelect::OnCancel() { ClosePopup(this); }

}  // namespace kx
