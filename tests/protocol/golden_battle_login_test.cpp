/*
 * Pins the wire form of records about login, roles, battles, officers, missions and policies, then
 * checks rules that some of them compute. ExpectGolden compares bytes, and in some cases text form
 * and hash as well. Large records are checked by WireSize alone, which notices a field added, lost
 * or changed in width but not two fields of equal width that changed places. The later tests call
 * methods of the records directly, without encoding them.
 */
#include "net/wire.hpp"
#include "protocol/ls/battlearrange.hpp"
#include "protocol/ls/battlefield.hpp"
#include "protocol/ls/common.hpp"
#include "protocol/ls/login.hpp"
#include "protocol/ls/mission.hpp"
#include "protocol/ls/officer.hpp"
#include "protocol/ls/policy.hpp"
#include "protocol/ls/role.hpp"
#include "tests/protocol/golden.hpp"

namespace kx::ls::protocol {
namespace {

TEST(GoldenBattleLogin, Login) {
  using namespace login;
  // Nested values are written one after another with nothing between them, so EnterWorld is simply
  // the floats 1 to 7. A text's length counts bytes, not letters: "ab" has 04. Where no text or
  // hash is given, ExpectGolden doesn't compare it.
  ExpectGolden({
      {EnterWorld::Data{{{1, 2}, 3, {4, 5}, {6, 7}}}, "3F800000 40000000 40400000 40800000 40A00000 40C00000 40E00000"},
      {MapDataURLReq::Data{7}, "00000007"},
      {MapDataURLRep::Data{"ab"}, "04 61006200", "(ab)"},
      {MapDataURLRep::Data{}, "00", "()"},
      {LogicRedSignReq::Data{}, "", "()", 0},
      {LogicRedSignRes::Data{{{2, true}}}, "01 00000002 01"},
      {DelRoleLogReq::Data{{5, 9}}, "02 00000005 00000009"},
      {GangLogListReq::Data{1, 5}, "0000000000000001 00000005", "(1,5)"},
      {ResInfo{5, 0, 9}, "00000005 00000000 00000009", "(5,0,9)"},
      {OutputInfo{"a", -1, {1, 2}}, "02 6100 FFFFFFFF 3F800000 40000000", "(a,-1,(1,2))"},
      {Log{}, "00000000 00 00 01 00000000 00"},
  });
  EXPECT_EQ(WireSize<LeaderMaxLimitRep::Data>(), 4 * 4 + 5 * 4 + 8 + 1u);  // the money alone is a double
  // A flag is true for 01, but 02 reads as false, so not every byte other than zero counts as
  // true.
  EXPECT_FALSE(Decode<LogicRedSignRes::Data>(Hex("01 00000002 02")).sign.At(2));
  // The same bytes as the empty Log above without the last one, which is the count of the
  // parameters. Even an empty list must be sent.
  EXPECT_THROW(Decode<Log>(Hex("00000000 00 00 01 00000000")), MarshalException) << "no parameters";
}

TEST(GoldenBattleLogin, Role) {
  using namespace role;
  // The ip "h:1" has three letters and so a length of 06. The gangId of -1 is eight bytes of FF,
  // which shows its width.
  ExpectGolden({
      {LogicOfficerReq::Data{258}, "0000000000000102"},
      {LogicOfficerModifyReq::Data{1, {4, 7}}, "0000000000000001 02 00000004 00000007"},
      {LogicOfficerRep::Data{{{3, 2, 10, true}}}, "01 00000003 00000002 0000000A 01"},
      {LogicOfficerRep::Data{{{3, 2, 10, false}}}, "01 00000003 00000002 0000000A 00"},
      {NotifyChangeNameReq::Data{}, ""},
      {EnterBattleFromLobbyReq::Data{.gangId = -1, .ip = "h:1"},
       "00 00000000 0000000000000000 FFFFFFFFFFFFFFFF 00 00 00000000 00000000 06 68003A003100"
       "0000000000000000 00 00000000 00 00000000 00 00 00000000 00000000"},
      {common::RequestRes::Data{7, 0}, "00000007 00000000 00 00"},
  });
}

TEST(GoldenBattleLogin, Arrangement) {
  using namespace battlearrange;
  // Equal-looking numbers differ in width: in LogicDipRelationDelReadBean 1 and 2 take four bytes
  // and 3 takes eight. PersonalBattlefieldLogReq is true unless told otherwise; 1231 and 1237 are
  // the hashes Java gives to true and false.
  ExpectGolden({
      {LogicDipRelationChangeReq::Data{1, 2, 3}, "0000000000000001 0000000000000002 00000003"},
      {LogicDipSituationReq::Data{}, ""},
      {LogicDipSituationRep::Data{}, "01 00 00"},
      {LogicDipRelationDelReadBean{1, 2, 3}, "00000001 00000002 0000000000000003", "(1,2,3)"},
      {LogicGangMembersReq::Data{}, "0000000000000000"},
      {LogicGangRankInfo{.resultScore = 1, .battleNum = 2},
       "0000000000000000 00000000 00000000 00 00 00000000 0000000000000000 00000000 0000000000000000 00000000 00000000"
       "00000001 00 00000000 00000000 00000002 00000000 00000000 00000000 00000000"},
      {LogicRankRep::Data{5, 2, 0, 60000}, "00000005 00000002 0000000000000000 000000000000EA60"},
      {PersonalBattlefieldLogReq::Data{}, "01", "(True)", 1231},
      {PersonalBattlefieldLogReq::Data{false}, "00", "(False)", 1237},
      {PersonalBattlefieldLogRes::Data{}, "00"},
      {StartTeachBattleRes::Data{}, "00000000", "(0)"},
      {BattlefiledVictoryConditionsRes::Data{1, 2}, "00000001 0000000000000002"},
  });
  // Flags outside a map follow the same rule: 02 is not true.
  EXPECT_FALSE(Decode<LogicDipHaveNew::Data>(Hex("02")).haveNew);
  // The count byte is there even for an empty map, so one entry adds just its key and value of
  // eight bytes each.
  EXPECT_EQ(WireSize(LogicGangMembersRep::Data{.offLineTimes = {{1, 2}}}), WireSize<LogicGangMembersRep::Data>() + 16);
}

TEST(GoldenBattleLogin, Battlefield) {
  using namespace battlefield;
  // Reward::S goes out as 6, so renumbering that constant would change the wire form.
  ExpectGolden({
      {DeclareWinVoteReq::Data{1, 5}, "00000001 0000000000000005"},
      {QuitBattlefieldReq::Data{1}, "00000001"},
      {Reward{Reward::S}, "00000006 00000000 00000000 00000000 00000000 00"},
      {GangVPointDetail{}, "00 00 00000000 00000000 00000000 00 00000000 00000000 00000000"},
  });
  EXPECT_EQ(WireSize<BattlefiledDayRewardRes::Data>(), 41u);
  EXPECT_EQ(WireSize<DeclareWinInfoRep::Data>(), 103u);
  EXPECT_EQ(WireSize<NotifyCanDeclareWin::Data>(), 12u);
  EXPECT_EQ(WireSize<PrivateIncomeBlock>(), 144u);
  EXPECT_EQ(WireSize<GangIncomeBlock>(), 108u);
  EXPECT_EQ(WireSize<NotifyBattlefieldClose::Data>(), 403u);
  // Only the start is compared, as the record is over 400 bytes long. After twelve zeros comes 0.5
  // as the float 3F 00 00 00, then a zero byte, then 02 for the number of parames and 02 61 00 for
  // "a".
  EXPECT_TRUE(ToHex(Encode(NotifyBattlefieldClose::Data{.progress = 0.5, .parames = {"a", ""}}).Used())
                  .starts_with("00 00 00 00 00 00 00 00 00 00 00 00 3F 00 00 00 00 02 02 61 00 00 "));
}

TEST(GoldenBattleLogin, OfficersMissionsPolicies) {
  using namespace mission;
  using namespace officer;
  using namespace policy;
  // OfficerDistributeReq shows the two sides of a map: without entries it ends in 00, with one
  // entry in 01 followed by key and value, twelve bytes each. LogicMissionData sends its second
  // number in one byte between two of four.
  ExpectGolden({
      {OfficerListReq::Data{}, ""},
      {OfficerDistributeReq::Data{{1, 2}, {}}, "0000000000000001 00000002 00"},
      {OfficerDistributeReq::Data{{}, {{{1, 2}, {}}}},
       "0000000000000000 00000000 01 0000000000000001 00000002 0000000000000000 00000000"},
      {LogicMissionData{1, 2, 3}, "00000001 02 00000003 00000000 00000000 00000000", "(1,2,3,0,0,0)"},
      {LogicSynMissionDataRep::Data{.expRate = 1}, "00000000 00 00 00 3F800000"},
      {LogicSynMissionDataRepOld::Data{}, "00000000 00 00 00"},
      {LogicMissionCanSubmitRep::Data{}, "01"},
      {LogicMissionLevelUpNewMissionNotify::Data{}, "01"},
      {CheckPolicyItemReq::Data{}, "01 00000000"},
      {UpdatePolicyMapRep::Data{{{1, 2}}}, "01 00000001 0000000000000002"},
  });
  EXPECT_EQ(WireSize<OfficerDetail>(), 66u);
  EXPECT_EQ(WireSize<ApplyPolicyReq::Data>(), 32u);
  EXPECT_EQ(WireSize<CheckPolicyItemRep::Data>(), 13u);
}

TEST(BattleRecords, CompareByValue) {
  using battlearrange::ForeignApplyBean;
  using login::StudyCityInfo;
  // The names are compared by their letters, though each record has its own.
  EXPECT_TRUE(Equals(ForeignApplyBean{.id = 1, .name = "a"}, ForeignApplyBean{.id = 1, .name = "a"}));
  // Floats inside records compare by bits, so NaN equals NaN while 0 and -0 differ.
  EXPECT_TRUE(Equals(StudyCityInfo{.steel = NAN}, StudyCityInfo{.steel = NAN}));
  EXPECT_FALSE(Equals(StudyCityInfo{.steel = 0.0f}, StudyCityInfo{.steel = -0.0f}));
  // A list equals only itself, not another list with the same content, so two fresh logs are
  // unequal.
  EXPECT_FALSE(Equals(login::Log{}, login::Log{})) << "their parameters are two lists";
}

TEST(BattleRules, Missions) {
  // Each element holds eight missions as bits. The 4 is bit 2 of element 1, so the one mission
  // done is 8 + 2 = 10.
  mission::LogicSynMissionDataRep::Data missions{.mainMissionDoneList = {0, 4}};
  // 9 and 11 are its neighbours, 2 is the same bit in element 0, and -1, 16 and 1000 lie outside
  // the list and must simply be not done.
  for (int32_t id : {-1, 0, 2, 9, 10, 11, 16, 1000}) EXPECT_EQ(missions.IsDone(id), id == 10) << id;
}

TEST(BattleRules, BuildingsOfACity) {
  // A building belongs to the city if it is in affiliatedBuilds, is a key of terBuildIdSet or is
  // in one of the sets there. 8 counts although its own set is empty.
  const login::CityInfo city{.affiliatedBuilds = {1, 2}, .terBuildIdSet = {{5, {6, 7}}, {8, {}}}};
  for (int32_t building : {1, 2, 5, 6, 7, 8}) EXPECT_TRUE(city.Has(building)) << building;
  for (int32_t building : {0, 3, 9}) EXPECT_FALSE(city.Has(building)) << building;
}

TEST(BattleRules, EndOfAPolicy) {
  // A policy without an endTime doesn't run out.
  EXPECT_FALSE(login::PolicyInfo{}.IsOver(5000));
  // The moment of the end still belongs to the policy; one later it is over.
  EXPECT_FALSE(login::PolicyInfo{.endTime = 1000}.IsOver(1000));
  EXPECT_TRUE(login::PolicyInfo{.endTime = 1000}.IsOver(1001));
}

TEST(BattleRules, ShareOfVotes) {
  // 3 of 7 is 42.857 percent, cut to one decimal and not rounded up to 42.9.
  EXPECT_FLOAT_EQ(battlefield::DeclareWinInfoRep::Data{.totalVoterCnt = 7}.Percent(3), 42.8f);
  // With no voters there would be a division by zero, so the share is 0.
  EXPECT_EQ(battlefield::DeclareWinInfoRep::Data{}.Percent(0), 0);
}

}  // namespace
}  // namespace kx::ls::protocol
