#include "city/CityProtectTime.hpp"

namespace kx {

COMPONENT(CityProtectTime) {}

void CityProtectTime::ResetTime(int64_t t, float lastUpdateTime) {
  if (std::exchange(_lastUpdateTime, lastUpdateTime) != lastUpdateTime) _time = t;
}

}  // namespace kx
