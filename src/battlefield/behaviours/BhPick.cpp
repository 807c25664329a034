/*
 * Restores the selection of an actor that comes into view and tests taps against a circle around
 * its place. The ray is cut with the level plane through the actor, not with its model.
 */
#include "battlefield/behaviours/BhPick.hpp"

#include "battlefield/actors/Actor.hpp"
#include "battlefield/actors/bearing.hpp"
#include "battlefield/actors/zoom.hpp"
#include "battlefield/command/Selector.hpp"

namespace kx {

void BhPick::Begin() {
  const auto isThis = [this](const PickInfo& pick) { return pick._id == _actor->Id(); };
  if (std::ranges::any_of(Selector::Instance()->Selections(), isThis)) _actor->SetIsSelected(true);
}

std::optional<PickInfo> BhPick::HitTest(const Ray& pickRay, float tolerance) const {
  if (!_actor->IsVisible() || (IsFarLayer() && _actor->IsSubBuilding())) return {};
  const Vec3& place = _actor->TransformPos();
  if (pickRay.origin.y < place.y || pickRay.direction.y == 0) return {};
  const Vec3 hit = pickRay.At((place.y - pickRay.origin.y) / pickRay.direction.y);
  // The factor applies to the square: 9 triples the radius, so a radius of 10 reaches 30.
  const float radius = _actor->ColiRadius(), widening = IsFarLayer() ? 9 : ZoomLayerIndex() == 1 ? 3 : 1;
  if (SqrLength(Flat(hit - place)) < radius * radius * widening + tolerance) return PickInfo::Of(*_actor);
  return {};
}

}  // namespace kx
