#pragma once

#include <string>

#include "battlefield/shots/Projectile.hpp"
#include "engine/audio/clip.hpp"

namespace kx {

/// A bomb, which falls on its target or close beside it.
class BombPlane : public Projectile {
  COMPONENT_CLASS(BombPlane);

 public:
  /// From where it hangs.
  void Fly(const Vec3& logicTargetPos);

 private:
  static constexpr float IMPACT_HEIGHT = 0.5f;

  void Frame() override;

  float _gravity = 10;
  std::string _audioFly;  ///< its last two seconds come after the impact, and aren't heard

  Vec3 _startLogicPos, _speed;
  bool _missed = false;
  float _timePassed = 0;
  AudioClipPtr _whistle;  ///< until it has begun
  float _audioTime = 0;
};

}  // namespace kx
