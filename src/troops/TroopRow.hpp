#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

namespace ls::protocol::supply {
struct ArmySupplyBean;
}
class PanelPart_Officer;
class TroopSizeBar;

/// A troop in a list that troops are selected from: its size, supplies and officer. It is the piece `TroopRow`.
class TroopRow : public Component {
  COMPONENT_CLASS(TroopRow);

 public:
  void Show(const ls::protocol::supply::ArmySupplyBean& troop);
  void SetSelectedState(bool flag);
  bool Selected() const { return _bSelected; }

 private:
  Ref<Label> _lbName, _lbRoleName, _numLb, _lbFoodVal, _lbAmmoVal, _lbFuelVal, _lbTechLevel;
  Ref<TextureWidget> _texIcon;
  Ref<SpriteWidget> _spGangFlag, _spTechQuality, _check;
  Ref<TroopSizeBar> _size;
  Ref<PanelPart_Officer> _officerPart;
  Ref<Object> _spBackground;
  bool _bSelected = false;
};

/// Shows the level of a troop as stripes.
void ShowTroopLevel(SpriteWidget& stripes, int32_t level);

}  // namespace kx
