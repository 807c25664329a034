#include "engine/draw/canvas.hpp"

#include <atomic>
#include <numbers>
#include <thread>

#include "engine/draw/font.hpp"
#include "engine/draw/raster.hpp"
#include "engine/draw/sprite.hpp"
#include "engine/draw/text.hpp"

namespace engine {

using raster::Box;
using raster::Command;
using raster::Edge;
using raster::Mapping;

struct Canvas::Recorder {
  struct Clip {
    Box box;
    int soft;
  };

  std::vector<uint32_t> surface;
  raster::Recording recording;
  std::vector<std::shared_ptr<const void>> held;  // what the recording points to
  std::vector<Clip> clips;
  std::vector<uint64_t> drawn;  // what each strip shows; empty when nobody knows

  void Draw(int width, int height);

  template <class T>
  const T* Hold(const std::shared_ptr<const T>& thing) {
    if (held.empty() || held.back() != thing) held.push_back(thing);
    return thing.get();
  }

  /// Adds a command cut to the current clip, unless nothing of it would show.
  Command* Add(Command::Kind kind, const Box& box) {
    const Clip& clip = clips.back();
    const Box seen = box.Intersect(clip.box);
    if (seen.IsEmpty()) return nullptr;
    Command& command = recording.commands.emplace_back();
    command.kind = kind;
    command.box = seen;
    command.softClip = clip.soft;
    return &command;
  }

  Command* AddShape(Command::Kind kind, const Affine& m, const Rect& target, const Fill& fill = {});
};

namespace {

constexpr int STRIP = 30;                 // rows that are compared and drawn together
constexpr size_t HELPERS_WORK = 1000000;  // pixels, roughly, that make another thread worth its start
int mostThreads = std::clamp(int(std::thread::hardware_concurrency()) / 2, 1, 4);

constexpr float FAR = 1e6f;  // beyond any surface, and safe to turn into whole numbers

int Whole(float place) { return int(std::lround(std::clamp(place, -FAR, FAR))); }

bool IsUpright(const Affine& m) { return m.b == 0 && m.c == 0; }

/// The pixels of an upright rectangle. Neighbours meet without a gap, and thin things keep at least one pixel.
Box ToPixels(const Affine& m, const Rect& r) {
  const Vec2 a = m({r.x, r.y}), b = m({Right(r), Bottom(r)});
  Box box = {Whole(std::min(a.x, b.x)), Whole(std::min(a.y, b.y)), Whole(std::max(a.x, b.x)),
             Whole(std::max(a.y, b.y))};
  if (r.width > 0) box.x1 = std::max(box.x1, box.x0 + 1);
  if (r.height > 0) box.y1 = std::max(box.y1, box.y0 + 1);
  return box;
}

/// The pixels that a turned rectangle may touch.
Box BoundsOf(const Affine& m, const Rect& r) {
  const Vec2 corners[] = {m({r.x, r.y}), m({Right(r), r.y}), m({r.x, Bottom(r)}), m({Right(r), Bottom(r)})};
  Vec2 low = corners[0], high = corners[0];
  for (Vec2 p : corners) {
    low = {std::min(low.x, p.x), std::min(low.y, p.y)};
    high = {std::max(high.x, p.x), std::max(high.y, p.y)};
  }
  return {Whole(std::floor(low.x - 0.5f)), Whole(std::floor(low.y - 0.5f)), Whole(std::ceil(high.x + 0.5f)),
          Whole(std::ceil(high.y + 0.5f))};
}

/// The line through `from` and `to`, positive to its right as one walks along it on the screen.
Edge EdgeThrough(Vec2 from, Vec2 to) {
  const Vec2 way = to - from;
  const float length = std::max(std::hypot(way.x, way.y), 1e-6f);
  const float a = -way.y / length, b = way.x / length;
  return {a, b, -(a * from.x + b * from.y)};
}

/// From pixels back to `source`, for a rectangle that stands at `target` under the transform.
Mapping MapBack(const Affine& m, const Rect& target, const Rect& source) {
  if (IsUpright(m)) {
    const Box box = ToPixels(m, target);
    const bool isFlippedX = m.a < 0, isFlippedY = m.d < 0;
    const float ux = source.width / (box.x1 - box.x0) * (isFlippedX ? -1 : 1);
    const float vy = source.height / (box.y1 - box.y0) * (isFlippedY ? -1 : 1);
    return {
        source.x - ux * (isFlippedX ? box.x1 : box.x0), source.y - vy * (isFlippedY ? box.y1 : box.y0), ux, 0, 0, vy};
  }
  const float det = m.Determinant(), sx = source.width / target.width, sy = source.height / target.height;
  const Mapping map = {0, 0, m.d / det * sx, -m.b / det * sy, -m.c / det * sx, m.a / det * sy};
  const Vec2 origin = m({target.x, target.y});
  return {source.x - map.ux * origin.x - map.uy * origin.y,
          source.y - map.vx * origin.x - map.vy * origin.y,
          map.ux,
          map.vx,
          map.uy,
          map.vy};
}

/// The scale at which the lines of a frame fall on whole pixels. Frames stretch, so nobody misses the difference.
float CrispScale(float scale) { return std::max(1.f, std::round(scale * 2) / 2); }

/// The part of `target` that a bar filled so far shows.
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
  return target;
}

}  // namespace

