/*
 * Turns a sketch into the finished data set of a map. Land first settles where places, roads and
 * territories lie; MapMaker then writes this into the tables of the data set, in which places go
 * by the codes that its constructor computes. The cells become a terrain grid, which the later
 * steps ask about the ground: roads are rounded without running into water, the pictures leave out
 * the sea, and decorations stand where the ground suits them. Camera trips come last and need just
 * the sketch.
 */
#include "pack/maps/map_maker.hpp"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "base/noise.hpp"
#include "battlefield/map/data/KeyPoint.hpp"
#include "battlefield/map/data/TerrainGrid.hpp"
#include "config/kinds.hpp"
#include "pack/maps/land.hpp"
#include "pack/maps/tiles.hpp"

namespace pack {

using namespace base::noise;

namespace {

using kx::Kind;
using kx::path::KeyPoint;
using kx::path::TerrainType;
using kx::path::Vec2;
using kx::path::Vec2Int;

constexpr int CELL = 64;                      ///< logic units
constexpr int TOWN = CELL * Tiles::SITE / 2;  ///< from the anchor of a place to its centre
constexpr int PICTURE = 1024;                 ///< pixels on each side of the situation map
constexpr int AREA_PICTURE = 128;             ///< on each side of the map of areas
constexpr int64_t SPECIAL = 10;               ///< who owns a city that everybody wants

/// Rows of "tterrain_decoration".
enum Decoration { PINE = 1, OAK, ROCK, RUIN, WINDMILL, LIGHTHOUSE, WRECK, HAYSTACK, BRIDGE, BUOY };

// The value of the side is the index, so the order of the table has to match the enumerators of
// Side.
constexpr Point ToPoint(Side side) {
  constexpr Point WAYS[] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}};
  return WAYS[static_cast<int>(side)];
}

Vec2 ToVec2(const Point& point) { return {static_cast<float>(point.x), static_cast<float>(point.y)}; }

class MapMaker {
 public:
  // Codes are made from kind, row and column, in that order, and stand at the index of their
  // place. The other methods rely on this to get from a place in the sketch to its entries in the
  // tables.
  explicit MapMaker(const Sketch& sketch) : _sketch(sketch), _land(sketch) {
    for (size_t i = 0; i < sketch.places.size(); ++i) {
      const Point& anchor = _land.Sites()[i].anchor;
      _codes.push_back(KeyPoint{sketch.places[i].kind, anchor.y, anchor.x}.Code());
    }
  }

  // The order matters. The grid is built from the cells, and AddRoads needs it to tell land from
  // water; the roads are then entered into it before pictures and decorations look up the ground.
  // FindTerritory also reads the owners that AddCells wrote. The result is moved out at the end,
  // so a maker serves for one call.
  kx::path::MapDataSet Make() {
    AddCells();
    AddTerritories();
    _grid = kx::path::TerrainGrid(_map, Tiles::All().Set());
    AddRoads();
    _grid.AddRoads(_map);
    AddPictures();
    Decorate();
    AddTrips();
    return std::move(_map);
  }

 private:
  Point Centre(size_t place) const {
    const Point& anchor = _land.Sites()[place].anchor;
    return {anchor.x * CELL + TOWN, anchor.y * CELL + TOWN};
  }
  // Names of areas and places get this prefix, whereas AddTrip passes the bare keys of its texts.
  static std::string Key(const base::Translation& text) { return "##" + text.key; }

  void AddCells() {
    kx::path::MapDefine& define = _map._map;
    define._width = _land.Cells();
    for (const auto& [model, part] : _land.LayTiles()) define._cells.Add({model, part});
    // Row by row, as FindTerritory later indexes the owners by column + row * Cells(). On a land
    // 100 cells wide, number 205 is column 5 of row 2.
    for (int i = 0; i < _land.Cells() * _land.Cells(); ++i) {
      const auto owner = _land.OwnerOf({i % _land.Cells(), i / _land.Cells()});
      define._ters.Add(owner ? static_cast<int16_t>(*owner) : int16_t(-1));
    }
  }

