/*
 * Plays a commander's orders through a battle and checks what his troops make of them: marches,
 * storms, captures, merging, splitting, boarding and protection. A test places units with the
 * fixture's helpers, sends requests through the client `me`, lets time run with Pass or PassUntil,
 * and then reads the units or the messages that came back. Take empties a kind of message from the
 * client's inbox, so a test that counts or looks for fresh ones drains the old ones first. Units
 * that die, merge or are captured can lose their id or vanish, which is why ids and places are
 * often copied before the step that changes them.
 */
#include "config/kinds.hpp"
#include "protocol/ls/build.hpp"
#include "protocol/ls/prizepool.hpp"
#include "server/battle/commanders/buffs.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/logs/notices.hpp"
#include "server/battle/troops/carrying.hpp"
#include "server/battle/troops/marching.hpp"
#include "server/lobby/pushes.hpp"
#include "server/words.hpp"
#include "tests/server/battle/field.hpp"

namespace server {
namespace {

using OrdersTest = FieldTest;
using Order = ExecuteListBean;

// The attack names only its target, yet the queue that comes back holds the target's place, so the
// server fills in the goal. The last order already has a path although it begins much later. The
// first order went in as a plain move and still counts as an entry, which makes three.
TEST_F(OrdersTest, AMoveAnAttackAndAHoldAreDoneInTheirOrder) {
  Unit& tanks = Put(Kind::STUART, At(0));
  const MapObjId enemy = Put(Kind::LORRY, At(290), Side::Enemy, 2).Id();
  me.Send<MoveFindPathReq>({.id = tanks.Id(), .despos = At(50)});
  me.Send<AddExecuteListReq>({.eventType = Order::Attack, .id = tanks.Id(), .moveType = 2, .targetId = enemy});
  me.Send<AddExecuteListReq>({.eventType = Order::Hold, .id = tanks.Id(), .despos = At(100)});
  const auto queue = me.Last<AddExecuteListRep>().eventList;
  // An assertion rather than an expectation, since the next lines index the second and third
  // entry.
  ASSERT_EQ(3, queue.Size());
  EXPECT_EQ(At(290).x, queue[1].despos.x);
  EXPECT_FALSE(queue[2].pathList.IsEmpty());

  // PassUntil stops when the attack becomes the current order, so the place read right after it is
  // where the move ended: exactly 50, not somewhere short of it.
  ASSERT_TRUE(PassUntil([&] { return tanks.Does(Order::Attack); }));
  EXPECT_EQ(At(50).x, tanks.Place().x);
  ASSERT_TRUE(PassUntil([&] { return tanks.Does(Order::Hold); }));
  // A beaten unit can still be found for a while and is marked DEAD; later it is removed. The
  // lookup therefore has to come before the long Pass below.
  EXPECT_TRUE(battle.Find(enemy)->Is(MapObjState::DEAD));
  Pass(60);
  EXPECT_EQ(At(100).x, tanks.Place().x);
  // Unlike a move, which leaves the queue when it is done, a hold stays in it after the troop has
  // reached its place. One entry is left, not none.
  EXPECT_EQ(1, me.Last<AddExecuteListRep>().eventList.Size());
  EXPECT_EQ(Success, me.Complaint());
}

// Four moves fill the queue and a fifth is refused. One bought place lets the same order in, and
// the final count of five, not six, shows that the refused one left nothing behind.
TEST_F(OrdersTest, AQueueHasAsManyPlacesAsTheRoleHas) {
  Unit& tanks = Put(Kind::STUART, At(0));
  const auto queue = [&](float east) {
    me.Send<AddExecuteListReq>({.eventType = Order::Move, .id = tanks.Id(), .despos = At(east)});
    return me.Complaint();
  };
  for (const float east : {10, 20, 30, 40}) EXPECT_EQ(Success, queue(east));
  EXPECT_EQ(QueueFull, queue(50));
  me.commander.role.State<OrderPlaces>().bought = 1;
  EXPECT_EQ(Success, queue(50));
  // The extra parentheses keep the comma between the two template arguments from splitting the
  // macro's arguments. The same is done wherever Ask stands inside an EXPECT_EQ.
  EXPECT_EQ(5, (me.Ask<QueryAllEventListReq, QueryAllEventListRep>({}).eventNum));
}

// The drawn way runs from 0 over 20 to 60 and back to 30. A troop that took the shortest way to
// the end would never pass 55, so the first wait proves that the detour is walked, and the stop
// message proves that the way ends at its last point.
TEST_F(OrdersTest, ADrawnPathIsWalkedAsDrawn) {
  Unit& troop = Put(Kind::RIFLEMEN, At(0));
  me.Send<MoveTo>({troop.Id(), {At(20), At(60), At(30)}});
  EXPECT_EQ(3, me.Last<MoveBroadcast>().toList.Size());
  ASSERT_TRUE(PassUntil([&] { return troop.Place().x > At(55).x; }));
  ASSERT_TRUE(PassUntil([&] { return troop.orders.IsEmpty(); }));
  EXPECT_EQ(At(30).x, me.Last<MoveStopBroadcast>().curpos.x);
}

TEST_F(OrdersTest, TroopsSentFarAwayTogetherArriveOverPassableGroundAndStandApart) {
  const auto troops = Stage(me.commander, {.kind = Kind::STUART, .troops = 12, .isTough = true});
  // The goal is a start site more than 900 from the own capital to which a way exists for this
  // kind of troop. The result is dereferenced at once, so the battlefield must have such a site.
  const Vector2D goal = std::ranges::find_if(battle.ground.Sites(), [&](const Site& site) {
                          return site.isStart && !IsWithin(site.centre, Capital().Place(), 900) &&
                                 !FindWay(*troops[0], Capital().Place(), site.centre).empty();
                        })->centre;
  for (const Unit* troop : troops) me.Send<MoveFindPathReq>({.id = troop->Id(), .despos = goal});
  // Counted inside the predicate, so the ground is looked at while the troops march and not just
  // at the end. The comparison adds 1 for a troop that stands where its kind has no speed, and a
  // single such moment makes the test fail.
  int32_t stepsOffGround = 0;
  ASSERT_TRUE(PassUntil([&] {
    for (const Unit* troop : troops) stepsOffGround += battle.ground.SpeedAt(troop->Place(), troop->type.pathType) <= 0;
    return std::ranges::all_of(troops, [](const Unit* troop) { return troop->orders.IsEmpty(); });
  }));
  EXPECT_EQ(0, stepsOffGround);
  // All twelve were given the very same point. They may end up to 150 from it, but no two within
  // 30 of each other, so the server has to spread them over places of their own.
  for (const Unit* troop : troops) {
    EXPECT_TRUE(IsWithin(goal, troop->Place(), 150));
    EXPECT_TRUE(std::ranges::none_of(
        troops, [&](const Unit* other) { return other != troop && IsWithin(other->Place(), troop->Place(), 30); }));
  }
}

// The two start 5 apart, which is already closer than the 30 they must keep. Their places around
// the target would have parted them, but it falls after Pass(2), while they are still on the way,
// so they have to move apart without a target.
TEST_F(OrdersTest, NobodyHidesAnotherTroopWhenTheirTargetFallsOnTheWay) {
  Unit &one = Put(Kind::STUART, At(0)), &other = Put(Kind::STUART, At(5)),
       &truck = Put(Kind::LORRY, At(290), Side::Enemy, 1);
  for (const Unit* troop : {&one, &other}) me.Send<AttackToReq>({.id = troop->Id(), .type = 2, .targetId = truck.Id()});
  Pass(2);
  Beat(truck, nullptr);
  Pass(10);
  EXPECT_FALSE(IsWithin(one.Place(), other.Place(), 30));
}

TEST_F(OrdersTest, WhoIsHeldUpOnHisWayToAnAttackLeavesHisPlaceToOthersAndFindsAnother) {
  Unit &first = Put(Kind::STUART, At(0), Side::Own, 10), &second = Put(Kind::STUART, At(60), Side::Own, 10);
  const Unit& tower = Put(Kind::GUN_TOWER, At(290), Side::Enemy);
  const auto attack = [&](const Unit& troop) {
    me.Send<AttackToReq>({.id = troop.Id(), .type = 2, .targetId = tower.Id()});
  };
  // The order of these three steps matters. The first troop already has its place at the tower
  // when the split holds it up, and the second picks its own while the first stands still. Both
  // must still come to fire, and not from the same spot.
  attack(first);
  me.Send<ClientSplitArmyReq>({first.Id(), 1});
  attack(second);
  ASSERT_TRUE(PassUntil([&] { return first.Is(MapObjState::ATTACK) && second.Is(MapObjState::ATTACK); }));
  EXPECT_FALSE(IsWithin(first.Place(), second.Place(), 30));
}

// Each troop is compared with those before it right after it is unloaded, without any time
// passing, so the exit itself must find a free spot. Six troops give 0+1+2+3+4+5 = 15 pairs.
TEST_F(OrdersTest, TroopsThatLeaveABaseStandApart) {
  Unit& barracks = FindUnit(me.commander.id, Kind::BARRACKS);
  // These pointers are used after further units have been placed, so the test relies on a unit
  // keeping its address while others are added.
  std::vector<const Unit*> troops;
  for (int i = 0; i < 6; ++i) {
    Unit& troop = Put(Kind::RIFLEMEN, At(0));
    TakeIn(barracks, troop);
    me.Send<UnloadReq>({barracks.Id(), {troop.Id()}, 1});
    for (const Unit* other : troops) EXPECT_FALSE(IsWithin(troop.Place(), other->Place(), 30));
    troops.push_back(&troop);
  }
}

TEST_F(OrdersTest, WhoHasCapturedAPlaceStandsBesideIt) {
  Unit& village = FindUnit(VILLAGERS, Kind::VILLAGE);
  const Vector2D place = village.Place();
  // A place can be captured when its centre and its outworks are in ruins, so all the buildings
  // there are beaten first.
  for (Unit* building : BuildingsAt(village)) Beat(*building, nullptr);
  const Unit& captor = Put(Kind::RIFLEMEN, EastOf(place, 20));
  me.Send<OccupyReq>({captor.Id(), village.Id()});
  ASSERT_TRUE(PassUntil([&] { return captor.orders.IsEmpty(); }));
  // The captor starts 20 from the centre and has no orders left by now, so he has to step aside on
  // his own, which needs a second wait. After the further Pass(10) he must still be within 100, so
  // he steps beside the place and doesn't wander off.
  EXPECT_TRUE(PassUntil([&] { return !IsWithin(captor.Place(), place, 45); })) << "its houses would hide it";
  Pass(10);
  EXPECT_TRUE(IsWithin(captor.Place(), place, 100));
}

// One word is to cover a group and not come once per ship. With the goal at 200 the ships have 100
// and 200 to go and nothing is said; 900 to the north brings exactly one word for both.
TEST_F(OrdersTest, WhoSendsTroopsOnALongWayHearsOnceHowLongTheyNeed) {
  const Vector2D sea = FindGround(TerrainType::SEA, 200);
  const Unit &near = Put(Kind::LIBERTY, EastOf(sea, 100)), &far = Put(Kind::LIBERTY, sea);
  const auto send = [&](const Vector2D& goal) {
    // Both requests go out before time passes, so that the server can answer them together. Take
    // then empties the inbox, and the next call counts its own words alone.
    for (const Unit* ship : {&near, &far}) me.Send<MoveFindPathReq>({.id = ship->Id(), .despos = goal});
    Pass(1);
    std::vector<int32_t> told;
    for (const auto& word : me.Take<kx::client::protocol::common::RequestPosRes>()) told.push_back(word.ret);
    return told;
  };
  EXPECT_THAT(send(EastOf(sea, 200)), testing::IsEmpty());
  const double begin = battle.seconds;
  const auto told = send({sea.x, sea.y + 900});
  ASSERT_EQ(1, told.size());
  ASSERT_TRUE(PassUntil([&] { return near.orders.IsEmpty() && far.orders.IsEmpty(); }));
  // The code that is told is ArrivesInMinutes plus the number of minutes, so subtracting the base
  // gives the forecast. It is a whole number: a way of 2.5 minutes can at best be told as 2 or 3,
  // which is off by 0.5, so 0.6 leaves just a little for the forecast itself.
  EXPECT_NEAR((battle.seconds - begin) / 60, told[0] - ArrivesInMinutes, 0.6);

  EXPECT_EQ(1, send(sea).size());
  // The ship is still on its way back when this order is queued behind that march. The call above
  // has taken its one word already, so any word found now would belong to the queued order.
  me.Send<AddExecuteListReq>({.eventType = ExecuteListBean::Move, .id = near.Id(), .despos = {sea.x, sea.y + 900}});
  Pass(1);
  EXPECT_THAT(me.Take<kx::client::protocol::common::RequestPosRes>(), testing::IsEmpty())
      << "nobody knows when a queued order begins";
}

TEST_F(OrdersTest, WhoHurriesHearsHowLongHeNeedsAtThatPace) {
  constexpr int32_t STRATEGIC = 1;
  const Unit& trucks = Put(Kind::LORRY, At(0));
  const auto villages = battle.UnitsOf(VILLAGERS);
  // Villages that can't be reached from At(0) count as distance 0, so the maximum falls on the
  // farthest one that can be reached. The two stars go from the iterator to the pointer and from
  // there to the unit.
  const Unit& farthest = **std::ranges::max_element(villages, {}, [&](const Unit* unit) {
    return battle.ground.AreApart(unit->Place(), At(0), trucks.type.pathType) ? 0 : Distance(unit->Place(), At(0));
  });
  const double begin = battle.seconds;
  // The goal lies 64 beside the village's centre, not on it. The forecast is compared with the
  // real time of a march of the same type, so a forecast made for the ordinary pace would miss it
  // on so long a way.
  me.Send<MoveFindPathReq>({.id = trucks.Id(), .despos = EastOf(farthest.Place(), 64), .type = STRATEGIC});
  Pass(1);
  const int32_t told = me.Last<kx::client::protocol::common::RequestPosRes>().ret;
  ASSERT_TRUE(PassUntil([&] { return trucks.orders.IsEmpty(); }));
  EXPECT_NEAR((battle.seconds - begin) / 60, told - ArrivesInMinutes, 0.6);
}

TEST_F(OrdersTest, ARefusedOrderLeavesTheFormerOneAtWork) {
  Unit& troop = Put(Kind::RIFLEMEN, At(0));
  me.Send<MoveFindPathReq>({.id = troop.Id(), .despos = At(50)});
  const Vector2D sea = EastOf(FindGround(TerrainType::SEA, 200), 100);
  // Three kinds of bad goals: one that a soldier can't reach, one far outside the battlefield, and
  // one that is no number. Comparisons with NAN are false, so a check that only asks whether a
  // value is too small or too large lets it through.
  for (const Vector2D& place : {sea, Vector2D{-5, 1e30f}, Vector2D{NAN, NAN}}) {
    EXPECT_EQ(NoWay, (me.Ask<MoveFindPathReq, MoveFindPathRep>({.id = troop.Id(), .despos = place}).retCode));
  }
  Pass(20);
  // The march to 50 was ordered before the three refusals. Arriving there exactly shows that a
  // refused order neither stops the troop nor replaces its path.
  EXPECT_EQ(At(50).x, troop.Place().x);
}

// Both kinds get the same goal, each with a fresh troop from the same spot. As the riflemen are
// let through, the refusal depends on the kind of troop, and it has a code of its own instead of
// the general NoWay.
TEST_F(OrdersTest, TanksSentIntoTheMountainsReadThatOnlyInfantryGetsThrough) {
  const Vector2D peak = EastOf(FindGround(TerrainType::MOUNTAINS, 400), 200);
  const auto send = [&](int32_t kind) {
    return me.Ask<MoveFindPathReq, MoveFindPathRep>({.id = Put(kind, At(0)).Id(), .despos = peak}).retCode;
  };
  EXPECT_EQ(RoughGround, send(Kind::STUART));
  EXPECT_EQ(Success, send(Kind::RIFLEMEN));
}

TEST_F(OrdersTest, WhoIsSentALittleIntoTheWaterStopsOnTheBeach) {
  const int32_t onFoot = Put(Kind::RIFLEMEN, At(0)).type.pathType;
  // NearestOpen depends on the path type, so the beach is the nearest ground for someone on foot.
  // The assertion keeps the premise: the goal must lie no more than 64 off that ground. A goal far
  // out at sea is refused, as ARefusedOrderLeavesTheFormerOneAtWork shows.
  const Vector2D water = FindGround(TerrainType::COAST), beach = battle.ground.NearestOpen(water, onFoot);
  ASSERT_TRUE(IsWithin(beach, water, 64));
  // The start is moved to open ground too, since 40 east of the beach may itself be impassable.
  Unit& troop = Put(Kind::RIFLEMEN, battle.ground.NearestOpen(EastOf(beach, 40), onFoot));
  EXPECT_EQ(Success, (me.Ask<MoveFindPathReq, MoveFindPathRep>({.id = troop.Id(), .despos = water}).retCode));
  Pass(20);
  EXPECT_TRUE(IsWithin(beach, troop.Place(), 60));
  EXPECT_GT(battle.ground.SpeedAt(troop.Place(), onFoot), 0);
}

TEST_F(OrdersTest, NobodyCommandsWhatIsNotHis) {
  const MapObjId other = Put(Kind::RIFLEMEN, At(0), Side::Friend).Id(), own = Put(Kind::RIFLEMEN, At(20)).Id();
  // Both directions are covered where two troops take part: a foreign troop merged into an own one
  // and an own one into a foreign one. The dissolve request names an own troop along with the
  // foreign one and has to be refused as a whole.
  const std::function<void()> orders[] = {
      [&] {
        me.Send<MoveTo>({other, {At(9)}});
      },
      [&] { me.Send<StopAttack>({other}); },
      [&] {
        me.Send<MapObjHoldReq>({other, At(9)});
      },
      [&] { me.Send<AddExecuteListReq>({.eventType = Order::Move, .id = other, .despos = At(9)}); },
      [&] {
        me.Send<ClientSplitArmyReq>({other, 5});
      },
      [&] {
        me.Send<MergeObjectReq>({{other}, own});
      },
      [&] {
        me.Send<MergeObjectReq>({{own}, other});
      },
      [&] {
        me.Send<DissolveObjectReq>({{own, other}});
      },
      [&] {
        me.Send<ArmySpecialBehavior>({other, Kind::RIFLEMEN, MapObjState::SpecialBehavior1});
      },
      [&] {
        me.Send<MultiEnterReq>({{other}, FindUnit(me.commander.id, Kind::BARRACKS).Id()});
      },
      [&] { me.Send<StartPacifyReq>({FindUnit(VILLAGERS, Kind::VILLAGE).Id()}); }};
  // The loop variable must stay a reference: the message subtracts the array's start from its
  // address to print the index of the order that failed, and a copy would have an unrelated
  // address.
  for (const auto& order : orders) {
    order();
    EXPECT_EQ(NotYours, me.Complaint()) << &order - orders;
  }
  // Dissolving takes a while, so only after some time would it show that the own troop had been
  // dissolved along with the refused request.
  Pass(10);
  EXPECT_TRUE(battle.Find(own));
}

// No order is given at all. The neutral troop stands at 20, much nearer than the enemy at 110, so
// going past 40 to fire shows that the tanks choose by side and not by distance alone. Afterwards
// they are back at exactly 0, and the neutral troop still has its full 200 men.
TEST_F(OrdersTest, IdleTroopsFightWhoComesNearAndGoBackToTheirPost) {
  Unit& tanks = Put(Kind::STUART, At(0));
  Unit& neutral = Put(Kind::RIFLEMEN, At(20), Side::Neutral);
  const MapObjId enemy = Put(Kind::LORRY, At(110), Side::Enemy, 1).Id();
  ASSERT_TRUE(PassUntil([&] { return tanks.Is(MapObjState::ATTACK); }));
  EXPECT_GT(tanks.Place().x, At(40).x);
  Pass(30);
  EXPECT_EQ(At(0).x, tanks.Place().x);
  EXPECT_TRUE(me.Last<DelMapObject>().leaveList.Contains(enemy));
  EXPECT_EQ(200, neutral.Count());
}

// Both troops are firing at the mine when a raid of 12 appears 35 east of the stronger one. The
// raid must be beaten while the mine still stands, and then the mine must fall without a new
// order, so the original attack is set aside and not lost.
TEST_F(OrdersTest, WhoStormsABuildingDealsFirstWithTheTroopsThatFireAtHisSide) {
  Unit& mine = FindUnit(VILLAGERS, Kind::RESOURCE_DISTRICT);
  Unit &tanks = Put(Kind::STUART, EastOf(mine.Place(), 30), Side::Own, 60),
       &others = Put(Kind::STUART, EastOf(mine.Place(), -30));
  for (const Unit* troop : {&tanks, &others})
    me.Send<AttackToReq>({.id = troop->Id(), .type = 2, .targetId = mine.Id()});
  ASSERT_TRUE(PassUntil([&] { return tanks.Is(MapObjState::ATTACK) && others.Is(MapObjState::ATTACK); }));
  const Unit& raid = Put(Kind::STUART, EastOf(mine.Place(), 65), Side::Enemy, 12);
  ASSERT_TRUE(PassUntil([&] { return raid.IsBeaten(); }));
  EXPECT_FALSE(mine.IsBeaten());
  EXPECT_TRUE(PassUntil([&] { return mine.IsBeaten(); }));
}

TEST_F(OrdersTest, TheirCommanderHearsOnceOfTroopsThatWaitSinceTheirTargetHasFallen) {
  // A reference, so that it shows the messages that are added during the test.
  const auto& pushes = me.commander.role.State<Pushes>().kept;
  Unit &village = FindUnit(VILLAGERS, Kind::VILLAGE), &truck = Put(Kind::LORRY, At(250), Side::Enemy, 1);
  const auto attack = [&](const Vector2D& from, const Unit& target) {
    me.Send<AttackToReq>({.id = Put(Kind::RIFLEMEN, from).Id(), .type = 2, .targetId = target.Id()});
  };
  attack(At(0), truck);
  attack(At(50), truck);
  Beat(truck, nullptr);
  Pass(60);
  // Two troops lost the same target, yet there is one message, which carries the number 2. The
  // assertion also guards the call to Last below.
  ASSERT_EQ(pushes.Size(), 1);
  EXPECT_EQ(pushes.Last().content, Words("PUSH_TROOPS_WAIT", 2, NearestPlace(battle, At(0))));

  attack(EastOf(village.Place(), 60), village);
  // With all its buildings in ruins the village can be captured, so the idle attackers call for a
  // different message than after the loss of a truck: not that they wait, but that the place may
  // be taken.
  for (Unit* building : BuildingsAt(village)) Beat(*building, nullptr);
  Pass(5);
  EXPECT_EQ(pushes.Last().content, Words("PUSH_TROOPS_MAY_CAPTURE", village.seen.name));

  Pass(20);
  Unit& mine = FindUnit(VILLAGERS, Kind::RESOURCE_DISTRICT);
  attack(EastOf(mine.Place(), 60), mine);
  for (Unit* building : BuildingsAt(mine)) Beat(*building, nullptr);
  // The capture is ordered before any time passes, so the server knows of it when the attackers
  // fall idle. No message is added: one for the truck and one for the village still make two.
  me.Send<OccupyReq>({Put(Kind::RIFLEMEN, EastOf(mine.Place(), 40)).Id(), mine.Id()});
  Pass(5);
  EXPECT_EQ(pushes.Size(), 2) << "he sees to it already";
}

TEST_F(OrdersTest, WhoseTargetVanishesOnTheWayDrawsBackFromTheGunsThatHePasses) {
  const Unit& fort = FindUnit(RAIDERS, Kind::FORTRESS);
  const Unit& tanks = Put(Kind::STUART, EastOf(fort.Place(), 100), Side::Own, 36);
  // The truck stands 450 on the far side of the fort and the tanks start 100 on the near side, so
  // their way leads past its guns. When the truck vanishes they would be left standing under fire.
  Unit& truck = Put(Kind::LORRY, EastOf(fort.Place(), -450), Side::Enemy, 1);
  me.Send<AttackToReq>({.id = tanks.Id(), .type = 2, .targetId = truck.Id()});
  ASSERT_TRUE(PassUntil([&] { return IsWithin(tanks.Place(), fort.Place(), 110); }));
  Beat(truck, nullptr);
  ASSERT_TRUE(PassUntil([&] { return tanks.orders.IsEmpty(); }));
  Pass(30);
  // Stopping is not enough; without an order they must get more than 200 away. Of 36 tanks more
  // than 30 must be left, so fewer than six may be lost on the way out.
  EXPECT_FALSE(IsWithin(tanks.Place(), fort.Place(), 200));
  EXPECT_GT(tanks.Count(), 30);
  // The message names the kind of troop and the fort. The test looks for it among all messages,
  // since its position in the list doesn't matter here.
  EXPECT_THAT(me.commander.role.State<Pushes>().kept,
              testing::Contains(
                  testing::Field(&KeptPush::content, Words("PUSH_TROOP_WAITS", tanks.kind.name, fort.seen.name))));
}

// Start and goal lie on opposite sides of the fort, 400 or 350 east and 450 west, so the straight
// line would lead right through it.
TEST_F(OrdersTest, TheWayToAPlaceLeadsRoundTheGunsOfOthers) {
  const Unit& fort = FindUnit(RAIDERS, Kind::FORTRESS);
  const Unit &tanks = Put(Kind::STUART, EastOf(fort.Place(), 400)),
             &others = Put(Kind::STUART, EastOf(fort.Place(), 350));
  const Vector2D goal = battle.ground.NearestOpen(EastOf(fort.Place(), -450), tanks.type.pathType);
  float nearest = INFINITY;
  for (const Unit* troop : {&tanks, &others}) me.Send<MoveFindPathReq>({.id = troop->Id(), .despos = goal});
  ASSERT_TRUE(PassUntil([&] {
    // The smallest distance is kept while the troops march, as their final places say nothing
    // about the way. It starts at infinity so that the first measurement counts. Together with the
    // full number of 12 tanks at the end, it shows that the detour really kept them out of fire.
    for (const Unit* troop : {&tanks, &others}) nearest = std::min(nearest, Distance(troop->Place(), fort.Place()));
    return tanks.orders.IsEmpty() && others.orders.IsEmpty();
  }));
  EXPECT_GT(nearest, 180);
  EXPECT_TRUE(IsWithin(tanks.Place(), goal, 50));
  EXPECT_EQ(tanks.Count(), 12);
}

TEST_F(OrdersTest, TroopsThatAreSentAgainstAPlaceTogetherGoInTogether) {
  Unit& city = FindUnit(RAIDERS, Kind::CITY);
  // Gives a point on the line from the city towards the own capital, at a distance from the city.
  // Between takes a fraction: if the two were 2000 apart, 480 would become 0.24. NearestOpen then
  // moves it to open ground for path type 1.
  const auto placeAt = [&](float distance) {
    const Vector2D& home = Capital().Place();
    return battle.ground.NearestOpen(Between(city.Place(), home, distance / Distance(city.Place(), home)), 1);
  };
  Unit &first = Put(Kind::STUART, placeAt(480)), &lone = Put(Kind::STUART, placeAt(420)),
       &main = Put(Kind::RIFLEMEN, placeAt(800), Side::Own, 600);
  for (const Unit* troop : {&first, &lone, &main})
    me.Send<AttackToReq>({.id = troop->Id(), .type = 2, .targetId = city.Id()});
  // An empty destList means that a troop isn't walking. Both tanks have stopped by themselves, and
  // the next line checks that they did so more than 230 from the city, while the 600 riflemen are
  // still coming up.
  ASSERT_TRUE(PassUntil([&] { return first.seen.destList.IsEmpty() && lone.seen.destList.IsEmpty(); }));
  EXPECT_FALSE(IsWithin(first.Place(), city.Place(), 230) || IsWithin(lone.Place(), city.Place(), 230));
  Pass(20);
  EXPECT_FALSE(IsWithin(first.Place(), lone.Place(), 30));
  const auto words = me.Take<kx::client::protocol::common::RequestPosRes>();
  // Two troops wait, but the commander reads it once. The projection picks the code out of each
  // word, so words about marching times in the same inbox aren't counted.
  EXPECT_EQ(std::ranges::count(words, FirstWaitForOthers, [](const auto& word) { return word.ret; }), 1);
  ASSERT_TRUE(PassUntil([&] { return first.Is(MapObjState::ATTACK); }));
  // Checked at the moment when the first tanks open fire: the riflemen, who started 800 away, must
  // have come within 450 by then. Otherwise the tanks would have gone in alone.
  EXPECT_TRUE(IsWithin(main.Place(), city.Place(), 450));

  // Sets the scene for the second half: everyone is called back, with the tanks nearer to the city
  // than before. Then only the riflemen and the first tanks are sent again, so the riflemen are
  // the only ones left to wait for.
  me.Send<MoveFindPathReq>({.id = first.Id(), .despos = placeAt(280)});
  me.Send<MoveFindPathReq>({.id = lone.Id(), .despos = placeAt(280)});
  me.Send<MoveFindPathReq>({.id = main.Id(), .despos = placeAt(800)});
  Pass(120);
  me.Send<AttackToReq>({.id = main.Id(), .type = 2, .targetId = city.Id()});
  me.Send<AttackToReq>({.id = first.Id(), .type = 2, .targetId = city.Id()});
  Pass(5);
  EXPECT_TRUE(first.seen.destList.IsEmpty());
  // With the riflemen gone, nothing is left that could make the attack stronger, so waiting on
  // would last forever. The tanks must go in even though they are weaker than what they waited
  // for.
  Beat(main, nullptr);
  EXPECT_TRUE(PassUntil([&] { return first.Is(MapObjState::ATTACK); })) << "nobody is left to wait for";
}

// Once the commander has been told that the first wait for the others, the wait must hold for all
// of them, not just until the strength suffices. The riflemen come from farthest away, so their
// distance is measured at the moment when the first tanks go in: at most 345 to the city when
// those are at 230.
TEST_F(OrdersTest, WhoHasReadThatTheFirstWaitForTheOthersSeesThemWaitForAllOfThem) {
  const Unit& city = FindUnit(RAIDERS, Kind::CITY);
  const auto placeAt = [&](float distance) {
    const Vector2D& home = Capital().Place();
    return battle.ground.NearestOpen(Between(city.Place(), home, distance / Distance(city.Place(), home)), 1);
  };
  const Unit &first = Put(Kind::STUART, placeAt(420), Side::Own, 30),
             &second = Put(Kind::STUART, placeAt(700), Side::Own, 30),
             &last = Put(Kind::RIFLEMEN, placeAt(800), Side::Own, 150);
  for (const Unit* troop : {&first, &second, &last})
    me.Send<AttackToReq>({.id = troop->Id(), .type = 2, .targetId = city.Id()});
  Pass(20);
  const auto words = me.Take<kx::client::protocol::common::RequestPosRes>();
  ASSERT_EQ(std::ranges::count(words, FirstWaitForOthers, [](const auto& word) { return word.ret; }), 1);
  ASSERT_TRUE(PassUntil([&] { return IsWithin(first.Place(), city.Place(), 230); }));
  EXPECT_TRUE(IsWithin(last.Place(), city.Place(), 345)) << "the tanks alone would have sufficed";
}

// The first attack makes the tanks wait and brings the word about it. After the halt that word
// must not bind the next attack: 100 tanks go in at once, while the riflemen, who are ordered
// along with them, are still more than 600 away.
TEST_F(OrdersTest, WhoAttacksAPlaceAnewDoesntWaitForThoseOfAnAttackThatWasCalledOff) {
  const Unit& city = FindUnit(RAIDERS, Kind::CITY);
  const auto placeAt = [&](float distance) {
    const Vector2D& home = Capital().Place();
    return battle.ground.NearestOpen(Between(city.Place(), home, distance / Distance(city.Place(), home)), 1);
  };
  Unit &first = Put(Kind::STUART, placeAt(420)), &main = Put(Kind::RIFLEMEN, placeAt(1600), Side::Own, 600);
  const auto attack = [&](std::initializer_list<const Unit*> troops) {
    for (const Unit* troop : troops) me.Send<AttackToReq>({.id = troop->Id(), .type = 2, .targetId = city.Id()});
  };
  attack({&first, &main});
  Pass(20);
  const auto words = me.Take<kx::client::protocol::common::RequestPosRes>();
  // Makes sure that the first attack really was at the stage of waiting. Without that there would
  // be nothing left over for the second one to ignore.
  ASSERT_EQ(std::ranges::count(words, FirstWaitForOthers, [](const auto& word) { return word.ret; }), 1);
  for (Unit* troop : {&first, &main}) HaltByOrder(*troop);
  Pass(2);
  const Unit& strong = Put(Kind::STUART, placeAt(420), Side::Own, 100);
  attack({&strong, &main});
  EXPECT_TRUE(PassUntil([&] { return strong.Is(MapObjState::ATTACK); }));
  EXPECT_FALSE(IsWithin(main.Place(), city.Place(), 600));
}

TEST_F(OrdersTest, WhoWaitsForOthersGoesAfterTheGunsThatReachHimThere) {
  const Unit& city = FindUnit(RAIDERS, Kind::CITY);
  const auto placeAt = [&](float distance) {
    const Vector2D& home = Capital().Place();
    return battle.ground.NearestOpen(Between(city.Place(), home, distance / Distance(city.Place(), home)), 1);
  };
  Unit &first = Put(Kind::STUART, placeAt(420)), &main = Put(Kind::RIFLEMEN, placeAt(1600), Side::Own, 900);
  // Placed straight into the battle for the raiders, between the city and the waiting tanks, near
  // enough to fire at them.
  const Unit& gun = *battle.Place({RAIDERS, Kind::LONG_TOM, placeAt(250), 4});
  for (const Unit* troop : {&first, &main}) me.Send<AttackToReq>({.id = troop->Id(), .type = 2, .targetId = city.Id()});
  // Either outcome ends the wait, so a lost fight shows at once in the next line instead of
  // running on until the wait gives up.
  EXPECT_TRUE(PassUntil([&] { return gun.IsBeaten() || first.IsBeaten(); }));
  EXPECT_TRUE(gun.IsBeaten());
  Pass(20);
  // Beating the gun must not turn into a storm. The tanks stand still and don't fire, though they
  // have just been fighting, and the riflemen are still far off.
  EXPECT_TRUE(first.seen.destList.IsEmpty() && !first.Is(MapObjState::ATTACK)) << "he waits on";
  EXPECT_FALSE(IsWithin(main.Place(), city.Place(), 600));
}

// The village is handed to an enemy commander whose four troops stand on the other side of it, 900
// away. What stands at the village itself therefore tells too little, and the first tanks must
// stop and wait for the others although no defender is near yet.
TEST_F(OrdersTest, TroopsGoInTogetherAlsoWhereACommandersArmyHasYetToComeToAid) {
  Client bob{battle, NewRole("Bob")};
  SetRelation(battle, me.commander.id, bob.commander.id, Relation::Enemy);
  Unit& village = FindUnit(VILLAGERS, Kind::VILLAGE);
  const Vector2D place = village.Place(), &home = Capital().Place();
  HandOver(village, bob.commander.id);
  const auto placeAt = [&](float distance) {
    return battle.ground.NearestOpen(Between(place, home, distance / Distance(place, home)), 1);
  };
  // The negative distance asks for a point beyond the village, on the side away from the own
  // capital.
  Stage(bob.commander, {.kind = Kind::STUART, .troops = 4, .middle = placeAt(-900)});
  const Unit &first = Put(Kind::STUART, placeAt(400)), &other = Put(Kind::STUART, placeAt(900));
  for (const Unit* troop : {&first, &other})
    me.Send<AttackToReq>({.id = troop->Id(), .type = 2, .targetId = village.Id()});
  Pass(20);
  EXPECT_TRUE(first.seen.destList.IsEmpty() && !first.Is(MapObjState::ATTACK));
}

TEST_F(OrdersTest, APlaneOverTanksKeepsThemNeitherFromThoseWhoFireAtThemNorFromTheStorm) {
  const Unit& city = FindUnit(RAIDERS, Kind::CITY);
  const auto placeAt = [&](float distance) {
    const Vector2D& home = Capital().Place();
    return battle.ground.NearestOpen(Between(city.Place(), home, distance / Distance(city.Place(), home)), 1);
  };
  // A Panzer II has a machine gun against planes.
  const Unit &first = Put(Kind::PANZER_2, placeAt(335), Side::Own, 30),
             &main = Put(Kind::RIFLEMEN, placeAt(1600), Side::Own, 900);
  const Unit& bomber = *battle.Place({RAIDERS, Kind::MITCHELL, placeAt(345), 3});
  for (const Unit* troop : {&first, &main}) me.Send<AttackToReq>({.id = troop->Id(), .type = 2, .targetId = city.Id()});
  // The tanks below may only appear once the plane is the current target, as the question is
  // whether the troop lets go of it for those that endanger it more.
  ASSERT_TRUE(PassUntil([&] { return first.target == bomber.Id() && first.Is(MapObjState::ATTACK); }));
  const Unit& tanks = *battle.Place({RAIDERS, Kind::STUART, placeAt(375), 6});
  // Six tanks appear while the troop still fires at the plane. Had it kept to the plane, they
  // could shoot at it undisturbed; so they must be the ones that are beaten.
  EXPECT_TRUE(PassUntil([&] { return tanks.IsBeaten() || first.IsBeaten(); }));
  EXPECT_TRUE(tanks.IsBeaten());

  Pass(5);
  // The fight is over and the riflemen haven't come, so the troop must be waiting again at a
  // distance, plane or no plane.
  EXPECT_FALSE(IsWithin(first.Place(), city.Place(), 300)) << "he waits for the others";
  Put(Kind::RIFLEMEN, EastOf(city.Place(), 100), Side::Own, 400);  // fire at it without an order
  Pass(60);
  EXPECT_TRUE(IsWithin(first.Place(), city.Place(), 230));
  // That the bomber is still there is part of the proof: it was overhead the whole time and kept
  // the troop neither from the tanks nor from going in once the others fired at the city.
  EXPECT_FALSE(first.IsBeaten() || bomber.IsBeaten());
}

// The tanks wait for riflemen who are far behind when the city changes hands. There is nothing
// left to storm, so they must go on to the place instead of waiting at a distance for the rest.
TEST_F(OrdersTest, NobodyWaitsForOthersBeforeAPlaceThatHasBeenTakenMeanwhile) {
  Unit& city = FindUnit(RAIDERS, Kind::CITY);
  const auto placeAt = [&](float distance) {
    const Vector2D& home = Capital().Place();
    return battle.ground.NearestOpen(Between(city.Place(), home, distance / Distance(city.Place(), home)), 1);
  };
  const Unit &first = Put(Kind::STUART, placeAt(420)), &main = Put(Kind::RIFLEMEN, placeAt(1600), Side::Own, 900);
  for (const Unit* troop : {&first, &main}) me.Send<AttackToReq>({.id = troop->Id(), .type = 2, .targetId = city.Id()});
  Pass(20);
  ASSERT_TRUE(first.seen.destList.IsEmpty());
  const Vector2D place = city.Place();
  HandOver(city, me.commander.id);
  Pass(60);
  EXPECT_TRUE(IsWithin(first.Place(), place, 230));
}

// The three riflemen stand 40, 80 and 120 from the ruins and try one after the other. As long as
// one captures, nothing is said of the idle ones. When he leaves or falls and others remain, the
// message says that the place may be captured; when the last one leaves, it says that the capture
// was broken off.
TEST_F(OrdersTest, WhenACaptorLeavesOrFallsHisCommanderHearsOfItAndOfTheTroopsThatStandIdleThere) {
  const auto& pushes = me.commander.role.State<Pushes>().kept;
  Unit& village = FindUnit(VILLAGERS, Kind::VILLAGE);
  for (Unit* building : BuildingsAt(village)) Beat(*building, nullptr);
  const Unit &first = Put(Kind::RIFLEMEN, EastOf(village.Place(), 40)),
             &third = Put(Kind::RIFLEMEN, EastOf(village.Place(), 120));
  Unit& second = Put(Kind::RIFLEMEN, EastOf(village.Place(), 80));
  const auto capture = [&](const Unit& troop) {
    me.Send<OccupyReq>({troop.Id(), village.Id()});
    // Must be shorter than a capture takes, as each of the first two attempts has to be cut off
    // before it is done.
    Pass(5);
  };
  capture(first);
  EXPECT_EQ(pushes.Size(), 0);
  me.Send<MoveFindPathReq>({.id = first.Id(), .despos = EastOf(village.Place(), 400)});
  Pass(3);
  ASSERT_EQ(pushes.Size(), 1);
  EXPECT_EQ(pushes.Last().content, Words("PUSH_TROOPS_MAY_CAPTURE", village.seen.name));
  capture(second);
  Beat(second, nullptr);
  Pass(3);
  // The second captor has fallen, and the third troop still stands there idle, so there is a
  // second message.
  EXPECT_EQ(pushes.Size(), 2);
  capture(third);
  me.Send<MoveFindPathReq>({.id = third.Id(), .despos = EastOf(village.Place(), 400)});
  Pass(3);
  // Now nobody is left at the village who could take over, which is why the text differs from the
  // one after the first captor's leaving.
  ASSERT_EQ(pushes.Size(), 3);
  EXPECT_EQ(pushes.Last().content, Words("PUSH_CAPTURE_BROKEN_OFF", village.seen.name));
}

// The order is given five times, 10 apart. If each one started the capture from the beginning, no
// attempt would have more than 10 to finish. A captured place gets a new id, so the former id no
// longer being found proves success.
TEST_F(OrdersTest, ACaptureThatIsOrderedAgainGoesOn) {
  Unit& village = FindUnit(VILLAGERS, Kind::VILLAGE);
  for (Unit* building : BuildingsAt(village)) Beat(*building, nullptr);
  const Unit& captor = Put(Kind::RIFLEMEN, EastOf(village.Place(), 30));
  const MapObjId id = village.Id();
  for (int order = 0; order < 5; ++order) {
    me.Send<OccupyReq>({captor.Id(), id});
    Pass(10);
  }
  EXPECT_FALSE(battle.Find(id)) << "an impatient player begins it anew each time";
}

// The merge is ordered while the capture runs. The village must change hands first, and the merge
// must then happen without being ordered again: 30 and 30 make 60. The captor himself is gone by
// then and isn't read any more.
TEST_F(OrdersTest, ACaptorFinishesBeforeHeJoinsAnotherTroop) {
  Unit& village = FindUnit(VILLAGERS, Kind::VILLAGE);
  for (Unit* building : BuildingsAt(village)) Beat(*building, nullptr);
  const Unit &captor = Put(Kind::RIFLEMEN, EastOf(village.Place(), 40), Side::Own, 30),
             &other = Put(Kind::RIFLEMEN, EastOf(village.Place(), 80), Side::Own, 30);
  me.Send<OccupyReq>({captor.Id(), village.Id()});
  ASSERT_TRUE(PassUntil([&] { return captor.Is(MapObjState::Occupying); }));
  me.Send<MergeObjectReq>({{captor.Id()}, other.Id()});
  EXPECT_TRUE(PassUntil([&] { return village.OwnerId() == me.commander.id; }));
  EXPECT_TRUE(PassUntil([&] { return other.Count() == 60; }));
}

// The place is taken while the late tanks are still on their way from the capital. Their attack
// has lost its object, but they go on and arrive, and because that is where they were sent, there
// is no message that they wait.
TEST_F(OrdersTest, WhoComesLateToAStormJoinsTheOthersAtThePlace) {
  const auto& pushes = me.commander.role.State<Pushes>().kept;
  Unit& village = FindUnit(VILLAGERS, Kind::VILLAGE);
  Unit& late = Put(Kind::STUART, Capital().Place());
  const Vector2D place = village.Place();
  me.Send<AttackToReq>({.id = late.Id(), .type = 2, .targetId = village.Id()});
  ASSERT_TRUE(late.Does(Order::Attack));
  for (Unit* building : BuildingsAt(village)) Beat(*building, nullptr);
  Pass(1);
  HandOver(village, me.commander.id);
  // Checks the premise: if the tanks were already near the village when it fell, their arrival
  // below would prove nothing.
  ASSERT_FALSE(IsWithin(late.Place(), place, 300));
  EXPECT_TRUE(PassUntil([&] { return late.orders.IsEmpty(); }));
  EXPECT_TRUE(IsWithin(late.Place(), place, 300));
  Pass(5);
  for (const auto& push : pushes)
    EXPECT_THAT(push.content.Stored(), testing::Not(testing::HasSubstr("PUSH_TROOP_WAITS")))
        << "it is where it was sent";
}

// The answer has to be the same in two different states: right after the defeat, when the unit is
// still there, and later, when it has been removed. The id is copied because the reference can't
// be used after the removal.
TEST_F(OrdersTest, OrdersForALostTroopSayThatItIsGone) {
  Unit& tank = Put(Kind::STUART, At(0));
  const MapObjId id = tank.Id();
  const auto move = [&] { return me.Ask<MoveFindPathReq, MoveFindPathRep>({.id = id, .despos = At(50)}).retCode; };
  Beat(tank, nullptr);
  EXPECT_EQ(TroopIsGone, move());
  Pass(10);
  ASSERT_FALSE(battle.Find(id));
  EXPECT_EQ(TroopIsGone, move());
}

TEST_F(OrdersTest, KillsBringExperienceAndSpoils) {
  Put(Kind::STUART, At(0), Side::Own, 100);
  // Empties the inbox of the own troop's arrival, so that the last one read below is the enemy's.
  me.Take<MoveToEnter>();
  Put(Kind::STUART, At(30), Side::Enemy, 40);
  EXPECT_EQ("1|3", me.Last<MoveToEnter>().enterList.First().dropShow.Stored());
  const int32_t steel = AmountHeld(Capital(), Good::STEEL);
  // The fight begins without an order, as the two stand 30 apart. The wait ends when all 40
  // enemies count as kills.
  ASSERT_TRUE(PassUntil([&] { return me.commander.kills == 40; }));
  const auto drop = me.Last<kx::ls::protocol::prizepool::LogicSendArmyDropRep>();
  // What the capital has gained must be just what the message about the spoils announces, so the
  // amount itself isn't fixed here.
  EXPECT_EQ(steel + drop.dropMap.At(Good::STEEL), AmountHeld(Capital(), Good::STEEL));
  const auto role = me.Last<SynRoleInfo>();
  EXPECT_EQ(2, role.level);
  // 40 kills at 6 points each give 240. Level 2 is reached at 200, and the rest counts from there,
  // so 40 remain.
  EXPECT_EQ(40 * 6 - 200, role.curXp);
}

TEST_F(OrdersTest, AircraftAndShipsKeepToTheirElementsAndTargets) {
  const Vector2D sea = FindGround(TerrainType::SEA, 100);
  Unit &ship = Put(Kind::CORVETTE, sea), &fighter = Put(Kind::SPITFIRE, At(0)), &rifles = Put(Kind::RIFLEMEN, At(0));
  const auto attack = [&](const Unit& unit, const Unit& target) {
    return me.Ask<AttackToReq, AttackToRep>({.id = unit.Id(), .type = 2, .targetId = target.Id()}).retCode;
  };
  Unit& enemy = Put(Kind::DAKOTA, EastOf(sea, 100), Side::Enemy);
  // Orders an attack on a place instead of a target, so the server has to find out what is there.
  // The open sea gives NoWay, but where an enemy ship lies the answer says that it is out of
  // reach.
  const auto storm = [&](const Vector2D& place) {
    return me.Ask<AttackToReq, AttackToRep>({.id = rifles.Id(), .dest = place}).retCode;
  };
  EXPECT_EQ(NoWay, storm(sea));
  Unit& raider = Put(Kind::CORVETTE, EastOf(sea, 100), Side::Enemy);
  EXPECT_EQ(ShipOutOfReach, storm(raider.Place()));
  // The corvette was needed for the one answer only and is taken away before the fighter's attack
  // begins.
  battle.Remove(raider);
  EXPECT_EQ(NoSeaway, (me.Ask<MoveFindPathReq, MoveFindPathRep>({.id = ship.Id(), .despos = At(0)}).retCode));
  // The same plane is no target for riflemen but is one for a fighter. The fighter's way has a
  // single point, as a plane needs no path around obstacles.
  EXPECT_EQ(NoTarget, attack(rifles, enemy));
  EXPECT_EQ(Success, attack(fighter, enemy));
  EXPECT_EQ(1, fighter.seen.destList.Size());
  EXPECT_TRUE(PassUntil([&] { return enemy.IsBeaten(); }));
}

// The two ships lie 60 apart and attack the same enemy 400 east. The danger is that one of them
// sails on to a place of its own although it could fire already. So each must be firing at most
// Pass(1) after it has come into reach.
TEST_F(OrdersTest, ShipsThatAttackSideBySideOpenFireAsSoonAsTheyCan) {
  const Vector2D sea = FindGround(TerrainType::SEA, 500);
  const auto [first, second] = std::pair(&Put(Kind::CORVETTE, sea), &Put(Kind::CORVETTE, {sea.x, sea.y + 60}));
  const Unit& enemy = *Stage(
      me.commander, {.kind = Kind::CORVETTE, .side = Side::Enemy, .middle = EastOf(sea, 400), .isTough = true})[0];
  for (const Unit* ship : {first, second}) me.Send<AttackToReq>({.id = ship->Id(), .type = 2, .targetId = enemy.Id()});
  EXPECT_EQ(me.Take<AddExecuteListRep>().size(), 2) << "each goes where there was room for it to fire";
  for (const Unit* ship : {first, second}) {
    ASSERT_TRUE(PassUntil([&] { return IsInReach(*ship, enemy); }));
    Pass(1);
    EXPECT_TRUE(ship->Is(MapObjState::ATTACK));
  }
}

TEST_F(OrdersTest, ProtectionStopsAttacksUntilItsOwnerAttacksACommander) {
  Client rival(battle, NewRole("Bo"));
  Unit& city = *rival.commander.Capital();
  AddBuff(city, PROTECTION, 600);
  AddBuff(Capital(), PROTECTION, 20);
  EXPECT_EQ(600, rival.Last<SynCityList>().cities.First().nbuffs.First().lifetime);
  Unit& tanks = Put(Kind::STUART, At(0));
  // The protection covers the whole city: its centre and an annex are both refused as targets.
  for (const Unit* target : {&city, AnnexesOf(city).front()}) {
    EXPECT_EQ(Protected,
              (me.Ask<AttackToReq, AttackToRep>({.id = tanks.Id(), .type = 2, .targetId = target->Id()}).retCode));
  }
  // The own protection was given for 20 and has run out after 21, which the client reads as -1.
  // The rival's 600 have hardly begun, so its end below can only come from his attack.
  Pass(21);
  EXPECT_EQ(-1, me.Told(Capital()).objAttr.InvincibleTime());

  const Unit& raid = *Stage(rival.commander, {.kind = Kind::STUART, .middle = At(30)})[0];
  rival.Send<AttackToReq>({.id = raid.Id(), .type = 2, .targetId = tanks.Id()});
  Pass(3);
  // The rival attacked a troop in the field, not a city, and that is enough to end the protection
  // of his own.
  EXPECT_FALSE(city.figures.isInvincible);
}

// Four fights under one protection. Being attacked while storming a village, shooting down a plane
// on patrol over the own land and driving a troop from the own capital all leave it in place. Only
// the last order, an attack on a commander's troop away from home, ends it.
TEST_F(OrdersTest, WhoOnlyDefendsHimselfKeepsHisProtection) {
  Client rival(battle, NewRole("Bo"));
  AddBuff(Capital(), PROTECTION, 900);
  const Unit& village = FindUnit(VILLAGERS, Kind::VILLAGE);
  const Unit& tanks = Put(Kind::STUART, EastOf(village.Place(), 110), Side::Own, 60);
  me.Send<AttackToReq>({.id = tanks.Id(), .type = 2, .targetId = village.Id()});
  Pass(1);
  const Unit& raid =
      *Stage(rival.commander, {.kind = Kind::STUART, .size = 40, .middle = EastOf(village.Place(), 160)})[0];
  rival.Send<AttackToReq>({.id = raid.Id(), .type = 2, .targetId = tanks.Id()});
  // The raid began with 40, so its first loss shows that the own tanks have fired back. A check
  // before that would say nothing about defence.
  ASSERT_TRUE(PassUntil([&] { return raid.Count() < 40; }));
  EXPECT_TRUE(Capital().figures.isInvincible) << "he has only attacked a village";

  const Unit& fighter = Put(Kind::SPITFIRE, At(0));
  me.Send<ArmySpecialBehavior>({fighter.Id(), Kind::SPITFIRE, MapObjState::SpecialBehavior1, At(200)});
  const Unit& scout = *Stage(rival.commander, {.kind = Kind::DAKOTA, .size = 10, .middle = At(100)})[0];
  // The fighter picks this target itself while it patrols, with no attack ordered. The plane is
  // 100 from the own capital, and shooting it down there is still defence.
  ASSERT_TRUE(PassUntil([&] { return scout.Count() < 10; }));
  EXPECT_TRUE(Capital().figures.isInvincible) << "and patrols over his own land";

  const Vector2D home = Capital().Place();
  const Unit& intruder = *Stage(rival.commander, {.kind = Kind::STUART, .size = 40, .middle = EastOf(home, 200)})[0];
  const Unit& guards = Put(Kind::STUART, EastOf(home, 120), Side::Own, 60);
  // Here the attack is ordered by hand and is aimed at a commander's troop, yet it stands 200 from
  // the own capital, so it counts as driving off an intruder.
  me.Send<AttackToReq>({.id = guards.Id(), .type = 2, .targetId = intruder.Id()});
  ASSERT_TRUE(PassUntil([&] { return intruder.Count() < 40; }));
  EXPECT_TRUE(Capital().figures.isInvincible) << "from which he drives intruders";

  // The same two troops fought before, when the own one was only defending itself. Now the
  // commander orders it, far from his own land, and that makes the difference.
  me.Send<AttackToReq>({.id = tanks.Id(), .type = 2, .targetId = raid.Id()});
  EXPECT_TRUE(PassUntil([&] { return !Capital().figures.isInvincible; }));
}

// The tanks are sent against the city but fight a guard first, who has himself been ordered to
// attack them. The protection must be gone with the guard's first loss, not only when the city is
// hit, since this fight is part of a storm on a commander's place.
TEST_F(OrdersTest, WhoStormsACommandersCityLosesHisProtectionWithTheFirstOfItsDefenders) {
  Client rival(battle, NewRole("Bo"));
  AddBuff(Capital(), PROTECTION, 900);
  const Unit& city = *rival.commander.Capital();
  const Unit& tanks = Put(Kind::STUART, EastOf(city.Place(), 300), Side::Own, 60);
  const Unit& guard =
      *Stage(rival.commander, {.kind = Kind::STUART, .size = 40, .middle = EastOf(city.Place(), 340)})[0];
  rival.Send<AttackToReq>({.id = guard.Id(), .type = 2, .targetId = tanks.Id()});
  me.Send<AttackToReq>({.id = tanks.Id(), .type = 2, .targetId = city.Id()});
  ASSERT_TRUE(PassUntil([&] { return guard.Count() < 40; }));
  EXPECT_FALSE(Capital().figures.isInvincible);
}

TEST_F(OrdersTest, APatrolOverACommandersBuildingsEndsItsOwnersProtection) {
  Client rival(battle, NewRole("Bo"));
  AddBuff(Capital(), PROTECTION, 900);
  const Unit& city = *rival.commander.Capital();
  const Unit& fighter = Put(Kind::SPITFIRE, EastOf(city.Place(), 100), Side::Own, 60);
  // The patrol goes from 100 east to 100 west of the rival's city, so it passes over it. No target
  // was named; the bombardment of a building on the way ends the protection all the same.
  me.Send<ArmySpecialBehavior>(
      {fighter.Id(), Kind::SPITFIRE, MapObjState::SpecialBehavior1, EastOf(city.Place(), -100)});
  const auto isHit = [](const Unit* building) { return building->Strength() < building->seen.objAttr.maxHp; };
  ASSERT_TRUE(PassUntil([&] { return std::ranges::any_of(BuildingsAt(city), isHit); }));
  EXPECT_FALSE(Capital().figures.isInvincible);
}

TEST_F(OrdersTest, WhoIsProtectedAttacksCommandersOnlyWhereHeSendsHisTroops) {
  Client rival(battle, NewRole("Bo"));
  AddBuff(Capital(), PROTECTION, 900);
  Unit& village = FindUnit(VILLAGERS, Kind::VILLAGE);
  // The tanks stand 60 from the village before it changes hands. The commander hasn't sent them
  // against a rival, so for the whole Pass(20) they must leave it at full strength, although idle
  // troops otherwise attack enemies nearby.
  Put(Kind::STUART, EastOf(village.Place(), 60));
  HandOver(village, rival.commander.id);
  Pass(20);
  EXPECT_EQ(village.Strength(), village.seen.objAttr.maxHp) << "his troops were there before";
  EXPECT_TRUE(Capital().figures.isInvincible);

  const Unit& city = *rival.commander.Capital();
  const Unit& tanks = Put(Kind::STUART, EastOf(city.Place(), -300), Side::Own, 60);
  // Two moves that differ only in their goal. 130 from the city isn't taken as an attack on it,
  // while 100 is: there the tanks fire at its buildings and the protection ends. Neither of them
  // is an attack order.
  me.Send<MoveFindPathReq>({.id = tanks.Id(), .despos = EastOf(city.Place(), -130)});
  EXPECT_TRUE(Capital().figures.isInvincible) << "one of a crowd that was sent farther off may get there";
  me.Send<MoveFindPathReq>({.id = tanks.Id(), .despos = EastOf(city.Place(), -100)});
  const auto isHit = [](const Unit* building) { return building->Strength() < building->seen.objAttr.maxHp; };
  ASSERT_TRUE(PassUntil([&] { return std::ranges::any_of(BuildingsAt(city), isHit); }));
  EXPECT_FALSE(Capital().figures.isInvincible);
}

TEST_F(OrdersTest, GuardsComeToHelpWhereverTheirVillageIsAttacked) {
  const Unit& village = FindUnit(VILLAGERS, Kind::VILLAGE);
  const Vector2D place = village.Place();
  // The guard stands 110 on one side and the riflemen 70 on the other, which makes 180 between
  // them. The assertion checks that this is beyond what the guard notices by itself, so he can
  // only come because the village is attacked.
  const Unit& guard = *battle.Place({VILLAGERS, Kind::MILITIA, {place.x, place.y - 110}, 120});
  const Unit& rifles = Put(Kind::RIFLEMEN, {place.x, place.y + 70});
  ASSERT_FALSE(IsWithin(guard.Place(), rifles.Place(), guard.seen.objAttr.awareRadius));
  me.Send<AttackToReq>({.id = rifles.Id(), .type = 2, .targetId = village.Id()});
  // Ends when the guard fights or when the village is lost, and the next line tells the two apart.
  // Help that comes after the fall is no help.
  EXPECT_TRUE(PassUntil([&] { return village.IsBeaten() || guard.Is(MapObjState::ATTACK); }));
  EXPECT_FALSE(village.IsBeaten());
}

TEST_F(OrdersTest, AVillageIsBeatenCapturedAndPacified) {
  Unit& mine = FindUnit(VILLAGERS, Kind::RESOURCE_DISTRICT);
  Unit& works = *AnnexesOf(mine).front();
  // Copied because the capture gives the place a new id. The reference `mine` stays usable, and
  // the two together show before and after.
  const MapObjId former = mine.Id();
  Unit& tanks = Put(Kind::STUART, mine.Place(), Side::Own, 60);
  const auto capture = [&] { return me.Ask<OccupyReq, OccupyRep>({tanks.Id(), former}).code; };
  me.Send<AttackToReq>({.id = tanks.Id(), .type = 2, .targetId = former});
  ASSERT_TRUE(PassUntil([&] { return mine.IsBeaten(); }));
  EXPECT_EQ(1 << MapObjState::RUIN, me.Told(mine).objAttr.curState.value);
  // The centre is in ruins, but its works still stand, and a capture is refused until they have
  // fallen too.
  EXPECT_EQ(OutworksStand, capture());
  ASSERT_TRUE(PassUntil([&] { return works.IsBeaten(); }));

  EXPECT_EQ(Success, capture());
  ASSERT_TRUE(PassUntil([&] { return tanks.Is(MapObjState::Occupying); }));
  EXPECT_EQ(15, me.Told(tanks).objAttr.curState.processes.At(MapObjState::Occupying).totalTime);
  // The capture takes 15. After it is cancelled, twice that time passes, so an unchanged id shows
  // that it really stopped and didn't run on in the background.
  me.Send<CancelProcessReq>({MapObjState::Occupying, tanks.Id()});
  Pass(30);
  EXPECT_EQ(former, mine.Id());

  EXPECT_EQ(Success, capture());
  ASSERT_TRUE(PassUntil([&] { return mine.OwnerId() == me.commander.id; }));
  const auto change = me.Last<TerritoryChanged>();
  EXPECT_EQ(mine.territory, change.id);
  EXPECT_EQ(me.commander.id, change.newOwnerId);
  // For the clients a captured place leaves under its old id and enters anew. Two enter, the
  // centre and its works, and the role's list of cities must name both by their new ids.
  EXPECT_TRUE(me.Last<DelMapObject>().leaveList.Contains(former));
  EXPECT_EQ(2, me.Last<MoveToEnter>().enterList.Size());
  const auto district = me.Last<SynRoleInfo>().cities.First().terBuildIdSet.First();
  EXPECT_EQ(mine.Id().instance, district.centerBuildingId);
  EXPECT_TRUE(district.Has(works.Id().instance));

  me.Send<StartPacifyReq>({mine.Id()});
  // Pacifying is added to the state of ruin and doesn't replace it, so both hold at first. When it
  // is done, the state is IDLE alone and the full strength is back.
  EXPECT_TRUE(mine.Is(MapObjState::RUIN) && mine.Is(MapObjState::Pacifying));
  Pass(31);
  EXPECT_EQ(mine.seen.objAttr.maxHp, me.Told(mine).objAttr.sumHp);
  EXPECT_EQ(1 << MapObjState::IDLE, mine.seen.objAttr.curState.value);
}

// Three ships are compared at once: the raiders' ship 110 from the port falls with it, the one far
// out at sea survives, and the new owner's own ship at the port isn't touched.
TEST_F(OrdersTest, APortsShipsDontOutlastItsCapture) {
  Unit& port = FindUnit(RAIDERS, Kind::PORT);
  const Vector2D sea = FindGround(TerrainType::SEA, 100);
  const Unit &guard = Put(Kind::CORVETTE, EastOf(port.Place(), 110), Side::Enemy),
             &other = Put(Kind::CORVETTE, sea, Side::Enemy), &own = Put(Kind::CORVETTE, port.Place());
  HandOver(port, me.commander.id);
  EXPECT_EQ(std::tuple(true, false, false), std::tuple(guard.IsBeaten(), other.IsBeaten(), own.IsBeaten()));
}

// Both troops have a capture queued for the same village, but only one can carry it out. For the
// one who comes late the order is simply over: no complaint, since the place is taken as its
// commander wanted.
TEST_F(OrdersTest, ACaptureCanBeQueuedBehindTheAttack) {
  Unit& village = FindUnit(VILLAGERS, Kind::VILLAGE);
  Unit &tanks = Put(Kind::STUART, village.Place(), Side::Own, 60),
       &late = Put(Kind::RIFLEMEN, EastOf(village.Place(), 200));
  for (const Unit* troop : {&tanks, &late}) {
    me.Send<AttackToReq>({.id = troop->Id(), .type = 2, .targetId = village.Id()});
    me.Send<AddExecuteListReq>({.eventType = Order::Capture, .id = troop->Id(), .targetId = village.Id()});
  }
  EXPECT_TRUE(PassUntil([&] { return village.OwnerId() == me.commander.id; }));
  EXPECT_TRUE(tanks.orders.IsEmpty());
  EXPECT_TRUE(PassUntil([&] { return late.orders.IsEmpty(); }));
  EXPECT_EQ(Success, me.Complaint()) << "it is taken";
}

TEST_F(OrdersTest, WhatIsCertainOfAQueuedOrderIsSaidAtOnce) {
  Unit& village = FindUnit(VILLAGERS, Kind::VILLAGE);
  const Unit &tanks = Put(Kind::STUART, EastOf(village.Place(), 400)),
             &plane = Put(Kind::SPITFIRE, EastOf(village.Place(), 400));
  const auto queue = [&](const Unit& troop, int32_t kind, const Unit& target) {
    // Drops words from earlier calls, so that the list returned holds only what this queued order
    // has caused. The attack sent next gives the troop something to do, and the order after it has
    // to wait its turn.
    me.Take<MoveToTargetThenActionStateOfOccupy>();
    me.Send<AttackToReq>({.id = troop.Id(), .type = 2, .targetId = village.Id()});
    me.Send<AddExecuteListReq>({.eventType = kind, .id = troop.Id(), .targetId = target.Id()});
    Pass(3);
    std::vector<int32_t> told;
    for (const auto& word : me.Take<MoveToTargetThenActionStateOfOccupy>()) told.push_back(word.ret);
    return told;
  };
  // A plane can never enter barracks, so this is refused when it is queued and not when its turn
  // comes. The capture is fine so far, and nothing is said.
  queue(plane, Order::Enter, FindUnit(me.commander.id, Kind::BARRACKS));
  EXPECT_EQ(CannotEnter, me.Complaint());
  EXPECT_THAT(queue(tanks, Order::Capture, village), testing::IsEmpty());

  // The list is copied, since each handover takes a place away from the villagers while the loop
  // runs. It goes on just until the leadership that is left no longer covers the cost of the
  // village.
  for (Unit* place : std::vector(battle.UnitsOf(VILLAGERS))) {
    if (place->IsCentre() && place != &village && LeadershipLeft(me.commander) >= LeadershipCost(village))
      HandOver(*place, me.commander.id);
  }
  Pass(3);
  const auto told = me.Take<MoveToTargetThenActionStateOfOccupy>();
  // The capture became impossible while it was waiting in the queue, and the commander hears of it
  // once. Attack and capture both stay queued, as leadership may still grow before their turn.
  ASSERT_EQ(told.size(), 1) << "it has become certain on the way";
  EXPECT_EQ(told[0].ret, NotEnoughLeadership);
  EXPECT_EQ(tanks.orders.Size(), 2) << "he may still study";
  // A move to the spot where the tanks already are replaces their orders, so that the capture can
  // be queued afresh. Now the shortage is known from the start and is told at once.
  me.Send<MoveFindPathReq>({.id = tanks.Id(), .despos = tanks.Place()});
  Pass(3);
  EXPECT_THAT(queue(tanks, Order::Capture, village), testing::ElementsAre(NotEnoughLeadership));
}

// The plane stands nearer to the village than the comrade, 70 against 90, but the capture has to
// go to someone who can carry it out. The comrade's own queued move must not get lost either, so
// his orders have to be finished in the end too.
TEST_F(OrdersTest, AComradeTakesOverTheCaptureOfOneWhoFallsInTheStorm) {
  Unit &village = FindUnit(VILLAGERS, Kind::VILLAGE), &captor = Put(Kind::STUART, EastOf(village.Place(), 60));
  Unit &comrade = Put(Kind::STUART, EastOf(village.Place(), 90)),
       &plane = Put(Kind::SPITFIRE, EastOf(village.Place(), 70));
  for (const Unit* troop : {&captor, &plane, &comrade})
    me.Send<AttackToReq>({.id = troop->Id(), .type = 2, .targetId = village.Id()});
  me.Send<AddExecuteListReq>({.eventType = Order::Capture, .id = captor.Id(), .targetId = village.Id()});
  me.Send<AddExecuteListReq>({.eventType = Order::Move, .id = comrade.Id(), .despos = EastOf(village.Place(), 200)});
  Pass(2);
  // At this point the captor's capture is still waiting behind the attack, so it is a queued order
  // that passes on, not one under way.
  Beat(captor, nullptr);
  EXPECT_TRUE(PassUntil([&] { return village.OwnerId() == me.commander.id; }));
  EXPECT_TRUE(PassUntil([&] { return comrade.orders.IsEmpty(); }));
  EXPECT_EQ(Success, me.Complaint());
}

// The captor is sent away at once, which drops his queued capture. The comrade who takes it over
// isn't even attacking the village but a guard beside it. That the captor ends up more than 300
// away shows that he didn't take it himself.
TEST_F(OrdersTest, AComradeTakesOverTheCaptureOfOneWhoIsSentElsewhere) {
  const Unit &village = FindUnit(VILLAGERS, Kind::VILLAGE), &captor = Put(Kind::STUART, EastOf(village.Place(), 60)),
             &guard = Put(Kind::RIFLEMEN, EastOf(village.Place(), 120), Side::Enemy, 5);
  Unit& comrade = Put(Kind::STUART, EastOf(village.Place(), 200), Side::Own, 60);
  me.Send<AttackToReq>({.id = captor.Id(), .type = 2, .targetId = village.Id()});
  me.Send<AttackToReq>({.id = comrade.Id(), .type = 2, .targetId = guard.Id()});
  me.Send<AddExecuteListReq>({.eventType = Order::Capture, .id = captor.Id(), .targetId = village.Id()});
  me.Send<MoveFindPathReq>({.id = captor.Id(), .despos = EastOf(village.Place(), 400)});
  EXPECT_TRUE(PassUntil([&] { return village.OwnerId() == me.commander.id; }));
  EXPECT_FALSE(IsWithin(captor.Place(), village.Place(), 300));
  EXPECT_EQ(Success, me.Complaint());
}

TEST_F(OrdersTest, WhoHasTakenACaptureOverIsToCaptureThePlaceOnce) {
  const Unit &village = FindUnit(VILLAGERS, Kind::VILLAGE), &captor = Put(Kind::STUART, EastOf(village.Place(), 300)),
             &comrade = Put(Kind::STUART, EastOf(village.Place(), 360));
  const auto attack = [&](const Unit& troop) {
    me.Send<AttackToReq>({.id = troop.Id(), .type = 2, .targetId = village.Id()});
  };
  const auto queueCapture = [&](const Unit& troop) {
    me.Send<AddExecuteListReq>({.eventType = Order::Capture, .id = troop.Id(), .targetId = village.Id()});
  };
  attack(captor);
  attack(comrade);
  queueCapture(captor);
  // Attacking anew replaces the captor's orders, and his capture goes to the comrade, who then has
  // two: his attack and the capture. When the player queues the same capture for the comrade, it
  // must still be two and not three.
  attack(captor);
  ASSERT_EQ(comrade.orders.Size(), 2u);
  queueCapture(comrade);
  EXPECT_EQ(comrade.orders.Size(), 2u);
}

// No attack on the village itself is ordered, only one on its guard. When the capture's turn comes
// the village still stands, so the tanks have to storm it first of their own accord and without a
// complaint.
TEST_F(OrdersTest, WhoIsToCaptureAPlaceBehindTheAttackOnItsGuardsStormsItFirst) {
  Unit& village = FindUnit(VILLAGERS, Kind::VILLAGE);
  const Unit &tanks = Put(Kind::STUART, EastOf(village.Place(), 200), Side::Own, 60),
             &guard = Put(Kind::RIFLEMEN, EastOf(village.Place(), 120), Side::Enemy, 5);
  me.Send<AttackToReq>({.id = tanks.Id(), .type = 2, .targetId = guard.Id()});
  me.Send<AddExecuteListReq>({.eventType = Order::Capture, .id = tanks.Id(), .targetId = village.Id()});
  EXPECT_TRUE(PassUntil([&] { return village.OwnerId() == me.commander.id; }));
  EXPECT_EQ(Success, me.Complaint());
}

// The counterpart to the test before: a queued capture makes a troop storm a village by itself,
// but not a commander's city while protection is at stake. The move ends 220 from the city, and
// long after that the protection must still be there.
TEST_F(OrdersTest, AQueuedCaptureDoesntEndItsOwnersProtectionUnasked) {
  Client rival(battle, NewRole("Bo"));
  const Unit& city = *rival.commander.Capital();
  AddBuff(Capital(), PROTECTION, 600);
  const Vector2D start = EastOf(city.Place(), -260);
  const Unit& tanks = Put(Kind::STUART, start, Side::Own, 60);
  me.Send<MoveFindPathReq>({.id = tanks.Id(), .despos = EastOf(start, 40)});
  me.Send<AddExecuteListReq>({.eventType = Order::Capture, .id = tanks.Id(), .targetId = city.Id()});
  Pass(60);
  EXPECT_TRUE(Capital().figures.isInvincible) << "the troop storms the city by itself";
}

TEST_F(OrdersTest, AnAttackOnAPlaceGoesOnUntilItCanBeCaptured) {
  Unit& mine = FindUnit(VILLAGERS, Kind::RESOURCE_DISTRICT);
  Unit& works = *AnnexesOf(mine).front();
  const MapObjId former = mine.Id();
  // Puts the troop on the side away from the works: if these lie to the west, it stands 40 east,
  // otherwise 40 west. The works are then the farther target, and the attack has to go on to them.
  Unit& troop = Put(Kind::RIFLEMEN, EastOf(mine.Place(), works.Place().x < mine.Place().x ? 40 : -40));
  const auto attack = [&](const Unit& centre) {
    return me.Ask<AttackToReq, AttackToRep>({.id = troop.Id(), .type = 2, .targetId = centre.Id()}).retCode;
  };
  Beat(mine, nullptr);
  // The centre is in ruins already, yet the attack is accepted because the works still keep it
  // from being captured. The capture queued behind it may only begin when they have fallen.
  EXPECT_EQ(Success, attack(mine)) << "its works still stand";
  me.Send<AddExecuteListReq>({.eventType = Order::Capture, .id = troop.Id(), .targetId = former});
  EXPECT_TRUE(PassUntil([&] { return mine.OwnerId() == me.commander.id; }));

  // The first mine belongs to the commander now, so this search finds another one. There
  // everything is in ruins, and an attack has no purpose left.
  Unit& other = FindUnit(VILLAGERS, Kind::RESOURCE_DISTRICT);
  for (Unit* building : BuildingsAt(other)) Beat(*building, nullptr);
  EXPECT_EQ(InRuinsAlready, attack(other));
}

TEST_F(OrdersTest, SplittingAndMergingKeepTheSoldiers) {
  Unit& troop = Put(Kind::RIFLEMEN, At(0));
  // The troop has 200 men. None, all of them and a negative number are refused, as both parts must
  // keep at least one.
  for (const int32_t count : {0, 200, -3}) {
    me.Send<ClientSplitArmyReq>({troop.Id(), count});
    EXPECT_EQ(NotPossible, me.Complaint());
  }
  me.Send<ClientSplitArmyReq>({troop.Id(), 70});
  EXPECT_TRUE(me.Told(troop).objAttr.curState.processes.Contains(MapObjState::STATE_SPLIT));
  Pass(4);
  const EnterAttr part = me.Last<MoveToEnter>().enterList.First();
  EXPECT_EQ(70, part.curNum);
  EXPECT_EQ(130, me.Told(troop).curNum);

  Unit& more = Put(Kind::RIFLEMEN, At(100), Side::Own, 50);
  // The target appears in the list of those to be merged, which must do no harm. 130 and 70 fill
  // the troop to its limit of 200, so the 50 others stay as they are, and nobody complains, since
  // part of the request could be done.
  me.Send<MergeObjectReq>({{troop.Id(), part.id, more.Id()}, troop.Id()});
  Pass(5);
  EXPECT_FALSE(battle.Find(part.id));
  EXPECT_EQ(200, troop.Count());
  Pass(30);
  EXPECT_EQ(Success, me.Complaint()) << "the others are joining up";
  EXPECT_EQ(50, more.Count());

  // The experience raises the limit, and the same merge that left the 50 out before now gives 250.
  GainExperience(me.commander, 600);
  me.Send<MergeObjectReq>({{more.Id()}, troop.Id()});
  Pass(30);
  EXPECT_EQ(250, me.Told(troop).curNum);
  EXPECT_EQ(1, me.Last<SynRoleInfo>().curArmyNum);
}

// Three cases: a troop on a march stops for the one who joins it and then goes on to its goal; so
// does a troop on its way to a fight; and a new order after the merge ends the waiting.
TEST_F(OrdersTest, ATroopOnTheMarchWaitsForThoseWhoJoinIt) {
  Unit &into = Put(Kind::RIFLEMEN, At(60), Side::Own, 50), &joiner = Put(Kind::RIFLEMEN, At(0), Side::Own, 50);
  const MapObjId joining = joiner.Id();
  me.Send<MoveFindPathReq>({.id = into.Id(), .despos = At(290)});
  Pass(1);
  me.Send<MergeObjectReq>({{joining}, into.Id()});
  ASSERT_TRUE(PassUntil([&] { return !battle.Find(joining); }));
  // The troop began at 60 with its goal at 290. Still being short of 100 when the other has joined
  // shows that it stood and waited and wasn't caught up with at the goal.
  EXPECT_LT(into.Place().x, At(100).x);
  EXPECT_TRUE(PassUntil([&] { return into.orders.IsEmpty(); }));
  EXPECT_EQ(std::pair(into.Count(), into.Place().x), std::pair(100, At(290).x)) << "then it goes on";

  const MapObjId late = Put(Kind::RIFLEMEN, At(230), Side::Own, 50).Id();
  const MapObjId enemy = Put(Kind::RIFLEMEN, At(0), Side::Enemy, 1).Id();
  me.Send<AttackToReq>({.id = into.Id(), .type = 2, .targetId = enemy});
  Pass(1);
  me.Send<MergeObjectReq>({{late}, into.Id()});
  ASSERT_TRUE(PassUntil([&] { return !battle.Find(late); }));
  // It set out from 290 towards the enemy at 0, so here waiting means that it is still beyond 250,
  // even though the troop that joins it is at 230, on its way.
  EXPECT_GT(into.Place().x, At(250).x) << "also on its way to a fight";
  EXPECT_TRUE(PassUntil([&] { return !battle.Find(enemy) || battle.Find(enemy)->IsBeaten(); })) << "then it goes on";

  me.Send<MoveFindPathReq>({.id = into.Id(), .despos = At(200)});
  me.Send<MergeObjectReq>({{Put(Kind::RIFLEMEN, At(0), Side::Own, 50).Id()}, into.Id()});
  me.Send<MoveFindPathReq>({.id = into.Id(), .despos = At(270)});
  Pass(1);
  EXPECT_TRUE(into.Is(MapObjState::MOVE)) << "a later order counts";
}

TEST_F(OrdersTest, WhoWaitsForThoseWhoJoinHimFightsBack) {
  const Unit &into = Put(Kind::RIFLEMEN, At(100), Side::Own, 50), &joiner = Put(Kind::RIFLEMEN, At(0), Side::Own, 50);
  const MapObjId joining = joiner.Id();
  me.Send<MoveFindPathReq>({.id = into.Id(), .despos = At(290)});
  me.Send<MergeObjectReq>({{joining}, into.Id()});
  Put(Kind::RIFLEMEN, At(150), Side::Enemy, 5);
  // Ends also when the joiner has arrived, so that a troop that never fights back shows in the
  // next line. The joiner still being on his way proves that the fight began during the wait.
  ASSERT_TRUE(PassUntil([&] { return into.Is(MapObjState::ATTACK) || !battle.Find(joining); }));
  EXPECT_TRUE(battle.Find(joining)) << "he has stood there under fire";
  EXPECT_TRUE(PassUntil([&] { return into.orders.IsEmpty(); }));
  // The two have 100 men together, and the enemy may kill a few of them, so more than 90 is asked
  // for and not an exact number.
  EXPECT_EQ(std::pair(into.Count() > 90, into.Place().x), std::pair(true, At(290).x)) << "and then he goes on";
}

// The sizes are 50, 200, 130, 170, 20 and 60, in all 630. With 200 at most in a troop, at least
// four must remain. Filling the 50 with 130 and 20 gives exactly 200, and 200, 170 and 60 are left
// as they were. Taking the 170 first would fill it up less well.
TEST_F(OrdersTest, MergingManyLeavesTheFewestTroops) {
  constexpr int32_t LIMIT = 200;
  Unit& into = Put(Kind::RIFLEMEN, At(0), Side::Own, 50);
  kxio::List<MapObjId> ids{into.Id()};
  float place = 20;
  for (const int32_t size : {LIMIT, 130, 170, 20, 60})
    ids.Add(Put(Kind::RIFLEMEN, At(place += 20), Side::Own, size).Id());
  const auto sizes = [&] {
    std::vector<int32_t> left;
    // A troop that has been merged away counts as 0, so the list keeps the order of the ids and
    // can be compared place by place.
    for (const MapObjId& id : ids) left.push_back(battle.Find(id) ? battle.Find(id)->Count() : 0);
    return left;
  };
  me.Send<MergeObjectReq>({ids, into.Id()});
  Pass(30);
  EXPECT_THAT(sizes(), testing::ElementsAre(200, LIMIT, 0, 170, 0, 60));
  me.Send<MergeObjectReq>({{ids[1]}, ids[5]});
  Pass(30);
  EXPECT_EQ(TroopIsFull, me.Complaint());
  // 200 and 60 would again make one of 200 and one of 60, so nothing would be won. The request is
  // refused instead.
  EXPECT_EQ(sizes()[5], 60) << "a full troop would only change places with it";
}

// There is room for one more troop, but all of them are told to split before any time passes.
// Splits that are still under way must count too, or each would find the last place free.
TEST_F(OrdersTest, NoTroopIsSplitOffBeyondTheLimit) {
  const auto troops =
      Stage(me.commander, {.kind = Kind::RIFLEMEN, .troops = TroopLimit(me.commander) - 1, .middle = At(50)});
  for (const Unit* troop : troops) me.Send<ClientSplitArmyReq>({troop->Id(), 10});
  Pass(4);
  EXPECT_EQ(TroopLimit(me.commander), CountTroops(me.commander));
  EXPECT_EQ(TooManyTroops, me.Complaint());
}

TEST_F(OrdersTest, ADissolvedTroopsPeopleGoHome) {
  const MapObjId troop = Put(Kind::RIFLEMEN, At(0)).Id();
  const int32_t people = AmountHeld(Capital(), Good::PEOPLE);
  me.Send<DissolveObjectReq>({{troop}});
  Pass(4);
  EXPECT_TRUE(me.Last<DelMapObject>().leaveList.Contains(troop));
  // The troop had 200 men, and each of them is one of the people that the capital gets back.
  EXPECT_EQ(people + 200, AmountHeld(Capital(), Good::PEOPLE));
}

TEST_F(OrdersTest, TroopsEnterABaseAndComeOutAgain) {
  Unit& barracks = FindUnit(me.commander.id, Kind::BARRACKS);
  Unit &troop = Put(Kind::RIFLEMEN, EastOf(Capital().Place(), -100)), &fighter = Put(Kind::SPITFIRE, At(0));
  EXPECT_EQ(CannotEnter, (me.Ask<EnterReq, EnterRep>({fighter.Id(), barracks.Id()}).code));
  me.Send<EnterReq>({troop.Id(), barracks.Id()});
  ASSERT_TRUE(PassUntil([&] { return troop.IsInside(); }));
  EXPECT_TRUE(me.Last<DelMapObject>().leaveList.Contains(troop.Id()));
  EXPECT_EQ(CannotMove, (me.Ask<MoveFindPathReq, MoveFindPathRep>({.id = troop.Id(), .despos = At(0)}).retCode));

  me.Take<MoveToEnter>();
  // The troop is named twice in the list, but it must come out once and the request must succeed.
  EXPECT_EQ(Success, (me.Ask<UnloadReq, UnloadRep>({barracks.Id(), {troop.Id(), troop.Id()}, 1}).code));
  // A troop that comes out enters the map with extState 1, which is back to 0 a little later.
  EXPECT_EQ(1, me.Last<MoveToEnter>().enterList.First().objAttr.extState);
  Pass(5);
  EXPECT_EQ(0, me.Told(troop).objAttr.extState);

  me.Send<EnterReq>({troop.Id(), barracks.Id()});
  ASSERT_TRUE(PassUntil([&] { return troop.IsInside(); }));
  // When the base falls, the troops inside come out at once, without an order and before any time
  // passes.
  Beat(barracks, nullptr);
  EXPECT_FALSE(troop.IsInside());
}

TEST_F(OrdersTest, WhoHasLeftTheAllianceOfABasesOwnerComesOutAlsoWhenTheyHaveAPact) {
  Unit& base = *Stage(me.commander, {.kind = Kind::BARRACKS, .side = Side::Friend, .middle = At(60)})[0];
  Unit& troop = Put(Kind::RIFLEMEN, At(0));
  // Puts the troop into a base of another commander without a request, to set up the state that is
  // left after an alliance has ended. No message follows that could trigger anything, so the
  // passing of time alone has to bring it out.
  TakeIn(base, troop);  // while they were of one
  Pass(5);
  EXPECT_FALSE(troop.IsInside()) << "nothing else brings it out";
}

TEST_F(OrdersTest, AShipLeavesItsBaseAfloatAndWithinReachOfTheShore) {
  constexpr float HALF_SHIP = 40;
  std::vector<Vector2D> ports;
  for (const Unit* unit : battle.UnitsOf(RAIDERS)) {
    if (unit->kind.id == Kind::PORT) ports.push_back(unit->Place());
  }
  // Without enough ports the loop below would check little or nothing and still pass.
  ASSERT_GT(ports.size(), 3u);
  for (const Vector2D& port : ports) {
    SCOPED_TRACE(std::to_string(port.x) + " " + std::to_string(port.y));
    Unit &base = Put(Kind::NAVAL_BASE, {port.x, port.y - 64}), &ship = Put(Kind::LIBERTY, port);
    TakeIn(base, ship);
    EXPECT_EQ(Success, (me.Ask<UnloadReq, UnloadRep>({base.Id(), {ship.Id()}, 1}).code));
    // Looks at twelve points on a circle of half a ship's length, from 0 to 5.5 radians, which is
    // nearly all the way round. Each of them must be water, so that no part of the ship lies on
    // land whichever way it points.
    for (float angle = 0; angle < 6; angle += 0.5f) {
      const Vector2D edge{ship.Place().x + HALF_SHIP * std::cos(angle), ship.Place().y + HALF_SHIP * std::sin(angle)};
      EXPECT_TRUE(TerrainType::IsWater(battle.ground.TerrainAt(edge)));
    }
    Pass(5);
    const Unit& troop = Put(Kind::RIFLEMEN, base.Place());
    // Entering the base itself is possible but brings a notice, as the ship may have been meant.
    // Boarding the ship from the base's place must succeed too, which shows that it lies within
    // reach of the shore.
    me.Send<EnterReq>({troop.Id(), base.Id()});
    EXPECT_EQ(EntersNavalBase, me.Complaint()) << "he may have meant the ship";
    EXPECT_EQ(Success, (me.Ask<EnterReq, EnterRep>({troop.Id(), ship.Id()}).code));
  }
}

TEST_F(OrdersTest, ShipsComeBackIntoANavalBaseOnAnyPlotOfAPort) {
  constexpr int32_t THREE_RIVERS = 201;
  for (const int32_t battlefield : {GANNET_STRAIT, THREE_RIVERS}) {
    Role& role = NewRole("Cleo");
    Battle& field = world.Match(role, battlefield);
    Client cleo{field, role};
    // The plots are gathered first and the units placed afterwards, so that the walk over the
    // battle's units isn't disturbed by new ones.
    std::vector<Vector2D> plots;
    field.ForEachUnit([&](const Unit& unit) {
      if (unit.kind.id != Kind::PORT) return;
      for (const Vector2D& plot : field.ground.FindSite(unit.territory)->plots) plots.push_back(plot);
    });
    EXPECT_GT(plots.size(), 8u);
    for (const Vector2D& plot : plots) {
      SCOPED_TRACE(std::to_string(plot.x) + " " + std::to_string(plot.y));
      Unit& base = *field.Place({cleo.commander.id, Kind::NAVAL_BASE, plot});
      Unit& ship = *field.Place({cleo.commander.id, Kind::CORVETTE, plot});
      EXPECT_EQ(Success, (cleo.Ask<EnterReq, EnterRep>({ship.Id(), base.Id()}).code));
      // Both are removed before the next plot, so that each is tried as if it were the only one
      // with a base.
      field.Remove(ship);
      field.Remove(base);
    }
  }
}

// Adds to the fixture a run over all the raiders' ports. At each one ships come out of a base at
// short intervals, and the caller's function looks at how they lie. What a test demands of them is
// left to that function.
struct FleetTest : OrdersTest {
  using Ships = std::vector<const Unit*>;

