#pragma once

#include <vector>

#include "battlefield/presenters/PresenterShootingParams.hpp"

namespace kx {

/// The guns with which a model fires at one kind of target.
struct ShootingParams {
  static constexpr float FIRST_SHOOT_DELAY = 1;  ///< seconds, at most

  std::vector<Ref<Object>> _cannons;  ///< turrets that turn to the target
  std::vector<Ref<Object>> _muzzles;  ///< a volley is one projectile from each
  Ref<PresenterShootingParams> _shooting;
  bool _isBomb = false;
};

}  // namespace kx
