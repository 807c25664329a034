#pragma once

#include "server/battle/commander.hpp"

namespace server {

/// Pays for a stronghold, which takes the place of one of his villages when it is built.
Unit& FortifyVillage(Commander& commander, const MapObjId& village);

}  // namespace server
