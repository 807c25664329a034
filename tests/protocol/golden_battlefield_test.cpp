/*
 * Pins the wire form of records about map objects, cities, army groups, the situation map,
 * bubbles, gifts and quick finishing. The pairs of record and hex go through ExpectGolden, which
 * encodes, decodes and encodes again. Most show defaults, where the number of zeros is the point;
 * those with values use small distinct numbers, so that fields that change places are noticed.
 */
#include "net/reflection.hpp"
#include "protocol/ls/area.hpp"
#include "protocol/ls/bubble.hpp"
#include "protocol/ls/buff.hpp"
#include "protocol/ls/build.hpp"
#include "protocol/ls/eventList.hpp"
#include "protocol/ls/globallist.hpp"
#include "protocol/ls/quick.hpp"
#include "protocol/ls/situation.hpp"
#include "protocol/ls/view.hpp"
#include "tests/protocol/golden.hpp"

namespace kx::ls::protocol {
namespace {

TEST(GoldenBattlefield, ObjectDetails) {
  using namespace view;
  // ProtectSystemBuyReq has a flag that is on by default, the 01 between its zeros.
  ExpectGolden({
      // Kind, name, three numbers, no buffs, attack, defence and the four lists.
      {LCMapObjInfoRes::Data{}, "00  00  00*12  00  00*72  00*8  00 00 00 00"},
      {SupplyProductListRes::Data{}, "00*12  00  00*16  00*12  00*12  00 00"},
      {ProtectSystemBuyReq::Data{}, "00*16  01  00*4"},
  });
}

TEST(GoldenBattlefield, Areas) {
  using namespace area;
  // The limitArea of -1 shows as four bytes of FF after a field of one byte, which marks where it
  // starts.
  ExpectGolden({
      {AreaCheckReq::Data{}, "", "()", 0},
      {NotifyURKicked::Data{}, "", "()", 0},
      {AreaCheckRep::Data{.limitArea = -1}, "00  FF FF FF FF  00 00 00 00"},
      {AreaJoinReq::Data{1}, "00 00 00 01"},
  });
}

TEST(GoldenBattlefield, Cities) {
  using namespace globallist;
  // CityListAreaRes nests a list in a map: 01 counts the entries, 00 00 00 01 is the key, and the
  // last 00 is the count of its empty list. CityBean has a number that starts at 1, near its end.
  ExpectGolden({
      {NationalInfoReq::Data{}, ""},
      {CityAndResReq::Data{}, ""},
      {CityAndResRep::Data{}, "00 00 00"},
      {CityBean{}, "00*16  00 00  00 00  00*4 00*8  00*8  00*12  00 00 00 01  00*8"},
      {CityListAreaReq::Data{}, ""},
      {BuildCityListReq::Data{}, ""},
      {CityListAreaRes::Data{{{1, {}}}}, "01 00 00 00 01 00"},
      {BuildState{}, "00*16"},
      {BuildListInfoReq::Data{{1, 2}}, "00*7 01 00*3 02"},
      {BuildListInfoRes::Data{}, "00*8  00 00 00 00  00*20"},
      {BuildDelQueueReq::Data{{1, 2}, 5, 3}, "00*7 01 00*3 02  00 00 00 05  00 00 00 03"},
      {BuildDelQueueRep::Data{}, "00"},
      {WaitQueueBean{}, "00*28"},
      {CurrBuildState{}, "00*20"},
  });
}

TEST(GoldenBattlefield, ArmyGroupsAndMarks) {
  using namespace globallist;
  // Fields are packed without padding, so sizes need not be multiples of four: GroupArmy takes 53
  // bytes and PointMark 19.
  ExpectGolden({
      {ArmyListGroupListReq::Data{}, ""},
      {ArmyListGroupArmyListReq::Data{-1}, "FF FF FF FF"},
      {ArmyListArmyToGroupRes::Data{}, "00*20"},
      {ArmyGroup{}, "00*8"},
      {GroupArmy{}, "00*53"},
      {PointMarkReq::Data{}, ""},
      {PointMark{}, "00*18  01"},
      {PointMarkDeleteReq::Data{7, false}, "00 00 00 07  00"},
  });
}

TEST(GoldenBattlefield, Situation) {
  using namespace situation;
  // Three numbers share the first four bytes, with 100 in the lowest bits, 200 from bit 14 and 1
  // from bit 28: 0x10000000 + 0x320000 + 0x64 is 0x10320064. So the lower two must stay below
  // 16384, or they would spill into the next. The 0x71 follows in a byte of its own.
  ExpectGolden({
      {SituationDiagramRes::Data{}, "00 00 00"},
      {SituationDiagramRes::Data{{{(1 << 28) | (200 << 14) | 100, 0x71}}}, "01 10 32 00 64 71  00  00"},
      {BattlefieldProgressRes::Data{1.0f}, "3F 80 00 00"},
      {BattlefieldInfoRes::Data{}, "00*13"},
  });
}

TEST(GoldenBattlefield, BubblesAndGifts) {
  using namespace bubble;
  // BubbleEventOprateReq is as long as the BubbleEvent it carries, as wrapping a record adds no
  // bytes. The answer has the same 52 and then six of its own. Type_MoveCapital goes out as 4.
  ExpectGolden({
      {BubbleEventReq::Data{BubbleEvent::Type_MoveCapital}, "00 00 00 04"},
      {BubbleEventRes::Data{}, "00"},
      {BubbleEvent{}, "00*52"},
      {BubbleEventOprateReq::Data{}, "00*52"},
      {BubbleEventOprateRes::Data{}, "00*52  00  00  00 00 00 00"},
      {InviteBattleChatReq::Data{}, ""},
      {GiftPackageListReq::Data{}, ""},
      {GiftPackageRecieveListRep::Data{{1, 3}, true}, "02  00 00 00 01  00 00 00 03  01"},
      {GiftPackageBuyReq::Data{7, 2}, "00 00 00 07  00 00 00 02"},
      {L2CGiftNewRep::Data{}, "00*4  01  00*8  00*4  00  01"},
      {L2CGiftNewReq::Data{}, ""},
  });
}

TEST(GoldenBattlefield, BuffsAndQueues) {
  // An id inside another record looks as it does alone: {5, 7} is eight bytes for the 5 and four
  // for the 7.
  ExpectGolden({
      {buff::RoleBuffListReq::Data{1}, "00 00 00 00 00 00 00 01"},
      {buff::RoleBuffList::Data{}, "00"},
      {buff::RoleBuffActive::Data{}, "00*36"},
      {build::BuildAutoSortieChangeReq::Data{}, "00*12  01"},
      {build::BuildBuildingListReq::Data{{5, 7}}, "00 00 00 00 00 00 00 05  00 00 00 07"},
      {eventList::LogicSycBuyArmyEventRep::Data{4}, "00 00 00 04"},
  });
}

TEST(GoldenBattlefield, QuickFinish) {
  using namespace quick;
  // QuickFunction::Build goes out as 1 in four bytes. The bare {5} has the same form, so index, id
  // and function appear as 3, 4 and 5 in a row, which pins their order.
  ExpectGolden({
      {QuickProgressDiamondReq::Data{{1, 2}, {QuickFunction::Build}}, "00*7 01  00 00 00 02  00 00 00 01"},
      {QuickQueueSingleDiamondReq::Data{.buildId = {1, 2}, .index = 3, .id = 4, .qucickFunction = {5}},
       "00*7 01 00*3 02  00 00 00 03  00 00 00 04  00 00 00 05"},
  });
}

}  // namespace
}  // namespace kx::ls::protocol
