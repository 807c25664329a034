/*
 * Fills the caller's table with the alliance messages, which cover diplomacy, membership, ranks,
 * booty and reinforcements. A row is named by its type alone, while the id and the fields stay in
 * the struct. Structs without a PROTOCOL_TYPE, such as GangRank or PBReinforceItem, have no row
 * and travel inside the messages that hold them. The messages marked unused are registered beside
 * those in use.
 */
#include "protocol/ls/gang.hpp"

#include "net/registry.hpp"

namespace kx::ls::protocol::gang {

// Rows stand in ascending order of PROTOCOL_TYPE, from Id(11, 823) to Id(11, 934), so the list can
// be checked against the header from top to bottom.
void Register(ProtocolRows& rows) {
  rows.Add<GangRelationshipInfoReq>();
  rows.Add<GangRelationshipInfoRes>();
  rows.Add<ChangeGangRelationshipReq>();
  rows.Add<NotifyGangRelationshipChange>();
  rows.Add<AgreeGangRelationshipChange>();
  rows.Add<SynGangRelationship>();
  rows.Add<CreateGangReq>();
  rows.Add<CreateGangRes>();
  rows.Add<GangRankRes>();
  rows.Add<JoinGangReq>();
  rows.Add<JoinGangRes>();
  rows.Add<GangInfoReq>();
  rows.Add<DisbandGangReq>();
  rows.Add<DisbandGangRes>();
  rows.Add<KickGangMemberReq>();
  rows.Add<RoleBeKickedRes>();
  rows.Add<ChangeGangMemberDuty>();
  rows.Add<GangDonateReq>();
  rows.Add<GangApplyHandle>();
  rows.Add<SetGangAfficheReq>();
  rows.Add<MyGangInfoReq>();
  rows.Add<MyGangInfoRes>();
  rows.Add<GangApprovalInfoReq>();
  rows.Add<GangApprovalInfoRes>();
  rows.Add<GangInfoRankReq>();
  rows.Add<GangInfoRankRes>();
  rows.Add<AgreeGangRelationshipChangeRes>();
  rows.Add<QuitGangReq>();
  rows.Add<QuitGangRes>();
  rows.Add<CreateGangCityReq>();
  rows.Add<CreateGangCityRes>();
  rows.Add<CreateGangMiracleReq>();
  rows.Add<CreateGangMiracleRes>();
  rows.Add<GangPrivilegeInfoReq>();
  rows.Add<GangPrivilegeInfoRes>();
  rows.Add<ReturnCityAndMiracleToRoleReq>();
  rows.Add<AbandonCityAndMiracleToNpcReq>();
  rows.Add<GangAndRoleRankInfoReq>();
  rows.Add<GangAndRoleRankInfoRes>();
  rows.Add<BootyApplyInfoReq>();
  rows.Add<BootyApplyInfoRes>();
  rows.Add<BootyApplyReq>();
  rows.Add<ChangeBadgeReq>();
  rows.Add<ChangeBadgeRep>();
  rows.Add<ChangeDutyPrivilegeReq>();
  rows.Add<ChangeDutyPrivilegeRep>();
  rows.Add<CLReinforceListReq>();
  rows.Add<LCReinforceListRes>();
  rows.Add<CLReinforceModifyReq>();
  rows.Add<LCReinforceModifyRes>();
  rows.Add<CLManageReinforceListReq>();
  rows.Add<LCManageReinforceListRes>();
  rows.Add<CLReinforceReq>();
  rows.Add<LCReinforceRes>();
  rows.Add<CLBattleUpdateInfo>();
  rows.Add<LCBattleUpdateInfo>();
  rows.Add<LCNewBattleUpdateInfo>();
  rows.Add<GangRecommendReq>();
  // LogicGangRecommendBean is the line type of this answer, of PlayerApplyGangsRes and of
  // BattlefieldAllGangsRes, so a changed field there alters three messages.
  rows.Add<GangRecommendRes>();
  rows.Add<PlayerApplyGangsReq>();
  rows.Add<PlayerApplyGangsRes>();
  rows.Add<BattlefieldAllGangsReq>();
  rows.Add<BattlefieldAllGangsRes>();
  rows.Add<LogicPlayerCreateGangReq>();
  rows.Add<BattlefieldJoinGangApplyReq>();
  rows.Add<BattlefieldJoinGangApplyRes>();
  rows.Add<BattlefieldApproveGangReq>();
  rows.Add<BattlefiedlApproveGangRes>();
  rows.Add<BattlefieldKickOffGangReq>();
  rows.Add<BattlefieldKickOffGangRes>();
  // The request has number 907 and this answer 914, so the order by id keeps the pair apart.
  rows.Add<LogicPlayerCreateGangRes>();
  rows.Add<BattlefieldQuitGangReq>();
  rows.Add<BattlefieldQuitGangRes>();
  rows.Add<BattlefieldGanginviteReq>();
  rows.Add<BattlefieldGanginviteRes>();
  // Unlike CLReinforceListReq, this request also names the battle, in sceneId; the answers to both
  // list their options as PBReinforceItem.
  rows.Add<ReinforceListReq>();
  rows.Add<ReinforceListRep>();
  rows.Add<ReinforceModifyReq>();
  rows.Add<ReinforceModifyRep>();
  rows.Add<BattleFieldCreateGangInfoReq>();
  rows.Add<BattleFieldCreateGangInfoRes>();
  rows.Add<LogicJoinGangApply>();
  rows.Add<UpdateGangInfoReq>();
  rows.Add<UpdateGangInfoRep>();
  rows.Add<ShowBattleRoleInfoReq>();
  rows.Add<ShowbattleRoleInfoRep>();
}

}  // namespace kx::ls::protocol::gang
