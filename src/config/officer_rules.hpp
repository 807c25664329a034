#pragma once

#include <algorithm>
#include <optional>
#include <utility>

#include "base/clock.hpp"
#include "config/officer.hpp"

/// What client and server both read out of the officers' tables. Dates are ticks on the server's wall clock.
namespace kx::path {

enum class OfficerEquipPositionEnum : int32_t { Weapon = 1, Uniform, Decoration, Medal, Auto, Book };
constexpr int32_t EQUIP_POSITIONS = 6;

/// What a hired officer is paid in.
enum class OfficerBuyType : int32_t { Gold = 1, Diamonds = 2, Goods = 4 };

/// The equipment that a rank asks for at a position; 0 where there is no such position.
inline int32_t GetEquipmentAttributeByPos(int32_t position, const OfficerRank& rank) {
  const int32_t slots[EQUIP_POSITIONS] = {rank.slot_weapon, rank.slot_dress, rank.slot_decorate,
                                          rank.slot_medal,  rank.slot_flag,  rank.slot_book};
  return position >= 1 && position <= EQUIP_POSITIONS ? slots[position - 1] : 0;
}

/// 0 for a curve without levels.
inline int32_t TopLevelOf(const TOfficerLevelNew& levels, int32_t expType) {
  int32_t top = 0;
  for (const OfficerLevelNew& row : levels) {
    if (row.expType == expType) top = std::max(top, row.level);
  }
  return top;
}

/// None when one of the dates can't be read.
inline std::optional<bool> IsInSaleWindow(const OfficerInfoNew& row, int64_t now) {
  const auto start = row.startTime.IsEmpty() ? now : base::TryParseDate(row.startTime.Stored());
  const auto end = row.endTime.IsEmpty() ? INT64_MAX : base::TryParseDate(row.endTime.Stored());
  if (!start || !end) return {};
  return *start <= now && now < *end;
}

/// Some officers are only for the roles from before a date, or from after it.
inline bool IsForRoleOf(const OfficerInfoNew& row, int64_t registered) {
  constexpr int32_t FOR_ALL = 0, FOR_OLD_ROLES = 1;
  if (row.showNewOldtype == FOR_ALL) return true;
  const auto border = base::TryParseDate(row.diffNewOldTime.Stored());
  return border && (registered < *border) == (row.showNewOldtype == FOR_OLD_ROLES);
}

/// The least and the most that officers of this strength add to a reward of a training.
inline std::pair<int32_t, int32_t> TrainingBonus(const MilitaryTraining& row, float reward, int32_t strength) {
  const float surplus = strength > row.base2 ? static_cast<float>(strength - row.base2) : 1;
  const float bonus = surplus * reward / (surplus + static_cast<float>(row.base1));
  return {static_cast<int32_t>(bonus * row.minrate), static_cast<int32_t>(bonus * row.maxrate)};
}

}  // namespace kx::path
