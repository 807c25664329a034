#pragma once

#include <vector>

#include "engine/core.hpp"
#include "engine/draw/canvas.hpp"

namespace engine {

class Camera;
class Lines;
class MeshRenderer;
class ParticleSystem;
struct Material;

/// Draws the meshes of the world, as each camera sees them, below the widgets. Triangles go from the back to the front.
class Scenery : public Referable {
 public:
  explicit Scenery(World& world);

  /// Where the light comes from; surfaces that turn away from it are darker, down to `shade`.
  Vec3 light = Vec3{-0.4f, 0.8f, -0.45f}.Normalized();
  float shade = 0.45f;

  void Add(Camera& camera);
  void Add(MeshRenderer& renderer);
  void Add(ParticleSystem& particles);
  void Draw(Canvas& canvas);
  /// After each camera's picture, for lines over it.
  Event<const Camera&, Lines&> OnCameraDrawn;

 private:
  /// A corner as the camera has it before it comes to the screen.
  struct Corner {
    Vec3 view;
    Color color;
    Vec2 uv;
  };
  struct Triangle {
    uint64_t order;  // the smallest is drawn first
    uint32_t vertices[3];
    const TexturePtr* texture;
  };

  void DrawFor(const Camera& camera, Canvas& canvas);
  /// With a rim, the surface's back side around it, in the colour of the outline.
  void Add(const MeshRenderer& renderer, float rim);
  void AddParticles(const ParticleSystem& system);
  void Add(const uint32_t (&vertices)[3], float depth, const Material& material, bool isRim);
  void AddCut(const Corner (&corners)[3], const Material& material, bool isRim);
  Vertex Project(const Corner& corner) const;
  void Flush(Canvas& canvas);

  World& _world;
  std::vector<Ref<Camera>> _cameras;
  std::vector<Ref<MeshRenderer>> _renderers;
  std::vector<Ref<ParticleSystem>> _particles;

  // The camera at work.
  const Camera* _camera = nullptr;
  Rect _pixels;         // its part of the canvas, y down
  Vec2 _pixelsPerUnit;  // at distance 1, or anywhere for an orthographic one

  // Its picture; kept for their memory.
  std::vector<Corner> _corners;
  std::vector<Vertex> _vertices;
  std::vector<Triangle> _triangles;
  std::vector<Vertex> _batch;
  std::vector<uint32_t> _indices;
};

}  // namespace engine
