#pragma once

#include <map>
#include <optional>

#include "app/kx.hpp"
#include "base/delegate.hpp"
#include "officer/OfficerData.hpp"

namespace kx {

/// The role's commanders and the equipment in its bag. It asks for them when the lobby has news of officers, and when
/// their window opens; what it knows lasts across scenes.
class GameLobbyOfficerManager : public SceneSingleton<GameLobbyOfficerManager> {
  COMPONENT_CLASS(GameLobbyOfficerManager);

 public:
  static constexpr size_t SKILL_MAX_NUM = 3;

  static inline auto& OfficerDataMap = PerWorld<std::map<int32_t, OfficerData>>();  ///< by their own ids
  static inline auto& OnOfficersChange = PerWorld<Event<>>();

  /// The commanders are asked for once the equipment has come.
  static void RequestEquipList();

  // Commanders. One whose row is missing is left out.
  static void SetOfficerListData(const List<LobbyOfficerDetail>& details);
  static void UpdateSingleOfficerData(const LobbyOfficerDetail& detail);
  /// After he has put something on: his new power, and the status of these positions.
  static void UpdateSingleOfficerData(const LobbyOfficerDetail& detail, int32_t power,
                                      const Map<int32_t, int32_t>& status);
  static std::optional<OfficerData> GetSingleOfficerData(const LobbyOfficerDetail& detail);
  /// Null when the role has no such officer.
  static const OfficerData* GetOfficerDataByOfficerId(int32_t officerId);
  static void RemoveOfficerDataByOfficerID(int32_t officerId) { OfficerDataMap.erase(officerId); }
  /// Whether any can rise in rank.
  static bool CheckAllOfficerState();
  static int32_t GetOfficerNeedRoleLevel(int32_t rank);
  /// Below 0 when `x` goes first: historical ones, then by rank and by power. Those without a row go last.
  static int CompareOfficer(const OfficerSortData& x, const OfficerSortData& y);

  // Equipment.
  static int32_t GetEquipmentNum(int32_t equipmentId);
  static void RemoveEquipmentById(int32_t equipmentId);
  static void UpdateAllOfficerEquipStatus();

  // Those of some quality are new until the player has seen them.
  static bool HaveNewOfficer() { return Instance() && Instance()->_haveNewOfficer; }
  bool CheckHaveNewOfficer();
  /// True for one who has not been seen.
  static bool CheckIdIsInData(int32_t officerId);
  /// Only once in a scene.
  void SaveAllOfficerID();
  static void SaveOfficerID(int32_t officerId);
  /// The player has seen them all.
  void MarkAllSeen();

 private:
  void Start() override;
  void OnRemindMapChange(const Map<int32_t, bool>& remindMap);
  void OnLobbyOfficerEquipListRep(const lobby::protocol::officer::LobbyOfficerEquipListRep::Data& reply);
  void OnLobbyOfficerListRep(const lobby::protocol::officer::LobbyOfficerListRep::Data& reply);

  static inline auto& _bagEquipMap = PerWorld<Map<int32_t, int32_t>>();  ///< pieces by equipment
  bool _haveNewOfficer = false;
  bool _isFirstLogin = true;
  bool _isReminded = false;  ///< the lobby's red point for officers is on
};

}  // namespace kx
