#pragma once

#include <cstdint>

namespace kx {

/// What the panels that form and fill up troops have in common. So far only the limit of a troop's size.
class PanelTroopMain {
 public:
  /// The most units that a troop of the player's may have at his level; the largest number there is when the tables
  /// don't tell.
  static int32_t GetMaxBuildTroopValue(int32_t weaponId);
};

}  // namespace kx
