#pragma once

#include "config/store.hpp"
#include "server/battle/commander.hpp"

/// A commander's level in one battle, and what it allows him.
namespace server {

void GainExperience(Commander& commander, int32_t experience);
int32_t LevelReached(const Commander& commander);
/// What his role's VIP level brings.
const kx::path::VipLevel& PrivilegesOf(const Commander& commander);

/// His living troops, on the map or inside something.
int32_t CountTroops(const Commander& commander);
/// The same with those that are being formed: what his limit is for.
int32_t CountTroopPlaces(const Commander& commander);
/// What his level, his cities and his VIP level allow together.
int32_t TroopLimit(const Commander& commander);
/// The most that one of his troops of this kind may count.
int32_t SizeLimit(const Commander& commander, const WeaponInfoBean& kind);

/// His study and his VIP level add to it.
int32_t LeadershipOfLevel(const Commander& commander);
/// The leadership that holding this centre takes.
int32_t LeadershipCost(const Unit& centre);
int32_t LeadershipLeft(const Commander& commander);

}  // namespace server
