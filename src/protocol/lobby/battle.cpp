/*
 * Adds the lobby's messages about battles, rooms, queues, rewards, the league season and
 * announcements to the caller's rows, under service 20. A request that has a reply of its own
 * stands directly before it.
 */
#include "protocol/lobby/battle.hpp"

#include "net/registry.hpp"

namespace kx::lobby::protocol::battle {

void Register(ProtocolRows& rows) {
  rows.Add<ChooseBattleTypeReq>();
  rows.Add<ChooseBattleTypeRep>();
  rows.Add<ShowBattlecopyListReq>();
  rows.Add<ShowBattlecopyListRep>();
  rows.Add<RoleDoingBattlecopyListReq>();
  rows.Add<RoleDoingBattlecopyListRep>();
  rows.Add<EnterBattlecopyReq>();
  rows.Add<EnterBattlecopyRep>();
  rows.Add<LobbyBattlefieldHistoryReq>();
  rows.Add<LobbyBattlefieldHistoryRes>();
  rows.Add<LobbyBattlefieldHistoryDetailReq>();
  rows.Add<LobbyBattlefieldHistoryDetailRes>();
  rows.Add<LobbyCreateRoomReq>();
  rows.Add<LobbyCreateRoomRep>();
  // Has no reply type of its own here; LobbyRequestRes answers it.
  rows.Add<LobbyLeaveRoomReq>();
  rows.Add<LobbyRoomInviteReq>();
  rows.Add<LobbyRoomChangeLeaderReq>();
  rows.Add<LobbyJoinRoomReq>();
  // Its number is 250, not 219 as the order suggests, because 219 belongs to LobbyRoomInfoReq.
  rows.Add<LobbyJoinRoomRep>();
  rows.Add<LobbyRoomInfoReq>();
  rows.Add<LobbyRoomInfoRep>();
  // This and the next are requests too, though their names lack Req: both carry the role and its
  // session.
  rows.Add<LobbyRoomIntoQueue>();
  rows.Add<LobbyRoomIntoBattleInstance>();
  rows.Add<LobbyKickRoomReq>();
  rows.Add<LobbySingleRoleIntoQueue>();
  rows.Add<LobbyRoleCancelQueueReq>();
  rows.Add<LobbyInitDoingBattleReq>();
  rows.Add<LobbyCollectBattlefiledRewardReq>();
  rows.Add<LobbyCollectBattlefiledRewardRes>();
  rows.Add<LobbyRoomCancelQueueReq>();
  // The numbers skip 230 here, going from 229 to 231.
  rows.Add<LobbyRoleIntoPveReq>();
  rows.Add<LobbyRoleIntoPveRep>();
  rows.Add<LobbyPolicyAndOfficerCntReq>();
  rows.Add<LobbyPolicyAndOfficerCntRep>();
  rows.Add<LobbyCheckBattleIsNewestReq>();
  rows.Add<LobbyCheckBattleIsNewestRep>();
  rows.Add<LobbyGetSeasonAndRoundReq>();
  rows.Add<LobbyGetSeasonAndRoundRep>();
  rows.Add<LobbyAnimationStarupReq>();
  rows.Add<LobbyAnimationStarupRep>();
  rows.Add<LobbyAnimationMatchOverReq>();
  rows.Add<LobbyAnimationMatchOverRep>();
  rows.Add<LobbyGainLeagueMatchRewardReq>();
  rows.Add<LobbyGainLeagueMatchRewardRep>();
  rows.Add<LobbyVersionNoticeReq>();
  rows.Add<LobbyVersionNoticeRes>();
  rows.Add<LobbyCollectVersionNoticeReq>();
  rows.Add<LobbyCollectVersionNoticeRes>();
  // Number 249; the one after it is already taken by LobbyJoinRoomRep.
  rows.Add<LB2LBUseCdKeyReq>();
}

}  // namespace kx::lobby::protocol::battle
