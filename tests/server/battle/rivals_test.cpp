/*
 * Plays whole battles on simulated time and checks how the computer commanders treat a human
 * player: when they come for her, what they take and defend, what they warn her of, and how they
 * vote and make peace. Nearly all tests call Begin first, which matches Ada into a battlefield and
 * sorts the rivals by distance. From then on time moves through Play and PlayUntil, while the test
 * changes the battle directly between steps by staging troops, handing over units or setting
 * relations. Results are read from the commanders, from stored pushes or from the messages that a
 * Client takes.
 */
#include "server/battle/rivals/rivals.hpp"

#include "config/kinds.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/diplomacy/treaties.hpp"
#include "server/battle/ending/ending.hpp"
#include "server/battle/ending/vote.hpp"
#include "server/battle/map/settling.hpp"
#include "server/battle/map/territories.hpp"
#include "server/battle/rivals/staff.hpp"
#include "server/battle/saving/saved_battles.hpp"
#include "server/battle/standing/ranks.hpp"
#include "server/lobby/mail.hpp"
#include "server/lobby/pushes.hpp"
#include "server/missions/next_land.hpp"
#include "server/saved_world.hpp"
#include "tests/engine/data/temp_folder.hpp"
#include "tests/server/battle/field.hpp"

namespace server {
namespace {

/// Whole battles of Ada, who does only what a test tells her, against computer commanders.
class RivalsTest : public testing::Test {
 protected:
  static constexpr int32_t GANNET_STRAIT = 101, SORREL_PLAIN = 102, THREE_RIVERS = 201;

  // Has to run before battle, ada or rivals are used, as the pointers are null and the list is
  // empty until then. Ada is taken from the map while she is the first to have been matched; the
  // rivals are collected after two seconds of play, from whoever is in the battle by then. The
  // pointers into commanders are kept for the whole test, so its entries must stay where they are
  // when others join.
  void Begin(int32_t battlefield) {
    world.random.Seed(1);
    InviteRivals(world);
    battle = &world.Match(world.AddRole(world.AddAccount(), "Ada"), battlefield);
    ada = &battle->commanders.begin()->second;
    Play(*battle, 2 * SECOND);
    for (auto& [id, commander] : battle->commanders) {
      if (IsRival(commander)) rivals.push_back(&commander);
    }
    const auto remoteness = [&](Commander* rival) {
      return Distance(rival->Capital()->Place(), ada->Capital()->Place());
    };
    // The empty braces stand for the default less-than and remoteness is the projection: distances
    // of 900, 400 and 700 end up as 400, 700, 900. Tests rely on front() and back() being the
    // nearest and the farthest.
    std::ranges::sort(rivals, {}, remoteness);
  }

