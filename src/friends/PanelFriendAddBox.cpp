/*
 * A popup that takes a name and sends it as a friend request or a black list request, as the group
 * given to `Open` decides. The button needs some text, `AddFriend` checks the name, and
 * `RequestAddPlayer` puts a question between when the other list holds that name. The box closes
 * once the request is handed over, without waiting for a reply or for the answer to the question.
 */
#include "friends/PanelFriendAddBox.hpp"

#include "base/text.hpp"
#include "chat/name_field.hpp"
#include "friends/PlayerMenu.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {
namespace {

/// Asks first when that moves him from one list to the other.
void RequestAddPlayer(const std::string& name, GroupType group) {
  const bool isFriend = group == GroupType::FriendList;
  // Captures by value, because the question may be answered after the box and its input are gone.
  const auto request = [=] {
    isFriend ? FriendsManager::RequestAddFriend(name) : FriendsManager::RequestAddBlack(name);
  };
  // Only the opposite list matters. A name that is already on the chosen list is sent without a
  // question.
  if (isFriend && FriendsManager::IsInBlack(name)) {
    ConfirmAboutPlayer("MsgBox_Friends_PlayerInBlackList", name, {nullptr, request});
  } else if (!isFriend && FriendsManager::IsInFriendList(name)) {
    ConfirmAboutPlayer("MsgBox_Friends_PlayerInFriendList", name, {nullptr, request});
  } else {
    request();
  }
}

}  // namespace

COMPONENT(PanelFriendAddBox) {
  Bind<&Self::_title, &Self::_tip, &Self::_input, &Self::_btn_addFriend, &Self::OnChange, &Self::AddFriend,
       &Self::Close>(type);
}

void PanelFriendAddBox::Open(GroupType group) {
  OpenPopup<PanelFriendAddBox>({.panel = "panelFriendAddBox", .isDimming = false})->Init(group);
}

void PanelFriendAddBox::Init(GroupType group) {
  _group = group;
  const bool isFriend = group == GroupType::FriendList;
  _title->SetKey(isFriend ? "FriendAddBox_Title_Friend" : "FriendAddBox_Title_Black");
  _tip->SetKey(isFriend ? "FriendAddBox_Tip_Friend" : "FriendAddBox_Tip_Black");
  _input->SetFocus(true);
  // Sets the button for the text the field starts with, before any typing.
  OnChange();
}

// A name of spaces alone counts as empty.
void PanelFriendAddBox::OnChange() { _btn_addFriend->SetEnabled(!Trim(_input->Text()).empty()); }

void PanelFriendAddBox::AddFriend() {
  // The box stays open when the field holds no valid name, so the text can be mended.
  if (!HoldsName(_input)) return;
  RequestAddPlayer(_input->Text(), _group);
  Close();
}

void PanelFriendAddBox::Close() { ClosePopup(this); }

}  // namespace kx
