#pragma once

#include "ui/lists/SpecialDragContainer.hpp"

namespace kx {

/// A card in the carousel of the cities that can give to the study of leadership. It shows a `StudyCityInfo`.
class PanelLeaderImprovement_City : public Component, public ISpecialDargItem {
  COMPONENT_CLASS(PanelLeaderImprovement_City);

 public:
  void UpdateInfo(const Any& data) override;

 private:
  Ref<TextureWidget> _icon;
  Ref<Label> _nameLabel, _levelLabel;
  Ref<Object> _capitalSprite;
  Ref<Slider> _resSlider;
};

}  // namespace kx
