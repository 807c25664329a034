#pragma once

#include <cstdint>
#include <vector>

#include "engine/core/math.hpp"

namespace kx {

/// How much of something there is all over a map, from 0 to 1: a square of samples with soft steps between them.
/// Beyond its edges it goes on as it ends.
class Spread {
 public:
  Spread() = default;
  /// `spacing` is in logic units.
  Spread(int side, float spacing) : _side(side), _spacing(spacing), _values(static_cast<size_t>(side) * side) {}

  int Side() const { return _side; }
  engine::Vec2 PlaceOf(int column, int row) const {
    return engine::Vec2{static_cast<float>(column) + 0.5f, static_cast<float>(row) + 0.5f} * _spacing;
  }
  void Add(int column, int row, float amount) { _values[Index(column, row)] += static_cast<uint16_t>(amount * FULL); }
  /// Sets it to 1 around a place.
  void Stamp(engine::Vec2 middle, float radius);
  /// Every sample becomes the mean of those within `reach`, `times` times over.
  Spread& Soften(int reach, int times);

  float At(engine::Vec2 place) const;
  /// Slower, and without kinks: for what becomes a height or an outline.
  float SmoothAt(engine::Vec2 place) const;

 private:
  static constexpr float FULL = 0xFFFF;

  size_t Index(int column, int row) const { return static_cast<size_t>(row) * _side + column; }
  int Inside(int index) const { return index < 0 ? 0 : index < _side ? index : _side - 1; }
  void SoftenRowsAndTurn(int reach);

  int _side = 0;
  float _spacing = 1;
  std::vector<uint16_t> _values;
};

}  // namespace kx
