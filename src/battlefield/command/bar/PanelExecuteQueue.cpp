#include "battlefield/command/bar/PanelExecuteQueue.hpp"

#include <ranges>

#include "app/session/SocketWorker.hpp"
#include "base/format.hpp"
#include "battlefield/command/CommandManager.hpp"
#include "battlefield/command/Selector.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "config/ConfigSets.hpp"
#include "config/combat.hpp"
#include "config/kinds.hpp"
#include "engine/ui/meaning.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "store/boxes/PanelGoodsResultShow.hpp"
#include "store/pay/PayManager.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

using namespace ls::protocol::eventList;

/// Troops that were sent together each got a place of their own near the target.
bool IsSameOrder(const ExecuteListBean& a, const ExecuteListBean& b) {
  constexpr float NEAR = 18;
  return a.eventType == b.eventType && a.moveType == b.moveType && a.targetId.instance == b.targetId.instance &&
         std::hypot(a.despos.x - b.despos.x, a.despos.y - b.despos.y) <= NEAR;
}

/// All that the selected have been given, in its order. What several have got counts once, wherever each found room.
List<ExecuteListBean> GatherQueues() {
  std::vector<ExecuteListBean> all;
  for (const PickInfo& pick : Selector::Instance()->Selections()) {
    const auto* queue = pick.QueuedOrders();
    if (!queue || queue->IsEmpty()) continue;
    if (all.empty()) all.push_back(queue->First());  // the running orders count as equal
    auto next = all.begin() + 1;
    for (const ExecuteListBean& order : *queue | std::views::drop(1)) {
      const auto same = std::find_if(next, all.end(), [&](const ExecuteListBean& other) {
        return other.eventType == order.eventType && other.targetId == order.targetId;
      });
      next = (same != all.end() ? same : all.insert(next, order)) + 1;
    }
  }
  return {all.begin(), all.end()};
}

}  // namespace

COMPONENT(PanelExecuteQueue) {
  Bind<&Self::_btnChangeState, &Self::_lblCurrQueueNum, &Self::_slots, &Self::_afterRunning, &Self::OnClickSetQueueBtn,
       &Self::OnClickItem>(type);
}

void PanelExecuteQueue::Start() {
  SocketWorker::AddProtListener<LogicSycBuyArmyEventRep>(this, &Self::OnRecvLogicSycRet);
  CommandManager::Instance()->OnCommandConfirm.Add(this, &Self::OnOrdered);
  RefreshUI(true);
}

void PanelExecuteQueue::ChangeOperationState(bool isSetting) {
  _isSettingQueue = isSetting;
  _latestTime = 0;
  _btnChangeState->Find("Icon")->Get<SpriteWidget>()->SetSprite(isSetting ? "bt_confirm" : "bt_edit_path");
  _btnChangeState->Find("Label")->Get<Label>()->SetText(
      Localization::Get(isSetting ? "PanelExecuteQueue_SettingQueue" : "PanelExecuteQueue_AddExecuteQueue"));
  _btnChangeState->Get<Button>()->SetSkin(isSetting ? "button.primary" : "button");
  _slots->SetActive(isSetting);
  _isStale = true;
  OnOperationStateChange(isSetting);
}

/// Orders of who has clicked twice would replace what the troops do, if the second click took the first one back.
void PanelExecuteQueue::OnClickSetQueueBtn() {
  ActOnce(*_btnChangeState);
  ChangeOperationState(!_isSettingQueue);
}

/// Also when the queues of the selected troops differ, since orders that came at once would end what they do.
bool PanelExecuteQueue::CanAddToQueue() {
  const auto hasOrders = [](const PickInfo& pick) {
    const auto* queue = pick.QueuedOrders();
    return queue && !queue->IsEmpty();
  };
  return Instance() && Instance()->_isSettingQueue &&
         (LatestGoal() || std::ranges::any_of(Selector::Instance()->Selections(), hasOrders));
}

void PanelExecuteQueue::OnOrdered() {
  if (!_isSettingQueue) return;
  const Vec3 goal = Selector::Instance()->TargetPointOf({});
  _latestGoal = {goal.x, goal.z};
  _latestTime = World::Current().GameTime();
}

std::optional<Vector2D> PanelExecuteQueue::LatestGoal() {
  constexpr double LONGEST = 5;
  const auto self = Instance();
  const bool isFresh = self && self->_latestTime > 0 && World::Current().GameTime() - self->_latestTime < LONGEST;
  return isFresh ? std::optional(self->_latestGoal) : std::nullopt;
}

