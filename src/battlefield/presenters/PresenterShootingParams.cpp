/*
 * Binds a gun's sound and timings as required fields, its muzzle fire and projectile as optional
 * ones.
 */
#include "battlefield/presenters/PresenterShootingParams.hpp"

namespace kx {

COMPONENT(PresenterShootingParams) {
  Bind<&Self::_audioClip, &Self::_muzzleDelay, &Self::_repeat, &Self::_repeatInterval, &Self::_loopTime>(type);
  BindOptional<&Self::_muzzleFire, &Self::_bullet>(type);
}

}  // namespace kx
