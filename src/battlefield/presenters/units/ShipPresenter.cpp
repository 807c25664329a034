/*
 * Turns the hull broadside for an attack and back to its actor's heading for a move. Both turns
 * run as the one task `_turn`, so a new turn takes the place of the old, and each also ends when
 * the attack state no longer suits it.
 */
#include "battlefield/presenters/units/ShipPresenter.hpp"

#include "battlefield/actors/bearing.hpp"
#include "battlefield/camera/TerrainCamera.hpp"

namespace kx {

COMPONENT(ShipPresenter) { type.Extends<AnimatedPresenter>(); }

void ShipPresenter::PlayMoving() {
  // Repeated reports of a move must not start the turn back again.
  if (CurrentState() == MapObjState::MOVE) return;
  AnimatedPresenter::PlayMoving();
  Restart(_turn, RevertBodyForward());
}

bool ShipPresenter::Turn(const ShootingParams& sp, const Vec3& tp) {
  Restart(_turn, AdjustBodyForward(sp, tp));
  return true;
}

// `tp` is copied because the task outlives the call; `sp` is a reference and must last as long as
// the turn.
Task ShipPresenter::AdjustBodyForward(const ShootingParams& sp, Vec3 tp) {
  constexpr float OFF_THE_BOW = 77;  // degrees
  Object& hull = GetObject();
  const Quaternion from = hull.WorldRotation();
  // For a shot that flies towards heading 0, the hull ends at 77 degrees.
  const Quaternion to = Quaternion::About({0, 1, 0}, OFF_THE_BOW) * Quaternion::Look(Flat(_trajectory.speedV));
  for (float progress = 0; progress < 1 && IsAttacking();) {
    progress += World::Current().FrameTime() / TURN_SECONDS;
    hull.SetWorldRotation(Nlerp(from, to, progress));
    for (const Ref<Object>& cannon : sp._cannons) {
      const Vec3 way = Flat(tp - TerrainCamera::WorldPosToLogicPos(cannon->WorldPosition()));
      // Set in world space after the hull, so that the hull's turn doesn't carry the aim away.
      cannon->SetWorldRotation(Nlerp(cannon->WorldRotation(), Quaternion::Look(way), progress));
    }
    co_await NextFrame();
  }
}

/// Unturned, the hull has the heading of its actor.
Task ShipPresenter::RevertBodyForward() {
  for (float progress = 0; progress < 1 && !IsAttacking();) {
    progress += World::Current().FrameTime() / TURN_SECONDS;
    // Each frame blends from the rotation reached so far, not from the first one, so the turn
    // closes faster as `progress` grows.
    GetObject().SetRotation(Nlerp(GetObject().Rotation(), {}, progress));
    co_await NextFrame();
  }
}

}  // namespace kx
