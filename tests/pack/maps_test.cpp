/*
 * Makes maps from the sketches in assets/maps and checks that they can be played on: room around
 * the places, territories, roads, names and starting points. The first tests need no such file;
 * they cover the messages for faulty sketches and the set of tiles. The Maps tests run once for
 * each sketch named at the end, and their fixture carries the sketch through to a finished map and
 * a terrain grid before the test begins. The last test starts from the table of battlefields
 * instead and looks up the sketch of each.
 */
#include <filesystem>
#include <set>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "battlefield/map/data/KeyPoint.hpp"
#include "battlefield/map/data/MapDataSet.hpp"
#include "battlefield/map/data/TerrainGrid.hpp"
#include "battlefield/map/data/WayFinder.hpp"
#include "config/battlefield.hpp"
#include "config/content.hpp"
#include "engine/data/files.hpp"
#include "pack/maps/map_maker.hpp"
#include "pack/maps/tiles.hpp"
#include "pack/pack.hpp"

namespace pack {
namespace {

using kx::path::KeyPoint;
using kx::path::MapDataSet;
using kx::path::TerrainGrid;
using kx::path::TerrainType;
using kx::path::Vec2;

TEST(Sketches, TellWhereAFaultIs) {
  const std::string ground = "cells 32\n 3 ...~\n 2 ...~\n 1 ..~~\n 0 ~~~~\n", places = ground + "area A | 甲\n";
  const std::pair<std::string, std::string> cases[] = {
      {"river 1,1 2,2", "1: the file begins with the size of the map, such as: cells 96"},
      {"cells 32\n 1 ..", "2: here belongs row 0"},
      {"cells 32\n 1 ..\n 0 ...", "3: 3 characters, the map has 2"},
      {"cells 32\n 2 ...", "2: 32 cells can't be drawn with 3 rows"},
      {"cells 32\n 1 .?\n 0 ..", "2: \"?\" is no ground"},
      {ground + "village 1,1 Ford | 津", "6: before the first place belongs its area"},
      {places + "village 1,4 Ford | 津", "7: 1,4 lies outside of the ground"},
      {places + "village 1,2 Ford", "7: here belongs a name such as: Ferry town | 渡口小鎮"},
      {places + "village 1,2 Ford | 津, big", "7: \"big\" is nothing that a place has"},
      {places + "village 0,2 Ford | 津\nmine 1,3 Ford | 津", "8: Ford is there already"},
      {places + "village 0,2 Ford | 津\n\nroad Ford - Hill", "9: there is no place \"Hill\""},
      {places + "village 3,0 Ford | 津", "7: there is no room for Ford near 3,0"},
      {places + "harbour 0,3 Ford | 津", "7: there is no coast for Ford near 0,3"},
  };
  for (const auto& [text, fault] : cases) {
    // Making the map belongs to the check, since a sketch can be well formed and still have no
    // room or coast for a place.
    const auto make = [&text = text] { MakeMap(ReadSketch("maps/a.txt", "a", text)); };
    EXPECT_THAT(make, testing::ThrowsMessage<PackError>("maps/a.txt:" + fault));
  }
}

TEST(Tiles, HaveWhatClientsLookFor) {
  std::set<std::string> names;
  for (const auto& [id, model] : Tiles::All().Set()._tiles) {
    EXPECT_EQ(model._id, id);
    // insert tells whether the name is new, so two tiles with the same name fail here.
    EXPECT_TRUE(names.insert(model._name.Stored()).second) << model._name;
    for (const auto& cell : model._cells) EXPECT_EQ(cell._grid.Size(), 64u);
  }
  EXPECT_TRUE(names.contains("Ter_sea"));
  EXPECT_TRUE(names.contains("Ter_caodi_01"));
}

/// What people write in assets/maps.
class Maps : public testing::TestWithParam<std::string> {
 protected:
  bool IsDryAt(const Vec2& place) const {
    const uint8_t type = grid.Find(place.x, place.y);
    return !TerrainType::IsWater(type) && type != TerrainType::MOUNTAINS && type != TerrainType::MARSH;
  }

