/*
 * Lists the role's commanders as portraits and opens the window of the one clicked. It asks for
 * the equipment at the start and refills the row whenever the manager reports a change. The copies
 * in _shown stand in the order of the portraits, which lets a click find its officer by row.
 */
#include "officer/GameLobbyOfficerManager.hpp"
#include "officer/PanelPart_Officer.hpp"
#include "officer/staff/PanelOfficerDetail.hpp"
#include "officer/training/panelMilitaryTraining.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

/// The role's commanders at the foot of the lobby's officer window, and the way to their training.
class CommanderStrip : public Component {
  COMPONENT_CLASS(CommanderStrip);

  void Start() override {
    // Registered before the request, so that a change which follows from it reaches Fill.
    GameLobbyOfficerManager::OnOfficersChange.Add(this, &Self::Fill);
    GameLobbyOfficerManager::RequestEquipList();
  }

  void Gone() override {
    // The manager may be gone by now, and without listed officers there is nothing to mark.
    if (const auto manager = GameLobbyOfficerManager::Instance(); manager && !_shown.empty()) manager->MarkAllSeen();
  }

  void Fill() {
    _shown.clear();
    for (const auto& [id, officer] : GameLobbyOfficerManager::OfficerDataMap) _shown.push_back(officer);
    // The strongest come first. The sort is stable, so officers of equal power keep the map's
    // order among themselves.
    std::ranges::stable_sort(_shown, std::greater(), [](const OfficerData& one) { return one.officerDetail.power; });
    FillRows(_portraits, _portrait, _shown, [](const Ref<Object>& row, const OfficerData& officer) {
      StandFor(*row, officer.officerDetail.officerId);  // new equipment moves him up
      row->Below<PanelPart_Officer>(true)->SetData(officer.officer->id);
      row->Find("new")->SetActive(officer.isNew || std::ranges::count(officer.equipmentStatus, OfficerData::InBag) > 0);
    });
  }

  void OnCommanderClick(Ref<Object> portrait) {
    OpenPopup<PanelOfficerDetail>()->ShowCommander(_shown[RowOf(portrait).value()]);
  }

  void OnTrainingClick() { panelMilitaryTraining::Open(); }

  Ref<Grid> _portraits;
  Ref<Object> _portrait;
  std::vector<OfficerData> _shown;
};

COMPONENT(CommanderStrip) {
  Bind<&Self::_portraits, &Self::_portrait, &Self::OnCommanderClick, &Self::OnTrainingClick>(type);
}

}  // namespace kx
