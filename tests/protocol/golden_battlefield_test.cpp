#include "tests/protocol/golden.hpp"

#include "protocol/ls/area.hpp"
#include "protocol/ls/bubble.hpp"
#include "protocol/ls/buff.hpp"
#include "protocol/ls/build.hpp"
#include "protocol/ls/eventList.hpp"
#include "protocol/ls/globallist.hpp"
#include "protocol/ls/quick.hpp"
#include "protocol/ls/situation.hpp"
#include "protocol/ls/view.hpp"

namespace kx::ls::protocol {
namespace {

TEST(GoldenBattlefield, ObjectDetails) {
  using namespace view;
  // Kind, name, three numbers, no buffs, attack, defence and the four lists.
  Golden(LCMapObjInfoRes::Data{}, "00  00  00*12  00  00*72  00*8  00 00 00 00");
  Golden(SupplyProductListRes::Data{}, "00*12  00  00*16  00*12  00*12  00 00");
  Golden(ProtectSystemBuyReq::Data{}, "00*16  01  00*4");
}

TEST(GoldenBattlefield, Areas) {
  using namespace area;
  Golden(AreaCheckReq::Data{}, "");
  Golden(NotifyURKicked::Data{}, "");
  Golden(AreaCheckRep::Data{.limitArea = -1}, "00  FF FF FF FF  00 00 00 00");
  Golden(AreaJoinReq::Data{1}, "00 00 00 01");
}

TEST(GoldenBattlefield, Cities) {
  using namespace globallist;
  Golden(NationalInfoReq::Data{}, "");
  Golden(CityAndResReq::Data{}, "");
  Golden(CityAndResRep::Data{}, "00 00 00");
  Golden(CityBean{}, "00*16  00 00  00 00  00*4 00*8  00*8  00*12  00 00 00 01  00*8");
  Golden(CityListAreaReq::Data{}, "");
  Golden(BuildCityListReq::Data{}, "");
  Golden(CityListAreaRes::Data{{{1, {}}}}, "01 00 00 00 01 00");
  Golden(BuildState{}, "00*16");
  Golden(BuildListInfoReq::Data{{1, 2}}, "00*7 01 00*3 02");
  Golden(BuildListInfoRes::Data{}, "00*8  00 00 00 00  00*20");
  Golden(BuildDelQueueReq::Data{{1, 2}, 5, 3}, "00*7 01 00*3 02  00 00 00 05  00 00 00 03");
  Golden(BuildDelQueueRep::Data{}, "00");
  Golden(WaitQueueBean{}, "00*28");
  Golden(CurrBuildState{}, "00*20");
}

TEST(GoldenBattlefield, ArmyGroupsAndMarks) {
  using namespace globallist;
  Golden(ArmyListGroupListReq::Data{}, "");
  Golden(ArmyListGroupArmyListReq::Data{-1}, "FF FF FF FF");
  Golden(ArmyListArmyToGroupRes::Data{}, "00*20");
  Golden(ArmyGroup{}, "00*8");
  Golden(GroupArmy{}, "00*53");
  Golden(PointMarkReq::Data{}, "");
  Golden(PointMark{}, "00*18  01");
  Golden(PointMarkDeleteReq::Data{7, false}, "00 00 00 07  00");
}

TEST(GoldenBattlefield, Situation) {
  using namespace situation;
  Golden(SituationDiagramRes::Data{}, "00 00 00");
  Golden(SituationDiagramRes::Data{{{(1 << 28) | (200 << 14) | 100, 0x71}}}, "01 10 32 00 64 71  00  00");
  Golden(BattlefieldProgressRes::Data{1.0f}, "3F 80 00 00");
  Golden(BattlefieldInfoRes::Data{}, "00*13");
}

TEST(GoldenBattlefield, BubblesAndGifts) {
  using namespace bubble;
  Golden(BubbleEventReq::Data{BubbleEvent::Type_MoveCapital}, "00 00 00 04");
  Golden(BubbleEventRes::Data{}, "00");
  Golden(BubbleEvent{}, "00*52");
  Golden(BubbleEventOprateReq::Data{}, "00*52");
  Golden(BubbleEventOprateRes::Data{}, "00*52  00  00  00 00 00 00");
  Golden(InviteBattleChatReq::Data{}, "");
  Golden(GiftPackageListReq::Data{}, "");
  Golden(GiftPackageRecieveListRep::Data{{1, 3}, true}, "02  00 00 00 01  00 00 00 03  01");
  Golden(GiftPackageBuyReq::Data{7, 2}, "00 00 00 07  00 00 00 02");
  Golden(L2CGiftNewRep::Data{}, "00*4  01  00*8  00*4  00  01");
  Golden(L2CGiftNewReq::Data{}, "");
}

TEST(GoldenBattlefield, BuffsAndQueues) {
  Golden(buff::RoleBuffListReq::Data{1}, "00 00 00 00 00 00 00 01");
  Golden(buff::RoleBuffList::Data{}, "00");
  Golden(buff::RoleBuffActive::Data{}, "00*36");
  Golden(build::BuildAutoSortieChangeReq::Data{}, "00*12  01");
  Golden(build::BuildBuildingListReq::Data{{5, 7}}, "00 00 00 00 00 00 00 05  00 00 00 07");
  Golden(eventList::LogicSycBuyArmyEventRep::Data{4}, "00 00 00 04");
}

TEST(GoldenBattlefield, QuickFinish) {
  using namespace quick;
  Golden(QuickProgressDiamondReq::Data{{1, 2}, {QuickFunction::Build}}, "00*7 01  00 00 00 02  00 00 00 01");
  Golden(QuickQueueSingleDiamondReq::Data{.buildId = {1, 2}, .index = 3, .id = 4, .qucickFunction = {5}},
         "00*7 01 00*3 02  00 00 00 03  00 00 00 04  00 00 00 05");
}

}  // namespace
}  // namespace kx::ls::protocol
