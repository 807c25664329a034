/*
 * Shows the friends and the black list as two folding groups, and opens a menu for the row that
 * was tapped. `Toggle` creates the panel on first use and afterwards only switches it on and off.
 * While shown it listens to `FriendsManager` and fills both groups from its lists; actions in the
 * menu send requests, and the rows change when the answer comes back through those events.
 */
#include "friends/PanelFriends.hpp"

#include "friends/FriendGroup.hpp"
#include "friends/FriendsManager.hpp"
#include "friends/PanelFriendAddBox.hpp"
#include "friends/PlayerMenu.hpp"
#include "resources/Localization.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

constexpr int DP_FRIEND = 14;

/// The row's left edge.
Vec3 MenuPlace(const Ref<Object>& row) { return row->ToWorld({row->Get<Widget>()->Box().x, 0, 0}); }

// Keeps copies of the name and the id, since the lists can change while the menu or the question
// is open. The name serves the question, the id the request.
Callback<> AskToRemove(const char* question, const LobbyFriendResume& player) {
  return {nullptr, [question, name = player.name.Stored(), id = player.roleId] {
            ConfirmAboutPlayer(question, name, {nullptr, [id] { FriendsManager::RequestRemovePlayer(id); }});
          }};
}

// The friend menu always asks, as its rows are friends. The request goes by name, unlike the
// removal, which goes by id.
Callback<> AskToBlackList(const LobbyFriendResume& player) {
  return {nullptr, [name = player.name.Stored()] {
            ConfirmAboutPlayer("MsgBox_Friends_PlayerInFriendList", name,
                               {nullptr, [name] { FriendsManager::RequestAddBlack(name); }},
                               Localization::Get("MESSAGE_BOX_TITLE"));
          }};
}

}  // namespace

COMPONENT(PanelFriends) {
  Bind<&Self::_friends, &Self::_black, &Self::OnAddFriend, &Self::OnAddBlack, &Self::OnFriendClick, &Self::OnBlackClick,
       &Self::OnClose>(type);
}

bool PanelFriends::Toggle(Callback<> onHide) {
  // Must be read before the panel is created below. Without an instance it is true, the panel is
  // made and switched on; with a visible one it is false and the panel is hidden.
  const bool isShown = !Instance() || !Instance()->GetObject().IsActiveSelf();
  if (!Instance()) {
    const auto panel = UIManager::AddFlatPanel(UIManager::Instance()->_anchorRight, "Panels", "panelFriends");
    UIManager::SetDepth(panel, DP_FRIEND);
  }
  Instance()->GetObject().SetActive(isShown);
  // Replaces the callback of the former call even when hiding. `Toggle` itself does not run it;
  // its caller learns the outcome from the result.
  Instance()->_onHide = std::move(onHide);
  return isShown;
}

// Changes are missed while the panel is hidden, so each showing asks for the lists again. The
// groups are filled when `OnList` is raised.
void PanelFriends::Shown() {
  FriendsManager::OnList.Add(this, &Self::OnLobbyFriendListRes);
  FriendsManager::OnChange.Add(this, &Self::OnLobbyFriendRes);
  FriendsManager::RequestFriendList();
}

// Undoes the two calls of `Shown`, or each showing would add the listeners once more.
void PanelFriends::Hidden() {
  FriendsManager::OnList.Remove(this, &Self::OnLobbyFriendListRes);
  FriendsManager::OnChange.Remove(this, &Self::OnLobbyFriendRes);
}

// Fills both groups even when one list changed, because a player may move from one to the other.
void PanelFriends::OnLobbyFriendListRes() {
  _friends->Show(FriendsManager::FriendList(), FriendGroup::Presence::LastSeen);
  _friends->ShowOnlineCount();
  _black->Show(FriendsManager::BlackList(), FriendGroup::Presence::Hidden);
  _black->ShowCount();
}

void PanelFriends::OnLobbyFriendRes(bool success) {
  // After a refusal the rows still match the lists, so there is nothing to draw.
  if (success) OnLobbyFriendListRes();
}

void PanelFriends::OnAddFriend() { PanelFriendAddBox::Open(GroupType::FriendList); }
void PanelFriends::OnAddBlack() { PanelFriendAddBox::Open(GroupType::BlackList); }

void PanelFriends::OnFriendClick(Ref<Object> row) {
  // A reference into the group's own data, read only while the menu is built; the entries hold
  // copies.
  const LobbyFriendResume& player = FriendGroup::PlayerOf(row);
  PlayerMenu(player.roleId, player.name.Stored())
      .PrivateChat()
      .Mail()
      .Details()
      .Add("POPUP_MENU_BLACK_LIST", AskToBlackList(player))
      .Add("POPUP_MENU_REMOVE", AskToRemove("MsgBox_Friends_RemoveFromFriendList", player))
      .InviteJoinGang()
      .Show(MenuPlace(row));
}

void PanelFriends::OnBlackClick(Ref<Object> row) {
  const LobbyFriendResume& player = FriendGroup::PlayerOf(row);
  PlayerMenu(player.roleId, player.name.Stored())
      .Details()
      .Add("POPUP_MENU_REMOVE", AskToRemove("MsgBox_Friends_RemoveFromBlackList", player))
      .Show(MenuPlace(row));
}

void PanelFriends::OnClose() {
  // Hidden before the callback runs, so code in it already finds the panel closed. The object
  // stays for the next `Toggle`.
  GetObject().SetActive(false);
  _onHide();
}

}  // namespace kx
