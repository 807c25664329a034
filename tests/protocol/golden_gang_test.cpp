#include "tests/protocol/golden.hpp"

#include "protocol/ls/chat.hpp"
#include "protocol/ls/gang.hpp"
#include "protocol/ls/prizepool.hpp"
#include "protocol/ls/relation.hpp"

namespace kx::ls::protocol {
namespace {

List<int64_t> Ids(int64_t count) {
  List<int64_t> ids;
  for (int64_t id = 1; id <= count; ++id) ids.Add(id);
  return ids;
}

TEST(GoldenGang, JoiningAndLeaving) {
  using namespace gang;
  Golden(PlayerApplyGangsReq::Data{}, "");
  Golden(BattleFieldCreateGangInfoReq::Data{}, "");
  Golden(BattlefieldAllGangsReq::Data{}, "00");
  Golden(GangRecommendRes::Data{}, "00  00 00 00 00");
  Golden(BattlefieldJoinGangApplyReq::Data{5}, "00*7 05");
  Golden(BattlefieldApproveGangReq::Data{.targetId = 7, .operationCode = 0, .gangId = 5}, "00*7 07  00*4  00*7 05");
  Golden(LogicJoinGangApply::Data{}, "01");
  Golden(GangApplyHandle::Data{}, "00*16  01");
  Golden(BattlefieldQuitGangReq::Data{}, "");
  Golden(BattlefieldKickOffGangReq::Data{9}, "00*7 09");
  Golden(BattlefieldQuitGangRes::Data{}, "00 00 00 00");
}

TEST(GoldenGang, InformationAndRanks) {
  using namespace gang;
  Golden(GangInfoReq::Data{}, "");
  Golden(MyGangInfoReq::Data{}, "");
  Golden(UpdateGangInfoReq::Data{}, "");
  Golden(GangInfoRankReq::Data{}, "");
  Golden(GangAndRoleRankInfoReq::Data{}, "");
  Golden(ChangeGangMemberDuty::Data{1, 2, {2}}, "00*7 01  00*7 02  02");
  Golden(SetGangAfficheReq::Data{1, ""}, "00*7 01  00");
  Golden(MyGangInfoRes::Data{.avaliableBadgeId = {"a", "b", ""}, .badgeId = "c"},
         "00*8 00 00*12 00 00*20 00 00*8  00  03 02 61 00 02 62 00 00  02 63 00");
  Golden(ChangeDutyPrivilegeReq::Data{}, "00*8  00*4  00");
  Golden(GangRank{}, "00*91");
  Golden(GangInfoRankRes::Data{}, "00  00*91");
  Golden(GangAndRoleRank{}, "00*27");
  Golden(GangRankRes::Data{}, "00  00  00 00 00 00");
}

TEST(GoldenGang, Relations) {
  using namespace gang;
  Golden(SynGangRelationship::Data{.gangId = -1}, "FF*8  00 00 00");
  Golden(NotifyGangRelationshipChange::Data{1, 2, 3}, "00*7 01  00*7 02  00 00 00 03");
  Golden(AgreeGangRelationshipChange::Data{}, "01  00*20");

  using namespace relation;
  Golden(SynRelationship::Data{}, "00 00 00 00");
  Golden(ReqAddRelation::Data{2, "ab"}, "00 00 00 02  04 61 00 62 00");
  Golden(GetMyRelationsOfRolesRep::Data{{{1, 2}}}, "01  00*7 01  00 00 00 02");
  EXPECT_THAT(Hex(GetMyRelationsOfRolesReq::Data{Ids(63)}), testing::StartsWith("3F"));
  EXPECT_THAT(Hex(GetMyRelationsOfRolesReq::Data{Ids(64)}), testing::StartsWith("8040"));
}

TEST(GoldenGang, ReinforcementsBootyAndNews) {
  using namespace gang;
  Golden(CLManageReinforceListReq::Data{}, "");
  Golden(PBReinforceItem{}, "00*17");
  Golden(SelReinforceItem{}, "00*29");
  Golden(ModReinforceItem{}, "00*8");
  Golden(BootyApplyReq::Data{}, "00*8  00  01");
  Golden(BootyApply{}, "00*18  01");
  Golden(CLBattleUpdateInfo::Data{}, "");
  Golden(LCNewBattleUpdateInfo::Data{}, "");
  Golden(PBGangEffectUpdate{}, "00*4  01");
  Golden(PBEquipUpdate{}, "00*4  01");
  Golden(PBPolicyUpdate{}, "00*5");
  Golden(PBOfficerUpdate{}, "00*9");
  Golden(LCBattleUpdateInfo::Data{}, "00*20");
}

TEST(GoldenGang, PrizesAndChat) {
  using namespace prizepool;
  Golden(PrizePoolInfoRes::Data{}, "00*8  00  00*24");
  Golden(PhaseInfo{}, "00*32");

  using namespace chat;
  Golden(CLSendMessage::Data{}, "00*8  00*4  00*4  00  FF*8  00 00  00*8  00*8  00*4  00  00*4");
  Golden(LCRecvMessage::Data{}, "00");
  Golden(NotifyYourGangChatUrlChanged::Data{}, "00*10");
}

}  // namespace
}  // namespace kx::ls::protocol
