/*
 * Opens transport lines through the client's requests and follows their loads from the capital to
 * a port or an ally's city. A line takes its goods and its price when it opens, then travels,
 * delivers, and either waits for its next departure or disappears. The tests speed this up by
 * moving the departure or arrival of the stored line and then passing one step, in which the
 * battle notices the change. Stocks, money and the client's list of lines show whether goods were
 * lost or paid twice.
 */
#include "config/kinds.hpp"
#include "protocol/ls/login.hpp"
#include "server/battle/logs/journal.hpp"
#include "server/battle/transport/lines.hpp"
#include "server/lobby/pushes.hpp"
#include "tests/server/battle/field.hpp"

namespace server {
namespace {

// Ada starts with 9000 food and 1000 money, the amounts that the tests count from. Office and port
// are placed before the constructor's body runs.
struct TransportLinesTest : FieldTest {
  TransportLinesTest() {
    office.home = me.commander.capital;
    Capital().State<Stock>().goods.Set(Good::FOOD, 9000);
    me.commander.money = 1000;
  }
  int32_t Open(int32_t food, int32_t hours = -1) { return OpenTo(port.Id(), {{Good::FOOD, food}}, hours); }
  // Returns what the server complained of, which is Success for a line that was opened. Tests that
  // need a line to depart again pass hours; the others leave it at -1.
  int32_t OpenTo(const MapObjId& city, kxio::List<TransportAddItem> goods, int32_t hours = -1) {
    me.Send<TransportLineAddReq>({Capital().Id(), city, hours, {}, goods});
    return me.Complaint();
  }
  kxio::List<TransportListItemInfo> Lines() {
    return me.Ask<TransportListReq, TransportListRes>({office.Id()}).sendList;
  }
  int32_t Food(const Unit& city) const { return AmountHeld(city, Good::FOOD); }

