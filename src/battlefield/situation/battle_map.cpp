/*
 * Finds the current battlefield's picture by the name in its table entry and converts logic
 * positions to places on it.
 */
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

Vec3 PlaceOnBattleMap(const Vector2D& logic, float width) {
  // One scale from the width serves both axes, which keeps proportions: with a map 2000 logic
  // units wide and a picture 500 wide, (400, 800) lands on (100, 200).
  const float scale = width / static_cast<float>(TerrainDatabase::Map()._width * CELL_SIDE);
  return {logic.x * scale, logic.y * scale, 0};
}

}  // namespace kx
