#pragma once

#include <optional>

#include "app/Callback.hpp"
#include "engine/ui.hpp"
#include "mission/ExtMission.hpp"

namespace kx {

class PanelPart_Good;
class panel_HandMotion;

/// Tells that a mission is finished and what it brings. A tap anywhere submits it, and in a battle one beside the
/// button also counts for what lies there.
class PanelNewMissionComplete : public Component {
  COMPONENT_CLASS(PanelNewMissionComplete);

 public:
  void SetData(const ExtMission& mission, Callback<const ExtMission&> onSubmitAction);
  /// Submits it. The back key does the same.
  void OnClick();
  /// Whether it has gone while the player was about something else, and may not have seen what became of its reward.
  bool HasGoneUnasked() const { return _hasGoneUnasked; }

 private:
  void Wake() override;
  void Frame() override;
  bool HidesSelection(Vec2 pixels) const;
  bool IsTapped() const;
  bool IsUnseen() const;

  Ref<Object> _switchObj, _collect;
  Ref<Label> _descLabel;
  Ref<TextureWidget> _icon;
  std::vector<Ref<PanelPart_Good>> _uiRewards;
  Ref<panel_HandMotion> _hand;  ///< in the tutorial, where every tap is shown
  std::string _soundClip;

  double _shownAt = 0;
  bool _hasGoneUnasked = false;
  std::optional<ExtMission> _mission;
  Callback<const ExtMission&> _onSubmitAction;
};

}  // namespace kx
