#pragma once

#include <array>

#include "engine/draw/gl/context.hpp"
#include "engine/space/mesh_renderer.hpp"

namespace engine {

/// What drawing keeps of a mesh. Its parts go to the card when they are first needed.
struct MeshOnCard {
  /// The mesh as seen from above or from the sun, blurred.
  struct Silhouette {
    gl::Name texture;
    Rect area;         ///< what that covers of x and z
    float height = 0;  ///< of what casts it, on average; 0 when it lies where the sun puts it already
    Vec2 lean;         ///< where the shadow of a point at height 1 falls
  };

  /// One whose lists don't fit each other is logged, and not sound.
  explicit MeshOnCard(const Mesh& mesh);
  static MeshOnCard& Of(const Mesh& mesh) {
    if (!mesh.kept.onCard) mesh.kept.onCard = std::make_shared<MeshOnCard>(mesh);
    return *mesh.kept.onCard;
  }

  /// Binds its vertices as the attributes 0 to 3, and its indices.
  void Bind(const Mesh& mesh);
  /// Seen from above, which serves however it is turned.
  const Silhouette& SilhouetteFor(const Mesh& mesh, Shadow shadow);
  /// Its true shadow while it stands turned by so many right angles, as houses and woods do.
  const Silhouette& CastShadow(const Mesh& mesh, int quarterTurns, const Vec3& toSun);

  /// Where the attributes of an instance begin.
  static constexpr GLuint FIRST_INSTANCE_ATTRIBUTE = 4, INSTANCE_ATTRIBUTES = 6;

  Vec3 center;  ///< of a ball around it
  float radius = 0;
  float top = 0;
  bool isSound;

 private:
  gl::Name _layout, _vertices, _indices;
  std::array<Silhouette, 2> _silhouettes;  // standing and flying
  std::array<Silhouette, 4> _castShadows;
};

}  // namespace engine
