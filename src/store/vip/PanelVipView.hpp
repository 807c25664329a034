#pragma once

#include <optional>

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/lobby/role.hpp"

namespace kx {

class SpecialDragContainer;
class VipProgress;

/// The role's VIP level, and a card for each level with what it brings. It is the piece `VipView`, and its window hands
/// it the role's own profile.
class PanelVipView : public Component {
  COMPONENT_CLASS(PanelVipView);

 public:
  using Profile = lobby::protocol::role::LobbyRoleInfoRep::Data;

  /// With `needLock` the card of the role's level comes to the front; otherwise the one in front stays.
  void UpdateView(const Profile& data, bool needLock);

  // For the cards.
  Profile& Data() { return *_data; }
  /// Whether the card of this level stands still in front.
  bool IsInFront(int32_t level) const;

  void OnLeftBtnClick();
  void OnRightBtnClick();
  void OnOpenStore();

 private:
  void Shown() override;
  void OnDragFinished(int selectIdx);

  Ref<VipProgress> _progress;
  Ref<SpecialDragContainer> _container;
  Ref<Object> _left, _right;
  std::optional<Profile> _data;
  std::vector<int32_t> _levels;  ///< of the cards
  int _index = 0;                ///< of the one in front
};

}  // namespace kx
