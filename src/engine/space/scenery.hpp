#pragma once

#include <memory>
#include <optional>

#include "engine/core.hpp"
#include "engine/space/material.hpp"
#include "engine/space/mesh.hpp"

namespace engine {

class Camera;
class Canvas;
class LineRenderer;
class Lines;
class ParticleSystem;
class RendererList;

/// The light of a clear day: the sun, and from all around the sky above and the ground below.
struct Daylight {
  Vec3 toSun = Vec3{-0.5f, 0.78f, -0.38f}.Normalized();
  Color sun{0.58f, 0.54f, 0.45f};  ///< with the sky's, level ground has about its own colour
  Color sky{0.55f, 0.58f, 0.65f};
  Color ground{0.42f, 0.39f, 0.35f};
  Color shadow{0.05f, 0.07f, 0.12f, 0.42f};
};

/// Haze that grows with the distance from the camera.
struct Fog {
  bool isOn = false;
  Color color{0.75f, 0.8f, 0.85f};  ///< its alpha is how thick it gets
  float start = 500, end = 2000;
};

/// Their shadows drift over all that the sun shines on.
struct Clouds {
  float shade = 0;  ///< how much light they take
  float size = 500;
  Vec2 wind{7, 3};  ///< in units a second
};

/// Draws the world, as each camera sees it, below the widgets: `World::Current().Service<Scenery>()`.
class Scenery : public Referable {
 public:
  explicit Scenery(World& world);
  ~Scenery() override;

  Daylight daylight;
  Fog fog;
  Clouds clouds;
  float groundLevel = 0;  ///< the height at which the shadows of flying things lie
  /// With a height, surfaces of the Ground shader hide only what a plain at that height would: no hill covers a troop.
  std::optional<float> flatGround;

  /// Shows a mesh as it is, at the origin and on the default layer, in this frame alone.
  void DrawOnce(MeshPtr mesh, MaterialPtr material);
  /// After each camera's picture, for lines over it.
  Event<const Camera&, Lines&> OnCameraDrawn;

  /// What the last picture took.
  struct Effort {
    size_t renderers = 0, triangles = 0, drawCalls = 0;
  };
  const Effort& LastEffort() const;

  // For the components.
  RendererList& Renderers();
  Ref<Camera> MainCamera() const;
  void Add(Camera& camera);
  void Add(ParticleSystem& particles);
  void Remove(ParticleSystem& particles);
  void Add(LineRenderer& line);
  void Remove(LineRenderer& line);

 private:
  struct Contents;

  void Draw(Canvas& canvas);

  World& _world;
  std::unique_ptr<Contents> _contents;
};

}  // namespace engine
