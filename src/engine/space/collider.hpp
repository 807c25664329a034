#pragma once

#include <limits>
#include <optional>

#include "engine/core.hpp"
#include "engine/space/camera.hpp"

namespace engine {

/// A shape that rays hit, in its object's own measures.
class Collider : public Component {
 public:
  Vec3 center;

  /// Where the ray meets it, as its distance along the ray; none when it passes by.
  virtual std::optional<float> Meet(const Ray& ray) const = 0;

 private:
  void Shown() override;
  void Hidden() override;
};

class SphereCollider : public Collider {
  COMPONENT_CLASS(SphereCollider);

 public:
  float radius = 0.5f;
  std::optional<float> Meet(const Ray& ray) const override;
};

class BoxCollider : public Collider {
  COMPONENT_CLASS(BoxCollider);

 public:
  Vec3 size{1, 1, 1};
  std::optional<float> Meet(const Ray& ray) const override;
};

struct RayHit {
  Ref<Object> object;
  Vec3 point;
  float distance = 0;
};

/// The nearest thing on a layer that the ray meets.
std::optional<RayHit> RayCast(const Ray& ray, std::string_view layer,
                              float longest = std::numeric_limits<float>::infinity());

}  // namespace engine
