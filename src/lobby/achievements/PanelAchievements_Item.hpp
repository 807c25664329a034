#pragma once

#include <vector>

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "lobby/achievements/achievement_rules.hpp"

namespace kx {

/// A line of the achievements: the medal at its end, the present step, and how far that is.
class PanelAchievements_Item : public Component {
  COMPONENT_CLASS(PanelAchievements_Item);

 public:
  /// The table has to know the achievement.
  void SetData(const AchievementState& state);

 private:
  void UpdateStep(const AchievementState& state, const path::LobbyAchievementSteps& step);
  void SetCup(const AchievementState& state, int32_t maxSteps);
  void UpdateState(const AchievementState& state);

  Ref<TextureWidget> _medalTex;
  Ref<Label> _titleLabel, _descLabel, _disignationLabel, _progressLabel, _pointLabel, _diamondLabel, _lbl_exp;
  std::vector<Ref<SpriteWidget>> _cups;
  Ref<Object> _finishLabel, _commitBtn;
  Ref<Slider> _progressBar;
};

}  // namespace kx
