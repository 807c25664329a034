/*
 * Keeps the role's current main mission in step with the lobby and offers its reward. Entering the
 * lobby or a reminder sends a request, and the listeners pass what comes back to
 * SetProgressMission, which opens the window when a mission turns out finished. The player's press
 * there sends the submission and starts a timer. A successful reply stops the timer and brings the
 * next mission, while without one OfferAgain starts the round anew.
 */
#include "mission/lobby/LobbyMissionManager.hpp"

#include "analytics/Monitor.hpp"
#include "mission/PanelNewMissionComplete.hpp"
#include "mission/requests.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

using namespace lobby::protocol::mission;

COMPONENT(LobbyMissionManager) {}

void LobbyMissionManager::Start() {
  SocketWorker::AddProtListener<SynMissionDataRep>(this, &Self::OnSynMissionDataRep);
  SocketWorker::AddProtListener<SubmitMissionRep>(this, &Self::OnSubmitMissionRep);
  GameLobbyManager::OnEnterLobby.Add(this, &Self::SendSynMissionDataReq);
  GameLobbyManager::OnRemindMapChange.Add(this, &Self::OnRemindMapChange);
}

void LobbyMissionManager::SendSynMissionDataReq() {
  RequestForListeners<SynMissionDataReq, SynMissionDataRep>(this, {}, {.isMasked = false, .isRepeated = true});
}

void LobbyMissionManager::OnRemindMapChange(const Map<int32_t, bool>& remindMap) {
  using lobby::protocol::common::RemindKey;
  // A finished mission is already on offer, so the reminder would bring nothing new.
  const bool isKnown = _progressMission && _progressMission->IsFinished();
  if (RemindKey::IsOn(remindMap, RemindKey::Mission) && !isKnown) SendSynMissionDataReq();
}

/// Replies of the lobby may arrive out of order: one from before a submission would bring its mission back.
void LobbyMissionManager::OnSynMissionDataRep(const SynMissionDataRep::Data& reply) {
  // After mission 7 was submitted, a reply headed by 7 is dropped. An empty list passes, and
  // leaves no main mission.
  const bool isStale = !reply.curMainMissionList.IsEmpty() && reply.curMainMissionList.First().id == _lastSubmitted;
  if (reply.retCode == 0 && !isStale) SetProgressMission(reply.curMainMissionList);
}

void LobbyMissionManager::OnSubmitMissionRep(const SubmitMissionRep::Data& reply) {
  if (reply.retCode != 0) return ErrCodeManager::ShowServerError(reply.retCode);
  GameLobbyManager::RequestSynRoleInfo();
  // Replies for daily missions stop here, so they can't cancel the timer of a main mission.
  if (!reply.isMain) return;
  CancelCalls(&Self::OfferAgain);
  _lastSubmitted = reply.missionId;
  // This has to come before the next line, which replaces the mission that is reported.
  if (GameLobbyManager::IsTeachBattle && _progressMission) Monitor::MissionCompleted(_progressMission->Id());
  SetProgressMission(reply.curMainMissionList);
}

void LobbyMissionManager::SetProgressMission(const List<MissionData>& list) {
  const auto former = std::exchange(_progressMission, list.IsEmpty() ? std::nullopt : ExtMission::Of(list.First()));
  const bool isSame = former == _progressMission;
  // The window opens when a mission becomes finished, or when another one arrives finished. The
  // same mission reported as finished twice opens it once.
  if (_progressMission && _progressMission->IsFinished() && !(isSame && former->IsFinished())) {
    StopTasks();  // a second window would submit it twice
    Run(ShowSubmitPanel());
  }
  if (!isSame) onMissionChanged();
}

Task LobbyMissionManager::ShowSubmitPanel() {
  co_await Until([] { return !UIManager::Popuping() && !UIManager::IsLoadingBkg(); });
  // The wait may have been long, and a reply may have changed the mission meanwhile.
  if (!_progressMission || !_progressMission->IsFinished()) co_return;
  const auto panel = OpenPopup<PanelNewMissionComplete>({.isDimming = false});
  panel->SetData(*_progressMission, {this, &Self::OnSubmitMission});
}

void LobbyMissionManager::OnSubmitMission(const ExtMission& mission) {
  CallLater(&Self::OfferAgain, UIManager::WAITING_SECONDS);
  RequestForListeners<SubmitMissionReq, SubmitMissionRep>(this, {.missionId = mission.Id(), .isMain = true});
}

/// The submission was refused, or got no answer. If the mission is still finished, that counts as news. If it isn't,
/// its reward has come.
void LobbyMissionManager::OfferAgain() {
  GameLobbyManager::RequestSynRoleInfo();
  // Without this, a reply with the same finished mission would look like old news to
  // SetProgressMission, and no window would open.
  if (_progressMission) _progressMission->SetState(MissionState::Unfinished);
  SendSynMissionDataReq();
}

}  // namespace kx
