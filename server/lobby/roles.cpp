// What players learn about each other.

#include "protocol/lobby/role.hpp"
#include "server/handlers.hpp"
#include "server/lobby/alliances/alliances.hpp"
#include "server/lobby/honour.hpp"
#include "server/lobby/occasions.hpp"

namespace server {
namespace {

using namespace kx::lobby::protocol::role;

// The id goes before the name, which is tried only when no role has that id. When both fail, the
// asker gets a refusal rather than an empty profile.
const Role& FindTarget(Session& session, const LobbyRoleInfoReq::Data& ask) {
  if (IsComputer(ask.targetRoleId)) return CommanderOf(session.world, ask.targetRoleId);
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
  // What is still missing, not the whole span of the level: with 1000 needed and 300 gained, the
  // client is told 700.
  profile.needExp = session.world.ExpOfLevel(role.level) - role.exp;
  profile.nextVipLevel = role.vip + 1;
  profile.honorInfo = HonourOf(session.world, role);
  profile.battleScorelevel = profile.honorInfo.BattleScoreLevel();
  profile.tNumber = role.armyNumber;
  profile.armyType = role.armyType;
  profile.armyGrade = role.armyGrade;
  // Comes last, so that whoever handles this occasion finds the fields above filled in.
  ProfileAsked(session, role, profile);
  return profile;
}

const Feature profiles = {On<LobbyRoleInfoReq, LobbyRoleInfoRep>(GiveProfile)};

}  // namespace
}  // namespace server
