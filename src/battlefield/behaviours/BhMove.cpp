/*
 * Moves an actor along the way points of its newest record and reconciles it with the server when
 * the march ends. CheckMoveState picks the phase from the record and the animation from the phase;
 * Frame then marches or glides, and frames are switched off once neither is left to do. Every move
 * of the actor goes through PlaceAt.
 */
#include "battlefield/behaviours/BhMove.hpp"

#include "battlefield/actors/Actor.hpp"
#include "battlefield/actors/bearing.hpp"
#include "battlefield/camera/TerrainCamera.hpp"

namespace kx {

bool BhMove::IsMoving(int32_t stateValue) {
  using S = MapObjState;
  constexpr int32_t MASK = StateMask(S::IDLE, S::MOVE, S::ATTACK, S::DEAD, S::Loading, S::Garrisoning, S::Occupying,
                                     S::Executing, S::Executing2);
  // The other masked bits must all be clear: MOVE together with ATTACK leaves two bits and doesn't
  // count as moving.
  return (stateValue & MASK) == StateMask(S::MOVE);
}

void BhMove::CheckMoveState() {
  const EnterAttr& attr = _actor->Attr();
  // A record of the same time passes, so that a new model still gets its animation.
  if (attr.lastUpdateTime < _lastUpdateTime) return;
  _lastUpdateTime = attr.lastUpdateTime;

  if (!IsMoving(_actor->StateValue())) {
    // Gliding is left alone here, so another record can't start the glide afresh.
    if (_phase == Phase::Marching || _phase == Phase::Arrived) EndMarch();
  } else if (!attr.destList.SameAs(_destList)) {
    _destList = attr.destList;
    _nextWayPointInx = 0;
    _phase = Phase::Marching;
  }

  if (const auto& presenter = _actor->CurrentPresenter()) {
    using S = MapObjState;
    if (_phase == Phase::Marching) {
      presenter->PlayMoving();
    } else if ((_actor->StateValue() & StateMask(S::IDLE, S::ATTACK, S::DEAD)) == StateMask(S::IDLE)) {
      presenter->PlayIdle();
    }
  }
  SetEnabled(IsOnTheMove());
}

void BhMove::EndMarch() {
  _serverPosLogic = {_actor->ServerPosLogic().x, _actor->Altitude(), _actor->ServerPosLogic().y};
  _lerpStartPos = _actor->TransformPosLogic();
  _lerpStartTime = World::Current().GameTime();
  const bool isFarOff = SqrLength(_serverPosLogic - _lerpStartPos) > LERP_THRESHOLD;
  // The threshold is a square: a gap of up to 8 units stays as it is, a wider one is glided over.
  _phase = isFarOff ? Phase::Gliding : Phase::Standing;
}

void BhMove::Frame() {
  if (_phase == Phase::Marching) {
    March(World::Current().FrameTime());
  } else {
    GlideBack();
  }
  SetEnabled(IsOnTheMove());
}

/// How close it has to come to its way point.
float BhMove::SquaredReach() const {
  if (_nextWayPointInx + 1 < _destList.Size()) return WP_THRESHOLD;
  // At speed 8 it stops 2 units before the last point, a square of 4; from speed 32 on the usual
  // 64 applies.
  const float stopsWithin = _actor->Speed() * STOPS_BEFORE;
  return std::min(stopsWithin * stopsWithin, WP_THRESHOLD);
}

/// It goes where it faces and steers towards the way point, so that it rounds its corners.
void BhMove::March(float seconds) {
  if (_nextWayPointInx >= _destList.Size()) {
    _phase = Phase::Arrived;
    return;
  }
  const Vector2D& point = _destList[_nextWayPointInx];
  const Vec3 way = Vec3{point.x, _actor->Altitude(), point.y} - _actor->TransformPosLogic();
  const float squared = SqrLength(way);
  // A distance that isn't finite counts as reached, or it would spoil the actor's position for
  // good.
  if (squared < SquaredReach() || !std::isfinite(squared)) {
    ++_nextWayPointInx;
    return;
  }
  // Most of a march is straight ahead, and a turn moves every soldier of a formation.
  constexpr float STRAIGHT = 0.999999f;
  const float distance = std::sqrt(squared);
  if (Dot(_actor->TransformForward(), way) < distance * STRAIGHT)
    _actor->SetTransformRot(Nlerp(_actor->TransformRot(), Quaternion::Look(way), STEERING * seconds));
  // In a long frame a fast one would jump to and fro over the way point.
  PlaceAt(_actor->TransformPos() + _actor->TransformForward() * std::min(_actor->Speed() * seconds, distance));
}

void BhMove::GlideBack() {
  const float part = static_cast<float>(World::Current().GameTime() - _lerpStartTime) / LERPTIME;
  // The share is held at 1 below, so this last step still puts it exactly on the server's
  // position.
  if (part > 1) _phase = Phase::Standing;
  PlaceAt(TerrainCamera::LogicPosToWorldPos(Lerp(_lerpStartPos, _serverPosLogic, std::min(part, 1.0f))));
}

void BhMove::PlaceAt(const Vec3& world) {
  _actor->SetTransformPos(world);
  _actor->PredictedPos = world;
}

}  // namespace kx