  /// At each port in turn, ships of these kinds leave their base one right after the other.
  void SendOutAtEachPort(const std::vector<int32_t>& kinds,
                         const std::function<void(const Unit&, const Ships&)>& look) {
    // Copied, because the handover in the loop takes the port away from the raiders, whose units
    // are being walked through.
    for (Unit* port : std::vector(battle.UnitsOf(RAIDERS))) {
      if (port->kind.id != Kind::PORT) continue;
      SCOPED_TRACE(std::to_string(port->Place().x) + " " + std::to_string(port->Place().y));
      HandOver(*port, me.commander.id);
      Unit& base = Put(Kind::NAVAL_BASE, {port->Place().x, port->Place().y - 64});
      Ships ships;
      for (const int32_t kind : kinds) {
        // Each ship is unloaded before the next one is placed, and no time passes in between. The
        // exit must therefore keep clear of ships that have only just come out and have not moved
        // on.
        Unit& ship = Put(kind, port->Place());
        TakeIn(base, ship);
        me.Send<UnloadReq>({base.Id(), {ship.Id()}, 1});
        ships.push_back(&ship);
      }
      Pass(15);
      look(base, ships);
      // The list holds pointers to const, so the unit is looked up again by its id to get one that
      // can be removed. The next port then starts without these ships.
      for (const Unit* ship : ships) battle.Remove(*battle.Find(ship->Id()));
    }
  }
};

// The same troop is told to board one ship after another without time passing, so it never gets
// aboard and each answer only says whether that ship can be reached. No two ships may lie within a
// length of 60.
TEST_F(FleetTest, TroopsCanBoardEachShipThatHasLeftItsBase) {
  constexpr float LENGTH = 60;
  SendOutAtEachPort(std::vector(5, Kind::LIBERTY), [&](const Unit& base, const Ships& ships) {
    const Unit& troop = Put(Kind::RIFLEMEN, base.Place());
    for (const Unit* ship : ships) {
      EXPECT_EQ(Success, (me.Ask<EnterReq, EnterRep>({troop.Id(), ship->Id()}).code));
      for (const Unit* other : ships) EXPECT_TRUE(other == ship || !IsWithin(ship->Place(), other->Place(), LENGTH));
    }
  });
}

TEST_F(FleetTest, NoShipLiesUnderACarrierThatLeavesTheBaseWithIt) {
  const std::vector fleet = {Kind::ESSEX, Kind::LIBERTY, Kind::ESSEX, Kind::LIBERTY,
                             Kind::ESSEX, Kind::ESSEX,   Kind::ESSEX};
  SendOutAtEachPort(fleet, [](const Unit&, const Ships& ships) {
    // Two ships must be at least the sum of their half lengths apart: 112 for two carriers, 86 for
    // a carrier and a Liberty, 60 for two Liberties. One distance for all would be too little for
    // the carriers.
    const auto halfLength = [](const Unit* ship) { return ship->kind.id == Kind::ESSEX ? 56.0f : 30.0f; };
    for (const Unit* ship : ships) {
      for (const Unit* other : ships) {
        const float closest = halfLength(ship) + halfLength(other);
        EXPECT_TRUE(other == ship || !IsWithin(ship->Place(), other->Place(), closest));
      }
    }
  });
}

// The enemy's tanks hit the base from the start, and for the first Pass(10) the troop must stay
// inside. After the switch is set it comes out.
TEST_F(OrdersTest, ABaseSendsItsTroopsOutWhenItIsHitOnlyIfItIsToldTo) {
  Unit &base = Put(Kind::BARRACKS, At(0)), &troop = Put(Kind::RIFLEMEN, At(0));
  TakeIn(base, troop);
  Put(Kind::STUART, At(50), Side::Enemy);
  Pass(10);
  EXPECT_TRUE(troop.IsInside());
  me.Send<kx::ls::protocol::build::BuildAutoSortieChangeReq>({base.Id(), true});
  Pass(4);
  // The base must still stand, because troops also come out when it falls, and then the switch
  // would have proved nothing.
  EXPECT_FALSE(troop.IsInside() || base.IsBeaten());
}

// Fills three battlefields with as many commanders as they take and lets 20 steps of 0.25 pass. If
// start places were too close to each other or to hostile villages, units would have found a
// target by then. Troops must also stand where their kind can move.
TEST_F(OrdersTest, NobodyIsInAFightBeforeHeHasGivenAnOrder) {
  for (const int32_t prototype : {GANNET_STRAIT, 102, 201}) {
    Battle full(world, 0, prototype);
    while (full.HasRoomFor(0)) full.Join(NewRole("Bo"));
    for (int step = 0; step < 20; ++step) full.Step(0.25);
    full.ForEachUnit([&](const Unit& unit) {
      EXPECT_FALSE(unit.HasTarget()) << prototype << ": " << unit.kind.id << " at " << kxio::ToString(unit.Place());
      if (unit.IsBuilding()) return;
      EXPECT_GT(full.ground.SpeedAt(unit.Place(), unit.type.pathType), 0) << prototype << ": " << unit.kind.id;
    });
  }
}

TEST_F(OrdersTest, WhoCantGetThereDoesntKeepOthersFromCombining) {
  Unit &into = Put(Kind::RIFLEMEN, At(0), Side::Own, 50), &near = Put(Kind::RIFLEMEN, At(50), Side::Own, 50);
  std::optional<Vector2D> island;
  // Keeps the last place found that can't be reached on foot from At(0). If there were none,
  // value() below would throw and the test would fail instead of passing without its premise.
  battle.ForEachUnit([&](const Unit& unit) {
    if (unit.IsCentre() && battle.ground.AreApart(unit.Place(), At(0), into.type.pathType)) island = unit.Place();
  });
  const Unit& far = Put(Kind::RIFLEMEN, EastOf(island.value(), 40), Side::Own, 50);
  const MapObjId joiner = near.Id();
  // The troop that can't get there is listed before the one that can, so giving up at the first
  // obstacle would leave the near one out.
  me.Send<MergeObjectReq>({{into.Id(), far.Id(), joiner}, into.Id()});
  Pass(30);
  EXPECT_FALSE(battle.Find(joiner));
}

// Either outcome is right as long as the commander knows it: the split takes place and 200 - 70 =
// 130 remain, or he is told that it didn't. Only a split that is dropped in silence fails.
TEST_F(OrdersTest, AnOrderDoesntUndoASplit) {
  Unit& troop = Put(Kind::RIFLEMEN, At(0));
  me.Send<ClientSplitArmyReq>({troop.Id(), 70});
  Pass(1);
  me.Send<MoveFindPathReq>({.id = troop.Id(), .despos = At(150)});
  // Read right after the move, so that nothing that happens later can replace the answer to it.
  const int32_t complaint = me.Complaint();
  Pass(30);
  EXPECT_TRUE(troop.Count() == 130 || complaint != Success) << "nobody says that the split is off";
}

TEST_F(OrdersTest, WhoDissolvesATroopKeepsThoseWhomHeHasSplitOff) {
  const MapObjId rest = Put(Kind::RIFLEMEN, At(0)).Id();
  me.Send<ClientSplitArmyReq>({rest, 70});
  Pass(1);
  // Sent while the split is still under way. The 70 have been promised a troop of their own, so
  // only the rest may be dissolved.
  me.Send<DissolveObjectReq>({{rest}});
  Pass(5);
  EXPECT_FALSE(battle.Find(rest));
  const std::vector<Unit*> own = battle.UnitsOf(me.commander.id);
  EXPECT_TRUE(std::ranges::any_of(own, [](const Unit* unit) { return unit->Count() == 70; }));
}

// A march and a split go on side by side: the troop reaches 150 with 130 men left. A capture is
// different: there the split is refused as Busy and the capture runs on to its end.
TEST_F(OrdersTest, ASplitEndsNeitherAMarchNorACapture) {
  Unit &troop = Put(Kind::RIFLEMEN, At(0)), &village = FindUnit(VILLAGERS, Kind::VILLAGE);
  me.Send<MoveFindPathReq>({.id = troop.Id(), .despos = At(150)});
  Pass(1);
  me.Send<ClientSplitArmyReq>({troop.Id(), 70});
  ASSERT_TRUE(PassUntil([&] { return troop.orders.IsEmpty(); }));
  EXPECT_EQ(std::pair(troop.Count(), troop.Place().x), std::pair(130, At(150).x));

  for (Unit* building : BuildingsAt(village)) Beat(*building, nullptr);
  const Unit& captor = Put(Kind::RIFLEMEN, EastOf(village.Place(), 40));
  me.Send<OccupyReq>({captor.Id(), village.Id()});
  ASSERT_TRUE(PassUntil([&] { return captor.Is(MapObjState::Occupying); }));
  me.Send<ClientSplitArmyReq>({captor.Id(), 70});
  EXPECT_EQ(Busy, me.Complaint());
  EXPECT_TRUE(PassUntil([&] { return village.OwnerId() == me.commander.id; }));
}

TEST_F(OrdersTest, WhoCantEnterABaseInRuinsReadsThatItIsOne) {
  constexpr int32_t NOT_AT_WORK = 1300;
  Unit& barracks = FindUnit(me.commander.id, Kind::BARRACKS);
  // From this same spot a troop gets into standing barracks in TroopsEnterABaseAndComeOutAgain, so
  // the ruin is the only reason for the refusal.
  const Unit& troop = Put(Kind::RIFLEMEN, EastOf(Capital().Place(), -100));
  Beat(barracks, nullptr);
  EXPECT_EQ(NOT_AT_WORK, (me.Ask<EnterReq, EnterRep>({troop.Id(), barracks.Id()}).code));
}

}  // namespace
}  // namespace server
