/*
 * Pins the wire form of records about cities, troops, trade and supply. ExpectGolden encodes each
 * record, compares the bytes with the hex text, decodes that text and encodes the result again.
 * The hex uses the short form "00*12" for twelve zeros, and double spaces set fields apart for the
 * reader. Records left at their defaults show the width of each field and the defaults that aren't
 * zero.
 */
#include "net/reflection.hpp"
#include "protocol/ls/army.hpp"
#include "protocol/ls/army/supplyArmy.hpp"
#include "protocol/ls/market.hpp"
#include "protocol/ls/supply.hpp"
#include "tests/protocol/golden.hpp"

namespace kx::ls::protocol {
namespace {

TEST(GoldenArmy, Cities) {
  using namespace army;
  // An id such as {1, 2} takes twelve bytes, eight for the first number and four for the second,
  // highest byte first. An empty id keeps that width, as the middle of VillageOwnerChangeReq
  // shows.
  ExpectGolden({
      {CreateCenterBuildingReq::Data{2005, {1, 2}}, "00 00 07 D5  00*7 01  00 00 00 02"},
      {SynCityInfo::Data{}, "00"},
      {VillageOwnerChangeReq::Data{{1, 2}, {}, {1, 3}}, "00*7 01 00*3 02  00*12  00*7 01 00*3 03"},
  });
}

TEST(GoldenArmy, EqualRecordsAreOneElementAndNoTwoKeys) {
  using namespace army;
  // Five numbers of four bytes, 1 to 5. The text is joined to itself below, which works because it
  // ends in a plain byte; after a "*" the count would run into the digits that follow.
  const std::string price = "00*3 01 00*3 02  00*3 03  00*3 04  00*3 05";
  // The 02 announces two prices, and both are the same. The encoded fightAttr closes the record,
  // so that decoding doesn't run out of bytes.
  const auto building = Decode<BuildInfoRes::Data>(
      Hex("00*4 00*12 00*4 00  02" + price + price + ToHex(Encode(BuildInfoRes::Data{}.fightAttr).Used())));
  // Equal elements of a set fall together silently; the steel is the fifth number of the one that
  // is left.
  EXPECT_EQ(building.armyTypes.Size(), 1u);
  EXPECT_EQ(building.armyTypes.begin()->requireSteel, 5);

  const SynCityInfo::Data cities{{{{1, 2}, {}}}};
  std::vector<uint8_t> twice = Hex(ToHex(Encode(cities).Used()));
  EXPECT_EQ(Decode<SynCityInfo::Data>(twice).cities.Size(), 1u);
  twice.insert(twice.end(), twice.begin() + 1, twice.end());
  // The first byte is the number of entries, so it must grow with the copy or the second entry
  // would not be read as one.
  twice[0] = 2;
  // Unlike the set above, a map refuses the same key twice.
  EXPECT_ANY_THROW(Decode<SynCityInfo::Data>(twice));
}

TEST(GoldenArmy, Buildings) {
  using namespace army;
  // 42 70 00 00 is 60 as a float, so time isn't sent as an integer.
  ExpectGolden({
      {UnLockCondition{}, "00*12 01"},
      {CreateUnitInfo{.time = 60}, "00*20  42 70 00 00  00  00  00*20"},
      {BuildingListRes::Data{}, "00*16 00 00"},
  });
}

TEST(GoldenArmy, Troops) {
  using namespace army;
  // A list is a count of one byte and then its elements: {7} is 01 and four bytes for the 7,
  // {1.5f} is 01 and the float 3F C0 00 00.
  ExpectGolden({
      {QueueInfo{.buildList = {7}, .buildListNum = {1.5f}}, "00*40  01 00 00 00 07  00*4  01 3F C0 00 00"},
      {CreateArmy::Data{.factoryId = {1, 2}, .type = 3, .num = 4},
       "00*7 01 00*3 02  00 00 00 03  00  00 00 00 04  00*12"},
      {UnloadRep::Data{}, "00*4 01 00 00*12"},
      {ArmySpecialBehavior::Data{{1, 2}, 101, 22, {}}, "00*7 01 00*3 02  00 00 00 65  00 00 00 16  00*8"},
      {MultiEnterReq::Data{{}, {1, 2}}, "00  00*7 01 00*3 02"},
      {CheckArmyExistRes::Data{}, "00*12 01"},
  });
}

TEST(GoldenArmy, ManufactureAndTechnology) {
  using namespace army;
  // The {3} in ManufactureReq is a value in a wrapper, not a list, so it has no count in front and
  // takes just four bytes.
  ExpectGolden({
      {TechOverViewReq::Data{}, ""},
      {ManufactureReq::Data{{1, 2}, {3}, 4, 5}, "00*7 01 00*3 02  00 00 00 03  00 00 00 04  00 00 00 05"},
      // Three empty lists, each with its flag, then an empty queue, money, people and two empty maps.
      {ManufactureInfoRes::Data{}, "00*12  00 01  00 01  00 01  00*40 00 00*4 00  00*8  00 00"},
      {BlueClassification{}, "00*4 00 00"},
  });
}

TEST(GoldenArmy, TransportLines) {
  using namespace army;
  // Values in braces differ in width: transType and status take one byte each, while the type of
  // TransportListItemDetail takes four. The -1 of rate is four bytes of FF, and {3, 50} follows a
  // count of 01.
  ExpectGolden({
      {PlayerCityListReq::Data{}, "01 01 01 01  00*12"},
      {TransportListItemInfo{.transType = {6}, .status = {3}}, "00*12  00  01  00*8  06  03"},
      {TransportListItemDetail{.type = {2}}, "00  00 00 00 02  00*12"},
      {TransportGetLineInfoReq::Data{}, "00*24  01  01"},
      {TransportLineAddReq::Data{.rate = -1, .goodsList = {{3, 50}}},
       "00*24  FF FF FF FF  00  01  00 00 00 03  00 00 00 32"},
  });
}

TEST(GoldenArmy, Trade) {
  using namespace army;
  // 90500 is 0x16184 and fills eight bytes. The type of TradeOrderListRes is a single byte, with
  // the market's id right after it.
  ExpectGolden({
      {TradeOrderListItem{.price = 1.5f}, "00*8  3F C0 00 00  00*4  01  00 00  00*8  00 00 00  00*12"},
      {TradeOrderListRes::Data{.type = {2}, .marketId = {1, 2}}, "02  00*7 01 00*3 02  00  00*4  00  00*8  00"},
      {market::TradingMarketInfoRes::Data{.nextRefreshTime = 90500},
       "00*12  00 00 00 00 00 01 61 84  00*28  00  00*24"},
      {market::UpdateGemReq::Data{}, ""},
  });
}

TEST(GoldenArmy, Supply) {
  using namespace supply;
  // The 01 bytes are flags that are on by default. ArmySupplyBean also has a number of four bytes
  // that starts at 1.
  ExpectGolden({
      {SupplyListRes::Data{}, "00*24  01  00 00"},
      {GangSupplyListRes::Data{}, "00*24  01  01  00 00"},
      {SupplySwitchReq::Data{}, "00*12  01  01"},
      {ArmySupplyBean{}, "00*16  00 00  00*24  00 00 00 01  00*12"},
  });
}

TEST(GoldenArmy, FillUpAndLevelUp) {
  using namespace army::supplyArmy;
  // Text is led by its length in bytes and has two bytes for each letter, lowest first, so "a" is
  // 02 61 00. Numbers go the other way round: 1500 is 0x05DC and ends in 05 DC.
  ExpectGolden({
      {CancelSupplyArmyReq::Data{{1, 2}, {1, 3}, 0}, "00*7 01 00*3 02  00*7 01 00*3 03  00*4"},
      {SeveranceArmyReq::Data{{1, 3}, {{1, 2}}}, "00*7 01 00*3 03  01  00*7 01 00*3 02"},
      {ArmyQuickCostReq::Data{.type = 1, .index = -1}, "00*24  00 00 00 01  FF FF FF FF"},
      {UpLevelArmyRep::Data{.passTime = 1}, "00  00*12  00 00 00 01  00*4"},
      {SupplyArmyListRep::Data{.passTime = 1}, "00*4  00 00  00*12  00*7 01  00*4"},
      {SupplyBean{.unit = "a", .costTime = 1500}, "00*12  02 61 00  00*24  00*6 05 DC  00*20"},
      {ArmyCostRep::Data{}, "00*32  01  00*4  00"},
  });
}

TEST(GoldenArmy, Details) {
  using namespace army;
  // In GroupProperty the 01 between the texts counts the entries of the map.
  ExpectGolden({
      {RankInfoReq::Data{}, ""},
      {RankInfoRes::Data{}, "00  00*8  00 00 00  00*24"},
      {GroupProperty{"a", {{"b", ""}}}, "02 61 00  01  02 62 00  00"},
  });
}

}  // namespace
}  // namespace kx::ls::protocol
