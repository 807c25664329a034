#pragma once

#include "server/role.hpp"

namespace server {

class World;

/// The ids of a role's friends. Friendship is always mutual.
const kxio::Set<int64_t>& FriendsOf(Role& role);
/// Whether a role wants to hear nothing from another one.
bool HasBlackListed(Role& role, int64_t otherId);
/// Refuses names that nobody has, and those of computer commanders, whom nothing reaches.
Role& FindPlayer(World& world, const std::string& name);

}  // namespace server