  void AddTerritories() {
    for (size_t i = 0; i < _sketch.areas.size(); ++i) {
      // Areas count from 1 in the tables, because 0 stands for no area in the small picture that
      // AddPictures makes.
      const auto number = static_cast<int32_t>(i + 1);
      _map._subarea.areaDepictInfo.Add(number, {number, Key(_sketch.areas[i])});
    }
    for (size_t i = 0; i < _codes.size(); ++i) {
      const Sketch::Place& place = _sketch.places[i];
      const int32_t code = _codes[i], area = static_cast<int32_t>(place.area + 1);
      _map._map._keyPoints.Add(code);
      _map._map._neighborsMap.Add(code);
      _map._map._slots.Add(code, FindSlots(i));
      _map._subarea.subarea.Add(code, static_cast<uint8_t>(area));
      const int64_t owner = place.isSpecial ? SPECIAL : 0;
      const auto number = static_cast<int32_t>(i + 1);
      _map._subarea.terDepictInfo.Add(code, {number, Key(place.name), place.level, owner, true, place.points});
      // Starts are numbered from 1 within their area, in the order of the sketch; a new entry of
      // the map begins at 0 and is raised before use.
      if (place.isStart) _map._subarea.terCampInfo.Add(code, {code, area, ++_starts[area]});
      _map._resdisClient.info.Add(code, FindYields(i));
    }
    // Each pair comes once, so it is entered in both directions. The loop above has already added
    // an entry for each code, which At looks up here.
    for (const auto& [one, other] : _land.Neighbours()) {
      _map._map._neighborsMap.At(_codes[one]).neighbors.Add(_codes[other]);
      _map._map._neighborsMap.At(_codes[other]).neighbors.Add(_codes[one]);
    }
  }

  /// Where buildings go around the centre. How many there are, "eNumberOfBuildingPositions" tells players, too.
  kx::path::Slot FindSlots(size_t place) const {
    const Point centre = Centre(place);
    const Point water = ToPoint(_land.Sites()[place].water);
    const bool isHarbour = _sketch.places[place].kind == KeyPoint::TYPE_HARBOR;
    kx::path::Slot slot{{centre.x, centre.y}, isHarbour ? ToVec2(water) : Vec2{0, -1}, {}};
    // Adds a position by its offset from the centre, facing outward with a vector of length 1. The
    // offset (80, 27) has length 84.4 and gives about (0.95, 0.32). It must not be (0, 0), as the
    // length is a divisor.
    const auto add = [&](int right, int up) {
      const float distance = std::hypot(static_cast<float>(right), static_cast<float>(up));
      slot.affiliatedBuilding.Add({centre.x + right, centre.y + up}, {right / distance, up / distance});
    };
    constexpr int WIDE = 80, THIRD = 27, NARROW = 66;
    // A harbour gets 2 positions, a city 12 and any other place 4. A change here has to be matched
    // in the number that players are told.
    if (isHarbour) {
      for (const int side : {-WIDE, WIDE}) {
        // Swapping x and y puts both positions along the shore: with water at (0, 1) they are 80
        // to the left and right of the centre, with water at (1, 0) 80 below and above it.
        slot.affiliatedBuilding.Add({centre.x + side * water.y, centre.y + side * water.x}, ToVec2(water));
      }
    } else if (_sketch.places[place].kind != KeyPoint::TYPE_CITY) {
      for (const Point& way : {Point{1, 1}, {-1, 1}, {-1, -1}, {1, -1}}) add(way.x * NARROW, way.y * NARROW);
    } else {
      // Around the square, from the south-east.
      for (const int up : {-WIDE, -THIRD, THIRD, WIDE}) add(WIDE, up);
      // The corners already belong to the eastern and western sides, so north and south add just
      // their two inner positions and none comes twice.
      for (const int right : {THIRD, -THIRD}) add(right, WIDE);
      for (const int up : {WIDE, THIRD, -THIRD, -WIDE}) add(-WIDE, up);
      for (const int right : {-THIRD, THIRD}) add(right, -WIDE);
    }
    return slot;
  }

