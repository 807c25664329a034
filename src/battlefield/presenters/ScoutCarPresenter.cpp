/*
 * Registers the scout car's component as an `AnimatedPresenter`, binding no fields.
 */
#include "battlefield/presenters/ScoutCarPresenter.hpp"

namespace kx {

COMPONENT(ScoutCarPresenter) { type.Extends<AnimatedPresenter>(); }

}  // namespace kx
