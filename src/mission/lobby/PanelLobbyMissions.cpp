/*
 * Fetches the role's main missions and shows the first of them, or a tip when there is none.
 * Requests leave their replies to the listeners that Start registers, which therefore come before
 * the first AskForMissions. Both replies end in Show, which also marks the mission as seen; those
 * marks are saved when the panel goes.
 */
#include "mission/lobby/PanelLobbyMissions.hpp"

#include "engine/ui/meaning.hpp"
#include "mission/CachedMissionData.hpp"
#include "mission/PanelMissions_Mission.hpp"
#include "mission/requests.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

using namespace lobby::protocol::mission;

COMPONENT(PanelLobbyMissions) { Bind<&Self::_missionItem, &Self::_emptyTip>(type); }

void PanelLobbyMissions::Start() {
  SocketWorker::AddProtListener<SynMissionDataRep>(this, &Self::OnSynMissionDataRep);
  SocketWorker::AddProtListener<SubmitMissionRep>(this, &Self::OnSubmitMissionRep);
  AskForMissions();
}

void PanelLobbyMissions::AskForMissions() {
  RequestForListeners<SynMissionDataReq, SynMissionDataRep>(this, {}, {.isRepeated = true});
}

void PanelLobbyMissions::Gone() { CachedMissionData::SaveConfig(); }

void PanelLobbyMissions::OnClose() { ClosePopup(this); }

int32_t PanelLobbyMissions::TotalCount() const {
  return static_cast<int32_t>(
      std::ranges::count(ResourceLoader::ConfigSets()._configMission, ExtMission::Main, &path::Mission::misType));
}

void PanelLobbyMissions::SendSubmitMissionReq(int32_t missionId) {
  // A failed submission fetches the list anew, so that the panel follows the server's state again.
  RequestForListeners<SubmitMissionReq, SubmitMissionRep>(this, {.missionId = missionId, .isMain = true})
      .Else([this](int32_t) { AskForMissions(); });
}

void PanelLobbyMissions::OnSynMissionDataRep(const SynMissionDataRep::Data& reply) {
  if (reply.retCode == 0) Show(reply.curMainMissionList);
}

void PanelLobbyMissions::OnSubmitMissionRep(const SubmitMissionRep::Data& reply) {
  // Submissions made by other windows are heard here too. Without the test of isMain, their
  // replies would replace the main mission on show.
  if (reply.retCode == 0 && reply.isMain) Show(reply.curMainMissionList);
}

void PanelLobbyMissions::Show(const List<MissionData>& list) {
  // None either for an empty list or when `Of` makes nothing of the first entry.
  auto mission = list.IsEmpty() ? std::nullopt : ExtMission::Of(list.First());
  _missionItem->GetObject().SetActive(mission.has_value());
  _emptyTip->SetActive(!mission);
  if (!mission) return;
  // Has to be read before SetLobbyMissionOld below, or the mission would already count as seen.
  mission->IsNew = CachedMissionData::CheckIsNewInLobby(mission->Id());
  StandFor(_missionItem->GetObject(), mission->Id());
  _missionItem->SetData(*mission);
  CachedMissionData::SetLobbyMissionOld(mission->Id());
}

}  // namespace kx
