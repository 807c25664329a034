/*
 * Holds the current map and answers questions about its ground from logic positions. A position is
 * turned into a block, the block into a map cell, and that cell into the cell of a terrain model,
 * which has the finer squares. Models and the passability tables are loaded on first use and
 * outlast a change of map, while the building slots found so far are dropped with it. ChangeMap
 * has to supply a map before most position queries, since they throw without one.
 */
#include "battlefield/map/TerrainDatabase.hpp"

#include <algorithm>
#include <optional>
#include <random>

#include "base/text.hpp"
#include "battlefield/map/Common.hpp"
#include "battlefield/map/data/KeyPoint.hpp"
#include "battlefield/map/data/TerrainType.hpp"
#include "protocol/common.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {
namespace {

using path::KeyPoint;
using path::TerrainType;

struct Known {
  std::shared_ptr<const path::MapDataSet> map;
  std::optional<path::TerrainTileSet> tiles;
  uint8_t seaId = 0;
  std::optional<TerrainDatabase::Pairs> passability;
  // The pointers lead into the current map's data and are valid only as long as it is.
  std::map<std::pair<int64_t, int32_t>, const TerrainDatabase::Slots*> slots;  ///< of this map, by centre building
};

Known& TheKnown() {
  static Known& known = PerWorld<Known>();
  return known;
}

Asset MapAsset(const std::string& name) {
  Asset asset = ResourceLoader::LoadFromKernelBundle("Map", name);
  if (!asset) throw std::runtime_error("there is no " + name);
  return asset;
}

void LoadModelsAndSeaId() {
  Known& known = TheKnown();
  // Also ends the recursion: GetModelByName below comes back here through TerrainModels, so
  // `tiles` must be set before it is called. If loading throws, `tiles` stays empty and the next
  // call tries again.
  if (known.tiles) return;
  known.tiles = Decode<path::TerrainTileSet>(AsBytes(MapAsset("tiles.bytes").Bytes()));
  if (const auto* sea = TerrainDatabase::GetModelByName("Ter_sea")) known.seaId = sea->_id;
}

/// None off the map.
std::optional<path::Vec2Int> BlockAt(float x, float z) {
  const float side = static_cast<float>(TerrainDatabase::Map()._width) * Common::BASICBLOCK_SIDELEN;
  // Written as a negation so that NaN is refused too. The far edge is outside, as it would give a
  // block one past the last. The map is taken as square; (150, 90) gives block (2, 1).
  if (!(x >= 0 && z >= 0 && x < side && z < side)) return {};
  return path::Vec2Int{static_cast<int32_t>(x * Common::BASICBLOCK_SIDELEN_RECIPROCAL),
                       static_cast<int32_t>(z * Common::BASICBLOCK_SIDELEN_RECIPROCAL)};
}

const path::MapCell& CellOf(path::Vec2Int block) {
  const path::MapDefine& map = TerrainDatabase::Map();
  // Cells are stored row by row: block (2, 1) on a map 10 wide is cell 12. There is no range
  // check, so blocks must come from BlockAt.
  return map._cells[block.x + block.y * map._width];
}

// `_mid` selects the model and `_gid` the cell within it. Null when either is unknown.
const path::TerrainCell* ModelCellOf(path::Vec2Int block) {
  const path::MapCell& cell = CellOf(block);
  const auto* model = TerrainDatabase::TerrainModels().Find(cell._mid);
  if (!model) return nullptr;
  const auto* found = std::ranges::find(model->_cells, cell._gid, &path::TerrainCell::_id);
  return found == model->_cells.end() ? nullptr : found;
}

/// The fields of each line below the heading, up to the first empty one.
std::vector<std::vector<std::string>> ReadRecords(std::string_view table) {
  std::vector<std::vector<std::string>> records;
  // Without dropping "\r", the last field of a line would keep it and a blank line wouldn't count
  // as empty.
  const auto lines = Split(Replace(table, "\r", ""), "\n");
  for (size_t i = 1; i < lines.size() && !lines[i].empty(); ++i) records.push_back(Split(lines[i], ";"));
  return records;
}

}  // namespace

const std::shared_ptr<const path::MapDataSet>& TerrainDatabase::MapSet() { return TheKnown().map; }

const path::MapDataSet& TerrainDatabase::Current() {
  if (!MapSet()) throw std::logic_error("there is no map yet");
  return *MapSet();
}

// The width is read before `data` is moved from, and the slots are cleared before the map they
// point into is let go.
void TerrainDatabase::ChangeMap(std::shared_ptr<const path::MapDataSet> data) {
  Common::BASICBLOCK_SIDECOUNT(data ? data->_map._width : 0);
  TheKnown().slots.clear();
  TheKnown().map = std::move(data);
}

// Models.

const kxio::Map<uint8_t, path::TerrainModel>& TerrainDatabase::TerrainModels() {
  LoadModelsAndSeaId();
  return TheKnown().tiles->_tiles;
}

uint8_t TerrainDatabase::SeaId() {
  LoadModelsAndSeaId();
  return TheKnown().seaId;
}

