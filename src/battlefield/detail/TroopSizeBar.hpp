#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// How near a troop of the player's is to the largest size that he may form: green its units, red behind them its
/// wounded. The template is the piece `TroopSize`.
class TroopSizeBar : public Component {
  COMPONENT_CLASS(TroopSizeBar);

 public:
  void UpdateLevelUpProgress(int32_t weaponId, int32_t num, int32_t woundNum);

 private:
  Ref<Slider> _green, _red;
};

}  // namespace kx
