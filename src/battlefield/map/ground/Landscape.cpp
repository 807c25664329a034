/*
 * Builds a country out of a map's grid of terrain and tells what lies at a place. The constructor
 * counts the squares into Spreads, stamps roads and places over them and softens most of them
 * last, so that hard borders become slopes. Cover, height and depth are then mixed from these
 * Spreads, with noise for wandering outlines, knolls and crests. Water, roads and buildings all
 * write to _levelled, by which HeightAt flattens the ground.
 */
#include "battlefield/map/ground/Landscape.hpp"

#include <algorithm>

#include "base/noise.hpp"
#include "battlefield/map/data/KeyPoint.hpp"
#include "battlefield/map/data/MapDataSet.hpp"
#include "battlefield/map/data/TerrainGrid.hpp"
#include "engine/draw/geometry.hpp"
#include "engine/space/ribbon.hpp"

namespace kx {

using namespace base::noise;
using engine::Vec2;
using engine::Vec3;

namespace {

using path::TerrainGrid;
using path::TerrainType;

constexpr int FINE = 2, COARSE = 4;  // squares on each side of a sample: for outlines, and for what changes slowly
constexpr float HILL_HEIGHT = 34, MOUNTAIN_HEIGHT = 135;
constexpr float FARTHEST = 1 << 20;  // no map reaches there

/// The next finer waves lie askew to the last, so that no direction stands out.
Vec2 Finer(Vec2 place) { return {place.x * 1.66f + place.y * 1.2f + 7.3f, place.y * 1.66f - place.x * 1.2f + 1.9f}; }

/// Sharp crests with spurs that branch off them, from 0 to about 1.
float Crests(Vec2 place, float grain) {
  constexpr float WIDEST = 420;
  Vec2 at = place / WIDEST;
  float sum = 0, part = 0.6f, above = 1;
  // Finer shrinks the waves by about 2.05, the same factor as the width here. Waves narrower than
  // 2.5 grains are skipped: a grain of 4 gives six layers, from 420 down to about 11.6, and a
  // grain of 8 gives five.
  for (float width = WIDEST; width > std::max(2.5f * grain, 10.0f); width /= 2.05f, part *= 0.46f, at = Finer(at)) {
    // The fold where the wave passes through 0 makes the sharp crest.
    const float crest = 1 - std::abs(Swell(at.x, at.y, 31));
    sum += part * above * crest * crest;
    // Finer spurs count fully on high crests, but only a quarter where the coarser wave has its
    // valley, so that valleys stay smooth.
    above = std::min(0.25f + 1.1f * crest * crest * above, 1.0f);
  }
  return sum;
}

float Knolls(Vec2 place) {
  const Vec2 wide = place / 210, narrow = Finer(wide), fine = Finer(narrow);
  return 0.55f + 0.5f * Swell(wide.x, wide.y, 21) + 0.24f * Swell(narrow.x, narrow.y, 22) +
         0.07f * Swell(fine.x, fine.y, 23);
}

/// A road through a river's cell is a bridge, with water below it.
bool IsBridge(const TerrainGrid& grid, int column, int row) {
  constexpr int REACH = 2;
  const auto isWater = [&](int right, int up) { return TerrainType::IsWater(grid.At(column + right, row + up)); };
  // The water has to go on at both sides of the road. In a road two squares wide both squares
  // pass; in one of three only the middle one does.
  return (isWater(-REACH, 0) && isWater(REACH, 0)) || (isWater(0, -REACH) && isWater(0, REACH));
}

}  // namespace

Landscape::Landscape(const path::MapDataSet& map, const path::TerrainTileSet& tiles) {
  const TerrainGrid grid(map, tiles);
  if (grid.Side() == 0) throw std::invalid_argument("a map has no cells");
  _side = static_cast<float>(grid.Side() * TerrainGrid::SQUARE);
  for (Spread* fine : {&_water, &_forest, &_marsh, &_snow, &_town})
    *fine = {grid.Side() / FINE, FINE * TerrainGrid::SQUARE};
  for (Spread* coarse : {&_upland, &_mountain, &_sea, &_levelled, &_farming}) {
    *coarse = {grid.Side() / COARSE, COARSE * TerrainGrid::SQUARE};
  }
  // Has to come before the stamps: they set samples to the full 16 bits, and a later Add would
  // wrap around to almost nothing.
  MeasureCover(grid);
  AddRoads(map);
  AddPlaces(map);

  _water.Soften(1, 1);
  _snow.Soften(3, 2);
  _town.Soften(1, 1);
  _upland.Soften(1, 2);
  // The massif starts from the softened mountains and is spread much wider, so it is high only
  // deep within a range. HeightAt uses it to lift the middle above the rim. The ocean comes from
  // the sea in the same way.
  _mountain.Soften(1, 2);
  (_massif = _mountain).Soften(4, 2);
  _sea.Soften(1, 2);
  (_ocean = _sea).Soften(6, 2);
  _levelled.Soften(1, 2);
  _farming.Soften(3, 2);
}

void Landscape::MeasureCover(const TerrainGrid& grid) {
  for (int row = 0; row < grid.Side(); ++row) {
    for (int column = 0; column < grid.Side(); ++column) {
      // A sample covers 2 by 2 squares and each gives a quarter. Add rounds down, so four of them
      // make 65532 and can't overflow.
      const auto fine = [&](Spread& spread) { spread.Add(column / FINE, row / FINE, 1.0f / (FINE * FINE)); };
      const auto coarse = [&](Spread& spread) { spread.Add(column / COARSE, row / COARSE, 1.0f / (COARSE * COARSE)); };
      // Cases fall through on purpose: the sea is water as well, and mountains are upland as well,
      // on which HeightAt relies when it returns early. Kinds that aren't listed add nothing.
      switch (grid.At(column, row)) {
        case TerrainType::SEA:
        case TerrainType::COAST:
          coarse(_sea);
          [[fallthrough]];
        case TerrainType::RIVER:
          fine(_water);
          coarse(_levelled);
          break;
        case TerrainType::ROAD:
          if (IsBridge(grid, column, row)) fine(_water);
          break;
        case TerrainType::MOUNTAINS:
          coarse(_mountain);
          [[fallthrough]];
        case TerrainType::HILLS:
          coarse(_upland);
          break;
        case TerrainType::SNOW:
          fine(_snow);
          coarse(_upland);
          break;
        case TerrainType::FOREST:
          fine(_forest);
          break;
        case TerrainType::MARSH:
          fine(_marsh);
          break;
        case TerrainType::TOWN:
          fine(_town);
          break;
      }
    }
  }
}

// Roads and places.

std::vector<Vec3> Landscape::CourseOf(const path::PathBean& road) {
  // A curve swings out where its nodes lie unevenly, so long straights get some more.
  constexpr float NODE_SPACING = 64;
  constexpr int SEGMENTS_PER_NODE = 4;
  std::vector<Vec3> nodes;
  for (const path::Vec2& point : road.v2List) {
    // Written as a negation so that NaN is caught too. One such point drops the whole road.
    if (!(std::abs(point.x) < FARTHEST && std::abs(point.y) < FARTHEST)) return {};
    const Vec3 next{point.x, 0, point.y}, last = nodes.empty() ? next : nodes.back();
    // The first point is its own predecessor and gives one node. A stretch of 150 gets two steps
    // of 75, and one shorter than 128 stays whole.
    const int steps = std::max(static_cast<int>((next - last).Length() / NODE_SPACING), 1);
    for (int i = 1; i <= steps; ++i)
      nodes.push_back(Lerp(last, next, static_cast<float>(i) / static_cast<float>(steps)));
  }
  return CurveThrough(nodes, engine::CurveEnds::Open, static_cast<int>(nodes.size()) * SEGMENTS_PER_NODE);
}

void Landscape::AddRoads(const path::MapDataSet& map) {
  constexpr float VALLEY = 42, ROADSIDE_FIELDS = 70;
  for (const auto& [ends, road] : map._road.pathMap) {
    const auto course = CourseOf(road);
    for (size_t i = 1; i < course.size(); ++i) {
      const RoadPiece& piece =
          _roads.emplace_back(Vec2{course[i - 1].x, course[i - 1].z}, Vec2{course[i].x, course[i].z});
      _levelled.Stamp(piece.to, VALLEY);
      _farming.Stamp(piece.to, ROADSIDE_FIELDS);
    }
  }
}

void Landscape::AddPlaces(const path::MapDataSet& map) {
  constexpr float BUILDING_GROUND = 150, PLOT = 33;
  for (const auto& [code, slot] : map._map._slots) {
    const Vec2 centre{static_cast<float>(slot.centerBuilding.x), static_cast<float>(slot.centerBuilding.y)};
    const int32_t kind = path::KeyPoint::FromCode(code).kind;
    const bool livesOffTheLand = kind == path::KeyPoint::TYPE_CITY || kind == path::KeyPoint::TYPE_VILLAGE;
    // Levels the ground for the main building, whatever the kind of place.
    _levelled.Stamp(centre, BUILDING_GROUND);
    for (const auto& [plot, angle] : slot.affiliatedBuilding) {
      const Vec2 middle{static_cast<float>(plot.x), static_cast<float>(plot.y)};
      _plots.push_back(middle);
      _town.Stamp(middle, PLOT);
      // A second stamp halfway to the centre joins the plot to the middle of the town.
      _town.Stamp((middle + centre) / 2, PLOT);
    }
    if (kind == path::KeyPoint::TYPE_HARBOR) DigBasin(centre, {slot.centerBuildingAngle.x, slot.centerBuildingAngle.y});
    _farming.Stamp(centre, livesOffTheLand ? 430 : 230);
  }
}

/// Brings the sea up to a harbour's quay, which stands a little inland.
void Landscape::DigBasin(Vec2 quay, Vec2 seaward) {
  constexpr float HALF_WIDTH = 38;
  // Only a direction of about unit length is taken; with a zero or NaN vector the harbour gets no
  // basin.
  if (!(std::abs(seaward.Length() - 1) < 0.1f)) return;
  // The three circles overlap and together reach from 14 to 130 units out from the quay.
  for (const float out : {52.0f, 72.0f, 92.0f}) _water.Stamp(quay + seaward * out, HALF_WIDTH);
}

float Landscape::RoadPiece::DistanceTo(Vec2 place) const {
  const Vec2 way = to - from, off = place - from;
  // The lower limit keeps a piece without length from dividing by 0; its distance is then that to
  // its start. For a piece from (0, 0) to (10, 0) and the place (13, 4), `along` is 1.3, is cut to
  // 1, and the distance is 5.
  const float along = (off.x * way.x + off.y * way.y) / std::max(way.x * way.x + way.y * way.y, 1e-4f);
  return (off - way * std::clamp(along, 0.0f, 1.0f)).Length();
}

std::vector<Landscape::RoadPiece> Landscape::RoadsNear(const engine::Rect& area, float margin) const {
  constexpr float LONGEST_PIECE = 40;
  // Only the end of a piece is tested below, so the box grows by a piece's length to catch those
  // that end outside but reach in.
  const engine::Rect around = Inset(area, -(margin + LONGEST_PIECE));
  std::vector<RoadPiece> near;
  std::ranges::copy_if(_roads, std::back_inserter(near),
                       [&](const RoadPiece& piece) { return around.Contains(piece.to); });
  return near;
}

std::vector<Vec2> Landscape::PlotsNear(const engine::Rect& area, float margin) const {
  const engine::Rect around = Inset(area, -margin);
  std::vector<Vec2> near;
  std::ranges::copy_if(_plots, std::back_inserter(near), [&](Vec2 plot) { return around.Contains(plot); });
  return near;
}

// What is where.

Landscape::Cover Landscape::CoverAt(Vec2 place) const {
  // Outlines wander a little, by less than a square, so that none runs straight.
  const Vec2 wave = place / 47;
  // All five kinds are read at the same shifted place, so that their outlines stay in step.
  const Vec2 at = place + Vec2{Swell(wave.x, wave.y, 11), Swell(wave.x + 0.5f, wave.y + 0.5f, 12)} * 7;
  return {_water.SmoothAt(at), _forest.At(at), _marsh.At(at), _snow.At(at), _town.At(at)};
}

float Landscape::HeightAt(Vec2 place, float grain) const {
  // Spares plains the costly noise and gives exactly 0, which ShapeGround tests for.
  if (_upland.At(place) == 0) return 0;
  constexpr float EDGE_SLOPE = 170;  // in which the ground comes down to the table's frame
  const float toEdge = std::min({place.x, place.y, _side - place.x, _side - place.y});
  // Falls to 0 where the ground is levelled by 0.6 or more, and at the edge of the map.
  const float freedom = Rise(0.6f, 0, _levelled.SmoothAt(place)) * Rise(0, EDGE_SLOPE, toEdge);
  float height = HILL_HEIGHT * Rise(0.05f, 1, _upland.SmoothAt(place)) * std::max(Knolls(place), 0.0f);
  if (const float mountain = _mountain.SmoothAt(place); mountain > 0) {
    // Mountains are multiplied by `freedom` here and again below, so they give way to valleys
    // sooner than hills: at one half, hills keep a half and mountains a quarter.
    height += MOUNTAIN_HEIGHT * mountain * (0.3f + 0.7f * _massif.SmoothAt(place)) * Crests(place, grain) * freedom;
  }
  return height * freedom;
}

float Landscape::DepthAt(Vec2 place) const {
  // The first part starts close to the shore, the second only farther out, where the widely
  // softened ocean rises. Rivers add to neither.
  return 0.4f * Rise(0.45f, 1, _sea.At(place)) + 0.6f * Rise(0.4f, 1, _ocean.At(place));
}

}  // namespace kx
