/*
 * Lets the player order supplies at the selected depot and watch its stock and queue. Every list
 * from the server, whether requested, or sent in answer to an order or a cancellation, has the
 * same type and ends in OnSupplyProductListRes. That replaces _data and redraws the catalogue and
 * the queue from it. Clicks are then judged by _data, so they go by the last answer and not by the
 * depot's state at that moment. The embedded PanelQueue counts down and sells early finishing by
 * itself, and calls back when it needs a newer state.
 */
#include "troops/supply/PanelMakeSupply.hpp"

#include "analytics/Monitor.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "battlefield/actors/ActorKinds.hpp"
#include "battlefield/command/PickInfo.hpp"
#include "city/construction/shortage.hpp"
#include "config/goods.hpp"
#include "config/kinds.hpp"
#include "config/production.hpp"
#include "protocol/ls/army.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "troops/production.hpp"
#include "troops/queue/PanelQueue.hpp"
#include "troops/supply/PanelSupplyCountBox.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/goods/IconBundleManager.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {
namespace {

using ls::protocol::view::SupplyProductItem;

constexpr int32_t SUPPLY_GOODS = 1;  ///< a `GoodsType`

}  // namespace

COMPONENT(PanelMakeSupply) {
  Bind<&Self::_typeProto, &Self::_queue, &Self::_lbMoney, &Self::_lbFood, &Self::_lbBullet, &Self::_lbFuel,
       &Self::OnCatalogClick, &Self::OnShowDetail, &Self::OnClose>(type);
}

void PanelMakeSupply::Start() {
  const PickInfo* pick = SelectedObject();
  // Without a selected object nothing is connected or requested, and the window stays without
  // data.
  if (!pick) return;
  _factory = *pick->_id;
  _queue->onProgressFinished = {this, &Self::Follow};
  _queue->onQuickFinished = {this, &Self::SendRefreshRequest};
  _queue->onItemCancelBtnClick = {this, &Self::OnItemCancel};
  // Set before the first request, so that its answer finds the listener.
  SocketWorker::AddProtListener<SupplyProductListRes>(this, &Self::OnSupplyProductListRes);
  SendRefreshRequest();
}

void PanelMakeSupply::Frame() {
  if (_watch.HasLeft(_factory, *this)) OnClose();
}

void PanelMakeSupply::SendRefreshRequest() {
  AskForState<ls::protocol::view::SupplyProductListReq, SupplyProductListRes>(this, {_factory});
}

void PanelMakeSupply::Follow() {
  FollowState<ls::protocol::view::SupplyProductListReq, SupplyProductListRes>(this, {_factory});
}

void PanelMakeSupply::OnSupplyProductListRes(const SupplyProductListRes::Data& reply) {
  // The listener may hear of other depots too; their lists must not replace this one's.
  if (reply.id != _factory) return;
  // Stored before the two updates, which take no argument and read _data.
  _data = reply;
  _lbMoney->SetText(ToText(reply.money));
  _lbFood->SetText(ToText(reply.food));
  _lbBullet->SetText(ToText(reply.bullet));
  _lbFuel->SetText(ToText(reply.fuel));
  UpdateCatalog();
  UpdateQueue();
}

// The row depends on the battlefield and on the depot's type and level, which are looked up on
// each call. So an upgraded depot needs no notice here.
const path::SupplyProduct* PanelMakeSupply::FindProduct(int32_t goodsId) const {
  const auto& products = ResourceLoader::ConfigSets().GetConfig<path::TSupplyProduct>();
  const auto depot = KindOfBuilding(_factory);
  return depot ? products.Get(GameLobbyManager::CurrentBattlefield(), depot->weaponType, depot->level, goodsId)
               : nullptr;
}

// The row of food gives the queue's size for the whole depot, whatever is being made; without a
// row it is 10. Only the player's own depot gains the VIP places: a row of 5 with a bonus of 2
// allows 7 there, and 5 at an ally's.
int32_t PanelMakeSupply::GetMaxQueueNum() const {
  constexpr int32_t QUEUE_MAX_COUNT = 10;
  const path::SupplyProduct* product = FindProduct(Good::FOOD);
  return (product ? product->queue : QUEUE_MAX_COUNT) + (ActorKinds::IsMyId(_factory.owner) ? VipQueueBonus() : 0);
}

// Goods other than these three have no stock in the answer and count as 0.
int32_t PanelMakeSupply::GetOwnSupplyNum(int32_t goodsId) const {
  return goodsId == Good::FOOD         ? _data.food
         : goodsId == Good::FUEL       ? _data.fuel
         : goodsId == Good::AMMUNITION ? _data.bullet
                                       : 0;
}

