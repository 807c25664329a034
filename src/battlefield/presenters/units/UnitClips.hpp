#pragma once

#include <string>

#include "app/kx.hpp"
#include "engine/motion/animation_player.hpp"

namespace kx {

/// The clips of a unit's model by their roles. A model may lack any of them, or its player.
class UnitClips {
 public:
  /// Sorts the clips by "move", "shoot", "dead" and "idle" in their names, and lets the model idle.
  void Collect(const Ref<AnimationPlayer>& player);

  void Idle() { FadeTo(_clipIdle); }
  void Move() { FadeTo(_clipMove); }
  void Shoot();
  void Die() { BlendIn(_clipDead); }
  /// Every part is at rest at once.
  void Stop();

  bool HasDeadClip() const { return !_clipDead.empty(); }
  /// Seconds; 0 without such a clip.
  float DeadLength() const { return HasDeadClip() ? _player->FindClip(_clipDead)->length : 0; }

 private:
  static constexpr float FADE_SECONDS = 0.3f;

  void FadeTo(const std::string& clip);
  void BlendIn(const std::string& clip);

  Ref<AnimationPlayer> _player;
  std::string _clipIdle, _clipMove, _clipShoot, _clipDead;
  /// The last clip that was faded to, until another is blended in: it must not begin anew with each of the server's
  /// reports.
  const std::string* _playsAlone = nullptr;
};

}  // namespace kx
