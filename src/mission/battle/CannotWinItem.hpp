#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// A kind of troop that a newcomer is advised to bring.
class CannotWinItem : public Component {
  COMPONENT_CLASS(CannotWinItem);

 public:
  /// It hides for a weapon that the tables don't know.
  void Init(int32_t id, int32_t num, int32_t level);

 private:
  Ref<Label> _nameLabel, _levelLabel, _numLabel;
  Ref<TextureWidget> _icon;
};

}  // namespace kx
