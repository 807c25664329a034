#pragma once

#include <optional>

#include "mission/trips/panel_HandMotion.hpp"
#include "tests/driver/driver.hpp"

namespace kx {

/// Where the hand of a guide points; none while no hand is seen.
inline std::optional<Vec2> HandPixels() {
  for (const auto& root : World::Current().Roots()) {
    if (const auto hand = root->Below<panel_HandMotion>()) return engine::Driver::PixelsOf(*hand->GetObject().Parent());
  }
  return {};
}

}  // namespace kx
