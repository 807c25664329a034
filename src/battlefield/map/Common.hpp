#pragma once

#include <cstdint>

#include "base/per_world.hpp"
#include "ui/depths.hpp"

namespace kx {

/// Measures of battlefields, and how high panels lie. Lengths are in logic units.
class Common : public PanelDepths {
 public:
  static constexpr float PATH_HEIGHT = 0, TERRITORY_HEIGHT = 0, TERRAIN_HEIGHT = 0, SEA_HEIGHT = -3;

  // Blocks are the map's cells, pass squares what a cell's ground is made of.
  static constexpr float PASS_GRID_SIZE = 8, PASS_GRID_SIZE_RECIPROCAL = 1 / PASS_GRID_SIZE;
  static constexpr int32_t PASS_GRID_COUNT = 8;  ///< on each side of a block
  static constexpr float LOGIC_GRID_SIZE = 16, LOGIC_GRID_SIZE_RECIPROCAL = 1 / LOGIC_GRID_SIZE;
  static constexpr float LOGIC_GRID_HALFSIZE = 8, LOGIC_GRID_HALFSIZE_RECIPROCAL = 1 / LOGIC_GRID_HALFSIZE;
  static constexpr float BASICBLOCK_SIDELEN = 64, BASICBLOCK_SIDELEN_RECIPROCAL = 1 / BASICBLOCK_SIDELEN;
  static constexpr int32_t PATHREGION_SIDECOUNT = 32;  ///< regions of roads on each side of any map
  static constexpr int32_t TERRITORY_WIDTH_IN_BASICBLOCK = 1;
  static constexpr float TERRITORY_SIDELEN = 64;
  static constexpr int32_t DECOREGION_WIDTH_IN_BASICBLOCK = 8;

  static constexpr float ACTOR_Y_GROUND = 0, ACTOR_Y_AIR = 50, ACTOR_Y_NAVY = -3;
  static constexpr float ACTOR_PICK_RANGE_SCALE = 2;
  static constexpr float ACTOR_TRUN_SPEED = 45;  ///< degrees a second
  static constexpr float ACTOR_CORPSE_TIME = 5;  ///< seconds

  // The numbers of army types.
  static constexpr int32_t ACTOR_TROOP_START = 1, ACTOR_TROOP_END = 300;
  static constexpr int32_t ACTOR_TROOP_ARMY_START = 1, ACTOR_TROOP_ARMY_END = 100;
  static constexpr int32_t ACTOR_TROOP_AIR_START = 101, ACTOR_TROOP_AIR_END = 200;
  static constexpr int32_t ACTOR_TROOP_NAVY_START = 201, ACTOR_TROOP_NAVY_END = 300;
  static constexpr int32_t ACTOR_BUILD_START = 300, ACTOR_BUILD_END = 500;
  static constexpr int32_t ACTOR_BUILD_CB_START = 300, ACTOR_BUILD_CB_END = 400;    ///< centres
  static constexpr int32_t ACTOR_BUILD_SUB_START = 400, ACTOR_BUILD_SUB_END = 500;  ///< what stands around them

  /// Blocks on each side of the current map; 0 before the first one. The others follow from it.
  static int32_t BASICBLOCK_SIDECOUNT() { return _mapWidth; }
  static void BASICBLOCK_SIDECOUNT(int32_t count) {
    _mapWidth = count;
    _pathRegionScale = static_cast<float>(PATHREGION_SIDECOUNT) / static_cast<float>(count);
    _territorySideCount = count;
    _decoRegionSideCount = count / DECOREGION_WIDTH_IN_BASICBLOCK + 1;
  }
  static float PATHREGION_BASICSCALE() { return _pathRegionScale; }  ///< regions of roads for one block
  static int32_t TERRITORY_SIDECOUNT() { return _territorySideCount; }
  static int32_t DECOREGION_SIDECOUNT() { return _decoRegionSideCount; }

 private:
  static inline auto& _mapWidth = base::PerWorld<int32_t>();
  static inline auto& _pathRegionScale = base::PerWorld<float>();
  static inline auto& _territorySideCount = base::PerWorld<int32_t>();
  static inline auto& _decoRegionSideCount = base::PerWorld<int32_t>();
};

}  // namespace kx
