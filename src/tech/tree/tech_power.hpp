#pragma once

#include <string>

#include "app/kx.hpp"
#include "config/tech.hpp"

/// What the windows of the technology tree share.
namespace kx {

/// One number for all that a weapon can do by itself.
int32_t PowerOfWeapon(int32_t weaponId);
/// What a level of its technology adds to that.
int32_t PowerOfLevel(const path::LobbyTechCost& level);
/// Null for a weapon without technology.
const path::LobbyTechCost* HighestLevelOf(int32_t weaponId);
/// "140(MAX212)": the power with `added`, and at the highest level.
std::string PowerText(int32_t weaponId, int32_t added);

/// The sprite of what an attack on this weapon must break through; nothing where the tables don't tell.
std::string DefenceIconOf(int32_t weaponId);
/// Tells the battle's server, if there is one, of a technology that was unlocked.
void NoticeTechChange(int32_t techId);

}  // namespace kx
