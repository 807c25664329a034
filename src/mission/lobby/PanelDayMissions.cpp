/*
 * Runs the window of daily missions with its star chests and its paid or free refreshes. One
 * synchronizing reply fills everything: the missions, the number of refreshes used, the stars and
 * the chests. Submitting, picking and refreshing then change this state locally on success and
 * redraw the part concerned, while a failure asks for the whole state again. The star total is
 * shared by missions and chests, so a submitted mission redraws both.
 */
#include "mission/lobby/PanelDayMissions.hpp"

#include "app/device/AudioManager.hpp"
#include "config/goods.hpp"
#include "lobby/PanelGameLobby.hpp"
#include "mission/PanelMissions_Mission.hpp"
#include "mission/requests.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/time/server_day.hpp"

namespace kx {

using namespace lobby::protocol::mission;

COMPONENT(PanelDayMissions) {
  Bind<&Self::_freeRefreshObj, &Self::_diamondRefreshObj, &Self::_disableRefreshObj, &Self::_leftFreeRefreshCountLabel,
       &Self::_diamondLabel, &Self::_totalStarCountLabel, &Self::_chestGrid, &Self::_chestTemplate, &Self::_missionList,
       &Self::_missionItem, &Self::_emptyTip, &Self::OnRefreshBtnClick, &Self::OnClose>(type);
}

void PanelDayMissions::Start() {
  // The listeners come before the first request, since its reply reaches the window through them.
  SocketWorker::AddProtListener<SynDailyMissionDataRep>(this, &Self::OnSynDayMissionRep);
  SocketWorker::AddProtListener<SubmitMissionRep>(this, &Self::OnSubmitMissionRep);
  AskForMissions();
}

void PanelDayMissions::AskForMissions() {
  RequestForListeners<SynDailyMissionDataReq, SynDailyMissionDataRep>(this, {}, {.isRepeated = true});
}

/// Missions, refreshes and chests begin anew each day, also in an open window.
void PanelDayMissions::FollowDay() {
  RequestForListeners<SynDailyMissionDataReq, SynDailyMissionDataRep>(this, {},
                                                                      {.isMasked = false, .isRepeated = true});
}

void PanelDayMissions::OnClose() {
  // The list is read as the window closes, so the tip on the lobby's button takes in what was
  // submitted here.
  PanelGameLobby::ShowNewRedTip("btMission", std::ranges::any_of(_progressMissions, &ExtMission::IsFinished));
  ClosePopup(this);
}

void PanelDayMissions::OnSynDayMissionRep(const SynDailyMissionDataRep::Data& reply) {
  // A failed reply leaves the lists and the timer for the next day as they were.
  if (reply.retCode != 0) return;
  // Each good reply sets the timer afresh. Without the cancelling, every reply would leave one
  // more request waiting for the new day.
  CancelCalls(&Self::FollowDay);
  CallLater(&Self::FollowDay, SecondsToNextDay());
  SetMissions(reply.dayMissionList);
  SetRefreshCount(reply.refreshCount);
  _totalStarCount = reply.totalStarCount;
  _chests.clear();
  for (const StarChest& chest : StarChests(reply.chestConf))
    _chests.push_back({chest.chestId, chest.stars, reply.pickedChest.Contains(chest.chestId)});
  // The chests go up by the stars they need, and those that need the same number keep the order of
  // the configuration.
  std::ranges::stable_sort(_chests, {}, &MissionChest::StarNum);
  ShowStars();
}

// Missions.

void PanelDayMissions::SetMissions(const List<MissionData>& list) {
  _progressMissions.clear();
  int32_t place = 0;
  for (const MissionData& record : list) {
    auto mission = ExtMission::Of(record);
    if (!mission) continue;
    mission->SetSort(++place);
    // An equal mission from earlier in the list gives way to the later one. Records A, B, A leave
    // B with place 2 and A with place 3. Records that yield no mission are skipped and take no
    // place.
    std::erase(_progressMissions, *mission);
    _progressMissions.push_back(*mission);
  }
  ShowMissions();
}

void PanelDayMissions::ShowMissions() {
  Sort(_progressMissions);
  FillRows<PanelMissions_Mission>(_missionList, _missionItem, _progressMissions,
                                  [](PanelMissions_Mission& row, const ExtMission& mission) { row.SetData(mission); });
  _emptyTip->SetActive(_progressMissions.empty());
  World::Current().Service<Screen>().Settle();
  _missionList->Above<ScrollArea>()->ResetPosition();
}

void PanelDayMissions::SendSubmitMissionReq(int32_t missionId) {
  // Success is handled by the listener, so only the failure is caught here.
  RequestForListeners<SubmitMissionReq, SubmitMissionRep>(this, {.missionId = missionId, .isMain = false})
      .Else([this](int32_t) { AskForMissions(); });
}

void PanelDayMissions::OnSubmitMissionRep(const SubmitMissionRep::Data& reply) {
  const auto mission = std::ranges::find(_progressMissions, reply.missionId, &ExtMission::Id);
  // The listener also hears replies to main missions, which are submitted elsewhere, and to
  // missions that a refresh has since removed from the list.
  if (reply.retCode != 0 || reply.isMain || mission == _progressMissions.end()) return;
  mission->SetState(MissionState::Completed);
  // The stars are counted on here without asking, and the next synchronizing reply overwrites the
  // sum.
  _totalStarCount += mission->Proto().starLevel;
  ShowMissions();
  ShowStars();
}

// Stars and chests.

void PanelDayMissions::ShowStars() {
  _totalStarCountLabel->SetText(std::to_string(_totalStarCount));
  FillRows<PanelMissions_Chest>(
      _chestGrid, _chestTemplate, _chests,
      [this](PanelMissions_Chest& row, const MissionChest& chest) { row.SetData(chest, _totalStarCount); });
}

void PanelDayMissions::SendPickChestReq(int32_t chestId) {
  Request<PickChestReq, PickChestRep>(this, {.chestId = chestId}).Then(&Self::OnPickChestRep).Else([this](int32_t) {
    AskForMissions();
  });
}

void PanelDayMissions::OnPickChestRep(const PickChestRep::Data& reply) {
  // Chests picked earlier keep their mark, and an id that matches none changes nothing.
  for (MissionChest& chest : _chests) chest.HasPicked |= chest.goodId == reply.chestId;
  ShowStars();
}

// Refreshing.

int32_t PanelDayMissions::FreeRefreshCount() {
  // The rows before the first one with a price are the free refreshes. With prices 0, 0, 10, 20
  // the first paid row has index 2, so two are free. If no row has a price, the result is the
  // number of rows.
  const auto& costs = ResourceLoader::ConfigSets()._configCurrencyCost;
  const auto* firstPaid = std::ranges::find_if(costs, [](const auto& cost) { return cost.lobbyMissionRe != 0; });
  return static_cast<int32_t>(firstPaid - costs.begin());
}

std::optional<int32_t> PanelDayMissions::GetRefreshCost(int32_t refreshCount) {
  // The row belongs to the refresh that comes next, counted from one. After two refreshes row 3 is
  // read, which costs 10 in the example above. No row means that no refresh is left.
  const auto* cost = ResourceLoader::ConfigSets()._configCurrencyCost.Get(refreshCount + 1);
  return cost ? std::optional(cost->lobbyMissionRe) : std::nullopt;
}

void PanelDayMissions::SetRefreshCount(int32_t count) {
  _refreshCount = count;
  // Exactly one of the three objects is shown below. With the prices 0, 0, 10, 20, a count of 1
  // leaves one free refresh, a count of 3 asks 20, and a count of 4 finds no row and shows the
  // disabled one. The lower bound keeps the label from going negative once paid refreshes have
  // been used.
  const int32_t freeLeft = std::max(0, FreeRefreshCount() - count);
  const auto cost = GetRefreshCost(count);
  _freeRefreshObj->SetActive(freeLeft > 0);
  _leftFreeRefreshCountLabel->SetText(std::to_string(freeLeft));
  _diamondRefreshObj->SetActive(freeLeft == 0 && cost);
  _diamondLabel->SetText(std::to_string(cost.value_or(0)));
  _disableRefreshObj->SetActive(freeLeft == 0 && !cost);
}

void PanelDayMissions::OnRefreshBtnClick() {
  // Free refreshes go out without a question. Past the last row there is no price, and the press
  // does nothing.
  if (_refreshCount < FreeRefreshCount()) return OnConfirmRefresh();
  if (const auto cost = GetRefreshCost(_refreshCount))
    UIManager::ShowCrystalCostBox(Localization::Get("MISSION_REFRESH_COST"), *cost, {this, &Self::OnConfirmRefresh});
}

void PanelDayMissions::OnConfirmRefresh() {
  Request<RefreshDayMissionReq, RefreshDayMissionRep>(this, {})
      .Then(&Self::OnRefreshDayMissionRep)
      .Else([this](int32_t) {
        _freeRefreshObj->SetActive(false);  // the next one may have a price, or a higher one
        _diamondRefreshObj->SetActive(false);
        // A good reply carries the true count, and SetRefreshCount then shows the fitting button
        // again.
        AskForMissions();
      });
}

void PanelDayMissions::OnRefreshDayMissionRep(const RefreshDayMissionRep::Data& reply) {
  AudioManager::Play("action_success");
  SetMissions(reply.missionList);
  // The count is raised here by one, so that the button and its price already fit the next
  // refresh.
  SetRefreshCount(_refreshCount + 1);
  GameLobbyManager::RequestSynRoleInfo();
}

}  // namespace kx
