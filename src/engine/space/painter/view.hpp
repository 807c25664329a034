#pragma once

#include "engine/space/camera.hpp"

namespace engine {

/// What a camera sees at this moment, in the form that culling needs.
struct View {
  explicit View(const Camera& camera)
      : eye(camera.GetObject().WorldPosition()),
        right(camera.GetObject().Right()),
        up(camera.GetObject().Up()),
        forward(camera.GetObject().Forward()),
        half(camera.orthographic ? camera.HalfView(1) : Vec2()),
        spread(camera.orthographic ? Vec2() : camera.HalfView(1)),
        slant{std::hypot(1.0f, spread.x), std::hypot(1.0f, spread.y)},
        nearest(camera.nearest),
        farthest(camera.farthest),
        layers(camera.layers),
        isOrthographic(camera.orthographic) {}

  float DepthOf(const Vec3& place) const { return Dot(place - eye, forward); }
  float HalfHeightAt(float depth) const { return half.y + spread.y * depth; }
  bool SeesLayer(int layer) const { return layers >> layer & 1; }
  bool SeesBall(const Vec3& center, float radius) const {
    const Vec3 way = center - eye;
    const float depth = Dot(way, forward);
    return std::fabs(Dot(way, right)) <= half.x + spread.x * depth + radius * slant.x &&
           std::fabs(Dot(way, up)) <= HalfHeightAt(depth) + radius * slant.y && depth + radius >= nearest &&
           depth - radius <= farthest;
  }

  Vec3 eye, right, up, forward;
  Vec2 half, spread;  ///< half of what is seen across and up is `half` + `spread` × the depth
  Vec2 slant;         ///< how much further than its radius a ball reaches through the sides
  float nearest, farthest;
  uint32_t layers;
  bool isOrthographic;
};

}  // namespace engine
