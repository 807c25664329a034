/*
 * Registers the component as an AnimatedPresenter; the behaviour is inline in the header.
 */
#include "battlefield/presenters/units/TanksPresenter.hpp"

namespace kx {

COMPONENT(TanksPresenter) { type.Extends<AnimatedPresenter>(); }

}  // namespace kx
