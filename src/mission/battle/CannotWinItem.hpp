#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// A kind of troop that a newcomer is advised to bring.
class CannotWinItem : public Component {
  COMPONENT_CLASS(CannotWinItem);

 public:
  /// Hides itself when the tables don't have this weapon.
  void Init(int32_t id, int32_t num, int32_t level);

 private:
  Ref<Label> _nameLabel, _levelLabel, _numLabel;
  Ref<TextureWidget> _icon;
};

}  // namespace kx
