#pragma once

#include "app/kx.hpp"

namespace kx {

/// What is left of a city's protection, as a clock over its shield.
class CityProtectTime : public Component {
  COMPONENT_CLASS(CityProtectTime);

 public:
  /// `t` seconds were left at the game time `lastUpdateTime`; 0 or less for none.
  void ResetTime(int64_t t, float lastUpdateTime);
  /// Takes the clock away.
  void StopRunTime();

 private:
  void Shown() override { ShowClock(); }
  void Hidden() override { StopRunTime(); }
  void Gone() override { StopRunTime(); }
  void ShowClock();

  double _endTime = 0;  ///< game time
  Ref<Object> _clock;
};

}  // namespace kx
