#pragma once

#include "protocol/common.hpp"

namespace server {

class World;
struct Role;

/// A player as the lists of chat groups show him.
kx::protocol::common::SendBirdSearchRoleBean DescribeFound(const World& world, const Role& role);

}  // namespace server
