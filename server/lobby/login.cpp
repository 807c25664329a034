// A role's way into the lobby, and its record.

#include "protocol/lobby/login.hpp"

#include "config/battlefield.hpp"
#include "server/lobby/battles.hpp"
#include "server/lobby/deeds.hpp"
#include "server/lobby/heads.hpp"
#include "server/lobby/honour.hpp"
#include "server/lobby/names.hpp"
#include "server/lobby/occasions.hpp"
#include "server/missions/guidance.hpp"

namespace server {
namespace {

using namespace kx::lobby::protocol::login;

/// Where new roles fight first: a battlefield made for newcomers, or else any for single players.
int32_t FirstBattle(const World& world) {
  // Stays 0 if no battlefield is fit, which Login then sends as the battle's id.
  int32_t first = 0;
  for (const auto& [id, battlefield] : world.tables.GetConfig<kx::path::TBattlefieldLegacy>().battlefieldMap) {
    if (IsForAlliances(battlefield) || id == OFFLINE_BATTLE) continue;
    const auto* rules = world.tables.GetConfig<kx::path::TBattlefield>().Get(id);
    // The first newcomers' battlefield ends the search at once, even if another one has been noted
    // before. Those without a row in the second table can still be the fallback.
    if (rules && rules->missiongoalisOpen != 0) return id;
    if (first == 0) first = id;
  }
  return first;
}

DataURLRep::Data GiveDataUrl(World& world, const DataURLReq::Data&) {
  return {world.downloads.DataRoot(), world.downloads.NewestData("_tables.zip"),
          world.downloads.NewestData("_texts.zip")};
}

AllMapVersionRep::Data GiveMapVersions(World& world, const AllMapVersionReq::Data&) {
  AllMapVersionRep::Data reply;
  for (const auto& [id, battlefield] : world.tables.GetConfig<kx::path::TBattlefieldLegacy>().battlefieldMap) {
    const Downloads::Map map = world.downloads.NewestMap(battlefield.map_file.Stored());
    // Maps without a version above 0 are left out of the reply instead of being sent with an empty
    // one.
    if (map.version > 0) reply.versions.Add(id, {map.url, map.version});
  }
  return reply;
}

/// The name that comes along is the device's, so the role gets another one until it is named. Only who has chosen a
/// head has chosen the name, too.
LobbyCreateRoleRep::Data CreateRole(World& world, const LobbyCreateRoleReq::Data& ask) {
  const auto found = world.accounts.find(ask.userId);
  if (found == world.accounts.end()) throw Refusal(NoAccount);
  Account& account = found->second;
  // An account has one role. Asking again creates nothing and ignores the name and head sent
  // along; the reply carries the existing role with RoleExists.
  const bool isNew = account.roleId == 0;
  if (isNew) {
    const bool isNamed = !ask.headId.IsEmpty();
    const std::string name = isNamed ? ask.roleName.Stored() : InventName(world);
    // Name and head are both checked before AddRole, so that a refusal leaves no half-made role
    // behind.
    CheckName(world, name, 0);
    // The blank role stands in for the one to come, so only a head that such a role has unlocked
    // can be chosen here.
    if (isNamed) CheckHead(world, {}, ask.headId);
    Role& role = world.AddRole(account, name);
    role.isNamed = isNamed;
    if (isNamed) {
      role.headId = ask.headId;
      Count(world, role, Deed::ChangeName);
    }
  }
  // Serves new and existing roles alike, and so needs AddRole to have entered the new id in the
  // account.
  const Role& role = world.roles.at(account.roleId);
  return {role.id, role.name, isNew ? Success : RoleExists};
}

// Fills the reply from the role's record, opens the session and lets other features add their part
// at the end.
LobbyLoginRep::Data Login(World& world, const LobbyLoginReq::Data& ask) {
  Role& role = world.GetRole(ask.roleId);
  role.lastLoginTime = world.clock.Now();
  LobbyLoginRep::Data reply;
  reply.roleName = role.name;
  reply.level = role.level;
  reply.curXp = role.exp;
  reply.maxXp = world.ExpOfLevel(role.level);
  reply.money = role.money;
  reply.gem = role.gem;
  reply.crystal = role.crystal;
  reply.maxCrystal = MAX_CRYSTAL;
  if (world.hasFirstBattles) reply.teachBattle.battleId = FirstBattle(world);
  reply.headId = role.headId;
  reply.canReceiveAchievement = false;
  reply.sessionId = world.BeginSession(role);
  reply.lobbyServer = world.addresses.lobby;
  reply.lobbyIntranetServer = world.addresses.lobby;
  reply.lobbyLoopServer = world.addresses.loop;
  reply.honorInfo = HonourOf(world, role);
  // Derived from honorInfo, so it has to come after HonourOf has filled that in.
  reply.battleScoreLevel = reply.honorInfo.BattleScoreLevel();
  // Where guidance isn't given, the client is told that all steps are done, whatever the role has
  // saved.
  reply.step = world.State<Guidance>().isGiven ? role.guideStep : Guidance::ALL_STEPS;
  reply.isCheckServer = false;
  reply.serverTimeWithTimeZone = world.clock.Now();
  reply.serverTimeOffsetHours = world.clock.HoursAheadOfUtc();
  reply.isGM = false;
  reply.registerTime = role.registerTime;
  reply.vipLevel = role.vip;
  reply.isRandomName = role.isNamed;
  reply.isViewVip = 1;
  Session session{world, role};
  // Comes last, so that listeners find the session begun and the reply filled, and can still add
  // to it, as the goods do with the count of horns.
  SigningIn(session, reply);
  return reply;
}

LobbySynRoleInfoRep::Data GiveRoleInfo(Session& session, const LobbySynRoleInfoReq::Data&) {
  const Role& role = session.role;
  LobbySynRoleInfoRep::Data reply;
  reply.gem = role.gem;
  reply.money = role.money;
  reply.crystal = role.crystal;
  reply.level = role.level;
  reply.vip = role.vip;
  reply.curExp = role.exp;
  reply.maxExp = session.world.ExpOfLevel(role.level);
  reply.canReceiveAchievement = false;
  reply.honorInfoBean = HonourOf(session.world, role);
  // The listeners get the filled reply before it goes out, as with SigningIn.
  RoleInfoAsked(session, reply);
  return reply;
}

LobbyGuideStepSaveRes::Data SaveGuideStep(Session& session, const LobbyGuideStepSaveReq::Data& ask) {
  // Steps are bits and gather: 5 saved and 2 sent make 7. A step that is sent twice changes
  // nothing, and none is ever cleared here.
  session.role.guideStep |= ask.step;
  return {};
}

// The handlers that a client needs before it has a session take the World; the others get the
// Session with its role. Login is what begins one.
const Feature signingIn = {
    On<DataURLReq, DataURLRep>(GiveDataUrl),
    On<AllMapVersionReq, AllMapVersionRep>(GiveMapVersions),
    On<LobbyCreateRoleReq, LobbyCreateRoleRep>(CreateRole),
    On<LobbyLoginReq, LobbyLoginRep>(Login),
    On<LobbySynRoleInfoReq, LobbySynRoleInfoRep>(GiveRoleInfo),
    On<LobbyLBSReq>([](Session&, const LobbyLBSReq::Data&) { return Success; }),  // nobody needs to know
    On<LobbyGuideStepSaveReq, LobbyGuideStepSaveRes>(SaveGuideStep),
};

}  // namespace
}  // namespace server
