#pragma once

#include <optional>

#include "engine/ui.hpp"
#include "mission/ExtMission.hpp"

namespace kx {

class PanelBaseMission;
class PanelPart_Good;

/// A mission in one of the lists: what it asks for and brings, and the button that fits its state.
class PanelMissions_Mission : public Component {
  COMPONENT_CLASS(PanelMissions_Mission);

 public:
  void SetData(const ExtMission& mission);

 private:
  Ref<PanelBaseMission> Owner() const;
  void SetStar(int32_t star);
  void RefreshState();
  void OnClick();
  void OnLookClick();

  Ref<TextureWidget> _icon;
  Ref<Label> _titleLabel, _indexLabel, _descLabel, _submitBtnLabel;
  Ref<Object> _starContainer;
  std::vector<Ref<SpriteWidget>> _starArr;
  std::vector<Ref<Label>> _targetLabel;
  std::vector<Ref<PanelPart_Good>> _uiRewards;
  Ref<Object> _completeObj, _submitObj, _battleOps;
  Ref<Object> _isNewSprite, _isGangSprite;

  std::optional<ExtMission> _extMission;
};

}  // namespace kx
