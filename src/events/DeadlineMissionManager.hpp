#pragma once

#include <vector>

#include "app/kx.hpp"
#include "events/activities/DeadlineActiveInfo.hpp"
#include "protocol/lobby/common.hpp"
#include "ui/AnswerOrder.hpp"

namespace kx {

enum class DeadlineMissionMsgType {
  GetInfos,            ///< a new list of activities
  GetSevenDayInfos,    ///< and of the seven days
  UpdateInfo,          ///< a task of the named activity
  UpdateSevenDayInfo,  ///< and of the named day
  UpdateRed,           ///< `lobbyActiveCanGetReward`
  UpdateSevenIcon,     ///< `GetHasSevendayActive`
  UpdateSevenDayRed,   ///< `sevenDayCanGet`
};

/// Keeps the activities that end some day and those of a new player's first seven days, and claims their rewards.
class DeadlineMissionManager : public KeptSingleton<DeadlineMissionManager> {
  COMPONENT_CLASS(DeadlineMissionManager);
  using ActivityList = lobby::protocol::role::LobbyRoleActivityListRep::Data;
  using SevenDayList = lobby::protocol::role::LobbyRoleSevenActivityListRep::Data;
  using Claim = lobby::protocol::role::LobbyRoleActivityRewardRep::Data;
  using News = lobby::protocol::common::LobbySynPoolRep::Data;

 public:
  // Whether a reward waits. The poll only raises these; they fall when the lists say so.
  static inline auto& lobbyActiveCanGetReward = PerWorld<bool>();
  static inline auto& sevenDayCanGet = PerWorld<bool>();
  /// Brings the activity's id where the change is about one, else 0.
  static inline auto& UpdateFunc = PerWorld<Event<DeadlineMissionMsgType, int32_t>>();

  /// Those that run now.
  static std::vector<DeadlineActiveInfo> GetActiveMissions();
  /// Today and the days to come.
  static std::vector<DeadlineActiveInfo> GetSevenDayMissions();
  // Null for an unknown id; good until the next list comes.
  static const DeadlineActiveInfo* GetActiveInfoById(int32_t id);
  static const DeadlineActiveInfo* GetSevenDayActiveInfoById(int32_t id);
  static bool GetActiveCanGetById(int32_t id);

  /// Whether the home screen shows the way to the seven days.
  static bool GetHasSevendayActive();
  /// Milliseconds of the server's clock.
  static void SetSevenDayAllEndTime(int64_t time);
  /// Asks for the days, and opens their window when they have come.
  static void OpenSevenDayActive();

  static void sendLobbyRoleActivityListReq();
  static void sendLobbyGetSevenDayActivitys(bool needWait);
  static void sendGetLobbyRoleActivityGetReward(int32_t activtyId, int32_t taskId);
  /// The events window gets this list within its page.
  void OnLobbyRoleActivityListRep(const ActivityList& reply);

  static std::string GetSuperscriptSpriteName(PanelEvents::TabSuperscript type);
  static std::string GetSuperscriptLabelName(PanelEvents::TabSuperscript type);

 private:
  void Wake() override;
  void OnLobbyRoleSevenActivityListRep(const SevenDayList& reply);
  void OnLobbyRoleActivityRewardRep(const Claim& reply);
  void OnLobbySynPoolRep(const News& news);
  static void TrueOpenSevenDayActive();

  void FreshAndGetActiveCanGet();
  void FreshAndGetSevenDayCanGet();
  void FreshSevendayIcon();

  std::vector<DeadlineActiveInfo> _activeMissions, _sevenDayMissions;
  AnswerOrder _activeOrder, _sevenDayOrder;
  int64_t _sevenDayAllEndTime = -1;
  bool _needOpenPanelAfterGetInfos = false;
  bool _hasSevenDayIcon = false;
  bool _isSecondRefresh = true;  ///< of the icon; every second one looks at the red point, too
};

}  // namespace kx
