/*
 * Runs a unit's movement, aiming and firing as tasks on its host component. StartFire leads to
 * ShootVector or ShootObj, which compute `_trajectory`, turn the gun and call TryShot again and
 * again; a shot that is granted runs as ProcessOneShoot, which calls Launch for each active
 * muzzle. The loops look at State() again after they wait, so a unit that leaves its state ends
 * them when they next wake. SetUpPipeline has to come before all this, as it collects the clips
 * and records how the guns rest.
 */
#include "battlefield/presenters/PresenterPipeline.hpp"

#include "base/random.hpp"
#include "battlefield/actors/Actor.hpp"
#include "battlefield/actors/bearing.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/effects/EffectPool.hpp"
#include "battlefield/effects/audience.hpp"
#include "battlefield/presenters/PresenterPerfomanceHelper.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {

namespace {

Vec3 LogicPosOf(const Object& object) { return TerrainCamera::WorldPosToLogicPos(object.WorldPosition()); }

/// So that troops which get their order together don't fire as one.
Seconds FirstShootDelay() { return {Random::Main().Between(0, ShootingParams::FIRST_SHOOT_DELAY)}; }

}  // namespace

// The present rotations are recorded as the rest that RestModel restores, so this must run before
// a gun has turned.
void PresenterPipeline::SetUpPipeline() {
  _clips.Collect(_animation);
  if (_trajectoryRoot) _gunRests.emplace_back(_trajectoryRoot, _trajectoryRoot->Rotation());
  for (const ShootingParams* set : {&_shooting, &_shootingUp}) {
    for (const Ref<Object>& cannon : set->_cannons) _gunRests.emplace_back(cannon, cannon->Rotation());
  }
}

void PresenterPipeline::RestModel() {
  _clips.Stop();
  for (const auto& [gun, rest] : _gunRests) gun->SetRotation(rest);
  for (const Ref<ParticleSystem>& trail : _moving._trails) {
    if (trail) trail->Clear();
  }
}

void PresenterPipeline::Restart(Task& slot, Task task) {
  if (slot) slot.Stop();
  // On an inactive host the new task is dropped and the slot left empty, though the old one has
  // been stopped all the same.
  slot = _host.GetObject().IsActive() ? _host.Run(std::move(task)) : Task();
}

bool PresenterPipeline::IsAttacking() const { return State() == MapObjState::ATTACK; }

// Moving.

void PresenterPipeline::StartMoving() {
  _clips.Move();
  for (const Ref<ParticleSystem>& trail : _moving._trails) {
    if (trail && ResourceLoader::IsHD()) trail->Play();
  }
  if (!_moving._audioClip.empty()) Restart(_movingAudio, PlayMovingAudio());
}

void PresenterPipeline::StopTrails() {
  for (const Ref<ParticleSystem>& trail : _moving._trails) {
    if (trail) trail->Stop();
  }
}

Task PresenterPipeline::PlayMovingAudio() {
  const AudioClipPtr clip = LoadBattleSound(_moving._audioClip);
  // A missing clip ends the task at once. While nobody watches, the loop keeps its rhythm in
  // silence, so the sound is heard again when the camera comes back.
  while (clip && State() == MapObjState::MOVE) {
    if (IsWatched(LogicPosOf(_host.GetObject()))) PlayBattleSound(clip, _host.GetObject());
    co_await Seconds(static_cast<float>(clip->Length()));
  }
}

// Aiming.

const ShootingParams& PresenterPipeline::SetFor(float targetHeight) const {
  // The height counts from the unit itself: for one standing at 3, a target at 12 is only 9 above
  // and gets the ordinary set, one at 14 gets the upper.
  const bool isHigh = targetHeight - _host.GetObject().WorldPosition().y > HIGH_TARGET;
  return isHigh && _manner.hasUpSet ? _shootingUp : _shooting;
}

// The spot doesn't move, so one aim and one turn serve all its shots. It is taken by value,
// because the coroutine lives on after its caller's argument is gone.
Task PresenterPipeline::ShootVector(Vec3 logicTargetPos) {
  const ShootingParams& sp = SetFor(logicTargetPos.y);
  if (!sp._shooting) co_return;
  UpdateTrajectory(sp, logicTargetPos);
  if (Turn(sp, logicTargetPos)) co_await Seconds(TURN_SECONDS);
  co_await FirstShootDelay();
  while (IsAttacking()) {
    TryShot(sp, logicTargetPos);
    co_await Seconds(sp._shooting->_loopTime);
  }
}

Task PresenterPipeline::ShootObj(Ref<Actor> target) {
  if (!target) co_return;
  const ShootingParams& sp = SetFor(target->TransformPos().y);
  if (!sp._shooting) co_return;
  co_await FirstShootDelay();
  // The target may have gone during the delay, so it is tested again; the 0 is then never used, as
  // the loop doesn't start.
  const float firstHeight = target ? target->TransformPosLogic().y : 0;
  while (target && IsAttacking()) {
    Vec3 aim = target->TransformPosLogic();
    // Without `followsHeight` the aim keeps the height of the first look, and only the other two
    // axes follow the target.
    if (!_manner.followsHeight) aim.y = firstHeight;
    UpdateTrajectory(sp, aim);
    if (Turn(sp, aim)) co_await Seconds(TURN_SECONDS);
    // The attack may have ended during the second spent on turning.
    if (IsAttacking()) TryShot(sp, aim);
    co_await Seconds(sp._shooting->_loopTime);
  }
}

