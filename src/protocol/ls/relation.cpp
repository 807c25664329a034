/*
 * Adds the rows for the diplomacy messages: the full lists, later changes to them, the asking and
 * answering between players, and the lookups.
 */
#include "protocol/ls/relation.hpp"

#include "net/registry.hpp"

namespace kx::ls::protocol::relation {

void Register(ProtocolRows& rows) {
  rows.Add<SynRelationship>();
  rows.Add<RelationChange>();
  rows.Add<ReqAddRelation>();
  rows.Add<AddRelationRes>();
  rows.Add<NotifyRelation>();
  rows.Add<ResponseRelation>();
  rows.Add<GetMyRelationsOfRolesReq>();
  rows.Add<GetMyRelationsOfRolesRep>();
  rows.Add<GetMyAllyRolesReq>();
  rows.Add<GetMyAllyRolesRep>();
}

}  // namespace kx::ls::protocol::relation
