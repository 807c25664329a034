#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "friends/FriendsManager.hpp"

namespace kx {

/// Asks for the name of a player to befriend or to put on the black list, and sends the request.
class PanelFriendAddBox : public Component {
  COMPONENT_CLASS(PanelFriendAddBox);

 public:
  static void Open(GroupType group);

 private:
  void Init(GroupType group);
  void OnChange();
  void AddFriend();
  void Close();

  Ref<Label> _title, _tip;
  Ref<TextInput> _input;
  Ref<Button> _btn_addFriend;
  GroupType _group = GroupType::FriendList;
};

}  // namespace kx
