/*
 * Runs the window that supplies nearby troops and sets whether allies share in it. Init settles
 * what kind of place it is and, when supplying is open there, starts listening and requests the
 * list. Each answer fills both pages, the stock and the switches. The _last values hold the
 * switches as last received or sent, and tell a player's change from one made by the code. While
 * _switchOrders is above 0, lists leave the switches alone.
 */
#include "troops/supply/PanelSupply.hpp"

#include "analytics/Monitor.hpp"
#include "app/device/AudioManager.hpp"
#include "protocol/client.hpp"
#include "resources/Localization.hpp"
#include "troops/production.hpp"
#include "troops/supply/PanelSupply_Page.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {

using namespace ls::protocol::supply;

COMPONENT(PanelSupply) {
  Bind<&Self::_selfPage, &Self::_alliesPage, &Self::_toggleAutoSupplyIncludeAllies,
       &Self::_toggleAirSupplyIncludeAllies, &Self::_switchObj, &Self::_notOpenTips, &Self::_switches,
       &Self::_airDropBtn, &Self::_gangPanelObj, &Self::_normalPanelObj, &Self::_lbl_supply, &Self::_notOpenLabel,
       &Self::_lbFoodVal, &Self::_lbAmmoVal, &Self::_lbFuelVal, &Self::OnSwitchChange, &Self::OnAirDrop,
       &Self::OnClose>(type);
}

void PanelSupply::Init(const MapObjId& id, int32_t centerBuildingLevel, Callback<> onCmdEnd, Callback<bool> onAirDrop) {
  _id = id;
  _onCmdEnd = std::move(onCmdEnd);
  _onStartAirDrop = std::move(onAirDrop);
  // A ship comes with -1, so it also passes the level check below, which holds for buildings
  // alone.
  _isBuilding = centerBuildingLevel >= 0;
  // A first choice by the id; the type of the answer decides again in OnSupplyListRes.
  ShowGangPanel(id.isGang());
  _switches->SetActive(false);  // until it is known how they stand
  // OnAirDrop calls the callback without a check, which relies on the button being hidden when
  // there is none.
  _airDropBtn->SetActive(bool(_onStartAirDrop));
  _lbl_supply->SetKey(_isBuilding ? "SUPPLY_Lb2" : "SUPPLY_SHIP_Lb2");

  // Below the required level the notice is all there is: the return comes before the listeners and
  // the request.
  if (_isBuilding && centerBuildingLevel < SupplyOpenLevel()) {
    _switchObj->SetActive(false);
    _notOpenTips->SetActive(true);
    _notOpenLabel->SetText(Format(Localization::Get("SUPPLY_NOT_OPEN"), SupplyOpenLevel()));
    return;
  }
  SocketWorker::AddProtListener<SupplyListRes>(this, &Self::OnSupplyListRes<SupplyListRes::Data>);
  SocketWorker::AddProtListener<GangSupplyListRes>(this, &Self::OnSupplyListRes<GangSupplyListRes::Data>);
  SocketWorker::AddProtListener<client::protocol::SynCityList>(this, &Self::OnSynCityList);
  RequestList();
}

void PanelSupply::RequestList() {
  // The request is the same for both, but a gang's place answers with another type, which has to
  // be named here.
  _id.isGang() ? AskForState<SupplyListReq, GangSupplyListRes>(this, {_id})
               : AskForState<SupplyListReq, SupplyListRes>(this, {_id});
}

void PanelSupply::OnSynCityList(const SharedRecord&) {
  _id.isGang() ? FollowState<SupplyListReq, GangSupplyListRes>(this, {_id}, _isLost)
               : FollowState<SupplyListReq, SupplyListRes>(this, {_id}, _isLost);
}

