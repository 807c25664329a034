/*
 * Shows four stocks of the city behind the current selection. A change of selection or a sync of
 * the main player runs the same refresh, which looks the city up again and keeps no pointer to it
 * between events. Without a city the panel is hidden and its figures are reset.
 */
#include "battlefield/hud/PanelCityMenu.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "base/format.hpp"
#include "battlefield/actors/ActorKinds.hpp"
#include "battlefield/command/Selector.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "city/affairs/country/PanelRoleDetail.hpp"
#include "config/kinds.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/widgets/share_of.hpp"

namespace kx {
namespace {

// A missing city and a city without this resource look alike: an empty bar and dashes.
void ShowStock(const CityInfo* city, int32_t resource, Label& stock, Label& rate, Slider& bar) {
  const auto* found = city ? city->resMap.Find(resource) : nullptr;
  bar.SetValue(found ? ShareOf(found->num, found->max) : 0);
  if (!found) {
    stock.SetText("--");
    rate.SetText("--");
    return;
  }
  const auto brief = &UIManager::ChangeNumToFormatText;
  // The limit is green from VIP level 1 on, but not in an alliance's city.
  const bool isRaised = GameLobbyManager::RoleData.vipLevel >= 1 && !city->id.isGang();
  stock.SetText(Format(isRaised ? "{0}/[66CC00]{1}[-]" : "{0}/{1}", brief(found->num), brief(found->max)));
  rate.SetText(Format(Localization::Get("UNITINFO_RATE"), brief(found->rate)));
}

}  // namespace

COMPONENT(PanelCityMenu) {
  Bind<&Self::_stocks, &Self::_ofOwnCity, &Self::_lbPeopleStock, &Self::_lbSteelStock, &Self::_lbOilStock,
       &Self::_lbRubberStock, &Self::_lbPeopleRate, &Self::_lbSteelRate, &Self::_lbOilRate, &Self::_lbRubberRate,
       &Self::_pgb_peopleStock, &Self::_pgb_steelStock, &Self::_pgb_oilStock, &Self::_pgb_rubberStock,
       &Self::OnRoleDetail>(type);
}

// Only centre and sub buildings lead to a city; any other selected object gives null, as does an
// empty selection.
const CityInfo* PanelCityMenu::GetCurrCityInfo() {
  const PickInfo* pick = Selector::Instance()->ActiveSelection();
  if (!pick || !pick->_id) return nullptr;
  if (!ActorKinds::IsCenterBuildingTp(pick->_armyType) && !ActorKinds::IsSubBuildingTp(pick->_armyType)) return nullptr;
  return PlayerManager::Instance()->GetOwnerCityInfo(*pick->_id);
}

void PanelCityMenu::Start() {
  Selector::Instance()->OnSelectionChange.Add(this, &Self::Refresh);
  PlayerManager::Instance()->OnSynMainPlayer.Add(this, &Self::Refresh);
}

void PanelCityMenu::Refresh() {
  const CityInfo* city = GetCurrCityInfo();
  _stocks->SetActive(city != nullptr);
  // Null is tested first, since the id can be read only when there is a city.
  for (const Ref<Object>& object : _ofOwnCity) object->SetActive(city && !city->id.isGang());
  ShowStock(city, Good::PEOPLE, *_lbPeopleStock, *_lbPeopleRate, *_pgb_peopleStock);
  ShowStock(city, Good::STEEL, *_lbSteelStock, *_lbSteelRate, *_pgb_steelStock);
  ShowStock(city, Good::OIL, *_lbOilStock, *_lbOilRate, *_pgb_oilStock);
  ShowStock(city, Good::RUBBER, *_lbRubberStock, *_lbRubberRate, *_pgb_rubberStock);
}

// Judges by the selected object's id and not by the city, so it needs no stocks to open the
// details. The tutorial and an alliance's object block it.
void PanelCityMenu::OnRoleDetail() {
  const PickInfo* pick = Selector::Instance()->ActiveSelection();
  if (!GameLobbyManager::IsTeachBattle && pick && pick->_id && !pick->_id->isGang()) OpenPopup<PanelRoleDetail>();
}

}  // namespace kx
