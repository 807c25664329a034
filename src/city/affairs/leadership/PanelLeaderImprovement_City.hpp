#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/ls/login.hpp"

namespace kx {

/// A card in the row of the cities that can give to the study of leadership.
class PanelLeaderImprovement_City : public Component {
  COMPONENT_CLASS(PanelLeaderImprovement_City);

 public:
  void SetData(const ls::protocol::login::StudyCityInfo& city);

 private:
  Ref<TextureWidget> _icon;
  Ref<Label> _nameLabel, _levelLabel;
  Ref<Object> _capitalSprite;
  Ref<Slider> _resSlider;
};

}  // namespace kx