  // These members are initialised in the order of their declaration, and each needs the one before
  // it, so they can't be reordered. The path is relative: the tests have to run from the directory
  // that holds assets.
  const std::string file = "assets/maps/" + GetParam() + ".txt";
  const Sketch sketch = ReadSketch(file, GetParam(), engine::ReadFile(file));
  const MapDataSet map = MakeMap(sketch);
  const TerrainGrid grid{map, Tiles::All().Set()};
};

TEST_P(Maps, AreTheSameEveryTimeAndInEveryForm) {
  const kxio::Octets bytes = kxio::Encode(map);
  // Compares encoded bytes, so a difference in any encoded field or in the order of elements
  // counts.
  const auto is = [&](const MapDataSet& other) { return std::ranges::equal(kxio::Encode(other).Used(), bytes.Used()); };
  EXPECT_TRUE(is(kxio::Decode<MapDataSet>(bytes.Used())));
  EXPECT_TRUE(is(MakeMap(sketch)));
}

TEST_P(Maps, HaveRoomForTheirPlaces) {
  const kx::path::MapDefine& define = map._map;
  for (const int32_t code : define._keyPoints) {
    const KeyPoint at = KeyPoint::FromCode(code);
    const kx::path::Slot& slot = define._slots.At(code);
    // Clients find a centre's slots by the terrain model under it.
    const int32_t column = slot.centerBuilding.x / 64, row = slot.centerBuilding.y / 64;
    const auto& cell = define._cells[column + row * define._width];
    const auto& part = Tiles::All().Set()._tiles.At(cell._mid)._cells[cell._gid];
    // Stepping back by the part's place within its model must lead to the key point. For column
    // 10, the centre is at x = 10 * 64 + 96 = 736, which lies in cell 11, so the part's _x has to
    // be 1.
    EXPECT_EQ((KeyPoint{at.kind, row - part._y, column - part._x}), at);
    EXPECT_EQ(Vec2(slot.centerBuilding.x, slot.centerBuilding.y).x, at.column * 64 + 96);
    for (const auto& [place, angle] : slot.affiliatedBuilding) {
      EXPECT_TRUE(IsDryAt({static_cast<float>(place.x), static_cast<float>(place.y)})) << place.x << "," << place.y;
      EXPECT_LT(std::hypot(place.x - slot.centerBuilding.x, place.y - slot.centerBuilding.y),
                150);  // else it isn't the centre's
    }
  }
}

TEST_P(Maps, BelongToTerritoriesWhereverThereIsLand) {
  const kx::path::MapDefine& define = map._map;
  const uint8_t sea =
      define._cells.IsEmpty()
          ? 0
          : Tiles::All().Find({TerrainType::SEA, TerrainType::SEA, TerrainType::SEA, TerrainType::SEA}, 0);
  std::vector<int> sizes(define._keyPoints.Size());
  for (size_t i = 0; i < define._cells.Size(); ++i) {
    // Holds in both directions: a sea cell belongs to no territory, and any other cell belongs to
    // one. The number in _ters is an index into the key points, and sizes.at throws if it is too
    // large.
    EXPECT_EQ(define._ters[i] < 0, define._cells[i]._mid == sea) << i;
    if (define._ters[i] >= 0) ++sizes.at(define._ters[i]);
  }
  EXPECT_GE(*std::ranges::min_element(sizes), 40);
  EXPECT_LE(*std::ranges::max_element(sizes), 1500);
}

TEST_P(Maps, HaveRoadsThatVehiclesCanUse) {
  // Finds out which places are connected: each starts as a group of its own, and each road merges
  // the groups at its two ends.
  std::map<int32_t, int32_t> groups;
  for (const int32_t code : map._map._keyPoints) groups[code] = code;
  for (const auto& [ends, road] : map._road.pathMap) {
    // A road has to begin at the centre of ends.x and stop at the centre of ends.y, in this order.
    for (const auto& [code, end] : {std::pair(ends.x, road.v2List.First()), {ends.y, road.v2List.Last()}}) {
      const auto& centre = map._map._slots.At(code).centerBuilding;
      EXPECT_EQ(std::pair(end.x, end.y), std::pair(float(centre.x), float(centre.y)));
    }
    for (size_t i = 1; i < road.v2List.Size(); ++i) {
      const Vec2 &from = road.v2List[i - 1], &to = road.v2List[i];
      // Tests points at every twentieth of the segment, since both ends can be dry with water
      // between them.
      for (float part = 0; part <= 1; part += 0.05f) {
        const Vec2 at = {std::lerp(from.x, to.x, part), std::lerp(from.y, to.y, part)};
        ASSERT_TRUE(IsDryAt(at)) << at.x << ", " << at.y << ": " << int(grid.Find(at.x, at.y));
      }
    }
    // Copies, because the loop overwrites the entries that they come from.
    const int32_t one = groups[ends.x], other = groups[ends.y];
    for (auto& [code, group] : groups) group = group == one ? other : group;
  }
  // Who has no road to the others has one to a harbour.
  std::set<int32_t> starts, harbours;
  for (const auto& [code, start] : map._subarea.terCampInfo) starts.insert(groups[code]);
  for (const auto& [code, group] : groups) {
    if (KeyPoint::FromCode(code).kind == KeyPoint::TYPE_HARBOR) harbours.insert(group);
  }
  // One group of starts needs no harbour. Otherwise each group with a start needs one: starts {1,
  // 5} pass with harbours {1, 5, 9} and fail with {5}. std::ranges::includes needs sorted input,
  // which std::set gives.
  EXPECT_TRUE(starts.size() <= 1 || std::ranges::includes(harbours, starts));
}

TEST_P(Maps, LeadTrucksOverBridges) {
  // Terrain that isn't named below, water among it, stays at speed 0.
  kx::path::WayFinder::Speeds truck = {};
  truck[TerrainType::OPEN] = truck[TerrainType::FOREST] = truck[TerrainType::HILLS] = truck[TerrainType::SNOW] = 1;
  truck[TerrainType::ROAD] = truck[TerrainType::TOWN] = 1.5f;
  // A copy, because the fixture's grid is const and has to stay without the roads.
  const auto roads = std::make_shared<TerrainGrid>(grid);
  roads->AddRoads(map);
  const kx::path::WayFinder finder(roads, truck);
  const auto centre = [&](int32_t code) {
    const auto& place = map._map._slots.At(code).centerBuilding;
    return Vec2{static_cast<float>(place.x), static_cast<float>(place.y)};
  };
  for (const auto& [ends, road] : map._road.pathMap) {
    EXPECT_FALSE(finder.Find(centre(ends.x), centre(ends.y)).empty()) << ends.x << " - " << ends.y;
  }
}

TEST_P(Maps, HaveTextsForAllTheirNames) {
  std::set<std::string> keys;
  // Names in the map are stored with the leading ##, the keys of the sketch without it.
  for (const auto& text : sketch.Texts()) keys.insert("##" + text.key);
  for (const auto& [code, about] : map._subarea.terDepictInfo) {
    EXPECT_TRUE(keys.contains(about.name.Stored())) << about.name;
  }
  for (const auto& [area, about] : map._subarea.areaDepictInfo) {
    EXPECT_TRUE(keys.contains(about.name.Stored())) << about.name;
  }
  for (const auto& trip : map._camTrip.cameraTrips) {
    for (const auto& text : {trip.infoGlobal, trip.info}) {
      EXPECT_TRUE(text.IsEmpty() || keys.contains("##" + text.Stored())) << text;
    }
  }
}

// Test names may not contain a hyphen, so "gannet-strait" becomes "gannet"; "training" has none
// and stays whole. Two sketches that share their first word would clash.
INSTANTIATE_TEST_SUITE_P(All, Maps, testing::Values("training", "gannet-strait", "sorrel-plain", "three-rivers"),
                         [](const auto& info) { return std::string(info.param).substr(0, info.param.find('-')); });

// Counts the starting places in the sketch without making the map. This also reaches sketches that
// a battlefield uses but the list above doesn't name.
TEST(Battlefields, HaveMapsWithRoomForAllCommanders) {
  kx::ConfigSets tables;
  kx::ReadTables("assets/tables", tables);
  for (const auto& [id, battlefield] : tables.GetConfig<kx::path::TBattlefieldLegacy>().battlefieldMap) {
    const std::string name = battlefield.map_file.Stored(), file = "assets/maps/" + name + ".txt";
    const Sketch sketch = ReadSketch(file, name, engine::ReadFile(file));
    EXPECT_GE(std::ranges::count(sketch.places, true, &Sketch::Place::isStart), battlefield.playerLimit) << name;
  }
}

}  // namespace
}  // namespace pack
