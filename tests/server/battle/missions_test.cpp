/*
 * Plays the missions of a battlefield from the client's side and checks when a goal is listed, how
 * far it has come, where it leads, and what it pays. A test brings about a state, either by really
 * beating, taking or placing units or by counting a deed directly, and then asks the server
 * through requests. Goals form a chain: submitting one opens the next, while deeds done ahead of
 * their turn are kept. Notices pile up in the client until they are taken, so tests empty them
 * before the step whose notices they count. Most changes need some battle time to pass before
 * their notice comes.
 */
#include "server/missions/missions.hpp"

#include <ranges>

#include "config/battlefield.hpp"
#include "config/kinds.hpp"
#include "protocol/ls/battlefield.hpp"
#include "protocol/ls/mission.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/map/settling.hpp"
#include "server/battle/work/processes.hpp"
#include "server/lobby/cards/cards.hpp"
#include "server/lobby/mail.hpp"
#include "server/lobby/pushes.hpp"
#include "server/words.hpp"
#include "tests/server/battle/field.hpp"

namespace server {
namespace {

using namespace kx::ls::protocol::mission;

struct BattleMissionsTest : FieldTest {
  static constexpr int32_t ATTACK = 10109, VILLAGE = 10103, ORDER = 10110, SECOND_BASE = 10101, GUNS = 10102,
                           GUNS_OUT = 10119, SECOND_CITY = 10105, TOWER = 10113, CITY_LEVEL = 10121;

