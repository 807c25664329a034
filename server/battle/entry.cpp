// The way into a battle: the gate, the login, and what the client must know before it shows the map.

#include "config/battlefield.hpp"
#include "protocol/gate.hpp"
#include "protocol/ls/area.hpp"
#include "protocol/ls/battlearrange.hpp"
#include "protocol/ls/battlefield.hpp"
#include "protocol/ls/gang.hpp"
#include "protocol/ls/login.hpp"
#include "protocol/ls/relation.hpp"
#include "protocol/ls/role.hpp"
#include "server/battle/battle.hpp"
#include "server/handlers.hpp"

namespace server {
namespace {

using namespace kx::client::protocol;
using namespace kx::gate::protocol::gate;
using namespace kx::ls::protocol::area;
using namespace kx::ls::protocol::battlearrange;
using namespace kx::ls::protocol::battlefield;
using namespace kx::ls::protocol::gang;
using namespace kx::ls::protocol::login;
using namespace kx::ls::protocol::relation;
using namespace kx::ls::protocol::role;

MapDataURLRep::Data GiveMapUrl(World& world, const MapDataURLReq::Data& ask) {
  const auto* row = world.tables.GetConfig<kx::path::TBattlefieldLegacy>().battlefieldMap.Find(ask.battlefieldId);
  return {row ? world.downloads.NewestMap(row->map_file.Stored()).url : ""};
}

SynTerritoryInfo::Data ListTerritories(const Battle& battle) {
  SynTerritoryInfo::Data list;
  for (const auto& [id, unit] : battle.units) {
    if (unit->seen.belong == 0) continue;
    list.ters.Set(unit->seen.belong, id.owner);
    list.gangs.Set(id.owner, unit->seen.gangId);
    list.camps.Set(id.owner, unit->seen.campId);
  }
  return list;
}

Commander& FindCommander(World& world, int32_t battleId, int64_t roleId) {
  Battle* battle = world.FindBattle(battleId);
  Commander* commander = battle ? battle->FindCommander(roleId) : nullptr;
  if (!commander || commander->hasGivenUp || battle->IsOver()) throw Refusal(NoBattle);
  return *commander;
}

/// Who comes a second time takes over from himself.
EnterBattleFromLobbyRep::Data Enter(Link& link, const EnterBattleFromLobbyReq::Data& ask) {
  Commander& commander = FindCommander(link.world, ask.id, ask.roleId);
  if (commander.link != &link) commander.Leave();
  commander.link = &link;
  commander.hasEntered = true;
  link.commander = &commander;
  commander.TellOwnState();
  link.Send<SynRelationship>({});
  link.Send<SynGangRelationship>({.gangId = -1});
  link.Send<SynTerritoryInfo>(ListTerritories(commander.battle));
  link.Send<SynRoleView>({commander.role.id, {0, commander.battle.id}, commander.view});
  return {};
}

KickBattleFromLobbyRes::Data Kick(World& world, const KickBattleFromLobbyReq::Data& ask) {
  FindCommander(world, ask.sceneId, ask.roleId).Leave();
  return {};
}

LogicRankRep::Data GiveRank(Commander& commander, const LogicRankReq::Data&) {
  return {.startTime = commander.battle.startTime, .leftTime = commander.battle.LeftTime()};
}

/// There is only one area, all of the map.
AreaCheckRep::Data ListAreas(Commander& commander, const AreaCheckReq::Data&) {
  const std::vector<Site>& sites = commander.battle.ground.Sites();
  const auto taken = std::ranges::count(sites, true, &Site::isTaken);
  return {.areaMap = {{1, {static_cast<int32_t>(sites.size()), static_cast<int32_t>(taken)}}}, .limitArea = -1};
}

/// Gives a role that has lost everything a new start.
bool BeBornAgain(Commander& commander) {
  if (commander.capital != 0 || !commander.battle.Settle(commander)) return false;
  commander.TellOwnState();
  return true;
}

AreaJoinRep::Data JoinArea(Commander& commander, const AreaJoinReq::Data&) {
  if (!BeBornAgain(commander)) throw Refusal(NotJoinable);
  return {commander.view.target};
}

AreaCheckAndJoinRep::Data JoinAnyArea(Commander& commander, const AreaCheckAndJoinReq::Data&) {
  if (!BeBornAgain(commander)) return {.terId = -1};
  const Unit* city = commander.battle.Find({commander.role.id, commander.capital});
  return {.pos = commander.view.target, .terId = city ? city->seen.belong : 0};
}

const Handlers handlers = {
    On<AreaCheckReq, AreaCheckRep>(ListAreas),
    On<AreaJoinReq, AreaJoinRep>(JoinArea),
    On<AreaCheckAndJoinReq, AreaCheckAndJoinRep>(JoinAnyArea),
    On<MapDataURLReq, MapDataURLRep>(GiveMapUrl),
    On<EnterBattleFromLobbyReq, EnterBattleFromLobbyRep>(Enter),
    On<KickBattleFromLobbyReq, KickBattleFromLobbyRes>(Kick),
    On<LogicRankReq, LogicRankRep>(GiveRank),
    On<QuitBattlefieldReq, QuitBattlefieldRes>([](Commander& commander, const QuitBattlefieldReq::Data&) {
      commander.battle.Surrender(commander);
      return QuitBattlefieldRes::Data();
    }),
};

}  // namespace
}  // namespace server
