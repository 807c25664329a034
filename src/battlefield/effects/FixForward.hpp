#pragma once

#include "app/kx.hpp"

namespace kx {

/// Keeps its object facing one way in the world, however its parents turn.
class FixForward : public Component {
  COMPONENT_CLASS(FixForward);

 public:
  void FixObjectForward(const Vec3& forward) { _forward = forward; }

 private:
  void Late() override;

  Vec3 _forward{0, 0, 1};
};

}  // namespace kx
