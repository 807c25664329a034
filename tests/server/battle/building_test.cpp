/*
 * Plays building orders through a test client and checks the answers of the battle server. Each
 * test sends requests, reads the complaint that comes back, lets battle time pass where jobs must
 * run, and then compares stock, annexes, waiting jobs or pushed news with what stood before. The
 * fixture wraps the common requests, so that a test reads as a list of orders and expected codes.
 * Steel is the usual witness that a price was taken, refused or given back.
 */
#include "config/kinds.hpp"
#include "protocol/ls/bubble.hpp"
#include "protocol/ls/build.hpp"
#include "protocol/ls/view.hpp"
#include "server/battle/building/costs.hpp"
#include "server/battle/building/jobs.hpp"
#include "server/battle/commanders/buffs.hpp"
#include "server/battle/work/processes.hpp"
#include "server/lobby/pushes.hpp"
#include "server/lobby/store/products.hpp"
#include "server/words.hpp"
#include "tests/server/battle/field.hpp"

namespace server {
namespace {

using namespace kx::ls::protocol::bubble;
using namespace kx::ls::protocol::globallist;
using kx::ls::protocol::view::ProtectSystemBuyReq;
using kx::ls::protocol::view::ProtectSystemInfoRep;

class BuildingTest : public FieldTest {
 protected:
  int32_t Steel() const { return AmountHeld(Capital(), Good::STEEL); }
  /// The first three are taken from the start.
  Vector2D Plot(size_t index) const { return battle.ground.FindSite(Capital().territory)->plots.at(index); }
  // Sends the order and returns the server's answer to it, Success included, so a call both acts
  // and reports. The tests use plots from 3 upwards for new buildings, because the lower ones are
  // occupied at the start.
  int32_t Build(int32_t kind, size_t plot) {
    me.Send<CreateCommonBuildingReq>({kind, Plot(plot)});
    return me.Complaint();
  }
  int32_t Upgrade(const Unit& building) {
    me.Send<UpgradeBuildingReq>({building.Id()});
    return me.Complaint();
  }
  BuildListInfoRes::Data Overview() { return me.Ask<BuildListInfoReq, BuildListInfoRes>({Capital().Id()}); }
  // Credits the product straight to the role from the pay table instead of sending a request. The
  // table must hold the product, as the result of the lookup is dereferenced at once.
  void BuyWaitingQueue() {
    constexpr int32_t PRODUCT = 8;
    Credit(world, me.commander.role, *world.tables.GetConfig<kx::path::TPayPrototype>().Get(PRODUCT), "order");
  }
  // Takes the first event of the reply, so the server must answer with at least one event for the
  // type asked.
  BubbleEvent Bubble(int32_t type) { return me.Ask<BubbleEventReq, BubbleEventRes>({type}).bubleEventList.First(); }
  BubbleEventOprateRes::Data Operate(const BubbleEvent& event) {
    return me.Ask<BubbleEventOprateReq, BubbleEventOprateRes>({event});
  }