  /// What the sketch says, or a little of something.
  kx::path::ResourceGrowAttr FindYields(size_t place) const {
    kx::path::ResourceGrowAttr yields;
    for (const auto& [works, total] : _sketch.places[place].yields) yields.growattrs.Add({works, total});
    if (yields.growattrs.IsEmpty()) {
      constexpr std::pair<int32_t, float> FINDS[] = {
          {Kind::STEELWORKS, 900}, {Kind::OIL_WELL, 700}, {Kind::RUBBER_WORKS, 450}, {Kind::RARE_MINE, 90}};
      const Point at = Centre(place);
      // The factor is a little below 4 so that even a chance of 1 gives index 3, the last row.
      const auto& [works, usual] = FINDS[static_cast<int>(Chance(at.x, at.y, 1) * 3.99f)];
      // Between half and one and a half times the usual amount, cut down to a multiple of ten: 900
      // with a chance of 0.37 is 783 and becomes 780.
      yields.growattrs.Add({works, static_cast<int32_t>(usual * (0.5f + Chance(at.x, at.y, 2)) / 10) * 10});
    }
    return yields;
  }

  // Samples the line at gaps of no more than one square of the grid, both ends included. The added
  // 1 keeps the number of steps above zero, so two equal points don't lead to a division by zero.
  bool IsDry(const Vec2& from, const Vec2& to) const {
    const int steps = static_cast<int>(std::hypot(to.x - from.x, to.y - from.y) / kx::path::TerrainGrid::SQUARE) + 1;
    for (int step = 0; step <= steps; ++step) {
      const float part = static_cast<float>(step) / static_cast<float>(steps);
      if (TerrainType::IsWater(_grid.Find(std::lerp(from.x, to.x, part), std::lerp(from.y, to.y, part)))) return false;
    }
    return true;
  }

  void AddRoads() {
    for (const Land::Road& road : _land.Roads()) {
      // Rounded bends, but straight bridges from bank to bank.
      std::vector<Vec2> points;
      std::vector<bool> isFixed;
      const auto isBridge = [&](size_t i) {
        return _land.Bridges().contains(road.cells[i].x + road.cells[i].y * _land.Cells());
      };
      for (size_t i = 0; i < road.cells.size(); ++i) {
        const Point &cell = road.cells[i], &before = road.cells[i > 0 ? i - 1 : 0];
        if (i > 0 && isBridge(i) != isBridge(i - 1)) {
          // Halfway between the two centres, which is the border of the cells: columns 4 and 5
          // give (4 + 5 + 1) * 32 = 320 = 5 * 64. Being fixed, this point keeps the bridge
          // straight right up to the bank.
          points.push_back(ToVec2({(cell.x + before.x + 1) * CELL / 2, (cell.y + before.y + 1) * CELL / 2}));
          isFixed.push_back(true);
        }
        points.push_back(ToVec2({cell.x * CELL + CELL / 2, cell.y * CELL + CELL / 2}));
        isFixed.push_back(i == 0 || i + 1 == road.cells.size() || isBridge(i));
      }
      // Each round pulls the free points towards the middle of their neighbours: between (0, 0)
      // and (64, 64), the bend (64, 0) moves to (48, 16). The copy makes a round independent of
      // the order in which points are visited. A point stays where it is if its new place would
      // lead the road through water.
      for (int round = 0; round < 8; ++round) {
        const std::vector<Vec2> before = points;
        for (size_t i = 1; i + 1 < points.size(); ++i) {
          const Vec2 &last = before[i - 1], &here = before[i], &next = before[i + 1];
          const Vec2 rounded = {(last.x + 2 * here.x + next.x) / 4, (last.y + 2 * here.y + next.y) / 4};
          if (!isFixed[i] && IsDry(last, rounded) && IsDry(rounded, next)) points[i] = rounded;
        }
      }
      kx::path::PathBean path;
      for (size_t i = 0; i < points.size(); ++i) {
        // Straight pieces need no points in between.
        if (i > 0 && i + 1 < points.size()) {
          const Vec2 &last = path.v2List.Last(), &here = points[i], &next = points[i + 1];
          // Twice the area of the triangle from the last point kept over this one to the next. It
          // is zero on a straight line, so (96, 32) between (32, 32) and (160, 32) is dropped. The
          // first point is kept without this test, so the list has a last one here.
          const float bend = (here.x - last.x) * (next.y - last.y) - (here.y - last.y) * (next.x - last.x);
          if (std::abs(bend) < 1) continue;
        }
        path.v2List.Add(points[i]);
      }
      const Vec2Int ends = {_codes[road.from], _codes[road.to]};
      // If two roads join the same places in the same direction, the first one stays.
      if (!_map._road.pathMap.Contains(ends)) _map._road.pathMap.Add(ends, std::move(path));
    }
  }

