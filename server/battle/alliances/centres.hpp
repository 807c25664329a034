#pragma once

#include "server/battle/commander.hpp"

namespace server {

constexpr int32_t STRONGHOLD = 2006;  ///< a weapon id

/// Pays for a stronghold, which takes the place of one of his villages when it is built.
Unit& FortifyVillage(Commander& commander, const MapObjId& village);

}  // namespace server
