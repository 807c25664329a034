/*
 * Opens on the selected map object and keeps a copy of its pick, from which the type and ownership
 * checks are answered. Start sets up both troop pages and the listeners, then asks for the stock;
 * an answer for this object goes to both pages. Troops that enter or leave the map lead to a new
 * question through FollowTroops, which gathers a burst of news into one. _isLost holds these
 * automatic questions back until a stock answer clears it.
 */
#include "troops/base/PanelTroopsInfo.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "battlefield/actors/Actor.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "config/combat.hpp"
#include "config/production.hpp"
#include "resources/Localization.hpp"
#include "troops/base/PanelTroopsInHouseNew.hpp"
#include "troops/production.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelTroopsInfo) {
  Bind<&Self::_titleLabel, &Self::_tabTableObj, &Self::_listPart, &Self::_gangListPart, &Self::OnClose,
       &Self::OnInfoBtnClick>(type);
}

bool PanelTroopsInfo::IsCarrier() const { return ActorKinds::IsTroopTp(_pi._armyType); }

bool PanelTroopsInfo::IsAircraft() const { return ActorKinds::IsAirTp(_pi._armyType); }

bool PanelTroopsInfo::IsOwn() const { return ActorKinds::IsMyId(Id().owner); }

bool PanelTroopsInfo::HasServices() const { return IsOwn() && !GameLobbyManager::IsTeachBattle; }

// Compares the owner with the gang's id, so it holds for what the gang itself owns, not for what a
// member owns.
bool PanelTroopsInfo::IsGangCity() const { return Id().owner == PlayerManager::Instance()->MainPlayer()._ganId; }

/// The building itself knows of an upgrade before its troops are asked for again.
int32_t PanelTroopsInfo::CurBuildingLevel() const {
  const auto base = KindOfBuilding(Id());
  // Takes the newer of two sources: if the last answer said 2 and the building in view is at 3,
  // the result is 3. When KindOfBuilding finds nothing, the 0 lets the answered level stand.
  return std::max(_buildingLevel, base ? base->level : 0);
}

void PanelTroopsInfo::Start() {
  const PickInfo* pick = SelectedObject();
  // Without a selection nothing is set up, and _pi keeps its default id, so Id() still has
  // something to return.
  if (!pick) return;
  _pi = *pick;
  // Has to follow the copy into _pi, whose weapon type it reads, and precede the tabs, which
  // depend on the levels it finds.
  CheckFunctionLimit();
  const bool isShipWithRoom =
      _pi._armyType == path::eArmyType::AircraftCarrier || _pi._armyType == path::eArmyType::TransportShip;
  _tabTableObj->SetActive(IsOwn() && (!IsCarrier() || isShipWithRoom));
  // The loop below switches positions 1 to 3 and leaves the toggle at 0 as it is. An open level of
  // -1 hides tab 1 or 2, while tab 3 depends on HasServices alone.
  const auto tabs = _tabTableObj->AllBelow<Toggle>(true);
  // Ships only carry troops.
  for (const auto& [tab, isOffered] : {std::pair{1, _openFillupLevel > 0}, {2, _openLevelupLevel > 0}, {3, true}})
    tabs.at(tab)->GetObject().SetActive(HasServices() && isOffered);
  _titleLabel->SetText(ActorKinds::GetArmyTypeString(WeaponType()));
  _listPart->Init(*this);
  _gangListPart->Init(*this);
  // OnMoveToEnter adds only those who come later. Without this start, an ally's troop that was
  // already in sight could go in without the list being asked for again.
  for (const auto& [id, actor] : ActorManager::Instance()->Actors())
    if (actor->IsMyGangMember()) _comrades.insert(id.owner);

  // The listeners are in place before SendStockReq, so that the first answer finds them.
  SocketWorker::AddProtListener<ls::protocol::army::StockInfoRep>(this, &Self::OnStockInfoRep);
  SocketWorker::AddProtListener<ls::protocol::supply::SupplyListRes>(this, &Self::OnSupplyListRes);
  SocketWorker::AddProtListener<ls::protocol::common::RequestRes>(this, &Self::OnRequestRes);
  SocketWorker::AddProtListener<client::protocol::DelMapObject>(this, &Self::OnDelMapObject);
  SocketWorker::AddProtListener<client::protocol::MoveToEnter>(this, &Self::OnMoveToEnter);
  SendStockReq();
}