  /// The territory at a place, counted in cells; -1: none. Its borders are softer than those of the cells.
  int FindTerritory(float x, float y) const {
    // Centres of cells lie at halves, hence the shift: x = 10.2 gives 9.7, so left is 9, the
    // columns are 8 to 11 and the weights are taken at 0.7. Beyond the edge of the land the
    // outermost cells are repeated.
    const int left = Floor(x - 0.5f), down = Floor(y - 0.5f), last = _land.Cells() - 1;
    int16_t owners[16];
    for (int i = 0; i < 16; ++i) {
      const int column = std::clamp(left - 1 + i % 4, 0, last), row = std::clamp(down - 1 + i / 4, 0, last);
      owners[i] = _map._map._ters.begin()[column + row * _land.Cells()];
    }
    // Far from borders the weights can't change the outcome, which spares most of the work inside
    // large territories and on the open sea.
    if (std::ranges::count(owners, owners[0]) == 16) return owners[0];
    const auto right = SplineWeights(x - 0.5f - static_cast<float>(left));
    const auto up = SplineWeights(y - 0.5f - static_cast<float>(down));
    int best = -1;
    float most = 0;
    for (const int16_t owner : owners) {
      float weight = 0;
      for (int i = 0; i < 16; ++i) weight += owners[i] == owner ? right[i % 4] * up[i / 4] : 0;
      // The sea is passed over, so a place wins next to it even with a small share of the weight.
      // On a tie the owner met first stays.
      if (owner < 0 || weight <= most) continue;
      most = weight;
      best = owner;
    }
    return best;
  }

  void AddPictures() {
    const float scale = static_cast<float>(_land.Cells()) / PICTURE;
    std::vector<int16_t> territories(PICTURE * PICTURE, -1);
    for (int i = 0; i < PICTURE * PICTURE; ++i) {
      const float x = (static_cast<float>(i % PICTURE) + 0.5f) * scale;
      const float y = (static_cast<float>(i / PICTURE) + 0.5f) * scale;
      // Pixels of sea and coast keep -1 even where a cell there has an owner, so the outlines
      // follow the terrain.
      const uint8_t type = _grid.Find(x * CELL, y * CELL);
      if (type != TerrainType::SEA && type != TerrainType::COAST) {
        territories[i] = static_cast<int16_t>(FindTerritory(x, y));
      }
    }
    std::vector<kx::path::SubAreaCut> cuts(_codes.size());
    constexpr int OUTLINE = 1, EDGE = 2, EDGE_WIDTH = 3;
    const auto isSame = [&](int x, int y, int territory) {
      return std::min(x, y) >= 0 && std::max(x, y) < PICTURE && territories[x + y * PICTURE] == territory;
    };
    for (int i = 0; i < PICTURE * PICTURE; ++i) {
      const int territory = territories[i], x = i % PICTURE, y = i / PICTURE;
      if (territory < 0) continue;
      // Looks at the four pixels exactly this far away in straight lines; those beyond the picture
      // count as foreign. If a territory begins at column 100 and no other border is near, column
      // 100 is outline, 101 and 102 are edge, and from 103 on the kind is 0.
      const auto isWithin = [&](int distance) {
        return isSame(x - distance, y, territory) && isSame(x + distance, y, territory) &&
               isSame(x, y - distance, territory) && isSame(x, y + distance, territory);
      };
      const int kind = !isWithin(1) ? OUTLINE : !isWithin(EDGE_WIDTH) ? EDGE : 0;
      // The code of a key point is used here to pack kind, row and column of a pixel into one
      // number.
      cuts[territory].terList.Add(KeyPoint{kind, y, x}.Code());
    }
    for (size_t i = 0; i < cuts.size(); ++i) _map._subarea.cuts.Add(_codes[i], std::move(cuts[i]));
    for (int i = 0; i < AREA_PICTURE * AREA_PICTURE; ++i) {
      constexpr int STEP = PICTURE / AREA_PICTURE;
      // Takes a pixel from the middle of each block of 8 by 8: number 130 is column 2 of row 1 and
      // reads the pixel (20, 12).
      const int x = i % AREA_PICTURE * STEP + STEP / 2, y = i / AREA_PICTURE * STEP + STEP / 2;
      const int territory = territories[x + y * PICTURE];
      _map._subarea.cutarea.Add(territory < 0 ? 0 : static_cast<uint8_t>(_sketch.places[territory].area + 1));
    }
  }

