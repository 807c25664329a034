#include "engine/draw/raster.hpp"

#include <bit>

namespace engine {

const Bitmap& Bitmap::Reduced(int steps) const {
  if (steps <= 0 || (width < 2 && height < 2)) return *this;
  if (!_half) {
    auto half = std::make_unique<Bitmap>();
    half->width = std::max(1, width / 2);
    half->height = std::max(1, height / 2);
    half->isOpaque = isOpaque;
    half->pixels.resize(size_t(half->width) * half->height);
    for (int y = 0; y < half->height; y++) {
      const uint32_t* upper = Row(std::min(2 * y, height - 1));
      const uint32_t* lower = Row(std::min(2 * y + 1, height - 1));
      for (int x = 0; x < half->width; x++) {
        const int left = std::min(2 * x, width - 1), right = std::min(2 * x + 1, width - 1);
        uint32_t result = 0;
        for (int shift = 0; shift < 32; shift += 8) {
          auto part = [shift](uint32_t pixel) { return (pixel >> shift) & 255; };
          const uint32_t sum = part(upper[left]) + part(upper[right]) + part(lower[left]) + part(lower[right]);
          result |= ((sum + 2) / 4) << shift;
        }
        half->pixels[size_t(y) * half->width + x] = result;
      }
    }
    _half = std::move(half);
  }
  return _half->Reduced(steps - 1);
}

}  // namespace engine

