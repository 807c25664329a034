#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/ls/mission.hpp"

namespace kx {

class NewbieGoalProgress;

/// The situation window's targets on a battlefield for newcomers: the missions that win it, and the time for them.
class panelSituationNewbieTarget : public Component {
  COMPONENT_CLASS(panelSituationNewbieTarget);

 public:
  /// Picks its own out of all missions of the battle.
  void InitData(const List<ls::protocol::mission::LogicMissionData>& missions);
  /// Sets the time that is left by the battle's latest word on it.
  void OnSynBattlefieldProgressData();

 private:
  void OnBattleDesClicked();
  void OnLeftTimeDesClicked();

  Ref<Label> _leftTimeLabel;
  Ref<Grid> _grid;
  Ref<Object> _item, _none;
  Ref<NewbieGoalProgress> _progress;
};

}  // namespace kx
