/*
 * Plays a unit's states by pairing each change of state with the matching step of the pipeline:
 * clips, movement, fire or death. Attacks go through `_quarry`, which tells whether the target is
 * a new one, and `EnterAttack` then decides whether the fire starts again.
 */
#include "battlefield/presenters/AnimatedPresenter.hpp"

#include "battlefield/actors/Actor.hpp"
#include "battlefield/presenters/PresenterTools.hpp"

namespace kx {

COMPONENT(AnimatedPresenter) {
  type.Extends<StatefulPresenter>();
  BindPipeline(type);
}

void AnimatedPresenter::Wake() {
  SetUpPipeline();
  StatefulPresenter::Wake();
}

void AnimatedPresenter::Reset() {
  RestModel();
  StatefulPresenter::Reset();
}

void AnimatedPresenter::PlayIdle() {
  SetCurrentState(MapObjState::IDLE);
  _clips.Idle();
}

void AnimatedPresenter::PlayMoving() {
  // A repeated call must not start the movement again while it is under way.
  if (CurrentState() == MapObjState::MOVE) return;
  SetCurrentState(MapObjState::MOVE, [this] { StopTrails(); });
  StartMoving();
}

bool AnimatedPresenter::EnterAttack(bool isNewQuarry) {
  if (IsAttacking() && !isNewQuarry) return false;
  SetCurrentState(MapObjState::ATTACK);
  return true;
}

void AnimatedPresenter::PlayShooting(const Vec3& logicTarget) {
  constexpr float SAME_PLACE = 10;
  // The tolerance holds just during an attack. `ChangeTo` runs before `EnterAttack`, so the quarry
  // is brought up to date even when the fire simply goes on.
  if (EnterAttack(_quarry.ChangeTo(logicTarget, IsAttacking() ? SAME_PLACE : 0))) StartFire(logicTarget);
}

void AnimatedPresenter::PlayShooting(const Ref<Actor>& target) {
  if (EnterAttack(_quarry.ChangeTo(target))) StartFire(target);
}

void AnimatedPresenter::PlayDying() {
  SetCurrentState(MapObjState::DEAD);
  Restart(_death, ProcessDying());
}

Task AnimatedPresenter::ProcessDying() {
  const float seconds = StartDying();
  // Without a dying time the corpse is left at once, with no wait.
  if (seconds > 0) co_await Seconds(seconds);
  LeaveCorpse(_dying._corpse);
}

void AnimatedPresenter::Check() {
  PresenterTools::CheckShootingParams(_shooting, GetObject().name);
  PresenterTools::CheckShootingParams(_shootingUp, GetObject().name);
}

}  // namespace kx
