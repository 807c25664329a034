/*
 * Fills widgets that callers own with the icon, rewards and targets of a mission, and opens the
 * guide for it. The functions keep no state: each call reads the mission and its row in the tables
 * again. The number of widgets passed in decides how many rewards or targets are shown.
 * StartTipGuide does not check whether a guide fits, so callers ask CanShowTipGuide first.
 */
#include "mission/mission_widgets.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "config/battlefield.hpp"
#include "mission/MissionTargets.hpp"
#include "mission/guide/PanelMissionGuide.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/goods/IconBundleManager.hpp"
#include "ui/goods/PanelPart_Good.hpp"

namespace kx {

void ShowMissionIcon(TextureWidget& icon, const ExtMission& mission) {
  icon.SetTexture(IconBundleManager::Get(IconBundleType::icon_mission, mission.Proto().icon.Get()));
}

void ShowMissionRewards(const std::vector<Ref<PanelPart_Good>>& widgets, const ExtMission& mission, bool hasTips) {
  const path::Mission& row = mission.Proto();
  const std::array<std::pair<int32_t, int32_t>, 4> rewards{{{row.rewardId1, row.rewardNum1},
                                                            {row.rewardId2, row.rewardNum2},
                                                            {row.rewardId3, row.rewardNum3},
                                                            {row.rewardId4, row.rewardNum4}}};
  for (size_t i = 0; i < widgets.size(); ++i) {
    // `at` throws beyond the fourth widget; with fewer widgets the later rewards are left out.
    const auto [id, count] = rewards.at(i);
    // Id 0 stands for no reward. An id without goods ends the same way, with a hidden widget.
    const path::Goods* goods = id != 0 ? GoodsManager::GetGoods(id) : nullptr;
    widgets[i]->GetObject().SetActive(goods != nullptr);
    if (goods) widgets[i]->SetData(*goods, count, hasTips);
  }
}

void ShowMissionTargets(const std::vector<Ref<Label>>& labels, const ExtMission& mission, const Color& underWay) {
  constexpr Color REACHED{156 / 255.0f, 1, 0};
  for (size_t i = 0; i < labels.size(); ++i) {
    const ExtMissionTarget& target = mission.Targets().at(i);
    labels[i]->GetObject().SetActive(!target.IsEmpty());
    if (target.IsEmpty()) continue;
    // A completed mission counts as full whatever its stored progress: with 3 of 10 stored it
    // shows 10 and turns green. In other states 3 of 10 stays in the colour `underWay`.
    const int32_t progress = mission.State() == MissionState::Completed ? target.Total() : target.Progress;
    labels[i]->SetText(MissionTargets::GetTargetText(mission, i, progress));
    labels[i]->SetColor(progress < target.Total() ? underWay : REACHED);
  }
}

bool CanShowTipGuide(const ExtMission& mission) {
  const ConfigSets& tables = ResourceLoader::ConfigSets();
  const auto* battlefield = tables.GetConfig<path::TBattlefield>().Get(GameLobbyManager::CurrentBattlefield());
  // The battlefield is tested before its missionGuide is read, as the current one may have no row.
  return !mission.IsFinished() && battlefield && battlefield->missionGuide == 1 &&
         tables.GetConfig<path::TGuideConfig>().Get(mission.Proto().useGuideId);
}

void StartTipGuide(const ExtMission& mission) {
  if (const auto guide = PanelMissionGuide::Open()) guide->InitForMission(mission);
}

}  // namespace kx
