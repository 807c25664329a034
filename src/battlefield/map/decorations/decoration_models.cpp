/*
 * Finds the shared model of a decoration and sets copies of it on the terrain.
 */
#include "battlefield/map/decorations/decoration_models.hpp"

#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/map/TerrainLoader.hpp"
#include "config/battlefield.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {

Ref<Object> FindDecorationModel(int32_t id) {
  if (const auto* row = ResourceLoader::ConfigSets()._configDecoration.Get(id)) {
    return ResourceLoader::GetSharedBattleAsset(row->decName.Stored());
  }
  Log::Error("Can't find decoration model of {}", id);
  return {};
}

void PlaceDecoration(Object& decoration, const Object& model, const path::Vec2& pos, const path::Vec2& angle) {
  // Map positions are flat: their y is the z of the logic space, and the height comes from the
  // terrain.
  decoration.SetPosition(TerrainCamera::LogicPosToWorldPos({pos.x, TerrainLoader::HeightAt(pos.x, pos.y), pos.y}));
  // A zero vector has no direction to look in.
  decoration.SetRotation(angle.x == 0 && angle.y == 0 ? model.Rotation() : Quaternion::Look({angle.x, 0, angle.y}));
}

}  // namespace kx
