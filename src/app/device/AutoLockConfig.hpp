#pragma once

#include "app/kx.hpp"

namespace kx {

/// Lets the screen sleep after a while without a touch, from the moment when the game's data are there; then the
/// player's own choice counts again.
class AutoLockConfig : public KeptSingleton<AutoLockConfig> {
  COMPONENT_CLASS(AutoLockConfig);

 public:
  void Init();

 private:
  Task WaitLoadConfig();

  Task _waiting;
};

}  // namespace kx
