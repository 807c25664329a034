/*
 * Draws recorded commands with the processor into 32-bit pixels that hold alpha in the top byte,
 * then red, green and blue, with alpha multiplied in. Draw makes a Painter for the rows from `y0`
 * to `y1` and hands it the commands in order, since later ones lie over earlier ones. The Painter
 * clips each to its band, works out how far pixels are covered, fetches or shades a row into its
 * own buffers and blends that into the picture. Hash condenses a command and what it refers to
 * into one number. Bitmap::Reduced makes halved copies of a bitmap and keeps them.
 */
#include "engine/draw/raster.hpp"

#include <bit>

namespace engine {

uint64_t Bitmap::NextId() {
  static std::atomic<uint64_t> last = 0;
  // Ids start at 1, and the atomic step keeps two threads from getting the same one. Hash uses the
  // id in place of the pixels.
  return ++last;
}

// Each call goes one halving down and leaves the remaining steps to the half, so Reduced(2) of 100
// × 60 gives 25 × 15. A half is made when first needed and then reused. The reference points into
// this bitmap or its chain of halves, so it must not outlive the bitmap. A single pixel returns
// itself, however many steps are left.
const Bitmap& Bitmap::Reduced(int steps) const {
  if (steps <= 0 || (width < 2 && height < 2)) return *this;
  if (!_half) {
    auto half = std::make_unique<Bitmap>();
    half->width = std::max(1, width / 2);
    half->height = std::max(1, height / 2);
    half->isOpaque = isOpaque;
    half->pixels.resize(size_t(half->width) * half->height);
    for (int y = 0; y < half->height; y++) {
      // The limits here and below matter for a side of 1, where the second row or column would lie
      // outside. The one there is counts twice then.
      const uint32_t* upper = Row(std::min(2 * y, height - 1));
      const uint32_t* lower = Row(std::min(2 * y + 1, height - 1));
      for (int x = 0; x < half->width; x++) {
        const int left = std::min(2 * x, width - 1), right = std::min(2 * x + 1, width - 1);
        uint32_t result = 0;
        for (int shift = 0; shift < 32; shift += 8) {
          auto part = [shift](uint32_t pixel) { return (pixel >> shift) & 255; };
          const uint32_t sum = part(upper[left]) + part(upper[right]) + part(lower[left]) + part(lower[right]);
          // Adding 2 rounds to the nearest: 10, 11, 11 and 11 give 45 / 4 = 11. Four times 255
          // stays 255, so the half of an opaque bitmap is opaque, as `isOpaque` says.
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

// Four pixels at a time, written without any instruction set's own functions. The two halves of each pixel, red and
// blue or alpha and green, are multiplied as 16-bit numbers.
using Pixels = uint32_t __attribute__((vector_size(16)));
using Words = uint16_t __attribute__((vector_size(16)));
using Ints = int32_t __attribute__((vector_size(16)));
using Floats = float __attribute__((vector_size(16)));

#define ALWAYS_INLINE [[gnu::always_inline]] inline

// Picks bytes 0 and 2 of a pixel and leaves eight free bits above each, room for the product of
// two bytes.
constexpr uint32_t HALF = 0x00ff00ff;

ALWAYS_INLINE Pixels Load(const uint32_t* pixels) {
  Pixels result;
  // Copying works at any address, while reading through a vector pointer would need one that is a
  // multiple of 16.
  std::memcpy(&result, pixels, sizeof(result));
  return result;
}
ALWAYS_INLINE void Store(uint32_t* pixels, Pixels value) { std::memcpy(pixels, &value, sizeof(value)); }

/// a · b / 255, rounded, for both numbers of a half.
ALWAYS_INLINE Pixels MultiplyHalf(Pixels a, Pixels b) {
  // The largest case still fits 16 bits: 255 · 255 + 128 = 65153, plus its upper byte 254 is
  // 65407, and the shift gives 255. So multiplying by 255 changes nothing, which callers use for
  // white tints.
  const Words product = (Words)a * (Words)b + 128;
  return (Pixels)((product + (product >> 8)) >> 8);
}

ALWAYS_INLINE Pixels Multiply(Pixels a, Pixels b) {
  return MultiplyHalf(a & HALF, b & HALF) | MultiplyHalf((a >> 8) & HALF, (b >> 8) & HALF) << 8;
}

/// Every part of `a` times the number from 0 to 255 that stands in its pixel of `b`.
ALWAYS_INLINE Pixels Scale(Pixels a, Pixels b) {
  // The number is copied into both halves, so it must not exceed 255, or it would spill into its
  // neighbour.
  const Pixels both = b | b << 16;
  return MultiplyHalf(a & HALF, both) | MultiplyHalf((a >> 8) & HALF, both) << 8;
}

// The sum needs no limit as long as no colour part of `source` exceeds its alpha; otherwise a part
// could overflow into the next byte. Half-clear red 0x80800000 over white leaves 127 of each part
// below and gives 0xffff7f7f.
ALWAYS_INLINE Pixels Over(Pixels source, Pixels below) { return source + Scale(below, 255 - (source >> 24)); }

ALWAYS_INLINE Pixels Repeat(uint32_t pixel) { return Pixels{pixel, pixel, pixel, pixel}; }
ALWAYS_INLINE Pixels Covers(const uint8_t* cover) { return Pixels{cover[0], cover[1], cover[2], cover[3]}; }

// The single forms do the same vector arithmetic in one lane, so a pixel comes out alike whether
// it falls into a group of four or into the rest. Where a row is split leaves no seam.
ALWAYS_INLINE uint32_t Multiply(uint32_t a, uint32_t b) { return Multiply(Pixels{a}, Pixels{b})[0]; }
ALWAYS_INLINE uint32_t Scale(uint32_t a, uint32_t b) { return Scale(Pixels{a}, Pixels{b})[0]; }
ALWAYS_INLINE uint32_t Over(uint32_t source, uint32_t below) { return Over(Pixels{source}, Pixels{below})[0]; }

/// Calls `four(i)` for whole groups of four pixels and `one(i)` for the rest.
template <class Four, class One>
ALWAYS_INLINE void Run(int count, Four&& four, One&& one) {
  int i = 0;
  // A count of 10 gives groups at 0 and 4, then single pixels 8 and 9, so nothing beyond `count`
  // is touched.
  for (; i + 4 <= count; i += 4) four(i);
  for (; i < count; i++) one(i);
}

void Blend(uint32_t* below, const uint32_t* source, int count) {
  Run(
      count, [&](int i) { Store(below + i, Over(Load(source + i), Load(below + i))); },
      [&](int i) { below[i] = Over(source[i], below[i]); });
}

// The tint has its alpha multiplied in like the source, so their product does too and can go
// straight to Over.
void BlendTinted(uint32_t* below, const uint32_t* source, int count, uint32_t tint) {
  const Pixels tints = Repeat(tint);
  Run(
      count, [&](int i) { Store(below + i, Over(Multiply(Load(source + i), tints), Load(below + i))); },
      [&](int i) { below[i] = Over(Multiply(source[i], tint), below[i]); });
}

void BlendSolid(uint32_t* below, int count, uint32_t color) {
  // An opaque colour hides all that is below, so nothing has to be read.
  if (color >> 24 == 255) {
    std::fill_n(below, count, color);
    return;
  }
  const Pixels colors = Repeat(color);
  Run(
      count, [&](int i) { Store(below + i, Over(colors, Load(below + i))); },
      [&](int i) { below[i] = Over(color, below[i]); });
}

/// One colour through a letter's shape.
void BlendCovered(uint32_t* below, const uint8_t* cover, int count, uint32_t color) {
  const Pixels colors = Repeat(color);
  Run(
      count,
      [&](int i) {
        uint32_t four;
        // Four covers are read as one number, so that a group without any is left alone with a
        // single test.
        std::memcpy(&four, cover + i, 4);
        if (four) Store(below + i, Over(Scale(colors, Covers(cover + i)), Load(below + i)));
      },
      [&](int i) {
        if (cover[i]) below[i] = Over(Scale(color, cover[i]), below[i]);
      });
}

void Tint(uint32_t* pixels, int count, uint32_t tint) {
  const Pixels tints = Repeat(tint);
  Run(
      count, [&](int i) { Store(pixels + i, Multiply(Load(pixels + i), tints)); },
      [&](int i) { pixels[i] = Multiply(pixels[i], tint); });
}

void TakeCover(uint32_t* pixels, int count, const uint8_t* cover) {
  Run(
      count, [&](int i) { Store(pixels + i, Scale(Load(pixels + i), Covers(cover + i))); },
      [&](int i) { pixels[i] = Scale(pixels[i], cover[i]); });
}

void TakeColors(uint32_t* pixels, int count) {
  for (int i = 0; i < count; i++) {
    const uint32_t p = pixels[i];
    // The weights add up to 256, so white stays 255. A weighted mean is no more than the largest
    // part, so the grey stays within alpha.
    const uint32_t light = (((p >> 16) & 255) * 77 + ((p >> 8) & 255) * 150 + (p & 255) * 29) >> 8;
    pixels[i] = (p & 0xff000000) | light * 0x010101;
  }
}

/// Between two pixels; `part` from 0 to 255 counts 256ths.
ALWAYS_INLINE Pixels Mix(Pixels a, Pixels b, Pixels part) {
  // The two weights add up to 256, so no sum exceeds 255 · 256 = 65280, which fits 16 bits. A part
  // of 0 returns `a` unchanged, and two equal pixels stay as they are.
  const Words both = (Words)(part | part << 16);
  auto half = [&](Pixels x, Pixels y) { return (Pixels)(((Words)x * (256 - both) + (Words)y * both) >> 8); };
  return half(a & HALF, b & HALF) | half((a >> 8) & HALF, (b >> 8) & HALF) << 8;
}

/// A run of places along one axis of a bitmap, each between two texels.
struct Track {
  Floats at, step, least, most;

  // The middle of texel k lies at k + 0.5, so half a texel is taken off: a place of 3.25 then
  // means a quarter of the way from texel 3 to texel 4. The four lanes hold neighbouring pixels,
  // hence a step of four times `by`.
  Track(float start, float by, int first, int end)
      : at(start - 0.5f + by * Floats{0, 1, 2, 3}),
        step(Floats{} + 4 * by),
        least(Floats{} + float(first)),
        most(Floats{} + float(end - 1)) {}

  /// The next four in 256ths of a texel. A place that is no number counts as the first texel.
  ALWAYS_INLINE Ints Next() {
    const Floats low = at > least ? at : least, inside = low < most ? low : most;
    at += step;
    // 3.25 becomes 832; callers get the texel from 832 >> 8 = 3 and the part from 832 & 255 = 64.
    return __builtin_convertvector(inside * 256.f, Ints);
  }
};

ALWAYS_INLINE Pixels Gather(const Bitmap& bitmap, const Ints& rows, const Ints& columns) {
  const uint32_t* all = bitmap.pixels.data();
  auto one = [&](int k) { return all[size_t(rows[k]) * bitmap.width + columns[k]]; };
  return Pixels{one(0), one(1), one(2), one(3)};
}

/// Reads one row of a scaled or turned bitmap, smoothly. Writes up to three pixels beyond `count`.
void FetchRow(uint32_t* out, int count, const Bitmap& bitmap, const Box& source, const Mapping& map, int x, int y) {
  // Pixels are sampled at their middles. The mapping turns these into texel coordinates, and the
  // tracks carry on from there by addition.
  const float px = x + 0.5f, py = y + 0.5f;
  const float u = map.u0 + map.ux * px + map.uy * py, v = map.v0 + map.vx * px + map.vy * py;
  const int lastX = source.x1 - 1, lastY = source.y1 - 1;
  Track across(u, map.ux, source.x0, source.x1), down(v, map.vx, source.y0, source.y1);

  // Here v stays the same along the whole row, so one pair of bitmap rows serves all its pixels
  // and lane 0 speaks for all four.
  if (map.vx == 0) {
    const Ints place = down.Next();
    const uint32_t* upper = bitmap.Row(place[0] >> 8);
    const uint32_t* lower = bitmap.Row(std::min((place[0] >> 8) + 1, lastY));
    const Pixels partV = (Pixels)(place & 255);
    for (int i = 0; i < count; i += 4) {
      const Ints at = across.Next(), column = at >> 8;
      // The last column is its own neighbour, so that nothing from outside `source` bleeds in,
      // even if the bitmap goes on there.
      const Ints next = column < lastX ? column + 1 : column;
      auto read = [&](const uint32_t* row) {
        const Pixels a = {row[column[0]], row[column[1]], row[column[2]], row[column[3]]};
        const Pixels b = {row[next[0]], row[next[1]], row[next[2]], row[next[3]]};
        return Mix(a, b, (Pixels)(at & 255));
      };
      // With a part of 0 the lower row would add nothing, so it isn't read.
      Store(out + i, partV[0] ? Mix(read(upper), read(lower), partV) : read(upper));
    }
    return;
  }
  for (int i = 0; i < count; i += 4) {
    // In a turned bitmap each pixel has its own row, so all four neighbours are gathered texel by
    // texel.
    const Ints atU = across.Next(), atV = down.Next();
    const Ints column = atU >> 8, row = atV >> 8;
    const Ints next = column < lastX ? column + 1 : column, below = row < lastY ? row + 1 : row;
    auto read = [&](const Ints& rows, const Ints& columns) { return Gather(bitmap, rows, columns); };
    const Pixels partU = (Pixels)(atU & 255), partV = (Pixels)(atV & 255);
    Store(out + i, Mix(Mix(read(row, column), read(row, next), partU),
                       Mix(read(below, column), read(below, next), partU), partV));
  }
}

/// The same for a bitmap that goes on for ever in all directions.
void FetchRepeated(uint32_t* out, int count, const Bitmap& bitmap, const Mapping& map, int x, int y) {
  const float px = x + 0.5f, py = y + 0.5f;
  Floats u = map.u0 + map.uy * py + map.ux * (px + Floats{0, 1, 2, 3}) - 0.5f;
  Floats v = map.v0 + map.vy * py + map.vx * (px + Floats{0, 1, 2, 3}) - 0.5f;
  auto inside = [](Floats place, float size) {
    const Floats turns = place / size;
    const Floats whole = __builtin_convertvector(__builtin_convertvector(turns, Ints), Floats);
    // Conversion cuts towards zero, so for negative places one more turn is taken off. With a size
    // of 10, -3 gives -0.3 turns, cut to 0 and lowered to -1, and the rest is -3 + 10 = 7.
    const Floats rest = place - (whole > turns ? whole - 1.f : whole) * size;
    // Places that are no numbers or too far away end up somewhere inside, too.
    const Floats low = rest > 0.f ? rest : Floats{}, most = Floats{} + (size - 1 / 256.f);
    // The rest can round up to `size` itself. The limit of 1/256 below it keeps the texel at
    // `size` - 1 at most, with a part of 255.
    return __builtin_convertvector((low < most ? low : most) * 256.f, Ints);
  };
  for (int i = 0; i < count; i += 4, u += 4 * map.ux, v += 4 * map.vx) {
    const Ints atU = inside(u, float(bitmap.width)), atV = inside(v, float(bitmap.height));
    const Ints column = atU >> 8, row = atV >> 8;
    // The neighbour of the last texel is the first one, which joins the copies without a seam.
    const Ints next = column + 1 < bitmap.width ? column + 1 : 0, below = row + 1 < bitmap.height ? row + 1 : 0;
    const Pixels partU = (Pixels)(atU & 255), partV = (Pixels)(atV & 255);
    auto read = [&](const Ints& rows, const Ints& columns) { return Gather(bitmap, rows, columns); };
    Store(out + i, Mix(Mix(read(row, column), read(row, next), partU),
                       Mix(read(below, column), read(below, next), partU), partV));
  }
}

/// Whether a row of the source is all of one colour, as the stretched parts of a frame are.
bool IsPlain(const uint32_t* texels, int count) {
  // Stops at the first difference, so an ordinary picture costs little more than a glance. A
  // single texel counts as plain.
  for (int i = 1; i < count; i++) {
    if (texels[i] != texels[0]) return false;
  }
  return true;
}

// Draws commands into the rows of one band. The buffers are reused from row to row, so a painter
// can do one thing at a time, and `_cover` is valid just for the row being drawn.
class Painter {
 public:
  // The buffers have four spare places because fetching and shading work in whole groups and may
  // write up to three pixels beyond the row.
  Painter(const Recording& recording, uint32_t* pixels, int width, int y0, int y1)
      : _recording(recording),
        _pixels(pixels),
        _width(width),
        _band{0, y0, width, y1},
        _row(width + 4),
        _other(width + 4),
        _covers(width + 4) {}

  void Draw(const Command& command) {
    // Everything below relies on this box lying within the band; the writes themselves aren't
    // checked again.
    const Box box = command.box.Intersect(_band);
    if (box.IsEmpty()) return;
    switch (command.kind) {
      case Command::Solid:
        return Rows(command, box, [&](int y, int x, int count) {
          if (!_cover) return BlendSolid(At(x, y), count, command.color);
          BlendCovered(At(x, y), _cover, count, command.color);
        });
      case Command::Picture:
        return Rows(command, box, [&](int y, int x, int count) { PictureRow(command, y, x, count); });
      case Command::Glyphs:
        return Glyphs(command, box);
      case Command::Triangles:
        return Triangles(command, box);
    }
  }

 private:
  // `_pixels` points to row 0 of the whole picture, not to the first row of the band.
  uint32_t* At(int x, int y) { return _pixels + size_t(y) * _width + x; }

  /// Calls `row(y, x, count)` for what shows of each row, with `_cover` set where that is not whole.
  template <class Row>
  void Rows(const Command& command, const Box& box, Row&& row) {
    // Drawing glyphs or triangles may have left this pointing at an older row's cover, which the
    // quick way below must not use.
    _cover = nullptr;
    if (!command.edgeCount && !command.sectorEdges && command.softClip < 0) {
      for (int y = box.y0; y < box.y1; y++) row(y, box.x0, box.x1 - box.x0);
      return;
    }
    for (int y = box.y0; y < box.y1; y++) {
      int from = 0, to = box.x1 - box.x0;
      _cover = _covers.data();
      // Each row starts out whole, and the three steps after this multiply their cover into it.
      std::fill_n(_cover, to, 255);
      CoverByEdges(command, y, box.x0, from, to);
      if (from >= to) continue;
      // From here on `_cover[0]` belongs to the first pixel that shows. If the box starts at 10
      // and the edges leave 3 to 20, `row` gets x = 13 and a count of 17.
      _cover += from;
      CoverBySector(command, y, box.x0 + from, to - from);
      CoverBySoftClips(command.softClip, y, box.x0 + from, to - from);
      row(y, box.x0 + from, to - from);
    }
  }

  // Turns the distance of a pixel's middle from an edge, positive inside, into cover: -0.5 gives
  // 0, 0 gives 128, and 0.5 or more gives 255.
  static uint8_t Part(float distance) { return uint8_t(std::clamp(distance + 0.5f, 0.f, 1.f) * 255 + 0.5f); }
  static uint8_t Both(uint8_t a, uint8_t b) { return uint8_t((a * b + 127) / 255); }

  /// Narrows the row to what lies inside all edges, and covers the few pixels that an edge runs through.
  void CoverByEdges(const Command& command, int y, int x, int& from, int& to) {
    for (int e = 0; e < command.edgeCount; e++) {
      const Edge& edge = _recording.edges[command.firstEdge + e];
      const float distance = edge.At(x + 0.5f, y + 0.5f);
      // The index at which the distance reaches `wanted`, kept within the row. It divides by
      // `edge.a`, so it is used just where that is clearly not zero.
      auto where = [&](float wanted) { return int(std::clamp((wanted - distance) / edge.a, float(from), float(to))); };
      int begin = from, end = to;
      if (edge.a > 1e-6f) {
        // Inside lies to the right. With `a` = 1 and a distance of -4.2 at the first pixel, the
        // row starts at 3 and cover is worked out for 3 and 4; from 5 on, pixels are whole.
        from = begin = where(-0.5f);
        end = std::min(to, where(0.5f) + 1);
      } else if (edge.a < -1e-6f) {
        // Inside lies to the left, so whole pixels come first and the end moves in. An edge that
        // runs almost level takes neither branch, and the whole row gets its cover.
        begin = where(0.5f);
        to = end = std::min(to, where(-0.5f) + 1);
      }
      for (int i = begin; i < end; i++) _cover[i] = Both(_cover[i], Part(distance + i * edge.a));
    }
  }

  void CoverBySector(const Command& command, int y, int x, int count) {
    if (!command.sectorEdges) return;
    const Edge& from = _recording.edges[command.firstSector];
    const Edge& to = _recording.edges[command.firstSector + 1];
    for (int i = 0; i < count; i++) {
      const float a = from.At(x + i + 0.5f, y + 0.5f), b = to.At(x + i + 0.5f, y + 0.5f);
      // The smaller distance means inside both edges, for a sector of up to half a turn. The
      // larger means inside at least one, for a wider sector.
      _cover[i] = Both(_cover[i], Part(command.isWideSector ? std::max(a, b) : std::min(a, b)));
    }
  }

  void CoverBySoftClips(int index, int y, int x, int count) {
    auto ramp = [](float place, float from, float to, float softness) {
      // Rises from 0 at either border to 1 at `softness` inside it: 4.5 pixels in with a softness
      // of 10 gives 0.45. Without softness it is 1 everywhere, so it fades but doesn't cut off.
      return softness > 0 ? std::clamp(std::min(place - from, to - place) / softness, 0.f, 1.f) : 1;
    };
    // Clips are linked from the inside out by `outer`, and a negative index ends the chain. Their
    // covers multiply.
    for (; index >= 0; index = _recording.softClips[index].outer) {
      const SoftClip& clip = _recording.softClips[index];
      const float down = ramp(y + 0.5f, clip.area.y, Bottom(clip.area), clip.softness.y);
      // Only the margins need a look at every pixel.
      const float leftEnd = clip.area.x + clip.softness.x, rightStart = Right(clip.area) - clip.softness.x;
      const auto whole = uint8_t(down * 255 + 0.5f);
      for (int i = 0; i < count; i++) {
        const float place = x + i + 0.5f;
        if (whole == 255 && place >= leftEnd && place < rightStart) {
          // Jumps to the right margin, together with the loop's own step: from 20.5 with a margin
          // from 80, it adds 59 and goes on at 80.5.
          i += int(rightStart - place);
          continue;
        }
        _cover[i] =
            Both(_cover[i], uint8_t(down * ramp(place, clip.area.x, Right(clip.area), clip.softness.x) * 255 + 0.5f));
      }
    }
  }

  void PictureRow(const Command& command, int y, int x, int count) {
    const bool isTinted = command.color != 0xffffffff;
    uint32_t* below = At(x, y);
    const uint32_t* direct = nullptr;
    if (command.isDirect) {
      // A direct picture has a texel for every pixel, so the mapping is just an offset and nothing
      // needs mixing.
      direct = command.bitmap->Row(y + int(command.map.v0)) + x + int(command.map.u0);
      if (!command.grey && !command.mask && !_cover) {
        if (isTinted) return BlendTinted(below, direct, count, command.color);
        if (!command.bitmap->isOpaque) return Blend(below, direct, count);
        // With no tint, cover, mask or grey, opaque pixels simply replace what is below.
        std::copy_n(direct, count, below);
        return;
      }
      // The bitmap may be drawn again elsewhere, so the changes below are made to a copy.
      std::copy_n(direct, count, _row.begin());
    } else {
      if (PlainRow(command, y, below, count)) return;
      FetchRow(_row.data(), count, *command.bitmap, command.source, command.map, x, y);
    }
    // Grey goes before the tint, or it would take away the tint's colour as well.
    if (command.grey) TakeColors(_row.data(), count);
    if (isTinted) Tint(_row.data(), count, command.color);
    if (command.mask) {
      const Box all = {0, 0, command.mask->width, command.mask->height};
      FetchRow(_other.data(), count, *command.mask, all, command.maskMap, x, y);
      // Just the mask's alpha counts; its colours are ignored.
      for (int i = 0; i < count; i++) _row[i] = Scale(_row[i], _other[i] >> 24);
    }
    if (_cover) TakeCover(_row.data(), count, _cover);
    Blend(below, _row.data(), count);
  }

  /// Draws a row whose pixels are all alike, and tells whether it was one.
  bool PlainRow(const Command& command, int y, uint32_t* below, int count) {
    const Mapping& map = command.map;
    // One solid run can stand for the row only if v stays the same along it and nothing changes
    // from pixel to pixel, as cover or a mask would.
    if (map.vx != 0 || map.uy != 0 || command.grey || command.mask || _cover) return false;
    const Box& source = command.source;
    // The same place that FetchRow would find, with the same limits, so plain and other rows fit
    // together.
    const float v = std::clamp(map.v0 + map.vy * (y + 0.5f) - 0.5f, float(source.y0), float(source.y1 - 1));
    const int upper = int(v), lower = std::min(upper + 1, source.y1 - 1), width = source.x1 - source.x0;
    const uint32_t* texels = command.bitmap->Row(upper) + source.x0;
    const uint32_t* next = command.bitmap->Row(lower) + source.x0;
    if (!IsPlain(texels, width) || (lower != upper && !IsPlain(next, width))) return false;
    // Both rows are plain, so mixing their first texels gives the colour of every pixel. At 2.25,
    // rows 2 and 3 mix with a part of 64.
    const uint32_t color = Mix(Pixels{*texels}, Pixels{*next}, Pixels{uint32_t((v - upper) * 256)})[0];
    // An untinted command has the colour white, which leaves the product as it is, so no test is
    // needed.
    BlendSolid(below, count, Multiply(color, command.color));
    return true;
  }

  void Glyphs(const Command& command, const Box& box) {
    for (size_t i = command.first; i < command.first + command.count; i++) {
      const PlacedGlyph& glyph = _recording.glyphs[i];
      const Coverage& shape = *glyph.shape;
      const Box area = box.Intersect({glyph.x, glyph.y, glyph.x + shape.width, glyph.y + shape.height});
      if (area.IsEmpty()) continue;
      const int count = area.x1 - area.x0;
      for (int y = area.y0; y < area.y1; y++) {
        // The box may cut the glyph at the top and left, so reading starts that many rows and
        // columns into its shape.
        const uint8_t* cover = shape.values + size_t(y - glyph.y) * shape.width + area.x0 - glyph.x;
        if (command.softClip >= 0) {
          _cover = _covers.data();
          // Soft clips are worked into a copy, since the shape itself is shared by all places
          // where the letter stands.
          std::copy_n(cover, count, _cover);
          CoverBySoftClips(command.softClip, y, area.x0, count);
          cover = _cover;
        }
        BlendCovered(At(area.x0, y), cover, count, glyph.color);
      }
    }
  }

  void Triangles(const Command& command, const Box& box) {
    const Corner* corners = _recording.corners.data();
    // Three indices make a triangle, so `count` must be a multiple of 3. They count from the start
    // of the recording's corners, not from the command's own.
    for (size_t i = command.first; i < command.first + command.count; i += 3) {
      const uint32_t* index = &_recording.indices[i];
      Triangle(command, box, corners + index[0], corners + index[1], corners + index[2]);
    }
  }

  /// The first pixel whose middle lies at or behind a place. A pixel belongs to the triangle that holds its middle, so
  /// that neighbours never share or miss one.
  static int FirstPixel(float place) {
    const float edge = place - 0.5f;
    // Rounds up: 2.6 - 0.5 = 2.1 is cut to 2 and raised to 3, while 2.5 gives exactly 2. Below
    // zero the cut already goes upwards.
    const int whole = int(edge);
    return whole + (float(whole) < edge);
  }

  /// The side between two corners, from the upper one down.
  struct Side {
    float x, y, slope;

    // Two corners at the same height make the slope infinite or no number. Triangle never asks
    // such a side for a place, as no row's middle lies between its ends.
    Side(const Corner* top, const Corner* bottom)
        : x(top->x), y(top->y), slope((bottom->x - top->x) / (bottom->y - top->y)) {}
    float At(float row) const { return x + (row - y) * slope; }
  };

  void Triangle(const Command& command, const Box& box, const Corner* a, const Corner* b, const Corner* c) {
    // Three swaps sort the corners from top to bottom, so that `a` to `c` is the one side that
    // spans all rows.
    if (b->y < a->y) std::swap(a, b);
    if (c->y < b->y) std::swap(b, c);
    if (b->y < a->y) std::swap(a, b);
    const int from = std::max(box.y0, FirstPixel(a->y)), to = std::min(box.y1, FirstPixel(c->y));
    if (from >= to) return;
    // Twice the area, with a sign for the direction of turning. The sign cancels out in the
    // slopes, so either direction is drawn. At 0 there is nothing to fill, and the divisions below
    // would fail.
    const float area = (b->x - a->x) * (c->y - a->y) - (c->x - a->x) * (b->y - a->y);
    if (area == 0) return;

    // What a step to the right and a step down add to each value.
    const float abX = (b->x - a->x) / area, abY = (b->y - a->y) / area, acX = (c->x - a->x) / area,
                acY = (c->y - a->y) / area;
    // Solves for the even slope through three corners, for four colour parts or a single
    // coordinate. With corners at 0, 0 and 4, 0 and 0, 2, and values 0, 100 and 0, the area is 8
    // and a step right adds 100 · 2 / 8 = 25, a step down nothing.
    auto slopes = [&](auto va, auto vb, auto vc) {
      const auto ab = vb - va, ac = vc - va;
      return std::pair{ab * acY - ac * abY, ac * abX - ab * acX};
    };
    auto colorOf = [](const Corner* corner) {
      Floats color;
      std::memcpy(&color, corner->color, sizeof(color));
      return color;
    };
    const Floats start = colorOf(a);
    const auto [right, down] = slopes(start, colorOf(b), colorOf(c));
    const bool isFlat =
        !std::memcmp(a->color, b->color, sizeof(a->color)) && !std::memcmp(a->color, c->color, sizeof(a->color));
    const bool isOpaque = a->color[3] == 255 && b->color[3] == 255 && c->color[3] == 255;
    const bool isPlain = !command.bitmap && command.softClip < 0;
    uint32_t flat[1] = {};
    // Shaded as a row of one pixel, so a flat triangle is rounded and limited just like one whose
    // colours change.
    if (isFlat) ShadeRow(flat, 1, start, Floats{});
    Mapping map;
    if (command.bitmap) {
      std::tie(map.ux, map.uy) = slopes(a->u, b->u, c->u);
      std::tie(map.vx, map.vy) = slopes(a->v, b->v, c->v);
      // Moves the mapping's start to the picture's 0, 0, as the fetching functions expect, so that
      // corner `a` gets exactly its own coordinates.
      map.u0 = a->u - map.ux * a->x - map.uy * a->y;
      map.v0 = a->v - map.vx * a->x - map.vy * a->y;
    }

    const Side whole(a, c), upper(a, b), lower(b, c);
    for (int y = from; y < to; y++) {
      const float middle = y + 0.5f;
      // The long side bounds every row, and the other bound changes at the middle corner. That
      // corner may lie to the left or right, hence the swap.
      float left = whole.At(middle), end = middle < b->y ? upper.At(middle) : lower.At(middle);
      if (left > end) std::swap(left, end);
      // The end is the first pixel that no longer belongs, so a neighbour that shares this side
      // starts right there.
      const int x = std::max(box.x0, FirstPixel(left)), count = std::min(box.x1, FirstPixel(end)) - x;
      if (count <= 0) continue;
      if (isFlat && isPlain) {
        BlendSolid(At(x, y), count, flat[0]);
        continue;
      }
      // The colour at the middle of the first pixel that shows, reckoned from corner `a`, so that
      // clipping on the left doesn't shift the shading.
      const Floats first = start + right * (x + 0.5f - a->x) + down * (middle - a->y);
      if (isOpaque && isPlain) {
        // Opaque colours need no blending and go straight into the picture, so ShadeRow must not
        // write beyond `count`.
        ShadeRow(At(x, y), count, first, right);
        continue;
      }
      ShadeRow(_row.data(), count, first, right);
      if (command.bitmap) {
        if (command.isRepeating) {
          FetchRepeated(_other.data(), count, *command.bitmap, map, x, y);
        } else {
          FetchRow(_other.data(), count, *command.bitmap, command.source, map, x, y);
        }
        // Goes by whole groups and may run past `count`, which the spare places in both buffers
        // allow.
        for (int i = 0; i < count; i += 4) Store(&_row[i], Multiply(Load(&_row[i]), Load(&_other[i])));
      }
      if (command.softClip >= 0) {
        _cover = _covers.data();
        std::fill_n(_cover, count, 255);
        CoverBySoftClips(command.softClip, y, x, count);
        TakeCover(_row.data(), count, _cover);
      }
      Blend(At(x, y), _row.data(), count);
    }
  }

  /// Writes colours that change evenly from pixel to pixel.
  ALWAYS_INLINE static void ShadeRow(uint32_t* out, int count, Floats first, Floats step) {
    Floats parts[4];
    // Turned round for speed: each entry holds one part, blue, green, red or alpha, for four
    // neighbouring pixels. The half makes the later cut round to the nearest.
    for (int k = 0; k < 4; k++) parts[k] = first[k] + step[k] * Floats{0, 1, 2, 3} + 0.5f;
    for (int i = 0; i < count; i += 4) {
      // Alpha comes first, since no other part may exceed it.
      Floats most = Floats{} + 255.5f;
      Pixels result = {};
      for (int k = 3; k >= 0; k--) {
        // Values slightly beyond the corners' colours can arise at pixels on the rim, so they are
        // held between 0 and 255.5, which is cut to 255.
        const Floats low = parts[k] > 0.f ? parts[k] : Floats{}, inside = low < most ? low : most;
        if (k == 3) most = inside;
        result |= (Pixels) __builtin_convertvector(inside, Ints) << 8 * k;
        parts[k] += 4 * step[k];
      }
      if (i + 4 <= count) {
        Store(out + i, result);
      } else {
        // The last group goes out pixel by pixel, since what follows in the picture belongs to
        // others.
        for (int k = 0; i + k < count; k++) out[i + k] = result[k];
      }
    }
  }

  const Recording& _recording;
  uint32_t* _pixels;
  int _width;
  Box _band;
  std::vector<uint32_t> _row;
  std::vector<uint32_t> _other;
  std::vector<uint8_t> _covers;
  // Null means that the row is whole, which opens the quicker ways.
  uint8_t* _cover = nullptr;  // of the current row, where it is not whole
};

}  // namespace

// Red 1, green 0.5, blue 0 and alpha 0.5 give 0x80804000. With parts from 0 to 1 none exceeds
// alpha, which Over relies on.
uint32_t Premultiply(const Color& color) {
  auto byte = [](float part) { return uint32_t(std::clamp(part, 0.f, 1.f) * 255 + 0.5f); };
  const float alpha = std::clamp(color.a, 0.f, 1.f);
  return byte(alpha) << 24 | byte(color.r * alpha) << 16 | byte(color.g * alpha) << 8 | byte(color.b * alpha);
}

namespace {

class Hasher {
 public:
  uint64_t Result() const { return _hash; }

  void Add(uint64_t value) {
    // Multiplying carries changes upwards only, so the upper half is then folded into the lower
    // one. The order of the values matters.
    _hash = (_hash ^ value) * 0x9e3779b97f4a7c15u;
    _hash ^= _hash >> 32;
  }

  /// Things without gaps between their fields.
  template <class T>
  void AddAll(const T* items, size_t count) {
    static_assert(std::is_trivially_copyable_v<T> && sizeof(T) % 4 == 0);
    const auto* bytes = reinterpret_cast<const char*>(items);
    size_t size = count * sizeof(T);
    for (; size >= 8; size -= 8, bytes += 8) {
      uint64_t word;
      std::memcpy(&word, bytes, 8);
      Add(word);
    }
    // Sizes are multiples of 4, so at most one group of four bytes is left over. A count of 0 adds
    // nothing.
    if (size) {
      uint32_t word;
      std::memcpy(&word, bytes, 4);
      Add(word);
    }
  }

 private:
  uint64_t _hash = 0;
};

}  // namespace

uint64_t Hash(const Recording& recording, const Command& c) {
  Hasher hash;
  // The kind takes the low byte, the flags one bit each from 8 to 11 and the colour the upper
  // half, so none hides another.
  hash.Add(c.kind | uint64_t(c.isDirect) << 8 | uint64_t(c.grey) << 9 | uint64_t(c.isWideSector) << 10 |
           uint64_t(c.isRepeating) << 11 | uint64_t(c.color) << 32);
  hash.AddAll(&c.box, 1);
  if (c.bitmap) {
    // The id stands for the pixels, which aren't read, so changed pixels under the same id would
    // give the same hash.
    hash.Add(c.bitmap->id);
    hash.AddAll(&c.map, 1);
    hash.AddAll(&c.source, 1);
  }
  if (c.mask) {
    hash.Add(c.mask->id);
    hash.AddAll(&c.maskMap, 1);
  }
  hash.AddAll(recording.edges.data() + c.firstEdge, c.edgeCount);
  hash.AddAll(recording.edges.data() + c.firstSector, c.sectorEdges);
  // Goes through the clips by content, not by index, so the same clips at other places in a
  // recording hash alike.
  for (int i = c.softClip; i >= 0; i = recording.softClips[i].outer) {
    hash.AddAll(&recording.softClips[i].area, 1);
    hash.AddAll(&recording.softClips[i].softness, 1);
  }
  if (c.kind == Command::Glyphs) {
    for (size_t i = c.first; i < c.first + c.count; i++) {
      const PlacedGlyph& glyph = recording.glyphs[i];
      // A shape counts by its address, so equal hashes mean the same letter only while shapes stay
      // where they are.
      hash.Add(reinterpret_cast<uintptr_t>(glyph.shape));
      hash.Add(uint64_t(uint32_t(glyph.x)) << 32 | uint32_t(glyph.y));
      hash.Add(glyph.color);
    }
  }
  if (c.kind == Command::Triangles) {
    // The corners count by their content. Indices 40, 41 and 42 with a first corner of 40 enter as
    // 0, 1 and 2.
    hash.AddAll(recording.corners.data() + c.firstCorner, c.cornerCount);
    // Counted from the command's own corners, so that what stands before it doesn't matter.
    for (size_t i = c.first; i < c.first + c.count; i++) hash.Add(recording.indices[i] - c.firstCorner);
  }
  return hash.Result();
}

// `pixels` is the start of the whole picture, and just the rows from `y0` up to but not including
// `y1` are written. Each call has its own painter and buffers, so a picture can be drawn in
// separate bands.
void Draw(const Recording& recording, uint32_t* pixels, int width, int y0, int y1) {
  Painter painter(recording, pixels, width, y0, y1);
  for (const Command& command : recording.commands) painter.Draw(command);
}

}  // namespace engine::raster
