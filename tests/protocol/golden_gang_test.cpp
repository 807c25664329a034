/*
 * Pins the bytes of the gang, relation, prize pool and chat messages under the ls namespace,
 * mostly for default records, so that a new field or a changed default breaks a row. In the
 * expected text a byte may carry a repeat count: 00*7 05 is seven zero bytes and a 05, which is
 * the 64-bit number 5. An empty string means that the message has no body at all.
 */
#include "net/reflection.hpp"
#include "protocol/ls/chat.hpp"
#include "protocol/ls/gang.hpp"
#include "protocol/ls/prizepool.hpp"
#include "protocol/ls/relation.hpp"
#include "tests/protocol/golden.hpp"

namespace kx::ls::protocol {
namespace {

// The roles are all 0, so that the rows which use them differ in nothing but the count and the
// number of zero bytes.
List<int64_t> Roles(size_t count) {
  const std::vector<int64_t> roles(count);
  return List<int64_t>(roles.begin(), roles.end());
}

// A lone 01 at the end of a default record is a flag that starts as true; it has to be set to
// false explicitly where a refusal is meant.
TEST(GoldenGang, JoiningAndLeaving) {
  using namespace gang;
  ExpectGolden({
      {PlayerApplyGangsReq::Data{}, ""},
      {BattleFieldCreateGangInfoReq::Data{}, ""},
      {BattlefieldAllGangsReq::Data{}, "00"},
      {GangRecommendRes::Data{}, "00  00 00 00 00"},
      {BattlefieldJoinGangApplyReq::Data{5}, "00*7 05"},
      {BattlefieldApproveGangReq::Data{.targetId = 7, .operationCode = 0, .gangId = 5}, "00*7 07  00*4  00*7 05"},
      {LogicJoinGangApply::Data{}, "01"},
      {GangApplyHandle::Data{}, "00*16  01"},
      {BattlefieldQuitGangReq::Data{}, ""},
      {BattlefieldKickOffGangReq::Data{9}, "00*7 09"},
      {BattlefieldQuitGangRes::Data{}, "00 00 00 00"},
  });
}

TEST(GoldenGang, InformationAndRanks) {
  using namespace gang;
  ExpectGolden({
      {GangInfoReq::Data{}, ""},
      {MyGangInfoReq::Data{}, ""},
      {UpdateGangInfoReq::Data{}, ""},
      {GangInfoRankReq::Data{}, ""},
      {GangAndRoleRankInfoReq::Data{}, ""},
      {ChangeGangMemberDuty::Data{1, 2, {2}}, "00*7 01  00*7 02  02"},
      {SetGangAfficheReq::Data{1, ""}, "00*7 01  00"},
      {MyGangInfoRes::Data{.avaliableBadgeId = {"a", "b", ""}, .badgeId = "c"},
       "00*8 00 00*12 00 00*20 00 00*8  00  03 02 61 00 02 62 00 00  02 63 00"},
      {ChangeDutyPrivilegeReq::Data{}, "00*8  00*4  00"},
      {GangRank{}, "00*91"},
      {GangInfoRankRes::Data{}, "00  00*91"},
      {GangAndRoleRank{}, "00*27"},
      {GangRankRes::Data{}, "00  00  00 00 00 00"},
  });
}

// A count below 64 fits into one byte, and from 64 on it takes two, the first with its top bit
// set. So 63 roles give 3F and 63 * 8 = 504 bytes, while 64 give 80 40 and 512 bytes.
TEST(GoldenGang, Relations) {
  using namespace gang;
  ExpectGolden({
      {SynGangRelationship::Data{.gangId = -1}, "FF*8  00 00 00"},
      {NotifyGangRelationshipChange::Data{1, 2, 3}, "00*7 01  00*7 02  00 00 00 03"},
      {AgreeGangRelationshipChange::Data{}, "01  00*20"},
  });

  using namespace relation;
  ExpectGolden({
      {SynRelationship::Data{}, "00 00 00 00"},
      {ReqAddRelation::Data{2, "ab"}, "00 00 00 02  04 61 00 62 00"},
      {GetMyRelationsOfRolesRep::Data{{{1, 2}}}, "01  00*7 01  00 00 00 02"},
      {GetMyRelationsOfRolesReq::Data{Roles(63)}, "3F  00*504"},
      {GetMyRelationsOfRolesReq::Data{Roles(64)}, "80 40  00*512"},
  });
}

// With == the two zeros would be equal. Equals tells them apart because their sign bits differ.
TEST(GoldenGang, DistancesAreComparedByTheirBits) {
  const gang::LogicGangRecommendBean near{.distance = 0.0f};
  gang::LogicGangRecommendBean other = near;
  EXPECT_TRUE(Equals(near, other));
  other.distance = -0.0f;
  EXPECT_FALSE(Equals(near, other));
}

TEST(GoldenGang, ReinforcementsBootyAndNews) {
  using namespace gang;
  ExpectGolden({
      {CLManageReinforceListReq::Data{}, ""},
      {PBReinforceItem{}, "00*17"},
      {SelReinforceItem{}, "00*29"},
      {ModReinforceItem{}, "00*8"},
      {BootyApplyReq::Data{}, "00*8  00  01"},
      {BootyApply{}, "00*18  01"},
      {CLBattleUpdateInfo::Data{}, ""},
      {LCNewBattleUpdateInfo::Data{}, ""},
      {PBGangEffectUpdate{}, "00*4  01"},
      {PBEquipUpdate{}, "00*4  01"},
      {PBPolicyUpdate{}, "00*5"},
      {PBOfficerUpdate{}, "00*9"},
      {LCBattleUpdateInfo::Data{}, "00*20"},
  });
}

// The run of FF*8 in the default CLSendMessage is a 64-bit field that starts at -1, unlike the
// numbers around it.
TEST(GoldenGang, PrizesAndChat) {
  using namespace prizepool;
  ExpectGolden({
      {PrizePoolInfoRes::Data{}, "00*8  00  00*24"},
      {PhaseInfo{}, "00*32"},
  });

  using namespace chat;
  ExpectGolden({
      {CLSendMessage::Data{}, "00*8  00*4  00*4  00  FF*8  00 00  00*8  00*8  00*4  00  00*4"},
      {LCRecvMessage::Data{}, "00"},
      {NotifyYourGangChatUrlChanged::Data{}, "00*10"},
  });
}

}  // namespace
}  // namespace kx::ls::protocol
