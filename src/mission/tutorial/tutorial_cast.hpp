#pragma once

#include "protocol/common.hpp"

/// The parties, objects and missions that the tutorial's rules know by their numbers.
namespace kx::tutorial {

constexpr int64_t PLAYER = 10000, ENEMY = 30000;

constexpr MapObjId ENEMY_CENTRE{ENEMY, 10009};
constexpr MapObjId OWN_CENTRE{PLAYER, 10009};  ///< the enemy's centre, once it is captured
constexpr MapObjId ENEMY_CAMP{ENEMY, 10006};   ///< its fall brings the objects of `CAMP_HAS_FALLEN`
constexpr MapObjId OCCUPIER{PLAYER, 1021};     ///< the troop that shows the capture
constexpr MapObjId FACTORY{PLAYER, 4023};

constexpr bool IsBuildingType(int32_t weaponId) { return weaponId >= 2000 && weaponId <= 3000; }
constexpr int32_t BUILDING_LEVEL = 10;

// Missions, in their order.
constexpr int32_t DESTROY_CENTRE = 2104, CAPTURE_CENTRE = 2105, BUILD_BASE = 2108, FORM_TROOP = 2111,
                  BUILD_TOWER = 2110, USE_POLICY = 2112;
constexpr int32_t CAMP_HAS_FALLEN = 20000;

/// State words. The tutorial sets an object's state as a whole word, and mostly compares whole words.
namespace word {
constexpr int32_t IDLE = 1 << MapObjState::IDLE, MOVING = 1 << MapObjState::MOVE, FIRING = 1 << MapObjState::ATTACK,
                  DYING = 1 << MapObjState::DEAD, RUIN = 1 << MapObjState::RUIN, BUILDING = 1 << MapObjState::Buiding,
                  OCCUPYING = 1 << MapObjState::Occupying, SETTING_UP = 1 << MapObjState::Executing,
                  SET_UP = 1 << MapObjState::SpecialBehavior1;
}

}  // namespace kx::tutorial
