/*
 * Works at two rates: each frame turns the actor a little towards the stored aim, and every 31st
 * frame looks at the target again and picks moving, shooting or idle. CheckAttackState switches
 * the frame work on or off when the record or the model changes, so once disabled it rests until
 * the next such change.
 */
#include "battlefield/behaviours/BhAttack.hpp"

#include "battlefield/actors/Actor.hpp"
#include "battlefield/actors/bearing.hpp"
#include "battlefield/camera/TerrainCamera.hpp"

namespace kx {

void BhAttack::CheckAttackState() {
  const bool attacks = _actor->HasState(MapObjState::ATTACK) && _actor->CurrentPresenter();
  if (!attacks) return SetEnabled(false);
  // Must come before the check for a lost target, which reads the target found here.
  Aim();
  if (HasLostTargetInView()) {
    _actor->CurrentPresenter()->PlayIdle();
    return SetEnabled(false);
  }
  const bool bombards = _actor->MyTroopsPresenter() && _actor->HasState(MapObjState::SpecialBehavior2);
  SetEnabled(!bombards);  // that is for BhCannonade
}

/// The player would see it fire at empty ground.
bool BhAttack::HasLostTargetInView() const {
  return _actor->TargetId() && !_newTarget &&
         TerrainCamera::IsLogicPosInLayerVisibleRect(_actor->TargetLogicPos(),
                                                     TerrainCamera::Instance()->CalculateVisibleRectInLogic());
}

void BhAttack::Aim() {
  UpdateNewTarget();
  // A position of all zeros counts as none, so the actor does not turn to the map's origin.
  const bool isTargetKnown = _newTarget || _newTargetLogicPos != Vec3();
  _aim = isTargetKnown ? AimRotation() : std::nullopt;
}

void BhAttack::Frame() {
  if (!_actor->CurrentPresenter()) return SetEnabled(false);
  if (_aim && _actor->TransformRot() != *_aim) {
    const float degrees = Common::ACTOR_TRUN_SPEED * World::Current().FrameTime();
    _actor->SetTransformRot(RotateTowards(_actor->TransformRot(), *_aim, degrees));
  }
  if (!IsCheckDue()) return;

  // Judged by the old aim, which the last frames turned to, before Aim replaces it. A target that
  // has just moved aside therefore does not hold up this shot.
  const bool isTurning = _aim && AngleBetween(_actor->TransformRot(), *_aim) >= AIMED;
  Aim();
  if (isTurning) {
    _actor->CurrentPresenter()->PlayMoving();
  } else if (_newTarget || (!_actor->TargetId() && _newTargetLogicPos != Vec3())) {
    Shoot();
  } else {
    _actor->CurrentPresenter()->PlayIdle();  // it faces an object out of view
  }
}

}  // namespace kx
