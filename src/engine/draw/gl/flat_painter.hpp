#pragma once

#include <array>
#include <optional>
#include <span>

#include "engine/core/math.hpp"
#include "engine/draw/gl/shader_program.hpp"
#include "engine/draw/gl/target.hpp"
#include "engine/draw/gl/textures.hpp"

namespace engine::gl {

/// With alpha multiplied in.
Pixel Premultiplied(const Color& color);

struct FlatVertex {
  Vec2 at;                         ///< pixels of the target
  Vec2 texel;                      ///< pixels of the texture
  std::array<uint16_t, 4> source;  ///< left, top, right, bottom: beyond, the texture goes on with the colours there
  Pixel color;
  float grey;
};

/// A clip that fades out toward its edges.
struct SoftEdges {
  PixelBox box;
  Vec2 softness;

  bool operator==(const SoftEdges&) const = default;
};

/// All that triangles must have in common to be drawn in one call.
struct Brush {
  GLuint texture = 0;  ///< without one the colours alone show
  Vec2 textureSize;
  Filter filter = Filter::Linear;
  Wrap wrap = Wrap::Clamp;
  bool isOpaque = false;
  PixelBox scissor;                  ///< empty for none
  std::array<SoftEdges, 2> fades{};  ///< the innermost two; those with an empty box are none
  GLuint mask = 0;
  std::array<float, 6> toMask{};  ///< from pixels to the mask's 0 to 1, as an Affine

  bool operator==(const Brush&) const = default;
};

/// Gathers the triangles of the canvas and draws them in their order, in as few calls as that allows.
/// Shared in the context.
class FlatPainter {
 public:
  FlatPainter();

  /// What comes from now on is for this target; what waits for another is drawn.
  void Aim(const std::shared_ptr<Target>& target);
  void Clear(const Color& color);
  /// Corners from the top left, clockwise.
  void AddQuad(const Brush& brush, const std::array<FlatVertex, 4>& corners);
  void Add(const Brush& brush, std::span<const FlatVertex> vertices, std::span<const uint32_t> indices);
  void Flush();

  const Atlas& GetAtlas() const { return _atlas; }
  /// Puts a picture into the atlas, for which others may have to leave it. Returns false when it is too large.
  bool Place(int width, int height, const Pixel* pixels, AtlasPlace& place);

 private:
  struct Stroke {
    Brush brush;
    size_t firstIndex;
  };

  void Take(const Brush& brush);
  void Apply(const Brush& brush);
  ShaderProgram& ProgramFor(const Brush& brush);

  Atlas _atlas;
  std::array<std::optional<ShaderProgram>, 16> _programs;  // by what the brush has
  Name _layout{Name::VertexArray};
  Stream _vertexBuffer{GL_ARRAY_BUFFER}, _indexBuffer{GL_ELEMENT_ARRAY_BUFFER};

  std::shared_ptr<Target> _target;
  std::vector<Stroke> _strokes;
  std::vector<FlatVertex> _vertices;
  std::vector<uint32_t> _indices;
};

}  // namespace engine::gl