// One body serves both answers. The air drop switch is read from the gang's alone, so that line is
// compiled only for it.
template <class Reply>
void PanelSupply::OnSupplyListRes(const Reply& reply) {
  constexpr bool IS_GANG = std::is_same_v<Reply, GangSupplyListRes::Data>;
  if (IsOfOther(reply.id, _id)) return;
  _isLost = false;
  ShowGangPanel(IS_GANG);
  _lbFoodVal->SetText(UIManager::ChangeNumToFormatText(reply.food));
  _lbAmmoVal->SetText(UIManager::ChangeNumToFormatText(reply.bullet));
  _lbFuelVal->SetText(UIManager::ChangeNumToFormatText(reply.fuel));
  _selfPage->SetData(reply.myList, {reply.food, reply.bullet, reply.fuel});
  _alliesPage->SetData(reply.alliesList, {reply.food, reply.bullet, reply.fuel});

  _switches->SetActive(_isBuilding);
  if (_switchOrders > 0) return;  // this list may be older than what the player has just set
  // The remembered value is assigned before Set runs. If Set leads to OnSwitchChange, that finds
  // no difference and sends nothing.
  _toggleAutoSupplyIncludeAllies->Set(_lastAutoSupplyIncludeAllies = reply.aliesAutoSwitch);
  if constexpr (IS_GANG) _toggleAirSupplyIncludeAllies->Set(_lastAirSupplyIncludeAllies = reply.airDropSwitch);
}

void PanelSupply::ShowGangPanel(bool isGang) {
  _gangPanelObj->SetActive(isGang);
  _normalPanelObj->SetActive(!isGang);
}

// Both switches end here, and comparing them with the remembered values tells which one was
// changed.
void PanelSupply::OnSwitchChange() {
  const bool isAuto = _toggleAutoSupplyIncludeAllies->IsOn(), isAir = _toggleAirSupplyIncludeAllies->IsOn();
  const bool isNewAuto = isAuto != _lastAutoSupplyIncludeAllies, isNewAir = isAir != _lastAirSupplyIncludeAllies;
  if (!isNewAuto && !isNewAir) return;
  if (!_id.isGang()) return SendSwitches(isAuto, isAir);
  // Both are sent, and fellow officers may have set the other one meanwhile.
  const auto send = [=, this](const GangSupplyListRes::Data& now) {
    // If the player turns the first on while a fellow officer has just turned the second on, both
    // go out as on, although this window still showed the second as off.
    SendSwitches(isNewAuto ? isAuto : now.aliesAutoSwitch, isNewAir ? isAir : now.airDropSwitch);
  };
  // If the current list can't be had, nothing is sent, and a new request puts the switches back.
  Request<SupplyListReq, GangSupplyListRes>(this, {_id}).Then(send).Else([this](int32_t) { RequestList(); });
}

void PanelSupply::SendSwitches(bool isAuto, bool isAir) {
  _toggleAutoSupplyIncludeAllies->Set(_lastAutoSupplyIncludeAllies = isAuto);
  _toggleAirSupplyIncludeAllies->Set(_lastAirSupplyIncludeAllies = isAir);
  // A count and not a flag: after two quick changes the first answer leaves 1, and lists still
  // don't touch the switches.
  ++_switchOrders;
  Request<SupplySwitchReq, SupplySwitchRes>(this, {_id, isAuto, isAir}, {.isMasked = false})
      .Then([this](const SupplySwitchRes::Data&) { --_switchOrders; })
      .Else([this](int32_t) {
        // Lowered before the request, because OnSupplyListRes would otherwise skip the switches
        // that have to be put back.
        --_switchOrders;
        RequestList();  // the switches still stand as they did
      });
}

// The sound, the count in analytics and the closing don't wait for the server. It ends through
// OnClose, so the owner hears that the command is over.
void PanelSupply::Supply(const List<MapObjId>& armyList) {
  // This window doesn't stay for the answer.
  Request<MultiSupplyReq>(UIManager::Instance().Get(), {_id, armyList}, {.isMasked = false}).Then([] {
    UIManager::ShowErrorMessage(Localization::Get("Troop_Tip5"), true);
  });
  Monitor::Supply();
  AudioManager::Play("action_success");
  OnClose();
}

// Unlike OnClose, this doesn't call _onCmdEnd, since the command goes on with the choice of a
// place. Allies' share is passed as last remembered, not as read from the switch.
void PanelSupply::OnAirDrop() {
  _onStartAirDrop(_lastAirSupplyIncludeAllies);
  ClosePopup(this);
}

void PanelSupply::OnClose() {
  _onCmdEnd();
  ClosePopup(this);
}

}  // namespace kx
