/*
 * Adds the messages on a battle's end, its rewards and the vote on victory to the caller's rows,
 * in id order from Id(11, 1501) to Id(11, 1525).
 */
#include "protocol/ls/battlefield.hpp"

#include "net/registry.hpp"

namespace kx::ls::protocol::battlefield {

void Register(ProtocolRows& rows) {
  rows.Add<NotifyBattlefieldClose>();
  rows.Add<QuitBattlefieldReq>();
  rows.Add<QuitBattlefieldRes>();
  rows.Add<BattlefiledDayRewardReq>();
  rows.Add<BattlefiledDayRewardRes>();
  rows.Add<BattlefieldDayRewardReceiveReq>();
  rows.Add<BattlefieldDayRewardReceiveRes>();
  rows.Add<DeclareWinInfoReq>();
  rows.Add<DeclareWinInfoRep>();
  rows.Add<DeclareWinReq>();
  rows.Add<DeclareWinRep>();
  rows.Add<DeclareWinVoteReq>();
  rows.Add<DeclareWinVoteRep>();
  rows.Add<DeclareWinVoteLayoutReq>();
  rows.Add<DeclareWinVoteLayoutRep>();
  // Sent as news, so it has no request row; the pairs of request and answer resume with 1517.
  rows.Add<NotifyCanDeclareWin>();
  rows.Add<CheckMyVoteBoxStateReq>();
  rows.Add<CheckMyVoteBoxStateRep>();
  rows.Add<CheckMyFutureIncomeReq>();
  rows.Add<CheckMyFutureIncomeRep>();
  rows.Add<CheckBattlefieldRankRewardReq>();
  rows.Add<CheckBattlefieldRankRewardRep>();
  // Also without a request: 1523 carries bare head counts between two pairs.
  rows.Add<UpdateBattlefieldSimpleInfo>();
  rows.Add<BattlefieldSurrenderRewardInfoReq>();
  rows.Add<BattlefieldSurrenderRewardInfoRep>();
}

}  // namespace kx::ls::protocol::battlefield