/// The running orders count as equal: troops that attack a place together soon aim at different buildings.
List<ExecuteListBean> PanelExecuteQueue::GetCurExecuteList() {
  const auto areAlike = [](const List<ExecuteListBean>& a, const List<ExecuteListBean>& b) {
    return a.IsEmpty() == b.IsEmpty() &&
           std::ranges::equal(a | std::views::drop(1), b | std::views::drop(1), IsSameOrder);
  };
  const List<ExecuteListBean>* common = nullptr;
  for (const PickInfo& pick : Selector::Instance()->Selections()) {
    if (!pick._id) continue;
    const auto* queue = pick.QueuedOrders();
    if (!queue || (common && !areAlike(*common, *queue))) return {};
    if (!common) common = queue;
  }
  return common ? *common : List<ExecuteListBean>();
}

void PanelExecuteQueue::RefreshUI(bool needReset) {
  if (needReset) ChangeOperationState(false);
  _isStale = true;
}

void PanelExecuteQueue::Late() {
  if (!std::exchange(_isStale, false)) return;
  List<ExecuteListBean> queue = GetCurExecuteList();
  // An order for some of the selected, or one that spreads them widely, must not look as if it had been lost.
  if (queue.IsEmpty()) queue = GatherQueues();
  const int32_t queued = std::max(static_cast<int32_t>(queue.Size()) - 1, 0);
  _lblCurrQueueNum->SetText(Format("({0}/{1})", std::min(queued, MaxQueueNum), MaxQueueNum));
  ShowQueueUI(queue);
  OnQueueShown();
}

/// The running order has no slot: a word before them tells that it comes first.
void PanelExecuteQueue::ShowQueueUI(const List<ExecuteListBean>& eventList) {
  _afterRunning->SetActive(_isSettingQueue && !eventList.IsEmpty());
  for (size_t i = 0; i < _slots->ChildCount(); ++i) {
    const auto slot = _slots->Child(i), icon = slot->Find("icon");
    const bool isLocked = static_cast<int32_t>(i) >= MaxQueueNum;
    slot->Find("lock")->SetActive(isLocked);
    icon->SetActive(!isLocked && i + 1 < eventList.Size());
    if (!icon->IsActiveSelf()) continue;
    const int32_t eventType = eventList[i + 1].eventType;
    const path::CommandType* command = ResourceLoader::ConfigSets()._configCommands.Get(eventType);
    if (!command) return Log::Error("Wrong CommandType in AddExecuteListRep.Data:{}", eventType);
    icon->Get<SpriteWidget>()->SetSprite(command->icon);
  }
}

// Buying a place.

void PanelExecuteQueue::OnClickItem(Ref<Object> slot) {
  if (!slot->Find("lock")->IsActiveSelf()) return;
  const auto item = PayManager::MapGemItemBean().find(GOODS_ID);
  const std::string price = item != PayManager::MapGemItemBean().end() ? PayManager::PriceText(item->second) : "";
  if (price.empty()) return Log::Error("Can't find ProductInfo with ID in prototype : {}", GOODS_ID);
  UIManager::Confirm({.title = Localization::Get("PanelExecuteQueue_BuyTitle"),
                      .text = Localization::Get("PanelExecuteQueue_BuyContent") + PayManager::OfferNote(item->second),
                      .buttons = {price},
                      .showClose = true},
                     {this, &Self::TryPurchaseExtraQueue});
}

void PanelExecuteQueue::TryPurchaseExtraQueue() {
  PayManager::Instance()->Pay(PayManager::MapGemItemBean().at(GOODS_ID), 1, {this, &Self::OnPayFinished});
}

void PanelExecuteQueue::OnPayFinished(const PayFinishedEventArgs& ea) {
  if (ea.code != PayCode::Success) return;
  PanelGoodsResultShow::ShowSinglePageGetGoods({{Good::DIAMONDS, ea.item.gem}});
  SocketWorker::Send<LogicSycBuyArmyEventReq>({.roleId = PlayerManager::Instance()->MainPlayer()._id});
}

void PanelExecuteQueue::OnRecvLogicSycRet(const LogicSycBuyArmyEventRep::Data& reply) {
  if (std::exchange(MaxQueueNum, reply.num) != reply.num) RefreshUI(false);
}

}  // namespace kx