  void Put(Decoration what, float x, float y, float scale = 1, Vec2 angle = {}) {
    _map._decorations.decorations.Add({what, scale, {x, y}, angle});
  }

  void Decorate() {
    for (size_t i = 0; i < _codes.size(); ++i) {
      const Vec2 centre = ToVec2(Centre(i)), water = ToVec2(ToPoint(_land.Sites()[i].water));
      // A spot outside of the place, if the ground is right.
      const auto put = [&](Decoration what, uint32_t seed) {
        // The seed picks the direction, so things around the same place need different seeds to
        // spread out. A spot that isn't open ground is left empty, without another try.
        const float turn = Chance(Centre(i).x, Centre(i).y, seed) * 2 * std::numbers::pi_v<float>;
        const float x = centre.x + 170 * std::cos(turn), y = centre.y + 170 * std::sin(turn);
        if (_grid.Find(x, y) == TerrainType::OPEN) Put(what, x, y, 1, {std::cos(turn), std::sin(turn)});
      };
      switch (_sketch.places[i].kind) {
        case KeyPoint::TYPE_VILLAGE:
          put(WINDMILL, 10);
          for (uint32_t seed = 11; seed < 14; ++seed) put(HAYSTACK, seed);
          break;
        case KeyPoint::TYPE_HARBOR:
          // 70 along the shore and 30 towards the water: with water at (0, 1) that is 70 to the
          // right and 30 up.
          Put(LIGHTHOUSE, centre.x + 70 * water.y + 30 * water.x, centre.y + 70 * water.x + 30 * water.y);
          Put(BUOY, centre.x + 200 * water.x, centre.y + 200 * water.y);
          break;
        case KeyPoint::TYPE_ARMYBASE:
          put(RUIN, 14);
          break;
        default:
          break;
      }
    }
    for (const auto& [cell, isEastward] : _land.Bridges()) {
      // Undoes the numbering of cells by column + row * Cells() that Land uses for its keys.
      const int column = static_cast<int>(cell) % _land.Cells(), row = static_cast<int>(cell) / _land.Cells();
      const Vec2 at = ToVec2({column * CELL + CELL / 2, row * CELL + CELL / 2});
      Put(BRIDGE, at.x, at.y, 1, isEastward ? Vec2{1, 0} : Vec2{0, 1});
    }
    for (int row = 0; row < _land.Cells(); ++row) {
      for (int column = 0; column < _land.Cells(); ++column) DecorateCell(column, row);
    }
  }

