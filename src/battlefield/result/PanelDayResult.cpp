/*
 * Shows the day's rank, score and reward, lets the player collect it, and brings the window up by
 * itself when a reward is waiting. In PanelDayResult each answer of the server goes into _data,
 * and Refresh draws from it: the figures, then the player's band, then the pages. _myRewardIndex
 * is the band he is in and _rewardIndex the one in view. PanelDayResultFlag asks for the result
 * when it starts, and its first answer decides whether Open runs.
 */
#include "battlefield/result/PanelDayResult.hpp"

#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "base/format.hpp"
#include "battlefield/news/PanelWarNews.hpp"
#include "battlefield/session/PanelStartGame.hpp"
#include "config/rewards.hpp"
#include "events/PanelEvents.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "store/boxes/PanelGoodsResultShow.hpp"
#include "store/vip/VipBonus.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/goods/PanelPart_Good.hpp"
#include "ui/lists/UIPageScroll.hpp"
#include "ui/time/Countdown.hpp"
#include "ui/time/UtilityTools.hpp"
#include "ui/time/server_day.hpp"

namespace kx {
namespace {

using ls::protocol::battlefield::BattlefieldDayRewardReceiveReq;
using ls::protocol::battlefield::BattlefieldDayRewardReceiveRes;
using ls::protocol::battlefield::BattlefiledDayRewardReq;
using ls::protocol::battlefield::BattlefiledDayRewardRes;
using path::DayRewardBand;

// Each band fills one page with this many slots, used or not.
constexpr int DAY_SLOTS = DayRewardBand::SLOTS;

/// With the bonus of the player's VIP level.
auto RewardsOfBand(const DayRewardBand& band) { return band.Rewards(VipPrivileges().closePlus); }

std::string TitleOfBand(const DayRewardBand& band) {
  // Indexed by the band's kind, which must be 0 to 2; a further kind needs its title added here.
  constexpr const char* KEYS[] = {"PanelDayResult_TempRankTitleType1", "PanelDayResult_TempRankTitleType2",
                                  "PanelDayResult_TempRankTitleType3"};
  return Format(Localization::Get(KEYS[band.kind]), band.first, band.last);
}

void ShowDayChange(int32_t change, SpriteWidget& arrow, Label& label) {
  arrow.GetObject().SetActive(change != 0);
  arrow.SetSprite(change > 0 ? "arrow_up" : "arrow_down");
  // Widened first, because the absolute value of the lowest int32_t doesn't fit into an int32_t.
  label.SetText(change == 0 ? "--" : std::to_string(std::abs(int64_t{change})));
  label.SetColor(Style::GetColor(change == 0 ? "text" : change > 0 ? "good" : "danger"));
}

}  // namespace

COMPONENT(PanelDayResult) {
  Bind<&Self::_rankValueLabel, &Self::_rankChangedLabel, &Self::_scoreValueLabel, &Self::_scoreChangedLabel,
       &Self::_dateLabel, &Self::_lblRewardRank, &Self::_rankArrow, &Self::_scoreArrow, &Self::_scrollView,
       &Self::_frame, &Self::_rewardItem, &Self::_rewards, &Self::_noRewards, &Self::_objAcceptedRoot,
       &Self::_objUnacceptedRoot, &Self::_objCurrentTip, &Self::_objBtnViewL, &Self::_objBtnViewR,
       &Self::OnGetRewardBtnClick, &Self::OnClickBtnViewL, &Self::OnClickBtnViewR, &Self::OnRankBtnClick,
       &Self::OnClose>(type);
}

void PanelDayResult::Start() {
  // The frame belongs to the page only when it is a popup itself. Inside another window,
  // PopupAround gives a different object and the frame is hidden.
  _frame->SetActive(UIManager::PopupAround(GetObject()) == &GetObject());
  ShowTimeLeft();
  // Refresh searches these bands for the player's rank, so they have to be there before it runs.
  _rewardListConf = DayRewardBand::AllOf(ResourceLoader::ConfigSets().GetConfig<path::TBattlefieldDayReward>(),
                                         GameLobbyManager::CurrentBattlefield());
  _noRewards->SetActive(_rewardListConf.empty());
  _scrollView->OnPageIndexChange().Add(this, &Self::OnPageIndexChange);
  SocketWorker::AddProtListener<BattlefiledDayRewardRes>(this, &Self::OnRecvDayResultInfo);
  SocketWorker::AddProtListener<BattlefieldDayRewardReceiveRes>(this, &Self::OnRewardReceiveRes);
  RequestResult();
  // Draws a result that has already been handed over. Without one it returns at once, and the
  // answer to the request leads here again.
  Refresh();
}

void PanelDayResult::RequestResult() {
  Request<BattlefiledDayRewardReq, BattlefiledDayRewardRes>(this, {}, {.isMasked = false, .isRepeated = true});
}

/// Some servers tell the next day's result only to who asks.
void PanelDayResult::ShowTimeLeft() {
  // This runs anew with each answer, so the pending call is cancelled first; otherwise the
  // requests for the next day would pile up.
  CancelCalls(&Self::RequestResult);
  CallLater(&Self::RequestResult, SecondsToNextDay());
  Countdown::Until(_dateLabel, EndOfServerDay(), {}, [](int64_t left) {
    // The time left comes in milliseconds and is shown from whole seconds: 90500 becomes 90.
    return Format(Localization::Get("PanelDayResult_CountDown"), UtilityTools::SetTimeText(left / 1000));
  });
}

/// Also at midnight, while it is open.
void PanelDayResult::OnRecvDayResultInfo(const Result& data) {
  // Stored first, since both the red mark and the refresh read it.
  _data = data;
  ShowTimeLeft();
  TryRefreshDayResultRedUI();
  Refresh();
}

void PanelDayResult::Refresh() {
  if (!_data) return;
  ShowFigures();
  const auto mine = std::ranges::find_if(_rewardListConf, [this](auto& band) { return band.Holds(_data->rank); });
  const bool hasBand = mine != _rewardListConf.end();
  // -1 stands for a rank outside the bands. It must not get as far as the pages, where it would be
  // used as an index, so the method returns below with the rewards hidden.
  _myRewardIndex = hasBand ? static_cast<int>(mine - _rewardListConf.begin()) : -1;
  _rewards->SetActive(hasBand);
  if (!hasBand) {
    if (!_rewardListConf.empty()) Log::Error("something wrong");
    return;
  }
  UpdateRewardPanel();
  // Called directly too, so that the title and the buttons are right even if filling the pages
  // reports no change of page.
  OnPageIndexChange(_myRewardIndex);
}

void PanelDayResult::ShowFigures() {
  // A rank below 1 means that there is none, and the label stays blank.
  _rankValueLabel->SetText(_data->rank < 1 ? "" : std::to_string(_data->rank));
  ShowDayChange(_data->rankChange, *_rankArrow, *_rankChangedLabel);
  _scoreValueLabel->SetText(std::to_string(_data->integral));
  ShowDayChange(_data->integralChange, *_scoreArrow, *_scoreChangedLabel);
}

void PanelDayResult::UpdateRewardPanel() {
  const auto fill = [this](Ref<Object> slot, int index) { OnFillData(slot, index); };
  // The list is flat, with the slots of all bands one after another, and opens on the player's own
  // band.
  _scrollView->Init({}, _rewardItem, static_cast<int>(_rewardListConf.size()) * DAY_SLOTS, DAY_SLOTS, fill,
                    _myRewardIndex);
  if (_myRewardIndex == 0) _scrollView->ResetPage();
}

void PanelDayResult::OnFillData(const Ref<Object>& slot, int dataIndex) const {
  // The index counts slots through all bands. If a page had 4 slots, index 9 would be place 1 of
  // band 2.
  const auto rewards = RewardsOfBand(_rewardListConf.at(static_cast<size_t>(dataIndex / DAY_SLOTS)));
  const auto place = static_cast<size_t>(dataIndex % DAY_SLOTS);
  // A place beyond the band's rewards gets a count of 0, which leaves goods null and hides the
  // slot. Unknown goods hide it in the same way.
  const auto [id, count] = place < rewards.size() ? rewards[place] : std::pair(0, 0);
  const path::Goods* goods = count != 0 ? GoodsManager::GetGoods(id) : nullptr;
  slot->SetActive(goods);
  if (goods) slot->Get<PanelPart_Good>()->SetData(*goods, count, true);
}

void PanelDayResult::OnPageIndexChange(int page) {
  _rewardIndex = page;
  ResetRewardTips();
}

// The other bands can be looked at once the player has his own reward.
void PanelDayResult::ResetRewardTips() {
  const bool isCollected = _data->state;
  _objAcceptedRoot->SetActive(isCollected);
  _objUnacceptedRoot->SetActive(!isCollected);
  // The tip marks the player's own band among those he can leaf through.
  _objCurrentTip->SetActive(isCollected && _rewardIndex == _myRewardIndex);
  _lblRewardRank->SetText(isCollected ? TitleOfBand(_rewardListConf.at(static_cast<size_t>(_rewardIndex))) : "");
  for (const auto& button : {_objBtnViewL, _objBtnViewR}) button->GetObject().SetActive(isCollected);
  // The buttons are off at either end, which keeps the clicks below within the list. With five
  // bands, the right one goes off at index 4.
  _objBtnViewL->SetEnabled(_rewardIndex > 0);
  _objBtnViewR->SetEnabled(_rewardIndex + 1 < std::ssize(_rewardListConf));
  const auto pages = _scrollView->GetObject().Get<UIPageView>();
  // Paging and dragging are both switched, so that before collecting the view stays on the
  // player's own band.
  pages->SetEnabled(isCollected);
  pages->DragPanel()->SetEnabled(isCollected);
}

void PanelDayResult::OnClickBtnViewL() { _scrollView->ScrollToPage(_rewardIndex - 1); }
void PanelDayResult::OnClickBtnViewR() { _scrollView->ScrollToPage(_rewardIndex + 1); }

void PanelDayResult::OnGetRewardBtnClick() {
  // The popup opens only from the reply to this window's own request. The change of state comes
  // through the listener, OnRewardReceiveRes, which runs for a collection made elsewhere too.
  Request<BattlefieldDayRewardReceiveReq, BattlefieldDayRewardReceiveRes>(this, {})
      .Then([this](const auto&) { ShowGetRewardsTip(); })
      .Else([this](int32_t) { RequestResult(); });  // it may have been collected all the same
  Monitor::GetDayResultRewards();
}

/// Also when it was collected in the other window: the popup may lie over the page.
void PanelDayResult::OnRewardReceiveRes(const BattlefieldDayRewardReceiveRes::Data& reply) {
  if (reply.retCode != 0 || !_data) return;
  // The state is changed here without asking the server again, and Refresh then opens up the other
  // bands.
  _data->state = true;
  Refresh();
  TryRefreshDayResultRedUI();
}

void PanelDayResult::ShowGetRewardsTip() const {
  Monitor::Reward(_data->diamond, Monitor::RewardType::dailyLoginReward);
  std::vector<ShowInfo> entries;
  // Needs a player who is in a band, because at throws for an index of -1. Goods that the tables
  // don't know are left out, as on the page.
  for (const auto& [id, count] : RewardsOfBand(_rewardListConf.at(static_cast<size_t>(_myRewardIndex)))) {
    if (GoodsManager::GetGoods(id)) entries.push_back({id, count});
  }
  PanelGoodsResultShow::ShowSinglePageGetGoods(std::move(entries));
}

void PanelDayResult::TryRefreshDayResultRedUI() const {
  if (!GameUtils::IsInBattle()) return;
  // The mark is lit while the reward waits. It is shown both on the main screen and in the events
  // window, and the latter may not be open.
  PanelEvents::TryUpdateRedOnMainUI(PanelEvents::BattleDailyResult, !_data->state);
  if (const auto events = PanelEvents::Instance()) events->UpdateRed(PanelEvents::BattleDailyResult, !_data->state);
}

void PanelDayResult::OnRankBtnClick() { PanelWarNews::Open()->JumpToTab(PanelWarNews::PanelWarNews_Rank_Commander); }

void PanelDayResult::OnClose() { ClosePopup(this); }

COMPONENT(PanelDayResultFlag) {}

void PanelDayResultFlag::Start() {
  // A teaching battle neither asks for the result nor listens for it, so the window doesn't come
  // up there.
  if (GameLobbyManager::IsTeachBattle) return;
  SocketWorker::AddProtListener<BattlefiledDayRewardRes>(this, &Self::OnDayRewardRes);
  SocketWorker::AddProtListener<BattlefieldDayRewardReceiveRes>(this, &Self::OnRewardReceiveRes);
  // Sent after the listeners are in place, as the answer arrives through OnDayRewardRes.
  Tell<BattlefiledDayRewardReq>({});
}

void PanelDayResultFlag::OnDayRewardRes(const PanelDayResult::Result& data) {
  // An opening that still waits is dropped once the reward turns out to be collected.
  if (data.state) _opening.Stop();
  // The exchange returns the old value, so only the first answer can open the window. A second one
  // with an uncollected reward just lights the mark.
  if (std::exchange(_isAnswered, true)) {  // midnight has passed
    return PanelEvents::TryUpdateRedOnMainUI(PanelEvents::BattleDailyResult, !data.state);
  }
  // The task is kept so that it can be stopped while it waits.
  if (!data.state) _opening = Run(Open(data));
}

/// The events window may have come first.
void PanelDayResultFlag::OnRewardReceiveRes(const BattlefieldDayRewardReceiveRes::Data& reply) {
  if (reply.retCode == 0) _opening.Stop();
}

// Takes the result by value, because the caller's reference may be gone by the time the wait ends.
Task PanelDayResultFlag::Open(PanelDayResult::Result data) {
  const auto isLoading = [] { return static_cast<bool>(World::Current().First<PanelStartGame>()); };
  // If the loading panel is there, the window waits until it has gone and no popup is open. If it
  // isn't, the window opens at once.
  if (isLoading()) co_await Until([&] { return !isLoading() && !UIManager::Popuping(); });
  OpenPopup<PanelDayResult>({.panel = "panelDayResult", .isDimming = false})->SetData(data);
}

}  // namespace kx