const path::TerrainModel* TerrainDatabase::GetModelByName(std::string_view name) {
  for (const auto& [id, model] : TerrainModels()) {
    if (model._name.Get() == name) return &model;
  }
  return nullptr;
}

TerrainDatabase::Boundary TerrainDatabase::GetLocalBoundary(const path::TerrainModel& model) {
  // Starts from zeros, so the anchor is always included: cells with x from 2 to 4 give minX 0 and
  // maxX 4.
  Boundary bounds;
  for (const auto& cell : model._cells) {
    bounds = {std::min(bounds.minX, cell._x), std::max(bounds.maxX, cell._x), std::min(bounds.minY, cell._y),
              std::max(bounds.maxY, cell._y)};
  }
  return bounds;
}

// The ground.

int32_t TerrainDatabase::getPassabilityType(const Vec3& vLogicPos) {
  const auto block = BlockAt(vLogicPos.x, vLogicPos.z);
  if (!block) return TerrainType::OUTSIDE;
  const auto square = [](float length) {
    return static_cast<size_t>(length * Common::PASS_GRID_SIZE_RECIPROCAL) % Common::PASS_GRID_COUNT;
  };
  // Squares also go row by row: x 150 is square 18, or 2 within its block, and z 90 is 11, or 3,
  // which makes index 3 * 8 + 2 = 26.
  const size_t index = square(vLogicPos.z) * Common::PASS_GRID_COUNT + square(vLogicPos.x);
  const path::TerrainCell* cell = ModelCellOf(*block);
  // A block without a model cell, or with too short a grid, counts as open ground.
  return cell && index < cell->_grid.Size() ? cell->_grid[index] : TerrainType::OPEN;
}

bool TerrainDatabase::IsSea(const Vec3& vLogicPos) {
  static auto& chance = PerWorld<std::minstd_rand>();
  // Has to come first, as BlockAt throws without a map. The default distribution is an even
  // chance.
  if (!MapSet()) return std::bernoulli_distribution()(chance);
  // What falls just beyond the western or southern edge counts as on it.
  const auto onEdge = [](float length) { return length < 0 && length > -Common::BASICBLOCK_SIDELEN ? 0 : length; };
  const auto block = BlockAt(onEdge(vLogicPos.x), onEdge(vLogicPos.z));
  return block && CellOf(*block)._mid == SeaId();
}

bool TerrainDatabase::CanPass(int32_t weaponType, int32_t passabilityType) {
  auto& allowed = TheKnown().passability;
  if (!allowed) {
    // Set before loading, so a failure isn't tried again with each call; pairs that weren't loaded
    // then count as impassable.
    allowed.emplace();
    Guard("LoadPassability", [&] {
      LoadPassability(*allowed, MapAsset("army_path.csv").Text(), MapAsset("path_passability.csv").Text());
    });
  }
  return allowed->Contains({weaponType, passabilityType});
}

TerrainDatabase::Pairs TerrainDatabase::LoadArmyPathSet(std::string_view str) {
  Pairs pairs;
  // `x` is the army type and `y` its way of moving. A line with too few fields throws.
  for (const auto& fields : ReadRecords(str)) pairs.Add({Parse(fields.at(0)), Parse(fields.at(1))});
  return pairs;
}

void TerrainDatabase::LoadPassability(Pairs& config, std::string_view armyPaths, std::string_view pathPassability) {
  // Joins the tables on the way of moving: army type 5 with way 2, and a row "2;3;1", add {5, 3}.
  // Rows whose third field isn't 1 add nothing. Pairs added before an error stay.
  Guard("LoadPassability", [&] {
    const Pairs ways = LoadArmyPathSet(armyPaths);
    for (const auto& fields : ReadRecords(pathPassability)) {
      const int32_t kind = Parse(fields.at(0));
      if (Parse(fields.at(2)) != 1) continue;
      for (const path::Vec2Int& way : ways) {
        if (way.y == kind) config.Add({way.x, Parse(fields.at(1))});
      }
    }
  });
}

const TerrainDatabase::Slots* TerrainDatabase::TryGetBuildingSlot(const MapObjId& centerId, float xPos, float Ypos) {
  // A reference into the cache, so the assignment below stores the result. Once found, slots are
  // returned by centre alone, whatever the position. A failure leaves null and is searched again
  // next time.
  const Slots*& known = TheKnown().slots[{centerId.owner, centerId.instance}];
  if (known) return known;
  const auto block = BlockAt(xPos, Ypos);
  const path::TerrainCell* cell = block ? ModelCellOf(*block) : nullptr;
  if (!cell) return nullptr;
  for (int32_t kind = KeyPoint::TYPE_CITY; kind <= KeyPoint::TYPE_ARMYBASE; ++kind) {
    // Slots are filed under the model's anchor, so the cell's offset is taken off: block (10, 7)
    // with offset (1, 2) gives x 9 and y 5. The kind is part of the code and not known here, so
    // they are tried in ascending order and the first match wins.
    const KeyPoint anchor{kind, block->y - cell->_y, block->x - cell->_x};
    if (const auto* slot = Map()._slots.Find(anchor.Code())) return known = &slot->affiliatedBuilding;
  }
  return nullptr;
}

}  // namespace kx
