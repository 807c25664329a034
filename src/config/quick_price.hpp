#pragma once

#include <cstdint>
#include <string_view>

namespace kx::path {

/// The crystals that end something at once which has so many seconds to go. `rule` is one of those of `InitGConfig`:
/// "x|y|z" for up to 5, 20 and 40 minutes and for longer, parted by commas. What is missing of it costs nothing.
int32_t QuickPrice(std::string_view rule, int64_t seconds);

/// The last minute of work on a building costs nothing.
inline bool IsFreeToFinish(int64_t seconds) { return seconds < 60; }

}  // namespace kx::path
