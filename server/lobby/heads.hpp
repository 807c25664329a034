#pragma once

#include "server/role.hpp"

namespace server {

class World;

/// Refuses a portrait that the role hasn't unlocked.
void CheckHead(const World& world, const Role& role, const kxio::Text& head);

}  // namespace server
