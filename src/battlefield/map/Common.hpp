#pragma once

#include <cstdint>

#include "base/per_world.hpp"

namespace kx {

/// Measures of battlefields, and how high their panels lie. Lengths are in logic units.
class Common {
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

  // Depths of the panels of lobby and battlefield.
  static constexpr int32_t DP_SCENE = 0, DP_SCENE_LB = 50;
  static constexpr int32_t DP_ACTOR_HEAD = 1, DP_BUFF_TEXT = 2, DP_OFFICERSKIL_BOX = 3, DP_ENTER_ICON = 4;
  static constexpr int32_t DP_PICKBOX = 5, DP_BAR_CHARACTOR = 6, DP_BAR_RESOURCE = 7, DP_BAR_XY = 8, DP_BAR_CITY = 9;
  static constexpr int32_t DP_BAR_PICKINFO = 10, DP_BAR_COMMAND = 11, DP_BAR_CHAT = 12, DP_BAR_MENU = 13,
                           DP_FRIEND = 14;
  static constexpr int32_t DP_MAIL = 15, DP_BAR_CITYLIST = 16, DP_MAP_WAITING = 17, DP_BAR_LB = 50;
  static constexpr int32_t DP_POP = 20, DP_POP_LB = 100, DP_DIALOG_BOX = 30, DP_POPUP_MENU = 59, DP_WAITING = 60;
  static constexpr int32_t DP_MSG_BOX = 61, DP_MARQUEE = 62, DP_MSG_ZONE = 63, DP_DEBUG = 200;
  static constexpr int32_t DP_LOBBY_GNAG_MENU = 2, DP_LOBBY_GAME_MAIN = 2, DP_LOBBY_CHAT = 3, DP_LOBBY_RETURN_BTN = 5;
  static constexpr int32_t DP_LOBBY_BATTLE_LIST = 7;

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
