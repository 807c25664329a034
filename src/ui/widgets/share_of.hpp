#pragma once

#include <algorithm>
#include <cstdint>

namespace kx {

/// How full a bar is, from 0 to 1; empty where nothing fits in.
inline float ShareOf(int32_t value, int32_t whole) {
  return whole > 0 ? std::clamp(static_cast<float>(value) / static_cast<float>(whole), 0.0f, 1.0f) : 0;
}

}  // namespace kx
