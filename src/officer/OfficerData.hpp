#pragma once

#include <vector>

#include "config/officer.hpp"
#include "protocol/lobby/officer.hpp"

namespace kx {

using lobby::protocol::officer::LobbyOfficerDetail;

/// A commander of the role, with his rows of the tables.
struct OfficerData {
  enum EquipStatus : int32_t { Lacking, Worn, InBag };
  static constexpr int32_t CANNOT_RISE = -1;

  std::vector<const path::OfficerSkill*> skillData;
  /// By position, from 1. Both are empty without a row for his rank; a piece that the table lacks is null.
  std::vector<const path::OfficerEquiment*> equipmentData;
  std::vector<EquipStatus> equipmentStatus;
  LobbyOfficerDetail officerDetail;
  const path::OfficerRank* rank = nullptr;
  const path::Officer* officer = nullptr;  ///< never null in the manager's map
  int32_t canUpgrade = CANNOT_RISE;        ///< otherwise the role's level that the next rank takes
  bool isNew = false;
};

/// What commanders are sorted by.
struct OfficerSortData {
  int32_t officerId = 0;  ///< his row
  int32_t rank = 0, power = 0;
};

}  // namespace kx
