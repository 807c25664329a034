#pragma once

#include <array>
#include <climits>

#include "battlefield/map/ground/Landscape.hpp"

namespace kx {

/// The patchwork of fields around towns and along roads. The land is cut into districts, each of which is laid out in
/// rows of fields at an angle of its own. It remembers where it was asked last: one for each thread.
class Farmland {
 public:
  struct Spot {
    bool isTilled = false;
    float crop = 0;    ///< from 0 to 1, the same all over a field
    float toEdge = 0;  ///< of the field, in logic units
    float across = 0;  ///< the furrows, in logic units
    bool hasHedge = false;
  };

  explicit Farmland(const Landscape& land) : _land(land) {}

  Spot At(engine::Vec2 place);

 private:
  struct District {
    engine::Vec2 middle, along;
    uint32_t seed = 0;
  };

  void FindDistricts(int32_t column, int32_t row);
  bool IsTilled(engine::Vec2 middle, float chance);

  const Landscape& _land;
  int32_t _column = INT_MIN, _row = INT_MIN;
  std::array<District, 9> _districts;  ///< those around there
  engine::Vec2 _lastField;
  bool _isLastTilled = false;
};

}  // namespace kx
