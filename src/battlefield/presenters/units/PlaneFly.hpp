#pragma once

#include "app/kx.hpp"

namespace kx {

class Actor;
class PlanePresenter;

/// Flies an aircraft that isn't on its way anywhere: it circles around the server's position and banks in its turns. In
/// an attack it is faster, and fires whenever its circle brings the target before its nose.
class PlaneFly : public Component {
  COMPONENT_CLASS(PlaneFly);

 public:
  void PlayHovering();
  void PlayShooting(const Ref<Actor>& enemyActor);
  /// Only bombers fire at places.
  void PlayShooting(const Vec3& enemyLogicPos);

 private:
  static constexpr float _rotFight = 0.6f;
  static constexpr float SHOOTING_TIME = 1, BOMBING_TIME = 6;  ///< seconds from one shot to the next

  void Wake() override;
  void Late() override;
  void Circle(Actor& actor, bool attacks);
  void FireWhenLinedUp(const Actor& actor);
  void LevelWings();
  void SetRoll(float degrees);
  bool IsBomber() const;

  Ref<Object> _modelTransform;  ///< the part that banks
  float _flySpeed = 20;
  float _rotHover = 0.3f;  ///< the part of the angle to the centre that it turns by in a second
  float _tilt = 60;        ///< degrees of roll for each degree that it turns in a frame

  Ref<PlanePresenter> _presenter;
  Vec3 _targetLerping;  ///< the centre of its circle
  Ref<Actor> _enemyActor;
  Vec3 _enemyLogicPos;
  float _flySpeedFactor = 1;
  float _roll = 0;
  double _nextShootTime = 0;
};

}  // namespace kx
