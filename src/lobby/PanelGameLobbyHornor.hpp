#pragma once

#include <vector>

#include "alliance/UIGangFlag.hpp"
#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/lobby/honor_info.hpp"

namespace kx {

/// The honour of a role: its title with the way to the next one, the medals that it wears, and its alliance's flag.
class PanelGameLobbyHornor : public Component {
  COMPONENT_CLASS(PanelGameLobbyHornor);

 public:
  /// `activeMedalId` holds the medals by their places; the first four are shown. With `isNeedClick` the flag leads to
  /// the alliance.
  void UpdateView(const lobby::protocol::role::HonorInfoBean& bean, const Map<int32_t, int32_t>& activeMedalId,
                  bool isNeedClick);

 private:
  Ref<Label> _scoreName, _scoreCurExp, _scoreMaxExp;
  Ref<Slider> _scoreProcess;
  Ref<SpriteWidget> _scoreIcon;
  std::vector<Ref<SpriteWidget>> _medals;
  Ref<UIGangFlag> _gangFlag;
};

}  // namespace kx
