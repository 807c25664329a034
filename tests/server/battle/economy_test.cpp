/*
 * Covers how goods and time are spent in a city: income, prices, processes on a unit, queues and
 * paying crystals or diamonds to finish early. Most tests start work on the arsenal directly, let
 * time pass or send a request, and then compare stock, crystals and the order of the queue with
 * what they were before. Two rules run through them: a price is paid whole or not at all, and work
 * is refunded or charged for once. Durations are in milliseconds, while Pass takes seconds.
 */
#include "config/kinds.hpp"
#include "protocol/ls/quick.hpp"
#include "server/battle/work/queues.hpp"
#include "tests/server/battle/field.hpp"

namespace server {
namespace {

using namespace kx::ls::protocol::quick;

class EconomyTest : public FieldTest {
 protected:
  int32_t Steel() const { return AmountHeld(Capital(), Good::STEEL); }
  // The subject is also the steel refunded, so the change in stock tells which entry was
  // cancelled: cancelling subject 2 gives back 2.
  void Queue(int32_t subject, int64_t duration) {
    Enqueue(arsenal, {.kind = QuickFunction::Armament,
                      .duration = duration,
                      .refund = {{Good::STEEL, subject}},
                      .subject = subject});
  }
  std::vector<int32_t> Queued() const {
    std::vector<int32_t> subjects;
    for (const Process& entry : QueueOf(arsenal, QuickFunction::Armament)) subjects.push_back(entry.subject);
    return subjects;
  }

