/*
 * Enters this namespace's role, log, income, limit and leadership messages into the caller's
 * protocol rows, one Add per message.
 */
#include "protocol/ls/login.hpp"

#include "net/registry.hpp"

namespace kx::ls::protocol::login {

// Structs with a PROTOCOL_TYPE get a row; records such as CityInfo or Log have none, as they
// travel inside a message's Data.
void Register(ProtocolRows& rows) {
  rows.Add<SynRoleView>();
  rows.Add<EnterWorld>();
  rows.Add<Logout>();
  rows.Add<SynRoleInfo>();
  rows.Add<SynRoleLog>();
  rows.Add<UpdateRoleLog>();
  rows.Add<ReadRoleLog>();
  rows.Add<DelRoleLogReq>();
  rows.Add<DelRoleLogRes>();
  rows.Add<GangLogListReq>();
  rows.Add<GangLogListRes>();
  rows.Add<DelGangRoleLogReq>();
  rows.Add<DelGangRoleLogRes>();
  rows.Add<RoleDetailInfoReq>();
  rows.Add<RoleDetailInfoRes>();
  rows.Add<ClientInfo>();
  // The numbers skip 317: ClientInfo is 316, this one 318.
  rows.Add<MapDataURLReq>();
  rows.Add<MapDataURLRep>();
  rows.Add<SynRoleInfoDynamic>();
  rows.Add<TroopsMaxLimitReq>();
  rows.Add<TroopsMaxLimitRep>();
  rows.Add<LeaderMaxLimitReq>();
  rows.Add<LeaderMaxLimitRep>();
  rows.Add<StudyLeaderReq>();
  rows.Add<StudyLeaderRep>();
  rows.Add<LogicRedSignReq>();
  rows.Add<LogicRedSignRes>();
  rows.Add<LogicSyncReq>();
}

}  // namespace kx::ls::protocol::login
