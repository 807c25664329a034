#pragma once

#include "app/kx.hpp"

namespace kx {

/// Keeps the shots of the whole battlefield few: five at once, then one in five up to twenty, while five a second are
/// forgotten. Every presenter asks before it fires.
class PresenterPerfomanceHelper {
 public:
  static bool CanShoot();

 private:
  static inline auto& _lastCheckTime = PerWorld<double>();
  static inline auto& _shootingCount = PerWorld<int32_t>();
};

}  // namespace kx
