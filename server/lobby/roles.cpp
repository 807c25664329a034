// What players learn about each other.

#include "config/role.hpp"
#include "protocol/lobby/role.hpp"
#include "server/handlers.hpp"

namespace server {
namespace {

using namespace kx::lobby::protocol::role;

const Role& FindTarget(Session& session, const LobbyRoleInfoReq::Data& ask) {
  const auto found = session.world.roles.find(ask.targetRoleId);
  if (found != session.world.roles.end()) return found->second;
  if (const Role* named = session.world.FindRole(ask.targetRoleName.Stored())) return *named;
  throw Refusal(NoRole);
}

LobbyRoleInfoRep::Data GiveProfile(Session& session, const LobbyRoleInfoReq::Data& ask) {
  const Role& role = FindTarget(session, ask);
  LobbyRoleInfoRep::Data profile{
      .roleName = role.name, .headId = role.headId, .curVipLevel = role.vip, .level = role.level};
  profile.curExp = role.exp;
  profile.needExp = session.world.ExpOfLevel(role.level) - role.exp;
  profile.nextVipLevel = role.vip + 1;
  profile.tNumber = role.armyNumber;
  profile.armyType = role.armyType;
  profile.armyGrade = role.armyGrade;
  return profile;
}

const Handlers handlers = {On<LobbyRoleInfoReq, LobbyRoleInfoRep>(GiveProfile)};

}  // namespace
}  // namespace server
