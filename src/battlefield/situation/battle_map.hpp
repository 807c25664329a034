#pragma once

#include <string>

#include "app/kx.hpp"
#include "engine/draw/texture.hpp"
#include "protocol/common.hpp"

/// The picture of the whole battlefield, as the situation map and the choice of areas show it.
namespace kx {

/// Pixels on each side of the picture that the map's territories are cut out of.
constexpr int CUT_PICTURE_SIDE = 1024;
constexpr const char* SITUATION_BUNDLE = "SituationMap";

/// Its name in that package; empty where the tables don't know the battlefield.
std::string BattleMapName();
/// None where there is no such picture.
TexturePtr LoadBattleMap();

/// Where a logic position lies on a picture of this width, from its bottom left corner.
Vec3 PlaceOnBattleMap(const Vector2D& logic, float width);

}  // namespace kx
