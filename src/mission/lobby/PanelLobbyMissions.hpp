/*
 * Declares a panel that hears two replies, one to the request for missions and one to a
 * submission, and turns either into the single mission on show.
 */
#pragma once

#include "mission/PanelBaseMission.hpp"
#include "protocol/lobby/mission.hpp"

namespace kx {

class PanelMissions_Mission;

/// The role's main mission, at the top of the lobby's window of missions.
class PanelLobbyMissions : public PanelBaseMission {
  COMPONENT_CLASS(PanelLobbyMissions);

 public:
  void SendSubmitMissionReq(int32_t missionId) override;
  void OnClose() override;
  bool IsSubmittedHere(const ExtMission&) const override { return false; }
  int32_t TotalCount() const override;

 private:
  void Start() override;
  void AskForMissions();
  void Gone() override;
  void OnSynMissionDataRep(const lobby::protocol::mission::SynMissionDataRep::Data& reply);
  void OnSubmitMissionRep(const lobby::protocol::mission::SubmitMissionRep::Data& reply);
  void Show(const List<lobby::protocol::mission::MissionData>& list);

  // Active only while there is a mission; otherwise `_emptyTip` is active in its place.
  Ref<PanelMissions_Mission> _missionItem;
  Ref<Object> _emptyTip;
};

}  // namespace kx
