/*
 * Lets the player order reinforcements for one building and manage its queue. RefreshReq sets the
 * building and asks for its list; every reply passes through OnReinforceListRes, which stores the
 * portions, the queue and the options and redraws both grids. A tap never edits the stored queue:
 * it becomes an edit that Change applies to a copy, which SendModifyReq sends whole before asking
 * for the list again. If one of these list requests fails, the window closes.
 */
#include "alliance/field/supply/PanelReinforceApply.hpp"

#include "alliance/widgets/goods_cell.hpp"
#include "analytics/Monitor.hpp"
#include "config/goods.hpp"
#include "protocol/client.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/time/Countdown.hpp"
#include "ui/widgets/SetGreyed.hpp"
#include "ui/widgets/TabStrip.hpp"

namespace kx {

using namespace ls::protocol::gang;

namespace {

// The `state` of a queue entry that may have a running countdown and whose removal must be
// confirmed. An entry with state 0 is shown as waiting.
constexpr uint8_t ENTRY_APPLIED = 1;

/// The key of the reason why it can't be chosen; null when it can.
const char* HindranceOf(const PBReinforceItem& option) {
  if (option.state == PBReinforceItem::PBREINFORCE_LESS) return "REINFORCE_ERROR_LESS";
  return option.state == PBReinforceItem::PBREINFORCE_NOT_IN_TECH ? "REINFORCE_ERROR_NOT_IN_TECH" : nullptr;
}

void FillOption(const Ref<Object>& row, const PBReinforceItem& option) {
  // One reason drives both the error text and the greying. The row can still be tapped, so
  // OnOptionItemClick checks the reason again.
  const char* hindrance = HindranceOf(option);
  ShowGoodsIn(row, option.goodsId, option.num);
  WriteIn(row, "lbNum", fmt::format("x{}", option.num));
  WriteIn(row, "lbPortionVal", std::to_string(option.portion));
  WriteIn(row, "lbError", hindrance ? Localization::Get(hindrance) : "");
  SetGreyed(row->FindDeep("Goods"), hindrance != nullptr);
}

}  // namespace

COMPONENT(PanelReinforceApply) {
  Bind<&Self::_groups, &Self::_gridQueue, &Self::_gridContent, &Self::_protoQueueItem, &Self::_protoContentItem,
       &Self::_emptyQueue, &Self::_noOptions, &Self::_detail, &Self::_lbPortions, &Self::_lbDetail,
       &Self::OnOptionItemClick, &Self::OnOptionHelpItemClick, &Self::OnDetailClick, &Self::OnQueueItemClick,
       &Self::OnClose>(type);
}

void PanelReinforceApply::Wake() {
  SocketWorker::AddProtListener<ReinforceListRep>(this, &Self::OnReinforceListRes);
  SocketWorker::AddProtListener<client::protocol::SynCityList>(this, &Self::OnSynCityList);
  _groups->onSelect.Add(this, &Self::OnGoodTypeToggleChange);
}

void PanelReinforceApply::RefreshReq(const MapObjId& mid) {
  // Set before the request, because replies for any building other than this one are dropped.
  _currBuildingId = mid;
  _groups->Select(0);
  Request<ReinforceListReq, ReinforceListRep>(this, {.sceneId = GameLobbyManager::EnterBattleData.id, .objId = mid})
      .Else([this](int32_t) { OnClose(); });
}

void PanelReinforceApply::OnLeftTimeCallback() {
  // Runs when an entry's countdown ends. The request has no mask, so it doesn't interrupt the
  // player.
  Request<ReinforceListReq, ReinforceListRep>(
      this, {.sceneId = GameLobbyManager::EnterBattleData.id, .objId = _currBuildingId},
      {.isMasked = false, .isRepeated = true})
      .Else([this](int32_t) { OnClose(); });  // the city is lost
}

void PanelReinforceApply::OnReinforceListRes(const ReinforceListRep::Data& reply) {
  if (reply.objId != _currBuildingId) return;
  _maxPortions = reply.maxPortion;
  // The server sends what is left, but the label shows what is used: a maximum of 10 with 3
  // available reads 7/10.
  _currPortions = reply.maxPortion - reply.availablePortion;
  _lbPortions->SetText(fmt::format("{}/{}", _currPortions, _maxPortions));
  _reinforcesSelected = reply.selected.Copy();
  _reinforcesOptions = reply.options.Copy();
  for (Option& option : _reinforcesOptions) {
    // An option the server allows but that doesn't fit the portions is lowered to LESS, so it is
    // greyed with that reason. Options refused for another reason keep it.
    if (option.state == Option::PBREINFORCE_OK && !ValidatePortions(option.portion))
      option.state = Option::PBREINFORCE_LESS;
  }
  UpdateQueueUI();
  ShowGroup(_groups->Selected());
}

void PanelReinforceApply::OnGoodTypeToggleChange(int tab) {
  OnDetailClick();
  ShowGroup(tab);
}

/// The tabs stand in the order of the goods' types, which count from 1.
void PanelReinforceApply::ShowGroup(int tab) {
  // Filtering works on a copy, since the full list is needed when another tab is chosen. Rows are
  // later looked up by index in `_currList`, so it must stay as it was drawn.
  _currList = _reinforcesOptions.Copy();
  _currList.RemoveIf([tab](const Option& option) {
    const path::Goods* goods = GoodsManager::GetGoods(option.goodsId);
    // Goods missing from the configuration are left out, which is why OnOptionHelpItemClick can
    // dereference its lookup.
    return !goods || goods->goodsType != tab + 1;
  });
  // What has become too large for the portions stays in its place, or the next tap there would order something else.
  std::ranges::stable_sort(_currList, {}, [](const Option& option) {
    // Only missing technology moves an option to the end. Goods 30 that are free, 20 not in tech
    // and 10 with too few portions stand as 10, 30, 20.
    return std::pair(option.state == Option::PBREINFORCE_NOT_IN_TECH, option.goodsId);
  });
  FillRows(_gridContent, _protoContentItem, _currList, FillOption);
  // With a maximum of 0 portions, an empty group shows no message.
  _noOptions->SetActive(_currList.IsEmpty() && _maxPortions > 0);
}

void PanelReinforceApply::UpdateQueueUI() {
  _emptyQueue->SetActive(_reinforcesSelected.IsEmpty());
  FillRows(_gridQueue, _protoQueueItem, _reinforcesSelected, [this](const Ref<Object>& row, const Entry& entry) {
    ShowGoodsIn(row, entry.goodsId, entry.num);
    const auto time = WriteIn(row, "lbTime", entry.state == 0 ? Localization::Get("REINFORCE_WAITING") : "");
    // Stopped first, so that a countdown left from an earlier filling doesn't go on writing into
    // this label.
    Countdown::Stop(time);
    if (entry.state == ENTRY_APPLIED && entry.leftTime > 0)
      Countdown::Start(time, static_cast<double>(entry.leftTime), {this, &Self::OnLeftTimeCallback});
  });
}

void PanelReinforceApply::OnOptionItemClick(Ref<Object> row) {
  const Option option = _currList[RowOf(row).value()];
  if (HindranceOf(option)) return;
  Monitor::CallForHelp(std::to_string(option.id), 1);
  // The id is captured by value because the edit may run only after a reply from the server. The
  // new entry names just its product.
  Change([id = option.id](List<Entry>& queue) { queue.Add({.productId = id}); });
}

void PanelReinforceApply::OnOptionHelpItemClick(Ref<Object> button) {
  const path::Goods& goods = *GoodsManager::GetGoods(_currList[RowOf(button).value()].goodsId);
  // Both an empty text and "0" count as no text for the use, and the general description takes its
  // place.
  const std::string use = goods.functionDeclaration;
  _lbDetail->SetText(use.empty() || use == "0" ? goods.description.Get() : use);
  _detail->SetActive(true);
}

void PanelReinforceApply::OnQueueItemClick(Ref<Object> row) {
  const Entry& entry = _reinforcesSelected[RowOf(row).value()];
  if (entry.state != ENTRY_APPLIED) return Remove(entry);
  // The entry is captured as a copy, since a reply may replace the queue while the question is
  // open.
  UIManager::Confirm(Localization::Get("REINFORCE_APPLY_CANCEL_CONFIRM_APPLIED"),
                     {this, [this, entry] { Remove(entry); }}, Localization::Get("GANG_TIPS"));
}

/// Removes one entry only, since a server may list several without an id.
void PanelReinforceApply::Remove(const Entry& entry) {
  Monitor::CallForHelp(std::to_string(entry.id), -1);
  Change([entry](List<Entry>& queue) {
    const Entry* found = std::ranges::find_if(
        queue, [&](const Entry& other) { return other.id == entry.id && other.productId == entry.productId; });
    // If the entry has meanwhile left the queue, nothing is removed and the queue is sent as it
    // is.
    if (found != queue.end()) queue.RemoveAt(found - queue.begin());
  });
}

/// The whole queue is sent, and at an alliance's city fellow officers may have asked for more meanwhile.
void PanelReinforceApply::Change(const std::function<void(List<Entry>&)>& edit) {
  const auto send = [this, edit](const List<Entry>& latest) {
    List<Entry> queue = latest.Copy();
    edit(queue);
    SendModifyReq(queue);
  };
  // Elsewhere the stored queue serves as the base. At an alliance's city the edit waits for a new
  // list, so the orders of others aren't overwritten.
  if (!_currBuildingId.isGang()) return send(_reinforcesSelected);
  Request<ReinforceListReq, ReinforceListRep>(
      this, {.sceneId = GameLobbyManager::EnterBattleData.id, .objId = _currBuildingId})
      .Then([send](const ReinforceListRep::Data& now) { send(now.selected); })
      .Else([this](int32_t) { OnClose(); });
}

/// Not every server answers a change with a list, so one is asked for behind it. Its mask keeps taps off rows that are
/// out of date.
void PanelReinforceApply::SendModifyReq(const List<Entry>& queue) {
  const int32_t sceneId = GameLobbyManager::EnterBattleData.id;
  ReinforceModifyReq::Data change{.sceneId = sceneId, .objId = _currBuildingId};
  for (const Entry& entry : queue) change.selected.Add({entry.id, entry.productId});
  // The change must go out before the request, or the list that comes back could still be the old
  // one.
  Tell<ReinforceModifyReq>(change);
  Request<ReinforceListReq, ReinforceListRep>(this, {.sceneId = sceneId, .objId = _currBuildingId})
      .Else([this](int32_t) { OnClose(); });  // the city has fallen
}

void PanelReinforceApply::OnClose() { ClosePopup(this); }

}  // namespace kx
