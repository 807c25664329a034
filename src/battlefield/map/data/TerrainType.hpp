#pragma once

#include <cstdint>

namespace kx::path {

/// Kinds of ground. The squares of terrain models, "path_passability.csv" and "tmap_terrain_effect" number them so.
struct TerrainType {
  static constexpr uint8_t OPEN = 1;
  static constexpr uint8_t FOREST = 2;
  static constexpr uint8_t HILLS = 3;
  static constexpr uint8_t MOUNTAINS = 4;
  static constexpr uint8_t RIVER = 5;
  static constexpr uint8_t MARSH = 6;
  static constexpr uint8_t SNOW = 7;
  static constexpr uint8_t ROAD = 8;
  static constexpr uint8_t TOWN = 9;
  static constexpr uint8_t COAST = 10;    ///< water that ships can land from
  static constexpr uint8_t OUTSIDE = 11;  ///< of the map
  static constexpr uint8_t SEA = 12;

  static constexpr bool IsWater(uint8_t type) { return type == RIVER || type == COAST || type == SEA; }
};

}  // namespace kx::path
