#pragma once

#include "app/kx.hpp"

namespace kx {

/// Once the game's data are loaded, lets the screen sleep after a while without a touch. When that while is over, the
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
