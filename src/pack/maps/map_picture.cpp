/*
 * Turns the data of a map into a shaded wall map. Painter builds two coarse fields, heights from
 * the kinds of ground and distances from the shore, colours the pixels from them on several
 * threads, and then blends grid, borders, roads and places over the result. The order counts:
 * pixels need finished fields, and what comes later covers what lies below. Three measures meet
 * here: cells, logic units of which 64 make a cell, and pixels. The first two count up from the
 * south, the rows of the picture down from the north.
 */
#include "pack/maps/map_picture.hpp"

#include <algorithm>
#include <cmath>

#include "base/noise.hpp"
#include "battlefield/map/data/KeyPoint.hpp"
#include "battlefield/map/data/MapDataSet.hpp"
#include "battlefield/map/data/TerrainGrid.hpp"

namespace pack {

using namespace base::noise;

namespace {

using kx::path::KeyPoint;
using kx::path::TerrainGrid;
using kx::path::TerrainType;
using kx::path::Vec2;

constexpr Colour PAPER = Colour::Of(0xE3D9B4), FIELD = Colour::Of(0xD9CF9F);
constexpr Colour WOOD = Colour::Of(0xAFBA84), TREE = Colour::Of(0x7C8F5B);
constexpr Colour UPLAND = Colour::Of(0xCDB689), PEAK = Colour::Of(0xA39178), SNOW = Colour::Of(0xF3F1EA);
constexpr Colour MARSH = Colour::Of(0xCBD0AA), REED = Colour::Of(0x6F97A3);
constexpr Colour SHALLOWS = Colour::Of(0xA9C6C9), DEEP = Colour::Of(0x7FA5B1), SHORE = Colour::Of(0x4B6872);
constexpr Colour STREAM = Colour::Of(0x7BA3B4), BUILT = Colour::Of(0xB98A70), CONTOUR = Colour::Of(0x8F6A45);
constexpr Colour INK = Colour::Of(0x2E271D), ROAD = Colour::Of(0xF6EBC8), BORDER = Colour::Of(0x8E3B2E);
constexpr Colour HALO = Colour::Of(0xF8F2DE);

/// Numbers in a square, four for each cell of the map, with soft steps in between.
class Field {
 public:
  static constexpr int IN_CELL = 4;

  explicit Field(int side) : _side(side), _values(static_cast<size_t>(side) * side) {}

  int Side() const { return _side; }
  // Here x and y must lie within the side; the const overload clamps them, so reading past an edge
  // gives the value at the edge.
  float& At(int x, int y) { return _values[static_cast<size_t>(y) * _side + x]; }
  float At(int x, int y) const {
    return _values[static_cast<size_t>(std::clamp(y, 0, _side - 1)) * _side + std::clamp(x, 0, _side - 1)];
  }
  /// At a place counted in cells.
  float Find(float x, float y) const {
    // Values sit in the middle of quarter cells, so half a step goes off: x = 1 gives column 3.5,
    // an even mix of values 3 and 4. At x = 0 the column is -0.5, which Floor takes to -1 and the
    // const At back to 0.
    const float column = x * IN_CELL - 0.5f, row = y * IN_CELL - 0.5f;
    const int left = Floor(column), down = Floor(row);
    const float u = column - static_cast<float>(left), v = row - static_cast<float>(down);
    return Mix(Mix(At(left, down), At(left + 1, down), u), Mix(At(left, down + 1), At(left + 1, down + 1), u), v);
  }
  /// Every value becomes the mean of those around it.
  void Soften(int reach) {
    // Three means along each direction, in turn, come close to a bell curve.
    for (int pass = 0; pass < 6; ++pass) {
      // The sliding sum drops values that this pass has already overwritten, so they have to come
      // from a copy.
      const std::vector<float> before = _values;
      // `step` leads to the next value of a line, `other` to the next line. Lines share no values,
      // so threads can write them side by side.
      const size_t step = pass % 2 ? 1 : _side, other = pass % 2 ? _side : 1;
      ForRows(_side, [&](int line) {
        const auto at = [&](int i) { return before[line * other + std::clamp(i, 0, _side - 1) * step]; };
        float sum = 0;
        for (int i = -reach; i <= reach; ++i) sum += at(i);
        for (int i = 0; i < _side; ++i) {
          _values[line * other + i * step] = sum / static_cast<float>(2 * reach + 1);
          // With a reach of 3 the sum holds seven values; going on from i = 0 adds value 4 and
          // drops value -3, which the clamp reads as value 0.
          sum += at(i + reach + 1) - at(i - reach);
        }
      });
    }
  }

