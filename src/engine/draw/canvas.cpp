/*
 * Turns drawing calls into coloured and textured corners in real pixels and hands them to a
 * painter shared through the GL context. Rectangles and pictures go through `_toPixels`, are cut
 * to the top of `_clips` by `SeenOf`, described by a `Paint` and added by `Cover`; text and free
 * triangles add their corners themselves. `Sliced`, `Tiled`, sprites and lines break down into
 * `Picture` and `Rectangle`. `_clips` holds at least one entry from the constructor on, and each
 * early return rests on its box. What was gathered reaches the target at `Flush`, `Finish`,
 * `ToImage` or `GetTarget`.
 */
#include "engine/draw/canvas.hpp"

#include <stdexcept>
#include <utility>

#include "engine/draw/font.hpp"
#include "engine/draw/gl/flat_painter.hpp"
#include "engine/draw/shapes.hpp"
#include "engine/draw/sprite.hpp"
#include "engine/draw/text.hpp"

namespace engine {

using gl::Brush;
using gl::Filter;
using gl::FlatVertex;
using gl::PixelBox;

/// What a shape is covered with.
struct Canvas::Paint {
  Brush brush;
  Affine toTexel;     // from pixels
  FlatVertex vertex;  // what all corners have in common

  // Works out the texel from the pixel itself, so a corner moved by clipping still shows the right
  // spot of the picture.
  FlatVertex At(Vec2 pixel) const { return {pixel, toTexel(pixel), vertex.source, vertex.color, vertex.grey}; }
};

// One level of the clip stack, in real pixels. The box is already cut to all levels below, so
// drawing looks at the last entry alone. The fades stand newest first.
struct Canvas::Clip {
  PixelBox box;
  std::array<gl::SoftEdges, 2> fades{};
};

namespace {

/// From so many pixels on, a shape is worth a draw call of its own if that makes each pixel cheaper.
constexpr int LARGE_SHAPE = 128 * 128;

// 256 by 64 pixels are 16384 and count as large; 200 by 80 are 16000 and don't.
bool IsLarge(const PixelBox& box) { return box.Width() * box.Height() >= LARGE_SHAPE; }

/// The scale at which the lines of a frame fall on whole pixels. Frames stretch, so nobody misses the difference.
float CrispScale(float scale) { return std::max(1.f, std::round(scale * 2) / 2); }

/// From pixels back to `source`, for a rectangle that stands at `target` under the transform.
Affine MapBack(const Affine& m, const Rect& target, const Rect& source) {
  // Needs a transform that can be inverted and a target that isn't empty. `Picture` makes sure of
  // both by leaving when `SeenOf` finds nothing.
  if (!IsUpright(m)) {
    return Affine{source.width / target.width, 0, 0, source.height / target.height, source.x, source.y} *
           Affine::Move(-target.x, -target.y) * Inverse(m);
  }
  // Measures against the rounded pixel box, not the exact target, so the picture's edges fall on
  // pixel edges. With a box from 10 to 110 and a source 50 wide, `across` is 0.5 and pixel 10
  // meets the source's left edge. Mirrored, it is -0.5 and counts from 110, so pixel 110 meets the
  // left edge and pixel 10 the right one.
  const PixelBox box = PixelsOf(m, target);
  const float across = std::copysign(source.width / box.Width(), m.a);
  const float down = std::copysign(source.height / box.Height(), m.d);
  return {across,
          0,
          0,
          down,
          source.x - across * (m.a < 0 ? box.x1 : box.x0),
          source.y - down * (m.d < 0 ? box.y1 : box.y0)};
}

bool IsPixelForPixel(const Affine& m) {
  return m.a == 1 && m.d == 1 && IsUpright(m) && m.x0 == std::floor(m.x0) && m.y0 == std::floor(m.y0);
}

/// The pixels of a bitmap that `source` touches; at least one.
PixelBox TexelsOf(const Rect& source, const Bitmap& bitmap) {
  // The bitmap must have pixels, or the clamps get a range that ends before it begins. A source
  // from 0.2 to 0.5 gives texels 0 to 1, and one beyond the right side gives the last column.
  const int left = std::clamp(WholePixel(std::floor(source.x)), 0, bitmap.width - 1);
  const int top = std::clamp(WholePixel(std::floor(source.y)), 0, bitmap.height - 1);
  return {left, top, std::clamp(WholePixel(std::ceil(Right(source))), left + 1, bitmap.width),
          std::clamp(WholePixel(std::ceil(Bottom(source))), top + 1, bitmap.height)};
}

std::array<uint16_t, 4> SourceAt(const AtlasPlace& place, const PixelBox& box) {
  return {uint16_t(place.x + box.x0), uint16_t(place.y + box.y0), uint16_t(place.x + box.x1),
          uint16_t(place.y + box.y1)};
}

void UseAtlas(Brush& brush, const gl::Atlas& atlas) {
  brush.texture = atlas.Texture();
  brush.textureSize = {float(atlas.Side()), float(atlas.Side())};
}

bool PlaceInAtlas(gl::FlatPainter& painter, const Bitmap& bitmap) {
  const gl::Atlas& atlas = painter.GetAtlas();
  // Asks the atlas first whether the remembered place still holds, so pixels are handed over only
  // when they are not there. On false the caller has to draw from a texture of the bitmap's own.
  return atlas.Has(bitmap.inAtlas) ||
         (atlas.Takes(bitmap.width, bitmap.height) &&
          painter.Place(bitmap.width, bitmap.height, bitmap.pixels.data(), bitmap.inAtlas));
}

bool PlaceInAtlas(gl::FlatPainter& painter, const Coverage& letter) {
  if (painter.GetAtlas().Has(letter.inAtlas)) return true;
  std::vector<Pixel> pixels;
  // The same value in all four channels is white with premultiplied alpha, so multiplying it by
  // the ink gives ink faded by the coverage.
  for (const uint8_t value : letter.values) pixels.push_back({value, value, value, value});
  return painter.Place(letter.width, letter.height, pixels.data(), letter.inAtlas);
}

}  // namespace

// `_width` and `_height` stay the size that places are given in; `SetResolution` makes the target
// and the first clip.
Canvas::Canvas(int width, int height) : _width(width), _height(height) { SetResolution(width, height); }

// Defined here because `Clip` is incomplete in the header, and destroying `_clips` needs the whole
// type.
Canvas::~Canvas() = default;

void Canvas::SetResolution(int width, int height) {
  const PixelBox box = {0, 0, std::max(width, 1), std::max(height, 1)};
  if (_target && _target->Box() == box) return;
  _target = std::make_shared<gl::Target>(box.x1, box.y1);
  // Starts the clip stack afresh, so clips still pushed are forgotten and their `PopClip` would
  // throw.
  _clips = {{box}};
  _pixelScale = {float(box.x1) / _width, float(box.y1) / _height};
  // The pixel scale is part of `_toPixels`, which must be worked out again from the unchanged
  // transform.
  SetTransform(_transform);
}

gl::FlatPainter& Canvas::Painter() {
  auto& painter = gl::Context::Current().Shared<gl::FlatPainter>();
  // The painter may last have served another canvas, so it is aimed at this target on each call.
  painter.Aim(_target);
  return painter;
}

void Canvas::Clear(Color color) {
  if (_clips.size() == 1) return Painter().Clear(color);
  // Within a clip only a part may be cleared, so a huge opaque rectangle is drawn and cut down by
  // the clip. Transform and opacity are set aside meanwhile, for they must neither move nor fade
  // it.
  const Affine before = std::exchange(_toPixels, {});
  const float opacity = std::exchange(_opacity, 1);
  Rectangle({0, 0, FAR_OFF, FAR_OFF}, WithAlpha(color, 1));
  _toPixels = before;
  _opacity = opacity;
}

PixelBox Canvas::SeenOf(const Rect& area) const {
  // A transform that flattens everything shows nothing; leaving here also keeps `MapBack` from
  // inverting it.
  if (IsEmpty(area) || _toPixels.Determinant() == 0) return {};
  return (IsUpright(_toPixels) ? PixelsOf(_toPixels, area) : PixelsAround(_toPixels, area))
      .Intersect(_clips.back().box);
}

// Upright rectangles are cut to whole pixels, all other shapes get smooth sides.
void Canvas::Cover(gl::FlatPainter& painter, const Rect& target, const Fill& fill, const PixelBox& seen, Paint& paint) {
  const Clip& clip = _clips.back();
  paint.brush.fades = clip.fades;
  if (IsUpright(_toPixels) && !(fill.shape == FillShape::Radial && fill.amount < 1)) {
    // Opaque only if nothing can let the background through: full alpha, no mask, no fading clip.
    // As the newest fade comes first, looking at that one is enough.
    paint.brush.isOpaque &= paint.vertex.color.a == 255 && !paint.brush.mask && clip.fades[0].box.IsEmpty();
    // `seen` is already cut to the clip, so the quad needs no scissor.
    const float left = seen.x0, top = seen.y0, right = seen.x1, bottom = seen.y1;
    return painter.AddQuad(paint.brush, {paint.At({left, top}), paint.At({right, top}), paint.At({right, bottom}),
                                         paint.At({left, bottom})});
  }

  std::vector<Vec2> outline = OutlineOf(target, fill);
  for (Vec2& corner : outline) corner = _toPixels(corner);
  const Feathered shape(outline);
  std::vector<FlatVertex> vertices;
  for (const Vec2 corner : shape.corners) {
    // A single corner that is infinite or not a number drops the whole shape, before anything has
    // reached the painter.
    if (!std::isfinite(corner.x + corner.y)) return;
    vertices.push_back(paint.At(corner));
    // Corners beyond the outline's own number get an empty colour, so the shape fades out towards
    // them. That is also why it can't count as opaque below.
    if (vertices.size() > outline.size()) vertices.back().color = {};
  }
  paint.brush.isOpaque = false;
  // The scissor is set only where the clip may cut something off; with one entry on the stack the
  // box is the whole target.
  if (_clips.size() > 1 && seen != PixelsAround(_toPixels, target)) paint.brush.scissor = clip.box;
  painter.Add(paint.brush, vertices, shape.indices);
}

void Canvas::Rectangle(const Rect& target, Color color) {
  color.a *= _opacity;
  const PixelBox seen = SeenOf(target);
  if (color.a <= 0 || seen.IsEmpty()) return;
  gl::FlatPainter& painter = Painter();
  Paint paint{.vertex = {.source = {0, 0, 1, 1}, .color = gl::Premultiplied(color)}};  // the atlas's white pixel
  paint.brush.isOpaque = IsLarge(seen);
  // Small rectangles use the atlas texture, as letters and small pictures do, so they need no
  // change of texture between them. Large ones go without a texture.
  if (!IsLarge(seen)) UseAtlas(paint.brush, painter.GetAtlas());
  Cover(painter, target, {}, seen, paint);
}

void Canvas::Picture(const TexturePtr& texture, const Rect& target, const Look& look) {
  if (!texture) return;
  Picture(texture, target, {0, 0, float(texture->Width()), float(texture->Height())}, look);
}

void Canvas::Picture(const TexturePtr& texture, const Rect& target, const Rect& source, const Look& look) {
  const float alpha = look.tint.a * _opacity;
  if (!texture || alpha <= 0 || IsEmpty(source)) return;
  const Bitmap& bitmap = *texture->GetBitmap();
  // Only the filled part counts as seen, while the map below is made from the whole target. A bar
  // at half its amount therefore shows half the picture, not a squeezed one.
  const PixelBox seen = SeenOf(Filled(target, look.fill));
  if (seen.IsEmpty() || bitmap.pixels.empty()) return;

  gl::FlatPainter& painter = Painter();
  Paint paint{.toTexel = MapBack(_toPixels, target, source),
              .vertex = {.color = gl::Premultiplied(WithAlpha(look.tint, alpha)), .grey = look.grey ? 1.f : 0.f}};
  Brush& brush = paint.brush;
  Affine& map = paint.toTexel;
  // The squared lengths say how many texels one pixel steps over, across and down; both must be at
  // least 2. A picture of 256 by 256 drawn at 100 by 100 steps 2.56, and 2.56² is about 6.6, above
  // 4. Such pictures stay out of the atlas and get a texture with the reducing filter.
  const bool isMuchSmaller = std::min(map.a * map.a + map.b * map.b, map.c * map.c + map.d * map.d) >= 2 * 2;
  if (isMuchSmaller) brush.filter = Filter::Reducing;
  if (IsLarge(seen) && IsPixelForPixel(map)) brush.filter = Filter::Nearest;
  brush.isOpaque = IsLarge(seen) && bitmap.isOpaque;

  AtlasPlace place;
  if (!isMuchSmaller && PlaceInAtlas(painter, bitmap)) {
    place = bitmap.inAtlas;
    UseAtlas(brush, painter.GetAtlas());
  } else {
    brush.texture = gl::OnCard(*texture, brush.filter);
    brush.textureSize = {float(bitmap.width), float(bitmap.height)};
  }
  // Moves the map from the bitmap's own texels to its place in the atlas. This has to come after
  // the pixel-for-pixel test, which is about the picture alone.
  map.x0 += place.x;
  map.y0 += place.y;
  paint.vertex.source = SourceAt(place, TexelsOf(source, bitmap));
  if (look.mask) {
    // The mask has a map of its own, from pixels to 0 to 1 over the target, whatever part of the
    // texture `source` picks.
    const Affine m = MapBack(_toPixels, target, {0, 0, 1, 1});
    brush.mask = gl::OnCard(*look.mask, Filter::Linear);
    brush.toMask = {m.a, m.b, m.c, m.d, m.x0, m.y0};
  }
  Cover(painter, target, look.fill, seen, paint);
}

void Canvas::Sliced(const TexturePtr& texture, const Rect& target, const Borders& borders, const Look& look,
                    float scale) {
  if (!texture || IsEmpty(target)) return;
  const float width = texture->Width(), height = texture->Height();
  // A target smaller than its corners squeezes them.
  const float fitX = std::min(scale, target.width / std::max(borders.left + borders.right, 1e-3f));
  const float fitY = std::min(scale, target.height / std::max(borders.top + borders.bottom, 1e-3f));
  const float sourceX[] = {0, borders.left, width - borders.right, width};
  const float sourceY[] = {0, borders.top, height - borders.bottom, height};
  const float targetX[] = {target.x, target.x + borders.left * fitX, Right(target) - borders.right * fitX,
                           Right(target)};
  const float targetY[] = {target.y, target.y + borders.top * fitY, Bottom(target) - borders.bottom * fitY,
                           Bottom(target)};

  const bool isPartial = look.fill.shape != FillShape::Whole;
  // The nine parts are laid out for the whole target and the fill only clips them. Leaving the
  // fill in `look` would apply it to each part separately.
  if (isPartial) PushClip(Filled(target, look.fill));
  Look whole = look;
  whole.fill = {};
  for (int y = 0; y < 3; y++) {
    for (int x = 0; x < 3; x++) {
      const Rect part = {targetX[x], targetY[y], targetX[x + 1] - targetX[x], targetY[y + 1] - targetY[y]};
      const Rect source = {sourceX[x], sourceY[y], sourceX[x + 1] - sourceX[x], sourceY[y + 1] - sourceY[y]};
      if (!IsEmpty(part)) Picture(texture, part, source, whole);
    }
  }
  if (isPartial) PopClip();
}

void Canvas::Tiled(const TexturePtr& texture, const Rect& target, const Look& look, float scale) {
  if (!texture || !(scale > 0)) return;
  const float width = texture->Width() * scale, height = texture->Height() * scale;
  const Rect seen = Filled(target, look.fill);
  Look whole = look;
  whole.fill = {};
  for (float y = seen.y; y < Bottom(seen); y += height) {
    for (float x = seen.x; x < Right(seen); x += width) {
      // The last column and row are cut, not squeezed: a tile 30 wide on a target of 100 starts at
      // 0, 30, 60 and 90, and the last shows 10 units of itself.
      const Rect part = Intersect({x, y, width, height}, seen);
      Picture(texture, part, {0, 0, part.width / scale, part.height / scale}, whole);
    }
  }
}

void Canvas::Draw(const Sprite& sprite, const Rect& place, const Look& look) {
  const float scaleX = std::hypot(_toPixels.a, _toPixels.b), scaleY = std::hypot(_toPixels.c, _toPixels.d);
  const float scale = std::sqrt(scaleX * scaleY);
  if (!(scale > 0)) return;
  if (sprite.GetKind() == Sprite::Simple) {
    const Rect target = Outset(place, sprite.GetOutset());
    // Looks first whether anything shows, so a sprite out of sight isn't rendered.
    if (SeenOf(target).IsEmpty()) return;
    const PixelBox box = IsUpright(_toPixels)
                             ? PixelsOf(_toPixels, target)
                             : PixelBox{0, 0, WholePixel(target.width * scaleX), WholePixel(target.height * scaleY)};
    return Picture(sprite.Render(box.Width(), box.Height()), target, look);
  }

  // Much smaller ones are scaled down, as while a window opens.
  const float drawn = CrispScale(scale), texel = 1 / (scale < 0.75f ? drawn : scale), inUnits = drawn * texel;
  const TexturePtr texture = sprite.RenderScaled(drawn);
  if (sprite.GetKind() == Sprite::Tiled) return Tiled(texture, place, look, texel);
  const Vec2 own = sprite.GetSize();
  // Borders are given in the sprite's own units, but `Sliced` wants texture pixels; they are
  // rounded so that no cut runs through a texel.
  const Vec2 pixels = {texture->Width() / own.x, texture->Height() / own.y};
  const Borders &b = sprite.GetBorders(), &o = sprite.GetOutset();
  Sliced(texture, Outset(place, {o.left * inUnits, o.top * inUnits, o.right * inUnits, o.bottom * inUnits}),
         {std::round(b.left * pixels.x), std::round(b.top * pixels.y), std::round(b.right * pixels.x),
          std::round(b.bottom * pixels.y)},
         look, texel);
}

void Canvas::Draw(const TextLayout& text, Vec2 at, Color tint) {
  const TextStyle& style = text._style;
  const Clip& clip = _clips.back();
  tint.a *= _opacity;
  if (tint.a <= 0 || text._glyphs.empty() || clip.box.IsEmpty()) return;
  gl::FlatPainter& painter = Painter();
  Brush brush{.fades = clip.fades};
  UseAtlas(brush, painter.GetAtlas());
  const Affine& m = _toPixels;
  const float size = style.size, scale = std::sqrt(std::abs(m.Determinant()));
  const Affine axes = {m.a * size, m.b * size, m.c * size, m.d * size};
  // No letter reaches further than this from its pen; those out of sight are not even shaped.
  const float reach =
      2 * (std::abs(axes.a) + std::abs(axes.b) + std::abs(axes.c) + std::abs(axes.d)) + style.outline * scale;
  // A negative inset widens the clip by the reach, so letters whose pen is outside but which stick
  // into it are kept.
  const Rect near = Inset({float(clip.box.x0), float(clip.box.y0), float(clip.box.Width()), float(clip.box.Height())},
                          -std::min(reach, FAR_OFF));

  auto draw = [&](Vec2 shift, float outline, const Color* color) {
    const Fonts::Pen pen(axes, outline);
    for (const TextLayout::Glyph& glyph : text._glyphs) {
      Vec2 place = m(at + shift + Vec2{glyph.x, glyph.y});
      if (!near.Contains(place)) continue;
      // Upright lines stand on whole pixels, letters along them on quarters.
      if (IsUpright(m)) place.y = float(WholePixel(place.y));
      const Vec2 whole = {std::floor(place.x), std::floor(place.y)};
      // Only the fraction of the place goes to the raster, so the same letter can be used again at
      // other whole pixels. The reference holds until `Fonts::TrimShapes`, which `Flush` calls.
      const Coverage& letter = Fonts::Raster(glyph.face, glyph.index, pen, place - whole);
      // `top` counts upwards from the baseline while pixels count down, hence the minus.
      const int x = int(whole.x) + letter.left, y = int(whole.y) - letter.top;
      const PixelBox seen = PixelBox{x, y, x + letter.width, y + letter.height}.Intersect(clip.box);
      if (seen.IsEmpty() || !PlaceInAtlas(painter, letter)) continue;
      const auto source = SourceAt(letter.inAtlas, {0, 0, letter.width, letter.height});
      const Pixel ink = gl::Premultiplied((color ? *color : glyph.color) * tint);
      const auto corner = [&](int cx, int cy) {
        return FlatVertex{
            {float(cx), float(cy)}, {float(source[0] + cx - x), float(source[1] + cy - y)}, source, ink, 0};
      };
      painter.AddQuad(brush, {corner(seen.x0, seen.y0), corner(seen.x1, seen.y0), corner(seen.x1, seen.y1),
                              corner(seen.x0, seen.y1)});
    }
  };
  const float outline = style.outline * scale;
  // Each pass goes over the whole text, so no shadow or outline covers the fill of a neighbouring
  // letter. The shadow takes the outline's width too; the last pass uses each letter's own colour.
  if (style.shadow != Vec2{}) draw(style.shadow, outline, &style.shadowColor);
  if (outline > 0) draw({}, outline, &style.outlineColor);
  draw({}, 0, nullptr);
}

void Canvas::Triangles(std::span<const Vertex> vertices, std::span<const uint32_t> indices, const TexturePtr& texture) {
  // Checked before anything is gathered, so a bad index leaves the picture as it was.
  if (std::any_of(indices.begin(), indices.end(), [&](uint32_t index) { return index >= vertices.size(); }))
    throw std::out_of_range("a triangle without its corners");
  const Clip& clip = _clips.back();
  if (clip.box.IsEmpty()) return;
  gl::FlatPainter& painter = Painter();
  Brush brush{.scissor = clip.box, .fades = clip.fades};
  if (texture) {
    brush.texture = gl::OnCard(*texture, brush.filter);
    // With a size of 1 by 1, `u` and `v` from 0 to 1 pass as they are. The texture is used whole,
    // not from the atlas, as it has to repeat.
    brush.textureSize = {1, 1};
    brush.wrap = gl::Wrap::Repeat;
  }
  std::vector<FlatVertex> corners;
  corners.reserve(vertices.size());
  for (const Vertex& v : vertices) {
    corners.push_back({.at = _toPixels({v.x, v.y}),
                       .texel = {v.u, v.v},
                       .color = gl::Premultiplied(WithAlpha(v.color, v.color.a * _opacity))});
  }
  // Indices left over after the last full triangle are dropped: of 7, 6 are used.
  painter.Add(brush, corners, indices.first(indices.size() / 3 * 3));
}

void Canvas::Line(Vec2 from, Vec2 to, float width, Color color) {
  const Vec2 way = to - from;
  const float length = std::hypot(way.x, way.y);
  if (length <= 0 || width <= 0) return;
  // Lays the x axis along the line: from (0, 0) to (3, 4) the length is 5, along is (0.6, 0.8) and
  // across is (-0.8, 0.6). The rectangle below then lies evenly on both sides of it.
  Transformed along(*this, Affine{way.x / length, way.y / length, -way.y / length, way.x / length, from.x, from.y});
  Rectangle({0, -width / 2, length, width}, color);
}

void Canvas::PushClip(const Rect& area, Vec2 softness) {
  Clip clip = _clips.back();
  const PixelBox box = IsUpright(_toPixels) ? PixelsOf(_toPixels, area) : PixelsAround(_toPixels, area);
  // An empty area is pushed all the same, so that each `PopClip` finds its partner; nothing shows
  // until then.
  clip.box = IsEmpty(area) ? PixelBox() : box.Intersect(clip.box);
  if (softness.x > 0 || softness.y > 0) {
    const float sx = std::hypot(_toPixels.a, _toPixels.b), sy = std::hypot(_toPixels.c, _toPixels.d);
    // The fade runs along the area's own edges, not those of the cut box. Two fades are kept: a
    // third soft clip pushes out the oldest, whose box still cuts sharply.
    clip.fades = {gl::SoftEdges{box, {softness.x * sx, softness.y * sy}}, clip.fades[0]};
  }
  _clips.push_back(clip);
}

void Canvas::PopClip() {
  // The first clip is the whole target and must stay, since everything reads the last entry.
  if (_clips.size() == 1) throw std::logic_error("PopClip without a PushClip");
  _clips.pop_back();
}

gl::Target& Canvas::GetTarget() {
  Painter().Flush();
  return *_target;
}

void Canvas::Flush() {
  // Takes the function out before calling it, so a `Flush` from within doesn't start it again.
  if (_onDemand) std::exchange(_onDemand, {})();
  Painter().Flush();
  gl::Name::Sweep();
  // Comes after the drawing, because it may throw away all letters that `Draw` had references to.
  Fonts::TrimShapes();
}

void Canvas::Finish() {
  Flush();
  glFinish();
}

Image Canvas::ToImage() {
  // Set only around `Flush`, so it is the function given to `DrawOnDemand` that can see it.
  _isStill = true;
  Flush();
  _isStill = false;
  return _target->Read();
}

size_t Canvas::DrawCalls() { return gl::Context::Exists() ? gl::Context::Current().drawCalls : 0; }

}  // namespace engine
