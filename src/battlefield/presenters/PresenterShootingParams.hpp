#pragma once

#include "app/kx.hpp"

namespace kx {

/// How one gun of a model fires. Times are seconds.
class PresenterShootingParams : public Component {
  COMPONENT_CLASS(PresenterShootingParams);

 public:
  Ref<Object> _muzzleFire;  ///< a template, or none
  Ref<Object> _bullet;      ///< a template
  std::string _audioClip;
  float _muzzleDelay = 0;
  int32_t _repeat = 1;        ///< volleys in a shot
  float _repeatInterval = 0;  ///< between volleys
  float _loopTime = 0;        ///< between shots
};

}  // namespace kx