 private:
  int _side;
  std::vector<float> _values;
};

// Good for one picture, as Paint gives its pixels away. It keeps a reference to the map, which has
// to outlive it.
class Painter {
 public:
  Painter(const kx::path::MapDataSet& map, const kx::path::TerrainTileSet& tiles, int size)
      : _map(map),
        _grid(map, tiles),
        _cells(map._map._width),
        _unit(static_cast<float>(size) / 1024),
        _scale(static_cast<float>(_cells) / static_cast<float>(size)),
        _heights(_cells * Field::IN_CELL),
        _shores(_cells * Field::IN_CELL),
        _picture(size, size) {}

  // Raise and MeasureShores must be done before PaintPixel runs on the threads, which read both
  // fields and write rows of their own. The Draw methods work on one thread, so overlapping shapes
  // keep the order of these calls.
  Picture Paint() {
    Raise();
    MeasureShores();
    ForRows(_picture.height, [&](int row) {
      for (int column = 0; column < _picture.width; ++column) {
        _picture.pixels[row * _picture.width + column] = PaintPixel(column, row);
      }
    });
    DrawGrid();
    DrawBorders();
    DrawRoads();
    DrawPlaces();
    // A member isn't moved by a plain return; without the move the whole picture would be copied.
    return std::move(_picture);
  }

 private:
  // Takes the square in the middle of a quarter cell. Unlike At it gives the type as it is, coast
  // and road included.
  uint8_t TypeOf(int x, int y) const {
    constexpr int SQUARES = TerrainGrid::SQUARES_IN_CELL / Field::IN_CELL;
    return _grid.At(x * SQUARES + SQUARES / 2, y * SQUARES + SQUARES / 2);
  }

  /// Makes mountains and hills out of kinds of ground.
  void Raise() {
    ForRows(_heights.Side(), [&](int y) {
      for (int x = 0; x < _heights.Side(); ++x) {
        const uint8_t type = TypeOf(x, y);
        _heights.At(x, y) = type == TerrainType::MOUNTAINS ? 1.0f
                            : type == TerrainType::HILLS   ? 0.42f
                            : type == TerrainType::SNOW    ? 0.2f
                            : TerrainType::IsWater(type)   ? 0.0f
                                                           : 0.05f;
      }
    });
    // The kinds alone would make cliffs. A reach of 3 averages seven values, 1.75 cells, into
    // slopes.
    _heights.Soften(Field::IN_CELL / 2 + 1);
    ForRows(_heights.Side(), [&](int y) {
      for (int x = 0; x < _heights.Side(); ++x) {
        float& height = _heights.At(x, y);
        // Flat land has 0.05 and keeps it; the margin of 0.002 allows for rounding in Soften.
        if (height < 0.052f) continue;  // a plain
        const float column = static_cast<float>(x) / Field::IN_CELL, row = static_cast<float>(y) / Field::IN_CELL;
        // The noise is folded at its middle: 0.5 gives 1, while 0.3 and 0.7 both give 0.6. So
        // crests run where the noise crosses 0.5.
        const float ridge = 1 - std::abs(2 * Rough(column / 5, row / 5, 31, 4) - 1);
        height *= 0.45f + 0.9f * ridge * ridge + 0.25f * Rough(column / 2, row / 2, 32, 2);
      }
    });
  }

