/*
 * Checks the rules that the records of a running battle carry with them: packed numbers that are
 * taken apart, states that become names or choices, and counts that must not fall below zero. The
 * records are built with a few named fields and asked directly, so no server or connection is
 * involved. Where a value has no meaning to the rule, the tests pin what comes back instead: 0, a
 * null pointer or the number as text.
 */
#include <gmock/gmock.h>

#include "protocol/coordinates.hpp"
#include "protocol/ls/area.hpp"
#include "protocol/ls/army.hpp"
#include "protocol/ls/bubble.hpp"
#include "protocol/ls/globallist.hpp"
#include "protocol/ls/market.hpp"
#include "protocol/ls/prizepool.hpp"
#include "protocol/ls/processes.hpp"
#include "protocol/ls/situation.hpp"
#include "protocol/ls/supply.hpp"
#include "protocol/ls/view.hpp"

namespace kx::ls::protocol {
namespace {

// The id packs the column into the low 14 bits and the row into the next 14; the bit above them
// does not touch the position. Column 100 gives x = 100 * 64 + 96 = 6496, and row 200 gives y =
// 12896.
TEST(Territory, KnowsWhereItsCityStands) {
  const Vector2D city = CityPos((1 << 28) | (200 << 14) | 100);
  EXPECT_EQ(city.x, 100 * 64 + 96);
  EXPECT_EQ(city.y, 200 * 64 + 96);
}

// The relation sits in the high four bits. It is read without a sign, so 0xF8 gives 15 and not -1,
// and Code() puts both halves back together.
TEST(TerritoryOwner, SplitsItsByte) {
  using situation::TerritoryOwner;
  const auto owner = TerritoryOwner::Of(0x71);
  EXPECT_EQ(owner.relation, TerritoryOwner::TYPE_SYRRENDERS);
  EXPECT_EQ(owner.city, TerritoryOwner::CITY_TYPE_CAPITAL);
  EXPECT_EQ(owner.Code(), 0x71);
  EXPECT_EQ(TerritoryOwner::Of(0xF8).relation, 15);
}

// Several bits may be set at once, and cancelling and finishing choose by different orders. With
// bits 5 and 14 set, 14 is cancelled but the finish type is the one of bit 5. The highest bit does
// not simply win either: of 10, 20 and 23, it is 10 that is cancelled. A result of 0 means that
// there is nothing to cancel or finish.
TEST(Processes, OneOfSeveralIsMeant) {
  struct Case {
    std::vector<int> bits;
    int32_t cancel;
    int32_t finish;
  };
  for (const auto& [bits, cancel, finish] : std::vector<Case>{
           {{}, 0, 0},
           {{0, 1, 11}, 0, 0},
           {{5}, 5, 1},
           {{14}, 14, 2},
           {{15}, 15, 10},
           {{16}, 16, 8},
           {{17}, 17, 8},
           {{18}, 18, 9},
           {{19}, 0, 0},
           {{20}, 20, 0},
           {{5, 10}, 10, 1},
           {{5, 14}, 14, 1},
           {{15, 18}, 18, 9},
           {{10, 20, 23}, 10, 0},
           {{20, 23}, 23, 0},
       }) {
    int32_t state = 0;
    // Turns the list of bit numbers into the mask that the functions take: {5, 10} becomes 32 +
    // 1024 = 1056.
    for (const int bit : bits) state |= 1 << bit;
    EXPECT_EQ(ProcessToCancel(state), cancel) << testing::PrintToString(bits);
    EXPECT_EQ(ProcessToFinish(state).type, finish) << testing::PrintToString(bits);
  }
}

// A state without a name is shown as its number. The names follow the spelling of the enumerators,
// so renaming one changes what is compared here.
TEST(BattlefieldLists, NameWhatIsDone) {
  using namespace globallist;
  EXPECT_EQ(BuildState{BuildState::Normal}.Name(), "Normal");
  EXPECT_EQ(BuildState{BuildState::Rebuilging}.Name(), "Rebuilging");
  EXPECT_EQ(BuildState{BuildState::Fighting}.Name(), "Fighting");
  EXPECT_EQ(BuildState{18}.Name(), "18");
  EXPECT_EQ(BuildState{0}.Name(), "0");
  EXPECT_EQ(ArmyState{ArmyState::Move}.Name(), "Move");
  EXPECT_EQ(ArmyState{7}.Name(), "7");
}

// Type 1 shows the first value, type 2 the first two with a slash, and type 0 the third.
TEST(PostBoy, ShowsItsValuesByType) {
  using view::PostBoy;
  EXPECT_EQ((PostBoy{.type = 1, .value1 = "3", .value2 = "10", .value3 = "c"}.DisplayText()), "3");
  EXPECT_EQ((PostBoy{.type = 2, .value1 = "3", .value2 = "10", .value3 = "c"}.DisplayText()), "3/10");
  EXPECT_EQ((PostBoy{.type = 0, .value1 = "3", .value2 = "10", .value3 = "c"}.DisplayText()), "c");
}

// More in the area than its maximum still gives 0 free places, not -1.
TEST(AreaInfo, CountsItsFreePlaces) {
  EXPECT_EQ((area::AreaInfo{.maxNum = 5, .currNum = 3}.FreePlaces()), 2);
  EXPECT_FALSE((area::AreaInfo{.maxNum = 5, .currNum = 3}.IsFull()));
  EXPECT_TRUE((area::AreaInfo{.maxNum = 5, .currNum = 5}.IsFull()));
  EXPECT_EQ((area::AreaInfo{.maxNum = 5, .currNum = 6}.FreePlaces()), 0);
}

TEST(CreateUnitInfo, IsOfferedUntilThereAreEnough) {
  using namespace army;
  EXPECT_TRUE((CreateUnitInfo{.state = {ToBuildState::can}, .currnum = 1, .maxnum = 2}.IsOffered()));
  EXPECT_FALSE((CreateUnitInfo{.state = {ToBuildState::can}, .currnum = 2, .maxnum = 2}.IsOffered()));
  EXPECT_FALSE((CreateUnitInfo{.state = {ToBuildState::locked}, .maxnum = 2}.IsOffered()));
}

// curTime is what is left, so 60 - 20 = 40 have passed. More left than the total gives 0.
TEST(QueueInfo, HasNotRunLessThanNoTime) {
  EXPECT_EQ((army::QueueInfo{.curTime = 20, .curTotalTime = 60}.ElapsedTime()), 40);
  EXPECT_EQ((army::QueueInfo{.curTime = 70, .curTotalTime = 60}.ElapsedTime()), 0);
}

// The border itself is not short: 20 of 100 is exactly a fifth. Without a maximum there is nothing
// to be short of.
TEST(ArmySupplyBean, IsShortBelowAFifth) {
  using supply::ArmySupplyBean;
  EXPECT_TRUE((ArmySupplyBean{.bullet = 19, .maxbullet = 100}.IsShort()));
  EXPECT_FALSE((ArmySupplyBean{.bullet = 20, .maxbullet = 100}.IsShort()));
  EXPECT_FALSE(ArmySupplyBean{}.IsShort());
}

// Stock returns the address of a member of the reply, so the pointer is good just as long as the
// reply lives.
TEST(TradingMarket, FindsAStockByItsGoods) {
  market::TradingMarketInfoRes::Data info;
  EXPECT_EQ(info.Stock(4), &info.rareMineral);
  EXPECT_EQ(info.Stock(8), &info.oil);
  for (const int goods : {0, 6, 7, 9, 10, 11, 13, 24}) EXPECT_EQ(info.Stock(goods), nullptr) << goods;
}

// The state is left out of the comparison, so an event that ends still matches the one that began.
// For MoveCapital the object is left out too.
TEST(BubbleEvent, IsKnownByTypeAndObject) {
  using bubble::BubbleEvent;
  const BubbleEvent tax{.type = BubbleEvent::Type_Tax, .id = {1, 2}};
  EXPECT_TRUE(tax.IsSame({.type = BubbleEvent::Type_Tax, .id = {1, 2}, .state = BubbleEvent::State_End}));
  EXPECT_FALSE(tax.IsSame({.type = BubbleEvent::Type_Tax, .id = {1, 3}}));
  EXPECT_FALSE(tax.IsSame({.type = BubbleEvent::Type_Gold, .id = {1, 2}}));
  const BubbleEvent capital{.type = BubbleEvent::Type_MoveCapital, .id = {1, 2}};
  EXPECT_TRUE(capital.IsSame({.type = BubbleEvent::Type_MoveCapital, .id = {1, 3}}));
}

// With 100 as the second argument, the phase starts at a pool of exactly 100 and is done at its
// own maximum of 200.
TEST(PhaseInfo, GoesByThePool) {
  using prizepool::PhaseInfo;
  const PhaseInfo second{.index = 2, .max = 200};
  EXPECT_EQ(second.StateAt(99, 100), PhaseInfo::NotStart);
  EXPECT_EQ(second.StateAt(100, 100), PhaseInfo::Start);
  EXPECT_EQ(second.StateAt(200, 100), PhaseInfo::Done);
}

}  // namespace
}  // namespace kx::ls::protocol