/// Adds a rectangle: upright ones are cut to whole pixels, turned ones get smooth sides.
Command* Canvas::Recorder::AddShape(Command::Kind kind, const Affine& m, const Rect& target, const Fill& fill) {
  const Rect seen = Filled(target, fill);
  if (IsEmpty(seen) || m.Determinant() == 0) return nullptr;
  Command* command = Add(kind, IsUpright(m) ? ToPixels(m, seen) : BoundsOf(m, seen));
  if (!command) return nullptr;

  auto& edges = recording.edges;
  const bool isMirrored = m.Determinant() < 0;
  auto addEdge = [&](Vec2 from, Vec2 to) {
    edges.push_back(isMirrored ? EdgeThrough(m(to), m(from)) : EdgeThrough(m(from), m(to)));
  };
  if (!IsUpright(m)) {
    command->firstEdge = int(edges.size());
    command->edgeCount = 4;
    const Vec2 corners[] = {
        {seen.x, seen.y}, {Right(seen), seen.y}, {Right(seen), Bottom(seen)}, {seen.x, Bottom(seen)}};
    for (int i = 0; i < 4; i++) addEdge(corners[i], corners[(i + 1) % 4]);
  }
  if (fill.shape == FillShape::Radial && fill.amount < 1) {
    const Vec2 middle = {target.x + target.width / 2, target.y + target.height / 2};
    const float angle = std::max(fill.amount, 0.f) * 2 * std::numbers::pi_v<float>;
    const Vec2 up = middle + Vec2{0, -1};
    const Vec2 end = middle + Vec2{std::sin(angle) * (fill.reversed ? -1 : 1), -std::cos(angle)};
    command->firstSector = int(edges.size());
    command->sectorEdges = 2;
    command->isWideSector = fill.amount > 0.5f;
    if (fill.reversed) {
      addEdge(up, middle);
      addEdge(middle, end);
    } else {
      addEdge(middle, up);
      addEdge(end, middle);
    }
  }
  return command;
}

Canvas::Canvas(int width, int height) : _width(width), _height(height), _recorder(std::make_unique<Recorder>()) {
  _recorder->surface.assign(size_t(width) * height, 0xff000000);
  _recorder->clips.push_back({{0, 0, width, height}, -1});
}

Canvas::~Canvas() = default;

void Canvas::Clear(Color color) {
  if (Command* command = _recorder->Add(Command::Solid, {0, 0, _width, _height})) {
    command->color = raster::Premultiply(WithAlpha(color, 1));
  }
}

void Canvas::Rectangle(const Rect& target, Color color) {
  color.a *= _opacity;
  if (color.a <= 0) return;
  if (Command* command = _recorder->AddShape(Command::Solid, _transform, target)) {
    command->color = raster::Premultiply(color);
  }
}

void Canvas::Picture(const TexturePtr& texture, const Rect& target, const Look& look) {
  if (!texture) return;
  Picture(texture, target, {0, 0, float(texture->Width()), float(texture->Height())}, look);
}

