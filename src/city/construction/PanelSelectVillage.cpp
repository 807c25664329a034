/*
 * Guides a player without a city to founding one. From Wake on it listens to the city list: while
 * that is empty, the text follows the list's `born` flag, and a list with any city removes the
 * panel. OnAddClick sends the order for the selected site, and the panel stays until a new list
 * confirms the city.
 */
#include "city/construction/PanelSelectVillage.hpp"

#include "app/session/SocketWorker.hpp"
#include "battlefield/actors/ActorKinds.hpp"
#include "battlefield/command/Selector.hpp"
#include "config/kinds.hpp"
#include "protocol/ls/army.hpp"
#include "resources/Localization.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"

namespace kx {

COMPONENT(PanelSelectVillage) { Bind<&Self::_lbInfo, &Self::OnAddClick>(type); }

void PanelSelectVillage::Wake() {
  SocketWorker::AddProtListener<client::protocol::SynCityList>(this, &Self::OnSynCityList);
}

void PanelSelectVillage::OnSynCityList(const client::protocol::SynCityList::Data& list) {
  list.cities.IsEmpty() ? SetBorn(list.born) : UIManager::RemoveFlatPanel(&GetObject());
}

void PanelSelectVillage::SetBorn(bool bBorn) {
  _lbInfo->SetKey(bBorn ? "CREATE_BUILDING_FIRST_BORN" : "CREATE_BUILDING_BORNED");
  // What was selected before is dropped, so the player picks a site anew before OnAddClick can
  // order.
  if (!bBorn) Selector::Instance()->ClearSelection();
}

void PanelSelectVillage::OnAddClick() {
  const PickInfo* site = Selector::Instance()->ActiveSelection();
  // There may be no selection at all, so the pointer is tested before the kind of the site. In
  // both cases the player gets the message below.
  if (site && ActorKinds::IsCity(site->_armyType)) {
    return Tell<ls::protocol::army::CreateCenterBuildingReq>({Kind::CITY, *site->_id});
  }
  UIManager::ShowMessageBox(
      {.text = Localization::Get("CREATE_BUILDING_VILLAGE"), .buttons = {Localization::Get("MESSAGEBOX_YES")}});
}

}  // namespace kx
