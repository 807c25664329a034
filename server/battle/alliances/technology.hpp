#pragma once

#include <vector>

#include "server/battle/commander.hpp"

/// What an alliance's technology brings its members in a battle: the effects in force as buffs, and weapons.
namespace server {

struct AllianceWeapon {
  int32_t weapon = 0;
  int32_t arsenalLevel = 0;  ///< that it takes to make it
};

/// Those that his alliance has studied. They need no card of his own.
std::vector<AllianceWeapon> AllianceWeaponsOf(const Commander& commander);

}  // namespace server
