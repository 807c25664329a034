/*
 * Enters battles and checks that the land looks the way it can be crossed. The same map and tile
 * models feed a TerrainGrid, which says what lies where, and a Landscape, which gives the water,
 * heights and roads that are drawn; the tests hold these against each other and against
 * TerrainDatabase. Other tests move the camera or push server messages and then count the active
 * objects below a root of the scene. Tests that read the loaded map have to enter a battle first.
 */
#include "battlefield/map/TerrainDatabase.hpp"
#include "battlefield/map/TerrainLoader.hpp"
#include "battlefield/map/data/KeyPoint.hpp"
#include "battlefield/map/data/TerrainGrid.hpp"
#include "battlefield/map/decorations/DecorationLoader.hpp"
#include "battlefield/map/frontiers/FrontierLoader.hpp"
#include "battlefield/map/ground/Landscape.hpp"
#include "battlefield/map/ground/ground_kinds.hpp"
#include "battlefield/panels/ResourceGrowLoader.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "battlefield/shots/Projectile.hpp"
#include "protocol/ls/relation.hpp"
#include "tests/battlefield/battle.hpp"

namespace kx {
namespace {

using path::TerrainType;

struct TerrainTest : BattleTest {
  /// How many active objects of that name stand anywhere below a root of the scene.
  static size_t Count(const std::string& root, const std::string& name) {
    // The lambda gets itself as an argument, since it cannot name itself while it is being
    // defined. Names are compared by their start, so "road" also counts "road2", and the root
    // itself counts if it matches.
    const auto count = [&](const auto& self, const Object& object) -> size_t {
      size_t sum = object.IsActive() && object.name.starts_with(name);
      object.EachChild([&](const Object& child) { sum += self(self, child); });
      return sum;
    };
    return count(count, *World::Current().FindShown(root));
  }
  static Landscape TheLand() { return {*TerrainDatabase::MapSet(), {TerrainDatabase::TerrainModels()}}; }
};

TEST_F(TerrainTest, TellsWhatLiesWhere) {
  ASSERT_TRUE(EnterBattle());
  const path::TerrainGrid grid(*TerrainDatabase::MapSet(), {TerrainDatabase::TerrainModels()});
  // A slanting line of 165 places that starts just off the map. The steps are no multiples of the
  // 8-unit squares, so the places fall on different parts of them.
  for (float x = -0.5f, z = 3; x < 6200; x += 37.7f, z += 31.3f) {
    ASSERT_EQ(TerrainDatabase::getPassabilityType({x, 0, z}), grid.Find(x, z)) << x << " " << z;
    // This holds one way only: water in the grid has to be water for shots too, but shots may also
    // find water where the grid has none.
    ASSERT_TRUE(Projectile::IsOnWater({x, 0, z}) || !TerrainType::IsWater(grid.Find(x, z))) << x << " " << z;
  }
  EXPECT_EQ(TerrainDatabase::getPassabilityType({NAN, 0, 1e30f}), TerrainType::OUTSIDE);
  // The sea goes on a little past the southern edge, but not as far as 65 units.
  EXPECT_TRUE(TerrainDatabase::IsSea({3000, 0, -0.5f}));
  EXPECT_FALSE(TerrainDatabase::IsSea({3000, 0, -65}));
  EXPECT_FALSE(TerrainDatabase::IsSea(Capital()) || Projectile::IsOnWater(Capital()));
  EXPECT_TRUE(TerrainDatabase::CanPass(1, TerrainType::OPEN));
  EXPECT_FALSE(TerrainDatabase::CanPass(1, TerrainType::SEA));

  const MapObjId city{1, 1};
  const auto* slots = TerrainDatabase::TryGetBuildingSlot(city, Capital().x + 60, Capital().z - 60);
  ASSERT_TRUE(slots);
  EXPECT_EQ(slots->Size(), 12);
  // The first call asked about another place, so the same pointer here shows that a city once
  // found is answered by its id alone. ChangeMap drops that memory, even when it is handed the
  // same map.
  EXPECT_EQ(TerrainDatabase::TryGetBuildingSlot(city, 0, 0), slots);
  TerrainDatabase::ChangeMap(TerrainDatabase::MapSet());
  EXPECT_FALSE(TerrainDatabase::TryGetBuildingSlot(city, -5, 1e9f)) << "another map has other places";
}

TEST(TerrainDatabase, ReadsWhoCrossesWhatUpToAnEmptyOrBrokenLine) {
  const std::string ways = "type;kind\r\n5;2\r\n5;3\r\n\r\n6;2\r\n";
  TerrainDatabase::Pairs allowed;
  // The two tables are joined by the kind: 5 has kind 2, which crosses 7, and kind 3, which
  // crosses 9. 6;2 stands behind an empty line and 2;4;1 behind a line that lacks a field, so
  // neither is read; either would add a third pair.
  TerrainDatabase::LoadPassability(allowed, ways, "kind;ground;pass\n2;7;1\n3;9;1\n2;x;0\n2;8\n2;4;1\n");
  EXPECT_EQ(allowed.Size(), 2);
  EXPECT_TRUE(allowed.Contains({5, 7}) && allowed.Contains({5, 9}));
}

TEST_F(TerrainTest, LooksAsItCanBeCrossed) {
  ASSERT_TRUE(EnterBattle());
  const Landscape land = TheLand();
  const path::TerrainGrid grid(*TerrainDatabase::MapSet(), {TerrainDatabase::TerrainModels()});
  const auto isInHarbour = [](Vec2 place) {
    return std::ranges::any_of(TerrainDatabase::Map()._slots, [&](const auto& slot) {
      const path::Vec2Int quay = slot.second.centerBuilding;
      return path::KeyPoint::FromCode(slot.first).kind == path::KeyPoint::TYPE_HARBOR &&
             (place - Vec2{static_cast<float>(quay.x), static_cast<float>(quay.y)}).Length() < 140;
    });
  };
  // Each round looks at five by five squares, so the middle one keeps two squares away from the
  // edge. With a step of three the windows overlap and no square between them is missed.
  for (int32_t row = 2; row < grid.Side() - 2; row += 3) {
    for (int32_t column = 2; column < grid.Side() - 2; column += 3) {
      int wet = 0;
      for (int32_t i = 0; i < 25; ++i) wet += TerrainType::IsWater(grid.At(column - 2 + i % 5, row - 2 + i / 5));
      const Vec2 place{static_cast<float>(column) * 8 + 4, static_cast<float>(row) * 8 + 4};
      // Only a window that is wholly dry (0) or wholly wet (25) leaves no remainder, so mixed ones
      // are skipped here.
      if (wet % 25 != 0 || isInHarbour(place)) continue;  // a shore may lie a little off
      ASSERT_EQ(land.CoverAt(place).water > 0.5f, wet > 0) << place.x << " " << place.y;
    }
  }
  // The ground must stay low where buildings stand and where roads end; only an upper bound is
  // checked.
  for (const auto& [code, slot] : TerrainDatabase::Map()._slots) {
    for (const auto& [at, angle] : slot.affiliatedBuilding) {
      EXPECT_LT(land.HeightAt({static_cast<float>(at.x), static_cast<float>(at.y)}), 0.5f);
    }
  }
  for (const auto& road : land.RoadsNear({0, 0, land.Side(), land.Side()}, 0)) ASSERT_LT(land.HeightAt(road.to), 1);
}

TEST_F(TerrainTest, LooksAlikeHoweverContentNumbersItsGround) {
  ASSERT_TRUE(EnterBattle());
  const auto& models = TerrainDatabase::TerrainModels();
  const uint8_t sea = TerrainDatabase::SeaId();
  // For the tiles the game comes with, the translation must change nothing, square by square.
  for (const auto& [id, model] : LooksOf(models, sea)._tiles) {
    for (size_t i = 0; i < model._cells.Size(); ++i) {
      const auto& own = models.At(id)._cells[i]._grid;
      ASSERT_TRUE(std::ranges::equal(own, model._cells[i]._grid)) << model._name;
    }
  }

  // In the tile with the sea's id each square turns into sea, even 99, which by itself looks like
  // mountains.
  const auto other = LooksOf({{sea, {sea, "Ter_sea", {{._grid = {3, 99}}}}}}, sea);
  EXPECT_THAT(other._tiles.At(sea)._cells.First()._grid, testing::ElementsAre(TerrainType::SEA, TerrainType::SEA));
  EXPECT_EQ(LookOfGround(99), TerrainType::MOUNTAINS) << "nobody crosses it";
}

TEST_F(TerrainTest, HasNoSeamsBetweenPatches) {
  ASSERT_TRUE(EnterBattle());
  const Landscape land = TheLand();
  for (const PatchKey& key : {PatchKey{0, 31, 78}, {1, 15, 39}, {2, 2, 17}, {3, 3, 9}}) {
    const Image own = GroundPatch::Make(land, key, true).picture;
    const Image east = GroundPatch::Make(land, {key.level, key.column + 1, key.row}, true).picture;
    const Image north = GroundPatch::Make(land, {key.level, key.column, key.row + 1}, true).picture;
    // The last column of a picture, at index TEXELS, shows the same line of land as the first
    // column of its eastern neighbour, and its last row that of the northern one. A larger
    // difference there would be a visible seam.
    for (int i = 0; i <= GroundPatch::TEXELS; ++i) {
      ASSERT_NEAR(own.At(GroundPatch::TEXELS, i).g, east.At(0, i).g, 2) << key.level;
      ASSERT_NEAR(own.At(i, GroundPatch::TEXELS).g, north.At(i, 0).g, 2) << key.level;
    }
  }
}

TEST_F(TerrainTest, StreamsAroundTheCamera) {
  ASSERT_TRUE(EnterBattle());
  const Vec3 woods{2000, 0, 5300}, sea{3000, 0, 400};
  LookAt(woods, 1);
  // Kept to compare with the count after the camera has been away and come back.
  const size_t roads = Count("Road Root", "road");
  EXPECT_GT(roads, 0);
  EXPECT_GT(Count("Terrain", "trees"), 0);
  // Bridges may take a while to come, so they are waited for, while roads and trees have to be
  // there at once.
  EXPECT_TRUE(Wait([] { return Count("Deco Root", "bridge") > 0; }));

  ResourceGrowLoader::ShowMiscellaneous = false;
  LookAt(woods, 1);
  EXPECT_EQ(Count("Terrain", "trees"), 0);

  LookAt(sea, 0);
  EXPECT_EQ(Count("Road Root", "road"), 0);
  EXPECT_EQ(Count("Deco Root", "bridge"), 0);
  // Patches that the camera has left behind must go, or their number would grow with each move.
  EXPECT_LT(Count("Terrain", "Patch"), 120);

  LookAt(woods, 1);
  EXPECT_EQ(Count("Road Root", "road"), roads);
}

TEST_F(TerrainTest, DrawsBordersInTheColoursOfTheRelations) {
  using namespace client::protocol;
  ASSERT_TRUE(EnterBattle());
  const auto borders = [&](const char* name) {
    // Gives the borders time to be drawn anew after a message or a switch.
    Pass(2);
    return Count("Frontiers", name);
  };
  EXPECT_GT(borders("my"), 0);
  EXPECT_EQ(borders("in"), 0);

  constexpr int64_t RIVAL = 77;
  const int32_t territory = TerrainDatabase::Map()._keyPoints.Last();
  // The message replaces the whole list of holders. The player's land is not in it, so the "my"
  // borders have to go.
  Push<SynTerritoryInfo>({.ters = {{territory, RIVAL}, {-5, RIVAL}}, .gangs = {{RIVAL, -1}}, .camps = {{RIVAL, 0}}});
  EXPECT_EQ(borders("my"), 0);
  EXPECT_GT(borders("en"), 0) << "wherever the camera is";

  // The land keeps its holder; the new friendship alone moves its border from "en" to "al".
  Push<ls::protocol::relation::RelationChange>({.addfriends = {RIVAL}});
  EXPECT_EQ(borders("en"), 0);
  EXPECT_GT(borders("al"), 0);

  // Unlike the list above, this message changes a single territory.
  Push<TerritoryChanged>({.id = territory, .newOwnerId = PlayerManager::Instance()->MainPlayer()._id});
  EXPECT_EQ(borders("al"), 0);
  EXPECT_GT(borders("my"), 0);

  // The two switches are separate: the first takes away the borders by holder, the second brings
  // the "in" ones, of which there were none at the start.
  FrontierLoader::ShowNation(false);
  FrontierLoader::ShowKeyPoint(true);
  EXPECT_EQ(borders("my"), 0);
  EXPECT_GT(borders("in"), 10);
}

// The parameter is the number of the map to enter, so the test runs once for each of the four
// maps.
struct EveryMapTest : TerrainTest, testing::WithParamInterface<int32_t> {};
INSTANTIATE_TEST_SUITE_P(Terrain, EveryMapTest, testing::Values(10, 101, 102, 201));

TEST_P(EveryMapTest, CoversTheScreenInEveryLayer) {
  ASSERT_TRUE(EnterBattle(GetParam()));
  for (int32_t layer = 0; layer < 4; ++layer) {
    LookAt(Capital(), layer);
    EXPECT_GT(Count("Terrain", "ground"), 10);
    Picture(fmt::format("map-{}-layer-{}", GetParam(), layer));
  }
}

}  // namespace
}  // namespace kx
