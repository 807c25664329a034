/*
 * Pins the bytes that common, sign-in, gate, chat and battle map records take on the wire, so that
 * a changed field order, width or default shows up as a failed row. A row holds a record, its
 * bytes in hex and, where given, its printed form and its hash. Numbers go out with the high byte
 * first, a text as its length in bytes followed by UTF-16 with the low byte first, and a list or
 * map as a count followed by its entries. Further tests compare plain sizes and feed handmade
 * bytes to the decoder.
 */
#include "protocol/auth.hpp"
#include "protocol/chat.hpp"
#include "protocol/client.hpp"
#include "protocol/common.hpp"
#include "protocol/gate.hpp"
#include "tests/protocol/golden.hpp"

namespace kx {
namespace {

using namespace chat::protocol;
using namespace client::protocol;
using namespace gate::protocol::gate;
using namespace protocol::auth;

// Hashes fold as h * 31 plus the hash of the next field, so (1,2) gives 1 * 31 + 2 = 33. A 64-bit
// -1 counts as 0, and a float counts by its bits, which is why -0.0f adds 0x80000000.
TEST(Golden, SharedRecords) {
  ExpectGolden({
      {MapObjId{1, 2}, "0000000000000001 00000002", "(1,2)", 33},
      {MapObjId{-1, 0}, "FFFFFFFFFFFFFFFF 00000000", "(-1,0)", 0},
      {Vector2D{1, -0.0f}, "3F800000 80000000", {}, static_cast<int32_t>(0x3F800000u * 31 + 0x80000000u)},
      {ViewParam{{1, 2}, 3, {4, 5}, {6, 7}}, "3F800000 40000000 40400000 40800000 40A00000 40C00000 40E00000"},
      {TransType{200}, "C8", "(200)", 200},
      {GoodsType{3}, "00000003", "(3)", 3},
      {GangFlagBean{"a", 2, 3}, "02 6100 00000002 00000003", "(a,2,3)"},
      {HttpNoResponse::Data{}, "00", "()"},
  });
  // Just the tail is pinned. It holds two numbers that default to -1, not to 0.
  EXPECT_TRUE(ToHex(Encode(RecvMessageBean{}).Used())
                  .ends_with("FF FF FF FF FF FF FF FF 00 FF FF FF FF FF FF FF FF 00 00 00 00 00 00 00 00"));
}

// The text "ab" hashes to 97 * 31 + 98 = 3105, so the first row gives (5 * 31 + 2) * 31 + 3105 =
// 7972. In the empty AuthReq the last flag defaults to true, which hashes to 1231.
TEST(Golden, SignIn) {
  ExpectGolden({
      {AccountBindAuthCheckReq::Data{5, 2, "ab"}, "00000005 00000002 04 61006200", "(5,2,ab)", 7972},
      {AccountBindAuthCheckReq::Data{5, 2, ""}, "00000005 00000002 00", "(5,2,)"},
      {AuthReq::Data{}, "00 00 00 00000000 01", "(,,,0,True)", 1231},
  });
}

TEST(Golden, Gate) {
  ExpectGolden({
      {Challenge::Data{}, "00 00000000 00000000 00000000 00"},
      {KickBattleFromLobbyReq::Data{1, 2}, "0000000000000001 00000002", "(1,2)", 33},
  });
}

TEST(Golden, Chat) {
  ExpectGolden({
      {SynPublicMsgReq::Data{1, 2}, "0000000000000001 0000000000000002", "(1,2)", 33},
      {UpdateInfo::Data{}, "0000000000000000 00 FFFFFFFFFFFFFFFF 00", "(0,,-1,)", 0},
      {SynRedPointRep::Data{}, "00 00 00000000 00"},
      {NotifyServerUpdateRoleInfoRep::Data{"a", 2, "b", 1}, "02 6100 0000000000000002 02 6200 0000000000000001",
       "(a,2,b,1)"},
  });
  EXPECT_TRUE(ToHex(Encode(SynPrivateMsgReq::Data{}).Used()).ends_with("FF FF FF FF FF FF FF FF"));
}

// A nested record is one step of the fold: (1,2) gives 33, (0,0) adds nothing, and the 5 comes
// last, hence 33 * 31 * 31 + 5.
TEST(Golden, BattleMap) {
  ExpectGolden({
      {SimpleMapObject{{1, 2}, {0, 0}, 5}, "0000000000000001 00000002 00000000 00000000 00000005", "((1,2),(0,0),5)",
       33 * 961 + 5},
      {MapObjectsStateRes::Data{{{{1, 2}, 8}}}, "01 0000000000000001 00000002 00000008"},
      {SynTerritoryInfo::Data{{{3, 42}}, {{42, 500}}, {{42, 2}}},
       "01 00000003 000000000000002A 01 000000000000002A 00000000000001F4 01 000000000000002A 00000002"},
  });
}

TEST(WireSize, BattleMap) {
  const std::pair<size_t, size_t> sizes[] = {
      {WireSize<MapObjId>(), 12},
      {WireSize<MapId>(), 8},
      {WireSize<ArmyType>(), 8},
      {WireSize<SimpleMapObject>(), 24},
      {WireSize<ExecuteListBean>(), 45},
      {WireSize<ChangeViewSet::Data>(), 36},
      {WireSize<GetCircleMapObjectsReq::Data>(), 16},
      {WireSize<MoveFindPathReq::Data>(), 40},
      {WireSize<MoveStopBroadcast::Data>(), 20},
      {WireSize<AIPathDisReq::Data>(), 24},
      {WireSize<AIPathDisRes::Data>(), 32},
      {WireSize<AttackToReq::Data>(), 44},
      {WireSize<StopAttack::Data>(), 12},
      {WireSize<StartAttack::Data>(), 24},
      {WireSize<StartAoeAttack::Data>(), 20},
      {WireSize<MapFightErrorResult::Data>(), 28},
      {WireSize<MapAoeFightErrorResult::Data>(), 24},
      {WireSize<NotifyBuffActive::Data>(), 16},
      {WireSize<TerritoryChanged::Data>(), 32},
      {WireSize<NotifyRoleGangChange::Data>(), 18},
      {WireSize<AddExecuteListReq::Data>(), 64},
      {WireSize<QueryAllEventListReq::Data>(), 8},
      {WireSize<MapObjHoldReq::Data>(), 20},
      {WireSize<MapObjHoldRep::Data>(), 25},
      {WireSize<UnloadToReq::Data>(), 20},
      {WireSize<UnloadToRep::Data>(), 24},
      {WireSize<MapObjAiTypeReq::Data>(), 16},
      {WireSize<MapObjAiTypeRep::Data>(), 20},
      {WireSize<ProgressReq::Data>(), 12},
      {WireSize<MergeObjectRes::Data>(), 4},
      {WireSize<DissolveObjectRes::Data>(), 4},
  };
  // The message counts the rows of the table from 1.
  for (size_t i = 0; i < std::size(sizes); ++i) EXPECT_EQ(sizes[i].first, sizes[i].second) << "line " << i + 1;
}

TEST(Decode, TellsWhatTheWireSays) {
  // The byte 02 in the place of a flag reads as false, so being nonzero is not enough.
  const std::string bool2 = "0000000000000000 00000000 0000000000000000 02 00000000 00000000 00 00 00000000";
  EXPECT_FALSE(Decode<LobbyPushInfo>(Hex(bool2)).isNew);

  // The count says 2 and role 7 follows twice, but equal roles are kept once.
  const std::string roleTwice =
      "0000000000000001 00000000 00000000 00 00 02 0000000000000007 0000000000000007 00 0000000000000000 00000000 00";
  EXPECT_EQ(Decode<SendMessageToMany::Data>(Hex(roleTwice)).toRoleIds.Size(), 1u);
}

TEST(Decode, ReadsTheOldLayoutOfSavedBattles) {
  MoveToEnterOld::Data saved;
  saved.enterList.Add().objAttr.extStartTime = 5;
  const size_t gone = 1 + 4 + 4;  // dropShow, belong and woundedNum
  MoveToEnter::Data present;
  present.enterList.Add();
  // Both lists have one entry, and a number takes the same room whatever its value, so the three
  // missing fields make up the whole difference of 9 bytes.
  EXPECT_EQ(WireSize(saved) + gone, WireSize(present));
  EXPECT_EQ(Decode<MoveToEnterOld::Data>(Encode(saved).Used()).enterList[0].objAttr.extStartTime, 5);
  EXPECT_EQ(ToHex(Encode(MoveToEnterOld::Data()).Used()), "00 00");
}

}  // namespace
}  // namespace kx
