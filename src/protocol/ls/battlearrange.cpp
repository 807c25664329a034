/*
 * Adds the messages on ranks, diplomacy and battle progress to the caller's rows, one Add for each
 * message struct from Id(11, 5101) to Id(11, 5129).
 */
#include "protocol/ls/battlearrange.hpp"

#include "net/registry.hpp"

namespace kx::ls::protocol::battlearrange {

// Rows follow the ids without a gap. Structs without a PROTOCOL_TYPE, such as LogicGangRankInfo,
// travel inside a message's Data and get no row.
void Register(ProtocolRows& rows) {
  rows.Add<LogicGangMembersReq>();
  rows.Add<LogicGangMembersRep>();
  rows.Add<LogicAllMemberRankReq>();
  rows.Add<LogicAllMemberRankRep>();
  rows.Add<LogicGangRankReq>();
  rows.Add<LogicGangRankRep>();
  rows.Add<LogicDipSituationReq>();
  rows.Add<LogicDipSituationRep>();
  rows.Add<LogicDipRelationDel>();
  rows.Add<LogicDipRelationRead>();
  rows.Add<LogicDipRelationChangeReq>();
  rows.Add<LogicDipRelationChangeConfirmReq>();
  rows.Add<LogicDipHaveNew>();
  rows.Add<StartTeachBattleReq>();
  rows.Add<StartTeachBattleRes>();
  rows.Add<BattlefieldVictoryProgressRes>();
  rows.Add<BattlefiledVictoryConditionsReq>();
  rows.Add<BattlefiledVictoryConditionsRes>();
  rows.Add<PersonalBattlefieldLogReq>();
  rows.Add<PersonalBattlefieldLogRes>();
  rows.Add<GangBattlefieldLogReq>();
  rows.Add<GangBattlefieldLogRes>();
  rows.Add<LogicAllMemberBattleRankReq>();
  rows.Add<LogicAllMemberBattleRankRep>();
  rows.Add<LogicRankReq>();
  rows.Add<LogicRankRep>();
  // Answers LogicDipRelationChangeReq, but with id 5127 against 5111 it stands here and not beside
  // its request.
  rows.Add<LogicDipRelationChangeRes>();
  rows.Add<LogicAllMemberCityRankReq>();
  rows.Add<LogicAllMemberCityRankRep>();
}

}  // namespace kx::ls::protocol::battlearrange
