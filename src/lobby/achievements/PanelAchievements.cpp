/*
 * Shows the achievements of the selected tab with their totals, and claims the rewards of reached
 * steps. Answers are kept by category in _tabData, so a tab is requested on selection only while
 * it has no entry there. The answers to a listing and to a claim both pass through TakeTotals,
 * which stores the points and both summaries, updates the red points and redraws tab and list from
 * the stored data. A claim also asks for the current tab again.
 */
#include "lobby/achievements/PanelAchievements.hpp"

#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "lobby/PanelGameLobby.hpp"
#include "lobby/achievements/PanelAchievementsPoint.hpp"
#include "lobby/achievements/PanelAchievements_Item.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/widgets/RedPoint.hpp"
#include "ui/widgets/TabStrip.hpp"

namespace kx {

using lobby::protocol::role::LobbyAchievementCategorizedRep;
using lobby::protocol::role::LobbyAchievementCategorizedReq;
using lobby::protocol::role::LobbyAchievementReceiveRep;
using lobby::protocol::role::LobbyAchievementReceiveReq;

COMPONENT(PanelAchievements) {
  Bind<&Self::_tabs, &Self::_personalTip, &Self::_gangTip, &Self::_nothing, &Self::_totalPointsLabel,
       &Self::_finishCountLabel, &Self::_scrollView, &Self::OnCommitBtnClick, &Self::OnLookBtnClick, &Self::OnClose>(
      type);
}

void PanelAchievements::Wake() {
  _tabs->onSelect.Add(this, &Self::OnTabChanged);
  _curShowList.Bind(_scrollView, [](const Ref<Object>& row, const State& state) {
    row->Get<PanelAchievements_Item>()->SetData(state);
  });
}

// The strip counts from 0 and the enum has None at 0, so strip index 0 becomes Personal and 1
// becomes Gang.
PanelAchievements::Tab PanelAchievements::CurTab() const { return static_cast<Tab>(_tabs->Selected() + 1); }

void PanelAchievements::OnTabChanged(int) {
  if (!_tabData.empty()) RefreshTab();  // each answer has the totals of both
  // For a tab not yet answered this empties the list at once, so the rows of the other tab don't
  // stay while the request runs.
  RefreshList();
  _scrollView->ResetPosition();
  if (!_tabData.contains(CurTab())) RequestTabData(CurTab());
}

void PanelAchievements::RequestTabData(Tab tab) {
  Request<LobbyAchievementCategorizedReq, LobbyAchievementCategorizedRep>(this, {.category = static_cast<int32_t>(tab)},
                                                                          {.isRepeated = true})
      .Then(&Self::OnTabDataRep);
}

void PanelAchievements::OnTabDataRep(const LobbyAchievementCategorizedRep::Data& data) {
  // The key is the category in the answer, not the current tab, so an answer that arrives after a
  // switch is still filed correctly. The second member is true only if the key was new.
  const bool isFirst = _tabData.insert_or_assign(static_cast<Tab>(data.category), data.categorizedAchievements).second;
  TakeTotals(data.achievementPoints, data.roleAchievementsSummary, data.gangAchievementsSummary);
  if (isFirst) _scrollView->ResetPosition();  // after a claim the list stays in its place
}

void PanelAchievements::OnCommitBtnClick(Ref<Object> button) {
  const int32_t id = _curShowList.Of(button).achievementId;
  // The step row is dereferenced unchecked. This relies on the button being shown only where
  // CanClaim holds, which requires that row. The id and diamonds are captured by value because the
  // list may have been refreshed before the answer comes.
  const int32_t diamonds = AchievementStep(id, _curShowList.Of(button).step)->awardDiamonds;
  Request<LobbyAchievementReceiveReq, LobbyAchievementReceiveRep>(this, {.achievementId = id})
      .Then([this, id, diamonds](const LobbyAchievementReceiveRep::Data& data) {
        Monitor::CompleteAchievement(id);
        Monitor::Reward(diamonds, Monitor::RewardType::achievement);
        OnReceiveRep(data);
      })
      .Else([this](int32_t) { RequestTabData(CurTab()); });
}

void PanelAchievements::OnReceiveRep(const LobbyAchievementReceiveRep::Data& data) {
  const State& state = data.achievementState;
  if (const auto* row = AchievementRow(state.achievementId)) {
    // Storing the new state before TakeTotals lets its redraw already show the claimed step. The
    // entry then exists, so the listing requested below counts as a repeat and leaves the scroll
    // position alone.
    _tabData[static_cast<Tab>(row->category)].Set(state.achievementId, state);
  }
  TakeTotals(data.achievementPoints, data.roleAchievementsSummary, data.gangAchievementsSummary);
  GameUtils::SynPlayerGem(false);
  RequestTabData(CurTab());
}

void PanelAchievements::TakeTotals(int32_t points, const Summary& role, const Summary& gang) {
  _achievementPoints = points;
  _roleSummary = role;
  _gangSummary = gang;
  const bool canReceive = role.canReceive || gang.canReceive;
  // The lobby's button is touched only while in the lobby; the red point for the remind key is set
  // in either case.
  if (GameUtils::IsInLobby()) PanelGameLobby::ShowNewRedTip("btMore", canReceive);
  RedPoint::Set(lobby::protocol::common::RemindKey::Achievement, canReceive);
  _totalPointsLabel->SetText(std::to_string(points));
  RefreshTab();
  RefreshList();
}

void PanelAchievements::RefreshTab() {
  _personalTip->SetActive(_roleSummary.canReceive);
  _gangTip->SetActive(_gangSummary.canReceive);
  const bool isPersonal = CurTab() == Tab::Personal;
  const Summary& summary = isPersonal ? _roleSummary : _gangSummary;
  _finishCountLabel->SetText(Format("{0} [ffffcc]{1}/{2}",
                                    Localization::Get(isPersonal ? "ACHIEVEMENT_PERSONAL_TAB" : "ACHIEVEMENT_GANG_TAB"),
                                    summary.finishedAchievementsCount, summary.achievementsTotal));
}

void PanelAchievements::RefreshList() {
  const auto states = _tabData.find(CurTab());
  const bool isKnown = states != _tabData.end();
  _curShowList.Update(isKnown ? InOrderOfDisplay(states->second) : List<State>());
  // An empty list has two meanings: not answered yet, where the note stays hidden, and answered
  // with nothing to display, where it appears.
  _nothing->SetActive(isKnown && _curShowList.Items().IsEmpty());
}

void PanelAchievements::OnLookBtnClick() { OpenPopup<PanelAchievementsPoint>()->Init(_achievementPoints); }

void PanelAchievements::OnClose() {
  GameUtils::SynPlayerGem(false);
  ClosePopup(this);
}

}  // namespace kx
