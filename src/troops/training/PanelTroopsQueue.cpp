/*
 * Runs a page around one server message that holds the queue, the stock and the player's means.
 * Showing the page requests that message, and `OnSupplyArmyListRep` spreads it over fields, rows
 * and labels. Player actions send orders through the subclass, which passes `RequestQueueData`
 * with them. The subclass must set its limits from the product row before the stock is sorted and
 * drawn. While hidden, the page still follows its queue.
 */
#include "troops/training/PanelTroopsQueue.hpp"

#include <map>

#include "app/device/AudioManager.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "city/construction/shortage.hpp"
#include "resources/Localization.hpp"
#include "troops/base/PanelTroopsInfo.hpp"
#include "troops/production.hpp"
#include "troops/queue/PanelQueue.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/goods/PanelGoodsNumOption.hpp"

namespace kx {

using namespace ls::protocol::army::supplyArmy;

COMPONENT(PanelTroopsQueue) {
  Bind<&Self::_queue, &Self::_stockScrollView, &Self::_switchObj, &Self::_emptyDescLabel, &Self::_notOpenTips,
       &Self::_peopleLabel, &Self::_moneyLabel, &Self::_diamondLabel, &Self::_notOpenLabel, &Self::_addAllBtn,
       &Self::MoveFromStockToQueue, &Self::FillupQueue>(type);
}

const PanelTroopsInfo& PanelTroopsQueue::Base() const { return *GetObject().Above<PanelTroopsInfo>(true); }

void PanelTroopsQueue::Wake() {
  SocketWorker::AddProtListener<SupplyArmyListRep>(this, &Self::OnSupplyArmyListRep);
  SocketWorker::AddProtListener<ls::protocol::army::StockInfoRep>(this, &Self::OnStockInfoRep);
  SocketWorker::AddProtListener<ArmyQuickCostRep>(this, &Self::OnArmyQuickCostRep);
  // `_means` is read when a row is filled, not when this is bound. It must therefore be up to date
  // before `_stockList` is updated.
  _stockList.Bind(_stockScrollView, [this](const Ref<Object>& row, const SupplyBean& troop) {
    StandFor(*row, IdentityOf(troop.army));
    row->Get<PanelTroopsQueue_StockItem>()->SetData(troop, _means);
  });
  _queue->onQuickFinished = {this, &Self::RequestQueueData};
  _queue->onProgressFinished = {this, &Self::OnProgressFinished};
  // `entry.index` is used as a position in `_queueList`, so entries must be shown in that list's
  // order.
  _queue->onItemCancelBtnClick = {
      this, [this](const QueueItemData& entry) { SendCancelQueueItemReq(_queueList[entry.index], entry.index); }};
}

void PanelTroopsQueue::Shown() {
  // An id equal to the default one means no base has been set yet, so there is nothing to ask
  // about.
  if (Base().Id() == MapObjId()) return;
  const bool isOpen = Base().CurBuildingLevel() >= GetOpenLevel();
  // Hidden until the lists arrive. `OnStockInfoRep` also takes it as the sign that a first answer
  // has been shown.
  _switchObj->SetActive(false);
  _notOpenTips->SetActive(!isOpen);
  _notOpenLabel->SetText(Format(Localization::Get(NotOpenKey()), GetOpenLevel()));
  if (isOpen) RequestQueueData();
}

void PanelTroopsQueue::RequestQueueData() {
  AskForState<SupplyArmyListReq, SupplyArmyListRep>(this, {Content(), Base().Id()});
}

/// The work goes on while the player looks at the garrison, which has other figures then.
void PanelTroopsQueue::OnProgressFinished() {
  AudioManager::Play("action_success");
  FollowState<SupplyArmyListReq, SupplyArmyListRep>(this, {Content(), Base().Id()});
  if (!GetObject().IsActive()) GetObject().Above<PanelTroopsInfo>(true)->SendStockReq();
}

/// Troops have come or gone while this page is shown.
void PanelTroopsQueue::OnStockInfoRep(const ls::protocol::army::StockInfoRep::Data& stock) {
  // Stock news for another base is ignored, and so is news before the first lists or while the
  // page is hidden.
  if (stock.mapObjId != Base().Id() || !_switchObj->IsActive()) return;
  FollowState<SupplyArmyListReq, SupplyArmyListRep>(this, {Content(), Base().Id()}, _isLost);
}

void PanelTroopsQueue::OnSupplyArmyListRep(const SupplyArmyListRep::Data& lists) {
  // Both kinds of page listen to the same message, so each drops what is marked as the other's. A
  // page whose building level is too low drops the lists as well.
  const bool isOfOtherPage = lists.type == (Content() == Fillup ? Levelup : Fillup);
  if (isOfOtherPage || _notOpenTips->IsActiveSelf()) return;
  _isLost = false;
  _queueList = lists.supplyQueue;
  // A hidden page takes over the queue alone. Its means, stock and labels stay as they were until
  // an answer comes while it is active.
  if (!GetObject().IsActive()) return ShowQueue(lists.passTime);
  _switchObj->SetActive(true);
  _means.money = lists.money;
  _means.people = lists.people;
  _diamond = lists.diamond;
  // Comes before sorting and drawing because the level-up page sets `_means.maxLevel` in this
  // call. Without a product row, the earlier queue size stays in force.
  if (const auto* product = FindBaseProduct(Base().WeaponType(), Base().CurBuildingLevel())) {
    _maxQueueCount = SetMaxQueueCount(*product);
  }

  List<SupplyBean> stock = lists.supplyList.Copy();
  SortStockList(stock);
  _stockList.Update(stock);
  _emptyDescLabel->SetActive(stock.IsEmpty());
  // `Trainable` reads `_stockList`, so this has to follow its update.
  _addAllBtn->SetEnabled(!Trainable().IsEmpty());
  ShowQueue(lists.passTime);
  _peopleLabel->SetText(ToText(lists.people));
  _moneyLabel->SetText(ToText(lists.money));
  _diamondLabel->SetText(ToText(lists.diamond));
}

void PanelTroopsQueue::ShowQueue(int64_t passTime) {
  // Times arrive in milliseconds, and the queue takes seconds: a `passTime` of 20000 becomes 20.
  QueueState state{
      .buildId = Base().Id(), .passTime = static_cast<float>(passTime) / 1000, .maxQueueSize = _maxQueueCount};
  for (const SupplyBean& troop : _queueList) {
    state.dataList.push_back({.id = troop.weaponId,
                              .name = NameToShow(troop.unit),
                              .iconName = IconNameOfTroop(troop.weaponId),
                              .num = troop.armyNum,
                              .costTime = static_cast<float>(troop.costTime) / 1000,
                              .armyLevel = troop.armyLevel,
                              .officerId = troop.officerId});
    state.totalTime += state.dataList.back().costTime;
  }
  // Turns the sum into what is left. Two troops of 60 and 30 seconds with 20 passed leave 70.
  state.totalTime -= state.passTime;
  _queue->SetData(std::move(state));
}

void PanelTroopsQueue::MoveFromStockToQueue(Ref<Object> row) {
  // A copy, because the list may be replaced while the popup is open, and the order needs the
  // troop that was clicked.
  const SupplyBean troop = _stockList.Of(row);
  ReportOrder(troop);  // analytics count the wish, not the order
  // Division rounds down: 50 people at 20 each allow 2. A price of 0 avoids dividing by zero and
  // counts as 1, so something free limits the pick to one.
  const auto paidBy = [](int32_t held, int32_t price) { return price > 0 ? held / price : 1; };
  const int32_t weapons = troop.costMaterials > 0 ? troop.materials : 1;  // a damaged ship is repaired without any
  const int32_t most =
      std::min({paidBy(_means.people, troop.costPeople), paidBy(_means.money, troop.costMoney), weapons});
  if (most < 1) return;
  const auto picker = OpenPopup<PanelGoodsNumOption>({.isDimming = false});
  picker->Init(most, Callback<>(this, [this, picker, troop] { SendOrder(ADD, {troop.army}, picker->GoodsNum()); }));
}

List<MapObjId> PanelTroopsQueue::ChooseAffordable(const List<SupplyBean>& stock, TrainingMeans means, int32_t places) {
  // Troops with the same `goodsId` draw on one count of weapons. If 5 are there and two troops
  // need 3 each, the second is passed over.
  std::map<int32_t, int32_t> materials;
  for (const SupplyBean& troop : stock) materials[troop.goodsId] = troop.materials;
  List<MapObjId> chosen;
  for (const SupplyBean& troop : stock) {
    if (std::ssize(chosen) >= places) break;
    int32_t& weapons = materials[troop.goodsId];
    // Passes over a troop that is too dear and goes on, as a later one may still fit: with 100
    // money and prices 60, 50 and 40, the first and third are taken. `means` is a copy, so the
    // page's own figures don't change.
    if (means.money < troop.costMoney || means.people < troop.costPeople || weapons < troop.costMaterials) continue;
    means.money -= troop.costMoney;
    means.people -= troop.costPeople;
    weapons -= troop.costMaterials;
    chosen.Add(troop.army);
  }
  return chosen;
}

List<SupplyBean> PanelTroopsQueue::Trainable() const {
  List<SupplyBean> stock = _stockList.Items().Copy();
  if (Content() == Levelup) {
    // These are the two level-up conditions that no amount of means can meet. They have to match
    // those in the level-up row's `Validate`. Fill-up removes nothing.
    stock.RemoveIf(
        [&](const SupplyBean& troop) { return troop.armyLevel >= _means.maxLevel || troop.currHp < troop.maxHp; });
  }
  return stock;
}

void PanelTroopsQueue::FillupQueue() {
  const List<SupplyBean> stock = Trainable();
  // Can be zero or less when the queue is full; `ChooseAffordable` then returns an empty list.
  const int32_t places = _queue->MaxCount() - int32_t(_queueList.Size());
  const List<MapObjId> troops = ChooseAffordable(stock, _means, places);
  if (!troops.IsEmpty()) return SendOrder(ADD, troops, 0);
  if (places < 1) return UIManager::ShowErrorMessage(Localization::Get("MESSAGEBOX_QUEUE_OVERLOAD"));
  // With a free place and nothing chosen, even the first troop failed against the full means, so
  // its price can explain why. An empty explanation means money and people suffice, which leaves
  // the weapons.
  const SupplyBean& next = stock[0];
  const std::string lack = ExplainShortage(Base().Id(), StocksOf(next.costMoney, next.costPeople, {}),
                                           StocksOf(_means.money, _means.people, {}));
  UIManager::ShowErrorMessage(lack.empty() ? Localization::Get("MESSAGEBOX_NEED_WEAPONS") : lack);
}

// Returns -1 when the troop isn't in the queue.
int32_t PanelTroopsQueue::FindInQueue(const MapObjId& id) const {
  const auto found = std::ranges::find(_queueList, id, &SupplyBean::army);
  return found == _queueList.end() ? -1 : static_cast<int32_t>(found - _queueList.begin());
}

void PanelTroopsQueue::SendFinishImmediateCostReq(const SupplyBean& troop) {
  Request<ArmyQuickCostReq, ArmyQuickCostRep>(this, {Base().Id(), troop.army, Content(), FindInQueue(troop.army)});
}

void PanelTroopsQueue::SendCheckTroopFinishReq(const MapObjId& troopId) {
  Request<ArmyCostReq, ArmyCostRep>(this, {Base().Id(), troopId, Content()});
}

void PanelTroopsQueue::OnArmyQuickCostRep(const ArmyQuickCostRep::Data& price) {
  constexpr int32_t LACK_OF_DIAMONDS = 168;
  if (price.type != Content()) return;
  // The queue may have changed since the price was requested. A troop that has left it gets no
  // question, and `index` is valid for the name below.
  const int32_t index = FindInQueue(price.mapObjId);
  if (index < 0) return;
  const auto finish = [this, price] {
    // Checked on confirmation rather than before the question, so it uses the diamonds known at
    // that moment.
    if (_diamond < price.diamond) return ErrCodeManager::ShowServerError(LACK_OF_DIAMONDS, false);
    SendOrder(FINISH_AT_ONCE, {price.mapObjId}, 0);
  };
  UIManager::ShowCrystalCostBox(Format(Localization::Get(DiamondCostKey()), NameToShow(_queueList[index].unit)),
                                price.diamond, {this, finish});
}

}  // namespace kx
