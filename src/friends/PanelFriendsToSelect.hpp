#pragma once

#include <string>

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "protocol/lobby/social.hpp"

namespace kx {

class FriendGroup;

/// Lets the player pick one of his friends or of the members of his alliance.
///
///     PanelFriendsToSelect::Open()->SetData({this, &Self::Invite}, PanelFriendsToSelect::Show_Frind);
class PanelFriendsToSelect : public Component {
  COMPONENT_CLASS(PanelFriendsToSelect);

 public:
  enum ShowPanelType { Show_ALL, Show_Frind, Show_Gang };

  static Ref<PanelFriendsToSelect> Open();
  /// Once, right after opening. The callback gets the name, as it was written, and the role's id.
  void SetData(Callback<const std::string&, int64_t> onSelCallback, ShowPanelType type);
  void OnCancel();

 private:
  void ShowFriends();
  void OnLobbyGangMemberListRes(const lobby::protocol::social::LobbyGangMemberListRes::Data& reply);
  void OnPlayerItemClick(Ref<Object> row);
  void OnAddFriend();

  Ref<FriendGroup> _friends, _gang;
  Callback<const std::string&, int64_t> _onSelCallback;
};

}  // namespace kx
