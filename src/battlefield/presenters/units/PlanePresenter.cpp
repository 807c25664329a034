/*
 * Connects an aircraft's orders with the `PlaneFly` that steers it. An order to fire goes through
 * `EnterAttack` and then to `PlaneFly`, which calls back `ShootObj` or `ShootLogicPos` when the
 * nose is right; that runs one shot, and `Launch` sends off its projectiles.
 */
#include "battlefield/presenters/units/PlanePresenter.hpp"

#include "battlefield/actors/Actor.hpp"
#include "battlefield/effects/EffectPool.hpp"
#include "battlefield/presenters/units/PlaneFly.hpp"
#include "battlefield/shots/BombPlane.hpp"
#include "battlefield/shots/BulletPlane.hpp"

namespace kx {

COMPONENT(PlanePresenter) {
  type.Extends<AnimatedPresenter>();
  type.Optional("_focusCircleRenderer", &Self::_circleRenderer);
}

void PlanePresenter::Wake() {
  AnimatedPresenter::Wake();
  // A template may bring its own `PlaneFly` with its own settings; otherwise one with the defaults
  // is added.
  _planeFly = GetObject().GetOrAdd<PlaneFly>();
}

/// Out of a pool it would still circle where its last actor did.
void PlanePresenter::Init(const Ref<Actor>& actor) {
  AnimatedPresenter::Init(actor);
  _planeFly->PlayHovering();
}

void PlanePresenter::PlayIdle() {
  AnimatedPresenter::PlayIdle();
  _planeFly->PlayHovering();
}

/// Every report about a guard comes here, also in the middle of its attack, which must keep its target.
void PlanePresenter::EnterGuarding() {
  if (!IsAttacking()) _planeFly->PlayHovering();
}

void PlanePresenter::PlayShooting(const Vec3& logicTarget) {
  // The quarry is updated before `EnterAttack` decides, and `PlaneFly` gets the new target only if
  // that returns true.
  if (EnterAttack(_quarry.ChangeTo(logicTarget))) _planeFly->PlayShooting(logicTarget);
}

void PlanePresenter::PlayShooting(const Ref<Actor>& target) {
  // An empty target leaves both the quarry and the flight as they were.
  if (target && EnterAttack(_quarry.ChangeTo(target))) _planeFly->PlayShooting(target);
}

void PlanePresenter::ShootObj(const Ref<Actor>& target) {
  if (target) ShootLogicPos(target->TransformPosLogic());
}

void PlanePresenter::ShootLogicPos(const Vec3& logicTargetPos) {
  // A shot asked for after the attack has ended is dropped. The target's height picks the set of
  // guns.
  if (IsAttacking()) Run(ProcessOneShoot(logicTargetPos.y > HIGH_TARGET ? _shootingUp : _shooting, logicTargetPos));
}

void PlanePresenter::Launch(const ShootingParams& sp, const Object& muzzle, const Vec3& logicTarget) {
  // The shot starts at the muzzle but takes the aircraft's rotation.
  const Ref<Object> shot =
      EffectPool::Spawn(sp._shooting->_bullet, muzzle.WorldPosition(), GetObject().WorldRotation());
  // `_isBomb` must match the projectile's template, which has to carry the component that is
  // fetched here.
  if (sp._isBomb) return shot->Get<BombPlane>()->Fly(logicTarget);
  shot->Get<BulletPlane>()->Fly(logicTarget);
}

}  // namespace kx
