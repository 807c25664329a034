#pragma once

#include "battlefield/presenters/AnimatedPresenter.hpp"

namespace kx {

/// Draws a scout car.
class ScoutCarPresenter : public AnimatedPresenter {
  COMPONENT_CLASS(ScoutCarPresenter);
};

}  // namespace kx