  /// How far it is from the land, in cells.
  void MeasureShores() {
    const int side = _shores.Side();
    for (int y = 0; y < side; ++y) {
      for (int x = 0; x < side; ++x) {
        const uint8_t type = TypeOf(x, y);
        // 1000 means "not reached yet" and remains if the map has no land. Rivers count as land
        // here.
        _shores.At(x, y) = type == TerrainType::SEA || type == TerrainType::COAST ? 1000.0f : 0.0f;
      }
    }
    constexpr float STRAIGHT = 1.0f / Field::IN_CELL, ASLANT = 1.41f / Field::IN_CELL;
    const auto spread = [&](int x, int y, int way) {
      float& here = _shores.At(x, y);
      const auto reach = [&](int column, int row, float step) {
        // Nothing is measured from beyond the map, so its edge is no shore.
        if (std::min(column, row) < 0 || std::max(column, row) >= side) return;
        here = std::min(here, std::as_const(_shores).At(column, row) + step);
      };
      reach(x - way, y, STRAIGHT);
      reach(x, y - way, STRAIGHT);
      reach(x - way, y - way, ASLANT);
      reach(x + way, y - way, ASLANT);
    };
    // The first sweep carries distances to the right and to higher rows, the second one back. Both
    // build on values written a moment before, so the order of places matters and the loops can't
    // go to ForRows. Sea two values to the right of land gets 0.25 + 0.25 = 0.5 cells.
    for (int i = 0; i < side * side; ++i) spread(i % side, i / side, 1);
    for (int i = side * side - 1; i >= 0; --i) spread(i % side, i / side, -1);
  }

  /// Where kinds of ground meet, a pixel is the mean of four.
  Colour PaintPixel(int column, int row) const {
    const float x = static_cast<float>(column) + 0.5f, y = static_cast<float>(row) + 0.5f;
    const Ground ground = FindGround(ToCells(x, y));
    // FindGround keeps a share of exactly 1 for ground of one kind, so this comparison holds, and
    // such a pixel is painted once instead of four times.
    if (ground.share == 1) return PaintGround(ground, x, y);
    Colour sum;
    for (int i = 0; i < 4; ++i) {
      const float right = x + (i % 2 ? 0.25f : -0.25f), down = y + (i / 2 ? 0.25f : -0.25f);
      sum = sum + PaintGround(FindGround(ToCells(right, down)), right, down);
    }
    return sum * 0.25f;
  }
  // Also turns the picture over: 96 cells on 1024 pixels make a scale of 0.09375, and y = 0
  // becomes cell 96, the north edge.
  Vec2 ToCells(float x, float y) const { return {x * _scale, static_cast<float>(_cells) - y * _scale}; }

  struct Ground {
    uint8_t type;
    float share;  ///< of the ground around; 1: all
  };
  /// What most of the ground is around a place, counted in cells, so that borders are soft lines through the squares.
  Ground FindGround(const Vec2& at) const {
    // The 4 × 4 squares around the place vote with spline weights. A place in the middle of square
    // 5 gives left = 5 and asks squares 4 to 7.
    const float column = at.x * TerrainGrid::SQUARES_IN_CELL - 0.5f, row = at.y * TerrainGrid::SQUARES_IN_CELL - 0.5f;
    const int left = Floor(column), down = Floor(row);
    uint8_t types[16];
    for (int i = 0; i < 16; ++i) types[i] = At(left - 1 + i % 4, down - 1 + i / 4);
    if (std::ranges::count(types, types[0]) == 16) return {types[0], 1};
    const auto right = SplineWeights(column - static_cast<float>(left)),
               up = SplineWeights(row - static_cast<float>(down));
    float weights[16] = {};
    // Votes are summed with the type as index. The mask keeps it within the array, so a type must
    // be below 16 to come back unchanged.
    for (int i = 0; i < 16; ++i) weights[types[i] & 15] += right[i % 4] * up[i / 4];
    const float* most = std::ranges::max_element(weights);
    // The cap keeps rounding from lifting mixed ground to 1, which PaintPixel takes for ground of
    // one kind.
    return {static_cast<uint8_t>(most - weights), std::min(*most, 0.99f)};
  }
  // Clamping carries the outermost squares on beyond the edge, where FindGround also looks. Coast
  // joins the sea and road squares join the river, so no border shows between them; DrawRoads adds
  // the roads later.
  uint8_t At(int column, int row) const {
    const uint8_t type = _grid.At(std::clamp(column, 0, _grid.Side() - 1), std::clamp(row, 0, _grid.Side() - 1));
    return type == TerrainType::COAST ? TerrainType::SEA : type == TerrainType::ROAD ? TerrainType::RIVER : type;
  }

