#pragma once

#include "protocol/lobby/gang.hpp"

namespace server {

class Battle;

/// How an alliance's booty has been shared out, also after the battle.
kx::lobby::protocol::gang::BattlefieldBooty BootyOf(const Battle& battle, int64_t gangId);

}  // namespace server
