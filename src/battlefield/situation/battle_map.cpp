#include "battlefield/situation/battle_map.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "battlefield/map/TerrainDatabase.hpp"
#include "config/battlefield.hpp"
#include "protocol/coordinates.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {

std::string BattleMapName() {
  const auto& battlefields = ResourceLoader::ConfigSets().GetConfig<path::TBattlefield>();
  const auto* battlefield = battlefields.Get(GameLobbyManager::CurrentBattlefield());
  return battlefield ? battlefield->mapMorvelName.Stored() : "";
}

TexturePtr LoadBattleMap() {
  const Asset picture = ResourceLoader::LoadFromKernelBundle(SITUATION_BUNDLE, BattleMapName());
  return picture ? picture.Texture() : nullptr;
}

/// Of a picture of this width, for one unit of the battlefield.
static float ScaleOf(float width) { return width / static_cast<float>(TerrainDatabase::Map()._width * CELL_SIDE); }

Vec3 PlaceOnBattleMap(const Vector2D& logic, float width) {
  return {logic.x * ScaleOf(width), logic.y * ScaleOf(width), 0};
}

Vector2D PlaceInBattle(const Vec3& onMap, float width) { return {onMap.x / ScaleOf(width), onMap.y / ScaleOf(width)}; }

}  // namespace kx
