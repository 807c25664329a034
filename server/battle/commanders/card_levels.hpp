#pragma once

#include "config/tech.hpp"
#include "server/battle/unit.hpp"

/// What the levels of a role's technology cards add to its troops.
namespace server {

/// The level that a troop's owner has of its weapon's card. Null for buildings, and without owner or card.
const kx::path::LobbyTechCost* CardLevelOf(const Unit& troop);

}  // namespace server
