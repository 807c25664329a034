#pragma once

#include <optional>

#include "mission/ExtMission.hpp"
#include "protocol/lobby/mission.hpp"

namespace kx {

/// Follows the role's main mission in the lobby, and shows its reward when it is finished. It tells the player of every
/// submission that is refused, also of daily missions.
class LobbyMissionManager : public SceneSingleton<LobbyMissionManager> {
  COMPONENT_CLASS(LobbyMissionManager);

 public:
  /// Null when all main missions are done.
  const ExtMission* ProgressMission() const { return _progressMission ? &*_progressMission : nullptr; }
  Event<> onMissionChanged;  ///< another mission is the main one, or none

 private:
  void Start() override;
  void SendSynMissionDataReq();
  void OnRemindMapChange(const Map<int32_t, bool>& remindMap);
  void OnSynMissionDataRep(const lobby::protocol::mission::SynMissionDataRep::Data& reply);
  void OnSubmitMissionRep(const lobby::protocol::mission::SubmitMissionRep::Data& reply);
  void SetProgressMission(const List<lobby::protocol::mission::MissionData>& list);
  Task ShowSubmitPanel();
  void OnSubmitMission(const ExtMission& mission);
  void OfferAgain();

  std::optional<ExtMission> _progressMission;
  int32_t _lastSubmitted = 0;
};

}  // namespace kx
