#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

namespace engine {

/// A colour with components from 0 to 1, its alpha not multiplied in.
struct Color {
  float r = 1, g = 1, b = 1, a = 1;

  /// From 0xRRGGBB.
  static constexpr Color Rgb(uint32_t rgb, float alpha = 1) {
    return {((rgb >> 16) & 255) / 255.f, ((rgb >> 8) & 255) / 255.f, (rgb & 255) / 255.f, alpha};
  }

  /// Reads "RRGGBB" or "RRGGBBAA", with or without a "#" before it.
  static std::optional<Color> Parse(std::string_view text);

  constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }

  /// The colour `part` of the way to `other`.
  constexpr Color Towards(const Color& other, float part) const {
    return {r + (other.r - r) * part, g + (other.g - g) * part, b + (other.b - b) * part, a + (other.a - a) * part};
  }

  constexpr Color operator*(const Color& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
  constexpr bool operator==(const Color&) const = default;
};

}  // namespace engine
