/*
 * Plays a player's orders through a simulated battle and checks the special behaviours of troops:
 * setting up guns, assaults, patrols, guards, barrages, cover and carrying troops by ship or
 * plane. A typical case puts units on the field, sends a request as the client `me`, lets game
 * time run with Pass or PassUntil, then compares units, messages and news with what is expected.
 * Begin returns the answer to an order, so a refusal and its reason can be checked at once. ASSERT
 * lines guard the setup that later checks rest on, such as a ship that is really under way.
 */
#include "server/battle/behaviours/behaviours.hpp"
#include "config/kinds.hpp"
#include "server/battle/troops/carrying.hpp"
#include "server/lobby/pushes.hpp"
#include "server/words.hpp"
#include "tests/server/battle/field.hpp"

namespace server {
namespace {

// Both are bit positions in a troop's state value, not masks, so comparisons with the whole value
// shift them first, as in `1 << FIRST`. What they stand for depends on the kind of troop: FIRST
// sets up a field gun but sends a fighter on patrol.
constexpr int32_t FIRST = MapObjState::SpecialBehavior1, SECOND = MapObjState::SpecialBehavior2;

class BehavioursTest : public FieldTest {
 protected:
  // Gives the order and hands back the complaint it caused, which is Success if the order was
  // accepted. Behaviours that take effect where the troop stands leave `place` at its default.
  int32_t Begin(const Unit& troop, int32_t state, const Vector2D& place = {}) {
    me.Send<ArmySpecialBehavior>({troop.Id(), troop.kind.id, state, place});
    return me.Complaint();
  }
  // Doesn't read the complaint; callers judge a cancellation by the state that the troop has
  // afterwards.
  void Cancel(const Unit& troop, int32_t state) {
    me.Send<ArmyCancelSpecialBehavior>({troop.Id(), troop.kind.id, state});
  }
  /// Water before the troop's shore, too far from it to board a ship there.
  Vector2D OffShore(const Unit& troop) const {
    constexpr int32_t ON_FOOT = 1;
    // Tries the four points 200 away along the axes and takes the first that is water and has no
    // walkable ground within SURF + 10. The margin of 10 keeps the result clear of the boarding
    // limit. If no side fits it throws, since a ship put in the wrong place would make the calling
    // test meaningless.
    for (const Vector2D& side : {Vector2D{0, -200}, {0, 200}, {-200, 0}, {200, 0}}) {
      const Vector2D at = {troop.Place().x + side.x, troop.Place().y + side.y};
      const bool isSea = TerrainType::IsWater(battle.ground.TerrainAt(at));
      if (isSea && !IsWithin(battle.ground.NearestOpen(at, ON_FOOT), at, SURF + 10)) return at;
    }
    throw std::runtime_error("the shore has no open sea before it");
  }
  // Needs at least one kept push, so call it after something that makes news.
  kxio::Text LastNews() const { return me.commander.role.State<Pushes>().kept.Last().content; }
  // Builds the text a player gets when part of a troop would still fit; `count` is how many of
  // `troop` the carrier has room for, not how many are aboard.
  static kxio::Text RoomFor(int32_t count, const Unit& troop, const Unit& carrier) {
    return Words("PUSH_ROOM_ABOARD", carrier.kind.name, count, troop.kind.name);
  }
};

TEST_F(BehavioursTest, AGunThatIsSetUpShootsFartherUntilItMoves) {
  Unit& gun = Put(Kind::FIELD_GUN, At(0));
  // A field gun has no second behaviour, so the order is refused outright.
  EXPECT_EQ(NotPossible, Begin(gun, SECOND));
  Begin(gun, FIRST);
  // Preparation shows as Executing from the moment of the order; FIRST counts as reached once
  // Pass(6) is over.
  EXPECT_TRUE(me.Told(gun).objAttr.curState.Has(MapObjState::Executing));
  Pass(6);
  // Comparing the whole value, not single bits, also proves that Executing is gone.
  EXPECT_EQ(1 << MapObjState::IDLE | 1 << FIRST, me.Told(gun).objAttr.curState.value);

  Unit& enemy = Put(Kind::LORRY, At(130), Side::Enemy, 200);
  me.Send<AttackToReq>({.id = gun.Id(), .type = 2, .targetId = enemy.Id()});
  Pass(3);
  EXPECT_LT(enemy.Count(), 200);
  // The gun hasn't moved, so the losses come from fire at the full distance between At(0) and
  // At(130) and not from driving closer.
  EXPECT_EQ(At(0).x, gun.Place().x);
  EXPECT_TRUE(gun.Is(FIRST) && gun.Is(MapObjState::ATTACK));

  me.Send<MoveFindPathReq>({.id = gun.Id(), .despos = At(10)});
  // Read without letting time pass: the move order itself takes the set-up state and its longer
  // range away, and the client is told so at once.
  const auto told = me.Told(gun).objAttr;
  EXPECT_EQ(1 << MapObjState::MOVE, told.curState.value);
  EXPECT_EQ(gun.kind.attackRange, told.range);
}

TEST_F(BehavioursTest, CancellingEndsPreparationAndState) {
  Unit& gun = Put(Kind::FIELD_GUN, At(0));
  // A wait of 1 cancels during preparation, a wait of 6 after the gun is set up.
  for (const double wait : {1, 6}) {
    Begin(gun, FIRST);
    Pass(wait);
    Cancel(gun, FIRST);
    // As long as a whole preparation, so one that went on in spite of the cancellation would show
    // up as FIRST here.
    Pass(6);
    EXPECT_EQ(1 << MapObjState::IDLE, me.Told(gun).objAttr.curState.value);
  }
}

TEST_F(BehavioursTest, NeitherABehaviourNorAStopUndoesASplit) {
  // Each kind gets one order that could disturb a split under way: an assault, a behaviour and a
  // stop.
  const std::pair<int32_t, std::function<void(const Unit&)>> orders[] = {
      {Kind::STUART, [&](auto& tanks) { me.Send<AttackToReq>({.id = tanks.Id(), .dest = At(200), .type = 1}); }},
      {Kind::FIELD_GUN, [&](auto& gun) { Begin(gun, FIRST); }},
      {Kind::LORRY, [&](auto& trucks) { me.Send<StopAttack>({trucks.Id()}); }},
  };
  for (const auto& [kind, order] : orders) {
    const Unit& troop = Put(kind, At(0));
    const int32_t all = troop.Count();
    me.Send<ClientSplitArmyReq>({troop.Id(), 3});
    // The order has to arrive while the split is still being carried out, hence the short wait
    // here and the longer one after it.
    Pass(1);
    order(troop);
    Pass(4);
    // Three fewer than before means that the split was completed despite the order.
    EXPECT_EQ(all - 3, troop.Count()) << kind;
    // Empties the field so that the next kind starts at At(0) alone; `troop` mustn't be used after
    // this.
    ClearStage(battle);
  }
}

TEST_F(BehavioursTest, ASplitDoesntUndoWhatATroopPrepares) {
  const Unit& gun = Put(Kind::FIELD_GUN, At(0));
  Begin(gun, FIRST);
  Pass(1);
  me.Send<ClientSplitArmyReq>({gun.Id(), 3});
  // Taken before time passes, so that it is the answer to the split and not to anything later.
  const int32_t complaint = me.Complaint();
  Pass(12);
  EXPECT_EQ(Busy, complaint);
  EXPECT_TRUE(gun.Is(FIRST));
}

TEST_F(BehavioursTest, AGunStaysSetUpHoweverCloseToAnotherItStands) {
  // Ten apart is closer than the 30 that landed or waiting troops keep from each other in later
  // tests. A gun pushed aside to make room would have to move and so lose its set-up state.
  const Unit &gun = Put(Kind::FIELD_GUN, At(0)), &other = Put(Kind::FIELD_GUN, At(10));
  for (const Unit* each : {&gun, &other}) Begin(*each, FIRST);
  Pass(6);
  me.Send<StopAttack>({gun.Id()});
  Pass(10);
  EXPECT_TRUE(gun.Is(FIRST) && other.Is(FIRST));
}

TEST_F(BehavioursTest, AGunThatIsSetUpGoesIntoABaseAsItWas) {
  Unit& gun = Put(Kind::FIELD_GUN, At(0));
  Begin(gun, FIRST);
  Pass(6);
  // Without this the last check would also pass for a gun that was never set up.
  ASSERT_TRUE(gun.Is(FIRST));
  TakeIn(Put(Kind::BARRACKS, At(40)), gun);
  EXPECT_FALSE(gun.Is(FIRST));
}

TEST_F(BehavioursTest, AssaultsAndStrategicMovesAreQuickerAndEndAtTheirPlace) {
  Unit &tanks = Put(Kind::STUART, At(60)), &trucks = Put(Kind::LORRY, At(0));
  me.Send<AttackToReq>({.id = tanks.Id(), .dest = At(200), .type = 1});
  me.Send<MoveFindPathReq>({.id = trucks.Id(), .despos = At(140), .type = 1});
  // Tanks can assault but not make a strategic move, so type 1 is refused here. The checks below
  // also show that the refused request leaves their assault running.
  EXPECT_EQ(NotPossible,
            (me.Ask<MoveFindPathReq, MoveFindPathRep>({.id = tanks.Id(), .despos = At(9), .type = 1}).retCode));
  Pass(5);
  // Both have 140 to go, from At(60) to At(200) and from At(0) to At(140). After 5 they must still
  // be on the way, and after 10 more they must have arrived.
  for (const Unit* troop : {&tanks, &trucks}) {
    EXPECT_TRUE(troop->Is(FIRST) && troop->Is(MapObjState::MOVE));
    // Compares the speed that clients are shown with the kind's own, so the bonus has to be more
    // than 40 percent.
    EXPECT_GT(troop->seen.objAttr.speed, troop->kind.moveSpeed * 1.4);
  }
  Pass(10);
  EXPECT_EQ(At(200).x, tanks.Place().x);
  EXPECT_EQ(At(140).x, trucks.Place().x);
  EXPECT_FALSE(tanks.Is(FIRST) || trucks.Is(FIRST));
}

TEST_F(BehavioursTest, APatrolGoesToAndFroAndFightsOnItsWay) {
  Unit& fighter = Put(Kind::SPITFIRE, At(0));
  Begin(fighter, FIRST, At(300));
  ASSERT_TRUE(PassUntil([&] { return fighter.Place().x == At(300).x; }));
  // Put on the way back once the fighter is at the far end. The id is kept instead of the unit,
  // because the unit is removed when it is beaten.
  const MapObjId enemy = Put(Kind::DAKOTA, At(100), Side::Enemy, 1).Id();
  ASSERT_TRUE(PassUntil([&] { return !battle.Find(enemy); }));
  // After the fight the patrol has to resume by itself: back to the start, then out to At(300)
  // again.
  ASSERT_TRUE(PassUntil([&] { return fighter.Place().x == At(0).x; }));
  ASSERT_TRUE(PassUntil([&] { return fighter.Place().x == At(300).x; }));
  // An ordinary move ends the patrol; if it didn't, the fighter would have left At(200) again
  // within Pass(30).
  me.Send<MoveFindPathReq>({.id = fighter.Id(), .despos = At(200)});
  Pass(30);
  EXPECT_EQ(At(200).x, fighter.Place().x);
  EXPECT_FALSE(fighter.Is(FIRST));
}

TEST_F(BehavioursTest, APatrolThatTurnsAroundIsNoNews) {
  const Vector2D sea = FindGround(TerrainType::SEA, 60);
  const Unit& submarine = Put(Kind::TYPE_7, sea);
  ASSERT_EQ(Success, Begin(submarine, FIRST, EastOf(sea, 40)));
  // One full round with a turn at both ends, after which no complaint may have reached the player.
  ASSERT_TRUE(PassUntil([&] { return submarine.Place().x == sea.x + 40; }));
  ASSERT_TRUE(PassUntil([&] { return submarine.Place().x == sea.x; }));
  EXPECT_EQ(Success, me.Complaint());
}

TEST_F(BehavioursTest, GuardsStayOnGuardAtTheirPlace) {
  const Vector2D sea = FindGround(TerrainType::SEA, 60);
  Unit &ship = Put(Kind::CORVETTE, sea), &flak = Put(Kind::BOFORS, At(0));
  Begin(ship, FIRST, EastOf(sea, 50));
  Begin(flak, FIRST, At(20));
  Pass(20);
  EXPECT_EQ(sea.x + 50, ship.Place().x);
  EXPECT_TRUE(ship.Is(FIRST));
  // Standing guard widens the view beyond what the kind has by itself.
  EXPECT_GT(ship.seen.objAttr.viewRadius, ship.kind.viewRadius);
  const MapObjId enemy = Put(Kind::DAKOTA, At(150), Side::Enemy, 1).Id();
  EXPECT_TRUE(PassUntil([&] { return !battle.Find(enemy); }));
  // The guard shoots the plane down from its post and doesn't chase it.
  EXPECT_EQ(At(20).x, flak.Place().x);
}

TEST_F(BehavioursTest, ABarrageHitsAllEnemiesAtItsPlaceUntilItIsCalledOff) {
  Unit& gun = Put(Kind::LONG_TOM, At(0));
  // The refused order leaves nothing behind, so the same gun can be given a nearer target next.
  EXPECT_EQ(OutOfRange, Begin(gun, SECOND, At(290)));
  Begin(gun, SECOND, At(150));
  // These two stand 5 and 10 from the aim at At(150). The friend right on the aim and the enemy 50
  // away must not be hit, which the size of 2 in the result checks.
  const Unit &one = Put(Kind::LORRY, At(145), Side::Enemy, 900), &two = Put(Kind::LORRY, At(160), Side::Enemy, 900);
  Put(Kind::LORRY, At(150), Side::Friend);
  Put(Kind::LORRY, At(100), Side::Enemy);
  Pass(9);
  EXPECT_EQ(At(150).x, me.Last<MapStartAoeAttack>().targetPos.x);
  const auto hit = me.Last<MapAoeAttackResult>().defenderInfoList;
  EXPECT_EQ(2, hit.Size());
  // The message carries what is left after the hit, so it has to match the unit itself.
  EXPECT_EQ(one.Count(), hit.At(one.Id()).curNum);
  EXPECT_LT(two.Count(), 900);
  Cancel(gun, SECOND);
  // Calling off takes effect without any time passing.
  EXPECT_EQ(1 << MapObjState::IDLE, me.Told(gun).objAttr.curState.value);
}

TEST_F(BehavioursTest, BombersFlyToThePlaceAndBombIt) {
  Unit& bomber = Put(Kind::MITCHELL, At(0));
  const Unit& enemy = Put(Kind::LORRY, At(290), Side::Enemy, 900);
  Begin(bomber, SECOND, At(280));
  // Stops at the first losses, so the next line shows where the bomber was when it struck: over
  // its target at At(280), not over the enemy at At(290).
  ASSERT_TRUE(PassUntil([&] { return enemy.Count() < 900; }));
  EXPECT_EQ(At(280).x, bomber.Place().x);
  EXPECT_TRUE(bomber.Is(SECOND) && bomber.Is(MapObjState::ATTACK));
}

TEST_F(BehavioursTest, AnOrderQueuedBehindARaidEndsIt) {
  Unit& bomber = Put(Kind::MITCHELL, At(0));
  Begin(bomber, SECOND, At(280));
  // Added to the list and not sent as a move of its own. A raid goes on until something ends it,
  // so an order that waited for its end would never get its turn.
  me.Send<AddExecuteListReq>({.eventType = ExecuteListBean::Move, .id = bomber.Id(), .despos = At(10)});
  Pass(40);
  EXPECT_EQ(At(10).x, bomber.Place().x);
  EXPECT_EQ(1 << MapObjState::IDLE, bomber.seen.objAttr.curState.value);
}

TEST_F(BehavioursTest, TroopsInCoverAreHiddenFromEnemiesUntilAScanFindsThem) {
  Client rival(battle, NewRole("Bo"));
  // Cover needs forest; the open ground at At(0) is refused.
  EXPECT_EQ(NoForest, Begin(Put(Kind::RIFLEMEN, At(0)), FIRST));
  const Vector2D forest = FindGround(TerrainType::FOREST);
  Unit& troop = Put(Kind::RIFLEMEN, forest);
  Begin(troop, FIRST);
  Pass(6);
  // To the enemy the hidden troop looks as if it had left the field, while its owner gets no such
  // message.
  EXPECT_TRUE(rival.Last<MoveToLeave>().leaveList.Contains(troop.Id()));
  EXPECT_TRUE(me.Take<MoveToLeave>().empty());

  // The rival's scout car stands in the same forest, yet the troop keeps its 200 men and its
  // cover: being close is not enough to find or attack it.
  const Unit& scout = *Stage(rival.commander, {.kind = Kind::SCOUT_CAR, .middle = forest})[0];
  Pass(10);
  EXPECT_EQ(200, troop.Count());
  EXPECT_TRUE(troop.Is(FIRST));
  // The scout car's second behaviour is the scan, which makes the troop enter the rival's view
  // again.
  rival.Send<ArmySpecialBehavior>({scout.Id(), Kind::SCOUT_CAR, SECOND});
  Pass(3.5);
  EXPECT_EQ(troop.Id(), rival.Last<MoveToEnter>().enterList.First().id);
}

TEST_F(BehavioursTest, TroopsGetAboardFromAsFarAsAShipCanLandThem) {
  constexpr int32_t ON_FOOT = 1;
  const Vector2D sea = FindGround(TerrainType::SEA, 200);
  const auto beachFrom = [&](const Vector2D& berth) { return battle.ground.NearestOpen(berth, ON_FOOT); };
  // The loop goes two percent of the remaining way towards the beach at a time, and stops as soon
  // as the beach is less than SURF - 2 away. Small steps keep the berth just inside the limit.
  Vector2D berth = sea;
  while (!IsWithin(beachFrom(berth), berth, SURF - 2)) berth = Between(berth, beachFrom(berth), 0.02f);
  const Unit &ship = Put(Kind::LIBERTY, berth), &troop = Put(Kind::RIFLEMEN, beachFrom(berth));
  // Confirms that the distance lies between SURF - 10 and SURF - 2; a ship closer in would prove
  // nothing about the limit.
  ASSERT_FALSE(IsWithin(ship.Place(), troop.Place(), SURF - 10));
  EXPECT_EQ(Success, (me.Ask<EnterReq, EnterRep>({troop.Id(), ship.Id()}).code));
  EXPECT_TRUE(PassUntil([&] { return troop.IsInside(); }));
}

TEST_F(BehavioursTest, AShipThatIsOrderedTogetherWithItsPassengersWaitsForThem) {
  const Vector2D water = FindGround(TerrainType::COAST);
  const Unit &ship = Put(Kind::LIBERTY, water), &troop = Put(Kind::RIFLEMEN, water);
  me.Send<MoveFindPathReq>({.id = ship.Id(), .despos = FindGround(TerrainType::SEA, 200)});
  // The ship is in the list along with the passenger. It isn't treated as a passenger itself, but
  // its move is dropped so that it stays for the troop.
  me.Send<MultiEnterReq>({{ship.Id(), troop.Id()}, ship.Id()});
  EXPECT_TRUE(ship.orders.IsEmpty());
  EXPECT_TRUE(PassUntil([&] { return troop.IsInside(); }));
}

TEST_F(BehavioursTest, TroopsAwaitAShipWhereItWillLie) {
  const Vector2D water = FindGround(TerrainType::COAST);
  const Unit &ship = Put(Kind::LIBERTY, FindGround(TerrainType::SEA, 200)), &troop = Put(Kind::RIFLEMEN, water);
  me.Send<MoveFindPathReq>({.id = ship.Id(), .despos = water});
  // The troop is accepted because of where the ship is going, since it is still out at sea; so it
  // must already have a destination.
  ASSERT_FALSE(ship.seen.destList.IsEmpty());
  EXPECT_EQ(Success, (me.Ask<EnterReq, EnterRep>({troop.Id(), ship.Id()}).code));
  // A copy, because the troop's own place no longer marks the quay once it is aboard.
  const Vector2D quay = troop.Place();
  EXPECT_TRUE(PassUntil([&] { return troop.IsInside(); }));
  EXPECT_TRUE(IsWithin(ship.Place(), quay, 150));
}

TEST_F(BehavioursTest, TroopsThatAwaitAShipStandBesideEachOther) {
  constexpr int32_t ON_FOOT = 1, TROOPS = 12;  // more than there is room for where they can board it
  const Vector2D water = FindGround(TerrainType::COAST), quay = battle.ground.NearestOpen(water, ON_FOOT);
  Unit& ship = Put(Kind::LIBERTY, FindGround(TerrainType::SEA, 200));
  me.Send<MoveFindPathReq>({.id = ship.Id(), .despos = water});
  // Holds the ship at sea until the whole group has gathered; Refresh below gives it its speed
  // back.
  ship.seen.objAttr.speed = 0;
  // Goes on from the water through the quay to a point 200 away. With a quay 50 from the water the
  // factor is 4, four times as far along the same line. NearestOpen then makes sure that troops
  // can stand there.
  const Vector2D inland = battle.ground.NearestOpen(Between(water, quay, 200 / Distance(water, quay)), ON_FOOT);
  std::vector<const Unit*> troops;
  for (int i = 0; i < TROOPS; ++i) {
    troops.push_back(&Put(Kind::STUART, inland, Side::Own, 1));
    ASSERT_EQ(Success, (me.Ask<EnterReq, EnterRep>({troops.back()->Id(), ship.Id()}).code));
  }
  ASSERT_TRUE(
      PassUntil([&] { return std::ranges::all_of(troops, [](const Unit* troop) { return AwaitsShip(*troop); }); }));
  for (const Unit* troop : troops) {
    // Compares each pair of waiting troops; `other == troop` skips a troop's distance to itself.
    for (const Unit* other : troops) EXPECT_TRUE(other == troop || !IsWithin(troop->Place(), other->Place(), 30));
  }
  ship.Refresh();
  EXPECT_TRUE(PassUntil([&] { return ship.cargo.Size() == TROOPS; }));
}

TEST_F(BehavioursTest, TroopsFindRoomToAwaitAShipAlsoAtACape) {
  const Vector2D water = {2540, 860}, quay = battle.ground.NearestOpen(water, 1);
  const Vector2D inland = Between(water, quay, 200 / Distance(water, quay));
  Unit& ship = Put(Kind::LIBERTY, water);
  ship.seen.destList = {water};  // as if it were still coming
  std::vector<Vector2D> places;
  for (int i = 0; i < 12; ++i) {
    const Unit& troop = Put(Kind::STUART, inland, Side::Own, 1);
    ASSERT_EQ(Success, (me.Ask<EnterReq, EnterRep>({troop.Id(), ship.Id()}).code));
    // Reads the end of the planned path right after the order, so the places are compared without
    // anyone having to walk there.
    const Vector2D& place = troop.orders.First().pathList.Last();
    for (const Vector2D& other : places) EXPECT_FALSE(IsWithin(place, other, 30));
    places.push_back(place);
  }
}

TEST_F(BehavioursTest, AnIdleShipOffTheShoreComesInForTroops) {
  const Unit& troop = Put(Kind::RIFLEMEN, FindGround(TerrainType::COAST));
  const Unit& ship = Put(Kind::LIBERTY, OffShore(troop));
  me.Send<MultiEnterReq>({{ship.Id(), troop.Id()}, ship.Id()});
  EXPECT_TRUE(PassUntil([&] { return troop.IsInside(); }));
}

TEST_F(BehavioursTest, AnIdleShipOffTheShoreComesInForQueuedTroops) {
  const Unit& troop = Put(Kind::RIFLEMEN, FindGround(TerrainType::COAST));
  const Unit& ship = Put(Kind::LIBERTY, OffShore(troop));
  me.Send<MoveFindPathReq>({.id = troop.Id(), .despos = EastOf(troop.Place(), 60)});
  // The troop must be busy walking, or the boarding order would start at once and not be queued.
  ASSERT_TRUE(troop.Does(ExecuteListBean::Move));
  me.Send<AddExecuteListReq>({.eventType = ExecuteListBean::Enter, .id = troop.Id(), .targetId = ship.Id()});
  EXPECT_EQ(Success, me.Complaint());
  EXPECT_TRUE(PassUntil([&] { return troop.IsInside(); }));
}

TEST_F(BehavioursTest, AShipThatComesFromAcrossTheSeaIsntHeldThereForTroops) {
  constexpr int32_t ON_FOOT = 1;
  const Vector2D water = FindGround(TerrainType::COAST);
  const Unit& troop = Put(Kind::RIFLEMEN, water);
  Vector2D farShore;
  // Looks for a town that can't be reached on foot from the troop; if there are several, the last
  // one counts. From there it goes west in steps of 16 until the point 64 further west is water,
  // which is where the ship is put.
  battle.ForEachUnit([&](const Unit& town) {
    if (!town.IsCentre() || !battle.ground.AreApart(town.Place(), troop.Place(), ON_FOOT)) return;
    farShore = town.Place();
    while (!TerrainType::IsWater(battle.ground.TerrainAt(EastOf(farShore, -64)))) farShore = EastOf(farShore, -16);
  });
  const Unit& ship = Put(Kind::LIBERTY, EastOf(farShore, -64));
  // The ship does lie at a shore where troops could board, just not at the one where this troop
  // is. That is what could wrongly hold it.
  ASSERT_TRUE(IsWithin(battle.ground.NearestOpen(ship.Place(), ON_FOOT), ship.Place(), SURF));
  me.Send<MoveFindPathReq>({.id = ship.Id(), .despos = water});
  me.Send<MultiEnterReq>({{ship.Id(), troop.Id()}, ship.Id()});
  Pass(5);
  // Unlike a ship that is already beside its passengers, this one keeps its move and the troop
  // keeps its order to board.
  EXPECT_TRUE(ship.Does(ExecuteListBean::Move) && troop.Does(ExecuteListBean::Enter));
}

TEST_F(BehavioursTest, WhoAwaitsAShipThatLandsOthersBoardsItAfterThem) {
  const Vector2D water = FindGround(TerrainType::COAST);
  Unit &ship = Put(Kind::LIBERTY, FindGround(TerrainType::SEA, 200)),
       &waiting = Put(Kind::RIFLEMEN, water, Side::Own, 10), &landing = Put(Kind::RIFLEMEN, water, Side::Own, 10);
  TakeIn(ship, landing);
  ASSERT_EQ(Success, Begin(ship, FIRST, waiting.Place()));
  ASSERT_EQ(Success, (me.Ask<EnterReq, EnterRep>({waiting.Id(), ship.Id()}).code));
  ASSERT_TRUE(PassUntil([&] { return !landing.IsInside(); }));
  Pass(20);
  // The landed troop stands at the same shore but has no order to board, so it must stay there
  // while the waiting one goes aboard.
  EXPECT_TRUE(waiting.IsInside() && !landing.IsInside());
}

TEST_F(BehavioursTest, AFullShipTakesOthersAboardOnceItHasLandedItsLoad) {
  const Vector2D water = FindGround(TerrainType::COAST);
  Unit &ship = Put(Kind::LIBERTY, water), &waiting = Put(Kind::RIFLEMEN, water, Side::Own, 10),
       &landing = Put(Kind::RIFLEMEN, water, Side::Own, CapacityOf(ship));
  TakeIn(ship, landing);
  // Asked twice with different answers: refused while the ship is full and idle, accepted once it
  // is unloading.
  const auto enter = [&] { return me.Ask<EnterReq, EnterRep>({waiting.Id(), ship.Id()}).code; };
  EXPECT_EQ(CarrierFull, enter());
  ASSERT_EQ(Success, Begin(ship, FIRST, waiting.Place()));
  ASSERT_TRUE(PassUntil([&] { return ship.Is(MapObjState::UnLoading); }));
  ASSERT_EQ(Success, enter());
  EXPECT_TRUE(PassUntil([&] { return waiting.IsInside(); }));
  EXPECT_FALSE(landing.IsInside());
}

TEST_F(BehavioursTest, WhoComesToAShipThatSetsOffToLandOthersElsewhereGoesAlong) {
  const Vector2D water = FindGround(TerrainType::COAST);
  Unit &ship = Put(Kind::LIBERTY, water), &last = Put(Kind::RIFLEMEN, water, Side::Own, 10),
       &first = Put(Kind::RIFLEMEN, water, Side::Own, 10);
  TakeIn(ship, first);
  // Landing at the town farthest from here makes for a long voyage, so a troop that is aboard
  // after Pass(5) must have boarded before the ship left.
  const Unit* farthest = nullptr;
  battle.ForEachUnit([&](const Unit& town) {
    const auto distance = [&](const Unit& unit) { return Distance(unit.Place(), water); };
    if (town.IsCentre() && (!farthest || distance(town) > distance(*farthest))) farthest = &town;
  });
  Vector2D beach = farthest->Place();
  while (!TerrainType::IsWater(battle.ground.TerrainAt(EastOf(beach, -64)))) beach = EastOf(beach, -16);
  ASSERT_EQ(Success, Begin(ship, FIRST, beach));
  ASSERT_EQ(Success, (me.Ask<EnterReq, EnterRep>({last.Id(), ship.Id()}).code));
  Pass(5);
  EXPECT_TRUE(last.IsInside());
}

TEST_F(BehavioursTest, WhoAwaitsAShipThatSinksReadsThatItIsGone) {
  const Vector2D water = FindGround(TerrainType::COAST);
  Unit &ship = Put(Kind::LIBERTY, FindGround(TerrainType::SEA, 200)), &troop = Put(Kind::RIFLEMEN, water);
  me.Send<MoveFindPathReq>({.id = ship.Id(), .despos = water});
  ASSERT_EQ(Success, (me.Ask<EnterReq, EnterRep>({troop.Id(), ship.Id()}).code));
  // Sinks the ship with no victor named. The waiting troop's order then has no target, so it has
  // to end with a complaint.
  Beat(ship, nullptr);
  Pass(2);
  EXPECT_EQ(NoSuchThing, me.Complaint());
  EXPECT_TRUE(troop.orders.IsEmpty());
}

TEST_F(BehavioursTest, WhoAwaitsAShipDefendsHimselfUntilItIsThere) {
  const Vector2D water = FindGround(TerrainType::COAST);
  const Unit &ship = Put(Kind::LIBERTY, FindGround(TerrainType::SEA, 200)), &troop = Put(Kind::RIFLEMEN, water);
  me.Send<MoveFindPathReq>({.id = ship.Id(), .despos = water});
  ASSERT_EQ(Success, (me.Ask<EnterReq, EnterRep>({troop.Id(), ship.Id()}).code));
  const MapObjId enemy = Put(Kind::LORRY, troop.Place(), Side::Enemy, 900).Id();
  Pass(10);
  // Makes sure that the enemy's losses below were inflicted while the troop was still waiting.
  ASSERT_FALSE(troop.IsInside());
  EXPECT_LT(battle.Find(enemy)->Count(), 900);
  EXPECT_TRUE(PassUntil([&] { return troop.IsInside(); }));
  // The enemy is still there, so the troop boarded without having to win the fight first.
  EXPECT_TRUE(battle.Find(enemy));
}

TEST_F(BehavioursTest, AShipInsideANavalBaseDoesntComeForTroops) {
  const Vector2D sea = FindGround(TerrainType::SEA, 200);
  Unit &base = Put(Kind::NAVAL_BASE, sea), &ship = Put(Kind::LIBERTY, sea);
  TakeIn(base, ship);
  const Unit& troop = Put(Kind::RIFLEMEN, FindGround(TerrainType::COAST));
  EXPECT_NE(Success, (me.Ask<EnterReq, EnterRep>({troop.Id(), ship.Id()}).code));
  // The refusal must not leave the ship with an order to sail to the troop.
  EXPECT_TRUE(ship.orders.IsEmpty());
}

TEST_F(BehavioursTest, WhoseShipSailsAwayBeforeHeIsAboardReadsSo) {
  constexpr int32_t ON_FOOT = 1;
  const Vector2D water = FindGround(TerrainType::COAST), beach = battle.ground.NearestOpen(water, ON_FOOT);
  Vector2D inland = beach;
  // Looks 150 to each side for a place more than 100 from the beach and joined to it by land, so
  // that the troop needs time to walk. The last side that fits wins; if none does, the troop
  // starts on the beach.
  for (const Vector2D& side : {Vector2D{150, 0}, {-150, 0}, {0, 150}, {0, -150}}) {
    const Vector2D at = battle.ground.NearestOpen({beach.x + side.x, beach.y + side.y}, ON_FOOT);
    if (!IsWithin(at, beach, 100) && !battle.ground.AreApart(at, beach, ON_FOOT)) inland = at;
  }
  Unit &ship = Put(Kind::LIBERTY, water), &troop = Put(Kind::RIFLEMEN, inland);
  ASSERT_EQ(Success, (me.Ask<EnterReq, EnterRep>({troop.Id(), ship.Id()}).code));
  // Moves the ship away at once while the troop is walking, so the order was valid when given and
  // fails only later.
  battle.PutOutside(ship, FindGround(TerrainType::SEA, 200));
  ASSERT_TRUE(PassUntil([&] { return troop.orders.IsEmpty(); }));
  EXPECT_EQ(ShipOffShore, me.Complaint());
}

TEST_F(BehavioursTest, WhoMeansToCrossTheWaterReadsWhatTheStrongestPlaceThereTakes) {
  const Unit* town = nullptr;
  // Picks an unowned town of level 5, as the advice depends on the level; the same town is lowered
  // to level 1 further down.
  battle.ForEachUnit([&](const Unit& unit) {
    if (unit.IsCentre() && !unit.Owner() && unit.seen.level == 5) town = &unit;
  });
  const kxio::Text advice = Words("PUSH_BRING_BOTH", town->seen.name, battle.FindKind(Kind::FIELD_GUN)->name, 32,
                                  battle.FindKind(Kind::STUART)->name, 48);
  Vector2D beach = town->Place();
  while (!TerrainType::IsWater(battle.ground.TerrainAt(EastOf(beach, -64)))) beach = EastOf(beach, -16);
  const Vector2D berth = EastOf(beach, -64);
  // Counts pushes with exactly this text, so other news doesn't disturb the numbers.
  const auto newsOf = [&](const Client& player) {
    return std::ranges::count(player.commander.role.State<Pushes>().kept, advice, &KeptPush::content);
  };

  const Client bob(battle, NewRole("Bob"));
  Stage(bob.commander, {.kind = Kind::LIBERTY, .troops = 2, .middle = berth});
  EXPECT_EQ(1, newsOf(bob)) << "while he can still form them";

  // The 500 tanks stay ashore and just 12 go aboard. They still count as his army: while they
  // exist, landing brings no further advice.
  Unit &army = Put(Kind::STUART, beach, Side::Own, 500), &ship = Put(Kind::LIBERTY, berth);
  TakeIn(ship, Put(Kind::STUART, beach, Side::Own, 12));
  EXPECT_EQ(1, newsOf(me)) << "ships don't take all of his army";
  EXPECT_EQ(Success, Begin(ship, FIRST, beach));
  EXPECT_EQ(1, newsOf(me)) << "he has brought enough";
  battle.Remove(army);
  // Two landings without the army add one piece of advice, not two, which brings the count from 1
  // to 2.
  for (int time = 0; time < 2; ++time) EXPECT_EQ(Success, Begin(ship, FIRST, beach));
  EXPECT_EQ(2, newsOf(me));

  // A weaker town leads to a different text with other kinds and numbers. A new player is used so
  // that earlier advice can't affect the result.
  battle.Find(town->Id())->SetLevel(1);
  const Client eve(battle, NewRole("Eve"));
  Stage(eve.commander, {.kind = Kind::LIBERTY, .middle = berth});
  EXPECT_THAT(eve.commander.role.State<Pushes>().kept,
              testing::Contains(testing::Field(
                  &KeptPush::content, Words("PUSH_BRING_SIMPLE", town->seen.name, battle.FindKind(Kind::STUART)->name,
                                            48, battle.FindKind(Kind::RIFLEMEN)->name, 400))))
      << "any arsenal makes these";
}

TEST_F(BehavioursTest, TroopsThatAreLandedTogetherSpreadOut) {
  const Vector2D water = FindGround(TerrainType::COAST);
  Unit& ship = Put(Kind::LIBERTY, water);
  std::vector<Unit*> troops;
  for (int i = 0; i < 4; ++i) troops.push_back(&Put(Kind::RIFLEMEN, water));
  // Where the first troop really stands, as infantry put at a point in the water ends up on land
  // beside it.
  const Vector2D beach = troops[0]->Place();
  for (Unit* troop : troops) TakeIn(ship, *troop);
  ASSERT_EQ(Success, Begin(ship, FIRST, beach));
  ASSERT_TRUE(PassUntil([&] { return ship.cargo.IsEmpty(); }));
  Pass(30);
  for (const Unit* one : troops) {
    for (const Unit* other : troops) EXPECT_FALSE(one != other && IsWithin(one->Place(), other->Place(), 30));
  }
}

TEST_F(BehavioursTest, AShipTakesTroopsAboardAndLandsThem) {
  const Vector2D water = FindGround(TerrainType::COAST);
  Unit &ship = Put(Kind::LIBERTY, water), &troop = Put(Kind::RIFLEMEN, water),
       &heavy = Put(Kind::STUART, water, Side::Own, 100);
  const Vector2D beach = troop.Place();
  EXPECT_EQ(NothingAboard, Begin(ship, FIRST, beach));
  const Unit& farShip = Put(Kind::LIBERTY, FindGround(TerrainType::SEA, 200));
  // The far ship is given a course further out, because an idle ship might come in for the troop
  // instead of being refused.
  me.Send<MoveFindPathReq>({.id = farShip.Id(), .despos = EastOf(farShip.Place(), 150)});
  EXPECT_EQ(ShipOffShore, (me.Ask<EnterReq, EnterRep>({troop.Id(), farShip.Id()}).code));
  me.Send<MultiEnterReq>({{ship.Id(), troop.Id(), heavy.Id()}, ship.Id()});
  EXPECT_EQ(NoRoomAboard, me.Complaint()) << "the ship itself is no passenger";
  // The troop's weight is taken off although it is still walking, since its room is reserved. The
  // division rounds down to whole tanks.
  const int32_t room = (CapacityOf(ship) - WeightOf(troop)) / heavy.kind.bodyType;
  EXPECT_EQ(LastNews(), RoomFor(room, heavy, ship)) << "beside those who are on their way";
  ASSERT_TRUE(PassUntil([&] { return troop.IsInside(); }));
  me.Send<DissolveObjectReq>({{ship.Id()}});
  EXPECT_EQ(CarriesTroops, me.Complaint());

  EXPECT_EQ(Success, Begin(ship, FIRST, beach));
  ASSERT_TRUE(PassUntil([&] { return !troop.IsInside(); }));
  // Checks the middle and four points 20 around it, as a troop takes up more ground than a single
  // point.
  for (const Vector2D& side : {Vector2D{}, {20, 0}, {-20, 0}, {0, 20}, {0, -20}}) {
    const Vector2D at = {troop.Place().x + side.x, troop.Place().y + side.y};
    EXPECT_FALSE(TerrainType::IsWater(battle.ground.TerrainAt(at))) << "the whole troop is ashore";
  }
  EXPECT_FALSE(ship.Is(FIRST));
  EXPECT_EQ(LastNews(), Words("PUSH_TROOPS_ASHORE"));

  // Two such troops can't share the ship. With a capacity of 300 and a bodyType of 1, each has
  // 200: the first reserves 200, the second is refused with 100 left, and a troop of exactly 100
  // then fills the ship. After that the answer is CarrierFull and no longer NoRoomAboard, because
  // not even a part would fit.
  const int32_t twoThirds = CapacityOf(ship) * 2 / 3 / troop.kind.bodyType;
  const Unit &one = Put(Kind::RIFLEMEN, beach, Side::Own, twoThirds),
             &other = Put(Kind::RIFLEMEN, beach, Side::Own, twoThirds);
  me.Send<MultiEnterReq>({{one.Id(), other.Id()}, ship.Id()});
  EXPECT_EQ(NoRoomAboard, me.Complaint()) << "the other is on its way already";
  me.Send<MultiEnterReq>({{Put(Kind::RIFLEMEN, beach, Side::Own, CapacityOf(ship) - twoThirds).Id()}, ship.Id()});
  EXPECT_EQ(Success, me.Complaint()) << "what the news said fits";
  me.Send<MultiEnterReq>({{other.Id()}, ship.Id()});
  EXPECT_EQ(CarrierFull, me.Complaint());

  const MapObjId drowned = troop.Id();
  // Whoever is aboard goes down with the ship; the id is kept because the unit itself is gone
  // afterwards.
  TakeIn(ship, troop);
  Beat(ship, nullptr);
  EXPECT_FALSE(battle.Find(drowned));
}

TEST_F(BehavioursTest, TheLastTroopToBoardAShipIsNews) {
  const Vector2D water = FindGround(TerrainType::COAST);
  const Unit &ship = Put(Kind::LIBERTY, water), &first = Put(Kind::RIFLEMEN, water), &last = Put(Kind::RIFLEMEN, water);
  // A reference, so Size() below gives the current number each time, while `before` stays fixed.
  const auto& news = me.commander.role.State<Pushes>().kept;
  const size_t before = news.Size();
  me.Send<EnterReq>({first.Id(), ship.Id()});
  // The head start separates the two arrivals; the news may come with the second one but not with
  // the first.
  Pass(1);
  me.Send<EnterReq>({last.Id(), ship.Id()});
  ASSERT_TRUE(PassUntil([&] { return first.IsInside(); }));
  ASSERT_FALSE(last.IsInside());
  EXPECT_EQ(before, news.Size());
  ASSERT_TRUE(PassUntil([&] { return last.IsInside(); }));
  EXPECT_EQ(before + 1, news.Size());
}

TEST_F(BehavioursTest, AFullShipSaysThatItIsFull) {
  const Vector2D water = FindGround(TerrainType::COAST);
  Unit& ship = Put(Kind::LIBERTY, water);
  const int32_t capacity = CapacityOf(ship);
  // One man too many against an exact fit. The larger troop is first in the list, and its refusal
  // must not keep the crew behind it from boarding.
  const Unit &tooMany = Put(Kind::RIFLEMEN, water, Side::Own, capacity + 1),
             &crew = Put(Kind::RIFLEMEN, water, Side::Own, capacity);
  const size_t news = me.commander.role.State<Pushes>().kept.Size();
  me.Send<MultiEnterReq>({{tooMany.Id(), crew.Id()}, ship.Id()});
  EXPECT_EQ(CarrierFull, me.Complaint()) << "those who fit take up all the room";
  ASSERT_TRUE(PassUntil([&] { return crew.IsInside(); }));
  me.Send<MultiEnterReq>({{tooMany.Id()}, ship.Id()});
  EXPECT_EQ(CarrierFull, me.Complaint());
  // The one new push is about the crew being aboard. Neither refusal adds news about remaining
  // room, since there is none.
  EXPECT_EQ(news + 1, me.commander.role.State<Pushes>().kept.Size()) << "there is no part of them that could go";
  EXPECT_EQ(LastNews(), Words("PUSH_TROOPS_ABOARD", ship.kind.name));
}

TEST_F(BehavioursTest, AnAirDropTakesTheInfantryNearbyAlong) {
  Unit& plane = Put(Kind::DAKOTA, At(0));
  EXPECT_EQ(NothingAboard, Begin(plane, FIRST, At(280)));
  // Too large to go as a whole, so nobody boards and the news gives the plane's full capacity.
  const Unit& crowd = Put(Kind::RIFLEMEN, At(25), Side::Own, 900);
  EXPECT_EQ(NoRoomAboard, Begin(plane, FIRST, At(280)));
  EXPECT_EQ(LastNews(), RoomFor(CapacityOf(plane), crowd, plane));
  Unit &troop = Put(Kind::RIFLEMEN, At(20)), &tooMany = Put(Kind::RIFLEMEN, At(30));
  // The plane leaves with the troop that fits, even though others nearby have to stay. The news
  // then counts what is left after that troop, as one rifleman takes one unit of room.
  EXPECT_EQ(Success, Begin(plane, FIRST, At(280)));
  EXPECT_TRUE(troop.IsInside());
  EXPECT_FALSE(tooMany.IsInside());
  EXPECT_EQ(LastNews(), RoomFor(CapacityOf(plane) - troop.Count(), tooMany, plane));
  Pass(20);
  EXPECT_FALSE(troop.IsInside());
  EXPECT_EQ(At(280).x, troop.Place().x);
}

TEST_F(BehavioursTest, ParatroopersBoardFirstAndGuardsStay) {
  Unit &plane = Put(Kind::DAKOTA, At(0)), &base = Put(Kind::AIR_BASE, At(60)), &barracks = Put(Kind::BARRACKS, At(-60));
  Unit &guards = Put(Kind::RIFLEMEN, At(20), Side::Own, 20), &jumpers = Put(Kind::PARATROOPERS, At(30), Side::Own, 20);
  // Infantry inside the barracks counts as its guard and isn't picked up, though it was put closer
  // to the plane than the paratroopers.
  TakeIn(barracks, guards);
  EXPECT_EQ(Success, Begin(plane, FIRST, At(280)));
  EXPECT_TRUE(jumpers.carrier == plane.Id() && guards.carrier == barracks.Id());
  // Resets the scene for a second drop, with the paratroopers now inside an air base and free
  // riflemen closer to the plane. The paratroopers still board, and a cargo of 1 shows that they
  // go alone.
  LetAllOut(plane, At(30));
  TakeIn(base, jumpers);
  Put(Kind::RIFLEMEN, At(20), Side::Own, 20);
  EXPECT_EQ(Success, Begin(plane, FIRST, At(280)));
  EXPECT_TRUE(jumpers.carrier == plane.Id() && plane.cargo.Size() == 1);
}

TEST_F(BehavioursTest, ACarrierShowsTheRoomThatItCounts) {
  Unit &carrier = Put(Kind::ILLUSTRIOUS, FindGround(TerrainType::SEA, 200)),
       &fighters = Put(Kind::BF_109, At(0), Side::Own, 5);
  TakeIn(carrier, fighters);
  const auto stock = me.Ask<StockInfoReq, StockInfoRep>({carrier.Id()});
  // Five fighters fill 50, so each takes 10. Of 300 that leaves 250: 25 more fit exactly and 26
  // don't, so the room shown and the room used for the decision agree.
  EXPECT_EQ(50, stock.curLoad);
  EXPECT_EQ(300, stock.maxLoad);
  EXPECT_TRUE(HasRoomAboard(carrier, Put(Kind::BF_109, At(0), Side::Own, 25)));
  EXPECT_FALSE(HasRoomAboard(carrier, Put(Kind::BF_109, At(0), Side::Own, 26)));
}

}  // namespace
}  // namespace server