  /// Whether the place, counted in cells, is one where a commander may begin: the town there is his to build.
  bool IsStart(const Vec2& at) const {
    constexpr float CELL = 64, TOWN = 2;
    return std::ranges::any_of(_map._subarea.terCampInfo, [&](const auto& start) {
      const auto& centre = _map._map._slots.At(start.first).centerBuilding;
      return std::hypot(static_cast<float>(centre.x) / CELL - at.x, static_cast<float>(centre.y) / CELL - at.y) < TOWN;
    });
  }

  /// How much of a pixel lies on a line or dot of this half width.
  static float Cover(float distance, float radius) { return std::clamp(radius - distance + 0.5f, 0.0f, 1.0f); }

  // Water returns early. Land gets its colour from height, then from its kind, then snow on the
  // tops, shade, and lines of height last, so shade falls on trees and reeds but not on the lines.
  Colour PaintGround(const Ground& ground, float column, float row) const {
    const auto [x, y] = ToCells(column, row);
    const float px = column / _unit, py = row / _unit;  // as if the picture had 1024
    const uint8_t type = ground.type;
    if (TerrainType::IsWater(type)) {
      // The bank is 1.1 pixels of 1024 wide, counted in squares and turned into share at 0.67 for
      // each square. `_unit * _scale` is cells / 1024 at any size of the picture, so the bank
      // keeps its proportion.
      const float bank = 0.5f + 1.1f * _unit * _scale * TerrainGrid::SQUARES_IN_CELL * 0.67f;  // the share at its end
      // The limit of 1 keeps water with nothing but its own kind around it from becoming bank.
      const bool isBank = ground.share < std::min(bank, 1.0f);
      return type == TerrainType::RIVER ? STREAM.With(SHORE, isBank ? 0.5f : 0) : isBank ? SHORE : PaintSea(x, y);
    }
    // Slopes are measured over one pixel, but at least over 0.125 cells, half the distance between
    // two values of the field.
    const float step = std::max(_scale, 0.5f / Field::IN_CELL);
    const float height = _heights.Find(x, y);
    const float east = _heights.Find(x + step, y) - height, north = _heights.Find(x, y + step) - height;

    // Relief begins at a height of 0.07, above the plains, and is 1 at 0.87. A height of 0.42
    // gives 0.4375: full UPLAND, since 2.6 times that is more than 1, and then 0.17 of PEAK.
    const float relief = std::max((height - 0.07f) / 0.8f, 0.0f);
    Colour colour = PAPER.With(FIELD, Waves(x / 2, y / 2, 41)).With(UPLAND, std::min(1.0f, relief * 2.6f));
    colour = colour.With(PEAK, std::clamp(relief * 1.3f - 0.4f, 0.0f, 1.0f));
    if (type == TerrainType::FOREST) {
      // DotDistance answers in pixels of 1024 while Cover wants real ones, hence the factor on
      // both numbers.
      colour = colour.With(WOOD, 0.85f).With(TREE, 0.8f * Cover(DotDistance(px, py, 8) * _unit, 2.5f * _unit));
    } else if (type == TerrainType::MARSH) {
      // Reeds are dashes in rows 8 high. The noise gets the number of the row instead of the exact
      // height, so a dash begins and ends at one place over its whole thickness.
      const bool isReed = Waves(px / 8, static_cast<float>(Floor(py / 8)) * 5, 42) > 0.45f;
      colour = MARSH.With(REED, isReed ? 0.75f * Cover(std::abs(std::fmod(py, 8.0f) - 1) * _unit, 0.8f * _unit) : 0);
    } else if (type == TerrainType::SNOW) {
      colour = SNOW.With(UPLAND, 0.15f * relief);
    } else if (type == TerrainType::TOWN && !IsStart({x, y})) {
      colour = BUILT;
    }
    // Begins at a height of 0.07 + 1.35 × 0.8 = 1.15. Raise starts mountains at 1, so it takes a
    // ridge as well.
    if (relief > 1.35f) colour = colour.With(SNOW, std::min(0.9f, (relief - 1.35f) * 3));
    // Light from the north-west.
    colour = colour * std::clamp(1 - (east - north) / step * 0.68f, 0.62f, 1.16f);
    // Lines of equal height, where they don't run into each other.
    constexpr float INTERVAL = 0.085f;
    // `lines` counts intervals of height, `steepness` those that one pixel climbs. Dividing by it
    // turns a distance in height into pixels: 0.1 intervals at 0.2 for each pixel are half a
    // pixel.
    const float lines = height / INTERVAL, steepness = std::hypot(east, north) / step * _scale / INTERVAL;
    // Plains come to 0.05 / 0.085 = 0.59 and get no lines. Below 0.45 the lines are more than two
    // pixels apart, and level ground must stay out, as it would divide by 0.
    if (lines > 0.9f && steepness > 0 && steepness < 0.45f) {
      colour = colour.With(CONTOUR, 0.42f * Cover(std::abs(lines - std::round(lines)) / steepness, 0.4f * _unit));
    }
    return colour;
  }

