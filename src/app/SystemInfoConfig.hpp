#pragma once

#include "engine/core/math.hpp"

namespace kx {

/// What the game wants to know of the device.
struct SystemInfoConfig {
  /// Whether the screen has a notch.
  static bool IsiPhoneX();
  /// The room that the notch takes from the screen, in pixels; nothing without one.
  static engine::Vec2 GetiPhoneXBangsSize();
};

}  // namespace kx
