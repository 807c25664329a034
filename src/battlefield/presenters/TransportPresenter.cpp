/*
 * Registers the supply aircraft's component as a `PlanePresenter`, binding no fields.
 */
#include "battlefield/presenters/TransportPresenter.hpp"

namespace kx {

COMPONENT(TransportPresenter) { type.Extends<PlanePresenter>(); }

}  // namespace kx
