/*
 * Registers the ship's component as an `AnimatedPresenter`, binding no fields.
 */
#include "battlefield/presenters/ShipPresenter.hpp"

namespace kx {

COMPONENT(ShipPresenter) { type.Extends<AnimatedPresenter>(); }

}  // namespace kx
