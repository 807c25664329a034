#pragma once

#include <vector>

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

class NewbieGoalProgress;

/// The situation window's rewards on a battlefield for newcomers: what finishing its missions brings.
class panelSituationNewbieReward : public Component {
  COMPONENT_CLASS(panelSituationNewbieReward);

 public:
  /// `goods` are the keys of `rewards` in the order in which they are shown.
  void InitData(const std::vector<int32_t>& goods, const Map<int32_t, int32_t>& rewards, int32_t completeNum,
                int32_t totalNum);

 private:
  void OnRuleDesClicked();

  Ref<Object> _grid, _item;
  Ref<NewbieGoalProgress> _progress;
};

}  // namespace kx
