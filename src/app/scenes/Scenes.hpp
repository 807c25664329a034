#pragma once

#include "engine/core/world.hpp"

namespace kx {

/// The scenes of the game. What each begins with stands in assets/scenes: objects, and the classes of their components.
struct Scenes {
  static constexpr const char* Start = "logo";
  static constexpr const char* Lobby = "ChooseServer";
  static constexpr const char* Battle = "Tesk2";

  /// From now on the world can load them.
  static void Install(engine::World& world);
};

}  // namespace kx
