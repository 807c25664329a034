#pragma once

#include <string>

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "protocol/lobby/social.hpp"

namespace kx {

class FriendGroup;

/// A flat panel that gives the name of a friend or of a member of the alliance. Members stand in the order of their
/// duties.
class PanelFriendsSelect : public Component {
  COMPONENT_CLASS(PanelFriendsSelect);

 public:
  void SetData(Callback<const std::string&> onSelCallback) { _onSelCallback = std::move(onSelCallback); }
  void OnCancel();

 private:
  void Start() override;
  void OnLobbyGangMemberListRes(const lobby::protocol::social::LobbyGangMemberListRes::Data& reply);
  void OnItemClick(Ref<Object> row);

  Ref<FriendGroup> _friends, _gang;
  Callback<const std::string&> _onSelCallback;
};

}  // namespace kx
