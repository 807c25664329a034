// The way into a battle and out of it: the gate, the login, and what the client must know before it shows the map.

#include "config/battlefield.hpp"
#include "protocol/gate.hpp"
#include "protocol/ls/battlefield.hpp"
#include "protocol/ls/login.hpp"
#include "protocol/ls/role.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/occasions.hpp"
#include "server/handlers.hpp"

namespace server {
namespace {

using namespace kx::gate::protocol::gate;
using namespace kx::ls::protocol::battlefield;
using namespace kx::ls::protocol::login;
using namespace kx::ls::protocol::role;

MapDataURLRep::Data GiveMapUrl(World& world, const MapDataURLReq::Data& ask) {
  const auto* row = world.tables.GetConfig<kx::path::TBattlefieldLegacy>().battlefieldMap.Find(ask.battlefieldId);
  // An unknown battlefield gets an empty address instead of a refusal.
  return {row ? world.downloads.NewestMap(row->map_file.Stored()).url : ""};
}

Commander& FindParticipant(World& world, int32_t battleId, int64_t roleId) {
  Battle* battle = world.FindBattle(battleId);
  Commander* commander = battle ? battle->FindCommander(roleId) : nullptr;
  // No such battle, no part in it, given up and over are all refused alike. The commander is
  // tested first: if he exists, so does the battle.
  if (!commander || commander->hasGivenUp || battle->IsOver()) throw Refusal(NoBattle);
  return *commander;
}

/// Who comes a second time takes over from himself.
EnterBattleFromLobbyRep::Data EnterBattle(Link& link, const EnterBattleFromLobbyReq::Data& ask) {
  Commander& commander = FindParticipant(link.world, ask.id, ask.roleId);
  // One link serves one commander; entering again as the same one is allowed.
  if (link.commander && link.commander != &commander) throw Refusal(NoBattle);
  // Comes before the new link is stored, so that `Leave` deals with the former one. Skipped when
  // he enters again over the link he already has.
  if (commander.link != &link) commander.Leave();
  commander.link = &link;
  commander.hasEntered = true;
  link.commander = &commander;
  commander.NoteCityChange();
  commander.TellChanges();
  CommanderEnters(commander);
  // Sent before this handler returns its reply, so the client's view is on its way first.
  link.Send<SynRoleView>({commander.id, {0, commander.battle.id}, commander.view});
  return {};
}

KickBattleFromLobbyRes::Data Kick(World& world, const KickBattleFromLobbyReq::Data& ask) {
  // Leaves without `Surrender`, so a kick by itself isn't giving up.
  FindParticipant(world, ask.sceneId, ask.roleId).Leave();
  return {};
}

QuitBattlefieldRes::Data Quit(Commander& commander, const QuitBattlefieldReq::Data&) {
  // Quitting, unlike a kick, gives up the battle.
  Surrender(commander);
  return {};
}

const Feature entry = {
    On<MapDataURLReq, MapDataURLRep>(GiveMapUrl),
    On<EnterBattleFromLobbyReq, EnterBattleFromLobbyRep>(EnterBattle),
    On<KickBattleFromLobbyReq, KickBattleFromLobbyRes>(Kick),
    On<QuitBattlefieldReq, QuitBattlefieldRes>(Quit),
};

}  // namespace
}  // namespace server
