/*
 * Adds a production queue to the troop page, along with forming, levelling up and supplying.
 * Stocks arrive in `SetData` and build lists in `OnBuildListRes`; both update `_data` and redraw
 * the queue through `UpdateQueue`. The windows for forming and levelling up wait for a build list:
 * `OpenWithBuildList` stores the opening in `_openCountPanel` and sends the request, and the next
 * list for this base opens the window and fills it.
 */
#include "troops/base/PanelTroopsInHouseNew.hpp"

#include "analytics/Monitor.hpp"
#include "battlefield/actors/ActorKinds.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "config/combat.hpp"
#include "config/production.hpp"
#include "resources/Localization.hpp"
#include "troops/base/PanelTroopsInfo.hpp"
#include "troops/forming/PanelFormTroop.hpp"
#include "troops/forming/PanelTroopsLevelupNew.hpp"
#include "troops/production.hpp"
#include "troops/queue/PanelQueue.hpp"
#include "troops/supply/PanelSupplyMessageBox.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelTroopsInHouseNew) {
  type.Extends<PanelTroopsInHouse>();
  Bind<&Self::_queue, &Self::_queueArea, &Self::_formBtn, &Self::OnFormTroop, &Self::OnLevelUp, &Self::OnSupply>(type);
}

void PanelTroopsInHouseNew::Init(PanelTroopsInfo& parent) {
  // The base class comes first because it sets `_isInHouse`, which decides below on the queue and
  // on the button's text.
  PanelTroopsInHouse::Init(parent);
  _queueArea->SetActive(_isInHouse);
  _formBtn->Below<Label>(true)->SetKey(_isInHouse ? "GAMEUNITFUNC_FORM_TROOP" : "GAMEUNITFUNC_UNGARRISON");
  _queue->onProgressFinished = {&parent, &PanelTroopsInfo::SendStockReq};
  _queue->onQuickFinished = {&parent, &PanelTroopsInfo::AwaitStock};
  _queue->onItemCancelBtnClick = {this, &Self::OnItemCancel};
  SocketWorker::AddProtListener<BuildListRes>(this, &Self::OnBuildListRes);
}

void PanelTroopsInHouseNew::Gone() {
  PanelTroopMain::IsShowFormTroop = false;
  if (_countPanel && UIManager::Instance()) ClosePopup(_countPanel);
}

void PanelTroopsInHouseNew::SetData(const Stock& data) {
  // The flag is used up by the first stock, even outside such a base, so later stocks don't open
  // the forming window again.
  const bool goesOnToForming = std::exchange(isInitTroop, false) && _isInHouse;
  // Set before the inherited `SetData`, which would otherwise start the guide for combining just
  // before the forming window opens.
  if (goesOnToForming) PanelTroopMain::IsShowFormTroop = true;
  PanelTroopsInHouse::SetData(data);
  if (!_isInHouse) return;
  UpdateQueue();
  // `OnFormTroop` requests a build list itself, so there is no need to follow up with another
  // request.
  if (goesOnToForming) return OnFormTroop();
  FollowBuildList();
}

void PanelTroopsInHouseNew::FollowBuildList() {
  FollowState<ls::protocol::army::BuildListReq, BuildListRes>(this, {_parent->Id()}, _isRuined);
}

void PanelTroopsInHouseNew::OnBuildListRes(const BuildListRes::Data& list) {
  if (IsOfOther(list.factoryId, _parent->Id())) return;
  _isRuined = false;
  _factoryLevel = list.factoryLevel;
  if (_data) {
    if (list.retCode == 0) _data->queueinfo = list.queueinfo;  // lists also come unasked, when orders are new or done
    UpdateQueue();
  }
  // The stored opening is taken out before it runs, so one request opens one window. That window
  // is then in `_countPanel` and gets this same list on the next line.
  std::exchange(_openCountPanel, {})();
  if (_countPanel) _countPanel->SetData(list);
}

void PanelTroopsInHouseNew::UpdateQueue() {
  QueueState state = QueueState::Of(_data->mapObjId, _data->queueinfo);
  for (QueueItemData& entry : state.dataList) {
    entry.name = ActorKinds::GetArmyTypeString(entry.id);
    entry.iconName = IconNameOfTroop(entry.id);
  }
  // The factory level is known only from a build list; until one has come, the queue size keeps
  // its default. With a `buildQueue` of 5 and a bonus of 2, the queue takes 7 orders.
  if (_factoryLevel) {
    const auto* product = FindBaseProduct(_parent->WeaponType(), *_factoryLevel);
    state.maxQueueSize = product ? product->buildQueue + VipQueueBonus() : PanelQueue::NO_LIMIT;
  }
  _queue->SetData(std::move(state));
}

void PanelTroopsInHouseNew::OnItemCancel(const QueueItemData& entry) {
  Order<ls::protocol::army::CancelCreateArmy, ls::protocol::army::StockInfoRep>(
      this, {_data->mapObjId, entry.id, entry.index}, [](Self* self) { self->_parent->AwaitStock(); });
  Monitor::CancelTrainTroop(entry.id);
}

template <class Window>
void PanelTroopsInHouseNew::OpenWithBuildList(std::function<void(Window&)> prepare) {
  _openCountPanel = {this, [this, prepare] {
                       const auto window = OpenPopup<Window>({.isDimming = false});
                       window->Init(*_parent);
                       if (prepare) prepare(*window);
                       _countPanel = window;
                     }};
  // After a refusal, and when no answer came, the next list comes for another reason, and must not open the window.
  Request<ls::protocol::army::BuildListReq, BuildListRes>(this, {_parent->Id()}).Else([this](int32_t) {
    _openCountPanel = {};
  });
}

void PanelTroopsInHouseNew::OnFormTroop() {
  // The button has two meanings, as its text in `Init` shows: where no troops are formed, it
  // launches the selected ones.
  if (!_isInHouse) return OnLanchOut();
  OpenWithBuildList<PanelFormTroop>({});
}

void PanelTroopsInHouseNew::OnLevelUp() {
  const List<StockBean> troops = GetSelectTroops();
  if (troops.IsEmpty()) return;
  // The troop is copied, because the selection may have changed by the time the list arrives and
  // the window opens.
  OpenWithBuildList<PanelTroopsLevelupNew>([troop = troops.First()](auto& window) { window.SetTroop(troop); });
}

void PanelTroopsInHouseNew::OnSupply() {
  const List<StockBean> troops = GetSelectTroops();
  OpenPopup<PanelSupplyMessageBox>({.isDimming = false})
      ->Init(NeedsOfTroops(troops), {_data->food, _data->bullet, _data->fuel},
             {this, [this, ids = IdsOfTroops(troops)] { ConfirmSupply(ids); }});
}

void PanelTroopsInHouseNew::ConfirmSupply(const List<MapObjId>& troops) {
  const CityInfo* city = PlayerManager::Instance()->GetOwnerCityInfo(_data->mapObjId);
  if (!city) return UIManager::ShowErrorMessage(Localization::Get("CityList_NoOwnerArea"));
  // For a city of level 3 and a required level of 4, the message names the 4 and nothing is sent.
  if (city->level < SupplyOpenLevel()) {
    return UIManager::ShowErrorMessage(Format(Localization::Get("SUPPLY_NOT_OPEN"), SupplyOpenLevel()));
  }
  // The refusals above return earlier, so they leave the player's selection as it was.
  EndSelection();
  Request<ls::protocol::supply::MultiSupplyReq>(this, {city->id, troops}).Else([this](int32_t) {
    _parent->AwaitStock();
  });
  Monitor::Supply();
}

}  // namespace kx
