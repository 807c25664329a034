#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// A VIP level and the way to the next one: the piece `VipProgress`.
class VipProgress : public Component {
  COMPONENT_CLASS(VipProgress);

 public:
  /// `points` is what the role has paid in all.
  void Show(int32_t level, double points);

 private:
  Ref<Label> _lbCurLevel, _lbNextLevel, _lbProcess, _tip;
  Ref<Slider> _slider;
};

}  // namespace kx
