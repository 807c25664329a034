#pragma once

#include "app/kx.hpp"

namespace kx {

/// Turns its object as long as it is shown. All of them stand alike.
class WaitingAnimation : public Component {
  COMPONENT_CLASS(WaitingAnimation);

 public:
  int32_t speed = 270;  ///< degrees a second

 private:
  void Frame() override;

  static inline auto& _angle = PerWorld<float>();
};

}  // namespace kx
