/*
 * Pins the bytes of the lobby's messages by subject, from roles and officers to the shop and
 * pushes. Most rows are requests, whose expected bytes are put together from a shared prefix for
 * role and session and the fields that follow it, or default replies, which are runs of zeros
 * broken by the defaults that are not zero. Numbers have a fixed width, so a run's length stands
 * for the total width of the fields in it. A field that is added, widened or moved has to be
 * followed here by hand.
 */
#include "protocol/lobby/chat.hpp"
#include "protocol/lobby/cluster.hpp"
#include "protocol/lobby/drill.hpp"
#include "protocol/lobby/gang.hpp"
#include "protocol/lobby/mission.hpp"
#include "protocol/lobby/officer.hpp"
#include "protocol/lobby/policy.hpp"
#include "protocol/lobby/push.hpp"
#include "protocol/lobby/role.hpp"
#include "protocol/lobby/shop.hpp"
#include "protocol/lobby/social.hpp"
#include "protocol/lobby/tournament.hpp"
#include "tests/protocol/golden.hpp"

namespace kx::lobby::protocol {
namespace {

// Requests begin with the role and the session.
const std::string ROLE5 = "0000000000000005 00";
// The session "1" is one UTF-16 character, so its length is 2 bytes and its text 31 00.
const std::string ROLE5_1 = "0000000000000005 02 3100";

// Two hex digits make one byte, so Zeros(8) is the same as one 64-bit zero.
std::string Zeros(size_t bytes) { return std::string(2 * bytes, '0'); }

// The head list row also pins the hash: 5 * 31 plus the code of '1', as a text of one character
// hashes to that character.
TEST(Golden, LobbyRole) {
  ExpectGolden({
      {role::LobbyRoleHeadListReq::Data{5, "1"}, ROLE5_1, "(5,1)", 5 * 31 + '1'},
      {role::LobbyGetRoleIdReq::Data{.userId = 7}, "0000000000000007 00 00 00 00 01 00"},
      {role::LobbySaveNameReq::Data{.roleId = 9, .sessionId = "1", .name = "ab"},
       "0000000000000009 02 3100 04 61006200" + Zeros(16)},
      {role::LobbyRandNameReq::Data{}, Zeros(9)},
      {role::LobbySaveLanguageReq::Data{5, "", "en"}, ROLE5 + "04 65006E00"},
      {role::LobbyAchievementCategorizedRep::Data{.category = 1},
       "00000001 00 00000000 00000000 01 00000000 00000000 01 00000000"},
      {role::ActivityData{1, 2}, "00000001 00000002 00"},
      {role::LobbyRoleActivityListRep::Data{{}, 1, 2}, "00 0000000000000001 0000000000000002"},
      {role::LobbyRedSignResBean{}, "00"},
      {role::LobbyRoleFreeLimitOrDiscountRep::Data{}, Zeros(8)},
      // All eight pages are there, also when they are empty.
      {role::LobbyActivityPageInfoRes::Data{}, Zeros(5 + 17 + 17 + 1 + 8 + 1 + 1 + 16)},
  });
}

// The second field of MissionData takes a single byte while its neighbours take four. The request
// ends in a flag that is true unless it is set otherwise.
TEST(Golden, LobbyMission) {
  ExpectGolden({
      {mission::MissionData{1, 2, 3, 4, 5}, "00000001 02 00000003 00000004 00000005"},
      {mission::SubmitMissionReq::Data{5, "", 7}, ROLE5 + "00000007 01"},
  });
}

// Goods are keyed by number, and the key 0x1000000 + 1 in the exchange reply is a medal's, which
// goes out unchanged as 01000001. The factor 1.5 is a float, written by its bits as 3FC00000.
TEST(Golden, LobbyOfficer) {
  ExpectGolden({
      {officer::LobbyOfficerDetail{.officerId = 1, .prototypeId = 2},
       "00000001 00000002" + Zeros(28) + "00 00 00000000"},
      {officer::LobbySyncOfficerRep::Data{}, Zeros(42)},
      {officer::LobbySaveActiveBattleOfficerReq::Data{5, "", {}, 3}, ROLE5 + "00 00000003"},
      {officer::LobbyOfficerRep::Data{}, "00 00"},
      {officer::LobbyBuyOfficerReq::Data{5, "1", 2, 7}, ROLE5_1 + "00000002 00000007"},
      {officer::OfficerResult{1, 2}, "0000000000000001 00000002"},
      {officer::LobbyOfficerRecruitReq::Data{5, "", 0, 1}, ROLE5 + "00000000 00000001"},
      {officer::LobbyOfficerEnhanceViewRep::Data{.expCostGoldFactor = 1.5}, Zeros(13) + "3FC00000"},
      {officer::LobbyOfficerEnhanceRep::Data{}, Zeros(51)},
      {officer::LobbyOfficerUseEquipReq::Data{5, "1", {{1, 7}}, 9}, ROLE5_1 + "01 00000001 00000007 00000009"},
      {officer::OfficerBagBean{13, 2}, "0000000D 00000002" + Zeros(8)},
      {officer::LobbyBagListRep::Data{}, "00 00"},
      {officer::LobbyExchangeGoodsRep::Data{.money = 100, .goods = {{0x1000000 + 1, 1}}},
       "00000064" + Zeros(12) + "01 01000001 00000001 00"},
      {officer::OfficerExchangeBean{1, 2, 3, 4, 5, 6}, "00000001 00000002 00000003 00000004 00000005 00000006 01"},
      {officer::LobbyOfficerExchangeListRep::Data{{}, 1, 2, 3}, "00 00000001 00000002 00000003"},
      {officer::LobbyOfficerDecReq::Data{5, "1", {3, 4}}, ROLE5_1 + "02 00000003 00000004"},
  });
}

// The tree reply holds two maps with values of different kinds: the level 2 goes out as an
// integer, while 1500 is a float and becomes 44BB8000.
TEST(Golden, LobbyPolicy) {
  ExpectGolden({
      {policy::LobbyLearnPolicyReq::Data{5, "", 7}, ROLE5 + "00000007"},
      {policy::LobbyShowPolicyTreeRep::Data{{{7, 2}}, {{13, 1500}}}, "01 00000007 00000002 01 0000000D 44BB8000"},
      {policy::LobbySaveActivePolicyReq::Data{5, "", {3, 5}, 2}, ROLE5 + "02 00000003 00000005 00000002"},
  });
}

// The time 60000 is a 64-bit number, EA60 in hex, and the state after it takes four bytes, with
// Drilling as 2.
TEST(Golden, LobbyDrill) {
  ExpectGolden({
      {drill::DrillInfo{2, 60000, drill::DrillInfo::Drilling}, "00000002 000000000000EA60 00000002 00"},
      {drill::DrillOfficer{7, 1001, 350}, "00000007 000003E9 0000015E"},
      {drill::LobbyDrillSetOfficerReq::Data{5, "", 2, {7, 9}}, ROLE5 + "00000002 02 00000007 00000009"},
      {drill::LobbyDrillRewardRes::Data{}, Zeros(16) + "01"},
  });
}

// Not every request here starts with the role: the apply strategy and the reinforce info put the
// session first, so the shared prefix does not fit them. A duty takes one byte, with Official as
// 03.
TEST(Golden, LobbyGang) {
  ExpectGolden({
      {gang::LobbyGangApprovalInfoReq::Data{5}, ROLE5},
      {gang::LobbyGangSetApplyStrategy::Data{"", 5, 1, 2}, "00 0000000000000005 00000001 00000002"},
      {gang::LobbyGangRankReq::Data{5, "", "ab", 0}, ROLE5 + "04 61006200 00000000"},
      {gang::LobbyGangMember{}, Zeros(27) + "01" + Zeros(16)},
      {gang::LobbyApplyJoinGangRep::Data{7, 1}, "0000000000000007 00000001"},
      {gang::LobbyChangeMemberDutyReq::Data{5, "", 1, 2, {GangDuty::Official}},
       ROLE5 + "0000000000000001 0000000000000002 03"},
      {gang::SinglePrivilegeBean{1, 0, "a", "b"}, "00000001 00000000 02 6100 02 6200"},
      {gang::CBReinforceInfoReq::Data{"1", 5, 7}, "02 3100 0000000000000005 00000007"},
  });
}

// Giving the role alone leaves the other fields at their defaults, which go out as 0, 1 and 100
// (64 in hex).
TEST(Golden, LobbyTournament) {
  ExpectGolden({
      {tournament::TournamentGangScoreRankInfoReq::Data{5}, ROLE5 + "00000000 00000001 00000064"},
  });
}

// A friend's resume takes 28 bytes and ends in a flag that is true by default. In the friend reply
// it follows its map key, so role 7 appears twice, once as key and once as the first field, with
// 19 zero bytes and the 01 making up the rest.
TEST(Golden, LobbySocial) {
  ExpectGolden({
      {social::LobbyFriendListReq::Data{5}, ROLE5},
      {social::LobbyFriendResume{}, Zeros(27) + "01"},
      {social::Contact{}, Zeros(10) + "01 00000000"},
      {social::LobbyFriendRes::Data{0, 3, {{7, {.roleId = 7}}}},
       "00000000 00000003 01 0000000000000007 0000000000000007" + Zeros(19) + "01"},
      {social::LobbyHandleAddFriendReq::Data{5}, ROLE5 + "01" + Zeros(8)},
      {social::LobbyMail{}, Zeros(26) + "01 01"},
      {social::LobbyMailListReq::Data{5, "", {3, 9}}, ROLE5 + "02 00000003 00000009"},
      {social::LobbyTakeAppendixRes::Data{0, {{2, {{13, 500}}}}}, "00000000 01 00000002 01 0000000D 000001F4"},
      {social::LobbySendGangMailReq::Data{}, Zeros(11) + "01"},
  });
}

// The invite's answer is true by default, so a refusal has to be passed explicitly, as in the
// second row. The role search takes a list of roles between its text and its flag, and an empty
// list still takes one byte.
TEST(Golden, LobbyChat) {
  ExpectGolden({
      {chat::LobbySendBirdHandleInviteReq::Data{}, Zeros(17) + "01"},
      {chat::LobbySendBirdHandleInviteReq::Data{5, "", 42, false}, ROLE5 + "000000000000002A 00"},
      {chat::LobbySendBirdSearchRoleReq::Data{5, "", "", {7, 9}}, ROLE5 + "00 02 0000000000000007 0000000000000009 00"},
      {chat::LobbySendBirdSearchRoleReq::Data{5, "", "", {}, true}, ROLE5 + "00 00 01"},
      {chat::LobbySendBirdSearchRoleRep::Data{}, "00 00"},
      {chat::LobbySynGangChatMsgRep::Data{{{}}}, "01" + Zeros(15)},
      {chat::LobbyReduceMyHornReq::Data{5, "ab"}, "0000000000000005 04 61006200"},
  });
}

// The default NCResponse starts with 01, so a response that nobody filled in already has its first
// flag set.
TEST(Golden, LobbyCluster) {
  ExpectGolden({
      {cluster::NCResponse::Data{}, "01" + Zeros(6)},
      {cluster::BBAddDirtyFlags::Data{}, Zeros(10)},
      {cluster::BBAddDirtyFlags::Data{5, {7}, true}, "0000000000000005 01 00000007 01"},
      {cluster::BBTick::Data{"ab"}, "04 61006200"},
  });
}

TEST(Golden, LobbyShop) {
  ExpectGolden({
      {shop::LobbyShopListReq::Data{5}, ROLE5},
      {shop::LobbyShopListRep::Data{}, "00"},
      {shop::RoleGiftInfoBean{1, 2}, "00000001 0000000000000002"},
  });
}

// The last byte of the reply is a flag that starts as true, although the row does not name it.
TEST(Golden, LobbyPush) {
  ExpectGolden({
      {push::LobbyPushReplyReq::Data{1, "ab", 2}, "0000000000000001 04 61006200 0000000000000002 01"},
      {push::LobbyPushSetting{7, false}, "00000007 00"},
  });
}

}  // namespace
}  // namespace kx::lobby::protocol
