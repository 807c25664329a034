/*
 * Registers the aircraft's presenter on top of the animated one and binds its optional circle.
 */
#include "battlefield/presenters/PlanePresenter.hpp"

#include "engine/space/mesh_renderer.hpp"

namespace kx {

COMPONENT(PlanePresenter) {
  type.Extends<AnimatedPresenter>();
  type.Optional("_focusCircleRenderer", &Self::_circleRenderer);
}

}  // namespace kx
