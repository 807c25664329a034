#pragma once

#include <map>
#include <optional>

#include "engine/draw/gl/shader_program.hpp"
#include "engine/draw/gl/target.hpp"
#include "engine/draw/gl/textures.hpp"
#include "engine/draw/texture.hpp"
#include "engine/space/painter/draw_list.hpp"

namespace engine {

/// Has the card draw a camera's list. Shared in the context.
class ScenePainter {
 public:
  ScenePainter();

  struct Shot {
    const View& view;
    gl::PixelBox pixels;  ///< of the bound target, which has a depth buffer
    Color background;
    const Scenery& scenery;
    double time;
  };
  /// Returns how many triangles that were.
  size_t Paint(const DrawList& list, const Shot& shot);

 private:
  void PrepareShader();
  void UploadShot();
  void UploadInstances();
  void PaintStep(const DrawList::Step& step);
  void PaintCorners(const DrawList::Step& step);
  void PaintShadows();
  void PaintRims();
  void SetMaterial(gl::ShaderProgram& program, const Material& material);
  void DrawInstances(const Mesh& mesh, const DrawList::Batch& batch, size_t first, size_t count);
  void Count(size_t triangles);
  void BindTexture(int unit, const Texture& texture, gl::Wrap wrap);
  /// None for one that doesn't compile, which is logged once.
  gl::ShaderProgram* Use(std::string_view file, std::string_view variant, bool isTextured);

  using ShaderKey = std::tuple<std::string_view, std::string_view, bool>;  ///< file, variant, whether it is textured
  std::map<ShaderKey, std::optional<gl::ShaderProgram>> _programs;
  std::vector<ShaderKey> _unprepared;
  gl::Stream _shotBuffer{GL_UNIFORM_BUFFER}, _instanceBuffer{GL_ARRAY_BUFFER}, _cornerBuffer{GL_ARRAY_BUFFER};
  gl::Name _cornerLayout{gl::Name::VertexArray};
  gl::Samplers& _samplers;
  Texture _noise, _puff;

  // What is being painted.
  const DrawList* _list = nullptr;
  const Shot* _shot = nullptr;
  std::vector<size_t> _batchStarts;  // bytes into the buffer of instances
  size_t _triangles = 0;
};

}  // namespace engine
