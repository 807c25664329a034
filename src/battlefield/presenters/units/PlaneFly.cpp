/*
 * Steers an aircraft each frame while its presenter is idle or attacking. The play calls set the
 * centre, the enemy and the speed; `Late` then turns and moves the actor, and in an attack asks
 * the presenter to fire once the target is lined up. In other states it only levels the wings, and
 * then switches itself off until the next play call.
 */
#include "battlefield/presenters/units/PlaneFly.hpp"

#include "base/random.hpp"
#include "battlefield/actors/Actor.hpp"
#include "battlefield/actors/bearing.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/effects/audience.hpp"
#include "battlefield/presenters/PresenterPerfomanceHelper.hpp"
#include "battlefield/presenters/units/PlanePresenter.hpp"

namespace kx {

namespace {

/// Degrees from -180 to 180 as seen from above; positive is to the right.
float YawBetween(const Vec3& from, const Vec3& to) {
  // The arguments are the sine and cosine parts of the angle: from (0, 0, 1) to (1, 0, 0) they are
  // 1 and 0, which gives 90, a right turn.
  return std::atan2(from.z * to.x - from.x * to.z, from.x * to.x + from.z * to.z) * 180 / Pi;
}

/// A bomber that heads roughly for the centre, or has just passed it, flies straight on.
bool IsOnBombingRun(float offCourse, float distance) {
  constexpr float AHEAD = 60, BEHIND = 90, JUST_PASSED = 40;
  // Between 60 and 90 degrees off it turns. Beyond 90 it flies on until it is 40 away, which gives
  // it room to come round for another run.
  return offCourse < AHEAD || (offCourse > BEHIND && distance < JUST_PASSED);
}

}  // namespace

COMPONENT(PlaneFly) {
  Bind<&Self::_flySpeed, &Self::_rotHover, &Self::_tilt>(type);
  BindOptional<&Self::_modelTransform>(type);
}

void PlaneFly::Wake() {
  _presenter = GetObject().Get<PlanePresenter>();
  // There is nothing to circle until a play call sets the centre.
  SetEnabled(false);
}

bool PlaneFly::IsBomber() const { return _presenter->Shooting()._isBomb; }

void PlaneFly::PlayHovering() {
  SetEnabled(true);
  _enemyActor = nullptr;
  _flySpeedFactor = 1;
  // Without an actor the old centre stays. The logic position's x and y become x and z here, with
  // a height of 0.
  if (const auto& actor = _presenter->actor())
    _targetLerping = {actor->ServerPosLogic().x, 0, actor->ServerPosLogic().y};
}

void PlaneFly::PlayShooting(const Vec3& enemyLogicPos) {
  constexpr float FASTEST = 3;
  // Comes first, because it resets the enemy and the speed that are set afterwards.
  PlayHovering();
  _enemyLogicPos = enemyLogicPos;
  _flySpeedFactor = Random::Main().Between(1, FASTEST);
}

void PlaneFly::PlayShooting(const Ref<Actor>& enemyActor) {
  PlayShooting(enemyActor->TransformPosLogic());
  // Set last, since the call above clears it. From then on `FireWhenLinedUp` follows the actor
  // instead of the place.
  _enemyActor = enemyActor;
}

void PlaneFly::Late() {
  const Ref<Actor>& actor = _presenter->actor();
  const int32_t state = _presenter->CurrentState();
  if (!actor || (state != MapObjState::IDLE && state != MapObjState::ATTACK)) return LevelWings();
  Circle(*actor, state == MapObjState::ATTACK);
  if (state == MapObjState::ATTACK) FireWhenLinedUp(*actor);
}

void PlaneFly::Circle(Actor& actor, bool attacks) {
  constexpr float BANKING = 0.02f, STEEPEST = 70;
  const float seconds = World::Current().FrameTime();
  const Vec3 toCentre = Flat(TerrainCamera::LogicPosToWorldPos(_targetLerping) - actor.TransformPos());
  const float offCourse = YawBetween(actor.TransformForward(), toCentre);
  const bool holdsCourse = attacks && IsBomber() && IsOnBombingRun(std::fabs(offCourse), toCentre.Length());
  // At 90 degrees off course, a `_rotHover` of 0.3 and a frame of 1/30 second, it turns by 0.9
  // degrees. The turn shrinks as the nose nears the centre.
  const float step = holdsCourse ? 0 : (attacks ? _rotFight : _rotHover) * offCourse * seconds;

  // The heading is rebuilt from the yaw alone, so no tilt gathers in the actor's own rotation.
  actor.SetTransformRot(Quaternion::About({0, 1, 0}, YawBetween({0, 0, 1}, actor.TransformForward()) + step));
  // A step of 0.9 degrees with a `_tilt` of 60 aims at a roll of -54, but each frame covers only
  // 2% of the way, so the bank builds up smoothly.
  SetRoll(std::clamp(Lerp(_roll, -step * _tilt, BANKING), -STEEPEST, STEEPEST));
  actor.SetTransformPos(actor.TransformPos() + actor.TransformForward() * (_flySpeed * _flySpeedFactor * seconds));
}

void PlaneFly::FireWhenLinedUp(const Actor& actor) {
  constexpr float GUN_ANGLE = 8, BOMB_ANGLE = 90, BOMB_REACH = 30;
  if (_enemyActor) _enemyLogicPos = _enemyActor->TransformPosLogic();
  const double now = World::Current().GameTime();
  if (now <= _nextShootTime) return;
  const Vec3 way = Flat(_enemyLogicPos - actor.TransformPosLogic());
  const float angle = std::fabs(YawBetween(actor.TransformForward(), way));
  const bool isLinedUp = IsBomber() ? angle < BOMB_ANGLE && way.Length() < BOMB_REACH : angle < GUN_ANGLE;
  if (!isLinedUp) return;

  // The pause starts even if the shot is then dropped below, so an unwatched aircraft doesn't try
  // again every frame.
  _nextShootTime = now + (IsBomber() ? BOMBING_TIME : SHOOTING_TIME);
  // Guns need an actor to fire at; bombs can fall on a bare place.
  const bool canFire = IsBomber() || _enemyActor;
  if (!canFire || !IsWatched(actor.TransformPosLogic()) || !PresenterPerfomanceHelper::CanShoot()) return;
  IsBomber() ? _presenter->ShootLogicPos(_enemyLogicPos) : _presenter->ShootObj(_enemyActor);
}

void PlaneFly::LevelWings() {
  constexpr float LEVEL = 2;  // degrees
  const float roll = Lerp(_roll, 0, World::Current().FrameTime());
  // Below 2 degrees the component stops, and the small roll that is left stays until it flies
  // again.
  SetEnabled(std::fabs(roll) >= LEVEL);
  SetRoll(roll);
}

void PlaneFly::SetRoll(float degrees) {
  _roll = degrees;
  if (_modelTransform) _modelTransform->SetRotation(Quaternion::About({0, 0, 1}, degrees));
}

}  // namespace kx
