#pragma once

#include "base/delegate.hpp"
#include "base/per_world.hpp"

namespace kx {

/// The alliance's base, which can take the lobby's place on the screen.
struct GangSceneManager {
  static inline auto& OnEnter = base::PerWorld<base::Event<>>();
  static inline auto& OnLeave = base::PerWorld<base::Event<>>();
};

}  // namespace kx
