/*
 * Paints the ground of a square area into a picture and a matching map of water depth. Slowly
 * changing properties of the land are measured at every second texel and averaged in between; each
 * texel then mixes its colour from soil, fields, marsh, wood, heights and water. Plots and roads
 * go over that, and trees on request. All stages work in place on one array of unclamped paints,
 * so each covers what came before it, and bytes are made only when the picture is taken.
 */
#include "battlefield/map/ground/GroundPainter.hpp"

#include <algorithm>
#include <bit>

#include "base/noise.hpp"
#include "battlefield/map/ground/GroundPatch.hpp"
#include "engine/space/scenery.hpp"

namespace kx {

using namespace base::noise;
using namespace engine;

namespace {

// One more than the texels, so that the last row and column lie exactly on the far edges of the
// area.
constexpr int PICTURE_SIDE = GroundPatch::TEXELS + 1;
constexpr int SAMPLES = GroundPatch::TEXELS / 2 + 3;  // on each side, with a ring around the picture for its slopes
constexpr float SHORE_SLOPE = 46;                     // logic units in which the share of water would go from 0 to 1
constexpr float TUFT = 1.4f, SMALLEST_TREE = 5;  // the tufts are grass
constexpr float BANK_HEIGHT = 3, CONTOUR_INTERVAL = 8;

// Shifts bind tighter than the mask, so each channel is cut out first: 0x91A062 has red 0x91,
// which is 145 / 255 or about 0.57.
constexpr Vec3 Hue(uint32_t rgb) {
  return {static_cast<float>(rgb >> 16) / 255, static_cast<float>(rgb >> 8 & 255) / 255,
          static_cast<float>(rgb & 255) / 255};
}

constexpr Vec3 MEADOW = Hue(0x91A062), LUSH = Hue(0x769054), PARCHED = Hue(0xB5AF74), HEATH = Hue(0xA59A72);
constexpr Vec3 WOOD_FLOOR = Hue(0x566B3A), CANOPY = Hue(0x56793C), HEDGE = Hue(0x46602F), BALK = Hue(0x7F8E4E);
constexpr Vec3 CROPS[] = {Hue(0xD2B968), Hue(0x9DAE58), Hue(0x9C7F58), Hue(0xC6BD7A), Hue(0x7F9C4E),
                          Hue(0xDBC67E), Hue(0xAFB262), Hue(0xB39666), Hue(0x8BA556)};
constexpr Vec3 SCREE = Hue(0xA99C84), ROCK = Hue(0x8F887E), RIME = Hue(0xB9BFA6), SNOWFIELD = Hue(0xEEF0EE),
               CONTOUR_LINE = Hue(0x6A4F2E);
constexpr Vec3 BOG = Hue(0x74845A), REEDS = Hue(0x9A9A5A), POOL = Hue(0x527E80);
constexpr Vec3 LAWN = Hue(0x88A45A), GRAVEL = Hue(0xC4B690), ROAD_BED = Hue(0xD3C29A), DITCH = Hue(0x6B6340);
constexpr Vec3 SAND = Hue(0xE0D0A0), WET_SAND = Hue(0xA8986E), BANK = Hue(0x667A44), FOAM = Hue(0xEAF2EA);
constexpr Vec3 SHALLOWS = Hue(0x86BDB2), STREAM = Hue(0x5896A0), SHELF = Hue(0x468698), DEEP = Hue(0x2C6080);
constexpr Vec3 SHADE = {0.42f, 0.48f, 0.6f}, GLARE = {1.3f, 1.25f, 1.12f};

const Vec3 TO_SUN = Daylight().toSun;

/// `light` is 1 on level ground. Shade is cool and sunlight warm.
Vec3 InLight(const Vec3& paint, float light) {
  constexpr Vec3 WHITE{1, 1, 1};
  // Light 0 gives SHADE and 1 leaves the paint alone. GLARE is reached at about 1.42, since 0.42 *
  // 2.4 is about 1.
  return Scale(paint, light < 1 ? Lerp(SHADE, WHITE, std::max(light, 0.0f)) : Lerp(WHITE, GLARE, (light - 1) * 2.4f));
}

/// Paints dull when they are mixed as often as here.
Vec3 Refreshed(const Vec3& paint) {
  constexpr float VIVIDNESS = 1.14f;
  // The weights add up to 1, so a grey paint stays as it is. Others are pushed away from their
  // grey, which relies on Lerp going on beyond its end.
  const float grey = 0.3f * paint.x + 0.59f * paint.y + 0.11f * paint.z;
  return Lerp(Vec3{grey, grey, grey}, paint, VIVIDNESS);
}

uint8_t ToByte(float part) { return static_cast<uint8_t>(std::clamp(part, 0.0f, 1.0f) * 255 + 0.5f); }

}  // namespace

float GroundPainter::Texel::Offshore() const { return (cover.water - 0.5f) * SHORE_SLOPE + 0.35f * mottle; }
float GroundPainter::Texel::Coastal() const { return Rise(0.02f, 0.4f, sea); }

GroundPainter::GroundPainter(const Landscape& land, const Rect& area)
    : _land(land),
      _area(area),
      _texel(area.width / GroundPatch::TEXELS),
      _farms(land),
      _depths(PICTURE_SIDE, PICTURE_SIDE) {
  // Must come first, as the loop below reads the samples. Plots and roads come last because they
  // change paints that must already be there.
  Survey();
  _paints.reserve(PICTURE_SIDE * PICTURE_SIDE);
  std::vector<Sample> between(SAMPLES);
  for (int row = 0; row < PICTURE_SIDE; ++row) {
    // The ring puts texel 0 at sample 1. Even rows and columns fall on samples, odd ones halfway
    // between two. TEXELS has to be even, or the last column would read from the ring, which has
    // no slopes.
    const Sample* line = &_samples[(row / 2 + 1) * SAMPLES];
    if (row % 2) {
      for (int i = 0; i < SAMPLES; ++i) between[i] = Between(line[i], line[i + SAMPLES]);
      line = between.data();
    }
    for (int column = 0; column < PICTURE_SIDE; ++column) {
      const Sample* left = line + column / 2 + 1;
      // Specks are never smaller than 2.3 texels, as finer ones would turn into noise in a coarse
      // picture.
      const Vec2 place = PlaceOf(column, row), speck = place / std::max(4.5f, 2.3f * _texel);
      const float mottle = 2 * Waves(speck.x + 0.4f * speck.y, speck.y - 0.4f * speck.x, 71) - 1;
      const Texel texel{column % 2 ? Between(left[0], left[1]) : *left, place, mottle};
      const float out = texel.Offshore(), coast = texel.Coastal();
      // Land gets 0. The first term alone is full 9 units off a river's bank but only 110 units
      // off a sea coast; the second adds the measured depth.
      const uint8_t grey = out > 0 ? ToByte(out / Mix(9, 110, coast) + Rise(0, 20, out) * 0.7f * texel.depth) : 0;
      // The number of paints so far is the index of this texel, so this has to stay ahead of the
      // push.
      _depths.Pixels()[_paints.size()] = {grey, grey, grey, 255};
      _paints.push_back(PaintTexel(texel));
    }
  }
  PaintPlots();
  PaintRoads();
}

// Also takes indices outside the picture; the survey starts at -2.
Vec2 GroundPainter::PlaceOf(int column, int row) const {
  return {_area.x + static_cast<float>(column) * _texel, _area.y + static_cast<float>(row) * _texel};
}

// The share of a texel that lies within an edge, which smooths it: 0.5 on the edge itself, 0 and 1
// half a texel to either side. With texels of 2 units, a distance of 0.5 gives 0.75.
float GroundPainter::Inside(float distance) const { return std::clamp(distance / _texel + 0.5f, 0.0f, 1.0f); }

// Visits a square clipped to the picture, row by row, so `touch` also gets texels beyond the reach
// in the corners and must fade out by itself. A middle outside the picture is fine; if nothing
// overlaps, the loops don't run.
void GroundPainter::ForTexelsAround(Vec2 middle, float reach, const auto& touch) {
  const Vec2 at = (middle - Vec2{_area.x, _area.y}) / _texel;
  const auto first = [&](float index) { return std::max(Floor(index - reach / _texel), 0); };
  const auto last = [&](float index) { return std::min(Floor(index + reach / _texel) + 1, PICTURE_SIDE - 1); };
  for (int row = first(at.y); row <= last(at.y); ++row) {
    for (int column = first(at.x); column <= last(at.x); ++column)
      touch(row * PICTURE_SIDE + column, PlaceOf(column, row));
  }
}

// What changes slowly.

GroundPainter::Sample GroundPainter::Measure(Vec2 place) const {
  Sample sample{.cover = _land.CoverAt(place), .sea = _land.SeaAt(place), .depth = _land.DepthAt(place)};
  const Landscape::Cover& cover = sample.cover;
  const float wide = Swell(place.x / 330, place.y / 330, 72), narrow = Swell(place.x / 61, place.y / 61, 73);
  sample.depth *= 1 + 0.1f * wide + 0.025f * narrow;
  // The ground sinks below the water's edge, so that banks catch light and shade.
  sample.relief = -BANK_HEIGHT * Rise(0.3f, 0.62f, cover.water);
  // Height, soil and the rest keep their defaults here. The relief is already complete, since
  // `dry` would be 0.
  if (cover.water > 0.98f) return sample;

  sample.height = _land.HeightAt(place, 2 * _texel);
  sample.mountain = _land.MountainAt(place);
  sample.farming = _land.FarmingAt(place);
  const float dry = Rise(0.5f, 0.1f, cover.water);
  sample.relief += sample.height * dry + dry * dry * (3 * wide + 1.1f * narrow);
  // Above 0 the soil turns parched, below it lush. With `wide` at 0.5, `narrow` at 0 and water at
  // 0.5 it is 0.4 - 0.6 = -0.2, a fifth of the way to LUSH.
  const float dryness = 0.8f * wide + 0.35f * narrow - 1.2f * cover.water;
  sample.soil =
      dryness > 0 ? Lerp(MEADOW, PARCHED, std::min(dryness, 1.0f)) : Lerp(MEADOW, LUSH, std::min(-dryness, 1.0f));
  sample.soil = Lerp(sample.soil, HEATH, 0.85f * Rise(4, 34, sample.height + 6 * narrow));
  return sample;
}

// Works in two passes, because a slope needs the samples on all four sides. Those of the outer
// ring lack some, so they get neither steepness nor light.
void GroundPainter::Survey() {
  constexpr float EXAGGERATION = 1.7f;  // as on any relief model
  _samples.reserve(SAMPLES * SAMPLES);
  for (int i = 0; i < SAMPLES * SAMPLES; ++i)
    _samples.push_back(Measure(PlaceOf(i % SAMPLES * 2 - 2, i / SAMPLES * 2 - 2)));
  for (int row = 1; row < SAMPLES - 1; ++row) {
    for (Sample *here = &_samples[row * SAMPLES + 1], *end = here + SAMPLES - 2; here != end; ++here) {
      const auto slope = [&](float Sample::*of) {
        // Samples are two texels apart, so the two neighbours are four apart.
        return Vec2{here[1].*of - here[-1].*of, here[SAMPLES].*of - here[-SAMPLES].*of} / (4 * _texel);
      };
      const Vec2 rise = slope(&Sample::relief) * EXAGGERATION;
      // Taken from the true height without exaggeration, as the thresholds for rock, snow and
      // contour lines depend on it.
      here->steepness = slope(&Sample::height).Length();
      // Level ground has the normal (0, 1, 0), whose product with the sun's direction is TO_SUN.y;
      // dividing by that makes its light 1.
      here->light = Dot(Vec3{-rise.x, 1, -rise.y}.Normalized(), TO_SUN) / TO_SUN.y;
    }
  }
}

// Averages a sample as a plain row of floats, light and steepness included. So `Sample` may hold
// nothing but floats: an integer or flag of the same size would still compile, but its bits would
// be averaged as a float.
GroundPainter::Sample GroundPainter::Between(const Sample& a, const Sample& b) {
  using Numbers = std::array<float, sizeof(Sample) / sizeof(float)>;
  auto mean = std::bit_cast<Numbers>(a);
  const auto other = std::bit_cast<Numbers>(b);
  for (size_t i = 0; i < mean.size(); ++i) mean[i] = (mean[i] + other[i]) / 2;
  return std::bit_cast<Sample>(mean);
}

// Texel by texel.

GroundPainter::Paint GroundPainter::PaintTexel(const Texel& texel) {
  // Only texels that the shoreline crosses are painted both as land and as water; the rest skip
  // one of the two.
  const float out = texel.Offshore(), wet = Inside(out);
  if (wet == 1) return PaintWater(texel, out);
  Paint land = PaintLand(texel);
  // At a share of 0.01 the shore is over 22 units away, farther than beach, bank or wet sand
  // reach.
  if (texel.cover.water > 0.01f) {
    const float coast = texel.Coastal(), beach = Rise(-15, -10, out + 2 * texel.mottle);
    land = Lerp(land, BANK, (1 - coast) * 0.7f * Rise(-12, -3, out));
    land = Lerp(land, SAND, coast * beach);
    land = Lerp(land, WET_SAND, 0.85f * Rise(-3.5f - _texel, -0.5f, out));
  }
  // Light goes on before the mix, because the water has already been lit in its own way.
  land = InLight(land, texel.light);
  return wet == 0 ? land : Lerp(land, PaintWater(texel, out), wet);
}

// The layers go from soil up to town, and each hides part of those before it. A change of order
// would let fields show through woods or marsh.
GroundPainter::Paint GroundPainter::PaintLand(const Texel& texel) {
  const Landscape::Cover& cover = texel.cover;
  const float ragged = 0.11f * texel.mottle;
  Paint paint = texel.soil * (1 + 0.028f * texel.mottle);
  // Only when a tuft spans more than two texels.
  if (_texel < TUFT / 2) paint = paint * (0.94f + 0.12f * Waves(texel.place.x / TUFT, texel.place.y / TUFT, 70));
  if (texel.farming > 0.02f) paint = PaintField(texel, paint);
  if (cover.marsh > 0) {
    const float wetness = Swell(texel.place.x / 26, texel.place.y / 15, 74) + ragged + cover.marsh - 1;
    const Paint bog = Lerp(Lerp(BOG, REEDS, Rise(-0.2f, 0.7f, texel.mottle)), POOL, Inside((wetness - 0.2f) * 12));
    paint = Lerp(paint, bog, Rise(0.25f, 0.65f, cover.marsh + ragged));
  }
  if (cover.forest > 0) {
    // From afar no trees follow, and the picture only bridges the time until a finer one is there.
    const bool hasTrees = _texel <= SMALLEST_TREE;
    const Paint wood = hasTrees ? WOOD_FLOOR : CANOPY * (1 + 0.2f * texel.mottle);
    paint = Lerp(paint, wood, 0.85f * Rise(0.2f, 0.7f, cover.forest + ragged));
  }
  if (cover.town > 0) paint = Lerp(paint, LUSH * (1 + 0.035f * texel.mottle), 0.8f * Rise(0.3f, 0.55f, cover.town));
  return texel.height > 0 || cover.snow > 0 ? PaintHeights(texel, paint) : paint;
}

GroundPainter::Paint GroundPainter::PaintField(const Texel& texel, const Paint& meadow) {
  constexpr float FURROW = 3.6f;
  const Farmland::Spot field = _farms.At(texel.place);
  if (!field.isTilled) return meadow;
  // The 0.01 keeps a crop of 1 within the array: 8.99 is cut to 8, the last of nine.
  Paint paint = CROPS[static_cast<size_t>(field.crop * (std::size(CROPS) - 0.01f))];
  if (_texel < FURROW / 3) {
    const float wave = field.across / FURROW;
    // Runs from 0.945 to 1.055 and averages 1, so a field keeps its brightness when coarser texels
    // leave the furrows out.
    paint = paint * (0.945f + 0.22f * std::abs(wave - static_cast<float>(Floor(wave)) - 0.5f));
  }
  // The coarser the texels, the more the fields sink into the meadow, up to 0.55.
  paint = Lerp(paint * (1 + 0.018f * texel.mottle), meadow, std::min(0.24f + 0.07f * _texel, 0.55f));
  const float edge = field.hasHedge ? 1.1f : 0.7f;
  paint = Lerp(paint, field.hasHedge ? HEDGE : BALK, 0.8f * Inside(edge - field.toEdge) / (1 + 0.2f * _texel));
  // Fields fade out towards water and above a height of 3, hedges included.
  return Lerp(paint, meadow, std::max(Rise(0.03f, 0.14f, texel.cover.water), Rise(3, 9, texel.height)));
}

GroundPainter::Paint GroundPainter::PaintHeights(const Texel& texel, Paint paint) const {
  const float ragged = texel.mottle, bare = Rise(0.25f, 0.75f, texel.mountain + 0.08f * ragged);
  if (bare > 0 && _texel < 1.5f) {
    // Clefts and ledges, which only show from near.
    const Vec2 at = {texel.place.x / 17 + texel.place.y / 40, texel.place.y / 9 - texel.place.x / 60};
    const float cleft = Rise(0.1f, 0, std::abs(Swell(at.x, at.y, 80) + 0.3f * Swell(at.x * 2.7f, at.y * 2.7f, 81)));
    paint = paint * (1 - bare * Rise(0.1f, 0.5f, texel.steepness) * 0.2f * cleft);
  }
  paint = Lerp(paint, SCREE, bare * Rise(28, 62, texel.height + 3 * ragged));
  // Steep places show some rock even outside the mountains, at 0.3 of full strength.
  paint = Lerp(paint, ROCK * (1 + 0.07f * ragged),
               (0.3f + 0.7f * bare) * Rise(0.42f, 0.8f, texel.steepness + 0.08f * ragged));
  // Steepness holds the cap back: at 0.5 it counts as 7 units less height, so the snow begins at
  // about 93 instead of 86.
  const float cap = Rise(86, 98, texel.height + 4 * ragged - 14 * texel.steepness);
  if (texel.cover.snow > 0) {
    // Snow thins out into drifts on rimy grass.
    const Vec2 drift{texel.place.x / 70 + texel.place.y / 90, texel.place.y / 38};
    const float lying =
        texel.cover.snow + 0.17f * Swell(drift.x, drift.y, 76) + 0.05f * ragged - 0.3f * texel.steepness;
    paint = Lerp(Lerp(paint, RIME, 0.75f * Rise(0, 0.45f, texel.cover.snow)), SNOWFIELD, Rise(0.38f, 0.54f, lying));
  }
  paint = Lerp(paint, SNOWFIELD, cap);

  // Lines of equal height, where they don't run into each other.
  const float lines = texel.height / CONTOUR_INTERVAL,
              texelsApart = CONTOUR_INTERVAL / (texel.steepness * _texel + 1e-4f);
  // Distance to the nearest line in texels, which keeps lines equally thin on any slope. At height
  // 16.25, steepness 0.5 and texels of 1, lines are 16 texels apart and this is 0.03125 * 16 =
  // 0.5.
  const float off = std::abs(lines - static_cast<float>(Floor(lines + 0.5f))) * texelsApart;
  // Below a height of 4 the nearest line would be that of 0, which would outline all level land.
  if (lines < 0.5f || off > 1) return paint;
  // Lines fade when less than 7 texels apart and are gone at 3.
  return Lerp(paint, CONTOUR_LINE, 0.3f * (1 - off) * Rise(3, 7, texelsApart) * (1 - 0.6f * bare));
}

GroundPainter::Paint GroundPainter::PaintWater(const Texel& texel, float out) const {
  const float coast = texel.Coastal(), depth = std::min(texel.depth, 1.0f);
  const Paint river = Lerp(STREAM, SHELF, Rise(8, 23, out));
  const Paint sea = Lerp(Lerp(SHALLOWS, SHELF, 0.4f * Rise(0, 22, out) + 0.6f * Rise(0, 0.5f, depth)), DEEP,
                         Rise(0.35f, 1.25f, texel.depth));
  Paint paint = Lerp(Lerp(SHALLOWS, river, Rise(-6, 9, out)), sea, coast) * (1 + 0.008f * texel.mottle);
  // The sea's floor goes down in terraces, like the sheets that a model is cut from.
  for (const float terrace : {0.3f, 0.55f, 0.72f, 0.88f})
    paint = paint * (1 - 0.04f * Rise(terrace, terrace + 0.004f * (1 + _texel), depth));
  // Foam along the shore, and a weaker line of it about 6 units out.
  const float surf =
      Inside(1.5f + 0.9f * texel.mottle - out) + 0.35f * Rise(1.2f + _texel / 2, 0, std::abs(out - 6 - texel.mottle));
  paint = Lerp(paint, FOAM, std::min(surf, 1.0f) * (0.15f + 0.6f * coast));
  // Capped at 1, so that slopes facing the sun don't glare under water.
  return InLight(paint, std::min(texel.light, 1.0f));
}

// What lies on top.

/// A paddock or a kitchen garden with a path around it, wherever a building may go. The paths of neighbours join into
/// lanes.
void GroundPainter::PaintPlots() {
  constexpr float HALF_SIDE = 25, PATH = 1.7f, BED = 3.4f;
  // Plots outside the area count too if their path reaches in, or lanes would break off at the
  // picture's edge.
  const float reach = HALF_SIDE + PATH + _texel;
  for (const Vec2 plot : _land.PlotsNear(_area, reach)) {
    // Drawn from the plot's position, so pictures that share a plot agree on how it looks.
    const auto chance = [&](uint32_t seed) { return Chance(Floor(plot.x), Floor(plot.y), seed); };
    const bool isGarden = chance(77) < 0.45f, isAcross = chance(78) < 0.5f;
    const Paint crop = isGarden ? CROPS[static_cast<size_t>(chance(79) * (std::size(CROPS) - 0.01f))] : LAWN;
    ForTexelsAround(plot, reach, [&](int i, Vec2 place) {
      const Vec2 off = place - plot;
      // Distance to the nearest side of the square, negative on the path around it.
      const float inside = HALF_SIDE - std::max(std::abs(off.x), std::abs(off.y)), ground = Inside(inside);
      const float dry = Rise(0.3f, 0.15f, _land.CoverAt(place).water);
      const bool isFurrow = isGarden && _texel < BED / 3 && Floor(((isAcross ? off.x : off.y) + HALF_SIDE) / BED) % 2;
      const Paint paint = Lerp(GRAVEL, crop * (isFurrow ? 0.94f : 1), ground);
      _paints[i] = Lerp(_paints[i], paint, Mix(0.55f, isGarden ? 0.6f : 0.3f, ground) * dry * Inside(inside + PATH));
    });
  }
}

void GroundPainter::PaintRoads() {
  // Measured in texels when these are large, so that roads don't vanish from coarse pictures.
  const float halfWidth = std::max(4.6f, 0.9f * _texel), verge = halfWidth + std::max(2.6f, _texel),
              reach = verge + _texel;
  const auto roads = _land.RoadsNear(_area, reach);
  if (roads.empty()) return;
  // The nearest distance is gathered over all pieces before anything is painted. Painting piece by
  // piece would cover joints and crossings twice. A value still at `reach` means that no road is
  // near.
  std::vector<float> distances(_paints.size(), reach);
  for (const Landscape::RoadPiece& road : roads) {
    ForTexelsAround((road.from + road.to) / 2, (road.to - road.from).Length() / 2 + reach,
                    [&](int i, Vec2 place) { distances[i] = std::min(distances[i], road.DistanceTo(place)); });
  }
  for (size_t i = 0; i < _paints.size(); ++i) {
    if (distances[i] == reach) continue;
    // The ditch grows stronger from `reach` inwards, and the road bed then covers its middle.
    _paints[i] = Lerp(_paints[i], DITCH, 0.6f * Rise(reach, halfWidth, distances[i]));
    _paints[i] = Lerp(_paints[i], ROAD_BED, Inside(halfWidth - distances[i]));
  }
}

// Darkens whatever is painted already, so it has to run before the crowns, or they would be shaded
// too. A second call would darken the ground again.
void GroundPainter::PaintShadows(std::span<const Tree> trees) {
  if (trees.empty()) return;
  std::vector<float> shade(_paints.size());
  for (const Tree& tree : trees) {
    // Moved away from the sun by as far as a point 1.3 radii above the ground casts its shadow.
    const Vec2 middle = Vec2{tree.foot.x, tree.foot.z} - Vec2{TO_SUN.x, TO_SUN.z} * (1.3f * tree.radius / TO_SUN.y);
    const float reach = 1.3f * tree.radius + _texel / 2;
    ForTexelsAround(middle, reach, [&](int i, Vec2 place) {
      // The strongest shadow counts, not the sum, so dense woods don't turn black.
      shade[i] = std::max(shade[i], Rise(reach, 0.6f * tree.radius, (place - middle).Length()));
    });
  }
  for (size_t i = 0; i < _paints.size(); ++i) _paints[i] = InLight(_paints[i], 1 - 0.72f * shade[i]);
}

// Later trees cover earlier ones, so the order of the span shows where crowns overlap.
void GroundPainter::PaintCrowns(std::span<const Tree> trees) {
  for (const Tree& tree : trees) {
    const Vec2 middle{tree.foot.x, tree.foot.z + tree.radius / 2};  // as the camera sees it, from the south
    const float radius = 1.1f * tree.radius;
    const Paint leaves{tree.color.r, tree.color.g, tree.color.b};
    ForTexelsAround(middle, radius, [&](int i, Vec2 place) {
      const Vec2 off = place - middle;
      // Brighter on the side towards the sun and darker on the other, which makes the flat disc
      // look round.
      const float light = 1.12f + 0.55f * (off.x * TO_SUN.x + off.y * TO_SUN.z) / radius;
      _paints[i] = Lerp(_paints[i], leaves * light, Inside(radius - off.Length()));
    });
  }
}

// Leaves the paints as they are, so it can be called between stages. Clamping to bytes happens
// only here, after the colours are refreshed.
Image GroundPainter::Picture() const {
  Image image(PICTURE_SIDE, PICTURE_SIDE);
  std::ranges::transform(_paints, image.Pixels().begin(), [](const Paint& mixed) {
    const Paint paint = Refreshed(mixed);
    return Pixel{ToByte(paint.x), ToByte(paint.y), ToByte(paint.z), 255};
  });
  return image;
}

}  // namespace kx
