#pragma once

#include "app/kx.hpp"

namespace kx {

class Actor;

/// How fast an army type is on the ground at a place, where 1 is as fast as on the table's first kind of ground.
float GetTerrainFactor(int32_t armyType, Vec2 logicPos);

/// The seconds that a troop takes for a straight way. `vBuffFactor` is what effects make of its weapon's speed.
float GetMoveTime(const Actor& troop, Vec2 curPos, Vec2 destPos, float vBuffFactor, bool onRoad);

/// An estimate for the rest of its march; 0 when it stands.
float SecondsToArrive(const Actor& troop);

}  // namespace kx
