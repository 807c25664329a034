#pragma once

#include "app/kx.hpp"
#include "battlefield/map/data/MapDataSet.hpp"

namespace kx {

/// The template for a row of the decorations' table. A missing one is logged.
Ref<Object> FindDecorationModel(int32_t id);
/// Stands a copy of `model` on the ground. Without a direction it faces as its model does.
void PlaceDecoration(Object& decoration, const Object& model, const path::Vec2& pos, const path::Vec2& angle);

}  // namespace kx
