#pragma once

#include <map>
#include <optional>

#include "app/kx.hpp"
#include "base/delegate.hpp"
#include "officer/OfficerData.hpp"

namespace kx {

/// Keeps the role's commanders and the equipment in its bag, across scenes. Asks the lobby for them when there is news
/// of officers, and when their window opens.
class GameLobbyOfficerManager : public SceneSingleton<GameLobbyOfficerManager> {
  COMPONENT_CLASS(GameLobbyOfficerManager);

 public:
  static constexpr size_t SKILL_MAX_NUM = 3;

  static inline auto& OfficerDataMap = PerWorld<std::map<int32_t, OfficerData>>();  ///< by their own ids
  static inline auto& OnOfficersChange = PerWorld<Event<>>();

  /// Asks for the equipment, and after the answer for the commanders.
  static void RequestEquipList();

  // Commanders. Those without a row in the table are left out.
  static void SetOfficerListData(const List<LobbyOfficerDetail>& details);
  static void UpdateSingleOfficerData(const LobbyOfficerDetail& detail);
  /// Sets his power and the status of these positions, after he has put something on.
  static void UpdateSingleOfficerData(const LobbyOfficerDetail& detail, int32_t power,
                                      const Map<int32_t, int32_t>& status);
  static std::optional<OfficerData> GetSingleOfficerData(const LobbyOfficerDetail& detail);
  /// Null when the role has no such officer.
  static const OfficerData* GetOfficerDataByOfficerId(int32_t officerId);
  static void RemoveOfficerDataByOfficerID(int32_t officerId) { OfficerDataMap.erase(officerId); }
  /// Whether any can rise in rank.
  static bool CheckAllOfficerState();
  static int32_t GetOfficerNeedRoleLevel(int32_t rank);
  /// Below 0 when `x` comes first: historical officers, then by rank and power, and last those without a row.
  static int CompareOfficer(const OfficerSortData& x, const OfficerSortData& y);

  // Equipment.
  static int32_t GetEquipmentNum(int32_t equipmentId);
  static void RemoveEquipmentById(int32_t equipmentId);
  static void UpdateAllOfficerEquipStatus();

  // New ones. A commander of higher quality counts as new until the player has seen him.
  static bool HaveNewOfficer() { return Instance() && Instance()->_haveNewOfficer; }
  bool CheckHaveNewOfficer();
  /// True when the player has not seen this commander yet.
  static bool CheckIdIsInData(int32_t officerId);
  /// Marks all as seen. Only the first call in a scene does anything.
  void SaveAllOfficerID();
  static void SaveOfficerID(int32_t officerId);
  /// To be called when the player has seen them all.
  void MarkAllSeen();

 private:
  void Start() override;
  void OnRemindMapChange(const Map<int32_t, bool>& remindMap);
  void OnLobbyOfficerEquipListRep(const lobby::protocol::officer::LobbyOfficerEquipListRep::Data& reply);
  void OnLobbyOfficerListRep(const lobby::protocol::officer::LobbyOfficerListRep::Data& reply);

  static inline auto& _bagEquipMap = PerWorld<Map<int32_t, int32_t>>();  ///< pieces, by equipment id
  bool _haveNewOfficer = false;
  bool _isFirstLogin = true;
  bool _isReminded = false;  ///< the lobby's red point for officers is on
};

}  // namespace kx
