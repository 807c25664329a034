/*
 * Adds the rows for entering a battle, choosing the officers to take along, and passing on changes
 * of technology, name and officers. BattleOfficerDetail and BattleEquitDetail travel nested in
 * AdjustBattleRep and have no rows.
 */
#include "protocol/ls/role.hpp"

#include "net/registry.hpp"

namespace kx::ls::protocol::role {

void Register(ProtocolRows& rows) {
  rows.Add<RoleOffline>();
  rows.Add<CreateRole>();
  rows.Add<CreateRoleRes>();
  rows.Add<EnterBattleFromLobbyReq>();
  rows.Add<EnterBattleFromLobbyRep>();
  rows.Add<AdjustBattleInfoReq>();
  rows.Add<AdjustBattleInfoRep>();
  rows.Add<AdjustBattleReq>();
  rows.Add<AdjustBattleRep>();
  rows.Add<SaveAdjustBattleReq>();
  rows.Add<SaveAdjustBattleRep>();
  rows.Add<NoticeTechChangeReq>();
  rows.Add<NoticeTechChangeRep>();
  rows.Add<NotifyChangeNameReq>();
  rows.Add<NotifyChangeNameRep>();
  rows.Add<LogicOfficerReq>();
  rows.Add<LogicOfficerRep>();
  rows.Add<LogicSycOfficerReq>();
  rows.Add<LogicSycOfficerRep>();
  // Unlike the requests just above, this one has no Rep registered beside it.
  rows.Add<LogicOfficerModifyReq>();
}

}  // namespace kx::ls::protocol::role
