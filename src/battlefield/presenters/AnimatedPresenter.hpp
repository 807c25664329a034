#pragma once

#include "battlefield/presenters/BasePresenter.hpp"
#include "battlefield/presenters/ShootingParams.hpp"
#include "engine/motion/animation_player.hpp"
#include "engine/space/particles.hpp"
#include "protocol/common.hpp"

namespace kx {

/// A presenter with clips, guns and a corpse. So far it keeps its state and leaves the corpse; it plays no clips and
/// fires no shots.
class AnimatedPresenter : public BasePresenter {
  COMPONENT_CLASS(AnimatedPresenter);

 public:
  struct MovingParams {
    std::vector<Ref<ParticleSystem>> _trails;
    std::string _audioClip;
  };
  struct DyingParams {
    Ref<Object> _corpse;  ///< a template, or none
    std::string _audioClip;
  };

  /// One of the states of `MapObjState`.
  int32_t CurrentState() const { return _currentState; }
  const ShootingParams& Shooting() const { return _shooting; }

  void Reset() override;
  void PlayIdle() override { _currentState = MapObjState::IDLE; }
  void PlayMoving() override { _currentState = MapObjState::MOVE; }
  void PlayShooting(const Vec3&) override { _currentState = MapObjState::ATTACK; }
  void PlayShooting(const Ref<Actor>&) override { _currentState = MapObjState::ATTACK; }
  void PlayDying() override;
  void Check() override;

 protected:
  // From the template.
  Ref<AnimationPlayer> _animation;
  Ref<Object> _trajectoryRoot;  ///< a turret or a barrel that turns to each shot
  MovingParams _moving;
  ShootingParams _shooting;
  ShootingParams _shootingUp;  ///< at what flies
  DyingParams _dying;

  int32_t _currentState = MapObjState::IDLE;
};

}  // namespace kx
