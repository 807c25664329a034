#pragma once

#include "battlefield/behaviours/IActorBehaviour.hpp"
#include "protocol/common.hpp"

namespace kx {

/// Walks a troop along its way points between the server's reports, and glides it to the server's position when the
/// march ends somewhere else.
class BhMove : public ActorBehaviour {
 public:
  /// MOVE, and no other state that holds a troop in its place.
  static bool IsMoving(int32_t stateValue);

  void Begin() override { CheckMoveState(); }
  void CheckMoveState();

  const List<Vector2D>& DestList() const { return _destList; }
  /// The one of `DestList` that it is heading for.
  size_t NextWayPointInx() const { return _nextWayPointInx; }

 private:
  // Squared distances.
  static constexpr float WP_THRESHOLD = 64;    ///< within it a way point is reached
  static constexpr float LERP_THRESHOLD = 64;  ///< within it a march ends without a glide
  // Seconds.
  static constexpr float LERPTIME = 1;
  /// From the last way point. If slow troops stopped farther off, they would mark time there until the server has come.
  static constexpr float STOPS_BEFORE = 0.25f;

  static constexpr float STEERING = 10;  ///< the part of a turn that a frame makes, for each second it lasts

  enum class Phase {
    Standing,
    Marching,
    Arrived,  ///< at its last way point; the server still has to end the march
    Gliding   ///< to where the server ended it
  };

  void Listen() override { RecheckOnChangeAndModel(); }
  void Recheck() override { CheckMoveState(); }
  void Frame() override;
  /// Only then it needs its frames.
  bool IsOnTheMove() const { return _phase == Phase::Marching || _phase == Phase::Gliding; }
  void EndMarch();
  float SquaredReach() const;
  void March(float seconds);
  void GlideBack();
  void PlaceAt(const Vec3& world);

  Phase _phase = Phase::Standing;
  List<Vector2D> _destList;  ///< the record's own list: another list is another path
  size_t _nextWayPointInx = 0;
  int64_t _lastUpdateTime = 0;
  Vec3 _serverPosLogic, _lerpStartPos;
  double _lerpStartTime = 0;
};

}  // namespace kx
