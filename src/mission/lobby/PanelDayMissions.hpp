#pragma once

#include <optional>

#include "mission/PanelBaseMission.hpp"
#include "mission/lobby/PanelMissions_Chest.hpp"
#include "protocol/lobby/mission.hpp"

namespace kx {

/// The missions of the day, the stars that they bring, and the chests that the stars open. The player can have the
/// missions replaced by others: a few times for free, then for crystals.
class PanelDayMissions : public PanelBaseMission {
  COMPONENT_CLASS(PanelDayMissions);

 public:
  static int32_t FreeRefreshCount();
  /// The price in crystals of the next refresh after `refreshCount` ones; none when there is no further one today.
  static std::optional<int32_t> GetRefreshCost(int32_t refreshCount);

  void SendSubmitMissionReq(int32_t missionId) override;
  void SendPickChestReq(int32_t chestId);
  void OnClose() override;
  bool IsSubmittedHere(const ExtMission&) const override { return true; }

 private:
  void Start() override;
  void AskForMissions();
  void FollowDay();
  void OnSynDayMissionRep(const lobby::protocol::mission::SynDailyMissionDataRep::Data& reply);
  void OnSubmitMissionRep(const lobby::protocol::mission::SubmitMissionRep::Data& reply);
  void OnRefreshDayMissionRep(const lobby::protocol::mission::RefreshDayMissionRep::Data& reply);
  void OnPickChestRep(const lobby::protocol::mission::PickChestRep::Data& reply);
  void OnRefreshBtnClick();
  void OnConfirmRefresh();

  void SetMissions(const List<lobby::protocol::mission::MissionData>& list);
  void ShowMissions();
  void SetRefreshCount(int32_t count);
  void ShowStars();

  Ref<Object> _freeRefreshObj, _diamondRefreshObj, _disableRefreshObj;
  Ref<Label> _leftFreeRefreshCountLabel, _diamondLabel, _totalStarCountLabel;
  Ref<Object> _chestGrid, _chestTemplate;
  Ref<Object> _missionList, _missionItem, _emptyTip;

  int32_t _refreshCount = 0;
  int32_t _totalStarCount = 0;
  std::vector<MissionChest> _chests;
  std::vector<ExtMission> _progressMissions;
};

}  // namespace kx