  Unit& office = Put(Kind::TRADE_OFFICE, EastOf(Capital().Place(), 40));
  Unit& port = Put(Kind::CITY, At(0));
};

// 4001 is just above what one load may weigh and 4000 just fits. The refusals together must leave
// food and money untouched, whichever check stopped them.
TEST_F(TransportLinesTest, RefusesWithoutTakingAnything) {
  const MapObjId foreign = Put(Kind::CITY, At(250), Side::Enemy).Id();
  EXPECT_EQ(Open(4001), TooHeavy);
  EXPECT_EQ(Open(-5), BadGoods);
  EXPECT_EQ(Open(10, 73), NotPossible);
  EXPECT_EQ(OpenTo(port.Id(), {{Good::MONEY, 10}}), BadGoods);
  EXPECT_EQ(OpenTo(port.Id(), {{Kind::STUART, 3}}), NotEnoughStock);
  EXPECT_EQ(OpenTo(foreign, {{Good::FOOD, 10}}), BadDestination);
  EXPECT_EQ(OpenTo(Capital().Id(), {{Good::FOOD, 10}}), BadDestination);
  EXPECT_EQ(Food(Capital()), 9000);
  EXPECT_EQ(me.commander.money, 1000);

  EXPECT_EQ(Open(4000), Success);
  EXPECT_EQ(Open(1), Success);
  // Food is still left for this third line, so it fails for want of a free line alone. The two
  // that were opened cost 200 together, and the refused one costs nothing.
  EXPECT_EQ(Open(1), NoFreeLine);
  EXPECT_EQ(me.commander.money, 800);
}

TEST_F(TransportLinesTest, RepeatsWhileThereAreGoodsAndDeliversItsLastLoad) {
  ASSERT_EQ(Open(4000, 1), Success);
  // The reference is good only while this line exists; it is last used before the final load
  // arrives and the list becomes empty.
  TransportLine& line = battle.State<TransportLines>().lines[0];
  // Makes the next departure due by moving it back an hour, then lets the battle run one step to
  // act on it.
  const auto nextHour = [&] {
    line.departure -= HOUR;
    Pass(1);
  };
  ASSERT_TRUE(PassUntil([&] { return Food(port) >= 4000; }));
  EXPECT_EQ(Lines()[0].status.value, TransportLine::Waiting);
  const auto entry = me.Last<kx::ls::protocol::login::UpdateRoleLog>().log;
  EXPECT_EQ(entry.template_, int32_t(LogKind::ConvoyArrived));
  EXPECT_EQ(entry.paramMap.Last().value.Stored(), "101|4000");

  Capital().State<Stock>().goods.Set(Good::FOOD, 0);
  nextHour();
  EXPECT_EQ(Lines()[0].status.value, TransportLine::LacksGoods);
  // A line that lacked goods leaves as soon as they are there, without waiting for another hour.
  Capital().State<Stock>().goods.Set(Good::FOOD, 4000);
  Pass(1);
  EXPECT_EQ(Lines()[0].status.value, TransportLine::OnItsWay);

  // Deleting a line whose load is on its way only marks it as single. The load still arrives,
  // bringing the port from 4000 to 8000, and then the line is gone.
  EXPECT_TRUE((me.Ask<TransListItemDelReq, TransportListRes>({office.Id(), line.Id()}).sendList[0].single));
  ASSERT_TRUE(PassUntil([&] { return Food(port) >= 8000; }));
  EXPECT_TRUE(Lines().IsEmpty());
}

TEST_F(TransportLinesTest, TurnsBackWhenItsDestinationIsLost) {
  ASSERT_EQ(Open(4000), Success);
  HandOver(port, RAIDERS);
  Pass(1);
  // The 4000 on the way come back to the 5000 left at home. The tolerance of 50 is far smaller
  // than the load, so a lost load can't pass.
  EXPECT_NEAR(Food(Capital()), 9000, 50);
  EXPECT_TRUE(Lines().IsEmpty());
}

// The end of a friendship is met in both states of a line: waiting at home, where it just ends at
// its next departure, and under way, where its load has to come back.
TEST_F(TransportLinesTest, EndsWhenTheReceiverIsNoFriendAnyMore) {
  Client bo(battle, NewRole("Bo"));
  SetRelation(battle, me.commander.id, bo.commander.id, Relation::Friend);
  const Unit& ally = *bo.commander.Capital();
  // With hours given, the line stays after its delivery and waits, which the first half needs.
  ASSERT_EQ(OpenTo(ally.Id(), {{Good::FOOD, 100}}, 1), Success);
  Pass(1);
  ASSERT_EQ(Lines().Size(), 1u);
  ASSERT_TRUE(PassUntil([&] { return Lines()[0].status.value == TransportLine::Waiting; }));
  SetRelation(battle, me.commander.id, bo.commander.id, Relation::Enemy);
  battle.State<TransportLines>().lines[0].departure -= HOUR;
  Pass(1);
  EXPECT_TRUE(Lines().IsEmpty());

  SetRelation(battle, me.commander.id, bo.commander.id, Relation::Friend);
  const int32_t held = Food(Capital());
  ASSERT_EQ(OpenTo(ally.Id(), {{Good::FOOD, 4000}}), Success);
  SetRelation(battle, me.commander.id, bo.commander.id, Relation::Enemy);
  Pass(1);
  EXPECT_NEAR(Food(Capital()), held, 50);
  EXPECT_TRUE(Lines().IsEmpty());
}

TEST_F(TransportLinesTest, TellsWhoHasSentTheGoodsAndWhichCityHasThem) {
  Client ally{battle, NewRole("Bert")};
  SetRelation(battle, me.commander.id, ally.commander.id, Relation::Friend);
  const Unit& his = *ally.commander.Capital();
  // Four different names are needed first; if a city were called like its commander, the search in
  // the push below would prove nothing.
  EXPECT_TRUE(std::set<std::string>({"Ada", "Bert", Capital().seen.name.Stored(), his.seen.name.Stored()}).size() == 4)
      << "cities have names of their own";
  ASSERT_EQ(OpenTo(his.Id(), {{Good::FOOD, 100}}), Success);
  // The arrival is set to the present moment, so the next step delivers the goods.
  battle.State<TransportLines>().lines[0].arrival = battle.Elapsed();
  Pass(1);
  // The push is kept for the receiver's role, and it names the sender and the receiver's own city.
  const std::string push = ally.commander.role.State<Pushes>().kept.Last().content.Stored();
  EXPECT_THAT(push, testing::AllOf(testing::HasSubstr("Ada"), testing::HasSubstr(his.seen.name.Stored())));
}

}  // namespace
}  // namespace server