namespace engine::raster {
namespace {

// Four pixels at a time; the compiler turns these into the machine's vector instructions.
using Bytes = uint8_t __attribute__((vector_size(16)));
using Words = uint16_t __attribute__((vector_size(16)));
using Ints = int32_t __attribute__((vector_size(16)));
using Floats = float __attribute__((vector_size(16)));

#define ALWAYS_INLINE [[gnu::always_inline]] inline

ALWAYS_INLINE Bytes Load(const uint32_t* pixels) {
  Bytes result;
  std::memcpy(&result, pixels, sizeof(result));
  return result;
}
ALWAYS_INLINE void Store(uint32_t* pixels, Bytes value) { std::memcpy(pixels, &value, sizeof(value)); }

ALWAYS_INLINE Words Low(Bytes v) {
  return (Words)__builtin_shuffle(v, Bytes{}, Bytes{0, 16, 1, 16, 2, 16, 3, 16, 4, 16, 5, 16, 6, 16, 7, 16});
}
ALWAYS_INLINE Words High(Bytes v) {
  return (Words)__builtin_shuffle(v, Bytes{}, Bytes{8, 16, 9, 16, 10, 16, 11, 16, 12, 16, 13, 16, 14, 16, 15, 16});
}
ALWAYS_INLINE Bytes Pack(Words low, Words high) {
  return __builtin_shuffle((Bytes)low, (Bytes)high, Bytes{0, 2, 4, 6, 8, 10, 12, 14, 16, 18, 20, 22, 24, 26, 28, 30});
}
ALWAYS_INLINE Words Alphas(Words v) { return __builtin_shuffle(v, Words{3, 3, 3, 3, 7, 7, 7, 7}); }

/// a · b / 255, rounded.
ALWAYS_INLINE Words Multiply(Words a, Words b) {
  const Words product = a * b + 128;
  return (product + (product >> 8)) >> 8;
}

ALWAYS_INLINE Bytes Multiply(Bytes a, Bytes b) {
  return Pack(Multiply(Low(a), Low(b)), Multiply(High(a), High(b)));
}

ALWAYS_INLINE Bytes Over(Bytes source, Bytes below) {
  const Words low = Low(source), high = High(source);
  return source + Pack(Multiply(Low(below), 255 - Alphas(low)), Multiply(High(below), 255 - Alphas(high)));
}

ALWAYS_INLINE Bytes Repeat(uint32_t pixel) {
  const uint32_t all[4] = {pixel, pixel, pixel, pixel};
  return Load(all);
}

/// Each coverage value four times, once for each part of its pixel.
ALWAYS_INLINE Bytes Spread(const uint8_t* cover) {
  uint32_t four;
  std::memcpy(&four, cover, 4);
  const Bytes v = (Bytes)Ints{int32_t(four), 0, 0, 0};
  return __builtin_shuffle(v, Bytes{0, 0, 0, 0, 1, 1, 1, 1, 2, 2, 2, 2, 3, 3, 3, 3});
}

ALWAYS_INLINE uint32_t One(Bytes v) { return ((Ints)v)[0]; }
ALWAYS_INLINE Bytes One(uint32_t pixel) { return (Bytes)Ints{int32_t(pixel), 0, 0, 0}; }
ALWAYS_INLINE uint32_t Over(uint32_t source, uint32_t below) { return One(Over(One(source), One(below))); }
ALWAYS_INLINE uint32_t Multiply(uint32_t a, uint32_t b) { return One(Multiply(One(a), One(b))); }

/// Calls `four(i)` for whole groups of four pixels and `one(i)` for the rest.
template <class Four, class One>
ALWAYS_INLINE void Run(int count, Four&& four, One&& one) {
  int i = 0;
  for (; i + 4 <= count; i += 4) four(i);
  for (; i < count; i++) one(i);
}

void Blend(uint32_t* below, const uint32_t* source, int count) {
  Run(
      count, [&](int i) { Store(below + i, Over(Load(source + i), Load(below + i))); },
      [&](int i) { below[i] = Over(source[i], below[i]); });
}

void BlendTinted(uint32_t* below, const uint32_t* source, int count, uint32_t tint) {
  const Bytes tints = Repeat(tint);
  Run(
      count, [&](int i) { Store(below + i, Over(Multiply(Load(source + i), tints), Load(below + i))); },
      [&](int i) { below[i] = Over(Multiply(source[i], tint), below[i]); });
}

void BlendSolid(uint32_t* below, int count, uint32_t color) {
  if (color >> 24 == 255) {
    std::fill_n(below, count, color);
    return;
  }
  const Bytes colors = Repeat(color);
  Run(
      count, [&](int i) { Store(below + i, Over(colors, Load(below + i))); },
      [&](int i) { below[i] = Over(color, below[i]); });
}

/// One colour through a letter's shape.
void BlendCovered(uint32_t* below, const uint8_t* cover, int count, uint32_t color) {
  const Bytes colors = Repeat(color);
  Run(
      count,
      [&](int i) {
        uint32_t four;
        std::memcpy(&four, cover + i, 4);
        if (four) Store(below + i, Over(Multiply(colors, Spread(cover + i)), Load(below + i)));
      },
      [&](int i) {
        if (cover[i]) below[i] = Over(Multiply(color, cover[i] * 0x01010101u), below[i]);
      });
}

void Tint(uint32_t* pixels, int count, uint32_t tint) {
  const Bytes tints = Repeat(tint);
  Run(
      count, [&](int i) { Store(pixels + i, Multiply(Load(pixels + i), tints)); },
      [&](int i) { pixels[i] = Multiply(pixels[i], tint); });
}

void TakeCover(uint32_t* pixels, int count, const uint8_t* cover) {
  Run(
      count, [&](int i) { Store(pixels + i, Multiply(Load(pixels + i), Spread(cover + i))); },
      [&](int i) { pixels[i] = Multiply(pixels[i], cover[i] * 0x01010101u); });
}

void TakeColors(uint32_t* pixels, int count) {
  for (int i = 0; i < count; i++) {
    const uint32_t p = pixels[i];
    const uint32_t light = (((p >> 16) & 255) * 77 + ((p >> 8) & 255) * 150 + (p & 255) * 29) >> 8;
    pixels[i] = (p & 0xff000000) | light * 0x010101;
  }
}

/// Between two pixels; `part` from 0 to 256.
ALWAYS_INLINE uint32_t Mix(uint32_t a, uint32_t b, uint32_t part) {
  const uint32_t odd = 0x00ff00ff;
  const uint32_t even = ((a & odd) * (256 - part) + (b & odd) * part) >> 8;
  const uint32_t rest = ((a >> 8) & odd) * (256 - part) + ((b >> 8) & odd) * part;
  return (even & odd) | (rest & ~odd);
}

/// Reads one row of a scaled or turned bitmap, smoothly. `u` and `v` are 16.16 fixed point from texel corners.
template <bool isUpright>
void Fetch(uint32_t* out, int count, const Bitmap& bitmap, const Box& source, int64_t u, int64_t v, int64_t du,
           int64_t dv) {
  const int64_t minU = int64_t(source.x0) << 16, maxU = int64_t(source.x1 - 1) << 16;
  const int64_t minV = int64_t(source.y0) << 16, maxV = int64_t(source.y1 - 1) << 16;
  u -= 0x8000;
  v -= 0x8000;
  const uint32_t* upper = nullptr;
  const uint32_t* lower = nullptr;
  uint32_t partV = 0;
  auto findRows = [&] {
    const int64_t inside = std::clamp(v, minV, maxV);
    const int y = int(inside >> 16);
    upper = bitmap.Row(y);
    lower = bitmap.Row(std::min(y + 1, source.y1 - 1));
    partV = uint32_t(inside & 0xffff) >> 8;
  };
  findRows();
  for (int i = 0; i < count; i++) {
    const int64_t inside = std::clamp(u, minU, maxU);
    const int x = int(inside >> 16);
    const int next = std::min(x + 1, source.x1 - 1);
    const uint32_t partU = uint32_t(inside & 0xffff) >> 8;
    const uint32_t top = Mix(upper[x], upper[next], partU);
    out[i] = partV ? Mix(top, Mix(lower[x], lower[next], partU), partV) : top;
    u += du;
    if constexpr (!isUpright) {
      v += dv;
      findRows();
    }
  }
}

void FetchRow(uint32_t* out, int count, const Bitmap& bitmap, const Box& source, const Mapping& map, int x, int y) {
  auto fixed = [](float value) { return int64_t(std::clamp(value, -30000.f, 30000.f) * 65536); };
  const float px = x + 0.5f, py = y + 0.5f;
  const int64_t u = fixed(map.u0 + map.ux * px + map.uy * py), v = fixed(map.v0 + map.vx * px + map.vy * py);
  if (map.vx == 0) {
    Fetch<true>(out, count, bitmap, source, u, v, fixed(map.ux), 0);
  } else {
    Fetch<false>(out, count, bitmap, source, u, v, fixed(map.ux), fixed(map.vx));
  }
}

class Painter {
 public:
  Painter(const Recording& recording, uint32_t* pixels, int width, int y0, int y1)
      : _recording(recording), _pixels(pixels), _width(width), _band{0, y0, width, y1}, _row(width), _cover(width + 4),
        _other(width) {}

