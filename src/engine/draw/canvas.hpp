#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <vector>

#include "engine/draw/color.hpp"
#include "engine/draw/geometry.hpp"
#include "engine/draw/texture.hpp"

namespace engine {

namespace gl {
class FlatPainter;
class Target;
struct PixelBox;
}  // namespace gl

class Sprite;
class TextLayout;

/// Which part of a picture shows, for bars and timers.
enum class FillShape { Whole, Horizontal, Vertical, Radial };

struct Fill {
  FillShape shape = FillShape::Whole;
  float amount = 1;       ///< 0 shows nothing, 1 all
  bool reversed = false;  ///< from the right, from the bottom, counter-clockwise
};

/// How a picture is drawn.
struct Look {
  Color tint;            ///< multiplies the picture; alpha fades it
  bool grey = false;     ///< without its colours, before the tint
  TexturePtr mask = {};  ///< its alpha cuts the picture out, stretched over the target
  Fill fill = {};
};

/// A corner of a triangle. `u` and `v` count from 0 to 1 over the texture, which repeats beyond.
struct Vertex {
  float x = 0, y = 0;
  Color color;
  float u = 0, v = 0;
};

/// The surface that everything is drawn on. Places are pixels with y down, seen through the current transform.
/// Drawing is gathered, and carried out in order by the graphics card, at the latest on `Flush`. A canvas that nobody
/// draws on needs no card.
class Canvas {
 public:
  Canvas(int width, int height);
  ~Canvas();
  Canvas(const Canvas&) = delete;
  Canvas& operator=(const Canvas&) = delete;

  int Width() const { return _width; }
  int Height() const { return _height; }
  /// Gives it so many real pixels, for a window that is larger or smaller. Places and `Width` stay as they are; what is
  /// drawn from now on is as sharp as the real pixels allow. Between pictures only.
  void SetResolution(int width, int height);

  void Clear(Color color);
  void Rectangle(const Rect& target, Color color);
  void Picture(const TexturePtr& texture, const Rect& target, const Look& look = {});
  /// Only the part `source` of the texture, in its pixels.
  void Picture(const TexturePtr& texture, const Rect& target, const Rect& source, const Look& look = {});
  /// Corners keep their size, edges stretch along, the middle fills the rest. `borders` are pixels of the texture,
  /// drawn `scale` times as large.
  void Sliced(const TexturePtr& texture, const Rect& target, const Borders& borders, const Look& look = {},
              float scale = 1);
  /// Repeated at its own size times `scale`, from the top left corner.
  void Tiled(const TexturePtr& texture, const Rect& target, const Look& look = {}, float scale = 1);
  /// A picture of the style or an icon, in the way its description says and crisp at any size.
  void Draw(const Sprite& sprite, const Rect& target, const Look& look = {});
  /// `at` is the top left corner. The tint multiplies the colours of the text.
  void Draw(const TextLayout& text, Vec2 at, Color tint = {});

  /// Three indices make a triangle. Without a texture the colours alone show.
  void Triangles(std::span<const Vertex> vertices, std::span<const uint32_t> indices, const TexturePtr& texture = {});
  void Line(Vec2 from, Vec2 to, float width, Color color);

  /// Everything drawn until `PopClip` shows only inside `area`, fading out over `softness` at its edges.
  /// Clips nest. They stay upright: a turned area clips by its bounds.
  void PushClip(const Rect& area, Vec2 softness = {});
  void PopClip();

  /// The way from the places given to pixels.
  void SetTransform(const Affine& transform) {
    _transform = transform;
    _toPixels = Affine::Scale(_pixelScale.x, _pixelScale.y) * transform;
  }
  const Affine& GetTransform() const { return _transform; }

  /// Fades everything drawn from now on; for whole panels.
  void SetOpacity(float opacity) { _opacity = opacity; }
  float GetOpacity() const { return _opacity; }

  /// Leaves the next picture to `draw`, which is called only if somebody asks for it by one of the three below.
  void DrawOnDemand(std::function<void()> draw) { _onDemand = std::move(draw); }
  /// Hands what was drawn so far to the card.
  void Flush();
  /// The same, and waits until it is done; for measuring.
  void Finish();
  /// A copy of the real pixels, with all that was drawn.
  Image ToImage();
  /// Whether it is being drawn for `ToImage`, when looks count for more than time.
  bool IsStill() const { return _isStill; }

  /// How many calls the card has had, from all canvases and the scenery.
  static size_t DrawCalls();
  /// For those who draw with the card themselves; all that was drawn so far is on it.
  gl::Target& GetTarget();

 private:
  struct Clip;
  struct Paint;

  gl::FlatPainter& Painter();
  /// The real pixels that an area touches within the clip.
  gl::PixelBox SeenOf(const Rect& area) const;
  void Cover(gl::FlatPainter& painter, const Rect& target, const Fill& fill, const gl::PixelBox& seen, Paint& paint);

  int _width, _height;
  Vec2 _pixelScale{1, 1};
  Affine _transform;
  Affine _toPixels;  // the transform, and on to the real pixels
  float _opacity = 1;
  std::vector<Clip> _clips;
  std::shared_ptr<gl::Target> _target;
  std::function<void()> _onDemand;
  bool _isStill = false;
};

/// Sets a transform on top of the current one until the end of the block.
class Transformed {
 public:
  Transformed(Canvas& canvas, const Affine& inner) : _canvas(canvas), _before(canvas.GetTransform()) {
    canvas.SetTransform(_before * inner);
  }
  ~Transformed() { _canvas.SetTransform(_before); }
  Transformed(const Transformed&) = delete;

 private:
  Canvas& _canvas;
  Affine _before;
};

/// Clips until the end of the block.
class Clipped {
 public:
  Clipped(Canvas& canvas, const Rect& area) : _canvas(canvas) { canvas.PushClip(area); }
  ~Clipped() { _canvas.PopClip(); }
  Clipped(const Clipped&) = delete;

 private:
  Canvas& _canvas;
};

}  // namespace engine