void Canvas::Picture(const TexturePtr& texture, const Rect& target, const Rect& source, const Look& look) {
  const float alpha = look.tint.a * _opacity;
  if (!texture || alpha <= 0 || IsEmpty(source)) return;
  Command* command = _recorder->AddShape(Command::Picture, _transform, target, look.fill);
  if (!command) return;
  const Bitmap* bitmap = _recorder->Hold(texture->GetBitmap());
  command->color = raster::Premultiply(WithAlpha(look.tint, alpha));
  command->grey = look.grey;
  command->bitmap = bitmap;
  Mapping& map = command->map = MapBack(_transform, target, source);
  // Beyond its edges a picture goes on with their colours.
  Box& read = command->source;
  read.x0 = std::clamp(Whole(std::floor(source.x)), 0, bitmap->width - 1);
  read.y0 = std::clamp(Whole(std::floor(source.y)), 0, bitmap->height - 1);
  read.x1 = std::clamp(Whole(std::ceil(Right(source))), read.x0 + 1, bitmap->width);
  read.y1 = std::clamp(Whole(std::ceil(Bottom(source))), read.y0 + 1, bitmap->height);
  if (look.mask) {
    command->mask = _recorder->Hold(look.mask->GetBitmap());
    command->maskMap = MapBack(_transform, target, {0, 0, float(command->mask->width), float(command->mask->height)});
  }

  command->isDirect = map.ux == 1 && map.vy == 1 && map.uy == 0 && map.vx == 0 && map.u0 == std::floor(map.u0) &&
                      map.v0 == std::floor(map.v0) && source.x >= 0 && source.y >= 0 &&
                      Right(source) <= bitmap->width && Bottom(source) <= bitmap->height;
  if (command->isDirect) return;

  // A picture drawn much smaller than it is comes from a reduced copy.
  const float step = std::min(std::hypot(map.ux, map.vx), std::hypot(map.uy, map.vy));
  const int steps = step >= 2 ? int(std::log2(std::min(step, FAR))) : 0;
  if (steps <= 0) return;
  const Bitmap& reduced = bitmap->Reduced(steps);
  const float fx = float(reduced.width) / bitmap->width, fy = float(reduced.height) / bitmap->height;
  map = {map.u0 * fx, map.v0 * fy, map.ux * fx, map.vx * fy, map.uy * fx, map.vy * fy};
  Box& s = command->source;
  s = {int(s.x0 * fx), int(s.y0 * fy), std::max(int(s.x0 * fx) + 1, int(std::ceil(s.x1 * fx))),
       std::max(int(s.y0 * fy) + 1, int(std::ceil(s.y1 * fy)))};
  s = s.Intersect({0, 0, reduced.width, reduced.height});
  command->bitmap = &reduced;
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
      const Rect part = Intersect({x, y, width, height}, seen);
      Picture(texture, part, {0, 0, part.width / scale, part.height / scale}, whole);
    }
  }
}

void Canvas::Draw(const Sprite& sprite, const Rect& place, const Look& look) {
  const float scaleX = std::hypot(_transform.a, _transform.b), scaleY = std::hypot(_transform.c, _transform.d);
  const float scale = std::sqrt(scaleX * scaleY);
  if (!(scale > 0)) return;
  if (sprite.GetKind() == Sprite::Simple) {
    const Rect target = Outset(place, sprite.GetOutset());
    const Box box = IsUpright(_transform) ? ToPixels(_transform, target)
                                          : Box{0, 0, Whole(target.width * scaleX), Whole(target.height * scaleY)};
    return Picture(sprite.Render(box.x1 - box.x0, box.y1 - box.y0), target, look);
  }

  // Much smaller ones are scaled down, as while a window opens.
  const float drawn = CrispScale(scale), texel = 1 / (scale < 0.75f ? drawn : scale), inUnits = drawn * texel;
  const TexturePtr texture = sprite.RenderScaled(drawn);
  if (sprite.GetKind() == Sprite::Tiled) return Tiled(texture, place, look, texel);
  const Vec2 own = sprite.GetSize();
  const Vec2 pixels = {texture->Width() / own.x, texture->Height() / own.y};
  const Borders &b = sprite.GetBorders(), &o = sprite.GetOutset();
  Sliced(texture, Outset(place, {o.left * inUnits, o.top * inUnits, o.right * inUnits, o.bottom * inUnits}),
         {std::round(b.left * pixels.x), std::round(b.top * pixels.y), std::round(b.right * pixels.x),
          std::round(b.bottom * pixels.y)},
         look, texel);
}

