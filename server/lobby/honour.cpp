/*
 * Works out a role's honour from its battle score, for the replies to login and to role info, and
 * adds the flag of its alliance if it has one.
 */
#include "server/lobby/honour.hpp"

#include "config/role.hpp"
#include "server/lobby/alliances/alliances.hpp"

namespace server {

kx::lobby::protocol::role::HonorInfoBean HonourOf(const World& world, const Role& role) {
  kx::lobby::protocol::role::HonorInfoBean honour{.curScore = role.battleScore};
  for (const auto& row : world.tables.GetConfig<kx::path::TLobbyRoleBattlescoreLevel>()) {
    // Needs rows in ascending order: with rows at 0, 100 and 300, a score of 150 takes name and
    // icon from 100, and 300 as the next score. Beyond the last row, nextScore keeps its default.
    if (row.battlescore > role.battleScore) {
      honour.nextScore = row.battlescore;
      break;
    }
    honour.name = row.name;
    honour.scoreIcon = row.icon;
  }
  if (const Alliance* alliance = AllianceOf(world, role)) honour.gangFlagBean = FlagOf(world, *alliance);
  return honour;
}

}  // namespace server
