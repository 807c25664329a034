#pragma once

#include "protocol/common.hpp"

/// Orders that the server answers only by doing the work. Each comes with its sound and its report to analytics.
namespace kx {

void OrderConstruction(const MapObjId& centre, int32_t weaponType, const Vector2D& plot);
void OrderUpgrade(const MapObjId& building, int32_t weaponType, int32_t targetLevel);

}  // namespace kx
