#pragma once

#include <vector>

#include "app/kx.hpp"

namespace kx {

/// Sets off effects one after the other, each at its own anchor. Its lists run side by side.
class EffectTime_Follow : public Component {
  COMPONENT_CLASS(EffectTime_Follow);

 private:
  void Start() override { Run(SetOff()); }
  Task SetOff();

  bool followTheTarget = false;  ///< the effects stay with their anchors
  std::vector<Ref<Object>> effect;
  std::vector<float> effectTime;  ///< seconds since the one before
  std::vector<Ref<Object>> effectPosition;
  std::vector<float> scale;  ///< may be empty
};

}  // namespace kx
