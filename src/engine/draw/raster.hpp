#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/draw/color.hpp"
#include "engine/draw/geometry.hpp"

// The drawing itself, on the processor. Only the canvas and what feeds it read this header.

namespace engine {

/// Pixels as they are blended: 0xAARRGGBB with alpha multiplied in.
struct Bitmap {
  const uint64_t id = NextId();  ///< its own for good, unlike its place in memory
  int width = 0, height = 0;
  std::vector<uint32_t> pixels;
  bool isOpaque = false;

  const uint32_t* Row(int y) const { return pixels.data() + size_t(y) * width; }

  /// Half as large for each step, so that a small picture of a large one stays calm. Main thread only.
  const Bitmap& Reduced(int steps) const;

 private:
  static uint64_t NextId();

  mutable std::unique_ptr<Bitmap> _half;
};

/// The shape of a letter: how much of each pixel it covers.
struct Coverage {
  int left = 0, top = 0;  ///< from the pen to the first column, and up to the first row
  int width = 0, height = 0;
  const uint8_t* values = nullptr;
};

}  // namespace engine

namespace engine::raster {

/// Whole pixels; the right and bottom ones are outside.
struct Box {
  int x0 = 0, y0 = 0, x1 = 0, y1 = 0;

  bool IsEmpty() const { return x0 >= x1 || y0 >= y1; }
  Box Intersect(const Box& o) const {
    return {std::max(x0, o.x0), std::max(y0, o.y0), std::min(x1, o.x1), std::min(y1, o.y1)};
  }
  bool operator==(const Box&) const = default;
};

/// A half of the plane: a·x + b·y + c is the distance in pixels, positive inside.
struct Edge {
  float a = 0, b = 0, c = 0;

  float At(float x, float y) const { return a * x + b * y + c; }
};

/// A clip that fades out at its edges, and the one around it.
struct SoftClip {
  Rect area;
  Vec2 softness;
  int outer = -1;
};

struct Corner {
  float x, y;
  float color[4];  ///< blue, green, red, alpha from 0 to 255, alpha multiplied in
  float u, v;      ///< texels
};

struct PlacedGlyph {
  const Coverage* shape;
  int x, y;
  uint32_t color;
};

/// From a pixel's place to a place in a bitmap.
struct Mapping {
  float u0 = 0, v0 = 0, ux = 0, vx = 0, uy = 0, vy = 0;
};

/// One step of drawing, already cut to what can be seen.
struct Command {
  enum Kind { Solid, Picture, Glyphs, Triangles };

  Kind kind = Solid;
  Box box;
  int softClip = -1;
  uint32_t color = 0xffffffff;  ///< alpha multiplied in; of a picture, its tint

  const Bitmap* bitmap = nullptr;
  Mapping map;
  Box source;             ///< texels outside are not read
  bool isDirect = false;  ///< pixel for pixel, from map.u0 and v0
  bool grey = false;
  const Bitmap* mask = nullptr;
  Mapping maskMap;

  int firstEdge = 0, edgeCount = 0;      ///< a turned picture's sides
  int firstSector = 0, sectorEdges = 0;  ///< two edges of a radial fill
  bool isWideSector = false;             ///< more than half a turn: inside either edge

  size_t first = 0, count = 0;  ///< glyphs, or indices of triangles
  size_t firstCorner = 0, cornerCount = 0;
  bool isRepeating = false;  ///< the texture of triangles that reach beyond it
};

/// Everything recorded since the last flush.
struct Recording {
  std::vector<Command> commands;
  std::vector<Edge> edges;
  std::vector<SoftClip> softClips;
  std::vector<PlacedGlyph> glyphs;
  std::vector<Corner> corners;
  std::vector<uint32_t> indices;  ///< three corners make a triangle
};

/// 0xAARRGGBB with alpha multiplied in.
uint32_t Premultiply(const Color& color);

/// One number for all that a command would draw.
uint64_t Hash(const Recording& recording, const Command& command);

/// Carries out the part of a recording that falls into the rows y0 to y1. `pixels` are opaque.
void Draw(const Recording& recording, uint32_t* pixels, int width, int y0, int y1);

}  // namespace engine::raster
