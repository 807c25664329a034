/*
 * Registers the armour's component as an `AnimatedPresenter`, binding no fields.
 */
#include "battlefield/presenters/TanksPresenter.hpp"

namespace kx {

COMPONENT(TanksPresenter) { type.Extends<AnimatedPresenter>(); }

}  // namespace kx
