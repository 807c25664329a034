#pragma once

#include "protocol/lobby/battle.hpp"
#include "protocol/lobby/role.hpp"
#include "server/world.hpp"

/// What the pages of the events window hold. Each is also the reply to a request of its own.
namespace server {

bool HasCheckedInToday(const Role& role);
kx::lobby::protocol::battle::LobbyVersionNoticeRes::Data AnnouncementsOf(const World& world, const Role& role);
kx::lobby::protocol::role::LobbyRoleActivityListRep::Data ActivitiesOf(const World& world, const Role& role);
kx::lobby::protocol::role::LobbyRoleSevenActivityListRep::Data SevenDaysOf(const World& world, const Role& role);

}  // namespace server
