/*
 * Shows the progress of the missions as text, colour and bar, and passes a press of the button to
 * the situation window above it.
 */
#include "battlefield/targets/NewbieGoalProgress.hpp"

#include "base/format.hpp"
#include "battlefield/situation/panelSituation.hpp"
#include "resources/Localization.hpp"

namespace kx {

COMPONENT(NewbieGoalProgress) {
  Bind<&Self::_curTargetNumLabel, &Self::_bar, &Self::_getButton, &Self::OnGetClick>(type);
}

void NewbieGoalProgress::Show(int32_t finished, int32_t total) {
  const bool isComplete = finished >= total;
  _curTargetNumLabel->SetText(
      Format(Localization::Get("panelSituation_info_GoalSchedule"), Format("{0}/{1}", finished, total)));
  _curTargetNumLabel->SetColor(Style::GetColor(isComplete ? "good" : "warning"));
  // With a total of 0 it counts as complete, which avoids a division by zero.
  _bar->SetValue(isComplete ? 1 : static_cast<float>(finished) / static_cast<float>(total));
  // A total of 0 must not enable the button, although it counts as complete.
  _getButton->SetEnabled(isComplete && total > 0);
}

void NewbieGoalProgress::OnGetClick() {
  if (const auto window = GetObject().Above<panelSituation>()) window->OnClickNewbieGetReward();
}

}  // namespace kx
