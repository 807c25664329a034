/*
 * Fills a formation with copies of one soldier template, and switches between its three looks by
 * activating their root objects.
 */
#include "battlefield/presenters/TroopsPresenter.hpp"

#include "battlefield/presenters/PresenterTools.hpp"

namespace kx {

COMPONENT(TroopsPresenter) {
  type.Extends<AnimatedPresenter>();
  Bind<&Self::_model>(type);
}

void TroopsPresenter::Wake() {
  _troopMode = GetObject().Find("troop");
  _buildingMode = GetObject().Find("building");
  _wallMode = GetObject().Find("wall");
  // One soldier goes under each child of "troop", so the template's children set the size and the
  // places of the formation.
  for (const Ref<Object>& slot : _troopMode->Children()) _soldiers.push_back(PresenterTools::AddChild(slot, _model));
  // Needs all three looks to have been found above.
  LeavePostition();
  AnimatedPresenter::Wake();
}

void TroopsPresenter::SetTransformRot(const Quaternion& rotation) {
  for (const Ref<Object>& soldier : _soldiers) soldier->SetWorldRotation(rotation);
}

void TroopsPresenter::ShowLook(bool troop, bool building, bool wall) {
  _troopMode->SetActive(troop);
  _buildingMode->SetActive(building);
  _wallMode->SetActive(wall);
}

}  // namespace kx
