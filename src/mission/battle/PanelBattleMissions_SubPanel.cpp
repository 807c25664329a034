/*
 * Draws one section of the battle's mission window: it takes the missions of its own tab from the
 * parent, sorts this copy, fills the rows from it and sets the two hints by what it holds.
 */
#include "mission/battle/PanelBattleMissions_SubPanel.hpp"

#include "mission/PanelMissions_Mission.hpp"
#include "mission/battle/PanelBattleMissions.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

COMPONENT(PanelBattleMissions_SubPanel) {
  Bind<&Self::_type, &Self::_tip, &Self::_emptyTip, &Self::_item, &Self::_itemParnt>(type);
}

void PanelBattleMissions_SubPanel::RefreshMissionList(const PanelBattleMissions& parent) {
  const PanelBattleMissions::Tab tab{_type};
  std::vector<ExtMission> missions = parent.GetActiveMissionList(tab);
  PanelBaseMission::Sort(missions);
  FillRows<PanelMissions_Mission>(_itemParnt, _item, missions,
                                  [](PanelMissions_Mission& row, const ExtMission& mission) { row.SetData(mission); });
  _emptyTip->SetActive(missions.empty());
  // The newbie section never shows this hint, even with finished missions. For an empty list
  // any_of is false, so the two hints don't appear together.
  _tip->SetActive(tab != PanelBattleMissions::Tab::Newbie && std::ranges::any_of(missions, &ExtMission::IsFinished));
}

}  // namespace kx
