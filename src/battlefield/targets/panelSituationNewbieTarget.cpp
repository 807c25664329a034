/*
 * Fills the page with the missions that count for newcomers. InitData refreshes the countdown,
 * picks and sorts the goals, and makes a row of each; the totals beside them come from the same
 * list, so rows and progress agree. OnSynBattlefieldProgressData also works alone, to set the time
 * without touching the rows.
 */
#include "battlefield/targets/panelSituationNewbieTarget.hpp"

#include "battlefield/session/GameManager.hpp"
#include "battlefield/targets/NewbieBattlefieldManager.hpp"
#include "battlefield/targets/NewbieGoalProgress.hpp"
#include "battlefield/targets/situation_rows.hpp"
#include "mission/ExtMission.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/time/Countdown.hpp"

namespace kx {

COMPONENT(panelSituationNewbieTarget) {
  Bind<&Self::_leftTimeLabel, &Self::_grid, &Self::_item, &Self::_none, &Self::_progress, &Self::OnBattleDesClicked,
       &Self::OnLeftTimeDesClicked>(type);
}

void panelSituationNewbieTarget::InitData(const List<ls::protocol::mission::LogicMissionData>& missions) {
  OnSynBattlefieldProgressData();
  std::vector<ExtMission> goals;
  for (const auto& record : missions) {
    const auto mission = ExtMission::Of(record);
    if (!mission || !mission->IsNewBeeMission()) continue;
    // A later record with the same id replaces the earlier one and moves to the end: ids 5, 7, 5
    // leave 7 and the second 5. Otherwise a mission would have two rows and count twice in the
    // totals.
    std::erase_if(goals, [&](const ExtMission& earlier) { return earlier.Proto().id == mission->Proto().id; });
    goals.push_back(*mission);
  }
  // Stable, so that goals with equal GetSort stay in the order in which they were taken up.
  std::ranges::stable_sort(goals, {}, &ExtMission::GetSort);

  size_t index = 0;
  FillRows<panelSituationNewbieItem>(_grid, _item, goals, [&](auto& row, auto& goal) { row.InitData(goal, index++); });
  const auto finished = static_cast<int32_t>(std::ranges::count_if(goals, &ExtMission::IsFinished));
  _none->SetActive(goals.empty());
  _progress->Show(finished, static_cast<int32_t>(goals.size()));
}

void panelSituationNewbieTarget::OnSynBattlefieldProgressData() {
  // Without a game manager the label keeps what it shows.
  if (const auto game = GameManager::Instance()) Countdown::Until(_leftTimeLabel, game->EndTime());
}

void panelSituationNewbieTarget::OnBattleDesClicked() {
  NewbieBattlefieldManager::OnHelp(SituationInfoType::NewbieBattle);
}

void panelSituationNewbieTarget::OnLeftTimeDesClicked() {
  NewbieBattlefieldManager::OnHelp(SituationInfoType::LeftTime);
}

}  // namespace kx