  void Draw(const Command& command) {
    const Box box = command.box.Intersect(_band);
    if (box.IsEmpty()) return;
    switch (command.kind) {
      case Command::Solid: return Rows(command, box, [&](int y, int x, int count) {
          if (!_isCovered) return BlendSolid(At(x, y), count, command.color);
          BlendCovered(At(x, y), _cover.data(), count, command.color);
        });
      case Command::Picture: return Rows(command, box, [&](int y, int x, int count) {
          PictureRow(command, y, x, count);
        });
      case Command::Glyphs: return Glyphs(command, box);
      case Command::Triangles: return Triangles(command, box);
    }
  }

 private:
  uint32_t* At(int x, int y) { return _pixels + size_t(y) * _width + x; }

  /// Calls `row(y, x, count)` with the coverage of each row worked out first, where it is not whole.
  template <class Row>
  void Rows(const Command& command, const Box& box, Row&& row) {
    const bool isShaped = command.edgeCount || command.sectorEdges || command.softClip >= 0;
    const int count = box.x1 - box.x0;
    _isCovered = isShaped;
    for (int y = box.y0; y < box.y1; y++) {
      if (isShaped) {
        std::fill_n(_cover.begin(), count, 255);
        CoverByEdges(command, y, box.x0, count);
        CoverBySoftClips(command.softClip, y, box.x0, count);
      }
      row(y, box.x0, count);
    }
  }

  static uint8_t Part(float distance) { return uint8_t(std::clamp(distance + 0.5f, 0.f, 1.f) * 255 + 0.5f); }
  static uint8_t Both(uint8_t a, uint8_t b) { return uint8_t((a * b + 127) / 255); }

  void CoverByEdges(const Command& command, int y, int x, int count) {
    for (int e = 0; e < command.edgeCount; e++) {
      const Edge& edge = _recording.edges[command.firstEdge + e];
      float distance = edge.At(x + 0.5f, y + 0.5f);
      for (int i = 0; i < count; i++, distance += edge.a) _cover[i] = Both(_cover[i], Part(distance));
    }
    if (!command.sectorEdges) return;
    const Edge& from = _recording.edges[command.firstSector];
    const Edge& to = _recording.edges[command.firstSector + 1];
    for (int i = 0; i < count; i++) {
      const float a = from.At(x + i + 0.5f, y + 0.5f), b = to.At(x + i + 0.5f, y + 0.5f);
      _cover[i] = Both(_cover[i], Part(command.isWideSector ? std::max(a, b) : std::min(a, b)));
    }
  }

