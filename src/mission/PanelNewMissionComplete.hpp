#pragma once

#include <optional>

#include "app/Callback.hpp"
#include "engine/ui.hpp"
#include "mission/ExtMission.hpp"

namespace kx {

class PanelPart_Good;
class panel_HandMotion;

/// Tells that a mission is finished and what it brings. A tap anywhere submits it.
class PanelNewMissionComplete : public Component {
  COMPONENT_CLASS(PanelNewMissionComplete);

 public:
  void SetData(const ExtMission& mission, Callback<const ExtMission&> onSubmitAction);
  /// Submits it. The back key does the same.
  void OnClick();

 private:
  void Wake() override;

  Ref<Object> _switchObj;
  Ref<Label> _descLabel;
  Ref<TextureWidget> _icon;
  std::vector<Ref<PanelPart_Good>> _uiRewards;
  Ref<panel_HandMotion> _hand;  ///< in the tutorial, where every tap is shown
  std::string _soundClip;

  std::optional<ExtMission> _mission;
  Callback<const ExtMission&> _onSubmitAction;
};

}  // namespace kx
