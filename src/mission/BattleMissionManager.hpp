#pragma once

#include <memory>
#include <optional>

#include "mission/ExtMission.hpp"
#include "mission/MissionTargets.hpp"
#include "protocol/ls/battlearrange.hpp"
#include "protocol/ls/battlefield.hpp"
#include "protocol/ls/mission.hpp"

namespace kx {

class Actor;
class PanelNewMissionComplete;

/// The missions of the running battle. One of them is the goal, and is led through its stages: its camera trip, its
/// guide and the arrow over its target, the window that tells of its end, and the trip after that. All of it waits
/// while a popup is open.
class BattleMissionManager : public SceneSingleton<BattleMissionManager>, public MissionTargets {
  COMPONENT_CLASS(BattleMissionManager);

 public:
  /// Whether a finished mission is being shown; it counts as a popup.
  static inline auto& IsPopMissionComplete = PerWorld<bool>();
  /// What the experience of rewards is multiplied by.
  static inline auto& ExpRate = PerWorld<float>(1.0f);

  Event<> onGoalMissionChanged;  ///< another mission is the goal, or none
  Event<> onGoalMissionUpdated;  ///< the server has sent the state of the goal
  Event<> OnMissionChanged;      ///< the server has sent a list of missions
  bool IsReqSucess = false;      ///< the server has answered the first request

  /// Null between two goals.
  const ExtMission* CurGoalMission() const { return _curGoalMission.get(); }
  /// Whether his troops are on their way there or busy there. In ruins, only those count that are to capture it.
  static bool AreTroopsAt(const Vec3& place, bool isRuin = false);
  /// The object that the arrow stands over; none while it is out of view.
  Ref<Actor> CurGuideActor() const;
  /// Whether there is a mission that the player hasn't seen in the window of missions yet.
  bool HasNew() const;
  /// The newcomers' missions don't count: they are submitted all together.
  bool CanSubmit() const;
  /// Whether there is still something to be done for it.
  bool IsOpen(int32_t missionId) const;
  int32_t GetNewbieAllNum() const;
  int32_t GetNewbieAllfinishedNum() const;
  bool GetNewbieAllfinished() const { return GetNewbieAllfinishedNum() == GetNewbieAllNum(); }

  // The object, the place and the name behind a target on this map, once the server has sent them.
  static std::optional<MapObjId> GetMapObjId(int32_t missionId, int32_t targetIndex);
  static std::optional<Vector2D> GetBattlePosition(int32_t missionId, int32_t targetIndex);
  static std::string GetAreaName(int32_t missionId, int32_t targetIndex);
  /// Where the goal's first target is for this player.
  static std::optional<Vec3> PlaceOfGoal();

  /// Whether something that comes up now would disturb the player in giving an order.
  static bool IsPlayerOrdering();
  void SendSynMissionDataReq();
  void SubmitBattleMission(int32_t missionId);
  /// The player leaves the tutorial: ends trip and guide, and takes no further goal.
  void SkipBattle();

 private:
  using LogicMissionData = ls::protocol::mission::LogicMissionData;
  using ParamBean = ls::protocol::mission::ParamBean;

  void Wake() override;
  void Start() override { Run(Open()); }
  void Frame() override;
  void Late() override;
  void Gone() override;
  void AddListener();
  Task Open();
  Task WaitForScreen();

  void OnStartTeachBattleRes(const ls::protocol::battlearrange::StartTeachBattleRes::Data& reply);
  void OnSynMissionDataRep(const ls::protocol::mission::LogicSynMissionDataRep::Data& reply);
  void OnMissionCanSubmitRes(const ls::protocol::mission::LogicMissionCanSubmitRep::Data& news);
  void OnSubmitMissionRep(const ls::protocol::mission::LogicSubmitMissionRep::Data& reply);
  void OnNotifyBattlefieldClose(const ls::protocol::battlefield::NotifyBattlefieldClose::Data&);
  void SetProgressMissionList(const List<LogicMissionData>& list);
  static const ParamBean* FindParam(int32_t missionId, int32_t targetIndex);
  template <class Test>
  int32_t CountMissions(Test test) const;

  bool IsHeldUp() const;
  bool IsOver(const ExtMission& goal) const;
  void TakeNextGoal();
  void SetGoal(std::shared_ptr<ExtMission> goal);
  void DriveGoal();
  void OnStartCameraTripAnimEnd();
  void OnEndCameraTripAnimEnd();
  void ShowFinishedGoal();
  void SubmitGoalMission(const ExtMission& mission) { SubmitBattleMission(mission.Id()); }
  void AskAfterGoal(int32_t code);

  Ref<Object> GetGuideObjTrans(bool isLow);
  void OnLayerChange(int32_t oldLayer, int32_t newLayer);

  static inline auto& _paramMap = PerWorld<Map<int32_t, ls::protocol::mission::ParamListBean>>();
  OrderedMap<int32_t, std::shared_ptr<ExtMission>> _progressMissions;
  std::shared_ptr<ExtMission> _curGoalMission;  ///< kept for its last trip after it has left `_progressMissions`

  bool _hasClickStart = false;
  bool _isScreenUp = false;            ///< the loading screen has gone
  bool _isMissionListUpdated = false;  ///< a list has come since a goal was last looked for
  bool _hadPlayStartAnim = false, _hadPlayEndAnim = false;
  bool _isWaitngGoalSubmit = false;
  int32_t _refusedGoal = 0;  ///< its reward waits for news of missions, or for a city
  bool _hadCity = false;
  bool _hasMissionCanSubmit = false;  ///< the server has announced news that are still to be requested
  bool _battleFinished = false;
  float _timeSinceLastSynMissionData = 0;

  Ref<PanelNewMissionComplete> _panleMissionComplete;
  Ref<Object> _guideTrans;  ///< the arrow
  bool _isLow = false;      ///< it is the one for buildings on plots
};

}  // namespace kx
