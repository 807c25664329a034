#pragma once

#include <cstdint>
#include <filesystem>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// One dot of an image; its alpha is not multiplied in.
struct Pixel {
  uint8_t r = 0, g = 0, b = 0, a = 0;

  constexpr bool operator==(const Pixel&) const = default;
};

/// Pixels in memory, to be read and edited. Row 0 is the top one.
class Image {
 public:
  Image() = default;
  Image(int width, int height, Pixel fill = {});

  /// Reads a PNG, JPEG or other picture. Throws with the reason when it can't.
  static Image Load(const std::filesystem::path& file);
  static Image Decode(std::string_view bytes);

  /// Draws an SVG to fill `width` × `height` pixels.
  static Image FromSvg(std::string_view svg, int width, int height);

  std::string EncodePng() const;
  /// Throws when the file can't be written.
  void SavePng(const std::filesystem::path& file) const;

  int Width() const { return _width; }
  int Height() const { return _height; }
  bool IsEmpty() const { return _pixels.empty(); }

  /// Throws outside the image.
  Pixel& At(int x, int y) { return _pixels[Index(x, y)]; }
  const Pixel& At(int x, int y) const { return _pixels[Index(x, y)]; }

  /// All rows, one after the other.
  std::span<Pixel> Pixels() { return _pixels; }
  std::span<const Pixel> Pixels() const { return _pixels; }

  bool operator==(const Image&) const = default;

 private:
  size_t Index(int x, int y) const;

  int _width = 0;
  int _height = 0;
  std::vector<Pixel> _pixels;
};

}  // namespace engine
