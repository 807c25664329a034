#pragma once

#include "battlefield/behaviours/IActorBehaviour.hpp"
#include "battlefield/command/PickInfo.hpp"
#include "engine/space/camera.hpp"

namespace kx {

/// Tells whether a tap hits an actor.
class BhPick : public ActorBehaviour {
 public:
  /// An actor whose object is still selected comes into view selected.
  void Begin() override;
  /// `tolerance` is added to the square of the radius, which grows as the camera moves away.
  std::optional<PickInfo> HitTest(const Ray& pickRay, float tolerance) const;
};

}  // namespace kx
