/*
 * Translates the actor's events into colours, selection, city marks and the overhead widget. Tint,
 * selection and marks live on the model and are set again when it is replaced; the widget belongs
 * to this behaviour, and CheckNamePanel decides on it from the present state alone.
 */
#include "battlefield/behaviours/BhSymbol.hpp"

#include "battlefield/actors/Actor.hpp"
#include "battlefield/actors/zoom.hpp"
#include "battlefield/map/TerrainDatabase.hpp"
#include "battlefield/overhead/PanelActorHead.hpp"
#include "battlefield/panels/ResourceGrowLoader.hpp"
#include "battlefield/presenters/Presenter.hpp"
#include "ui/UIManager.hpp"

namespace kx {

void BhSymbol::Listen() {
  // Taken at the start, so that the first change recolours only if the gang really differs.
  _oldGangId = _actor->GangId();
  _actor->OnDiplomacyChange.Add(this, &BhSymbol::HandleOnDiplomacyChange);
  _actor->OnLayerChange.Add(this, &BhSymbol::OnLayerChange);
  _actor->OnVisible.Add(this, &BhSymbol::HandleOnVisible);
  _actor->OnModelChange.Add(this, &BhSymbol::OnModelChanged);
  _actor->OnSelected.Add(this, &BhSymbol::HandleOnSelect);
  _actor->OnChanged.Add(this, &BhSymbol::HandleOnChanged);
  _actor->OnDie.Add(this, &BhSymbol::HandleOnDie);
}

void BhSymbol::HandleOnChanged() {
  // Death lasts only while the record still says DEAD. This must come before CheckNamePanel, which
  // may then give a revived unit its widget back.
  _hasDied = _hasDied && _actor->HasState(MapObjState::DEAD);
  CheckNamePanel();
  // With 5 remembered and 7 now, the exchange stores 7 and yields 5, so the tint is renewed once;
  // the next change compares 7 with 7.
  if (std::exchange(_oldGangId, _actor->GangId()) != _actor->GangId()) UpdateTintColor();
}

void BhSymbol::HandleOnDiplomacyChange() {
  UpdateTintColor();
  UpdateBuildingSurrenderState();
}

void BhSymbol::HandleOnSelect(bool selected) {
  if (_actor->CurrentPresenter()) _actor->CurrentPresenter()->DrawSelected(selected);
}

void BhSymbol::HandleOnDie() {
  // Set before the widget goes, so that a later check doesn't bring it back.
  _hasDied = true;
  DetachNamePanel();
}

void BhSymbol::OnModelChanged(const Ref<BasePresenter>&, const Ref<BasePresenter>& model) {
  if (!model) return;
  UpdateTintColor();
  model->DrawSelected(_actor->IsSelected());
  UpdateBuildingSurrenderState();
}

void BhSymbol::OnLayerChange() {
  CheckNamePanel();
  UpdateBuildingSurrenderState();
}

void BhSymbol::UpdateTintColor() {
  if (_actor->CurrentPresenter()) _actor->CurrentPresenter()->SetTintColor(_actor->Relation());
}

void BhSymbol::UpdateBuildingSurrenderState() {
  if (!_actor->IsCenterBuilding() || !_actor->IsVisible()) return;
  Presenter* presenter = _actor->PresenterAs<Presenter>();
  if (!presenter) return;
  const bool isFar = IsFarLayer();
  const bool hasSurrendered = _actor->Relation() == DiplomacyType::Surrender;
  // At most one of the two is true; when the city hasn't surrendered both are false, which takes
  // an earlier mark away.
  presenter->ShowSurrenderEffect(hasSurrendered && isFar, hasSurrendered && !isFar);
  if (!Actor::IsCity(_actor->ArmyType())) return;

  constexpr int64_t SPECIAL_CITY = 10;
  const path::TerDepictInfo* territory = TerrainDatabase::SubAreaDis().terDepictInfo.Find(_actor->Attr().belong);
  // A territory that isn't found makes the city an ordinary one, and so does a player as its
  // owner.
  const bool isSpecial = territory && territory->belong == SPECIAL_CITY && !_actor->IsPlayer();
  presenter->ShowSpecialNPCCityState(isFar && !isSpecial, isFar && isSpecial);
}

// The overhead widget.

void BhSymbol::CheckNamePanel() {
  // A widget is taken away only when it may no longer be there. Having nothing left to tell
  // doesn't remove one that is already shown.
  if (!MayHaveNamePanel()) return DetachNamePanel();
  if (_namePanel || !HasSomethingToTell()) return;
  _namePanel = UIManager::AllocateNamePanel()->Get<PanelActorHead>();
  _namePanel->Attach(_actor);
}

/// Also outside the screen, where the sheet draws none: nothing would ask again when the unit or the camera has moved.
bool BhSymbol::MayHaveNamePanel() const {
  return _actor->IsVisible() && !_hasDied && !IsFarLayer() && ResourceGrowLoader::ShowHudPanel;
}

/// A troop always has; a building while work goes on in it, or while it is the player's and under some effect.
bool BhSymbol::HasSomethingToTell() const {
  // A troop whose weapon type is a troop building is judged like a building below.
  if (_actor->IsTroop() && !Actor::IsTroopBuilding(_actor->WeaponType())) return true;
  const MapObjAttr& figures = _actor->Attr().objAttr;
  return !figures.curState.processes.IsEmpty() || _actor->HasState(MapObjState::Repairing) ||
         _actor->HasState(MapObjState::Buiding) ||
         (_actor->IsMy() && !(figures.buffs.IsEmpty() && figures.nbuffs.IsEmpty()));
}

void BhSymbol::DetachNamePanel() {
  // The member is emptied before Detach runs, so a repeated call does nothing.
  if (const auto panel = std::exchange(_namePanel, nullptr)) panel->Detach();
}

}  // namespace kx
