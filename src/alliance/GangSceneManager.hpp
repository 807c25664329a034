#pragma once

#include "base/delegate.hpp"

namespace kx {

/// The alliance's base, which can take the lobby's place on the screen.
struct GangSceneManager {
  static inline base::Event<> OnEnter, OnLeave;
};

}  // namespace kx
