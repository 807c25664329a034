/*
 * Takes over from BhAttack while the actor is in SpecialBehavior2: turns it every frame and, at
 * every 31st, renews the target and fires if the aim is within the tolerance. Unlike BhAttack it
 * does not check whether the target was lost from view.
 */
#include "battlefield/behaviours/BhCannonade.hpp"

#include "battlefield/actors/Actor.hpp"
#include "battlefield/actors/bearing.hpp"
#include "battlefield/presenters/units/TroopsPresenter.hpp"

namespace kx {

void BhCannonade::CheckAttackState() {
  UpdateNewTarget();
  SetEnabled(_actor->HasState(MapObjState::SpecialBehavior2) && _actor->CurrentPresenter());
  TroopsPresenter* formation = _actor->MyTroopsPresenter();
  // Without a formation it still aims and fires; only the change of formation is left out.
  if (!formation || !IsEnabled()) return;
  formation->EnterCannonade();
  const Vec3& target = _actor->TargetLogicPos();
  Log::Info("Server Send:({:.1f}, {:.1f}, {:.1f})", target.x, target.y, target.z);
}

void BhCannonade::Frame() {
  if (!_actor->CurrentPresenter()) return SetEnabled(false);
  const auto aim = AimRotation();
  if (aim) {
    // The blend swings it round almost at once.
    const float step = Common::ACTOR_TRUN_SPEED * World::Current().FrameTime();
    _actor->SetTransformRot(Nlerp(RotateTowards(_actor->TransformRot(), *aim, step), *aim, step));
  }
  if (!IsCheckDue()) return;
  UpdateNewTarget();
  // The aim dates from before the target was renewed, so a new direction is turned to from the
  // next frame on.
  if (aim && AngleBetween(_actor->TransformRot(), *aim) >= AIMED) return _actor->CurrentPresenter()->PlayMoving();
  Shoot();
}

}  // namespace kx