  void CoverBySoftClips(int index, int y, int x, int count) {
    auto ramp = [](float place, float from, float to, float softness) {
      return softness > 0 ? std::clamp(std::min(place - from, to - place) / softness, 0.f, 1.f) : 1;
    };
    for (; index >= 0; index = _recording.softClips[index].outer) {
      const SoftClip& clip = _recording.softClips[index];
      const float down = ramp(y + 0.5f, clip.area.y, Bottom(clip.area), clip.softness.y);
      // Only the margins need a look at every pixel.
      const float leftEnd = clip.area.x + clip.softness.x, rightStart = Right(clip.area) - clip.softness.x;
      const auto whole = uint8_t(down * 255 + 0.5f);
      for (int i = 0; i < count; i++) {
        const float place = x + i + 0.5f;
        if (whole == 255 && place >= leftEnd && place < rightStart) {
          i += int(rightStart - place);
          continue;
        }
        _cover[i] = Both(_cover[i], uint8_t(down * ramp(place, clip.area.x, Right(clip.area), clip.softness.x) * 255 + 0.5f));
      }
    }
  }

  void PictureRow(const Command& command, int y, int x, int count) {
    const bool isTinted = command.color != 0xffffffff;
    uint32_t* below = At(x, y);
    const uint32_t* direct = nullptr;
    if (command.isDirect) {
      direct = command.bitmap->Row(y + int(command.map.v0)) + x + int(command.map.u0);
      if (!command.grey && !command.mask && !_isCovered) {
        if (isTinted) return BlendTinted(below, direct, count, command.color);
        if (!command.bitmap->isOpaque) return Blend(below, direct, count);
        std::copy_n(direct, count, below);
        return;
      }
      std::copy_n(direct, count, _row.begin());
    } else {
      FetchRow(_row.data(), count, *command.bitmap, command.source, command.map, x, y);
    }
    if (command.grey) TakeColors(_row.data(), count);
    if (isTinted) Tint(_row.data(), count, command.color);
    if (command.mask) {
      const Box all = {0, 0, command.mask->width, command.mask->height};
      FetchRow(_other.data(), count, *command.mask, all, command.maskMap, x, y);
      for (int i = 0; i < count; i++) _row[i] = Multiply(_row[i], (_other[i] >> 24) * 0x01010101u);
    }
    if (_isCovered) TakeCover(_row.data(), count, _cover.data());
    Blend(below, _row.data(), count);
  }

  void Glyphs(const Command& command, const Box& box) {
    for (size_t i = command.first; i < command.first + command.count; i++) {
      const PlacedGlyph& glyph = _recording.glyphs[i];
      const Coverage& shape = *glyph.shape;
      const Box area = box.Intersect({glyph.x, glyph.y, glyph.x + shape.width, glyph.y + shape.height});
      if (area.IsEmpty()) continue;
      const int count = area.x1 - area.x0;
      for (int y = area.y0; y < area.y1; y++) {
        const uint8_t* cover = shape.values + size_t(y - glyph.y) * shape.width + area.x0 - glyph.x;
        if (command.softClip >= 0) {
          std::copy_n(cover, count, _cover.begin());
          CoverBySoftClips(command.softClip, y, area.x0, count);
          cover = _cover.data();
        }
        BlendCovered(At(area.x0, y), cover, count, glyph.color);
      }
    }
  }

  void Triangles(const Command& command, const Box& box) {
    for (size_t i = command.first; i < command.first + command.count; i += 3) {
      Triangle(command, box, &_recording.corners[i]);
    }
  }

