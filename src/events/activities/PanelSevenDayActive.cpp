/*
 * Runs a window with one tab per day and a single page that shows the chosen one. Start gathers
 * the tabs and opens the running day; afterwards Frame and the manager's messages only redraw the
 * tabs, and a click changes the chosen day. A tab holds just the activity's id, and each redraw
 * looks the activity up again in DeadlineMissionManager, so no pointer to it is kept between
 * calls.
 */
#include "events/activities/PanelSevenDayActive.hpp"

#include "events/EventTab.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {
namespace {

/// The activity of the last tab whose tasks count now, or -1.
int32_t RunningDay(const std::vector<PanelEvents::Tab>& tabs) {
  int32_t running = -1;
  for (const auto& tab : tabs) {
    const auto* day = DeadlineMissionManager::GetSevenDayActiveInfoById(tab.deadlinemission_id);
    if (day && day->GetIsInMissionTime()) running = day->activityId;
  }
  return running;
}

}  // namespace

COMPONENT(PanelSevenDayActive) {
  Bind<&Self::_go_item, &Self::_missionScript, &Self::_dayPanel, &Self::_detailContentObj, &Self::_detailBtnLabel,
       &Self::_detailTitleLabel, &Self::OnBtnTab, &Self::OnDeatilCliced, &Self::OnCloseClicked>(type);
}

void PanelSevenDayActive::Start() {
  DeadlineMissionManager::UpdateFunc.Add(this, &Self::OnDeadlineChanged);
  for (const auto& day : DeadlineMissionManager::GetSevenDayMissions()) {
    // A day that already has a tab is passed over, so an id that comes twice gives one tab.
    if (std::ranges::count(_tabList, day.activityId, &PanelEvents::Tab::deadlinemission_id) == 0)
      _tabList.push_back(day.MakeTab());
  }
  std::ranges::stable_sort(_tabList, {}, &PanelEvents::Tab::priority);
  _today = RunningDay(_tabList);
  // The page stays hidden until OnTabClicked has found a day to show, so with no tabs it never
  // appears.
  _missionScript->GetObject().SetActive(false);
  FreshDetail();
  // _curMissionId is still -1 here, so this first choice is not taken for a second click on the
  // same tab. When no day is running, the first tab by priority is opened.
  if (!_tabList.empty()) OnTabClicked(_today != -1 ? _today : _tabList.front().deadlinemission_id);
}

/// At midnight the tabs change, but not the chosen day.
void PanelSevenDayActive::Frame() {
  const int32_t today = RunningDay(_tabList);
  // The exchange stores the new day and yields the old one, so the tabs are rebuilt in the frame
  // where the day changes and not in every frame.
  if (std::exchange(_today, today) != today) ShowTabs();
}

void PanelSevenDayActive::ShowTabs() {
  // Rows are laid out in the order of _tabList, which OnBtnTab relies on to turn a row back into a
  // day. A day that the manager can't find keeps its tab, but without a badge or a red mark.
  FillRows<EventTab>(_go_item->Parent(), _go_item, _tabList, [this](EventTab& row, const PanelEvents::Tab& tab) {
    const auto* day = DeadlineMissionManager::GetSevenDayActiveInfoById(tab.deadlinemission_id);
    row.Show(tab.name, day && day->GetMissionIsStart() ? tab.superscript : PanelEvents::TabSuperscript::None);
    row.SetRed(day && day->GetHaveActiveCanGet());
    row.SetChosen(tab.deadlinemission_id == _curMissionId);
  });
}

void PanelSevenDayActive::OnDeadlineChanged(DeadlineMissionMsgType type, int32_t) {
  using enum DeadlineMissionMsgType;
  if (type == UpdateSevenDayInfo || type == GetSevenDayInfos) ShowTabs();
}

void PanelSevenDayActive::OnBtnTab(Ref<Object> row) {
  OnTabClicked(_tabList.at(RowOf(row).value()).deadlinemission_id);
}

void PanelSevenDayActive::OnTabClicked(int32_t missionId) {
  // Clicking the chosen tab again changes nothing: the page isn't filled anew, and the rules stay
  // open if they are shown.
  if (std::exchange(_curMissionId, missionId) == missionId) return;
  // Has to come after _curMissionId is set, because ShowTabs marks the chosen tab by it.
  ShowTabs();
  const auto* day = DeadlineMissionManager::GetSevenDayActiveInfoById(missionId);
  _missionScript->GetObject().SetActive(day != nullptr);
  if (!day) return;
  _isDeatail = false;
  FreshDetail();
  _missionScript->SetData(day, true);
}

void PanelSevenDayActive::OnDeatilCliced() {
  ActOnce(*_detailBtnLabel->GetObject().Parent());
  _isDeatail = !_isDeatail;
  FreshDetail();
}

void PanelSevenDayActive::FreshDetail() {
  _dayPanel->SetActive(!_isDeatail);
  _detailContentObj->SetActive(_isDeatail);
  _detailBtnLabel->SetText(Localization::Get(_isDeatail ? "SevenDay_btn_detail1" : "SevenDay_btn_detail"));
  _detailTitleLabel->SetText(Localization::Get(_isDeatail ? "SevenDay_title3_1" : "SevenDay_title3"));
}

void PanelSevenDayActive::OnCloseClicked() { ClosePopup(this); }

}  // namespace kx
