/*
 * Turns rectangles, fills and transforms into whole-pixel boxes and polygons. Upright rectangles
 * are rounded to the grid, while turned ones get a box with some room around them. A partly filled
 * target becomes a smaller rectangle or, for a radial fill, a fan around its centre. Feathered
 * makes triangles with a soft rim from such an outline.
 */
#include "engine/draw/shapes.hpp"

namespace engine {
namespace {

/// Where a hand of a clock in the middle of `box` meets its side. `turn` goes from 0 to 1, clockwise from the top.
Vec2 EndOfHand(const Rect& box, float turn) {
  // The larger ratio tells which side the hand reaches first: in a box of 100 by 100, a quarter
  // turn gives (1, 0) / 0.02, so 50 to the right of the centre.
  const Vec2 way = {std::sin(turn * 2 * Pi), -std::cos(turn * 2 * Pi)};
  return box.Center() + way / std::max(std::abs(way.x) * 2 / box.width, std::abs(way.y) * 2 / box.height);
}

std::vector<Vec2> SectorOf(const Rect& box, const Fill& fill) {
  const float toCorner = std::atan2(box.width, box.height) / (2 * Pi);
  std::vector<Vec2> outline = {box.Center(), EndOfHand(box, 0)};
  const float sense = fill.reversed ? -1 : 1;
  for (const float turn : {toCorner, 0.5f - toCorner, 0.5f + toCorner, 1 - toCorner}) {
    // A square has its corners at 0.125, 0.375, 0.625 and 0.875, so an amount of 0.5 takes two.
    // The tolerance keeps the hand's end from doubling a corner.
    if (turn < fill.amount - 1e-4f) outline.push_back(EndOfHand(box, turn * sense));
  }
  outline.push_back(EndOfHand(box, fill.amount * sense));
  return outline;
}

Vec2 NormalOf(Vec2 from, Vec2 to) {
  const Vec2 way = to - from;
  return Vec2{way.y, -way.x} / std::max(way.Length(), 1e-6f);
}

}  // namespace

Affine Inverse(const Affine& m) {
  const float det = m.Determinant();
  return Affine{m.d / det, -m.b / det, -m.c / det, m.a / det} * Affine::Move(-m.x0, -m.y0);
}

gl::PixelBox PixelsOf(const Affine& m, const Rect& r) {
  const Vec2 a = m({r.x, r.y}), b = m({Right(r), Bottom(r)});
  gl::PixelBox box = {WholePixel(std::min(a.x, b.x)), WholePixel(std::min(a.y, b.y)), WholePixel(std::max(a.x, b.x)),
                      WholePixel(std::max(a.y, b.y))};
  // From 10.6 to 10.9 both ends round to 11, and the right one moves to 12. A rectangle without
  // width stays empty.
  if (r.width > 0) box.x1 = std::max(box.x1, box.x0 + 1);
  if (r.height > 0) box.y1 = std::max(box.y1, box.y0 + 1);
  return box;
}

gl::PixelBox PixelsAround(const Affine& m, const Rect& r) {
  const Vec2 corners[] = {m({r.x, r.y}), m({Right(r), r.y}), m({r.x, Bottom(r)}), m({Right(r), Bottom(r)})};
  Vec2 low = corners[0], high = corners[0];
  for (Vec2 p : corners) {
    low = {std::min(low.x, p.x), std::min(low.y, p.y)};
    high = {std::max(high.x, p.x), std::max(high.y, p.y)};
  }
  // The extra half pixel holds the faded rim: 10.2 to 20.2 becomes 9 to 21.
  return {WholePixel(std::floor(low.x - 0.5f)), WholePixel(std::floor(low.y - 0.5f)),
          WholePixel(std::ceil(high.x + 0.5f)), WholePixel(std::ceil(high.y + 0.5f))};
}

Rect Filled(const Rect& target, const Fill& fill) {
  const float amount = std::clamp(fill.amount, 0.f, 1.f);
  if (fill.shape == FillShape::Horizontal) {
    const float width = target.width * amount;
    return {fill.reversed ? Right(target) - width : target.x, target.y, width, target.height};
  }
  if (fill.shape == FillShape::Vertical) {
    const float height = target.height * amount;
    return {target.x, fill.reversed ? Bottom(target) - height : target.y, target.width, height};
  }
  return fill.shape == FillShape::Radial && !(amount > 0) ? Rect() : target;
}

std::vector<Vec2> OutlineOf(const Rect& target, const Fill& fill) {
  if (fill.shape == FillShape::Radial && fill.amount < 1) return SectorOf(target, fill);
  const Rect r = Filled(target, fill);
  return {{r.x, r.y}, {Right(r), r.y}, {Right(r), Bottom(r)}, {r.x, Bottom(r)}};
}

Feathered::Feathered(const std::vector<Vec2>& outline) : corners(outline.size() * 2) {
  const auto count = uint32_t(outline.size());
  const Vec2 first = outline[1] - outline[0], second = outline[2] - outline[0];
  // The sign of the cross product tells which way round the corners run, since a reversed radial
  // fill runs the other way. This needs at least three corners.
  const float outward = first.x * second.y > first.y * second.x ? 0.5f : -0.5f;
  for (uint32_t i = 0; i < count; i++) {
    const uint32_t next = (i + 1) % count;
    const Vec2 a = NormalOf(outline[(i + count - 1) % count], outline[i]), b = NormalOf(outline[i], outline[next]);
    // At a right angle the mitre is half a pixel along both axes, so each side moves by exactly
    // that. The bound of 0.25 keeps sharp corners from growing long spikes.
    const Vec2 mitre = (a + b) * (outward / std::max(1 + a.x * b.x + a.y * b.y, 0.25f));
    corners[i] = outline[i] - mitre;
    corners[count + i] = outline[i] + mitre;
    indices.insert(indices.end(), {i, count + i, count + next, i, count + next, next});
    if (i > 0 && next > 0) indices.insert(indices.end(), {0, i, next});
  }
}

}  // namespace engine
