/*
 * Fills one row of the achievement list from a state and the config tables. SetData looks up the
 * achievement, its medal and its present step, then leaves the step's texts and progress to
 * UpdateStep, the cups to SetCup, and the choice between finished mark, claim button and progress
 * bar to UpdateState. Nothing of the state is kept, so each change needs another SetData.
 */
#include "lobby/achievements/PanelAchievements_Item.hpp"

#include "app/GameUtils.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/goods/IconBundleManager.hpp"
#include "ui/widgets/share_of.hpp"

namespace kx {

COMPONENT(PanelAchievements_Item) {
  Bind<&Self::_medalTex, &Self::_titleLabel, &Self::_descLabel, &Self::_disignationLabel, &Self::_progressLabel,
       &Self::_pointLabel, &Self::_diamondLabel, &Self::_lbl_exp, &Self::_cups, &Self::_finishLabel, &Self::_commitBtn,
       &Self::_progressBar>(type);
}

void PanelAchievements_Item::SetData(const AchievementState& state) {
  const path::LobbyAchievement& row = *AchievementRow(state.achievementId);
  const auto* medal = ResourceLoader::ConfigSets().GetConfig<path::TLobbyAchievementMetal>().Get(row.awardMetalId);
  _medalTex->SetTexture(IconBundleManager::Get(IconBundleType::icon_medal, medal ? medal->icon.Stored() : "trophy"));
  _disignationLabel->SetText(medal ? DesignationText(*medal, "ACHIEVEMENT_REWARD_DESIGNATION") : "");

  // With 3 steps at most, a state at step 4 is shown as 3/3 and described by the row of step 3.
  const int32_t number = std::min(state.step, row.maxSteps);  // a finished one may be counted on
  const auto* step = AchievementStep(row.id, number);
  _titleLabel->SetText(Format("{0} ({1}/{2})", row.name.Get(), number, row.maxSteps));
  // Without a row for the step, a default one stands in, so the labels of a reused line are
  // overwritten rather than left with old text.
  UpdateStep(state, step ? *step : path::LobbyAchievementSteps());
  SetCup(state, row.maxSteps);
  UpdateState(state);
}

void PanelAchievements_Item::UpdateStep(const AchievementState& state, const path::LobbyAchievementSteps& step) {
  _descLabel->SetText(step.description);
  _pointLabel->SetText(std::to_string(step.awardAchievementPoints));
  _diamondLabel->SetText(std::to_string(step.awardDiamonds));
  _lbl_exp->SetText(std::to_string(step.generalExp));
  // Under view rule 1 the real progress is not shown: the line reads 0/1 until the step can be
  // claimed and the bar gives way to the button.
  const auto [progress, goal] = step.viewRule == 1 ? std::pair(0, 1) : std::pair(state.progress, step.Goal());
  _progressBar->SetValue(ShareOf(progress, goal));
  _progressLabel->SetText(Format("{0}/{1}", progress, goal));
}

void PanelAchievements_Item::SetCup(const AchievementState& state, int32_t maxSteps) {
  for (int32_t step = 1; const auto& cup : _cups) {
    const bool isDone = state.isFinished || step < state.step;
    // The counter advances here, after isDone has used it. At step 3 of 5, cups 1 and 2 are lit, 3
    // to 5 are grey and faint, and further cups are hidden.
    GameUtils::SetActive(cup, step++ <= maxSteps);
    cup->isGrey = !isDone;
    cup->SetAlpha(isDone ? 1 : 0.35f);
  }
}

void PanelAchievements_Item::UpdateState(const AchievementState& state) {
  constexpr Color LIGHT_YELLOW = Rgb(0xffffcc), YELLOW = Rgb(0xf1c21e), LIGHT_BLUE = Rgb(0xccffff);
  _finishLabel->SetActive(state.isFinished);
  _commitBtn->SetActive(CanClaim(state));
  // CanClaim is false for a finished achievement, so exactly one of the finished mark, the button
  // and the bar is active.
  GameUtils::SetActive(_progressBar, !state.isFinished && !CanClaim(state));
  for (const auto& label : {_titleLabel, _descLabel}) label->SetColor(state.isFinished ? YELLOW : LIGHT_YELLOW);
  _disignationLabel->SetColor(state.isFinished ? YELLOW : LIGHT_BLUE);
}

}  // namespace kx