void Canvas::Draw(const TextLayout& text, Vec2 at, Color tint) {
  tint.a *= _opacity;
  Command* command =
      tint.a > 0 && !text._glyphs.empty() ? _recorder->Add(Command::Glyphs, {0, 0, _width, _height}) : nullptr;
  if (!command) return;
  _recorder->Hold(Fonts::Shapes());
  auto& glyphs = _recorder->recording.glyphs;
  command->first = glyphs.size();
  const TextStyle& style = text._style;
  const float scale = std::sqrt(std::abs(_transform.Determinant()));
  const Box seen = command->box;

  auto draw = [&](Vec2 shift, float outline, const Color* color) {
    for (const TextLayout::Glyph& glyph : text._glyphs) {
      Vec2 place = _transform(at + shift + Vec2{glyph.x, glyph.y});
      if (!(std::abs(place.x) < FAR && std::abs(place.y) < FAR)) continue;
      // Upright lines stand on whole pixels, letters along them on quarters.
      if (IsUpright(_transform)) place.y = std::round(place.y);
      const float x = std::floor(place.x), y = std::floor(place.y), size = style.size;
      const Coverage& shape = Fonts::Raster(glyph.face, glyph.index,
                                            {_transform.a * size, _transform.b * size, _transform.c * size,
                                             _transform.d * size, place.x - x, place.y - y},
                                            outline);
      const Box box = {int(x) + shape.left, int(y) - shape.top, int(x) + shape.left + shape.width,
                       int(y) - shape.top + shape.height};
      if (box.Intersect(seen).IsEmpty()) continue;
      const uint32_t ink = raster::Premultiply((color ? *color : glyph.color) * tint);
      glyphs.push_back({&shape, box.x0, box.y0, ink});
    }
  };
  const float outline = style.outline * scale;
  if (style.shadow != Vec2{}) draw(style.shadow, outline, &style.shadowColor);
  if (outline > 0) draw({}, outline, &style.outlineColor);
  draw({}, 0, nullptr);
  command->count = glyphs.size() - command->first;
}

void Canvas::Triangles(std::span<const Vertex> vertices, std::span<const uint32_t> indices, const TexturePtr& texture) {
  Command* command = _recorder->Add(Command::Triangles, {0, 0, _width, _height});
  if (!command) return;
  auto& recording = _recorder->recording;
  Vec2 texels;
  if (texture) {
    command->bitmap = _recorder->Hold(texture->GetBitmap());
    command->source = {0, 0, texture->Width(), texture->Height()};
    texels = {float(texture->Width()), float(texture->Height())};
  }
  const size_t firstCorner = command->firstCorner = recording.corners.size();
  command->cornerCount = vertices.size();
  for (const Vertex& v : vertices) {
    command->isRepeating |= std::min(v.u, v.v) < 0 || std::max(v.u, v.v) > 1;
    const Vec2 at = _transform({v.x, v.y});
    const float alpha = std::clamp(v.color.a * _opacity, 0.f, 1.f) * 255;
    auto part = [alpha](float value) { return std::clamp(value, 0.f, 1.f) * alpha; };
    recording.corners.push_back(
        {at.x, at.y, {part(v.color.b), part(v.color.g), part(v.color.r), alpha}, v.u * texels.x, v.v * texels.y});
  }
  command->first = recording.indices.size();
  const Box seen = command->box;
  const raster::Corner* corners = &recording.corners[firstCorner];
  for (size_t i = 0; i + 2 < indices.size(); i += 3) {
    const uint32_t* index = &indices[i];
    if (std::max({index[0], index[1], index[2]}) >= vertices.size())
      throw std::out_of_range("a triangle without its corners");
    const raster::Corner &a = corners[index[0]], &b = corners[index[1]], &c = corners[index[2]];
    const float left = std::min({a.x, b.x, c.x}), right = std::max({a.x, b.x, c.x});
    const float top = std::min({a.y, b.y, c.y}), bottom = std::max({a.y, b.y, c.y});
    const bool isSeen = right > seen.x0 && left < seen.x1 && bottom > seen.y0 && top < seen.y1;
    if (!isSeen || !(right - left < FAR && bottom - top < FAR) || std::isnan(a.x + b.x + c.x + a.y + b.y + c.y))
      continue;
    for (int k = 0; k < 3; k++) recording.indices.push_back(uint32_t(firstCorner) + index[k]);
  }
  command->count = recording.indices.size() - command->first;
}

void Canvas::Line(Vec2 from, Vec2 to, float width, Color color) {
  const Vec2 way = to - from;
  const float length = std::hypot(way.x, way.y);
  if (length <= 0 || width <= 0) return;
  Transformed along(*this, Affine{way.x / length, way.y / length, -way.y / length, way.x / length, from.x, from.y});
  Rectangle({0, -width / 2, length, width}, color);
}