// The path starts at the turret if the unit aims along its barrel, otherwise at the first muzzle,
// and at the unit itself if there is neither. Without a projectile the last trajectory stays as it
// is.
void PresenterPipeline::UpdateTrajectory(const ShootingParams& sp, const Vec3& tp) {
  const auto bullet = sp._shooting->_bullet ? sp._shooting->_bullet->Get<Bullet>() : nullptr;
  if (!bullet) return;
  Ref<Object> from = _manner.aimsAlongBarrel ? _trajectoryRoot : nullptr;
  if (!from && !sp._muzzles.empty()) from = sp._muzzles.front();
  _trajectory = bullet->CalculateTrajectory(LogicPosOf(from ? *from : _host.GetObject()), tp);
}

bool PresenterPipeline::Turn(const ShootingParams&, const Vec3&) {
  constexpr float LOWEST = -0.17f;
  constexpr float AIMED = 0.999999f;  // most shots go where the last one went, and cost no turn
  if (!_trajectoryRoot) return false;
  Vec3 way = _trajectory.speedV;
  // A way that falls steeper is raised, say from -0.5 to -0.17; level and rising ones pass
  // unchanged.
  if (_manner.aimsAlongBarrel) way.y = std::max(way.y, LOWEST);
  const Quaternion to = Quaternion::Look(way);
  if (_turn) _turn.Stop();
  // A quaternion and its negative are the same rotation, hence the absolute value.
  if (std::fabs(Likeness(_trajectoryRoot->WorldRotation(), to)) < AIMED) Restart(_turn, AdjustTrajectory(to));
  // This holds even if the gun already points there, so the caller waits in both cases.
  return true;
}

Task PresenterPipeline::AdjustTrajectory(Quaternion to) {
  const Quaternion from = _trajectoryRoot->WorldRotation();
  for (float progress = 0; progress < 1 && (IsAttacking() || !_manner.aimsAlongBarrel);) {
    progress += World::Current().FrameTime() / TURN_SECONDS;
    _trajectoryRoot->SetWorldRotation(Nlerp(from, to, progress));
    co_await NextFrame();
  }
}

// Firing.

/// The few shots that the battlefield can afford are kept for where the player looks.
void PresenterPipeline::TryShot(const ShootingParams& sp, const Vec3& logicTarget) {
  if (!IsWatched(LogicPosOf(_host.GetObject())) && !IsWatched(logicTarget)) return;
  // The budget is asked last, because a granted shot is counted at once and would be wasted on one
  // that nobody sees. The shot isn't kept in `_fire`, so a new order to fire doesn't stop its
  // volleys.
  if (PresenterPerfomanceHelper::CanShoot()) _host.Run(ProcessOneShoot(sp, logicTarget));
}

Task PresenterPipeline::ProcessOneShoot(const ShootingParams& sp, Vec3 logicTarget) {
  if (!sp._shooting) co_return;
  const PresenterShootingParams& gun = *sp._shooting;
  _clips.Shoot();
  if (!_manner.soundsWithVolley) PlayBattleSound(gun._audioClip, _host.GetObject());
  if (_manner.waitsForMuzzle && gun._muzzleDelay > 0) co_await Seconds(gun._muzzleDelay);
  if (_manner.soundsWithVolley) PlayBattleSound(gun._audioClip, _host.GetObject());

  // With a `_repeat` of 3, an interval of 0.2 and two active muzzles, six projectiles leave in
  // pairs at 0, 0.2 and 0.4 seconds, unless the attack ends in between.
  for (int32_t volley = 0; volley < gun._repeat && IsAttacking(); ++volley) {
    for (const Ref<Object>& muzzle : sp._muzzles) {
      if (!muzzle || !muzzle->IsActiveSelf()) continue;
      EffectPool::Attach(gun._muzzleFire, *muzzle);
      if (gun._bullet) Launch(sp, *muzzle, logicTarget);
    }
    co_await Seconds(gun._repeatInterval);
  }
}

/// The projectile is nobody's child, so that it flies on whatever becomes of the unit.
void PresenterPipeline::Launch(const ShootingParams& sp, const Object& muzzle, const Vec3&) {
  const auto bullet = EffectPool::Spawn(sp._shooting->_bullet, muzzle.WorldPosition())->Get<Bullet>();
  // A unit that aims along its barrel also passes the turret's position, since UpdateTrajectory
  // began the path there and not at the muzzle.
  if (!_manner.aimsAlongBarrel || !_trajectoryRoot) return bullet->Fly(LogicPosOf(muzzle), _trajectory);
  bullet->Fly(LogicPosOf(muzzle), _trajectory, LogicPosOf(*_trajectoryRoot));
}

// Dying.

float PresenterPipeline::StartDying() {
  // Without such a clip there is no sound either, and the 0 tells the caller that there is no fall
  // to wait for.
  if (!_clips.HasDeadClip()) return 0;
  _clips.Die();
  if (IsWatched(LogicPosOf(_host.GetObject()))) PlayBattleSound(_dying._audioClip, _host.GetObject());
  return _clips.DeadLength();
}

}  // namespace kx
