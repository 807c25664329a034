/*
 * Pins the bytes of the lobby's login, account and battle messages, with the defaults that their
 * empty records carry. Beside the byte rows it checks a rule on the login reply, the size of two
 * larger records and how a flag is read.
 */
#include "protocol/lobby/accountBind.hpp"
#include "protocol/lobby/battle.hpp"
#include "protocol/lobby/login.hpp"
#include "tests/protocol/golden.hpp"

namespace kx::lobby::protocol {
namespace {

TEST(GoldenLobbyLogin, Login) {
  using namespace login;
  ExpectGolden({
      {AllMapVersionReq::Data{}, ""},
      {MapUrl{"a", 1}, "02 6100 0000000000000001", "(a,1)"},
      {LobbyDailySignReq::Data{}, "0000000000000000 00 01"},
      {LobbyDailySignRes::Data{}, "01 00000000"},
      {accountBind::LobbySelectAccountInfoReq::Data{1, 2, 3, "a"}, "0000000000000001 00000002 00000003 02 6100"},
      {accountBind::BindAccount{}, "00 00 00000000 00000000 00000000 00 01 00"},
      {accountBind::LobbyBrakmorBindGameRep::Data{}, ""},
  });

  LobbyLoginRep::Data role;
  EXPECT_TRUE(role.canReceiveAchievement && role.isCheckServer && role.isGM);
  // With this flag off, isViewVip decides: left at its default the VIP mark is hidden, set to 1 it
  // is shown.
  role.isCheckServer = false;
  EXPECT_TRUE(role.IsHideVip());
  role.isViewVip = 1;
  EXPECT_FALSE(role.IsHideVip());
}

// The invite has the target before the room, the kick has the room before the target. Both are
// 64-bit numbers, so a swap would still decode without an error.
TEST(GoldenLobbyLogin, Battle) {
  using namespace battle;
  ExpectGolden({
      {ShowBattlecopyListReq::Data{7, "a"}, "00000007 02 6100"},
      {ChooseBattleTypeReq::Data{2, 1, "a"}, "00000002 0000000000000001 02 6100"},
      {LobbyBattlecopyBean{},
       "00000000 00000000 00 00 00000000 00 00000000 00000000 0000000000000000 00000000"
       "0000000000000000 0000000000000000 0000000000000000"},
      {BattlefieldHistoryCard{}, "00000000 00000000 00000000 01 00000000"},
      {LobbyRecordInfo{1, 2}, "00000001 00000002"},
      {LobbyJoinRoomRep::Data{1, 2, 3, 4}, "0000000000000001 00000002 00000003 00000004"},
      {LobbyRoomInviteReq::Data{1, "", 2, 3, 4}, "0000000000000001 00 0000000000000002 0000000000000003 00000004"},
      {LobbyKickRoomReq::Data{.roleId = 1, .roomId = 3, .targetRoleId = 2, .battlePrototypeId = 4},
       "0000000000000001 00 0000000000000003 0000000000000002 00000004"},
      {VersionNotice{}, "0000000000000000 00000000 00 00 01 0000000000000000 00000000 0000000000000000 00 00000000"},
  });
  // The same bytes as in the row above: 35 up to the line break and three numbers of 8 after it.
  EXPECT_EQ(WireSize<LobbyBattlecopyBean>(), 59u);
  EXPECT_FALSE(Decode<LobbyCheckBattleIsNewestRep::Data>(Hex("02")).isNewest);

  // The lobby tells of an ended battle as the battle does, and of the army and the state of the reward besides.
  EXPECT_EQ(WireSize<LobbyBattlefieldHistoryDetailRes::Data>(), 403 + 4 * 4 + 1u);
}

}  // namespace
}  // namespace kx::lobby::protocol
