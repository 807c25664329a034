// The buttons of the page of cities.

#include "base/text.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "city/PanelCityProtect.hpp"
#include "city/affairs/cities/PanelInternalAffarisCity.hpp"
#include "city/bubbles/BubbleEventManager.hpp"
#include "city/transport/PanelTransportAdd.hpp"
#include "city/transport/PanelTransportList.hpp"
#include "config/combat.hpp"
#include "lobby/role/PanelChangeRoleName.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "resources/client_settings.hpp"
#include "store/battle/PanelTradeRandomStore.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {

// Needs a selected city, as do the other button handlers here: they read _selectCityInfo without
// asking whether it holds one.
void PanelInternalAffarisCity::SetCapital() {
  BubbleEventManager::Instance()->AskToMoveCapital(_selectCityInfo->id, NameToShow(_selectCityInfo->name));
}

void PanelInternalAffarisCity::BuyProtect() { OpenPopup<PanelCityProtect>()->Init(_selectCityInfo->id, {}); }

void PanelInternalAffarisCity::CityChangeName() {
  // Only the count matters here: "3,50" gives a price of 50. A setting that does not yield exactly
  // two numbers gives 0, and a negative count is raised to 0.
  const auto price =
      ParseNumbers<int32_t>(ClientSetting("eCityRenamingConsumption").value_or(""), ",", 0);  // "goods,count"
  const CityChangeNameInfo info{_selectCityInfo->id, price.size() == 2 ? std::max(0, price[1]) : 0};
  // The callback ignores the string it gets and asks for the cities again, so the new name comes
  // from the server and is not patched in here.
  OpenPopup<PanelChangeRoleName>({.isDimming = false})
      ->Init(0, {this, [this](const std::string&) { SendCityAndResReq(); }}, true, info, ChangeNameType::City);
}

// What needs a trade office.

void PanelInternalAffarisCity::TransportResource() {
  // Copied now and not read in the callback, because the selection may have changed by the time
  // the server answers.
  const MapObjId office = _selectCityInfo->transportId;
  const auto open = [office] { OpenPopup<PanelTransportList>()->InitData(office, {}); };
  SendCityAndResCheckReq(office, "Country_NoBusiness", {this, open});
}

void PanelInternalAffarisCity::DonateResource() {
  // The office is not the selected city's but that of the first city in the list that is the
  // player's own and has one; the selected city is passed on separately. The id is copied out
  // because the pointer leads into a list that may change before the answer comes.
  const CityBean* giver = _cityinfoList.Find(
      [](const CityBean& city) { return city.type == CityBean::MyCity && city.transportId.instance != 0; });
  const MapObjId office = giver ? giver->transportId : MapObjId();
  const auto open = [office, city = _selectCityInfo->id] {
    PanelTransportAdd::Open(PanelPlayerCityList::DONATION, EnterUIType::InternalAffaris, office, city, {});
  };
  SendCityAndResCheckReq(office, "AllCityNotHaveBusiness", {this, open});
}

void PanelInternalAffarisCity::ConvertResource() {
  const MapObjId office = _selectCityInfo->transportId;
  const auto open = [office] { OpenPopup<PanelTradeRandomStore>()->Init(office, {}); };
  SendCityAndResCheckReq(office, "Country_NoBusiness", {this, open});
}

void PanelInternalAffarisCity::AllotResource() {
  const MapObjId office = _selectCityInfo->transportId;
  // No city is passed on, unlike in a donation, where the selected one is fixed beforehand.
  const auto open = [office] {
    PanelTransportAdd::Open(PanelPlayerCityList::ALLOTMENT, EnterUIType::InternalAffaris, office, {}, {});
  };
  SendCityAndResCheckReq(office, "Country_NoBusinessGang", {this, open});
}

void PanelInternalAffarisCity::SendCityAndResCheckReq(const MapObjId& office, const char* missing, Callback<> open) {
  using ls::protocol::globallist::CityAndResCheckRep;
  // An instance of 0 stands for no trade office, so no request is sent and the caller's text is
  // shown at once.
  if (office.instance == 0) return UIManager::ShowErrorMessage(Localization::Get(missing));
  Request<ls::protocol::globallist::CityAndResCheckReq, CityAndResCheckRep>(this, {office})
      .Always([open](const CityAndResCheckRep::Data& reply) {
        // Code 0 is the server's consent. Other codes are looked up in TCombatResultCode, and one
        // without a row shows no message.
        if (reply.code == 0) return open();
        const auto* reason = ResourceLoader::ConfigSets().GetConfig<path::TCombatResultCode>().Get(reply.code);
        if (reason) UIManager::ShowErrorMessage(reason->description);
      });
}

}  // namespace kx
