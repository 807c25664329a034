/*
 * Lets the player pick which of the listed cities owns a village, and sends the change. Init
 * remembers the village and asks for its cities; the answer fills the grid and selects the present
 * owner through the same method as a tap. Each selection moves the highlight and decides whether
 * the button can be pressed, and a submit sends the request and closes the window at once.
 */
#include "battlefield/hud/cities/PanelOwenerShipChange.hpp"

#include "battlefield/detail/unit_looks.hpp"
#include "city/affairs/buildings/PanelInternalAffarisBuild.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

using namespace ls::protocol::army;

COMPONENT(PanelOwnerShipItem) {
  Bind<&Self::_lbName, &Self::_lbLevel, &Self::_lbDistence, &Self::_lbArea, &Self::_spBackground>(type);
}

void PanelOwnerShipItem::SetData(const std::string& cityName, const MapObjId& id) {
  _id = id;
  _lbName->SetText(cityName);
}

void PanelOwnerShipItem::SetData(const OwnerCityInfo& city) {
  SetData(NameToShow(city.name), city.id);
  _lbLevel->SetText(std::to_string(city.level));
  _lbDistence->SetText(std::to_string(city.distance));
  _lbArea->SetText(std::to_string(city.affiliated));
  SetState(false);
}

COMPONENT(PanelOwenerShipChange) {
  Bind<&Self::_grid, &Self::_protoItem, &Self::_commitButton, &Self::_lbCurrOwner, &Self::OnItemSelected,
       &Self::OnSubmit, &Self::OnClose>(type);
}

void PanelOwenerShipChange::Wake() {
  SocketWorker::AddProtListener<VillageOwnerInfoRes>(this, &Self::SetData);
  _commitButton->SetEnabled(false);
}

void PanelOwenerShipChange::Init(const MapObjId& id) {
  _myId = id;
  Request<VillageOwnerInfoReq, VillageOwnerInfoRes>(this, {.id = id}, {.isMasked = false, .isRepeated = true});
}

void PanelOwenerShipChange::SetData(const VillageOwnerInfoRes::Data& village) {
  // The listener gets answers about other villages too.
  if (village.id != _myId) return;
  // If no listed city is the present owner, this stays empty and any selection counts as a change.
  _myCityId.reset();
  _lastSelection = {};
  _commitButton->SetEnabled(false);
  const auto fill = [&](PanelOwnerShipItem& line, const OwnerCityInfo& city) {
    line.SetData(city);
    if (city.id != village.curCityId) return;
    // Set before OnItemSelected, whose IsChange compares with it; the other way round the button
    // would be enabled for the present owner.
    _myCityId = city.id;
    _lbCurrOwner->SetText(NameToShow(city.name));
    OnItemSelected(&line.GetObject());
  };
  FillRows<PanelOwnerShipItem>(_grid, _protoItem, village.cities, fill);
}

void PanelOwenerShipChange::OnItemSelected(Ref<Object> line) {
  if (_lastSelection) _lastSelection->SetState(false);
  _lastSelection = line->Get<PanelOwnerShipItem>();
  _lastSelection->SetState(true);
  _commitButton->SetEnabled(IsChange());
}

void PanelOwenerShipChange::OnSubmit() {
  // Past this test _lastSelection is set, so its Id can be read below. An unknown owner is sent as
  // a default MapObjId.
  if (!IsChange()) return;
  // The window doesn't wait for the answer, but a refusal is told.
  Request<VillageOwnerChangeReq, VillageOwnerChangeRes>(
      this, {.id = _myId, .oldCityId = _myCityId.value_or(MapObjId()), .newCityId = _lastSelection->Id()},
      {.isMasked = false});
  OnClose();
  if (const auto buildings = PanelInternalAffarisBuild::Instance()) buildings->LeftSelectFirst();
}

void PanelOwenerShipChange::OnClose() { ClosePopup(this); }

}  // namespace kx