void PanelTroopsInfo::CheckFunctionLimit() {
  _openFillupLevel = FindOpenLevel(WeaponType(), &path::ArmyBuildingProduct::fillupQueue);
  _openLevelupLevel = FindOpenLevel(WeaponType(), &path::ArmyBuildingProduct::levelupQueue);
}

void PanelTroopsInfo::SendStockReq() {
  FollowState<ls::protocol::army::StockInfoReq, ls::protocol::army::StockInfoRep>(this, {Id()});
}

void PanelTroopsInfo::AwaitStock() {
  AskForState<ls::protocol::army::StockInfoReq, ls::protocol::army::StockInfoRep>(this, {Id()});
}

void PanelTroopsInfo::EndSelection() { _listPart->EndSelection(); }

void PanelTroopsInfo::OnStockInfoRep(const ls::protocol::army::StockInfoRep::Data& stock) {
  if (stock.mapObjId != Id()) return;
  // An answer shows that the object can still be asked about, so AskForTroops may send again.
  _isLost = false;
  _buildingLevel = stock.buildingLevel;
  _listPart->SetData(stock);
  _gangListPart->SetData(stock);
}

/// Troops leave the map when they go in, and are back on it when they have sallied out.
void PanelTroopsInfo::OnDelMapObject(const client::protocol::DelMapObject::Data& message) {
  // Adds to the flag instead of assigning it, so a later message about other objects doesn't clear
  // it.
  _isLost |= message.leaveList.Contains(Id());
  const auto mayBeInside = [this](int64_t owner) { return ActorKinds::IsMyId(owner) || _comrades.contains(owner); };
  if (std::ranges::any_of(message.leaveList, mayBeInside, &MapObjId::owner)) FollowTroops();
}

void PanelTroopsInfo::OnMoveToEnter(const client::protocol::MoveToEnter::Data& message) {
  for (const auto& object : message.enterList) {
    const bool isComrades = ActorKinds::IsMyGangMemberId(object.id.owner, object.gangId);
    if (isComrades) _comrades.insert(object.id.owner);
    // May run for several objects of one message; each call replaces the pending one, so a single
    // question remains.
    if (isComrades || ActorKinds::IsMyId(object.id.owner)) FollowTroops();
  }
}

/// Many may come at once, and a city's buildings are lost one after the other.
void PanelTroopsInfo::FollowTroops() {
  constexpr float GATHERING_SECONDS = 0.3f;
  // Restarts the wait at each piece of news: with news at 0, 0.2 and 0.4 seconds, one question
  // goes out at 0.7.
  CancelCalls(&Self::AskForTroops);
  CallLater(&Self::AskForTroops, GATHERING_SECONDS);
}

void PanelTroopsInfo::AskForTroops() {
  // Hands over _isLost by reference, so a refusal sets it and silences later calls. SendStockReq
  // and AwaitStock go without it and ask regardless.
  FollowState<ls::protocol::army::StockInfoReq, ls::protocol::army::StockInfoRep>(this, {Id()}, _isLost);
}

void PanelTroopsInfo::OnRequestRes(const ls::protocol::common::RequestRes::Data& result) {
  // Reacts to a successful supply order alone; other results pass by here. The supplied troops are
  // then asked for again under the mask.
  if (result.ret != 0 || result.reqType != ls::protocol::supply::MultiSupplyReq::PROTOCOL_TYPE) return;
  UIManager::ShowErrorMessage(Localization::Get("Troop_Tip5"), true);
  AwaitStock();
}

void PanelTroopsInfo::OnInfoBtnClick() {
  UIManager::ShowInfo(IsCarrier() || Id().isGang() ? "HELP_TROOP_IN_HOUSE_GANG" : "HELP_TROOP_IN_HOUSE");
}

void PanelTroopsInfo::OnClose() { ClosePopup(this); }

}  // namespace kx
