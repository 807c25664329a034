#pragma once

#include <span>
#include <vector>

#include "battlefield/map/ground/Farmland.hpp"
#include "battlefield/map/ground/woods.hpp"
#include "engine/draw/image.hpp"

namespace kx {

/// Paints a square of a landscape from above, in the light of the sun: meadows and fields, rock and snow, shores, water
/// and the beds of roads. The first row of its picture is the southern one.
class GroundPainter {
 public:
  /// Paints the ground itself.
  GroundPainter(const Landscape& land, const engine::Rect& area);

  void PaintShadows(std::span<const Tree> trees);
  void PaintCrowns(std::span<const Tree> trees);
  engine::Image Picture() const;
  /// How far out in the water each texel lies, as a grey. Rivers are deep at once, so that no surf runs on them.
  const engine::Image& Depths() const { return _depths; }

 private:
  using Paint = engine::Vec3;  ///< red, green and blue

  /// What changes slowly enough to be worked out for every other texel only.
  struct Sample {
    Paint soil;
    Landscape::Cover cover;
    float height = 0, relief = 0;  ///< the latter also has what is only painted: banks, and the swell of the plains
    float steepness = 0, light = 0;
    float mountain = 0, sea = 0, depth = 0, farming = 0;
  };
  struct Texel : Sample {
    engine::Vec2 place;
    float mottle = 0;  ///< from -1 to 1, for ragged edges

    float Offshore() const;  ///< in logic units, negative on land; true only near the shore
    float Coastal() const;   ///< 1 by the sea, 0 by a river
  };

  void Survey();
  Sample Measure(engine::Vec2 place) const;
  static Sample Between(const Sample& a, const Sample& b);
  engine::Vec2 PlaceOf(int column, int row) const;
  /// Calls `touch(index, place)` for each texel within a box around a place.
  void ForTexelsAround(engine::Vec2 middle, float reach, const auto& touch);
  /// How much of a texel lies inside an outline that is this far away.
  float Inside(float distance) const;

  Paint PaintTexel(const Texel& texel);
  Paint PaintLand(const Texel& texel);
  Paint PaintField(const Texel& texel, const Paint& meadow);
  Paint PaintHeights(const Texel& texel, Paint paint) const;
  Paint PaintWater(const Texel& texel, float out) const;
  void PaintPlots();
  void PaintRoads();

  const Landscape& _land;
  const engine::Rect _area;
  const float _texel;  ///< its side in logic units
  Farmland _farms;
  std::vector<Sample> _samples;
  std::vector<Paint> _paints;
  engine::Image _depths;
};

}  // namespace kx