// Cards stand in the order of itemList. OnCatalogClick and OnShowDetail rely on it, as they use a
// card's row as the index into that list.
void PanelMakeSupply::UpdateCatalog() {
  FillRows(_typeProto->Parent(), _typeProto, _data.itemList,
           [this](const Ref<Object>& card, const SupplyProductItem& item) {
             card->name = std::to_string(item.goodsId);
             card->FindDeep("name")->Get<Label>()->SetText(NameOfGoods(item.goodsId));
             card->FindDeep("lbl_num")->Get<Label>()->SetText(ToText(GetOwnSupplyNum(item.goodsId)));
             card->FindDeep("Icon")->Get<TextureWidget>()->SetTexture(
                 IconBundleManager::Get(IconBundleType::icon_goods, IconNameOfGoods(item.goodsId)));
           });
}

void PanelMakeSupply::UpdateQueue() {
  const auto& queue = _data.queueinfo;
  // These times are in seconds already, unlike those that QueueState::Of converts. A curTotalTime
  // of 60 with a curTime of 45 gives 15 seconds passed.
  QueueState state{_factory, {}, float(queue.curTotalTime - queue.curTime), float(queue.totalTime), GetMaxQueueNum()};
  // The lists run in parallel, and the shorter one sets the end, so that neither is read past it.
  for (size_t i = 0; i < std::min(queue.buildList.Size(), queue.numList.Size()); ++i) {
    const int32_t goods = queue.buildList[i];
    state.dataList.push_back({.id = goods,
                              .name = NameOfGoods(goods),
                              .iconName = IconNameOfGoods(goods),
                              .num = queue.numList[i],
                              .costTime = float(queue.curTotalTime),
                              .iconKind = IconBundleType::icon_goods});
  }
  _queue->SetData(std::move(state));
}

void PanelMakeSupply::OnCatalogClick(Ref<Object> card) {
  // The full queue is checked first, before the wish is counted and before any message about
  // money.
  if (std::ssize(_data.queueinfo.buildList) >= GetMaxQueueNum()) {
    return UIManager::ShowErrorMessage(Localization::Get("MESSAGEBOX_QUEUE_OVERLOAD"));
  }
  const SupplyProductItem& item = _data.itemList[RowOf(card).value()];
  Monitor::MakeSupply(item.goodsId);  // analytics count the wish, not the order
  // Only a complete lack of money stops the player here: with 1 he gets to the box, which is given
  // the price and the money he has. When ExplainShortage has nothing to say, the general message
  // takes its place.
  if (item.costMoney < 1 || _data.money < 1) {
    const std::string lack = ExplainShortage(_factory, {{Good::MONEY, 1}}, {{Good::MONEY, _data.money}});
    return UIManager::ShowErrorMessage(lack.empty() ? Localization::Get("MESSAGEBOX_NEED_RECOURCES") : lack);
  }
  const path::SupplyProduct* product = FindProduct(item.goodsId);
  if (!product) return SendRefreshRequest();  // the depot was lost meanwhile, as the answer says
  OpenPopup<PanelSupplyCountBox>({.isDimming = false})
      ->OpenSupplyCountBox(
          {item.goodsId, item.num, ToInt(product->costMoney), _data.money, item.costTime, product->outputRate},
          {this, &Self::OnConfirm});
}

// The answer to an order is a whole new list, so no entry is added by hand. After a failure the
// state is fetched, because the shown queue may be out of date.
void PanelMakeSupply::OnConfirm(int32_t goodsId, int32_t produceNum) {
  Request<ls::protocol::army::ManufactureReq, SupplyProductListRes>(
      this, {_factory, {SUPPLY_GOODS}, goodsId, produceNum}, {.isMasked = false})
      .Else([this](int32_t) { Follow(); });
}

// The place goes along with the id, since several entries may be of the same goods.
void PanelMakeSupply::OnItemCancel(const QueueItemData& entry) {
  Order<ls::protocol::army::CancelQueueReq, SupplyProductListRes>(
      this, {_factory, {SUPPLY_GOODS}, entry.id, entry.index}, &Self::SendRefreshRequest);
  // Counted without regard to the server's answer.
  Monitor::CancelMakeSupply(entry.id);
}

void PanelMakeSupply::OnShowDetail(Ref<Object> button) {
  const path::Goods* goods = GoodsManager::GetGoods(_data.itemList[RowOf(button).value()].goodsId);
  // Goods without a configuration open no description.
  if (goods) UIManager::ShowInfo(goods->explain);
}

void PanelMakeSupply::OnClose() { ClosePopup(this); }

}  // namespace kx