void Canvas::PushClip(const Rect& area, Vec2 softness) {
  const Recorder::Clip outer = _recorder->clips.back();
  const Box box = IsUpright(_transform) ? ToPixels(_transform, area) : BoundsOf(_transform, area);
  Recorder::Clip clip = {box.Intersect(outer.box), outer.soft};
  if (IsEmpty(area)) clip.box = {};
  if (softness.x > 0 || softness.y > 0) {
    const float sx = std::hypot(_transform.a, _transform.b), sy = std::hypot(_transform.c, _transform.d);
    clip.soft = int(_recorder->recording.softClips.size());
    _recorder->recording.softClips.push_back(
        {{float(box.x0), float(box.y0), float(box.x1 - box.x0), float(box.y1 - box.y0)},
         {softness.x * sx, softness.y * sy},
         outer.soft});
  }
  _recorder->clips.push_back(clip);
}

void Canvas::PopClip() {
  if (_recorder->clips.size() == 1) throw std::logic_error("PopClip without a PushClip");
  _recorder->clips.pop_back();
}

/// Finds the strips of the surface that differ from the last time, and draws them, several at once when there is much
/// to do.
void Canvas::Recorder::Draw(int width, int height) {
  // Only a frame that covers everything first can be compared with the one before.
  const bool isWhole = !recording.commands.empty() && recording.commands[0].kind == Command::Solid &&
                       recording.commands[0].color >> 24 == 255 && recording.commands[0].softClip < 0 &&
                       !recording.commands[0].edgeCount && recording.commands[0].box == Box{0, 0, width, height};
  const int count = (height + STRIP - 1) / STRIP;
  std::vector<uint64_t> hashes(count, Fonts::Generation() + 1);
  size_t work = 0;
  for (const Command& command : recording.commands) {
    const uint64_t hash = isWhole ? raster::Hash(recording, command) : 0;
    for (int i = command.box.y0 / STRIP; i * STRIP < command.box.y1; i++) hashes[i] = hashes[i] * 31 + hash;
    work += size_t(command.box.x1 - command.box.x0) * (command.box.y1 - command.box.y0) / 4 + command.count * 30;
  }
  size_t changed = 0;
  for (int i = 0; i < count; i++) changed += !isWhole || drawn.empty() || drawn[i] != hashes[i];
  const size_t helpful = std::min<size_t>({work / HELPERS_WORK, changed / 2, size_t(mostThreads) - 1});

  // Neighbours go together, but in parts small enough for the threads to end at about the same time.
  struct Rows {
    int from, to;
  };
  const int largest = helpful ? int(changed / (3 * (helpful + 1)) + 1) : count;
  std::vector<Rows> parts;
  for (int i = 0; i < count; i++) {
    if (isWhole && !drawn.empty() && drawn[i] == hashes[i]) continue;
    if (parts.empty() || parts.back().to != i || i - parts.back().from >= largest) parts.push_back({i, i});
    parts.back().to = i + 1;
  }
  drawn = isWhole ? std::move(hashes) : std::vector<uint64_t>();

  std::atomic<size_t> next = 0;
  auto drawSome = [&] {
    for (size_t i; (i = next++) < parts.size();) {
      raster::Draw(recording, surface.data(), width, parts[i].from * STRIP, std::min(height, parts[i].to * STRIP));
    }
  };
  std::vector<std::jthread> helpers;
  for (size_t i = 0; i < helpful; i++) helpers.emplace_back(drawSome);
  drawSome();
}

void Canvas::SetMostThreads(int count) { mostThreads = std::max(1, count); }
int Canvas::MostThreads() { return mostThreads; }

void Canvas::Flush() {
  auto& recording = _recorder->recording;
  if (!recording.commands.empty()) _recorder->Draw(_width, _height);
  recording.commands.clear();
  recording.edges.clear();
  recording.glyphs.clear();
  recording.corners.clear();
  recording.indices.clear();
  if (_recorder->clips.size() == 1) recording.softClips.clear();  // open clips still refer to theirs
  _recorder->held.clear();
  Fonts::TrimShapes();
}

std::span<const uint32_t> Canvas::Surface() {
  Flush();
  return _recorder->surface;
}

Image Canvas::ToImage() {
  Image image(_width, _height);
  auto pixel = image.Pixels().begin();
  for (const uint32_t p : Surface()) *pixel++ = {uint8_t(p >> 16), uint8_t(p >> 8), uint8_t(p), 255};
  return image;
}

}  // namespace engine
