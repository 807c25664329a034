#pragma once

#include <string>

namespace server {

class World;

/// Refuses a name with anything but letters and digits, and one that is too wide.
void CheckLetters(const std::string& name, int maxWidth);

/// Refuses what can't be a role's name, and one that somebody else bears.
void CheckName(World& world, const std::string& name, int64_t roleId);

/// A name that nobody bears.
std::string InventName(World& world);

}  // namespace server