  Colour PaintSea(float x, float y) const {
    const float far = _shores.Find(x, y) / _scale;  // in pixels
    Colour colour = SHALLOWS.With(DEEP, std::min(1.0f, far / _unit / 130));
    colour = colour.With(DEEP * 0.93f, 0.6f * Waves(x / 12, y / 12, 43));
    // Lines that follow the shore and fade outwards: the one at 9 has a strength of 0.38 × 56 / 65
    // = 0.33, the one at 46 only 0.11.
    for (const float line : {9.0f, 19.0f, 31.0f, 46.0f}) {
      colour = colour.With(SHORE, 0.38f * (1 - line / 65) * Cover(std::abs(far - line * _unit), 0.6f * _unit));
    }
    return colour;
  }

  /// How far it is to the nearest of the dots that are strewn over the picture, one in every square of this size.
  static float DotDistance(float x, float y, float size) {
    // Only the square of the place itself is searched. For a size of 8 a dot's middle is 0.35 × 8
    // = 2.8 or more from the edges as long as Chance gives 0 to 1, which leaves room for a tree's
    // radius of 2.5.
    const int column = static_cast<int>(x / size), row = static_cast<int>(y / size);
    const float right = static_cast<float>(column) + 0.35f + 0.3f * Chance(column, row, 44);
    const float down = static_cast<float>(row) + 0.35f + 0.3f * Chance(column, row, 45);
    return std::hypot(x - right * size, y - down * size);
  }

  // Lines and signs. Sizes are those of a picture of 1024 pixels.

  /// A place of the map in the picture.
  Vec2 ToPicture(const Vec2& logic) const {
    // ToCells the other way round, from logic units: on 96 cells and 1024 pixels, 640 units are 10
    // cells or about 107 pixels.
    constexpr float CELL = 64;
    return {logic.x / CELL / _scale, static_cast<float>(_picture.height) - logic.y / CELL / _scale};
  }

