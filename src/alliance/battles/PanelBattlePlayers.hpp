#pragma once

#include "protocol/lobby/gang.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

/// The players of one battle of the alliance, by their places.
class PanelBattlePlayers : public Component {
  COMPONENT_CLASS(PanelBattlePlayers);

 public:
  /// A battle that hasn't begun is known by its room.
  void Init(int64_t roomId, int32_t instanceID);

 private:
  void Wake() override;
  void OnLobbyGangBattleMemberRep(const lobby::protocol::gang::LobbyGangBattleMemberRep::Data& reply);
  void OnClose();

  Ref<PanelScrollView> _view;
  Ref<Object> _none;
  ShownList<lobby::protocol::gang::GangBattleMember> _members;
};

}  // namespace kx
