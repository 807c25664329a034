/*
 * Prices the instant finish of a wait by choosing a band from the seconds left and applying that
 * band's three numbers.
 */
#include "config/quick_price.hpp"

#include <algorithm>
#include <cmath>

#include "base/text.hpp"

namespace kx::path {

int32_t QuickPrice(std::string_view rule, int64_t seconds) {
  constexpr int64_t BAND_ENDS[] = {300, 1200, 2400};
  const std::vector<std::string> bands = base::Split(rule, ",");
  if (bands.size() <= std::size(BAND_ENDS)) return 0;
  // A bound belongs to the band it ends: 300 seconds give band 0, 301 band 1.
  const size_t band = std::ranges::lower_bound(BAND_ENDS, seconds) - BAND_ENDS;
  const std::vector<float> xyz = base::ParseNumbers<float>(bands[band], "|", 0.0f);
  if (xyz.size() < 3) return 0;
  const float minutes = std::ceil(static_cast<float>(seconds) / 60);
  // Band 0 is a flat x; with "2|3|5" in band 1, 600 seconds cost 5 + 10 * 6 = 65.
  return base::ToInt(std::ceil(band == 0 ? xyz[0] : xyz[2] + minutes * (xyz[0] * xyz[1])));
}

}  // namespace kx::path