  // Time is in milliseconds and a step is a quarter of a second. A remainder costs a whole step:
  // 300 takes two of them and so plays half a second. It goes on stepping when the battle is over;
  // PlayUntil is what looks at that.
  static void Play(Battle& battle, int64_t time) {
    for (; time > 0; time -= 250) battle.Step(0.25);
  }
  /// Of all that she can walk to, only a village of her nearest rival's, behind his city, isn't hers.
  Unit& LeaveHerOneOutpost() {
    constexpr int32_t ON_FOOT = 1;
    const Vector2D &home = ada->Capital()->Place(), &door = rivals.front()->Capital()->Place();
    std::vector<Unit*> centresOnHerSide;
    Unit* outpost = nullptr;
    // Gathers first and hands over afterwards, so that no owner changes while the units are being
    // walked through. If several villages fit, the last one found becomes the outpost.
    battle->ForEachUnit([&](Unit& unit) {
      if (!unit.IsCentre() || battle->ground.AreApart(unit.Place(), home, ON_FOOT)) return;
      // Her side is where y is greater than at his city. The margin of 100 keeps the city itself
      // out: with the door at y 2000, a centre at 2101 becomes hers and one at 2050 stays as it
      // is.
      if (unit.Place().y > door.y + 100) centresOnHerSide.push_back(&unit);
      if (unit.kind.id == Kind::VILLAGE && IsWithin(unit.Place(), door, 1000) && unit.Place().y < door.y)
        outpost = &unit;
    });
    // The method returns a reference, so without a village there is nothing it could return.
    if (!outpost) throw std::runtime_error("no village behind the city");
    HandOver(*outpost, rivals.front()->id);
    GainExperience(*ada, 130'000);  // for the leadership that it takes
    for (Unit* centre : centresOnHerSide) HandOver(*centre, ada->id);
    return *outpost;
  }
  /// False when the time or the battle is over first.
  bool PlayUntil(int64_t time, const std::function<bool()>& isReached) {
    // The condition is asked before each second of play and once more at the end, so it must bear
    // being called again after it has come true. Several tests use this to act once a second from
    // inside it, giving orders or capping scores.
    for (; time > 0 && !isReached() && !battle->IsOver(); time -= SECOND) Play(*battle, SECOND);
    // Asking again lets a state that was reached in the very last second still count.
    return isReached();
  }

  World world{0, Downloads(DataBesideProgram(), "")};
  Battle* battle = nullptr;
  Commander* ada = nullptr;
  std::vector<Commander*> rivals;  ///< the nearest first
};

TEST_F(RivalsTest, LeaveANewcomerAloneThenGrowAndBeatHerWhenSheDoesNothing) {
  Begin(GANNET_STRAIT);
  ASSERT_EQ(4u, rivals.size());
  EXPECT_TRUE(battle->HasRoomFor(0));
  const Vector2D home = ada->Capital()->Place();
  // Expecting false means that the whole 44 minutes pass without a unit of another commander
  // within 900 of her city. Units without an owner don't count, as Owner() is null for them.
  EXPECT_FALSE(PlayUntil(44 * MINUTE, [&] {
    bool isNear = false;
    battle->ForEachNear(home, 900, [&](const Unit& unit) { isNear |= unit.Owner() && unit.Owner() != ada; });
    return isNear;
  }));

  EXPECT_EQ(0, ada->losses);
  for (const Commander* rival : rivals) {
    EXPECT_GT(rival->Capital()->seen.level, 1);
    EXPECT_GT(AnnexesOf(*rival->Capital()).size(), 3u);
    EXPECT_GT(WinPointsOf(*rival), WinPointsOf(*ada));
  }
  // It is enough that one of them has spread beyond two centres, and one, perhaps another, has
  // more than five troops.
  EXPECT_TRUE(std::ranges::any_of(rivals, [](Commander* rival) { return CentresOf(*rival).size() > 2; }));
  EXPECT_TRUE(std::ranges::any_of(rivals, [](Commander* rival) { return CountTroops(*rival) > 5; }));

  // Nobody may win by points before they have come for her.
  ASSERT_TRUE(PlayUntil(45 * MINUTE, [&] {
    // Runs before each second that is played, so no score can build up for longer than that: 740
    // goes back to 600, while 320 stays.
    for (Commander* rival : rivals) rival->State<Score>().building = std::min(600, rival->State<Score>().building);
    return ada->losses > 0;
  }));
  // The cap on the scores is gone from here on, so the battle can end by points as well.
  ASSERT_TRUE(PlayUntil(60 * MINUTE, [&] { return battle->IsOver(); }));
  EXPECT_FALSE(HasWon(*ada));
  EXPECT_TRUE(IsRival(*Ranking(*battle).front()));
  for (const Commander* rival : rivals) EXPECT_TRUE(rival->role.State<Mailbox>().mails.IsEmpty()) << "nobody reads it";
}

TEST_F(RivalsTest, OneTakesBackWhatANewcomerHoldsAtHisDoor) {
  Begin(GANNET_STRAIT);
  const Vector2D door = rivals.front()->Capital()->Place();
  Unit* outpost = nullptr;
  battle->ForEachUnit([&](Unit& unit) {
    if (unit.kind.id != Kind::VILLAGE) return;
    // Keeps the village with the smallest distance so far; the first one is taken whatever its
    // distance.
    if (!outpost || Distance(unit.Place(), door) < Distance(outpost->Place(), door)) outpost = &unit;
  });
  HandOver(*outpost, ada->id);
  EXPECT_TRUE(PlayUntil(40 * MINUTE, [&] { return outpost->OwnerId() == rivals.front()->id; }));
  // He came for the village, and her own city is still standing.
  EXPECT_TRUE(ada->Capital());
}

TEST_F(RivalsTest, OneDefendsHisCityAndGivesUpWhenAStrongerArmyTakesIt) {
  Begin(GANNET_STRAIT);
  Play(*battle, 20 * MINUTE);
  Commander& rival = *rivals.front();
  // The city is remembered by its id and looked up again each time, as the lookup may find nothing
  // later on.
  const MapObjId city = rival.Capital()->Id();
  const Vector2D place = rival.Capital()->Place();
  // Fifteen troops that any player can make, who march from her city.
  for (const int32_t kind : {Kind::STUART, Kind::RIFLEMEN, Kind::FIELD_GUN}) {
    Stage(*ada, {.kind = kind, .troops = 5, .middle = Between(place, ada->Capital()->Place(), 0.2f)});
  }
  // Ada has nobody to lead her army, so once a second each idle troop gets its next order here:
  // attack a building that still stands, or capture the city when all of them are beaten.
  EXPECT_TRUE(PlayUntil(30 * MINUTE, [&] {
    for (Unit* troop : battle->UnitsOf(ada->id)) {
      // Troops that still have orders or a target are left alone; a new order every second would
      // interrupt what they are doing.
      if (troop->IsBuilding() || troop->IsBeaten() || !troop->orders.IsEmpty() || troop->HasTarget()) continue;
      const Unit* centre = battle->Find(city);
      if (!centre) break;
      const std::vector<Unit*> buildings = BuildingsAt(*centre);
      const auto standing = std::ranges::find_if_not(buildings, &Unit::IsBeaten);
      ada->Try(0, [&] {
        GiveOrder(*troop, standing == buildings.end()
                              ? ExecuteListBean{.eventType = ExecuteListBean::Capture, .targetId = city}
                              : ExecuteListBean{.eventType = ExecuteListBean::Attack, .despos = (*standing)->Place()});
      });
    }
    return rival.hasGivenUp;
  }));
  // Her losses show that he fought for the city instead of just leaving it.
  EXPECT_GT(ada->losses, 0);
  EXPECT_EQ(2u, CitiesOf(*ada).size());
  EXPECT_GT(StartsToSpare(*battle), 0);
}

TEST_F(RivalsTest, ANewcomerIsWarnedWhenWhatHeSendsAgainstTheirCitiesWillLose) {
  Begin(GANNET_STRAIT);
  Play(*battle, 8 * MINUTE);
  const Unit& city = *rivals.front()->Capital();
  const Vector2D camp = Between(city.Place(), ada->Capital()->Place(), 0.3f);
  // Tells whether sending this army leads to a push. The pushes are cleared first, so an earlier
  // warning can't count again. The troops aren't removed afterwards: later calls add to the armies
  // of the earlier ones, and the order of the checks below matters.
  const auto isWarnedOf = [&](int32_t kind, int32_t troops) {
    kxio::List<KeptPush>& pushes = ada->role.State<Pushes>().kept;
    pushes.Clear();
    for (Unit* troop : Stage(*ada, {.kind = kind, .troops = troops, .middle = camp})) {
      GiveOrder(*troop, {.eventType = ExecuteListBean::Move, .despos = ada->Capital()->Place()});
      // Index 0 puts the attack before the move home that was given first, so the warning has to
      // come from an attack with another order waiting behind it.
      InsertOrder(*troop, 0, {.eventType = ExecuteListBean::Attack, .targetId = city.Id()});
    }
    Play(*battle, 3 * SECOND);
    return std::ranges::any_of(pushes, [](const KeptPush& push) {
      return push.content.Stored().find("PUSH_CITY_TOO_STRONG") != std::string::npos;
    });
  };
  EXPECT_TRUE(isWarnedOf(Kind::RIFLEMEN, 8));
  EXPECT_FALSE(isWarnedOf(Kind::STUART, 1)) << "he has just heard it";
  EXPECT_TRUE(isWarnedOf(Kind::RIFLEMEN, 8)) << "he sends another army";
  Play(*battle, 3 * MINUTE);
  // Clears the field of the armies sent so far, so that the twelve tanks are judged by their own
  // strength.
  for (Unit* troop : battle->UnitsOf(ada->id)) {
    if (!troop->IsBuilding()) Beat(*troop, nullptr);
  }
  EXPECT_FALSE(isWarnedOf(Kind::STUART, 12));
  // A single tank was no match for the city either, but the twelve from the line before are still
  // on their way there.
  EXPECT_FALSE(isWarnedOf(Kind::STUART, 1)) << "it joins the others";
}

TEST_F(RivalsTest, ANewcomerReadsTwiceHowMuchItTakesAgainNearTheCityAndWhenHeSendsAnotherArmy) {
  Begin(GANNET_STRAIT);
  Play(*battle, 8 * MINUTE);
  Client client(*battle, ada->role);
  const Unit& city = *rivals.front()->Capital();
  const Vector2D& home = ada->Capital()->Place();
  // The share of the way is 650 divided by the whole distance, such as 0.25 at 2600, so the camp
  // lies 650 from the city on any map. That is outside the 460 at which the second pair of
  // warnings is awaited.
  const Vector2D camp = Between(city.Place(), home, 650 / Distance(city.Place(), home));
  // The first Take throws away what came in before, so the count covers just the ten seconds
  // played here.
  const auto countWarnings = [&] {
    client.Take<MapFightErrorResult>();
    Play(*battle, 10 * SECOND);
    return std::ranges::count(client.Take<MapFightErrorResult>(), CityFarTooStrong,
                              &MapFightErrorResult::Data::retCode);
  };
  // The second round repeats the first with a new troop: two warnings on setting out, two more
  // near the city, then none. It shows that what was said to the first army doesn't silence the
  // warnings for the next.
  for (int army = 0; army < 2; ++army) {
    Unit& troop = *Stage(*ada, {.kind = Kind::RIFLEMEN, .middle = camp})[0];
    GiveOrder(troop, {.eventType = ExecuteListBean::Attack, .targetId = city.Id()});
    EXPECT_EQ(countWarnings(), 2);
    EXPECT_TRUE(PlayUntil(MINUTE, [&] { return IsWithin(troop.Place(), city.Place(), 460); }));
    EXPECT_EQ(countWarnings(), 2);
    EXPECT_EQ(countWarnings(), 0);
    // The old troop is beaten and 25 seconds go by, so the next one neither joins it nor follows
    // on its heels.
    Beat(troop, nullptr);
    Play(*battle, 25 * SECOND);
  }
}

TEST_F(RivalsTest, NobodyIsWarnedOfACityInRuinsWhoseArmyIsFarAway) {
  Begin(GANNET_STRAIT);
  Play(*battle, 8 * MINUTE);
  Client client(*battle, ada->role);
  const Unit& city = *rivals.front()->Capital();
  const Vector2D camp = Between(city.Place(), ada->Capital()->Place(), 0.3f);
  GiveOrder(*Stage(*ada, {.kind = Kind::RIFLEMEN, .middle = camp})[0],
            {.eventType = ExecuteListBean::Attack, .targetId = city.Id()});
  // No step is played between the order and these changes, so when the battle goes on, the
  // buildings are already beaten and his troops in the field stand at the farthest rival's city.
  for (Unit* building : BuildingsAt(city)) Beat(*building, nullptr);
  for (Unit* troop : battle->UnitsOf(rivals.front()->id)) {
    if (!troop->IsBuilding() && !troop->IsInside()) battle->MoveTo(*troop, rivals.back()->Capital()->Place());
  }
  Play(*battle, 3 * SECOND);
  EXPECT_EQ(
      0, std::ranges::count(client.Take<MapFightErrorResult>(), CityFarTooStrong, &MapFightErrorResult::Data::retCode));
}

TEST_F(RivalsTest, ANewcomerIsWarnedOnceOfEachCityThatHeSendsTooFewAgainst) {
  Begin(GANNET_STRAIT);
  Play(*battle, 8 * MINUTE);
  Commander& rival = *rivals.front();
  const Vector2D camp = Between(rival.Capital()->Place(), ada->Capital()->Place(), 0.3f);
  const auto& neutral = battle->UnitsOf(RAIDERS);
  // Gives him a second city, so there are two to be warned of. The search result is used
  // unchecked: the battlefield must have a city that belongs to the raiders.
  HandOver(**std::ranges::find_if(neutral, &Unit::IsCity), rival.id);
  for (const Unit* city : CitiesOf(rival)) {
    Unit& troop = *Stage(*ada, {.kind = Kind::RIFLEMEN, .middle = camp})[0];
    GiveOrder(troop, {.eventType = ExecuteListBean::Attack, .targetId = city->Id()});
  }
  kxio::List<KeptPush>& pushes = ada->role.State<Pushes>().kept;
  pushes.Clear();
  Play(*battle, 15 * SECOND);
  // One push for each of the two cities, although 15 seconds are played and both troops keep their
  // orders.
  EXPECT_EQ(2, std::ranges::count_if(pushes, [](const KeptPush& push) {
              return push.content.Stored().find("PUSH_CITY_TOO_STRONG") != std::string::npos;
            }));
}

TEST_F(RivalsTest, ANewcomerIsNeitherLedNorSentUnwarnedToOutpostsWhoseCommanderIsStronger) {
  Begin(GANNET_STRAIT);
  Play(*battle, 20 * MINUTE);
  Client client(*battle, ada->role);
  const Unit& outpost = LeaveHerOneOutpost();
  const Vector2D &home = ada->Capital()->Place(), &door = rivals.front()->Capital()->Place();
  const Vector2D camp = Between(door, home, 0.3f);
  // Orders the attack by place and not by target id. The tanks of earlier calls stay on the field,
  // so apart from losses there are 3, then 6, then 18, then 38 of them in the course of the test.
  const auto isWarned = [&](int32_t tanks) {
    for (Unit* troop : Stage(*ada, {.kind = Kind::STUART, .troops = tanks, .middle = camp}))
      GiveOrder(*troop, {.eventType = ExecuteListBean::Attack, .despos = outpost.Place()});
    client.Take<MapFightErrorResult>();
    Play(*battle, 3 * SECOND);
    return std::ranges::count(client.Take<MapFightErrorResult>(), ArmyComesToAid, &MapFightErrorResult::Data::retCode) >
           0;
  };
  Stage(*ada, {.kind = Kind::STUART, .troops = 3, .middle = camp});
  EXPECT_EQ(nullptr, FindNextLand(*ada)) << "all that is left lies at or behind the city";
  EXPECT_TRUE(isWarned(3));
  EXPECT_FALSE(isWarned(12));
  Stage(*ada, {.kind = Kind::STUART, .troops = 20, .middle = camp});
  EXPECT_NE(nullptr, FindNextLand(*ada));
}

TEST_F(RivalsTest, BringAircraftIntoTheirFightsAndRaidPorts) {
  Begin(GANNET_STRAIT);
  // Takes the question to ask of a unit as a pointer to a member function, so the same search
  // serves for aircraft and for ships.
  const auto doesAnyFight = [&](bool (Unit::*isOfService)() const) {
    return std::ranges::any_of(rivals, [&](const Commander* rival) {
      return std::ranges::any_of(battle->UnitsOf(rival->id), [&](const Unit* unit) {
        return (unit->*isOfService)() && unit->Is(MapObjState::ATTACK);
      });
    });
  };
  EXPECT_TRUE(PlayUntil(50 * MINUTE, [&] { return doesAnyFight(&Unit::IsAircraft); }));

  constexpr int32_t BY_SEA = 4;
  const Vector2D sea = battle->ground.NearestOpen({battle->ground.Side() / 2, 200}, BY_SEA);
  // He is given the ships, so what follows shows how he uses them, not whether he builds any.
  Stage(*rivals.front(), {.kind = Kind::FLETCHER, .troops = 3, .middle = sea});
  EXPECT_TRUE(PlayUntil(10 * MINUTE, [&] { return doesAnyFight(&Unit::IsShip); }));
}

TEST_F(RivalsTest, MakeOnePactAndVoteForAlliesAndForWhoHasAsGoodAsWon) {
  Begin(SORREL_PLAIN);
  // Waits until no overture is open any more, which a refusal brings about as well as a consent;
  // the relation afterwards tells which it was.
  const auto offerPact = [&](Commander& rival) {
    SeekRelation(*battle, ada->id, rival.id, Relation::Friend);
    EXPECT_TRUE(PlayUntil(15 * SECOND, [&] { return OverturesIn(*battle).IsEmpty(); }));
    return AreFriends(*battle, ada->id, rival.id);
  };
  EXPECT_TRUE(offerPact(*rivals[0]));
  EXPECT_FALSE(offerPact(*rivals[1])) << "she has an ally";

  // The day of the vote: she leads, by far over one of them.
  battle->seconds += 24 * 3600;
  Earn(*ada, {.building = 1000});
  // Leaves out the last rival, who stays far behind her 1000 points. Adding to i, not subtracting
  // from the unsigned size, keeps the loop from running away on an empty list.
  for (size_t i = 0; i + 1 < rivals.size(); ++i) Earn(*rivals[i], {.building = 900});
  Play(*battle, 15 * SECOND);
  ASSERT_EQ(ada, CandidateOf(*battle));
  EXPECT_EQ(Ballot::Approve, BallotOf(*rivals[0]));
  EXPECT_EQ(Ballot::Oppose, BallotOf(*rivals[1]));
  EXPECT_EQ(Ballot::Oppose, BallotOf(*rivals.back())) << "there are two days left";

  // One hour before the end: with 72 hours in all, the earlier vote had 48 left and this one has a
  // single hour.
  battle->seconds = 71 * 3600;
  Play(*battle, 15 * SECOND);
  EXPECT_EQ(Ballot::Oppose, BallotOf(*rivals.back())) << "she has no army";
  Stage(*ada, {.kind = Kind::STUART, .troops = 60});
  Play(*battle, 15 * SECOND);
  // The second rival has 900 points against her 1000 and still opposes her, whatever her army.
  EXPECT_EQ(Ballot::Oppose, BallotOf(*rivals[1]));
  EXPECT_EQ(Ballot::Approve, BallotOf(*rivals.back()));
}

TEST_F(RivalsTest, TheStrongMakeNoPeaceAndTheWeakSueForIt) {
  Begin(SORREL_PLAIN);
  Play(*battle, 15 * MINUTE);
  SetRelation(*battle, ada->id, rivals[1]->id, Relation::Enemy);
  Stage(*rivals[1], {.kind = Kind::STUART, .troops = 8});
  SeekRelation(*battle, ada->id, rivals[1]->id, Relation::Neutral);
  Play(*battle, 15 * SECOND);
  EXPECT_TRUE(AreEnemies(*battle, ada->id, rivals[1]->id));
  // Now she is the stronger one, so the rival who has just refused peace gets a reason to ask for
  // it.
  Stage(*ada, {.kind = Kind::STUART, .troops = 60});
  SetRelation(*battle, ada->id, rivals[2]->id, Relation::Enemy);
  SetRelation(*battle, ada->id, rivals[3]->id, Relation::Enemy);
  std::vector<int64_t> times;
  EXPECT_TRUE(PlayUntil(31 * MINUTE, [&] {
    std::set<int64_t> suitors;
    for (const Overture& offer : OverturesIn(*battle)) {
      if (offer.to == ada->id && offer.wanted == Relation::Neutral) suitors.insert(offer.from);
    }
    // Notes the time when more rivals have an open offer of peace than there are times so far. It
    // adds one entry a call, so two offers that turn up together would give two nearly equal times
    // and fail the check of the gap.
    if (suitors.size() > times.size()) times.push_back(battle->Elapsed());
    return suitors.contains(rivals[1]->id);
  }));
  ASSERT_GT(times.size(), 1u);
  EXPECT_GE(times[1] - times[0], 5 * MINUTE) << "the others wait their turn";
}

TEST_F(RivalsTest, FightForTwoAlliancesWhereAlliancesFightAndTheirLeadersAnswer) {
  Begin(THREE_RIVERS);
  const std::vector<Alliance*> sides = GangsIn(*battle);
  ASSERT_EQ(2u, sides.size());
  const int64_t side = sides[0]->id;
  EXPECT_EQ(3u, MembersIn(*battle, side).size());
  const int64_t own = FoundAlliance(world, ada->role, "North", "gang_Badge_1001").id;
  Play(*battle, SECOND);
  SeekRelation(*battle, own, side, Relation::Neutral);
  Play(*battle, 15 * SECOND);
  // Comparing the two truths checks both directions: members of the alliance that she made peace
  // with are no enemies, and all the others are.
  for (const Commander* rival : rivals) EXPECT_EQ(GangOf(*rival)->id != side, AreEnemies(*battle, ada->id, rival->id));
}

TEST_F(RivalsTest, AnArmyInTheFieldTakesItsObjectiveAfterARestart) {
  Begin(GANNET_STRAIT);
  // It has beaten the guards and fires on the place itself.
  const Unit* besieger = nullptr;
  ASSERT_TRUE(PlayUntil(13 * MINUTE, [&] {
    battle->ForEachUnit([&](const Unit& unit) {
      const Unit* target = battle->Find(unit.target);
      // A target without range can't shoot back, which is how a centre is told from its guards
      // here. Units without an owner are passed over.
      if (unit.Owner() && target && target->IsCentre() && !target->seen.objAttr.range) besieger = &unit;
    });
    return besieger;
  }));
  const int32_t territory = battle->Find(besieger->target)->territory;

  const engine::TempFolder folder;
  SavedWorld(folder / "world").Save(world);
  World next{0, Downloads(DataBesideProgram(), "")};
  next.random.Seed(1);
  SavedWorld(folder / "world").Load(next);
  // The battle travels as bytes of its own, apart from the saved world, and is entered under the
  // same id. Whatever a rival intends must therefore be in what was written.
  Battle& resumed = *(next.battles[battle->id] = ReadBattle(next, WriteBattle(*battle)));
  EXPECT_TRUE(IsNewcomer(*resumed.FindCommander(ada->id)));
  Play(resumed, 90 * SECOND);  // less than any rest, with which one begins who has forgotten his plans
  // The besieger belongs to the first battle, which isn't stepped any more, and just names the
  // owner expected; the territory is looked up in the resumed one.
  EXPECT_EQ(besieger->OwnerId(), *resumed.State<Territories>().owners.Find(territory));
}

TEST_F(RivalsTest, GiveWayToPlayersWhoComeTogether) {
  InviteRivals(world);
  Battle& shared = world.Match(world.AddRole(world.AddAccount(), "Ada"), GANNET_STRAIT);
  // All four players are in before the first step. Five commanders afterwards therefore means one
  // rival, where Ada alone meets four.
  for (const char* name : {"Bob", "Cid", "Dot"}) shared.Admit(world.AddRole(world.AddAccount(), name));
  Play(shared, 2 * SECOND);
  EXPECT_EQ(5u, shared.commanders.size());
  EXPECT_GT(StartsToSpare(shared), 0);
}

TEST_F(RivalsTest, ABattleEndsWithItsLastPlayerAndItsRivalsComeAgain) {
  Begin(GANNET_STRAIT);
  const size_t roles = world.roles.size();
  Surrender(*ada);
  Play(*battle, SECOND);
  EXPECT_TRUE(battle->IsOver());
  EXPECT_EQ(5, ada->rank);

  Battle& second = world.BattleFor(ada->role, GANNET_STRAIT);
  Commander& again = second.Admit(ada->role);
  // Copied before the battle goes on, to compare it with the place where she really settles.
  const Vector2D promised = again.view.target;
  Play(second, 2 * SECOND);
  EXPECT_EQ(5u, second.commanders.size());
  // The number of roles hasn't grown, so the rivals of the second battle play with the roles they
  // had in the first.
  EXPECT_EQ(roles, world.roles.size());
  ASSERT_TRUE(Settle(again));
  EXPECT_EQ(0, Distance(promised, again.Capital()->Place()));
}

}  // namespace
}  // namespace server