  void DecorateCell(int column, int row) {
    struct Find {
      uint8_t ground;
      Decoration what;
      float chance, size;
    };
    constexpr Find FINDS[] = {{TerrainType::FOREST, PINE, 0.06f, 1}, {TerrainType::FOREST, OAK, 0.06f, 1},
                              {TerrainType::OPEN, OAK, 0.02f, 1},    {TerrainType::HILLS, ROCK, 0.03f, 1},
                              {TerrainType::HILLS, PINE, 0.03f, 1},  {TerrainType::MOUNTAINS, ROCK, 0.1f, 1.5f},
                              {TerrainType::COAST, WRECK, 0.01f, 1}};
    const float x = (static_cast<float>(column) + Chance(column, row, 20)) * CELL;
    const float y = (static_cast<float>(row) + Chance(column, row, 21)) * CELL;
    const uint8_t ground = _grid.Find(x, y);
    float chance = Chance(column, row, 22);
    // One number decides among the rows for the same ground, so a cell gets at most one thing. In
    // a forest 0.08 misses the pine at 0.06, leaves 0.02 and gives an oak; from 0.12 on nothing
    // grows. The order of rows matters just among those with the same ground.
    for (const Find& find : FINDS) {
      if (find.ground != ground) continue;
      if (chance < find.chance) return Put(find.what, x, y, find.size * (0.8f + 0.5f * Chance(column, row, 23)));
      chance -= find.chance;
    }
  }

  void AddTrips() {
    for (const Sketch::Trip& trip : _sketch.trips) {
      AddTrip(trip);
      // The copies for other ends keep the id and the texts of the trip and differ in their views
      // alone.
      for (const Point& end : trip.otherEnds) AddTrip(MovedTo(end, trip));
    }
  }

  /// The views around its end move with it, those from afar stay.
  static Sketch::Trip MovedTo(const Point& end, Sketch::Trip trip) {
    constexpr int NEAR = 8;
    // The last view marks the end, so a trip with other ends needs at least one view. If the end
    // moves from (50, 50) to (80, 20), a view of (53, 46) goes to (83, 16), while one of (60, 50)
    // is 10 away and stays.
    const Point former = trip.views.back().at;
    for (Sketch::Trip::View& view : trip.views) {
      const Point way = {view.at.x - former.x, view.at.y - former.y};
      if (std::max(std::abs(way.x), std::abs(way.y)) <= NEAR) view.at = {end.x + way.x, end.y + way.y};
    }
    return trip;
  }

  void AddTrip(const Sketch::Trip& trip) {
    const float scale = static_cast<float>(_sketch.Scale() * CELL);
    kx::path::CameraTripBean bean{trip.id, trip.caption.key, trip.lines.key, {}, 0};
    for (const Sketch::Trip::View& view : trip.views) {
      constexpr float DEGREE = std::numbers::pi_v<float> / 180;
      // The view names the point looked at, and the camera is placed back from it. With distance
      // 1000, pitch 30 and turn 90 it stands 866 to the west at a height of 500. The height is the
      // second coordinate of the position, and the angles are stored in degrees.
      const float pitch = view.pitch * DEGREE, turn = view.turn * DEGREE, back = view.distance * std::cos(pitch);
      const float x = (static_cast<float>(view.at.x) + 0.5f) * scale - back * std::sin(turn);
      const float y = (static_cast<float>(view.at.y) + 0.5f) * scale - back * std::cos(turn);
      bean.path.Add({{x, view.distance * std::sin(pitch), y}, {view.pitch, view.turn, 0}, view.seconds});
    }
    _map._camTrip.cameraTrips.Add(std::move(bean));
  }

  // Held by reference here and in Land, so the sketch has to outlive the maker.
  const Sketch& _sketch;
  const Land _land;
  std::vector<int32_t> _codes;         ///< of the places
  std::map<int32_t, int32_t> _starts;  ///< how many there are, by area
  kx::path::MapDataSet _map;
  // Empty until Make builds it from the cells; IsDry, AddPictures and the decorating methods
  // depend on that.
  kx::path::TerrainGrid _grid;
};

}  // namespace

kx::path::MapDataSet MakeMap(const Sketch& sketch) { return MapMaker(sketch).Make(); }

}  // namespace pack
