#pragma once

#include "ui/lists/SpecialDragContainer.hpp"

namespace kx {

/// The page about a role's officers: the strongest one, and a ring of all by their quality.
class PanelCharacterInfoSub2 : public Component, public ISpecialDargItem {
  COMPONENT_CLASS(PanelCharacterInfoSub2);

 public:
  /// Takes an `OfficerInfoBean`; anything else leaves the page as it is.
  void UpdateInfo(const Any& data) override;

 private:
  void UpdateOfficerNumMap(const Map<int32_t, int32_t>& counts);

  Ref<Label> _name, _enhance, _topPower, _totalPower;
  Ref<SpriteWidget> _type, _quality;
  Ref<TextureWidget> _icon;
  Ref<Object> _circle, _slice;
  Ref<Object> _guid, _blank;  ///< the legend
};

}  // namespace kx
