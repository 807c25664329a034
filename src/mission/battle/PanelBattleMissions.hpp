#pragma once

#include <set>

#include "engine/ui.hpp"
#include "mission/PanelBaseMission.hpp"
#include "protocol/ls/mission.hpp"

namespace kx {

class PanelBattleMissions_SubPanel;

/// The window with all missions of the battle, in sections. It keeps a list of its own, from the same replies as
/// `BattleMissionManager`, which also tells the player when a submission is refused.
class PanelBattleMissions : public PanelBaseMission {
  COMPONENT_CLASS(PanelBattleMissions);

 public:
  /// The sections, by the values of `Mission::isGoal`.
  enum class Tab : int32_t { None, Main, Minor, Newbie };

  static bool IsBattleMission(const path::Mission& row);
  std::vector<ExtMission> GetActiveMissionList(Tab tab) const;

  void SendSubmitMissionReq(int32_t missionId) override;
  void OnClose() override;
  bool IsSubmittedHere(const ExtMission& mission) const override { return !mission.IsNewBeeMission(); }
  bool HasWayTo(const ExtMission& mission) const override { return mission.Proto().needGuide == 1; }
  void GoTo(const ExtMission& mission) override;
  int32_t TotalCount() const override;

 private:
  void Start() override;
  void Gone() override;
  void OnSynMissionDataRep(const ls::protocol::mission::LogicSynMissionDataRep::Data& reply);
  void OnSubmitMissionRep(const ls::protocol::mission::LogicSubmitMissionRep::Data& reply);
  void Apply(const List<ls::protocol::mission::LogicMissionData>& list);
  void CheckIsNewTips();

  Ref<ScrollArea> _dragPanel;
  std::vector<Ref<PanelBattleMissions_SubPanel>> _subPanels;

  OrderedMap<int32_t, ExtMission> _progressMissions;
  std::set<int32_t> _newMissions;  ///< shown as new for as long as the window is open
  bool _hasSynData = false;
};

}  // namespace kx
