#pragma once

#include <string>
#include <vector>

#include "app/kx.hpp"
#include "battlefield/presenters/units/UnitClips.hpp"
#include "engine/audio/clip.hpp"

namespace kx {

/// A model that fires at one target for ever, without an actor or a server: a skirmish for a backdrop.
class SimTroop : public Component {
  COMPONENT_CLASS(SimTroop);

 public:
  Ref<Object> _target;  ///< without one it never fires
  bool _targetInSea = false;

  /// Turns it to its target within a second.
  Task AdjustTrajectory();
  /// Whatever else is heard. Nothing without a clip.
  static void PlaySound(const AudioClipPtr& clip, Object& emitter);

 private:
  void Wake() override { InitAnimationClip(); }
  void Start() override { Run(ShootVector()); }
  void InitAnimationClip() { _clips.Collect(_animation); }
  Task ShootVector();
  Task ProcessOneShoot(bool targetInSea);

  Ref<AnimationPlayer> _animation;
  std::vector<Ref<Object>> _muzzles;
  Ref<Object> _muzzleFire, _bullet;  ///< templates; the second has a `SimBullet`
  std::string _audioClip;
  int32_t _repeat = 1;                                         ///< volleys in a shot
  float _muzzleDelay = 0, _repeatInterval = 0, _loopTime = 0;  ///< seconds

  UnitClips _clips;
};

}  // namespace kx
