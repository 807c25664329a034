/*
 * Checks how weapons become troops and how troops are kept fit for the field. Weapons made in the
 * arsenal land in the capital's stock, the barracks draw on that stock to form troops, and a base
 * holds them as cargo, where they are filled up, trained, split or combined. A test sends requests
 * through the client or calls the server's functions directly, lets the battle run with Pass, and
 * then compares stock, cargo and answer codes. Stock is often read before an order, because what a
 * refusal or a cancel must leave unchanged is measured against it.
 */
#include "config/kinds.hpp"
#include "protocol/ls/army/supplyArmy.hpp"
#include "protocol/ls/globallist.hpp"
#include "protocol/ls/supply.hpp"
#include "server/battle/building/jobs.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/production/forming.hpp"
#include "server/battle/production/lines.hpp"
#include "server/battle/production/weapons.hpp"
#include "server/battle/saving/saved_battles.hpp"
#include "server/battle/supply/rations.hpp"
#include "server/battle/troops/carrying.hpp"
#include "server/lobby/alliances/alliances.hpp"
#include "server/lobby/goods.hpp"
#include "server/lobby/pushes.hpp"
#include "tests/server/battle/field.hpp"

namespace server {
namespace {

using namespace kx::ls::protocol::army::supplyArmy;
using namespace kx::ls::protocol::quick;
using namespace kx::ls::protocol::supply;

// Adds to the field the two buildings that weapons and men pass through, with shorthands for the
// capital's stock and the barracks' cargo.
class ProductionTest : public FieldTest {
 protected:
  static constexpr int32_t WEAPONS = 3;

  // Reads the capital's stock, where the arsenal delivers and from which the barracks take, so one
  // number shows both sides of an order.
  int32_t Held(int32_t goods) const { return AmountHeld(Capital(), goods); }
  // The troop has to stand on the map before TakeIn can move it into the barracks. It skips the
  // forming queue and takes nothing from a test's stock of weapons.
  Unit& Station(int32_t kind, int32_t size) {
    Unit& troop = Put(kind, At(0), Side::Own, size);
    TakeIn(barracks, troop);
    return troop;
  }
  // With an empty id the order forms a new troop; with the id of a troop in the barracks it adds
  // men to that one. The code is returned rather than asserted, so refusals can be tested too.
  int32_t Form(int32_t kind, int32_t count, const MapObjId& into = {}) {
    return me.Ask<CreateArmy, CreateArmyRes>({.factoryId = barracks.Id(), .type = kind, .num = count, .id = into})
        .retCode;
  }
  // Keeps the order of the cargo, so an expected list also says which troop comes first.
  std::vector<int32_t> Sizes() const {
    std::vector<int32_t> sizes;
    for (const MapObjId& id : barracks.cargo) sizes.push_back(battle.Find(id)->Count());
    return sizes;
  }

