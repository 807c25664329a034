/*
 * Fills the shared sheet with the first level of a building that isn't there yet, from the figures
 * the server gave for it. Either button ends in Close with its own action.
 */
#include "city/construction/PanelBuildBuilding.hpp"

#include "battlefield/actors/ActorKinds.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelBuildBuilding) {
  type.Extends<BuildingLevelSheet>();
  Bind<&Self::CommitUpgrade, &Self::OnCancel>(type);
}

void PanelBuildBuilding::Init(const ls::protocol::army::CreateUnitInfo& info, const Vector2D& place, const Stocks& held,
                              Callback<> func, Callback<> closeFunc, const MapObjId& centre) {
  _sureFunc = std::move(func);
  _closeFunc = std::move(closeFunc);
  ShowBuilding(info.type, ActorKinds::GetArmyTypeString(info.type), place);
  _stocks->Show(held);
  _lbLevel->SetText("Lv.1");
  ShowFigures(1, false);
  ShowRequirement(AllConditions(info.conditions));
  ShowPrice(info.time, StocksOf(info.money, 0, info.ress), held, centre);
}

void PanelBuildBuilding::Close(Callback<> action) {
  // The action came by value, so it can still run after the popup and the panel's own callbacks
  // are closed.
  ClosePopup(this);
  action();
}

}  // namespace kx
