/*
 * Holds the target that attacking behaviours work with. AimRotation and Shoot use what
 * UpdateNewTarget last stored, so that has to run before them.
 */
#include "battlefield/behaviours/AimingBehaviour.hpp"

#include "battlefield/actors/Actor.hpp"
#include "battlefield/actors/bearing.hpp"

namespace kx {

void AimingBehaviour::UpdateNewTarget() {
  _newTarget = _actor->Target();
  // An actor in view gives its present place, otherwise the position in this actor's own record
  // counts.
  _newTargetLogicPos = _newTarget ? _newTarget->TransformPosLogic() : _actor->TargetLogicPos();
}

bool AimingBehaviour::IsCheckDue() {
  if (++_frameCount <= FRAMES_PER_CHECK) return false;
  _frameCount = 0;
  return true;
}

std::optional<Quaternion> AimingBehaviour::AimRotation() const {
  const Vec3 way = Flat(_newTargetLogicPos - _actor->TransformPosLogic());
  // Written as a negation so that a NaN also yields no rotation.
  if (!(SqrLength(way) > 0.1f)) return {};
  return Quaternion::Look(way);
}

void AimingBehaviour::Shoot() const {
  if (_newTarget) return _actor->CurrentPresenter()->PlayShooting(_newTarget);
  _actor->CurrentPresenter()->PlayShooting(_newTargetLogicPos);
}

}  // namespace kx
