#pragma once

#include <cstdint>

namespace kx {

/// 23:59:59 on the server's wall clock, in milliseconds since 1970.
int64_t EndOfServerDay();
/// Until the server counts anew what it allows in a day.
float SecondsToNextDay();

}  // namespace kx