  // Ask throws away older replies of this kind first, so what comes back shows the server's state
  // at this very call.
  LogicSynMissionDataRep::Data Sync() { return me.Ask<LogicSynMissionDataReq, LogicSynMissionDataRep>({}); }
  /// The id 0 when it isn't listed.
  LogicMissionData Listed(int32_t id) {
    // The reply is a temporary, but the loop binds to a member of it, which keeps the whole reply
    // alive until the loop ends.
    for (const LogicMissionData& mission : Sync().curMissionList) {
      if (mission.id == id) return mission;
    }
    return {};
  }
  LogicSubmitMissionRep::Data Submit(int32_t id) { return me.Ask<LogicSubmitMissionReq, LogicSubmitMissionRep>({id}); }
  // Counts a deed for this battle without anything happening on the map: no building falls and no
  // unit changes hands. Tests use it when only the tally matters.
  void Did(Deed deed, int32_t amount, int32_t subject) {
    Count(world, me.commander.role, deed, {amount, subject, battle.id});
  }
  // Overwrites the whole row, so fields that the caller leaves out fall back to their defaults
  // instead of keeping the table's values. Whatever a test needs from the old row must be given
  // again.
  void Replace(const Mission& row) { *world.tables._configMission.GetToEdit(row.id) = row; }
  /// Makes the second base's goal one that leads to a building of this kind.
  void AskToTake(int32_t kind) {
    Replace({.id = SECOND_BASE,
             .misType = 2,
             .tOne = static_cast<int32_t>(Deed::Occupy),
             .tOnePOne = kind,
             .tOnePTwo = 1,
             .battleId = GANNET_STRAIT,
             .isGoal = 1,
             .needGuide = 1});
  }
};

// Walks the chain from ATTACK over VILLAGE, ORDER and SECOND_BASE to GUNS. Each part relies on the
// submissions before it, hence the ASSERTs: with one refused, the later checks would say nothing.
TEST_F(BattleMissionsTest, GoalsComeInTurnAndPayOnce) {
  Unit& village = FindUnit(VILLAGERS, Kind::VILLAGE);
  EXPECT_EQ(Listed(ATTACK).progress1, 0);
  EXPECT_EQ(Sync().paramMap.At(ATTACK).paramBeans.First().mapObjId, village.Id());
  Beat(village, &Put(Kind::STUART, At(0)));
  ASSERT_EQ(Submit(ATTACK).retCode, Success);
  EXPECT_EQ(Listed(VILLAGE).progress1, 0);
  HandOver(village, me.commander.id);
  ASSERT_EQ(Submit(VILLAGE).retCode, Success);
  EXPECT_EQ(Sync().paramMap.At(ORDER).paramBeans.First().mapObjId, village.Id());
  // Half a minute with the village still in ruins brings the reminder. Only the request that
  // follows starts the work which lets ORDER be submitted another half minute later.
  Pass(30);
  EXPECT_EQ(me.commander.role.State<Pushes>().kept.Last().content, Words("PUSH_STILL_IN_RUINS", village.seen.name));
  me.Send<kx::ls::protocol::army::StartPacifyReq>({village.Id()});
  Pass(30);
  ASSERT_EQ(Submit(ORDER).retCode, Success);
  // Drops the notices of the goals so far, so that the count after the barracks are placed covers
  // that step alone.
  me.Take<LogicMissionCanSubmitRep>();

  Did(Deed::TrainArmy, 1, Kind::FIELD_GUN);  // before its turn
  EXPECT_EQ(Listed(SECOND_BASE).progress1, 1);
  EXPECT_EQ(Listed(GUNS).id, 0);
  // Both a listed goal with too little progress and one whose turn hasn't come answer
  // MissionUnfinished. An id that can't be had here answers NoSuchMission.
  EXPECT_EQ(Submit(SECOND_BASE).retCode, MissionUnfinished);
  EXPECT_EQ(Submit(GUNS).retCode, MissionUnfinished);
  EXPECT_EQ(Submit(10201).retCode, NoSuchMission);

  Unit& base = Put(Kind::BARRACKS, At(0));
  // The battle must run while the barracks stand, for that is when the goal is noted as finished.
  // They are removed right after, before the reward is claimed.
  Pass(2);
  EXPECT_EQ(me.Take<LogicMissionCanSubmitRep>().size(), 1u);
  battle.Remove(base);
  const int32_t rifles = AmountHeld(Capital(), Kind::RIFLEMEN);
  const auto paid = Submit(SECOND_BASE);
  ASSERT_EQ(paid.retCode, Success) << "what is finished stays so";
  EXPECT_EQ(AmountHeld(Capital(), Kind::RIFLEMEN), rifles + 400)
      << "the next goal was reached before its turn, and waits";
  EXPECT_GE(TroopLimit(me.commander), 4 + 1) << "which asks for one more than he began with";
  // The reply to a submission already carries the goal that follows. GUNS arrives finished,
  // because the field gun was counted while SECOND_BASE was still open.
  EXPECT_EQ(paid.curMainMissionList.First().id, GUNS);
  EXPECT_EQ(paid.curMainMissionList.First().state, MISSION_FINISHED);
  ASSERT_EQ(Submit(GUNS).retCode, Success);
  // A second submission gets an answer of its own instead of a second payment, and the goal stays
  // marked as done.
  for (const int32_t goal : {SECOND_BASE, GUNS}) {
    EXPECT_EQ(Submit(goal).retCode, MissionSubmitted);
    EXPECT_TRUE(Sync().IsDone(goal));
  }
  Unit &guns = Put(Kind::FIELD_GUN, At(0)), &quarters = Put(Kind::BARRACKS, At(60));
  battle.PutInside(guns, quarters);
  EXPECT_EQ(Listed(GUNS_OUT).progress1, 0) << "they wait inside";
  battle.PutOutside(guns, At(0));
  EXPECT_EQ(Listed(GUNS_OUT).progress1, 1);
}

TEST_F(BattleMissionsTest, ClientsHearOfEachStepTowardsTheirGoal) {
  // Asks for two areas, so that taking one moves the progress from 0 to 1 and leaves the goal
  // unfinished.
  Replace({.id = SECOND_BASE,
           .misType = 2,
           .tOne = static_cast<int32_t>(Deed::MissionResourceAreaNum),
           .tOnePOne = 2,
           .battleId = GANNET_STRAIT,
           .isGoal = 1});
  EXPECT_EQ(Listed(SECOND_BASE).progress1, 0);
  HandOver(FindUnit(VILLAGERS, Kind::RESOURCE_DISTRICT), me.commander.id);
  Pass(5);
  // The message comes for mere progress too, not just for a goal that can be submitted: here one
  // of two areas is held.
  EXPECT_EQ(me.Take<LogicMissionCanSubmitRep>().size(), 1u);
  EXPECT_EQ(Listed(SECOND_BASE).progress1, 1);
}

TEST_F(BattleMissionsTest, WhatIsDoneIsPaidAtTheLatestWhenTheBattleEnds) {
  constexpr int32_t KILLS = 10114;
  // The deed is read from the mission's own row, so the test keeps counting the right thing if the
  // table names another one.
  Did(Deed{world.tables._configMission.Get(KILLS)->tOne}, 2000, 0);
  Pass(2);
  EXPECT_EQ(Listed(KILLS).state, MISSION_FINISHED);
  Role& absent = NewRole("Bo");
  // A temporary: its constructor joins the battle and its destructor leaves it again within this
  // statement. So Bo has taken part but is away at the end, while Cy's client lives until the test
  // is over.
  Client(battle, absent);
  Role& late = NewRole("Cy");
  const Client present(battle, late);
  for (Role* role : {&absent, &late})
    Count(world, *role, Deed{world.tables._configMission.Get(KILLS)->tOne}, {2000, 0, battle.id});
  // No time passes between the last counts and the end, so ending the battle must itself find what
  // Bo and Cy have finished.
  battle.End();
  EXPECT_EQ(Submit(KILLS).retCode, Success) << "he has its window open";
  // The reward is the same 100 gold and 10 crystals by mail for the one who submitted afterwards,
  // the one who had left and the one who was there.
  for (const Role* role : {&me.commander.role, &absent, &late}) {
    const GoodsCounts& mailed = role->State<Mailbox>().mails.Last().goods;
    EXPECT_EQ(std::pair(CountIn(mailed, Good::GOLD), CountIn(mailed, Good::CRYSTALS)), std::pair(100, 10));
  }
}

// ATTACK is left unsubmitted, so VILLAGE is reached but not listed. The end settles both, which
// gives the 2 in the report. ORDER stays unfinished, since nobody started to pacify the village.
TEST_F(BattleMissionsTest, TheEndPaysAlsoForGoalsThatWereReachedBeforeTheirTurn) {
  Unit& village = FindUnit(VILLAGERS, Kind::VILLAGE);
  Beat(village, &Put(Kind::STUART, At(0)));
  HandOver(village, me.commander.id);
  Pass(2);
  EXPECT_EQ(Listed(VILLAGE).id, 0);
  battle.End();
  EXPECT_EQ(me.Last<kx::ls::protocol::battlefield::NotifyBattlefieldClose>().level, 2) << "the report counts them";
  for (const int32_t goal : {ATTACK, VILLAGE}) EXPECT_EQ(Submit(goal).retCode, Success);
  EXPECT_EQ(Submit(ORDER).retCode, MissionUnfinished);
}

TEST_F(BattleMissionsTest, NoGoalLeadsAcrossTheSea) {
  const auto placeOf = [&] { return Sync().paramMap.At(SECOND_CITY).paramBeans.First().mapObjId; };
  EXPECT_EQ(placeOf(), FindUnit(RAIDERS, Kind::CITY).Id());
  // FindUnit picks the nearest city that the raiders still own. Once this one has changed hands,
  // the same call below yields the next, which lies on the isle.
  HandOver(FindUnit(RAIDERS, Kind::CITY), me.commander.id);
  const Unit& onTheIsle = FindUnit(RAIDERS, Kind::CITY);
  EXPECT_NE(placeOf(), onTheIsle.Id());
}

TEST_F(BattleMissionsTest, AGoalLeadsElsewhereWhenSomebodyTakesItsPlace) {
  // Needs a goal whose target others can take away, so the row is made to ask for a resource
  // district.
  AskToTake(Kind::RESOURCE_DISTRICT);
  const auto placeOf = [&] { return Sync().paramMap.At(SECOND_BASE).paramBeans.First().mapObjId; };
  Unit& mine = FindUnit(VILLAGERS, Kind::RESOURCE_DISTRICT);
  EXPECT_EQ(placeOf(), mine.Id());
  Pass(3);
  EXPECT_TRUE(me.Take<LogicMissionCanSubmitRep>().empty());
  // The client lives until the end of this statement, so Cy joins, takes the district and leaves.
  // The district is no longer the villagers', and FindUnit below therefore returns the next
  // nearest one.
  HandOver(mine, Client(battle, NewRole("Cy")).commander.id);
  Pass(3);
  EXPECT_EQ(me.Take<LogicMissionCanSubmitRep>().size(), 1u);
  EXPECT_EQ(placeOf(), FindUnit(VILLAGERS, Kind::RESOURCE_DISTRICT).Id());
}

TEST_F(BattleMissionsTest, WhoHasAnotherRuinIsLedToRestoreOrderThere) {
  const auto placeOf = [&] { return Sync().paramMap.At(ORDER).paramBeans.First().mapObjId; };
  // Counting the deeds gets past ATTACK and VILLAGE while the villages themselves stay untouched,
  // so ORDER starts out pointing at some village that isn't his ruin.
  Did(Deed::DestroyBuilding, 1, Kind::VILLAGE);
  Did(Deed::Occupy, 1, Kind::VILLAGE);
  Pass(1);
  Submit(ATTACK);
  Submit(VILLAGE);
  const MapObjId former = placeOf();
  Unit* other = nullptr;
  // The loop doesn't stop at a match, so the last such village wins. The map must have a second
  // village, as the pointer is used without a check.
  battle.ForEachUnit([&](Unit& unit) {
    if (unit.kind.id == Kind::VILLAGE && unit.Id() != former) other = &unit;
  });
  Beat(*other, nullptr);
  Pass(3);
  // Beating the village may have caused notices of its own. They are dropped here, so the one
  // counted below belongs to the change of owner.
  me.Take<LogicMissionCanSubmitRep>();
  HandOver(*other, me.commander.id);
  Pass(3);
  EXPECT_EQ(me.Take<LogicMissionCanSubmitRep>().size(), 1u);
  EXPECT_EQ(placeOf(), other->Id());
}

TEST_F(BattleMissionsTest, AGoalFollowsWhoStartsOverElsewhere) {
  const auto placeOf = [&] { return Sync().paramMap.At(ATTACK).paramBeans.First().mapObjId; };
  const MapObjId former = placeOf();
  const Vector2D home = Capital().Place();
  // Starts from the capital at distance 0, so any city farther away replaces it.
  Unit* farthest = &Capital();
  battle.ForEachUnit([&](Unit& unit) {
    if (unit.IsCity() && Distance(unit.Place(), home) > Distance(farthest->Place(), home)) farthest = &unit;
  });
  HandOver(*farthest, me.commander.id);
  Pass(3);
  // Owning another city is kept apart from living there: notices of the hand-over are cleared
  // first, and the single one expected below comes from the new capital alone.
  me.Take<LogicMissionCanSubmitRep>();
  me.commander.capital = farthest->Id().instance;
  Pass(3);
  EXPECT_EQ(me.Take<LogicMissionCanSubmitRep>().size(), 1u);
  EXPECT_NE(placeOf(), former);
}

TEST_F(BattleMissionsTest, TheLastGoalLeadsToTheNearestLandThatHisFreeTroopsCanTake) {
  constexpr int32_t POINTS = 10107;
  const auto placeOf = [&] { return Sync().paramMap.At(POINTS).paramBeans.First().mapObjId; };
  const Unit &village = FindUnit(VILLAGERS, Kind::VILLAGE), &mine = FindUnit(VILLAGERS, Kind::RESOURCE_DISTRICT);
  const Unit &port = FindUnit(RAIDERS, Kind::PORT), &town = FindUnit(RAIDERS, Kind::CITY);
  EXPECT_EQ(placeOf(), village.Id()) << "who has no troops yet is led to the weakest";
  const auto camp = [](const Unit& centre) { return EastOf(centre.Place(), -200); };
  // Four tanks camp 200 west of the port. One more at the town later doesn't outweigh them, but
  // four enemies beside the port make it too hard to take.
  for (int troop = 0; troop < 4; ++troop) Put(Kind::STUART, camp(port));
  EXPECT_EQ(placeOf(), port.Id());
  Put(Kind::STUART, camp(town));
  EXPECT_EQ(placeOf(), port.Id()) << "where most of them stand";
  for (int troop = 0; troop < 4; ++troop) Put(Kind::STUART, EastOf(port.Place(), 60), Side::Enemy);
  EXPECT_NE(placeOf(), port.Id());
  // Walks a copy of the list, so the loop stays valid whatever the orders do to the original.
  // Troops with an order no longer count as free, which leaves the one tank put down next to
  // decide.
  for (Unit* unit : std::vector(battle.UnitsOf(me.commander.id))) {
    if (unit->IsLandTroop()) GiveOrder(*unit, {.eventType = ExecuteListBean::Hold, .despos = unit->Place()});
  }
  Put(Kind::STUART, camp(mine));
  EXPECT_EQ(placeOf(), mine.Id()) << "the others have orders";

  GainExperience(me.commander, 130'000);  // for the leadership that it takes
  // Hands him the centres on the western half that belong to no commander. With nothing left
  // within reach by land, the goal has no place and its id is blank.
  battle.ForEachUnit([&](Unit& unit) {
    if (unit.IsCentre() && !unit.Owner() && unit.Place().x < battle.ground.Side() / 2) HandOver(unit, me.commander.id);
  });
  EXPECT_EQ(placeOf(), MapObjId()) << "the rest lies across the sea";
}

TEST_F(BattleMissionsTest, NoGoalLeadsToACommandersCityThatHisArmyHolds) {
  constexpr int32_t POINTS = 10107;
  const auto placeOf = [&] { return Sync().paramMap.At(POINTS).paramBeans.First().mapObjId; };
  Client bob{battle, NewRole("Bob")};
  Unit& city = FindUnit(RAIDERS, Kind::CITY);
  HandOver(city, bob.commander.id);
  SetRelation(battle, me.commander.id, bob.commander.id, Relation::Enemy);
  const Vector2D camp = EastOf(city.Place(), -300);
  // Fifteen tanks are enough for the city by itself. Bob's forty stand at his capital and not in
  // the city, yet they count as its defence until he surrenders.
  for (int troop = 0; troop < 15; ++troop) Put(Kind::STUART, camp);
  EXPECT_EQ(placeOf(), city.Id());
  Stage(bob.commander, {.kind = Kind::STUART, .troops = 40, .middle = bob.commander.Capital()->Place()});
  EXPECT_NE(placeOf(), city.Id()) << "who comes to its aid";
  Surrender(bob.commander);
  EXPECT_EQ(placeOf(), city.Id()) << "they fight no more";
}

TEST_F(BattleMissionsTest, FromEachStartOneCanWalkToThePlacesOfAllGoals) {
  constexpr int32_t SORREL_PLAIN = 102;
  for (const int32_t battlefield : {GANNET_STRAIT, SORREL_PLAIN}) {
    const std::vector<Site> sites = world.BeginBattle(battlefield).ground.Sites();
    for (const Site& site : sites | std::views::filter(&Site::isStart)) {
      // Each start gets a fresh battle, so no earlier settler is in the way. The role is admitted
      // and settled at the site before its client joins.
      Battle& field = world.BeginBattle(battlefield);
      Role& role = NewRole("Bea");
      ASSERT_TRUE(SettleAt(field.Admit(role), site));
      const auto reply = Client(field, role).Ask<LogicSynMissionDataReq, LogicSynMissionDataRep>({});
      for (const auto& [goal, places] : reply.paramMap) {
        if (Deed{world.tables._configMission.Get(goal)->tOne} == Deed::HaveArmyNavyAir) continue;  // at home
        // A blank id is what a goal shows when no place can be reached, as after the western half
        // is taken in the test of the last goal.
        EXPECT_NE(places.paramBeans.First().mapObjId, MapObjId()) << goal << " " << site.name.Stored();
      }
    }
  }
}

TEST_F(BattleMissionsTest, NobodyIsSentToDestroyARuin) {
  const auto placeOf = [&] { return Sync().paramMap.At(ATTACK).paramBeans.First().mapObjId; };
  Unit& village = FindUnit(VILLAGERS, Kind::VILLAGE);
  EXPECT_EQ(placeOf(), village.Id());
  // Beaten by nobody, so ATTACK isn't credited to him and stays open. The village is still the
  // villagers' but now a ruin, and the goal has to move to another one.
  Beat(village, nullptr);
  Pass(3);
  EXPECT_EQ(me.Take<LogicMissionCanSubmitRep>().size(), 1u);
  EXPECT_EQ(battle.Find(placeOf())->kind.id, Kind::VILLAGE);
  EXPECT_NE(placeOf(), village.Id());
}

TEST_F(BattleMissionsTest, AMissionWaitsForTheOneThatItFollows) {
  constexpr int32_t CITY = 10115, ARSENAL = 10116, PANZERS = 10111;
  EXPECT_EQ(Listed(CITY).id, CITY);
  EXPECT_EQ(Listed(ARSENAL).id, 0);
  Capital().SetLevel(3);
  Pass(1);
  // The level is reached and time has passed, but a follower is listed only after the mission
  // before it is submitted, not when that one is merely finished.
  EXPECT_EQ(Listed(ARSENAL).id, 0) << "it may take the first one's reward";
  Submit(CITY);
  EXPECT_EQ(Listed(ARSENAL).id, ARSENAL);
  EXPECT_EQ(Listed(PANZERS).id, 0);
}

TEST_F(BattleMissionsTest, GoalsLieWithinAShortMarchOfWhereNewcomersBegin) {
  constexpr float GATE = 110;  // where the guards stand
  const std::pair<const Unit&, int64_t> cases[] = {
      {FindUnit(VILLAGERS, Kind::VILLAGE), 75 * SECOND},
      {FindUnit(VILLAGERS, Kind::RESOURCE_DISTRICT), 3 * MINUTE},
      {FindUnit(RAIDERS, Kind::PORT), 3 * MINUTE},
      {FindUnit(RAIDERS, Kind::CITY), 3 * MINUTE},
  };
  for (const auto& [centre, longest] : cases) {
    Unit& troop = Put(Kind::RIFLEMEN, EastOf(Capital().Place(), -120));
    const int64_t start = battle.Elapsed();
    me.Send<MoveFindPathReq>({.id = troop.Id(), .despos = centre.Place()});
    // PassUntil gives up after ten minutes, so a troop that can't get there fails here and on the
    // time below instead of hanging the test.
    EXPECT_TRUE(PassUntil([&] { return IsWithin(troop.Place(), centre.Place(), GATE); })) << centre.kind.id;
    EXPECT_LT(battle.Elapsed() - start, longest) << centre.kind.id;
  }
}

TEST_F(BattleMissionsTest, TheNearestDistrictOfEachStartYieldsWhatTanksAreMadeOf) {
  const auto& sites = battle.ground.Sites();
  for (const Site& start : sites | std::views::filter(&Site::isStart)) {
    const Site& district = *std::ranges::min_element(sites, {}, [&](const Site& site) {
      // Pairs compare their first part first, and false sorts before true. So a mine 900 away,
      // (false, 900), beats another site 50 away, (true, 50), and distance only decides among
      // mines.
      return std::pair(site.kind != kx::path::KeyPoint::TYPE_MINE, Distance(site.centre, start.centre));
    });
    EXPECT_TRUE(district.yields.contains(Kind::STEELWORKS) || district.yields.contains(Kind::OIL_WELL))
        << start.name.Stored();
  }
}

// Own kills here are 30 + 4 = 34. The 500 belong to another battle and don't count. For the gang's
// tanks the friend's 7 join his 4 to make 11, while the rival's 9 stay out.
TEST_F(BattleMissionsTest, TargetsCountWhatTheyName) {
  Client ally(battle, NewRole("Bea")), rival(battle, NewRole("Cy"));
  SetRelation(battle, me.commander.id, ally.commander.id, Relation::Friend);
  Did(Deed::KillArmy, 30, Kind::RIFLEMEN);
  Did(Deed::KillArmy, 4, Kind::STUART);
  Count(world, me.commander.role, Deed::KillArmy, {500, Kind::RIFLEMEN, battle.id + 1});
  Count(world, ally.commander.role, Deed::KillArmy, {7, Kind::STUART, battle.id});
  Count(world, rival.commander.role, Deed::KillArmy, {9, Kind::STUART, battle.id});
  // Just over two minutes, for ProtectDistrict, which expects 2.
  Pass(121);

  const std::tuple<Deed, int32_t, int32_t, int32_t> cases[] = {
      {Deed::KillArmy, 99, 0, 34},
      {Deed::KillWeaponId, Kind::STUART, 99, 4},
      {Deed::KillArmyType, eArmyType::Infantry, 99, 30},
      {Deed::GangKillArmy, Kind::STUART, 99, 11},
      {Deed::GangHaveSpecifyBuild, Kind::BARRACKS, 99, 2},
      {Deed::MissionCityNum, 99, 0, 1},
      {Deed::HaveLevelBuild, Kind::CITY, 2, 0},
      {Deed::ProtectDistrict, 1, 30, 2},
  };
  for (const auto& [kind, first, second, expected] : cases) {
    // One row is rewritten for each case while the counts stay. The targets of 99 lie far above
    // the counts, so such a case can't finish the mission, which would then stay finished for the
    // next.
    Replace({.id = TOWER,
             .misType = 2,
             .tOne = static_cast<int32_t>(kind),
             .tOnePOne = first,
             .tOnePTwo = second,
             .battleId = GANNET_STRAIT,
             .isGoal = 2});
    EXPECT_EQ(Listed(TOWER).progress1, expected) << static_cast<int32_t>(kind);
  }
}

TEST_F(BattleMissionsTest, NewcomersArePaidAtOnceWhereNoButtonSubmits) {
  Capital().SetLevel(2);
  // Nothing was submitted and no time has passed: asking for the list is enough to find the
  // mission already paid. The request to submit a training is refused, as this battlefield isn't
  // set up as one.
  EXPECT_EQ(Listed(CITY_LEVEL).state, MISSION_SUBMITTED);
  me.Send<LogicSubmitNoobMissionReq>({});
  EXPECT_EQ(me.Complaint(), NoSuchMission);
}

TEST_F(BattleMissionsTest, WhatABuildingOfTheCapitalBringsDoesntLieInACapturedCityThatHasOneToo) {
  HandOver(FindUnit(RAIDERS, Kind::CITY), me.commander.id);
  const int32_t steel = AmountHeld(Capital(), Good::STEEL);
  // The tower's home is the capital, and that decides where the reward goes, although he owns a
  // second city by now. The steel is read beforehand to show the gain of 800 there.
  battle.Place({.owner = me.commander.id,
                .kind = Kind::GUN_TOWER,
                .place = EastOf(Capital().Place(), 60),
                .home = Capital().Id().instance});
  ASSERT_EQ(Submit(TOWER).retCode, Success);
  EXPECT_EQ(AmountHeld(Capital(), Good::STEEL), steel + 800);
}

TEST_F(BattleMissionsTest, ATrainingEndsWhenAllItsMissionsAreSubmitted) {
  // This switch turns the battlefield into a training. Without it the same request is answered
  // with NoSuchMission, as in the test before the last.
  world.tables.GetConfig<kx::path::TBattlefield>().GetToEdit(GANNET_STRAIT)->missiongoalisOpen = 1;
  Capital().SetLevel(2);
  Pass(1);
  EXPECT_EQ(me.Last<LogicNoobMissionNumRep>().targetNum, 1);
  me.Send<LogicSubmitNoobMissionReq>({});
  EXPECT_EQ(me.Complaint(), MissionUnfinished);

  Did(Deed::UsePolicy, 1, 2001);
  Did(Deed::MakeArmament, 12, Kind::STUART);
  // Read after the deeds are counted, so the gain of 1000 is due to the request alone. That
  // request also ends the battle, with no time passing.
  const int32_t money = AmountHeld(Capital(), Good::MONEY);
  me.Send<LogicSubmitNoobMissionReq>({});
  EXPECT_EQ(AmountHeld(Capital(), Good::MONEY), money + 1000);
  EXPECT_TRUE(battle.IsOver());
}

TEST_F(BattleMissionsTest, NoneIsDoneFromTheStartOrAsksForWhatItsBattlefieldCannotMake) {
  for (const LogicMissionData& mission : Sync().curMissionList)
    EXPECT_EQ(mission.state, MISSION_UNFINISHED) << mission.id;
  for (const Mission& row : world.tables._configMission) {
    // Rows without a battlefield are skipped before their id serves as the key of the lookup
    // below. Of the rest, only goals to train troops name a kind that must be on a production
    // list.
    if (row.battleId == 0 || row.isTutorial || Deed{row.tOne} != Deed::TrainArmy) continue;
    const auto& battlefield = world.tables._configBattles.battlefieldMap.At(row.battleId);
    EXPECT_TRUE(battlefield.armyProduceList.Contains(row.tOnePOne) ||
                battlefield.navyProduceList.Contains(row.tOnePOne))
        << row.id;
    EXPECT_GT(UsableLevel(world, me.commander.role, kx::CardKind::Tech, row.tOnePOne), 0)
        << row.id << " needs a blueprint that a new role doesn't have";
  }
}

}  // namespace
}  // namespace server
