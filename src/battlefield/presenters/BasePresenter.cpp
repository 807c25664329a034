/*
 * Keeps the actor and visibility of a presenter, and leaves colours and renderers to the colour
 * helper, which `Wake` must set up first.
 */
#include "battlefield/presenters/BasePresenter.hpp"

#include "battlefield/actors/Actor.hpp"
#include "engine/space/mesh_renderer.hpp"

namespace kx {

COMPONENT(BasePresenter) {
  Bind<&Self::_isBuilding>(type);
  BindOptional<&Self::_circleRenderer, &Self::_hudTrans>(type);
}

void BasePresenter::Wake() { _colorHelper.Initilize(*this, _circleRenderer, _icon, GetObject()); }

void BasePresenter::ShowModel(bool bShow) {
  // Renderers are refreshed just when the value really changes.
  if (std::exchange(_show, bShow) != bShow) RefreshRenderers();
}

void BasePresenter::ClearLook() {
  _actor = nullptr;
  DrawSelected(false);
}

}  // namespace kx
