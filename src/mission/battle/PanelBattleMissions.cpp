/*
 * Keeps the mission window in step with the server. Start registers the two reply listeners and
 * asks for the list; each good reply goes through Apply, which merges the records, marks the new
 * ones and has every section draw itself. The sections pull their missions back out of this object
 * through GetActiveMissionList, so the marks have to be set before the sections are refreshed.
 * Submitting goes out through BattleMissionManager, and its outcome arrives here as a reply.
 */
#include "mission/battle/PanelBattleMissions.hpp"

#include "battlefield/camera/TerrainCamera.hpp"
#include "mission/BattleMissionManager.hpp"
#include "mission/CachedMissionData.hpp"
#include "mission/PanelMissionFlag.hpp"
#include "mission/battle/PanelBattleMissions_SubPanel.hpp"
#include "mission/requests.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

using ls::protocol::mission::LogicMissionData;
using ls::protocol::mission::LogicSubmitMissionRep;
using ls::protocol::mission::LogicSynMissionDataRep;
using ls::protocol::mission::LogicSynMissionDataReq;

COMPONENT(PanelBattleMissions) { Bind<&Self::_dragPanel, &Self::_subPanels, &Self::OnClose>(type); }

void PanelBattleMissions::Start() {
  SocketWorker::AddProtListener<LogicSynMissionDataRep>(this, &Self::OnSynMissionDataRep);
  SocketWorker::AddProtListener<LogicSubmitMissionRep>(this, &Self::OnSubmitMissionRep);
  RequestForListeners<LogicSynMissionDataReq, LogicSynMissionDataRep>(this, {}, {.isRepeated = true});
}

// CheckIsNewTips changes the marks with every list; they are saved once, when the window goes.
void PanelBattleMissions::Gone() { CachedMissionData::SaveConfig(); }

void PanelBattleMissions::OnClose() {
  if (const auto flag = PanelMissionFlag::Instance()) flag->RefreshState();
  ClosePopup(this);
}

void PanelBattleMissions::GoTo(const ExtMission& mission) {
  OnClose();
  // Without a position for the mission the window still closes, but the camera stays where it is.
  // The y of the flat position becomes the z of the map.
  if (const auto place = BattleMissionManager::GetBattlePosition(mission.Id(), 0))
    TerrainCamera::Instance()->LookAtLogicPos({place->x, 0, place->y});
}

bool PanelBattleMissions::IsBattleMission(const path::Mission& row) {
  return row.misType == ExtMission::BattleCommon || row.misType == ExtMission::BattleGang ||
         row.misType == ExtMission::BattleShare;
}

int32_t PanelBattleMissions::TotalCount() const {
  // Counts rows of the configuration, not received missions, so the total is right before the
  // first reply and doesn't change with progress.
  return static_cast<int32_t>(
      std::ranges::count_if(ResourceLoader::ConfigSets()._configMission, [](const path::Mission& row) {
        return IsBattleMission(row) && row.battleId == GameLobbyManager::CurrentBattlefield() &&
               Tab{row.isGoal} == Tab::Main;
      }));
}

std::vector<ExtMission> PanelBattleMissions::GetActiveMissionList(Tab tab) const {
  std::vector<ExtMission> missions;
  for (const auto& [id, mission] : _progressMissions) {
    if (Tab{mission.Proto().isGoal} == tab) missions.push_back(mission);
  }
  return missions;
}

void PanelBattleMissions::SendSubmitMissionReq(int32_t missionId) {
  BattleMissionManager::Instance()->SubmitBattleMission(missionId);
}

void PanelBattleMissions::OnSynMissionDataRep(const LogicSynMissionDataRep::Data& reply) {
  if (reply.retCode != 0) return ErrCodeManager::ShowServerError(reply.retCode);
  Apply(reply.curMissionList);
}

void PanelBattleMissions::OnSubmitMissionRep(const LogicSubmitMissionRep::Data& reply) {
  if (reply.retCode != 0) return;
  // Apply only adds and overwrites. Without this, a mission that the reply no longer lists, such
  // as the one just submitted, would stay in the window.
  _progressMissions.Clear();
  Apply(reply.curMainMissionList);
}

void PanelBattleMissions::Apply(const List<LogicMissionData>& list) {
  for (const LogicMissionData& record : list) {
    // A record that gives no mission is skipped, and the rest of the list still counts.
    if (const auto mission = ExtMission::Of(record)) _progressMissions.Set(record.id, *mission);
  }
  CheckIsNewTips();
  for (const auto& section : _subPanels) section->RefreshMissionList(*this);
  // Later lists don't scroll it away under the player's eyes.
  World::Current().Service<Screen>().Settle();
  // The flag is read and set in one go: the first list finds it false and brings the view to its
  // starting position, and later ones find it true.
  if (std::exchange(_hasSynData, true)) {
    _dragPanel->Restrict(true);
  } else {
    _dragPanel->ResetPosition();
  }
}

void PanelBattleMissions::CheckIsNewTips() {
  for (auto& [id, mission] : _progressMissions) {
    // The set keeps a mission new over several replies: mission 7 is found new in the first list,
    // enters the set and is marked old below; in the second list the check fails, but the set
    // still holds 7.
    if (CachedMissionData::CheckIsNewInBattle(id)) _newMissions.insert(id);
    mission.IsNew = _newMissions.contains(id);
  }
  for (const auto& [id, mission] : _progressMissions) CachedMissionData::SetBattleMissionOld(id);
}

}  // namespace kx
