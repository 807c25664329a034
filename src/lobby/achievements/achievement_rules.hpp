#pragma once

#include <string>

#include "config/role.hpp"
#include "protocol/lobby/common.hpp"

namespace kx {

using lobby::protocol::common::AchievementState;

/// Null where the tables have no such row.
const path::LobbyAchievement* AchievementRow(int32_t id);
const path::LobbyAchievementSteps* AchievementStep(int32_t id, int32_t step);

/// Whether the present step is reached and its reward waits.
bool CanClaim(const AchievementState& state);

/// Those with a reward first, then those under way, then the finished ones; each by id. What the tables can't describe
/// is left out.
kxio::List<AchievementState> InOrderOfDisplay(const kxio::Map<int32_t, AchievementState>& states);

/// The text of `key` with the title that a medal gives; empty when it gives none.
std::string DesignationText(const path::LobbyAchievementMetal& medal, std::string_view key);

}  // namespace kx
