#pragma once

#include <vector>

#include "config/officer.hpp"
#include "protocol/lobby/officer.hpp"

namespace kx {

using lobby::protocol::officer::LobbyOfficerDetail;

/// A commander of the role, with his rows in the tables.
struct OfficerData {
  enum EquipStatus : int32_t { Lacking, Worn, InBag };
  static constexpr int32_t CANNOT_RISE = -1;

  std::vector<const path::OfficerSkill*> skillData;
  /// For each position, from the first. Both are empty when his rank has no row; a piece without a row is null.
  std::vector<const path::OfficerEquiment*> equipmentData;
  std::vector<EquipStatus> equipmentStatus;
  LobbyOfficerDetail officerDetail;
  const path::OfficerRank* rank = nullptr;
  const path::Officer* officer = nullptr;  ///< never null in the manager's map
  int32_t canUpgrade = CANNOT_RISE;        ///< or the level that the role needs for his next rank
  bool isNew = false;
};

/// What commanders are sorted by.
struct OfficerSortData {
  int32_t officerId = 0;  ///< the id of his row
  int32_t rank = 0, power = 0;
};

}  // namespace kx
