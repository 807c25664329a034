#include "tests/protocol/golden.hpp"

#include "protocol/ls/army.hpp"
#include "protocol/ls/army/supplyArmy.hpp"
#include "protocol/ls/market.hpp"
#include "protocol/ls/supply.hpp"

namespace kx::ls::protocol {
namespace {

TEST(GoldenArmy, Cities) {
  using namespace army;
  Golden(CreateCenterBuildingReq::Data{2005, {1, 2}}, "00 00 07 D5  00*7 01  00 00 00 02");
  Golden(SynCityInfo::Data{}, "00");
  Golden(VillageOwnerChangeReq::Data{{1, 2}, {}, {1, 3}}, "00*7 01 00*3 02  00*12  00*7 01 00*3 03");
}

TEST(GoldenArmy, Buildings) {
  using namespace army;
  Golden(UnLockCondition{}, "00*12 01");
  Golden(CreateUnitInfo{.time = 60}, "00*20  42 70 00 00  00  00  00*20");
  Golden(BuildingListRes::Data{}, "00*16 00 00");
}

TEST(GoldenArmy, Troops) {
  using namespace army;
  Golden(QueueInfo{.buildList = {7}, .buildListNum = {1.5f}}, "00*40  01 00 00 00 07  00*4  01 3F C0 00 00");
  Golden(CreateArmy::Data{.factoryId = {1, 2}, .type = 3, .num = 4},
         "00*7 01 00*3 02  00 00 00 03  00  00 00 00 04  00*12");
  Golden(UnloadRep::Data{}, "00*4 01 00 00*12");
  Golden(ArmySpecialBehavior::Data{{1, 2}, 101, 22, {}}, "00*7 01 00*3 02  00 00 00 65  00 00 00 16  00*8");
  Golden(MultiEnterReq::Data{{}, {1, 2}}, "00  00*7 01 00*3 02");
  Golden(CheckArmyExistRes::Data{}, "00*12 01");
}

TEST(GoldenArmy, ManufactureAndTechnology) {
  using namespace army;
  Golden(TechOverViewReq::Data{}, "");
  Golden(ManufactureReq::Data{{1, 2}, {3}, 4, 5}, "00*7 01 00*3 02  00 00 00 03  00 00 00 04  00 00 00 05");
  // Three empty lists, each with its flag, then an empty queue, money, people and two empty maps.
  Golden(ManufactureInfoRes::Data{}, "00*12  00 01  00 01  00 01  00*40 00 00*4 00  00*8  00 00");
  Golden(BlueClassification{}, "00*4 00 00");
}

TEST(GoldenArmy, TransportLines) {
  using namespace army;
  Golden(PlayerCityListReq::Data{}, "01 01 01 01  00*12");
  Golden(TransportListItemInfo{.transType = {6}, .status = {3}}, "00*12  00  01  00*8  06  03");
  Golden(TransportListItemDetail{.type = {2}}, "00  00 00 00 02  00*12");
  Golden(TransportGetLineInfoReq::Data{}, "00*24  01  01");
  Golden(TransportLineAddReq::Data{.rate = -1, .goodsList = {{3, 50}}},
         "00*24  FF FF FF FF  00  01  00 00 00 03  00 00 00 32");
}

TEST(GoldenArmy, Trade) {
  using namespace army;
  Golden(TradeOrderListItem{.price = 1.5f}, "00*8  3F C0 00 00  00*4  01  00 00  00*8  00 00 00  00*12");
  Golden(TradeOrderListRes::Data{.type = {2}, .marketId = {1, 2}}, "02  00*7 01 00*3 02  00  00*4  00  00*8  00");
  Golden(market::TradingMarketInfoRes::Data{.nextRefreshTime = 90500},
         "00*12  00 00 00 00 00 01 61 84  00*28  00  00*24");
  Golden(market::UpdateGemReq::Data{}, "");
}

TEST(GoldenArmy, Supply) {
  using namespace supply;
  Golden(SupplyListRes::Data{}, "00*24  01  00 00");
  Golden(GangSupplyListRes::Data{}, "00*24  01  01  00 00");
  Golden(SupplySwitchReq::Data{}, "00*12  01  01");
  Golden(ArmySupplyBean{}, "00*16  00 00  00*24  00 00 00 01  00*12");
}

TEST(GoldenArmy, FillUpAndLevelUp) {
  using namespace army::supplyArmy;
  Golden(CancelSupplyArmyReq::Data{{1, 2}, {1, 3}, 0}, "00*7 01 00*3 02  00*7 01 00*3 03  00*4");
  Golden(SeveranceArmyReq::Data{{1, 3}, {{1, 2}}}, "00*7 01 00*3 03  01  00*7 01 00*3 02");
  Golden(ArmyQuickCostReq::Data{.type = 1, .index = -1}, "00*24  00 00 00 01  FF FF FF FF");
  Golden(UpLevelArmyRep::Data{.passTime = 1}, "00  00*12  00 00 00 01  00*4");
  Golden(SupplyArmyListRep::Data{.passTime = 1}, "00*4  00 00  00*12  00*7 01  00*4");
  Golden(SupplyBean{.unit = "a", .costTime = 1500}, "00*12  02 61 00  00*24  00*6 05 DC  00*20");
  Golden(ArmyCostRep::Data{}, "00*32  01  00*4  00");
}

TEST(GoldenArmy, Details) {
  using namespace army;
  Golden(RankInfoReq::Data{}, "");
  Golden(RankInfoRes::Data{}, "00  00*8  00 00 00  00*24");
  Golden(GroupProperty{"a", {{"b", ""}}}, "02 61 00  01  02 62 00  00");
}

}  // namespace
}  // namespace kx::ls::protocol