  // Both are bound while the fixture is built, after FieldTest has set up the battle and the
  // client. They refer to the units themselves, so SetLevel or Beat on them changes the battle
  // under test.
  Unit& arsenal = FindUnit(me.commander.id, Kind::ARSENAL);
  Unit& barracks = FindUnit(me.commander.id, Kind::BARRACKS);
};

TEST_F(ProductionTest, ANewcomerHasATroopInTheFieldWithinTwoMinutes) {
  OrderWeapons(me.commander, arsenal.Id(), Kind::RIFLEMEN, 200);
  Pass(60);
  OrderTroop(me.commander, barracks.Id(), Kind::RIFLEMEN, 200);
  Pass(30);
  // Saved halfway through the forming: the restored copy must still hold the entry, while the
  // original battle runs on for the second half.
  const auto restored = ReadBattle(world, WriteBattle(battle));
  EXPECT_EQ(1u, QueueOf(*restored->Find(barracks.Id()), QuickFunction::ArmyForm).Size());
  Pass(30);
  ASSERT_EQ(Sizes(), std::vector{200});
  const Unit& troop = *battle.Find(barracks.cargo.First());
  auto& news = me.commander.role.State<Pushes>().kept;
  ASSERT_EQ(PushMsgType::ArmyTroopIsComplete, news.Last().Type());
  // Set back by hand, so that the check below proves that unloading the troop is what marks the
  // news as announced.
  news[news.Size() - 1].isAnnounced = false;
  me.Ask<UnloadReq, UnloadRep>({barracks.Id(), barracks.cargo.Copy()});
  EXPECT_FALSE(troop.IsInside());
  EXPECT_TRUE(news.Last().isAnnounced) << "he has seen to it";
  EXPECT_EQ(0, Held(Kind::RIFLEMEN));
  for (const Vector2D& plot : battle.ground.FindSite(Capital().territory)->plots) {
    EXPECT_GT(Distance(troop.Place(), plot), 27) << "he hides no building";
  }
}

TEST_F(ProductionTest, OrdersThatCannotBeMetCostNothing) {
  // Enough rifles and planes are in stock, so the refusals further down come from the size, the
  // kind or the base and not from a shortage. Stuarts are left out on purpose for NotEnoughStock.
  Receive(Capital(), {{Kind::RIFLEMEN, 1000}, {Kind::SPITFIRE, 5}});
  const int32_t money = Held(Good::MONEY);
  for (const auto& [weapon, count, code] : {std::tuple{Kind::RIFLEMEN, 0, BadOrderSize},
                                            {Kind::RIFLEMEN, -5, BadOrderSize},
                                            {Kind::RIFLEMEN, 601, BadOrderSize},
                                            {Kind::LONG_TOM, 1, WeaponLocked},
                                            {12345, 1, NoSuchThing}}) {
    // The bounds are tried from both sides: 0 and -5 are too few, 601 is too many. The unknown
    // kind 12345 gets its own code, different from that of a known but locked weapon.
    me.Send<ManufactureReq>({arsenal.Id(), {WEAPONS}, weapon, count});
    EXPECT_EQ(code, me.Complaint()) << weapon << " x" << count;
  }
  EXPECT_EQ(NotEnoughStock, Form(Kind::STUART, 1));
  EXPECT_EQ(WrongBase, Form(Kind::SPITFIRE, 1));
  // A troop holds 200 riflemen, so 201 is the smallest order that fails for lack of room.
  EXPECT_EQ(NoRoomInTroop, Form(Kind::RIFLEMEN, 201));
  // This troop belongs to him but stands in the field, and men can join a troop only inside the
  // base.
  EXPECT_EQ(NotInBase, Form(Kind::RIFLEMEN, 1, Put(Kind::RIFLEMEN, At(0), Side::Own, 5).Id()));
  // Once beaten, the arsenal refuses even the plain order for one rifleman that its stock and size
  // limits would allow.
  Beat(arsenal, nullptr);
  me.Send<ManufactureReq>({arsenal.Id(), {WEAPONS}, Kind::RIFLEMEN, 1});
  EXPECT_EQ(NotAtWork, me.Complaint());
  EXPECT_EQ(money, Held(Good::MONEY));
}

TEST_F(ProductionTest, AQueueHasItsPlacesAndACancelNamesItsEntry) {
  const int32_t steel = Held(Good::STEEL);
  // The queue has two places, so the third order is refused and must not be charged. Ten riflemen
  // cost 10 steel and ten Stuarts 400, which makes 410 in all.
  for (const int32_t weapon : {Kind::RIFLEMEN, Kind::STUART, Kind::RIFLEMEN})
    me.Send<ManufactureReq>({arsenal.Id(), {WEAPONS}, weapon, 10});
  EXPECT_EQ(QueueFull, me.Complaint());
  EXPECT_EQ(steel - 10 - 400, Held(Good::STEEL));

  // A double tap sends the same cancel twice. The first removes the riflemen at place 0 and the
  // Stuarts move up; the second still names riflemen, finds Stuarts there and is refused. Without
  // the kind in the request, it would have cancelled the wrong order.
  for (int tap = 0; tap < 2; ++tap) me.Send<CancelQueueReq>({arsenal.Id(), {WEAPONS}, Kind::RIFLEMEN, 0});
  EXPECT_EQ(QueueHasMoved, me.Complaint());
  EXPECT_EQ(steel - 400, Held(Good::STEEL));
  // The number of places depends on the vip level: two before, three from here on.
  me.commander.role.vip = 1;
  const QueueInfo queue = me.Ask<ManufactureInfoReq, ManufactureInfoRes>({arsenal.Id()}).queueinfo;
  EXPECT_THAT(queue.buildList, testing::ElementsAre(Kind::STUART));
  EXPECT_EQ(3, queue.maxQueueCount);
}

// The second unlock is refused before it is charged, so the money falls by 500 once, and the
// weapon can then be ordered.
TEST_F(ProductionTest, AWeaponIsUnlockedOnce) {
  arsenal.SetLevel(2);
  const int32_t money = Held(Good::MONEY);
  EXPECT_EQ(Success, (me.Ask<UnlockWeaponReq, UnlockWeaponRes>({arsenal.Id(), Kind::HALF_TRACK}).code));
  EXPECT_EQ(UnlockedAlready, (me.Ask<UnlockWeaponReq, UnlockWeaponRes>({arsenal.Id(), Kind::HALF_TRACK}).code));
  EXPECT_EQ(money - 500, Held(Good::MONEY));
  EXPECT_NO_THROW(OrderWeapons(me.commander, arsenal.Id(), Kind::HALF_TRACK, 1));
}

TEST_F(ProductionTest, TroopsThatAreBeingFormedCountTowardsTheLimit) {
  Receive(Capital(), {{Kind::RIFLEMEN, 1000}});
  const Unit& troop = Station(Kind::RIFLEMEN, 150);
  while (CountTroops(me.commander) < TroopLimit(me.commander) - 1) Put(Kind::RIFLEMEN, At(0));
  EXPECT_EQ(Success, Form(Kind::RIFLEMEN, 10));
  // The ten men are still in the queue, yet their troop is counted already. Otherwise several
  // orders could be queued at the limit and overshoot it together.
  EXPECT_EQ(TroopLimit(me.commander), me.Last<SynRoleInfo>().curArmyNum);
  EXPECT_EQ(TooManyTroops, Form(Kind::RIFLEMEN, 10));
  // Splitting makes one more troop, so it meets the same limit as forming one.
  me.Send<QuickBreakUpArmy>({barracks.Id(), 50, troop.Id()});
  EXPECT_EQ(TooManyTroops, me.Complaint());

  // Reinforcing adds no troop and is allowed at the limit. Queued men count towards the room,
  // though: 150 + 40 leaves 10 places, so 11 more are refused.
  EXPECT_EQ(Success, Form(Kind::RIFLEMEN, 40, troop.Id()));
  EXPECT_EQ(NoRoomInTroop, Form(Kind::RIFLEMEN, 11, troop.Id()));
  Pass(16);
  EXPECT_EQ(Sizes(), (std::vector{190, 10}));
}

TEST_F(ProductionTest, WhatWasOrderedForATroopThatLeavesIsGivenBack) {
  Receive(Capital(), {{Kind::RIFLEMEN, 100}});
  const MapObjId troop = Station(Kind::RIFLEMEN, 50).Id();
  ASSERT_EQ(Success, Form(Kind::RIFLEMEN, 100, troop));
  // A troop with recruits on order can't be disbanded, but it can still be sent out, and then the
  // order lapses.
  me.Send<SeveranceArmyReq>({barracks.Id(), {troop}});
  EXPECT_EQ(TroopIsQueued, me.Complaint());
  SendOut(me.commander, barracks.Id(), {troop});
  // One step of the battle is enough to notice that the troop has gone and to return its 100 men.
  // The longer wait after it shows that they don't also arrive in the troop.
  Pass(1);
  EXPECT_EQ(100, Held(Kind::RIFLEMEN));
  Pass(60);
  EXPECT_EQ(50, battle.Find(troop)->Count());
}

TEST_F(ProductionTest, TheListOfTroopsTellsWhatIsDoneForThem) {
  using namespace kx::ls::protocol::globallist;
  barracks.SetLevel(3);
  Receive(Capital(), {{Kind::RIFLEMEN, 100}});
  Unit& troop = Station(Kind::RIFLEMEN, 50);
  // Without wounded there would be nothing to fill up, and the supply order below would have no
  // work to queue.
  troop.seen.objAttr.woundedNum = 10;
  const auto activity = [&] {
    return me.Ask<ArmyListGroupArmyListReq, ArmyListGroupArmyListRes>({0}).armies.First().armyState.state;
  };
  EXPECT_EQ(ArmyState::Loading, activity());
  me.Send<SupplyArmyReq>({0, {troop.Id()}, barracks.Id()});
  EXPECT_EQ(ArmyState::Supplying, activity());
}

TEST_F(ProductionTest, NobodyPaysCrystalsForATroopThatHasLeft) {
  barracks.SetLevel(3);
  Receive(Capital(), {{Kind::RIFLEMEN, 100}});
  Grant(world, me.commander.role, {{Good::CRYSTALS, 100}});
  const int32_t crystals = Owned(me.commander.role, Good::CRYSTALS);
  const QuickFunction fillUp{QuickFunction::ArmySupply};
  // Both ways of paying to finish at once are tried after the troop has left: for a single entry
  // and for the whole queue. Neither may take crystals, and the riflemen set aside for the wounded
  // must be back in stock after both rounds.
  for (const bool areAll : {false, true}) {
    Unit& troop = Station(Kind::RIFLEMEN, 50);
    troop.seen.objAttr.woundedNum = 10;
    me.Send<SupplyArmyReq>({0, {troop.Id()}, barracks.Id()});
    ASSERT_EQ(1u, QueueOf(barracks, fillUp.type).Size());
    LetAllOut(barracks, barracks.Place());
    if (areAll) {
      me.Send<QuickQueueAllReq>({barracks.Id(), fillUp});
    } else {
      me.Send<QuickQueueSingleReq>({barracks.Id(), 0, Kind::RIFLEMEN, fillUp});
    }
  }
  EXPECT_EQ(crystals, Owned(me.commander.role, Good::CRYSTALS));
  EXPECT_EQ(100, Held(Kind::RIFLEMEN));
}

TEST_F(ProductionTest, ATroopThatIsFilledUpOrTrainedGetsNoRecruitsMeanwhile) {
  barracks.SetLevel(3);
  Receive(Capital(), {{Kind::RIFLEMEN, 200}});
  Unit& troop = Station(Kind::RIFLEMEN, 120);
  troop.seen.objAttr.woundedNum = 40;
  me.Send<SupplyArmyReq>({0, {troop.Id()}, barracks.Id()});
  // 120 men and 80 recruits would make exactly 200, but the 40 wounded are on their way back, and
  // 240 would not fit.
  EXPECT_EQ(TroopIsQueued, Form(Kind::RIFLEMEN, 80, troop.Id())) << "there will be no room for them";
  Pass(60);
  EXPECT_EQ(160, troop.Count());
  me.Send<UpLevelArmyReq>({0, {troop.Id()}, barracks.Id()});
  // Here the numbers would fit, 160 + 40 = 200, but the running training was priced for 160 men.
  EXPECT_EQ(TroopIsQueued, Form(Kind::RIFLEMEN, 40, troop.Id())) << "nobody has paid for their training";
}

TEST_F(ProductionTest, WhatNoCityCouldTakeBackIsntCancelled) {
  Unit& village = FindUnit(VILLAGERS, Kind::VILLAGE);
  HandOver(village, me.commander.id);
  const Vector2D plot = battle.ground.FindSite(village.territory)->plots.front();
  Unit& base = *battle.Place({me.commander.id, Kind::BARRACKS, plot, 1, 3, village.Id().instance});
  Receive(Capital(), {{Kind::RIFLEMEN, 200}});
  OrderTroop(me.commander, base.Id(), Kind::RIFLEMEN, 100);
  Unit& troop = Put(Kind::RIFLEMEN, At(0), Side::Own, 50);
  troop.seen.objAttr.woundedNum = 40;
  TakeIn(base, troop);
  me.Send<SupplyArmyReq>({0, {troop.Id()}, base.Id()});
  StartProcess(base, {.kind = MapObjState::Leveluping, .duration = MINUTE, .refund = {{Good::STEEL, 70}}});
  // From here on the capital belongs to others, so a refund has nowhere to go. It comes last
  // because the stock and the three jobs need the capital while they are set up.
  HandOver(Capital(), VILLAGERS);

  // Forming, filling up and upgrading are cancelled by separate requests, and each must refuse
  // rather than drop the job and lose its goods.
  EXPECT_EQ(NoCity, (me.Ask<CancelCreateArmy, CancelCreateArmyRes>({base.Id(), Kind::RIFLEMEN, 0}).retCode));
  EXPECT_EQ(NoCity, (me.Ask<CancelSupplyArmyReq, CancelSupplyArmyRep>({troop.Id(), base.Id(), 0}).retCode));
  EXPECT_EQ(NoCity, (me.Ask<CancelProcessReq, CancelProcessRes>({MapObjState::Leveluping, base.Id()}).code));
  Pass(61);
  // The stationed troop and the newly formed one.
  EXPECT_EQ(2u, base.cargo.Size()) << "the work goes on";
}

TEST_F(ProductionTest, SplittingAndCombiningLoseNoManAndMakeNoSupplies) {
  Unit& troop = Station(Kind::RIFLEMEN, 150);
  troop.seen.objAttr.woundedNum = 30;
  SetRation(troop, Good::FOOD, 0);
  // The wounded are shared by headcount: 50 of 150 men take 10 of the 30. The new half gets no
  // food either, since its parent had none.
  me.Send<QuickBreakUpArmy>({barracks.Id(), 50, troop.Id()});
  const auto halves = me.Last<StockInfoRep>().loadList;
  ASSERT_EQ(Sizes(), (std::vector{100, 50}));
  EXPECT_EQ(10, halves[1].woundedNum);
  EXPECT_EQ(0, halves[1].food);

  Station(Kind::RIFLEMEN, 100);
  kxio::List<MapObjId> twice = barracks.cargo.Copy();
  // The first troop is named twice. Counted twice, its 100 men would turn 250 into 350.
  twice.Add(troop.Id());
  me.Send<QuickConsolidationArmy>({barracks.Id(), twice});
  EXPECT_EQ(Sizes(), (std::vector{200, 50}));
  // The first troop fills up from 100 to 200 with the 50 hungry men and 50 of the fresh ones.
  // Those bring 24 rations each, so it holds 1200 and no more.
  EXPECT_EQ(50 * 24, RationOf(troop, Good::FOOD).amount);
}

TEST_F(ProductionTest, HalfOfTheLostAreWoundedAndComeBackInABase) {
  barracks.SetLevel(3);
  Receive(Capital(), {{Kind::RIFLEMEN, 100}});
  Unit& troop = Put(Kind::RIFLEMEN, At(0));
  Unit& enemy = Put(Kind::RIFLEMEN, At(20), Side::Enemy, 150);
  ASSERT_TRUE(PassUntil([&] { return troop.Count() < 170; }));
  // Ends the fight so that the numbers read next stay put. With 168 men left, 32 were lost and
  // about 16 of them are wounded; the tolerance of 1 allows for rounding.
  battle.Remove(enemy);
  const int32_t left = troop.Count(), wounded = troop.seen.objAttr.woundedNum;
  EXPECT_NEAR(wounded, (200 - left) / 2, 1);
  TakeIn(barracks, troop);

  me.Send<UpLevelArmyReq>({0, {troop.Id()}, barracks.Id()});
  EXPECT_EQ(NotPossible, me.Complaint());
  const SupplyBean offer = me.Ask<SupplyArmyListReq, SupplyArmyListRep>({1, barracks.Id()}).supplyList.First();
  const int32_t money = Held(Good::MONEY);
  // The same troop is named twice but may be charged once, at the price just offered.
  me.Send<SupplyArmyReq>({0, {troop.Id(), troop.Id()}, barracks.Id()});
  EXPECT_EQ(money - offer.costMoney, Held(Good::MONEY));
  EXPECT_EQ(100 - offer.costMaterials, Held(Kind::RIFLEMEN));
  const auto isThrough = [&] { return me.Ask<ArmyCostReq, ArmyCostRep>({barracks.Id(), troop.Id(), 1}).status; };
  EXPECT_FALSE(isThrough());
  // The offer is in milliseconds and Pass counts seconds; the extra second covers what the
  // division cuts off.
  Pass(offer.costTime / 1000 + 1);
  EXPECT_TRUE(isThrough());
  EXPECT_EQ(left + wounded, troop.Count());

  me.Send<UpLevelArmyReq>({0, {troop.Id()}, barracks.Id()});
  Grant(world, me.commander.role, {{Good::CRYSTALS, 10}});
  const int32_t price = me.Ask<ArmyQuickCostReq, ArmyQuickCostRep>({barracks.Id(), troop.Id(), 2, 0}).diamond;
  const int32_t crystals = Owned(me.commander.role, Good::CRYSTALS);
  // The training is already queued; this second request, with 1 in front, pays the quoted crystals
  // and finishes it without any Pass.
  me.Send<UpLevelArmyReq>({1, {troop.Id()}, barracks.Id()});
  EXPECT_EQ(crystals - price, Owned(me.commander.role, Good::CRYSTALS));
  EXPECT_FLOAT_EQ(1.1f, troop.figures.attack);
}

TEST_F(ProductionTest, AGuestSeesOnlyHisOwnTroopsAndAStrangerNone) {
  Client guest(battle, NewRole("Bo"));
  guest.Send<StockInfoReq>({barracks.Id()});
  EXPECT_EQ(NotYours, guest.Complaint());
  SetRelation(battle, me.commander.id, guest.commander.id, Relation::Friend);
  Station(Kind::RIFLEMEN, 10);
  // The barracks now hold one troop of the host and one of the guest. The guest's answer must list
  // his own under the allies and leave out the host's.
  TakeIn(barracks, *Stage(guest.commander, {.kind = Kind::STUART})[0]);
  const auto stock = guest.Ask<StockInfoReq, StockInfoRep>({barracks.Id()});
  EXPECT_TRUE(stock.loadList.IsEmpty());
  ASSERT_EQ(1u, stock.alliesLoadList.Size());
  me.Send<SeveranceArmyReq>({barracks.Id(), {stock.alliesLoadList.First().id}});
  EXPECT_EQ(NotYours, me.Complaint());
}

TEST_F(ProductionTest, GuestsComeOutWhenTheirHostGivesUp) {
  Client guest(battle, NewRole("Bo"));
  // The alliance is what lets the guest's tank stay inside; the check before the surrender makes
  // sure that it was not put out earlier.
  AddMember(world, FoundAlliance(world, me.commander.role, "Crows", "gang_Badge_1002"), guest.commander.role);
  Pass(1);
  const Unit &own = Station(Kind::RIFLEMEN, 10), &tank = *Stage(guest.commander, {.kind = Kind::STUART})[0];
  TakeIn(barracks, *battle.Find(tank.Id()));
  Pass(1);
  ASSERT_TRUE(tank.IsInside());
  Surrender(me.commander);
  Pass(1);
  EXPECT_FALSE(tank.IsInside());
  EXPECT_TRUE(own.IsInside());
}

TEST_F(ProductionTest, ATroopRunsDryAndGetsWhatThereIs) {
  Unit& tank = Put(Kind::STUART, EastOf(Capital().Place(), 100));
  SetRation(tank, Good::FUEL, 1);
  ASSERT_TRUE(PassUntil([&] { return tank.figures.speed < 1; }));
  // Leaves 7 fuel in the capital, less than the tank needs, so it gets the 7 and can move again,
  // and the next request finds nothing.
  Pay(Capital(), {{Good::FUEL, Held(Good::FUEL) - 7}});
  me.Send<MultiSupplyReq>({Capital().Id(), {tank.Id()}});
  EXPECT_EQ(Success, me.Complaint());
  EXPECT_EQ(7, RationOf(tank, Good::FUEL).amount);
  EXPECT_EQ(1, tank.figures.speed);
  me.Send<MultiSupplyReq>({Capital().Id(), {tank.Id()}});
  EXPECT_EQ(NoSupplies, me.Complaint());

  // No request follows: the centre must supply the tank in its range by itself once there is
  // stock.
  Receive(Capital(), {{Good::FUEL, 5000}});
  EXPECT_TRUE(PassUntil([&] { return !RationOf(tank, Good::FUEL).IsLow(); })) << "the centre makes its round";
}

TEST_F(ProductionTest, AnAirDropReachesTroopsAroundAnotherCentre) {
  // Picks the villagers' centre farthest from the capital. Other units count as distance 0 and so
  // can't win, which puts the troop out of the capital's own reach.
  const Unit& far = **std::ranges::max_element(battle.UnitsOf(VILLAGERS), {}, [&](const Unit* unit) {
    return unit->IsCentre() ? Distance(unit->Place(), Capital().Place()) : 0;
  });
  Unit& troop = Put(Kind::RIFLEMEN, far.Place());
  SetRation(troop, Good::FOOD, 0);
  me.Send<MultiSupplyReq>({Capital().Id(), {troop.Id()}});
  EXPECT_EQ(OutOfRange, me.Complaint());
  const int32_t food = Held(Good::FOOD);
  me.Send<StartSpecialSupplyReq>({true, Capital().Id(), far.Id()});
  EXPECT_EQ(0, RationOf(troop, Good::FOOD).Need());
  // 200 men who had no food take 24 each, so 4800 leave the capital's stock although the drop
  // lands elsewhere.
  EXPECT_EQ(food - 200 * 24, Held(Good::FOOD));
  const auto news = [&] { return me.commander.role.State<Pushes>().kept.Size(); };
  const size_t told = news();
  // Everyone there is full now, so the second drop must be refused without news to the commander.
  me.Send<StartSpecialSupplyReq>({true, Capital().Id(), far.Id()});
  EXPECT_EQ(NobodyInNeed, me.Complaint());
  EXPECT_EQ(told, news()) << "nothing was dropped";
}

}  // namespace
}  // namespace server