  // Bound once, when the fixture is built. A test that has the arsenal demolished must not touch
  // this reference afterwards.
  Unit& arsenal = FindUnit(me.commander.id, Kind::ARSENAL);
};

// The list is asked for once, and every offer is then built and cancelled on the same plot. All
// comparisons use that first list, so a price that wasn't fully returned would also upset the
// offers after it.
TEST_F(BuildingTest, EveryOfferCostsWhatItNamesAndCancellingGivesThatBack) {
  Capital().SetLevel(2);
  const auto list = me.Ask<kx::ls::protocol::build::BuildBuildingListReq, BuildingListRes>({Capital().Id()});
  ASSERT_GE(list.createUnitInfoList.Size(), 7u);
  for (const CreateUnitInfo& offer : list.createUnitInfoList) {
    SCOPED_TRACE(offer.type);
    ASSERT_EQ(Success, Build(offer.type, 3));
    EXPECT_EQ(list.money - offer.money, AmountHeld(Capital(), Good::MONEY));
    EXPECT_EQ(list.people, AmountHeld(Capital(), Good::PEOPLE)) << "the menu shows no people";
    for (const auto& [goods, amount] : offer.ress)
      EXPECT_EQ(list.ress.At(goods) - amount, AmountHeld(Capital(), goods));
    const Unit& site = *AnnexesOf(Capital()).back();
    // The menu counts in seconds and the job in milliseconds: an offer of 60 must give a duration
    // of 60000.
    EXPECT_EQ(offer.time * 1000, FindJobOf(site)->duration);
    me.Send<CancelProcessReq>({MapObjState::Buiding, site.Id()});
    EXPECT_EQ(3u, AnnexesOf(Capital()).size());
    EXPECT_EQ(list.ress.At(Good::STEEL), Steel());
  }
}

// Plot 3 is filled first. The later orders go to the free plot 4, so each is refused for its own
// reason and not for the plot. Money drops to 1 last, or lack of stock could hide the other
// reasons.
TEST_F(BuildingTest, RefusalsCostNothing) {
  ASSERT_EQ(Success, Build(Kind::SUPPLY_DEPOT, 3));
  const int32_t steel = Steel();
  EXPECT_EQ(PlotTaken, Build(Kind::GUN_TOWER, 3));
  EXPECT_EQ(EnoughOfThatKind, Build(Kind::SUPPLY_DEPOT, 4));
  EXPECT_EQ(WrongPlace, Build(Kind::NAVAL_BASE, 4));
  EXPECT_EQ(ConditionUnmet, Build(Kind::AIR_BASE, 4));
  EXPECT_EQ(ConditionUnmet, Upgrade(arsenal));
  me.commander.money = 1;
  EXPECT_EQ(NotEnoughStock, Build(Kind::GUN_TOWER, 4));
  EXPECT_EQ(steel, Steel());
}

TEST_F(BuildingTest, RuinsAndWhoHasNoCityAreRefusedForThat) {
  Beat(arsenal, nullptr);
  EXPECT_EQ(NotAtWork, Upgrade(arsenal));
  const Unit& village = Put(Kind::VILLAGE, At(0));
  Beat(Capital(), nullptr);
  EXPECT_EQ(CentreInRuins, Upgrade(Capital()));
  // With the capital gone the commander has no city left, so even a village that stands can
  // neither be upgraded nor collected from.
  HandOver(Capital(), VILLAGERS);
  EXPECT_EQ(NoCity, Upgrade(village));
  me.Send<CollectionResourceReq>({village.Id()});
  EXPECT_EQ(NoCity, me.Complaint());
}

TEST_F(BuildingTest, JobsWaitForTwoQueuesOnceThatIsBought) {
  ASSERT_EQ(Success, Build(Kind::SUPPLY_DEPOT, 3));
  ASSERT_EQ(Success, Build(Kind::GUN_TOWER, 4));
  // The depot and the tower occupy both building queues, so a third job is refused until waiting
  // is bought.
  EXPECT_EQ(BuildQueuesBusy, Upgrade(Capital()));
  BuyWaitingQueue();
  EXPECT_EQ(1u, me.Take<BuySuccessRes>().size());
  EXPECT_GT(Overview().queueEndTime, world.clock.Now());

  ASSERT_EQ(Success, Upgrade(Capital()));
  EXPECT_EQ(AlreadyWaiting, Upgrade(Capital()));
  const int32_t steel = Steel();
  // With the capital's upgrade these three make four waiting jobs, which fills the list. A waiting
  // job already holds its plot: plot 7 counts as taken, while the free plot 8 meets the full list.
  for (const size_t plot : {5, 6, 7}) ASSERT_EQ(Success, Build(Kind::GUN_TOWER, plot));
  EXPECT_EQ(PlotTaken, Build(Kind::BARRACKS, 7));
  EXPECT_EQ(WaitingQueueFull, Build(Kind::BARRACKS, 8));
  // Index 1 is the first tower, behind the upgrade at index 0. Three requests remove the towers
  // one after another as the rest move up, and the fourth finds nothing there, so one job stays
  // and the towers' steel is back.
  for (int tap = 0; tap < 4; ++tap) me.Send<BuildDelQueueReq>({Capital().Id(), MapObjState::Buiding, 1});
  EXPECT_EQ(1u, me.Last<BuildDelQueueRep>().waitQueue.Size());
  EXPECT_EQ(steel, Steel());

  Pass(61);
  EXPECT_TRUE(Overview().waitQueue.IsEmpty());
  EXPECT_EQ(MapObjState::Leveluping, Overview().currBuildInfoMap.At(Capital().Id()).currState.type);
  Pass(120);
  EXPECT_EQ(2, Capital().seen.level);
  // Steel was noted after the upgrade had been queued. That it is still the same shows that a
  // waiting job pays on being queued and not again on starting.
  EXPECT_EQ(steel, Steel());
  EXPECT_EQ(int32_t(BuildNews::Upgraded), me.Last<InternalAffairsRequestRes>().type);
}

TEST_F(BuildingTest, ABeatenCityGivesUpItsJobsAndIsPacifiedFirst) {
  BuyWaitingQueue();
  const int32_t steel = Steel();
  // Two towers start and the third waits, so the defeat has to return the price of running and
  // waiting jobs alike.
  for (const size_t plot : {3, 4, 5}) ASSERT_EQ(Success, Build(Kind::GUN_TOWER, plot));
  Beat(Capital(), nullptr);
  for (Unit* annex : AnnexesOf(Capital())) Beat(*annex, nullptr);
  EXPECT_EQ(3u, AnnexesOf(Capital()).size()) << "building sites leave no ruins";
  EXPECT_TRUE(Overview().waitQueue.IsEmpty());
  EXPECT_EQ(steel, Steel());
  Pass(25);
  const auto& news = me.commander.role.State<Pushes>().kept;
  EXPECT_EQ(news.Last().content, Words("PUSH_STILL_IN_RUINS", Capital().seen.name));
  Unit& village = FindUnit(VILLAGERS, Kind::VILLAGE);
  HandOver(village, me.commander.id);
  // The beater is a unit of the enemy side, so this time the news must name the raiders as well as
  // the village.
  Beat(village, &Put(Kind::STUART, village.Place(), Side::Enemy));
  Pass(25);
  EXPECT_EQ(news.Last().content, Words("PUSH_SHOT_TO_RUINS", village.seen.name, NameOfParty(battle, RAIDERS)));

  me.Send<StartPacifyReq>({arsenal.Id()});
  EXPECT_EQ(CentreInRuins, me.Complaint());
  // Asks for pacification and lets time run until the ruin stands again; the result is false if
  // that never happens. The capital has to come first, since an annex is refused while its centre
  // lies in ruins.
  const auto restore = [&](const Unit& ruin) {
    me.Send<StartPacifyReq>({ruin.Id()});
    return PassUntil([&] { return !ruin.IsBeaten(); });
  };
  EXPECT_TRUE(restore(Capital()));
  EXPECT_EQ(news.Last().content,
            Words("PUSH_ANNEX_IN_RUINS", Capital().seen.name, AnnexesOf(Capital()).front()->kind.name));
  EXPECT_TRUE(restore(arsenal));
}

TEST_F(BuildingTest, RepairGoesBitByBitAndDemolitionFreesThePlot) {
  const int32_t full = arsenal.Strength();
  arsenal.SetStrength(full / 2);
  me.Send<StartRepairReq>({arsenal.Id()});
  Pass(45);
  // Half the strength is missing and half of that returns in 45 seconds: 200 of 400 becomes about
  // 300. The next 46 seconds bring the rest, with a second to spare.
  EXPECT_NEAR(full * 3 / 4, arsenal.Strength(), 3);
  Pass(46);
  EXPECT_EQ(full, arsenal.Strength());
  EXPECT_FALSE(arsenal.Is(MapObjState::Repairing));

  me.Send<DestroyBuildingReq>({arsenal.Id()});
  Pass(16);
  EXPECT_EQ(Success, Build(Kind::SUPPLY_DEPOT, 0));
}

TEST_F(BuildingTest, TheTaxIsPaidOnceAndAnEndedCoolDownDoesNothingByItself) {
  const BubbleEvent ready = Bubble(BubbleEvent::Type_Tax);
  const double money = me.commander.money;
  EXPECT_EQ(750, Operate(ready).goods.At(Good::MONEY));
  const auto again = Operate(ready);
  EXPECT_TRUE(again.goods.IsEmpty());
  EXPECT_EQ(money + 750, me.commander.money);

  // The cool-down is in milliseconds; dividing and adding one passes its end, so 4500 becomes 5
  // seconds.
  Pass(again.bubble.cd / 1000 + 1);
  EXPECT_EQ(BubbleEvent::State_Trigger, me.Last<BubbleEventRes>().bubleEventList.Last().state);
  // The bubble from the cool-down is sent again after the server has announced the new state, and
  // still it yields nothing.
  EXPECT_TRUE(Operate(again.bubble).goods.IsEmpty());
}

TEST_F(BuildingTest, ATruceIsFreeOnceAndThenCostsItsPrice) {
  const auto use = [&](int32_t goods, bool buys) {
    return me.Ask<ProtectSystemBuyReq, ProtectSystemInfoRep>({battle.id, Capital().Id(), buys, goods});
  };
  me.commander.role.gem = 100;
  EXPECT_TRUE(use(Good::TRUCE_8, false).freeNumMap.IsEmpty());
  // The free truce of 8 hours is used up. Asking for 24 hours without buying is refused, and the
  // time left stays at 8.
  EXPECT_EQ(8 * 3600, use(Good::TRUCE_24, false).remainTime);
  EXPECT_EQ(NotEnoughGoods, me.Complaint());
  // The first tap buys 24 hours on top of 8. The second leaves the 32 hours as they are and costs
  // nothing, so 80 of the 100 gems are spent in all.
  for (int tap = 0; tap < 2; ++tap) EXPECT_EQ(32 * 3600, use(Good::TRUCE_24, true).remainTime);
  EXPECT_EQ(20, me.commander.role.gem);
  EXPECT_TRUE(arsenal.figures.isInvincible);
}

TEST_F(BuildingTest, NothingIsBuiltAroundAPlaceThatIsBeingRebuilt) {
  const kx::path::BuildingCost& tower = *FindCost(battle, Kind::GUN_TOWER, 1);
  BuyWaitingQueue();
  const Site& site =
      *std::ranges::find_if(battle.ground.Sites(), [&](const Site& each) { return each.plots.size() == 4; });
  Unit& village =
      *battle.Place({.owner = me.commander.id, .kind = Kind::VILLAGE, .place = site.centre, .centreOf = &site});
  const int32_t steel = Steel();
  const auto build = [&](size_t plot) {
    me.Send<CreateCommonBuildingReq>({Kind::GUN_TOWER, site.plots[plot]});
    return me.Complaint();
  };
  ASSERT_EQ(Success, build(0));
  ASSERT_EQ(Success, build(1));
  me.Send<CreateCenterBuildingReq>({Kind::STRONGHOLD, village.Id()});
  EXPECT_EQ(Busy, build(2));
  // What is missing beyond the two towers is the price of the rebuilding. With 1000 steel at
  // first, 100 for a tower and 500 left, it is 300.
  const int32_t price = steel - 2 * tower.numValue1 - Steel();
  Pass(tower.costTime + 2);
  EXPECT_EQ(1u, AnnexesOf(village).size()) << "the other waits";
  FinishProcess(village, MapObjState::RebuildingToDistrict);
  // The tower that was still waiting is paid back when the rebuilding ends. In the same example
  // 600 steel remain: 1000 less 300 less one tower.
  EXPECT_EQ(steel - price - tower.numValue1, Steel());
}

TEST_F(BuildingTest, AWaitingJobIsntCancelledWhileNoCityCouldTakeItsPriceBack) {
  const Site& site =
      *std::ranges::find_if(battle.ground.Sites(), [&](const Site& each) { return each.plots.size() == 4; });
  Unit& village =
      *battle.Place({.owner = me.commander.id, .kind = Kind::VILLAGE, .place = site.centre, .centreOf = &site});
  BuyWaitingQueue();
  // Fills the village's idle queues, however many there are. The number of annexes serves as the
  // index of the next free plot, so the order that follows has to wait.
  while (IdleBuildQueuesOf(village) > 0) {
    me.Send<CreateCommonBuildingReq>({Kind::GUN_TOWER, site.plots[AnnexesOf(village).size()]});
    ASSERT_EQ(Success, me.Complaint());
  }
  me.Send<CreateCommonBuildingReq>({Kind::GUN_TOWER, site.plots.back()});
  ASSERT_EQ(1u, ListWaiting(village).Size());
  HandOver(Capital(), VILLAGERS);
  me.Send<BuildDelQueueReq>({village.Id(), MapObjState::Buiding, 0});
  EXPECT_EQ(NoCity, me.Complaint());
  EXPECT_EQ(1u, ListWaiting(village).Size());
}

TEST_F(BuildingTest, TheNextCapitalIsACityThatStands) {
  // The ruined city is put down before the standing one, so taking simply the first city would
  // fail here.
  Beat(Put(Kind::CITY, At(0)), nullptr);
  const Unit& standing = Put(Kind::CITY, At(200));
  HandOver(Capital(), VILLAGERS);
  EXPECT_EQ(&standing, &Capital());
}

TEST_F(BuildingTest, ATruceOutlivesTheRebuildingOfItsPlace) {
  Unit& village = Put(Kind::VILLAGE, At(0));
  AddBuff(village, PROTECTION, 3600);
  me.Send<CreateCenterBuildingReq>({Kind::STRONGHOLD, village.Id()});
  FinishProcess(village, MapObjState::RebuildingToDistrict);
  // The place is looked up under its new kind, and the truce must still have its full hour.
  EXPECT_EQ(3600, BuffSecondsLeft(FindUnit(me.commander.id, Kind::STRONGHOLD), PROTECTION));
}

}  // namespace
}  // namespace server
