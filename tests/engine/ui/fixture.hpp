#pragma once

#include "engine/ui.hpp"
#include "tests/driver/driver.hpp"

namespace engine {

/// An empty world that shows panels from short templates.
struct UiTest : Driver {
  /// Opens a panel written here, at the middle of the screen.
  Ref<Object> Show(const std::string& xml) {
    auto panel = Object::Copy(world.Service<Templates>().Read(xml, "panel"));
    Frame();
    return panel;
  }

  World& world = Launch();
  Screen& screen = world.Service<Screen>();
};

}  // namespace engine