  Unit& arsenal = FindUnit(me.commander.id, Kind::ARSENAL);
};

TEST_F(EconomyTest, IncomeIsWhatTheRoleIsTold) {
  const auto before = me.Last<SynRoleInfo>();
  const auto& stock = before.cities.First().resMap;
  // 1200 seconds are a third of an hour, and rates are per hour: 3000 in money gives 1000. The
  // tolerance of 1 leaves room for rounding.
  Pass(1200);
  const auto after = me.Last<SynRoleInfo>();
  EXPECT_EQ(3000, before.moneyRate);
  EXPECT_NEAR(before.money + 1000, after.money, 1);
  EXPECT_NEAR(stock.At(Good::PEOPLE).num + stock.At(Good::PEOPLE).rate / 3,
              after.cities.First().resMap.At(Good::PEOPLE).num, 1);

  const auto collected = me.Ask<CollectionResourceReq, CollectionResourceRes>({Capital().Id()}).listResult.First();
  EXPECT_GT(collected.num, 0);
  EXPECT_NEAR(stock.At(collected.resId).rate / 3, collected.num, 1);
  EXPECT_EQ(stock.At(collected.resId).num + collected.num, AmountHeld(Capital(), collected.resId));
  // Asked again at once, there is nothing left to collect, so the same income can't be taken
  // twice.
  EXPECT_EQ(0, (me.Ask<CollectionResourceReq, CollectionResourceRes>({collected.targetId}).listResult.First().num));

  // With the capital beaten, the minute adds nothing; at 3000 an hour it would have been 50.
  Beat(Capital(), nullptr);
  Pass(60);
  EXPECT_EQ(after.money, me.Last<SynRoleInfo>().money);
}

TEST_F(EconomyTest, APriceIsPaidWholeOrNotAtAll) {
  const int32_t steel = Steel();
  // The steel is there and the money is not, so the steel must stay. A negative price would add to
  // the stock and is refused as well.
  EXPECT_THROW(Pay(arsenal, {{Good::STEEL, 10}, {Good::MONEY, 1'000'000}}), Refusal);
  EXPECT_THROW(Pay(arsenal, {{Good::STEEL, -10}}), Refusal);
  EXPECT_EQ(steel, Steel());
  Pay(arsenal, {{Good::STEEL, steel}});
  // A good that has run out must still be in what the client is told, with 0.
  EXPECT_EQ(0, me.Last<SynRoleInfo>().cities.First().resMap.At(Good::STEEL).num);
}

TEST_F(EconomyTest, ProcessesRunSideBySideAndRefundOnceWhenCancelled) {
  const int32_t steel = Steel();
  StartProcess(arsenal, {.kind = MapObjState::Leveluping, .duration = MINUTE, .refund = {{Good::STEEL, 70}}});
  StartProcess(arsenal, {.kind = MapObjState::Repairing, .duration = 10'000, .refund = {{Good::STEEL, 5}}});
  // Two kinds of work run together, but not two of the same kind.
  EXPECT_THROW(StartProcess(arsenal, {.kind = MapObjState::Repairing}), Refusal);
  EXPECT_EQ(2, me.Told(arsenal).objAttr.curState.processes.Size());
  Pass(10);
  const MapObjState state = me.Told(arsenal).objAttr.curState;
  // The repair was set to 10'000 ms and is over after 10 seconds, so only the bits for idle and
  // for the upgrade are left.
  EXPECT_EQ(1 << MapObjState::IDLE | 1 << MapObjState::Leveluping, state.value);
  EXPECT_EQ(10, state.processes.At(MapObjState::Leveluping).curTime);
  for (const Code code : {Success, WorkIsOver}) {
    EXPECT_EQ(code, (me.Ask<CancelProcessReq, CancelProcessRes>({MapObjState::Leveluping, arsenal.Id()}).code));
  }
  // Only the 70 of the cancelled upgrade comes back, and only once. The repair was finished, so
  // its 5 stays spent.
  EXPECT_EQ(steel + 70, Steel());
}

TEST_F(EconomyTest, CrystalsFinishAProcessForThePriceNamed) {
  int32_t& crystals = me.commander.role.crystal;
  const QuickFunction upgrade{QuickFunction::BuildUpLevel};
  StartProcess(arsenal, {.kind = MapObjState::Leveluping, .duration = 10 * MINUTE});
  const auto price = me.Ask<QuickProgressDiamondReq, QuickProgressDiamondRes>({arsenal.Id(), upgrade});
  EXPECT_EQ(12, price.diamond);
  EXPECT_EQ(10 * MINUTE, price.restTime);

  // Ten crystals and one diamond make 11 against a price of 12.
  crystals = 10;
  me.commander.role.gem = 1;
  me.Send<QuickProgressReq>({arsenal.Id(), upgrade});
  EXPECT_EQ(NotEnoughCrystals, me.Complaint());
  crystals = 30;
  // The second tap finds the work done and must not charge again: 30 - 12 = 18.
  for (int tap = 0; tap < 2; ++tap) me.Send<QuickProgressReq>({arsenal.Id(), upgrade});
  EXPECT_EQ(18, me.Last<SynRoleInfo>().crystal);
  EXPECT_FALSE(arsenal.Is(MapObjState::Leveluping));
}

TEST_F(EconomyTest, DiamondsStandInForCrystalsAndTheLastMinuteIsFree) {
  Role& role = me.commander.role;
  role.crystal = 10;
  role.gem = 5;
  // The first round costs 12: all 10 crystals and 2 of the 5 diamonds. The second has less than a
  // minute to go and is free, so 3 diamonds remain after both.
  for (const int64_t duration : {10 * MINUTE, MINUTE - 1}) {
    StartProcess(arsenal, {.kind = MapObjState::Leveluping, .duration = duration});
    me.Send<QuickProgressReq>({arsenal.Id(), {QuickFunction::BuildUpLevel}});
    EXPECT_EQ(0, role.crystal);
    EXPECT_EQ(3, role.gem);
  }
  EXPECT_EQ(3, arsenal.seen.level);
}

TEST_F(EconomyTest, AQueueMovesUpWhenAnEntryIsDoneCancelledOrPaidFor) {
  const QuickFunction armament{QuickFunction::Armament};
  const int32_t steel = Steel();
  for (const int32_t subject : {1, 2, 3, 4, 5, 6}) Queue(subject, MINUTE);
  // After 80 seconds the first entry is done and the second has run for 20. Cancelling that one
  // leaves four entries not yet begun, hence four full minutes.
  Pass(80);
  EXPECT_THAT(Queued(), testing::ElementsAre(2, 3, 4, 5, 6));
  CancelEntry(arsenal, armament.type, 0);
  EXPECT_EQ(steel + 2, Steel());
  EXPECT_EQ(4 * MINUTE, (me.Ask<QuickQueueAllDiamondReq, QuickQueueAllDiamondRes>({arsenal.Id(), armament}).restTime));

  // Place 1 holds subject 4 the first time. Once it is paid for, 5 has moved up there, and the
  // same request no longer fits.
  for (const Code code : {Success, QueueHasMoved}) {
    const auto reply = me.Ask<QuickQueueSingleReq, QuickQueueSingleRes>({arsenal.Id(), 1, 4, armament});
    EXPECT_EQ(code, reply.retCode);
    EXPECT_EQ(armament.type, reply.qucickFunction.type);
  }
  // Subjects 3 and 5 take 120 of the 121 seconds, so 6 has just begun. Paying for it finishes it
  // and refunds nothing.
  Pass(121);
  EXPECT_THAT(Queued(), testing::ElementsAre(6));
  EXPECT_EQ(3, (me.Ask<QuickQueueAllReq, QuickQueueAllRes>({arsenal.Id(), armament}).diamond));
  EXPECT_THAT(Queued(), testing::IsEmpty());
  EXPECT_EQ(steel + 2, Steel());
}

TEST_F(EconomyTest, WhoPaysForAnEntryThatIsDoneMeanwhileDoesntFinishTheNext) {
  const QuickFunction armament{QuickFunction::Armament};
  me.commander.role.crystal = 10;
  // Both entries have the same subject, so comparing subjects can't tell them apart. After 1.25
  // seconds the first is due but still in the queue; the request settles that and must not charge
  // for the second.
  Queue(1, 1100);
  Queue(1, MINUTE);
  Pass(1.25);
  ASSERT_EQ(2u, Queued().size());
  EXPECT_EQ(QueueHasMoved, (me.Ask<QuickQueueSingleReq, QuickQueueSingleRes>({arsenal.Id(), 0, 1, armament}).retCode));
  EXPECT_EQ(1u, Queued().size());
  EXPECT_EQ(10, me.commander.role.crystal);
}

TEST_F(EconomyTest, WhoHasntHeardThatAQueueHasMovedUpPaysForNoOtherEntry) {
  const QuickFunction armament{QuickFunction::Armament};
  me.commander.role.crystal = 100;
  const auto pay = [&](int32_t place) {
    return me.Ask<QuickQueueSingleReq, QuickQueueSingleRes>({arsenal.Id(), place, 1, armament}).retCode;
  };
  for (int i = 0; i < 5; ++i) Queue(1, MINUTE);
  // The entry is cancelled on the server's side, and the client hasn't been told yet. His place 1
  // means the entry that is gone, although an equal one stands there now.
  CancelEntry(arsenal, armament.type, 1);
  EXPECT_EQ(QueueHasMoved, pay(1));
  EXPECT_EQ(100, me.commander.role.crystal);
  Pass(2);
  EXPECT_EQ(Success, pay(1));
  EXPECT_EQ(Success, pay(1)) << "he knows of what he has moved himself";
}

TEST_F(EconomyTest, AWholeQueueCostsNoMoreThanItsEntriesOneByOne) {
  const QuickFunction armament{QuickFunction::Armament};
  for (const int32_t subject : {1, 2}) Queue(subject, 4 * MINUTE);
  for (const int32_t index : {0, 1}) {
    const QuickQueueSingleDiamondReq::Data ask{arsenal.Id(), index, index + 1, armament};
    // Each entry costs 3 by itself, and the two together must come to 6, no more.
    EXPECT_EQ(3, (me.Ask<QuickQueueSingleDiamondReq, QuickQueueSingleDiamondRes>(ask).diamond));
  }
  EXPECT_EQ(6, (me.Ask<QuickQueueAllDiamondReq, QuickQueueAllDiamondRes>({arsenal.Id(), armament}).diamond));
}

TEST_F(EconomyTest, ACityChangesHandsWithItsAnnexesButWithoutItsWork) {
  Client rival(battle, NewRole("Bo"));
  Unit &city = Capital(), &second = FindUnit(RAIDERS, Kind::CITY), &village = FindUnit(VILLAGERS, Kind::VILLAGE);
  HandOver(village, me.commander.id);
  HandOver(second, me.commander.id);
  EXPECT_EQ(&city, HomeOf(village));
  // A refund of 500 would show in the stock. The work is dropped with the change of owner and
  // nothing is paid back, so the steel stays the same.
  Queue(500, MINUTE);
  const int32_t steel = Steel();

  HandOver(city, rival.commander.id);
  EXPECT_EQ(rival.commander.id, arsenal.OwnerId());
  EXPECT_EQ(&city, CityOf(arsenal));
  EXPECT_THAT(Queued(), testing::IsEmpty());
  EXPECT_EQ(steel, AmountHeld(arsenal, Good::STEEL));
  EXPECT_EQ(2, rival.Last<SynCityList>().cities.Size());
  // The city he has left becomes his capital, and the village, tied to the lost city until now,
  // gets it as its home.
  EXPECT_EQ(second.Id().instance, me.Last<SynRoleInfo>().capitalId);
  EXPECT_EQ(&second, HomeOf(village));
}

}  // namespace
}  // namespace server
