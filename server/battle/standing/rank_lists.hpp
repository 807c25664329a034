#pragma once

#include "protocol/ls/battlearrange.hpp"

namespace server {

class Battle;

/// All commanders as the war news list them by victory points.
kxio::List<kx::ls::protocol::battlearrange::LogicMemnberRankInfo> CommandersByPoints(Battle& battle);

}  // namespace server
