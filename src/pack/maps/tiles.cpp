/*
 * Paints the terrain models once per process and finds their numbers again for whoever lays a map.
 * The constructor runs four steps, for meetings of corners, blocks, sites and bridges. Each hands
 * painting functions to Add, which samples them square by square, puts the model into the shared
 * set and gives back its number. The steps keep these numbers in maps of their own, from which the
 * Find methods answer.
 */
#include "pack/maps/tiles.hpp"

#include <algorithm>
#include <set>
#include <stdexcept>

#include <fmt/format.h>

#include "base/noise.hpp"
#include "battlefield/map/data/KeyPoint.hpp"
#include "battlefield/map/data/TerrainType.hpp"

namespace pack {

using namespace base::noise;

namespace {

using kx::path::KeyPoint;
using kx::path::TerrainType;

constexpr int SQUARES = 8;  ///< on each side of a cell

/// Kinds of ground that corners can have, and the letters that stand for them in the names of models.
constexpr std::pair<uint8_t, char> GROUND[] = {
    {TerrainType::SEA, 's'},   {TerrainType::RIVER, 'r'},     {TerrainType::OPEN, 'o'},  {TerrainType::FOREST, 'f'},
    {TerrainType::HILLS, 'h'}, {TerrainType::MOUNTAINS, 'm'}, {TerrainType::MARSH, 'w'}, {TerrainType::SNOW, 'c'}};

/// What may lie side by side. Everything else has open ground or hills in between.
constexpr std::pair<uint8_t, uint8_t> NEIGHBOURS[] = {
    {TerrainType::OPEN, TerrainType::FOREST},  {TerrainType::OPEN, TerrainType::HILLS},
    {TerrainType::OPEN, TerrainType::MARSH},   {TerrainType::OPEN, TerrainType::SNOW},
    {TerrainType::HILLS, TerrainType::SEA},    {TerrainType::HILLS, TerrainType::MOUNTAINS},
    {TerrainType::HILLS, TerrainType::FOREST}, {TerrainType::HILLS, TerrainType::SNOW}};

// True for corners of one kind, for open ground and water in any mixture, and for exactly one pair
// of NEIGHBOURS. Open ground, hills and forest in one cell fail, though each two of them are
// listed.
bool MayMeet(const Corners& corners) {
  const std::set<uint8_t> types(corners.begin(), corners.end());
  if (types.size() == 1) return true;
  // Rivers come to the sea in any way.
  const auto isOpenOrWater = [](uint8_t type) { return type == TerrainType::OPEN || TerrainType::IsWater(type); };
  if (std::ranges::all_of(types, isOpenOrWater)) return true;
  return types.size() == 2 && std::ranges::any_of(NEIGHBOURS, [&](const auto& pair) {
           return types.contains(pair.first) && types.contains(pair.second);
         });
}

/// Small differences that make the ground of one kind less even: a copse, a clearing, a pond.
uint8_t Speckle(uint8_t type, float x, float y, uint32_t seed) {
  const float chance = Rough(x * 4, y * 4, seed, 2);
  switch (type) {
    case TerrainType::OPEN:
      return chance > 0.83f ? TerrainType::FOREST : type;
    case TerrainType::FOREST:
      return chance > 0.82f ? TerrainType::OPEN : type;
    case TerrainType::HILLS:
      return chance > 0.80f ? TerrainType::FOREST : type;
    case TerrainType::MARSH:
      return chance > 0.80f ? TerrainType::OPEN : type;
    default:
      return type;
  }
}

/// The kind of ground at a place in a cell, x and y from 0 to 1, between corners of several kinds.
uint8_t Blend(const Corners& corners, float x, float y, int variant) {
  // A corner counts for more the nearer it is, and corners of one kind add up. With open ground in
  // the south and hills in the north, x = 0.5 and y = 0.25 give open 0.375 + 0.375 = 0.75 and
  // hills 0.25.
  const float parts[] = {(1 - x) * (1 - y), x * (1 - y), (1 - x) * y, x * y};
  // Types index this array, so the kinds in GROUND must have numbers below 16.
  float weights[16] = {};
  for (int i = 0; i < 4; ++i) weights[corners[i]] += parts[i];
  // Borders wander inside of a cell, but meet those of the next one at its edge.
  const float freedom = std::min(1.0f, 4 * std::min({x, 1 - x, y, 1 - y}));
  constexpr float BAYS[] = {0.34f, -0.34f, 0.12f, -0.16f};
  // The kind with the highest number gains or loses ground, by up to 0.34 well inside the cell and
  // by nothing at its edge.
  weights[*std::ranges::max_element(corners)] += freedom * BAYS[variant % std::size(BAYS)];
  for (int type = 0; type < 16; ++type) {
    if (weights[type] > 0) weights[type] += freedom * 0.5f * (Waves(x * 3, y * 3, variant * 16 + type) - 0.5f);
  }
  // Rivers are narrower than the cell between their banks.
  if (weights[TerrainType::RIVER] < 1) weights[TerrainType::RIVER] -= 0.2f;
  // On a tie the lower type number wins. Between sea and open ground, sea that wins with 0.7
  // becomes COAST, and with 0.9 it stays SEA.
  const float* best = std::ranges::max_element(weights);
  const auto type = static_cast<uint8_t>(best - weights);
  return type == TerrainType::SEA && *best < 0.8f ? TerrainType::COAST : type;
}

bool IsEven(const Corners& corners) { return std::ranges::count(corners, corners[0]) == 4; }

/// There are more of those that would be noticed.
int CountVariants(const Corners& corners) {
  if (IsEven(corners)) return TerrainType::IsWater(corners[0]) ? 1 : 2;
  const auto isHalf = [&](uint8_t type) { return std::ranges::count(corners, type) == 2; };
  const bool isShore = isHalf(TerrainType::OPEN) && (isHalf(TerrainType::SEA) || isHalf(TerrainType::RIVER));
  // A shore needs its two open corners on one side of the cell. {OPEN, SEA, OPEN, SEA} has three
  // variants; in {OPEN, SEA, SEA, OPEN} the kinds lie crosswise and there is one.
  return isShore && corners[0] != corners[3] && corners[1] != corners[2] ? 3 : 1;
}

std::string NameOf(const Corners& corners, int variant) {
  // These are known to the client: the sea, and the ground where a model is missing.
  if (IsEven(corners) && corners[0] == TerrainType::SEA) return "Ter_sea";
  if (IsEven(corners) && corners[0] == TerrainType::OPEN) return fmt::format("Ter_caodi_{:02}", variant);
  std::string letters;
  for (const uint8_t type : corners) {
    // The search counts on each corner being a kind of GROUND, as AddMeetings makes them. {OPEN,
    // SEA, OPEN, SEA} as variant 2 becomes Ter_osos_02.
    letters += std::ranges::find(GROUND, type, &std::pair<uint8_t, char>::first)->second;
  }
  return fmt::format("Ter_{}_{:02}", letters, variant);
}

}  // namespace

const Tiles& Tiles::All() {
  static const Tiles tiles;
  return tiles;
}

// Numbers are given in the order of these calls. Another order renumbers the models, and maps laid
// before would name the wrong ones.
Tiles::Tiles() {
  AddMeetings();
  AddBlocks();
  AddSites();
  AddBridges();
}

/// A model of size × size cells. `paint` gives the ground at a place, counted in cells.
uint8_t Tiles::Add(const std::string& name, int size, const std::function<uint8_t(float x, float y)>& paint) {
  // Numbers begin at 1, so that FindBlock can say 0 for no model. They are scarce: a new pair of
  // dry kinds in NEIGHBOURS takes 14 of the 255, the 16 ways to fill four corners less the two
  // even ones.
  const size_t id = _set._tiles.Size() + 1;
  if (id > 0xFF) throw std::length_error("there are more terrain models than a map can name");
  kx::path::TerrainModel model{static_cast<uint8_t>(id), name, {}};
  for (int i = 0; i < size * size; ++i) {
    kx::path::TerrainCell cell{model._id, static_cast<uint8_t>(i), i % size, i / size, {}};
    for (int square = 0; square < SQUARES * SQUARES; ++square) {
      // Squares are sampled in their middle, so places in a cell run from 0.0625 to 0.9375.
      const float x = (square % SQUARES + 0.5f) / SQUARES, y = (square / SQUARES + 0.5f) / SQUARES;
      cell._grid.Add(paint(cell._x + x, cell._y + y));
    }
    model._cells.Add(std::move(cell));
  }
  _set._tiles.Add(model._id, std::move(model));
  return static_cast<uint8_t>(id);
}

void Tiles::AddMeetings() {
  constexpr int COUNT = std::size(GROUND);
  for (int i = 0; i < COUNT * COUNT * COUNT * COUNT; ++i) {
    // The digits of i to the base of COUNT choose the corners: 130 = 2 + 0 * 8 + 2 * 64 gives
    // OPEN, SEA, OPEN, SEA. As i goes into Blend too, its three variants arrive there as 131, 132
    // and 133 and take the bays -0.16, 0.34 and -0.34.
    const Corners corners = {GROUND[i % COUNT].first, GROUND[i / COUNT % COUNT].first,
                             GROUND[i / COUNT / COUNT % COUNT].first, GROUND[i / COUNT / COUNT / COUNT].first};
    if (!MayMeet(corners)) continue;
    for (int variant = 1; variant <= CountVariants(corners); ++variant) {
      _byCorners[corners].push_back(Add(NameOf(corners, variant), 1, [&](float x, float y) {
        return IsEven(corners) && variant > 1 ? Speckle(corners[0], x, y, variant) : Blend(corners, x, y, i + variant);
      }));
    }
  }
}

void Tiles::AddBlocks() {
  for (const auto& [type, letter] : GROUND) {
    // FindBlock therefore gives 0 for water.
    if (TerrainType::IsWater(type)) continue;
    for (const int size : BLOCKS) {
      _blocks[{type, size}] = Add(fmt::format("Ter_{}_{}x{}", letter, size, size), size,
                                  [&](float x, float y) { return Speckle(type, x, y, type * 8 + size); });
    }
  }
}

void Tiles::AddSites() {
  struct Site {
    int32_t kind;
    const char* name;
    float size;  ///< of the built-up ground, in cells
  };
  constexpr Site SITES[] = {{KeyPoint::TYPE_CITY, "city", 1.25f},
                            {KeyPoint::TYPE_HARBOR, "harbour", 0.8f},
                            {KeyPoint::TYPE_MINE, "mine", 0.5f},
                            {KeyPoint::TYPE_VILLAGE, "village", 0.6f},
                            {KeyPoint::TYPE_ARMYBASE, "base", 0.7f}};
  constexpr float MIDDLE = SITE / 2.0f;
  for (const auto& [kind, name, size] : SITES) {
    const auto build = [&, kind = kind, size = size](float x, float y) {
      const float distance = std::hypot(x - MIDDLE, y - MIDDLE) + 0.35f * (Waves(x * 2, y * 2, kind) - 0.5f);
      return distance < size ? TerrainType::TOWN : TerrainType::OPEN;
    };
    if (kind != KeyPoint::TYPE_HARBOR) {
      // Only harbours turn. The others are filed under NORTH, where FindSite looks whatever side
      // it is given.
      _sites[{kind, Side::NORTH}] = Add(fmt::format("Ter_{}", name), SITE, build);
      continue;
    }
    for (const Side side : {Side::NORTH, Side::EAST, Side::SOUTH, Side::WEST}) {
      _sites[{kind, side}] =
          Add(fmt::format("Ter_{}_{}", name, "urdl"[static_cast<int>(side)]), SITE, [&](float x, float y) {
            // In the order of Side, the distances from each edge; the one towards the water
            // counts. Going inland, the squares at 0.0625 and 0.1875 are sea, the next two are
            // coast, and from there on `build` decides.
            const float distances[] = {SITE - y, SITE - x, y, x}, inland = distances[static_cast<int>(side)];
            return inland < 0.2f ? TerrainType::SEA : inland < 0.5f ? TerrainType::COAST : build(x, y);
          });
    }
  }
}

void Tiles::AddBridges() {
  constexpr uint8_t OPEN = TerrainType::OPEN, RIVER = TerrainType::RIVER;
  for (const bool isEastward : {true, false}) {
    for (const Bridge part : {Bridge::BEGIN, Bridge::MIDDLE, Bridge::END}) {
      // The road goes from `here` to `there`, eastward or northward. BEGIN has the bank behind it
      // and the river ahead, END the reverse, and MIDDLE has river at all corners.
      const uint8_t here = part == Bridge::BEGIN ? OPEN : RIVER, there = part == Bridge::END ? OPEN : RIVER;
      const Corners corners = isEastward ? Corners{here, there, here, there} : Corners{here, here, there, there};
      const std::string name = fmt::format("Ter_bridge_{}_{}", isEastward ? "we" : "sn", static_cast<int>(part) + 1);
      _bridges[{isEastward, part}] = Add(name, 1, [&](float x, float y) {
        const bool isOnRoad = std::abs((isEastward ? y : x) - 0.5f) < 0.125f;
        return isOnRoad ? TerrainType::ROAD : Blend(corners, x, y, 7);
      });
    }
  }
}

uint8_t Tiles::Find(const Corners& corners, uint32_t choice) const {
  // Throws std::out_of_range for corners without a model; Has tells beforehand.
  const auto& models = _byCorners.at(corners);
  return models[choice % models.size()];
}

uint8_t Tiles::FindBlock(uint8_t type, int size) const {
  const auto found = _blocks.find({type, size});
  return found == _blocks.end() ? 0 : found->second;
}

uint8_t Tiles::FindSite(int32_t kind, Side water) const {
  return _sites.at({kind, kind == KeyPoint::TYPE_HARBOR ? water : Side::NORTH});
}

uint8_t Tiles::FindBridge(bool isEastward, Bridge part) const { return _bridges.at({isEastward, part}); }

}  // namespace pack
