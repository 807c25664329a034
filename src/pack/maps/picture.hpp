#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

namespace pack {

struct Colour {
  float red = 0, green = 0, blue = 0;

  /// `hex` as in "#8a672b", without the sign.
  static constexpr Colour Of(uint32_t hex) {
    const auto part = [hex](int shift) { return static_cast<float>(hex >> shift & 0xFF) / 255; };
    return {part(16), part(8), part(0)};
  }
  /// This colour with a part of another one on top.
  Colour With(const Colour& other, float part) const {
    return {red + (other.red - red) * part, green + (other.green - green) * part, blue + (other.blue - blue) * part};
  }
  Colour operator+(const Colour& other) const { return {red + other.red, green + other.green, blue + other.blue}; }
  Colour operator*(float light) const { return {red * light, green * light, blue * light}; }
};

/// Colours in rows, from the top.
struct Picture {
  int width = 0, height = 0;
  std::vector<Colour> pixels;

  Picture(int width, int height) : width(width), height(height), pixels(static_cast<size_t>(width) * height) {}

  /// Every pixel the mean of times × times others.
  Picture Shrink(int times) const;
  /// A part of it.
  Picture Cut(int left, int top, int newWidth, int newHeight) const;
  std::string ToPng() const;
};

/// Calls `row(y)` for every row of a picture, on all processors.
void ForRows(int rows, const std::function<void(int y)>& row);

}  // namespace pack
