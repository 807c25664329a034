#pragma once

#include <vector>

#include "battlefield/command/PickInfo.hpp"
#include "protocol/diplomacy_type.hpp"

namespace kx {

/// Picks of one weapon and one relation, which share an item of the info bar.
struct PickInfoGroup {
  DiplomacyType diplomacy = DiplomacyType::Owner;
  int32_t weaponType = 0;
  std::vector<PickInfo> pis;

  /// The groups of a selection: the player's first, the enemies' last. Each pick is one of its own without `combine`,
  /// and also when all of them are friendly and alike.
  static std::vector<PickInfoGroup> Of(const std::vector<PickInfo>& picks, bool combine);

  /// The units of all its troops.
  int64_t GetPickGroupSum();
  std::pair<DiplomacyType, int32_t> Key() const { return {diplomacy, weaponType}; }
};

}  // namespace kx
