#pragma once

#include <optional>
#include <string>
#include <vector>

#include "battlefield/presenters/ShootingParams.hpp"
#include "battlefield/presenters/nested_field.hpp"
#include "battlefield/presenters/units/UnitClips.hpp"
#include "battlefield/shots/Bullet.hpp"
#include "engine/space/particles.hpp"

namespace kx {

class Actor;

/// How one model moves, aims, fires and falls: the second base of every component that animates a unit. Its routines
/// run on that component, and end by themselves when they find it in another state. Whatever the template lacks is
/// skipped.
class PresenterPipeline {
 public:
  struct MovingParams {
    std::vector<Ref<ParticleSystem>> _trails;
    std::string _audioClip;
  };
  struct DyingParams {
    Ref<Object> _corpse;  ///< a template, or none
    std::string _audioClip;
  };

  virtual ~PresenterPipeline() = default;

  const ShootingParams& Shooting() const { return _shooting; }
  const DyingParams& Dying() const { return _dying; }

 protected:
  /// In what the kinds of units differ.
  struct Manner {
    bool aimsAlongBarrel = false;  ///< from `_trajectoryRoot`, which never dips and stops turning with the attack
    bool followsHeight = false;    ///< of a target that moves
    bool hasUpSet = true;
    bool waitsForMuzzle = true;     ///< `_muzzleDelay` counts
    bool soundsWithVolley = false;  ///< rather than before the muzzle's delay
  };

  static constexpr float TURN_SECONDS = 1;
  static constexpr float HIGH_TARGET = 10;  ///< above it `_shootingUp` fires

  PresenterPipeline(Component& host, const Manner& manner) : _host(host), _manner(manner) {}

  template <class T>
  static void BindPipeline(TypeBuilder<T>& type) {
    using P = PresenterPipeline;
    using Set = ShootingParams;
    BindOptional<&P::_animation, &P::_trajectoryRoot>(type);
    BindNested<&P::_moving, &MovingParams::_trails, &MovingParams::_audioClip>(type);
    BindNested<&P::_dying, &DyingParams::_corpse, &DyingParams::_audioClip>(type);
    BindNested<&P::_shooting, &Set::_cannons, &Set::_muzzles, &Set::_shooting, &Set::_isBomb>(type);
    BindNested<&P::_shootingUp, &Set::_cannons, &Set::_muzzles, &Set::_shooting, &Set::_isBomb>(type);
  }

  /// One of `MapObjState`.
  virtual int32_t State() const = 0;
  /// Begins to turn to `_trajectory`, and tells whether it is a unit that takes `TURN_SECONDS` to do so.
  virtual bool Turn(const ShootingParams& sp, const Vec3& tp);
  /// Sends one projectile on its way.
  virtual void Launch(const ShootingParams& sp, const Object& muzzle, const Vec3& logicTarget);

  void SetUpPipeline();
  /// As the model was made: no clip, no dust, and the guns at rest.
  void RestModel();
  void StartMoving();
  void StopTrails();
  void StartFire(const Vec3& logicTarget) { Restart(_fire, ShootVector(logicTarget)); }
  void StartFire(const Ref<Actor>& target) { Restart(_fire, ShootObj(target)); }
  /// All volleys of one shot.
  Task ProcessOneShoot(const ShootingParams& sp, Vec3 logicTarget);
  /// Tells how many seconds the fall takes.
  float StartDying();
  /// Runs `task` in the place of the one in `slot`.
  void Restart(Task& slot, Task task);
  bool IsAttacking() const;

  // From the template.
  Ref<AnimationPlayer> _animation;
  Ref<Object> _trajectoryRoot;  ///< a turret or a barrel that turns to each shot
  MovingParams _moving;
  ShootingParams _shooting;
  ShootingParams _shootingUp;  ///< at what flies
  DyingParams _dying;

  UnitClips _clips;
  Bullet::Trajectory _trajectory;  ///< of the last aim
  Task _turn;

 private:
  Task PlayMovingAudio();
  const ShootingParams& SetFor(float targetHeight) const;
  Task ShootVector(Vec3 logicTargetPos);
  Task ShootObj(Ref<Actor> target);
  void UpdateTrajectory(const ShootingParams& sp, const Vec3& tp);
  Task AdjustTrajectory(Quaternion to);
  void TryShot(const ShootingParams& sp, const Vec3& logicTarget);

  Component& _host;
  const Manner _manner;
  Task _fire, _movingAudio;
  std::vector<std::pair<Ref<Object>, Quaternion>> _gunRests;
};

}  // namespace kx
