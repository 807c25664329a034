/*
 * Fills the grid of rewards and passes the mission counts to the progress bar below, which decides
 * by itself whether the reward can be claimed.
 */
#include "battlefield/targets/panelSituationNewbieReward.hpp"

#include "battlefield/targets/NewbieBattlefieldManager.hpp"
#include "battlefield/targets/NewbieGoalProgress.hpp"
#include "battlefield/targets/situation_rows.hpp"

namespace kx {

COMPONENT(panelSituationNewbieReward) {
  Bind<&Self::_grid, &Self::_item, &Self::_progress, &Self::OnRuleDesClicked>(type);
}

void panelSituationNewbieReward::InitData(const std::vector<int32_t>& goods, const Map<int32_t, int32_t>& rewards,
                                          int32_t completeNum, int32_t totalNum) {
  // `goods` gives the order of the items, which the map of counts is not relied on for.
  panelSituationRewardItem::Fill(_grid, _item, goods, rewards);
  _progress->Show(completeNum, totalNum);
}

void panelSituationNewbieReward::OnRuleDesClicked() {
  NewbieBattlefieldManager::OnHelp(SituationInfoType::NewbieReward);
}

}  // namespace kx
