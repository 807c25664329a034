#pragma once

#include "protocol/lobby/honor_info.hpp"
#include "server/world.hpp"

namespace server {

/// The honour that a role has by its battle score.
kx::lobby::protocol::role::HonorInfoBean HonourOf(const World& world, const Role& role);

}  // namespace server
