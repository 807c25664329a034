/*
 * Checks the terrain grid and the way finder on tiny maps built by hand. Model makes a tile of 64
 * squares, and the fixture lays two such tiles into a map two cells wide; a TerrainGrid is then
 * made from the map and the tiles and asked what lies at a place. The way finder's tests draw
 * their maps as rows of letters instead, which WaysOver turns into tiles, a grid and a speed for
 * each ground. Map and tiles have to be filled before the grid is made from them.
 */
#include "battlefield/map/data/TerrainGrid.hpp"

#include <gtest/gtest.h>

#include "battlefield/map/data/MapDataSet.hpp"
#include "battlefield/map/data/TerrainTileSet.hpp"
#include "battlefield/map/data/WayFinder.hpp"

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
  // A square is 8 units wide and a cell 64, so square 12 of the first cell (column 4, row 1) spans
  // 32 to 40 by 8 to 16. Lower edges belong to a square and upper ones do not: 39.9 is still
  // forest, 40 is open, and 128 is already off the map. 100, 100 falls into the cell with the
  // unknown tile 9, which counts as open.
  const std::tuple<float, float, uint8_t> places[] = {
      {32, 8, TerrainType::FOREST},  {39.9f, 15.9f, TerrainType::FOREST}, {40, 8, TerrainType::OPEN},
      {64, 0, TerrainType::RIVER},   {100, 100, TerrainType::OPEN},       {-0.1f, 8, TerrainType::OUTSIDE},
      {8, 128, TerrainType::OUTSIDE}};
  for (const auto& [x, y, type] : places) EXPECT_EQ(grid.Find(x, y), type) << x << ", " << y;
}

TEST_F(TerrainGridTest, RoadsLieOnLandAlone) {
  // The first leg crosses forest at 36, river at 68 and open land at 100, and only the river stays
  // as it was. The far point at 1e30 must not upset the drawing of the part on the map.
  map._road.pathMap.Add({1, 2}, {{{0, 8}, {120, 8}, {1e30f, 8}}});
  TerrainGrid grid(map, tiles);
  grid.AddRoads(map);
  EXPECT_EQ(grid.Find(36, 8), TerrainType::ROAD);
  EXPECT_EQ(grid.Find(68, 8), TerrainType::RIVER);
  EXPECT_EQ(grid.Find(100, 8), TerrainType::ROAD);
  EXPECT_EQ(grid.Find(100, 24), TerrainType::OPEN);
}

TEST_F(TerrainGridTest, RefusesMapsThatLackCells) {
  // The map has four cells. -1 needs a check of its own, as its square is 1; 3 would need nine
  // cells; and the square of 0x40000 is 2 to the 36th, whose lower 32 bits are zero.
  for (const int32_t width : {-1, 3, 0x40000}) {
    map._map._width = width;
    EXPECT_THROW(TerrainGrid(map, tiles), std::invalid_argument) << width;
  }
}

/// Of cells drawn as "." open, "f" forest, "#" sea, the northern row first.
WayFinder WaysOver(const std::vector<std::string>& rows) {
  TerrainTileSet tiles;
  MapDataSet map;
  map._map._width = static_cast<int32_t>(rows.size());
  for (const auto& [letter, type] :
       {std::pair('.', TerrainType::OPEN), {'f', TerrainType::FOREST}, {'#', TerrainType::SEA}}) {
    TerrainModel model = Model(letter, {});
    for (int32_t& square : model._cells[0]._grid) square = type;
    tiles._tiles.Add(letter, model);
  }
  // Cells run from south to north while the drawing starts in the north, so the rows are taken
  // backwards. The width is the number of rows, so a drawing has to be square.
  for (auto row = rows.rbegin(); row != rows.rend(); ++row) {
    for (const char letter : *row) map._map._cells.Add({static_cast<uint8_t>(letter), 0});
  }
  // Sea keeps speed 0, which bars it; forest takes four times as long as open ground.
  WayFinder::Speeds speeds = {};
  speeds[TerrainType::OPEN] = 1;
  speeds[TerrainType::FOREST] = 0.25f;
  return {std::make_shared<TerrainGrid>(map, tiles), speeds};
}
std::vector<Vec2> FindWay(const std::vector<std::string>& rows, const Vec2& from, const Vec2& to) {
  return WaysOver(rows).Find(from, to);
}