  /// Colours what is nearer than `radius` to a shape; `distance` gives it for each pixel around `middle`.
  template <class Distance>
  void Draw(const Vec2& from, const Vec2& to, float radius, const Colour& colour, float part, Distance distance) {
    // Visits the box around the shape, with a margin for its soft edge. The box is cut to the
    // picture, so a shape outside of it draws nothing.
    const auto low = [&](float a, float b) { return std::max(0, static_cast<int>(std::min(a, b) - radius - 1)); };
    const auto high = [&](float a, float b, int end) {
      return std::min(end, static_cast<int>(std::max(a, b) + radius + 2));
    };
    for (int y = low(from.y, to.y); y < high(from.y, to.y, _picture.height); ++y) {
      for (int x = low(from.x, to.x); x < high(from.x, to.x, _picture.width); ++x) {
        // Cover makes an edge one pixel wide: a distance equal to the radius gives a half.
        const float cover = Cover(distance(static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f), radius);
        Colour& pixel = _picture.pixels[y * _picture.width + x];
        if (cover > 0) pixel = pixel.With(colour, cover * part);
      }
    }
  }

  void DrawLine(const Vec2& from, const Vec2& to, float width, const Colour& colour, float part = 1) {
    // `length` is the square of the length. Its minimum avoids dividing by 0 when both ends are
    // the same; the line is then a disc.
    const float right = to.x - from.x, down = to.y - from.y, length = std::max(right * right + down * down, 0.0001f);
    Draw(from, to, width * _unit / 2, colour, part, [&](float x, float y) {
      // The share of the way at which the line is nearest. Holding it between 0 and 1 gives the
      // line round ends.
      const float along = std::clamp(((x - from.x) * right + (y - from.y) * down) / length, 0.0f, 1.0f);
      return std::hypot(x - from.x - along * right, y - from.y - along * down);
    });
  }
  void DrawDisc(const Vec2& at, float radius, const Colour& colour) {
    Draw(at, at, radius * _unit, colour, 1, [&](float x, float y) { return std::hypot(x - at.x, y - at.y); });
  }
  // The larger of both distances makes a square, with `radius` as half its side.
  void DrawBox(const Vec2& at, float radius, const Colour& colour) {
    Draw(at, at, radius * _unit, colour, 1,
         [&](float x, float y) { return std::max(std::abs(x - at.x), std::abs(y - at.y)); });
  }
  // The sum of both distances makes a square on its tip, with `radius` from the middle to a
  // corner.
  void DrawDiamond(const Vec2& at, float radius, const Colour& colour) {
    Draw(at, at, radius * _unit, colour, 1, [&](float x, float y) { return std::abs(x - at.x) + std::abs(y - at.y); });
  }

  void DrawGrid() {
    constexpr float STEP = 1000, CELL = 64;
    const float end = static_cast<float>(_cells) * CELL;
    // 96 cells are 6144 units, which gives six lines each way, at 1000 to 6000.
    for (float at = STEP; at < end; at += STEP) {
      DrawLine(ToPicture({at, 0}), ToPicture({at, end}), 0.8f, INK, 0.16f);
      DrawLine(ToPicture({0, at}), ToPicture({end, at}), 0.8f, INK, 0.16f);
    }
  }

  void DrawBorders() {
    constexpr int SIDE = 1024;  // pixels of the cuts
    std::vector<int32_t> territories(SIDE * SIDE);
    for (const auto& [territory, cut] : _map._subarea.cuts) {
      for (const int32_t pixel : cut.terList) {
        const KeyPoint at = KeyPoint::FromCode(pixel);
        // Where cuts overlap the later one wins; 0 remains where there is none.
        if (at.column < SIDE && at.row < SIDE) territories[at.column + at.row * SIDE] = territory;
      }
    }
    const float size = static_cast<float>(_picture.width) / SIDE;
    for (int y = 1; y < SIDE; ++y) {
      for (int x = 1; x < SIDE; ++x) {
        const int32_t here = territories[x + y * SIDE];
        const auto isOther = [&](int32_t there) { return there != 0 && there != here; };
        // Looking at two of the four neighbours finds a border from one side, so it isn't drawn
        // twice. Ground without a territory makes no border. Both loops begin at 1 so that these
        // neighbours exist.
        const bool isBorder = isOther(territories[x - 1 + y * SIDE]) || isOther(territories[x + (y - 1) * SIDE]);
        // Sums of x and y from 0 to 3 are drawn, 4 to 7 left out, and so on.
        if (here == 0 || !isBorder || (x + y) / 4 % 2 != 0) continue;  // dashes
        const Vec2 at = {static_cast<float>(x) * size,
                         static_cast<float>(_picture.height) - static_cast<float>(y) * size};
        Draw(at, at, 0.7f * _unit, BORDER, 0.5f,
             [&](float column, float row) { return std::hypot(column - at.x, row - at.y); });
      }
    }
  }

