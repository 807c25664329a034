#pragma once

#include <cstdint>

namespace server {

/// The rows of `CommandType` that the rules name, beside those of `ExecuteListBean`.
struct CommandId {
  static constexpr int32_t Split = 5, Combine = 6, Dissolve = 7, Assault = 11, StrategyMove = 13, Patrol = 15;
  static constexpr int32_t Landing = 17, AirDrop = 18, Bomb = 19, Cannonade = 21, Covert = 23, Guard = 25;
  static constexpr int32_t GuardAir = 27, Scan = 29, Setup = 30, ShipSupply = 33;
};

}  // namespace server
