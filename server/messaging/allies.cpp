// Who is what to a player in his battle, for the lists of chat groups.

#include "protocol/ls/relation.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/handlers.hpp"
#include "server/messaging/chat.hpp"

namespace server {
namespace {

using namespace kx::ls::protocol::relation;

GetMyAllyRolesRep::Data ListAllies(Commander& commander, const GetMyAllyRolesReq::Data&) {
  GetMyAllyRolesRep::Data reply;
  for (const auto& [id, other] : commander.battle.commanders) {
    if (RelationOf(commander.battle, commander.id, id) != Relation::Friend) continue;
    reply.relations.Add(DescribeFound(commander.battle.world, other.role));
  }
  return reply;
}

/// He himself and those of other battles are left out.
GetMyRelationsOfRolesRep::Data TellRelationsOf(Commander& commander, const GetMyRelationsOfRolesReq::Data& ask) {
  GetMyRelationsOfRolesRep::Data reply;
  for (const int64_t id : ask.roleIds) {
    if (id != commander.id && commander.battle.FindCommander(id)) {
      reply.relations.Set(id, RelationOf(commander.battle, commander.id, id));
    }
  }
  return reply;
}

const Feature allies = {
    On<GetMyAllyRolesReq, GetMyAllyRolesRep>(ListAllies),
    On<GetMyRelationsOfRolesReq, GetMyRelationsOfRolesRep>(TellRelationsOf),
};

}  // namespace
}  // namespace server
