#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>

#include "app/kx.hpp"

namespace kx {

/// The missions that a role has seen.
///
/// Its file holds, all big-endian and with counts of four bytes: the role's id, the lobby's missions, and for each
/// battle its id and its missions.
struct OldMissionsConfig {
  int64_t roleId = 0;
  std::set<int32_t> _lobbyData;
  std::map<int32_t, std::set<int32_t>> _battleData;  ///< by running battle

  /// Ignores the file of another role. Throws when the file is damaged, and keeps what came before the damage.
  void LoadFromStream(std::string_view bytes);
  std::string SaveToStream() const;
};

/// Remembers which missions the player has seen, so that lists can mark the others as new.
struct CachedMissionData {
  /// Null until something was stored: the first list that a player ever sees has nothing new in it.
  static OldMissionsConfig* Config();
  static bool CheckIsNewInLobby(int32_t missionId);
  static bool CheckIsNewInBattle(int32_t missionId);
  static void SetLobbyMissionOld(int32_t missionId);
  static void SetBattleMissionOld(int32_t missionId);
  static void SaveConfig();

 private:
  static OldMissionsConfig& ConfigToEdit();

  static inline auto& _config = PerWorld<std::optional<OldMissionsConfig>>();
};

}  // namespace kx
