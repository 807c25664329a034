/*
 * Builds a map of two by two cells from two hand-made tiles and checks what a TerrainGrid finds at
 * given places, how roads are laid over it and which maps it refuses. The fixture fills the tiles
 * and the map first, as each test makes its own grid from them.
 */
#include "battlefield/map/TerrainGrid.hpp"

#include <gtest/gtest.h>

#include "battlefield/map/MapDataSet.hpp"
#include "battlefield/map/TerrainTileSet.hpp"

namespace kx::path {
namespace {

/// A model of this id whose only cell has these squares, the rest being open.
TerrainModel Model(uint8_t id, std::initializer_list<std::pair<int, int32_t>> squares) {
  TerrainCell cell{id, 0, 0, 0, {}};
  for (int i = 0; i < 64; ++i) cell._grid.Add(TerrainType::OPEN);
  for (const auto& [square, type] : squares) cell._grid[square] = type;
  return {id, "", {cell}};
}

struct TerrainGridTest : testing::Test {
  TerrainGridTest() {
    tiles._tiles.Add(1, Model(1, {{12, TerrainType::FOREST}}));
    // Squares are counted row by row, eight to a row, so 0 and 8 lie one above the other: once the
    // tile stands in the second cell, they are a river at x 64 to 72, y 0 to 16.
    tiles._tiles.Add(2, Model(2, {{0, TerrainType::RIVER}, {8, TerrainType::RIVER}}));
    map._map._width = 2;
    map._map._cells = {{1, 0}, {2, 0}, {1, 5}, {9, 0}};  // the last two are unknown
  }
  TerrainTileSet tiles;
  MapDataSet map;
};

TEST_F(TerrainGridTest, LiesAsTheModelsDo) {
  const TerrainGrid grid(map, tiles);
  EXPECT_EQ(grid.Side(), 16);
  const std::tuple<float, float, uint8_t> places[] = {
      {32, 8, TerrainType::FOREST},  {39.9f, 15.9f, TerrainType::FOREST}, {40, 8, TerrainType::OPEN},
      {64, 0, TerrainType::RIVER},   {100, 100, TerrainType::OPEN},       {-0.1f, 8, TerrainType::OUTSIDE},
      {8, 128, TerrainType::OUTSIDE}};
  for (const auto& [x, y, type] : places) EXPECT_EQ(grid.Find(x, y), type) << x << ", " << y;
}

TEST_F(TerrainGridTest, RoadsLieOnLandAlone) {
  map._road.pathMap.Add({1, 2}, {{{0, 8}, {120, 8}, {1e30f, 8}}});
  TerrainGrid grid(map, tiles);
  grid.AddRoads(map);
  EXPECT_EQ(grid.Find(36, 8), TerrainType::ROAD);
  EXPECT_EQ(grid.Find(68, 8), TerrainType::RIVER);
  EXPECT_EQ(grid.Find(100, 8), TerrainType::ROAD);
  EXPECT_EQ(grid.Find(100, 24), TerrainType::OPEN);
}

TEST_F(TerrainGridTest, RefusesMapsThatLackCells) {
  // Width 3 needs nine cells and only four are there; -1 squared would pass for one cell if the
  // sign were not looked at.
  for (const int32_t width : {-1, 3, 0x40000}) {
    map._map._width = width;
    EXPECT_THROW(TerrainGrid(map, tiles), std::invalid_argument) << width;
  }
}

}  // namespace
}  // namespace kx::path