  void Triangle(const Command& command, const Box& box, const Corner* corners) {
    const Corner *a = corners, *b = corners + 1, *c = corners + 2;
    if (b->y < a->y) std::swap(a, b);
    if (c->y < b->y) std::swap(b, c);
    if (b->y < a->y) std::swap(a, b);
    // A row belongs to a triangle when the middle of its pixels does, so that neighbours never share or miss one.
    const int from = std::max(box.y0, int(std::ceil(a->y - 0.5f))), to = std::min(box.y1, int(std::ceil(c->y - 0.5f)));
    if (from >= to) return;
    const float area = (b->x - a->x) * (c->y - a->y) - (c->x - a->x) * (b->y - a->y);
    if (area == 0) return;

    // What a step to the right and a step down add to each value.
    auto slopes = [&](float va, float vb, float vc) {
      const float ab = vb - va, ac = vc - va;
      return std::pair{(ab * (c->y - a->y) - ac * (b->y - a->y)) / area, (ac * (b->x - a->x) - ab * (c->x - a->x)) / area};
    };
    Floats right, down;
    bool isFlat = true;
    for (int i = 0; i < 4; i++) {
      isFlat &= a->color[i] == b->color[i] && a->color[i] == c->color[i];
      std::tie(right[i], down[i]) = slopes(a->color[i], b->color[i], c->color[i]);
    }
    const Floats start = {a->color[0], a->color[1], a->color[2], a->color[3]};
    const uint32_t flat = One(PackFloats(start));
    Mapping map;
    if (command.bitmap) {
      std::tie(map.ux, map.uy) = slopes(a->u, b->u, c->u);
      std::tie(map.vx, map.vy) = slopes(a->v, b->v, c->v);
      map.u0 = a->u - map.ux * a->x - map.uy * a->y;
      map.v0 = a->v - map.vx * a->x - map.vy * a->y;
    }

    auto cross = [](const Corner* top, const Corner* bottom, float y) {
      return top->x + (bottom->x - top->x) * ((y - top->y) / (bottom->y - top->y));
    };
    for (int y = from; y < to; y++) {
      const float middle = y + 0.5f;
      float left = cross(a, c, middle), end = middle < b->y ? cross(a, b, middle) : cross(b, c, middle);
      if (left > end) std::swap(left, end);
      const int x = std::max(box.x0, int(std::ceil(left - 0.5f))), count = std::min(box.x1, int(std::ceil(end - 0.5f))) - x;
      if (count <= 0) continue;
      const bool isPlain = !command.bitmap && command.softClip < 0;
      if (isFlat && isPlain) {
        BlendSolid(At(x, y), count, flat);
        continue;
      }
      Floats color = start + right * (x + 0.5f - a->x) + down * (middle - a->y);
      for (int i = 0; i < count; i++, color += right) _row[i] = One(PackFloats(color));
      if (command.bitmap) {
        FetchRow(_other.data(), count, *command.bitmap, command.source, map, x, y);
        for (int i = 0; i < count; i++) _row[i] = Multiply(_row[i], _other[i]);
      }
      if (command.softClip >= 0) {
        std::fill_n(_cover.begin(), count, 255);
        CoverBySoftClips(command.softClip, y, x, count);
        TakeCover(_row.data(), count, _cover.data());
      }
      Blend(At(x, y), _row.data(), count);
    }
  }

  ALWAYS_INLINE static Bytes PackFloats(Floats color) {
    const Ints whole = __builtin_convertvector(color + 0.5f, Ints);
    const Ints low = whole < 0 ? Ints{} : whole, inside = low > 255 ? Ints{} + 255 : low;
    return __builtin_shuffle((Bytes)inside, Bytes{0, 4, 8, 12, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1});
  }

  const Recording& _recording;
  uint32_t* _pixels;
  int _width;
  Box _band;
  std::vector<uint32_t> _row;
  std::vector<uint8_t> _cover;
  std::vector<uint32_t> _other;
  bool _isCovered = false;
};

}  // namespace

uint32_t Premultiply(const Color& color) {
  auto byte = [](float part) { return uint32_t(std::clamp(part, 0.f, 1.f) * 255 + 0.5f); };
  const float alpha = std::clamp(color.a, 0.f, 1.f);
  return byte(alpha) << 24 | byte(color.r * alpha) << 16 | byte(color.g * alpha) << 8 | byte(color.b * alpha);
}

void Draw(const Recording& recording, uint32_t* pixels, int width, int y0, int y1) {
  Painter painter(recording, pixels, width, y0, y1);
  for (const Command& command : recording.commands) painter.Draw(command);
}

}  // namespace engine::raster