  void DrawRoads() {
    // The dark edges of all roads come first and the light surfaces after them, so no edge cuts
    // across another road where they meet.
    for (const auto& [width, colour] : {std::pair(3.4f, INK.With(BUILT, 0.4f)), {1.7f, ROAD}}) {
      for (const auto& [ends, road] : _map._road.pathMap) {
        for (size_t i = 1; i < road.v2List.Size(); ++i) {
          DrawLine(ToPicture(road.v2List[i - 1]), ToPicture(road.v2List[i]), width, colour);
        }
      }
    }
  }

  void DrawPlaces() {
    // Signs are stacked from large to small, so that a ring remains of each lower shape.
    for (const auto& [code, slot] : _map._map._slots) {
      const Vec2 at = ToPicture({static_cast<float>(slot.centerBuilding.x), static_cast<float>(slot.centerBuilding.y)});
      const auto* about = _map._subarea.terDepictInfo.Find(code);
      switch (KeyPoint::FromCode(code).kind) {
        case KeyPoint::TYPE_CITY:
          if (_map._subarea.terCampInfo.Contains(code)) {  // a commander may begin here, and builds the town
            DrawDisc(at, 4.2f, INK.With(PAPER, 0.4f));
            DrawDisc(at, 3.2f, PAPER);
          } else if (about && about->belong != 0) {
            DrawDisc(at, 11, HALO);
            DrawDisc(at, 9.5f, BORDER);
            DrawDisc(at, 6.5f, HALO);
            DrawDisc(at, 4.5f, BORDER);
          } else {
            DrawDisc(at, 7, HALO);
            DrawDisc(at, 6, INK);
            DrawDisc(at, 3.8f, HALO);
            DrawDisc(at, 1.9f, INK);
          }
          break;
        case KeyPoint::TYPE_HARBOR:
          DrawDisc(at, 6.2f, HALO);
          DrawDisc(at, 5.2f, SHORE);
          DrawBox(at, 1.6f, HALO);
          break;
        case KeyPoint::TYPE_MINE:
          DrawDiamond(at, 7.5f, HALO);
          DrawDiamond(at, 5.8f, INK);
          break;
        case KeyPoint::TYPE_ARMYBASE:
          DrawBox(at, 5, HALO);
          DrawBox(at, 4, BORDER);
          DrawBox(at, 1.6f, HALO);
          break;
        default:
          DrawDisc(at, 4.2f, HALO);
          DrawDisc(at, 3.1f, INK);
      }
    }
  }

  const kx::path::MapDataSet& _map;
  const TerrainGrid _grid;
  // Members are set in the order they stand here. `_scale` and both fields are computed from
  // `_cells`, so it has to come before them.
  const int _cells;
  const float _unit;   ///< pixels of ours for one of 1024
  const float _scale;  ///< cells for one pixel of ours
  Field _heights, _shores;
  Picture _picture;
};

}  // namespace

// The picture is a square of `size` pixels, and Painter takes the width of the map for its height
// as well.
Picture DrawMap(const kx::path::MapDataSet& map, const kx::path::TerrainTileSet& tiles, int size) {
  return Painter(map, tiles, size).Paint();
}

}  // namespace pack
