#pragma once

#include <memory>
#include <string_view>

#include "battlefield/map/data/MapDataSet.hpp"
#include "battlefield/map/data/TerrainTileSet.hpp"
#include "engine/core/math.hpp"

namespace kx {

namespace protocol::common {
struct MapObjId;
}

/// What is known of the ground of the current battlefield, and who can cross it.
///
///     if (TerrainDatabase::CanPass(armyType, TerrainDatabase::getPassabilityType(position))) March(position);
class TerrainDatabase {
 public:
  using Slots = kxio::Map<path::Vec2Int, path::Vec2>;  ///< places for buildings, with the way that each faces
  using Pairs = kxio::Set<path::Vec2Int>;

  /// None before the first battle.
  static const std::shared_ptr<const path::MapDataSet>& MapSet();
  static void ChangeMap(std::shared_ptr<const path::MapDataSet> data);

  // Parts of the current map. They throw when there is none.
  static const path::MapDefine& Map() { return Current()._map; }
  static const path::ClientDistributeInfo& ResDis() { return Current()._resdisClient; }
  static const path::Decorations& DecorationDis() { return Current()._decorations; }
  static const path::Subarea& SubAreaDis() { return Current()._subarea; }
  static const path::CameraTrip& CameraTripData() { return Current()._camTrip; }

  // The models that all maps are laid with. They are read when first asked for, which throws when that fails.
  static const kxio::Map<uint8_t, path::TerrainModel>& TerrainModels();
  static uint8_t SeaId();
  static const path::TerrainModel* GetModelByName(std::string_view name);
  struct Boundary {
    int32_t minX = 0, maxX = 0, minY = 0, maxY = 0;
  };
  /// How far a model's cells reach from its anchor.
  static Boundary GetLocalBoundary(const path::TerrainModel& model);

  /// A `TerrainType`.
  static int32_t getPassabilityType(const engine::Vec3& vLogicPos);
  /// Whether the whole block there is sea. Without a map, chance decides.
  static bool IsSea(const engine::Vec3& vLogicPos);
  /// `weaponType` is an army type.
  static bool CanPass(int32_t weaponType, int32_t passabilityType);
  /// Adds the army types with each kind of ground that they cross. An error in the tables is logged and ends it.
  static void LoadPassability(Pairs& config, std::string_view armyPaths, std::string_view pathPassability);
  /// The army types with the ways in which they move.
  static Pairs LoadArmyPathSet(std::string_view str);

  /// Those of the territory whose centre building stands there; null when there is none.
  static const Slots* TryGetBuildingSlot(const protocol::common::MapObjId& centerId, float xPos, float Ypos);

 private:
  static const path::MapDataSet& Current();
};

}  // namespace kx
