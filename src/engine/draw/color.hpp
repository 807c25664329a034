#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "engine/core/math.hpp"

namespace engine {

/// From 0xRRGGBB.
constexpr Color Rgb(uint32_t rgb, float alpha = 1) {
  return {((rgb >> 16) & 255) / 255.f, ((rgb >> 8) & 255) / 255.f, (rgb & 255) / 255.f, alpha};
}

/// Reads "RRGGBB" or "RRGGBBAA", with or without a "#" before it.
std::optional<Color> ParseColor(std::string_view text);

inline Color WithAlpha(const Color& color, float alpha) { return {color.r, color.g, color.b, alpha}; }

}  // namespace engine