TEST(WayFinder, GoesStraightWhereItCanAndRoundWhereItMust) {
  const Vec2 west = {30, 30}, east = {226, 34};
  const auto turns = [&](const std::vector<std::string>& rows) {
    const std::vector<Vec2> way = FindWay(rows, west, east);
    EXPECT_TRUE(way.empty() || (way.back().x == east.x && way.back().y == east.y));
    return way.size();
  };
  EXPECT_EQ(turns({"....", "....", "....", "...."}), 1u);
  // The last cell of the southern row holds the goal, and with sea there no way is left.
  EXPECT_EQ(turns({"....", "....", "....", "...#"}), 0u);
  EXPECT_EQ(turns({".##.", ".##.", ".##.", ".##."}), 0u);
  EXPECT_EQ(turns({"ffff", "ffff", "ffff", "ffff"}), 1u);  // slow, but there is nothing better
  // Sea or forest fills x 64 to 192 up to y 128. Straight through the forest would cost about 68 +
  // 128 * 4 = 580, the way round its northern corners about 332, so both maps lead north. The way
  // leaves out its start: two turns and the goal make three points.
  for (const std::vector<std::string>& rows :
       {std::vector<std::string>{"....", "....", ".##.", ".##."}, {"....", "....", ".ff.", ".ff."}}) {
    const std::vector<Vec2> way = FindWay(rows, west, east);
    ASSERT_GE(way.size(), 3u);
    EXPECT_LE(way.size(), 5u);
    EXPECT_GT(way[1].y, 128);
  }
}

TEST(WayFinder, GoesRoundPerilsUnlessThatTakesMuchLonger) {
  const WayFinder field = WaysOver(std::vector<std::string>(10, ".........."));
  const Vec2 west = {30, 300}, east = {610, 310};
  const auto leadsThrough = [&](const Peril& peril) {
    // The way does not contain its start, so the first stretch is measured from here. Were the way
    // empty, `at` would stay in the west and the check of the goal would fail.
    Vec2 at = west;
    bool isOnWay = false;
    for (const Vec2& next : field.Find(west, east, {&peril, 1})) {
      isOnWay |= peril.IsOnWay(at, next, 0.85f);
      at = next;
    }
    EXPECT_TRUE(at.x == east.x && at.y == east.y);
    return isOnWay;
  };
  EXPECT_FALSE(leadsThrough({{320, 280}, 150}));
  EXPECT_TRUE(leadsThrough({{320, 300}, 400})) << "nothing leads round it";
}

TEST(WayFinder, KnowsWhatWaterKeepsApart) {
  const Vec2 west = {30, 30}, east = {226, 34}, sea = {100, 34}, outside = {-1, 10};
  const WayFinder island = WaysOver({".##.", ".##.", ".##.", ".##."});
  EXPECT_TRUE(island.AreApart(west, east));
  EXPECT_FALSE(island.AreApart(west, {30, 226}));
  EXPECT_FALSE(island.AreApart(west, sea) || island.AreApart(outside, east)) << "nobody stands there";
  // One open row in the north joins the two shores.
  EXPECT_FALSE(WaysOver({"....", ".##.", ".##.", ".##."}).AreApart(west, east));
}

TEST(WayFinder, StaysOnTheMap) {
  const std::vector<std::string> rows = {"..", ".."};
  const float nan = std::numeric_limits<float>::quiet_NaN();
  EXPECT_TRUE(FindWay(rows, {10, 10}, {-1, 10}).empty());
  EXPECT_TRUE(FindWay(rows, {10, 128}, {10, 10}).empty());
  EXPECT_TRUE(FindWay(rows, {10, 10}, {1e30f, 10}).empty());
  EXPECT_EQ(FindWay(rows, {10, 10}, {10, 10}).size(), 1u);
  // Nothing is expected but that the calls come back. NaN compares false with every number, so it
  // slips through range checks that look for values too small or too large.
  FindWay(rows, {nan, 10}, {10, nan});
}

}  // namespace
}  // namespace kx::path
