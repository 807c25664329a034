/*
 * Hands the name of a tapped friend or alliance member to the callback and removes the panel.
 * Friends are taken once from the lists that `FriendsManager` holds at the start, while the
 * members are requested and appear when the reply comes.
 */
#include "friends/PanelFriendsSelect.hpp"

#include "friends/FriendGroup.hpp"
#include "friends/FriendsManager.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"

namespace kx {

using namespace lobby::protocol::social;

COMPONENT(PanelFriendsSelect) { Bind<&Self::_friends, &Self::_gang, &Self::OnItemClick, &Self::OnCancel>(type); }

void PanelFriendsSelect::Start() {
  _friends->Show(FriendsManager::FriendList(), FriendGroup::Presence::Status);
  SocketWorker::AddProtListener<LobbyGangMemberListRes>(this, &Self::OnLobbyGangMemberListRes);
  Request<LobbyGangMemberListReq, LobbyGangMemberListRes>(this, {}, {.isMasked = false, .isRepeated = true});
}

void PanelFriendsSelect::OnLobbyGangMemberListRes(const LobbyGangMemberListRes::Data& reply) {
  // The reply is read-only, so a copy is sorted.
  List<Contact> members = reply.members.Copy();
  // Stable, so members of equal duty keep the order of the reply: duties 3, 1, 3 become 1, 3, 3
  // with the first 3 still ahead.
  std::ranges::stable_sort(members, {}, &Contact::duty);
  _gang->Show(AsPlayers(members, reply.gangName), FriendGroup::Presence::Status);
}

void PanelFriendsSelect::OnItemClick(Ref<Object> row) {
  // The name is read from the row, so this must come before the panel is removed.
  _onSelCallback(FriendGroup::PlayerOf(row).name.Stored());
  OnCancel();
}

void PanelFriendsSelect::OnCancel() { UIManager::RemoveFlatPanel(&GetObject()); }

}  // namespace kx
