#pragma once

#include "app/kx.hpp"

namespace kx {

/// What is left of a city's protection, on its shield. It shows no text yet.
class CityProtectTime : public Component {
  COMPONENT_CLASS(CityProtectTime);

 public:
  /// `t` seconds were left at the game time `lastUpdateTime`. The same moment again changes nothing.
  void ResetTime(int64_t t, float lastUpdateTime);

 private:
  int64_t _time = 0;
  float _lastUpdateTime = -1;
};

}  // namespace kx
