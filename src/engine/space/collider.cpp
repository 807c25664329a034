/*
 * Finds the nearest collider on a layer along a ray. Colliders enter the world's roster when shown
 * and leave it when hidden; RayCast goes through that list and asks the running ones on the layer
 * where the ray meets them. The results are distances in world units only as long as the ray's
 * direction has length 1.
 */
#include "engine/space/collider.hpp"

#include <algorithm>

#include "engine/core/layers.hpp"
#include "engine/space/roster.hpp"

namespace engine {
namespace {

/// Those of a world that rays can hit.
struct Colliders : Roster<Collider> {
  explicit Colliders(World&) {}
};

}  // namespace

void Collider::Shown() { World::Current().Service<Colliders>().Add(*this); }
void Collider::Hidden() { World::Current().Service<Colliders>().Remove(*this); }

COMPONENT(SphereCollider) { Bind<&Self::center, &Self::radius>(type); }

COMPONENT(BoxCollider) { Bind<&Self::center, &Self::size>(type); }

std::optional<float> SphereCollider::Meet(const Ray& ray) const {
  const Vec3 scale = GetObject().WorldScale();
  // Under uneven scale it stays a sphere, as large as the largest axis makes it.
  const float r = radius * std::max({std::fabs(scale.x), std::fabs(scale.y), std::fabs(scale.z)});
  const Vec3 toCenter = GetObject().ToWorld(center) - ray.origin;
  const float along = Dot(toCenter, ray.direction);
  // By Pythagoras: a centre 10 ahead and 3 aside gives 9 here, and with r = 5 inside is 4 and the
  // hit at 6.
  const float missSquared = Dot(toCenter, toCenter) - along * along;
  if (missSquared > r * r) return {};
  const float inside = std::sqrt(r * r - missSquared);
  if (along + inside < 0) return {};
  // A ray that starts inside meets it at 0.
  return std::max(along - inside, 0.0f);
}

std::optional<float> BoxCollider::Meet(const Ray& ray) const {
  // In the box's own measures the ray keeps its parameter, since the way there is linear.
  const Vec3 from = GetObject().ToLocal(ray.origin) - center;
  const Vec3 way = GetObject().ToLocal(ray.At(1)) - center - from;
  // Beginning at 0 rules out boxes behind the ray, and gives 0 for a start inside.
  float enter = 0, leave = std::numeric_limits<float>::infinity();
  const auto cut = [&](float start, float step, float half) {
    if (step == 0) return std::fabs(start) <= half;
    // A negative step swaps the two faces, so they are sorted; the braces make minmax return
    // values instead of references to temporaries.
    const auto [first, last] = std::minmax({(-half - start) / step, (half - start) / step});
    enter = std::max(enter, first);
    leave = std::min(leave, last);
    return enter <= leave;
  };
  if (!cut(from.x, way.x, size.x / 2) || !cut(from.y, way.y, size.y / 2) || !cut(from.z, way.z, size.z / 2)) return {};
  return enter;
}

std::optional<RayHit> RayCast(const Ray& ray, std::string_view layer, float longest) {
  const int wanted = LayerNamed(layer);
  std::optional<RayHit> nearest;
  for (const Collider* collider : World::Current().Service<Colliders>().All()) {
    if (collider->GetObject().layer != wanted || !collider->IsRunning()) continue;
    const auto distance = collider->Meet(ray);
    // Of two at the same distance the first in the list stays.
    if (!distance || *distance > longest || (nearest && *distance >= nearest->distance)) continue;
    nearest = RayHit{&collider->GetObject(), ray.At(*distance), *distance};
  }
  return nearest;
}

}  // namespace engine
