#pragma once

#include "app/Callback.hpp"
#include "app/kx.hpp"

namespace kx {

class FriendGroup;

/// The player's friends and his black list, at the right side of the screen.
class PanelFriends : public SceneSingleton<PanelFriends> {
  COMPONENT_CLASS(PanelFriends);

 public:
  /// Shows it, or hides it where it is shown. `onHide` is called when the player closes it. Tells whether it is shown.
  static bool Toggle(Callback<> onHide);

 private:
  void Shown() override;
  void Hidden() override;
  void OnLobbyFriendListRes();
  void OnLobbyFriendRes(bool success);

  void OnAddFriend();
  void OnAddBlack();
  void OnFriendClick(Ref<Object> row);
  void OnBlackClick(Ref<Object> row);
  void OnClose();

  Ref<FriendGroup> _friends, _black;
  Callback<> _onHide;
};

}  // namespace kx
