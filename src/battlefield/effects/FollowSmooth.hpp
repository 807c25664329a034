#pragma once

#include "app/kx.hpp"

namespace kx {

/// Stays above or below the battlefield's camera, and eases toward its height.
class FollowSmooth : public Component {
  COMPONENT_CLASS(FollowSmooth);

 private:
  void Late() override;

  float damp = 1;  ///< the part of the gap that a frame closes, for each second it lasts
};

}  // namespace kx
