/*
 * Checks what a client is told about the battle: the units in its view, fights, relations, alarms,
 * and the lists and detail windows it asks for. Most tests change the battle through server
 * functions, then read either a message that was pushed to the client or the answer to a request.
 * The two can differ in content and time, so some tests compare them with each other or with the
 * unit itself. Where something runs down or happens over time, Pass moves the clock between the
 * two readings.
 */
#include "config/kinds.hpp"
#include "protocol/ls/buff.hpp"
#include "protocol/ls/gametest.hpp"
#include "protocol/ls/globallist.hpp"
#include "protocol/ls/relation.hpp"
#include "protocol/ls/view.hpp"
#include "server/battle/commanders/buffs.hpp"
#include "server/battle/commanders/officers.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/troops/carrying.hpp"
#include "server/battle/work/processes.hpp"
#include "server/lobby/pushes.hpp"
#include "tests/server/battle/field.hpp"

namespace server {
namespace {

using namespace kx::ls::protocol::buff;
using namespace kx::ls::protocol::gametest;
using namespace kx::ls::protocol::globallist;
using namespace kx::ls::protocol::relation;
using namespace kx::ls::protocol::role;
using namespace kx::ls::protocol::view;

using ReportsTest = FieldTest;

TEST_F(ReportsTest, AViewBringsItsUnitsWithTheirFights) {
  const auto look = [&](const Vector2D& place) {
    return me.Ask<ChangeViewSet, ChangeViewRes>({.view = {.bottomLeft = place, .viewSize = {10, 10}}});
  };
  EXPECT_FALSE(look(Capital().Place()).leaveList.Contains(Capital().Id()));
  // The view is still at the capital, so the fight at At(0) must bring no attack results until the
  // client looks there.
  const Unit &tanks = Put(Kind::STUART, At(0)), &enemy = Put(Kind::LORRY, At(30), Side::Enemy, 900);
  Pass(5);
  EXPECT_TRUE(me.Take<MapAttackResult>().empty());
  const auto view = look(At(0));
  EXPECT_TRUE(view.leaveList.Contains(Capital().Id()));
  ASSERT_EQ(2, view.enterList.Size());
  // The fight began before the units came into view, so the view itself has to name attacker and
  // defender.
  EXPECT_EQ(tanks.Id(), view.fightObjList.First().attackerId);
  EXPECT_EQ(enemy.Id(), view.fightObjList.First().defenderId);

  // Clients drop what is not newer, and here the clock stands still.
  Pass(3);
  const int64_t hitTime = me.Last<MapAttackResult>().time;
  EXPECT_GE(hitTime, view.enterList.First().lastUpdateTime);
  me.Send<StopAttack>({tanks.Id()});
  EXPECT_GT(me.Told(tanks).lastUpdateTime, hitTime);
}

TEST_F(ReportsTest, APortFacesItsWater) {
  const EnterAttr& port = FindUnit(RAIDERS, Kind::PORT).Describe();
  // Takes a point one and a half lengths of the orientation in front of the port. At (10, 20)
  // facing (0, 1) that is (10, 21.5), which must be water.
  const Vector2D ahead = {port.curpos.x + port.orientation.x * 1.5f, port.curpos.y + port.orientation.y * 1.5f};
  EXPECT_TRUE(TerrainType::IsWater(battle.ground.TerrainAt(ahead)));
}

TEST_F(ReportsTest, RelationsAreToldAsTheyChangeAndOnEntry) {
  // The role has no client yet when the relation changes. The commander who is present hears of
  // the change, and the newcomer gets the whole list on entry.
  Role& role = NewRole("Bo");
  SetRelation(battle, me.commander.id, role.id, Relation::Friend);
  EXPECT_THAT(me.Last<RelationChange>().addfriends, testing::ElementsAre(role.id));
  Client other(battle, role);
  EXPECT_THAT(other.Last<SynRelationship>().friends, testing::ElementsAre(me.commander.id));
  EXPECT_EQ(me.commander.id, other.Last<SynTerritoryInfo>().ters.At(Capital().territory));

  Surrender(other.commander);
  EXPECT_THAT(me.Last<RelationChange>().addsurrenders, testing::ElementsAre(role.id));
  // The two were friends until the surrender, which opens his capital to attack.
  EXPECT_TRUE(MayAttack(Put(Kind::STUART, At(0)), *other.commander.Capital()));
}

TEST_F(ReportsTest, ACommanderHearsOfAttacksAndLossesWhereverHeLooks) {
  const auto& pushes = me.commander.role.State<Pushes>().kept;
  // The view is never moved here: the alarm must come as a kept push and name the capital's place.
  Put(Kind::STUART, EastOf(Capital().Place(), 80), Side::Enemy);
  EXPECT_TRUE(PassUntil([&] { return !pushes.IsEmpty(); }));
  EXPECT_EQ(PushMsgType::BuildUnderAttack, static_cast<PushMsgType>(pushes.Last().type));
  EXPECT_EQ(0, Distance(Capital().Place(), pushes.Last().place));

  Unit& village = FindUnit(VILLAGERS, Kind::VILLAGE);
  HandOver(village, me.commander.id);
  // Losing the village puts CityLose last in the list, so an alarm found last further down must be
  // a new one.
  HandOver(village, RAIDERS);
  EXPECT_EQ(PushMsgType::CityLose, static_cast<PushMsgType>(pushes.Last().type));

  const Client other(battle, NewRole("Bo"));
  HandOver(village, other.commander.id);
  // Gives the other owner an alarm for this village just before it changes hands. The next hit
  // must still alarm the new owner, so an earlier alarm may not silence one for somebody else.
  UnitHit(Put(Kind::STUART, At(0)), village, 3);
  HandOver(village, me.commander.id);
  UnitHit(Put(Kind::STUART, At(50), Side::Enemy), village, 3);
  EXPECT_EQ(PushMsgType::BuildUnderAttack, static_cast<PushMsgType>(pushes.Last().type)) << "though Bo had an alarm";
}

TEST_F(ReportsTest, DetailsHoldTheRecordsOfTheirType) {
  Unit &plane = Put(Kind::DAKOTA, At(0)), &troop = Put(Kind::RIFLEMEN, At(0), Side::Own, 150);
  const auto details = [&](const Unit& unit) { return me.Ask<CLMapObjInfoReq, LCMapObjInfoRes>({unit.Id()}); };
  // The whole troop's attack is shown, 150 men at 4 each, which makes 600, while the food below is
  // shown per man.
  EXPECT_EQ(150 * 4, details(troop).attackInfo.curInfantryAttack);
  const auto attrs = me.Ask<ShortcutInfoReq, ShortcutInfoRes>({troop.Id()}).attrs;
  EXPECT_EQ("24.00", std::ranges::find(attrs, PostBoy::Food, &PostBoy::key)->value3.Stored());
  EXPECT_EQ("", std::ranges::find(attrs, PostBoy::Fuel, &PostBoy::key)->value3.Stored());
  TakeIn(plane, troop);
  // The men inside are listed by kind under the plane that carries them.
  EXPECT_EQ(150, details(plane).armedForces.First().carrierInfo.At(Kind::RIFLEMEN));

  const auto city = details(Capital());
  EXPECT_EQ(3, city.type);
  EXPECT_TRUE(city.centerBuildingInfo.First().isCapital && city.centerBuildingInfo.First().hasStorageInfo);
  EXPECT_EQ("Ada", city.commonBuildingInfo.First().attributionName.Stored());
  EXPECT_GT(details(*AnnexesOf(Capital()).back()).resBuildingInfo.First().product, 0);
  Capital().SetLevel(3);
  EXPECT_EQ(1700, details(Capital()).commonBuildingInfo.First().maxDurability);  // as the upgrade window promises

  Client rival(battle, NewRole("Bo"));
  // Details of a rival's capital can be asked for, but his stock stays hidden.
  EXPECT_TRUE(details(*rival.commander.Capital()).centerBuildingInfo.First().storage.IsEmpty());
}

TEST_F(ReportsTest, CityListsShowDistrictsAndWhatTheyDo) {
  Unit &village = FindUnit(VILLAGERS, Kind::VILLAGE), &arsenal = FindUnit(me.commander.id, Kind::ARSENAL);
  // Beaten before it is handed over, so that the list of his own centres has one that was
  // destroyed.
  Beat(village, nullptr);
  HandOver(village, me.commander.id);
  StartProcess(arsenal, {.kind = MapObjState::Leveluping, .duration = 90'000});
  const auto centres = me.Ask<CityListAreaReq, CityListAreaRes>({}).areas.First().centers;
  ASSERT_EQ(2, centres.Size());
  EXPECT_TRUE(centres[0].isCapital);
  EXPECT_EQ(BuildState::WasDestroyed, centres[1].buildState.state);
  const auto annex = me.Ask<CityListAnnexeReq, CityListAnnexeRes>({Capital().Id()}).builds.First();
  EXPECT_EQ(BuildState::LevelUping, annex.buildState.state);
  // The process runs for 90'000 milliseconds and the list shows seconds.
  EXPECT_EQ(90, annex.buildState.show.value1);
  const auto queues = me.Ask<BuildCityListReq, BuildCityListRep>({}).citys.First().centers;
  // The upgrade of the arsenal takes up building work and leaves one place idle, while no weapons
  // are on order and both places of that queue are free.
  EXPECT_EQ(1, queues[0].buildQueue.idleNum);
  EXPECT_EQ(2, queues[0].armamentQueue.idleNum);
  EXPECT_EQ(0, queues[0].armyQueue.state);
  EXPECT_NE(0, queues[1].armyQueue.state);
}

TEST_F(ReportsTest, TroopsAreListedByTheirGroups) {
  Unit &troop = Put(Kind::RIFLEMEN, At(0)), &plane = Put(Kind::DAKOTA, At(90));
  const auto group = [&](int32_t id) {
    return me.Ask<ArmyListGroupArmyListReq, ArmyListGroupArmyListRes>({id}).armies;
  };
  // Groups run from 0 to 5, so 6 is the first id that is refused.
  EXPECT_EQ(NotPossible, (me.Ask<ArmyListArmyToGroupReq, ArmyListArmyToGroupRes>({troop.Id(), 6}).retCode));
  me.Send<ArmyListArmyToGroupReq>({troop.Id(), 3});
  const auto groups = me.Ask<ArmyListGroupListReq, ArmyListGroupListRes>({}).groups;
  ASSERT_EQ(6, groups.Size());
  EXPECT_EQ(1, groups[3].armynum);
  // A troop that was put into no group is found in group 0, and -1 lists the troops of all groups.
  EXPECT_EQ(plane.Id(), group(0).First().id);
  EXPECT_EQ(2, group(-1).Size());
  TakeIn(plane, troop);
  EXPECT_EQ(ArmyShowInfo::BeLoading, group(3).First().armyState.show.type);
  // A carried troop is shown where its carrier is. The plane stands apart from the troop's old
  // place, so a stale position would be noticed.
  EXPECT_EQ(plane.Place().x, group(3).First().pos.x);
}

TEST_F(ReportsTest, BookmarksAreAddedChangedAndDeleted) {
  const auto add = [&](bool isGangMark) {
    return me.Ask<PointMarkAddReq, PointMarkAddRes>({isGangMark, "Ford", 3, At(5)});
  };
  EXPECT_EQ(NoAlliance, add(true).retCode);
  const int32_t id = add(false).id;
  // Together with the first mark this makes 20, which is the limit; the next one is refused.
  for (int i = 1; i < 20; ++i) add(false);
  EXPECT_EQ(TooManyMarks, add(false).retCode);
  // The change carries no place, so the mark must keep the one it was added with.
  me.Send<PointMarkReviseReq>({id, false, "Bridge", PointMark::Hostile, "mined"});
  const PointMark mark = me.Ask<PointMarkReq, PointMarkRes>({}).marks.First();
  EXPECT_EQ("Bridge", mark.name.Stored());
  EXPECT_EQ(At(5).x, mark.pos.x);
  EXPECT_FALSE(mark.isGangMark);
  // The same id is deleted twice, and the second time it must be unknown.
  for (const Code code : {Success, NoSuchThing}) {
    EXPECT_EQ(code, (me.Ask<PointMarkDeleteReq, PointMarkDeleteRes>({id, false}).retCode));
  }
}

TEST_F(ReportsTest, ACommandersBuffCountsDownAndHoldsForHisTroops) {
  const Unit& troop = Put(Kind::RIFLEMEN, At(0));
  AddBuff(me.commander, SILENCE, 30);
  EXPECT_EQ(30, me.Last<RoleBuffActive>().buff.lifetime);
  EXPECT_FALSE(me.Told(troop).objAttr.CanAttack());
  // The lifetime is what is left and not the full length: 30 - 10 = 20. After 21 more seconds the
  // buff is one second past its end, and the troops may attack again.
  Pass(10);
  EXPECT_EQ(20, (me.Ask<RoleBuffListReq, RoleBuffList>({}).nbuffs.First().lifetime));
  Pass(21);
  EXPECT_TRUE((me.Ask<RoleBuffListReq, RoleBuffList>({}).nbuffs.IsEmpty()));
  EXPECT_TRUE(me.Told(troop).objAttr.CanAttack());
}

TEST_F(ReportsTest, OnlyFiveOfHisOwnOfficersComeAlong) {
  me.commander.role.level = 9;  // which brings all but the sixth
  const auto adjust = [&](kxio::List<int32_t> ids) {
    return me.Ask<SaveAdjustBattleReq, SaveAdjustBattleRep>({battle.id, ids}).retCode;
  };
  EXPECT_EQ(NoSuchOfficer, adjust({6}));
  // Six officers he does have, so the refusal is about their number.
  EXPECT_EQ(TooManyOfficers, adjust({1, 2, 3, 4, 5, 7}));
  // The refusals before it started no waiting time. This success does, so the next change comes
  // too soon and officer 2 stays in service.
  EXPECT_EQ(Success, adjust({2}));
  EXPECT_EQ(TooSoon, adjust({1}));
  const auto serving = me.Ask<AdjustBattleReq, AdjustBattleRep>({}).adjust;
  EXPECT_TRUE(serving.Size() == 1 && serving.Contains(2));
}

TEST_F(ReportsTest, TestersPutTroopsOfAnySideWhereTheyLook) {
  const auto say = [&](const char* line) { return me.Ask<TestCommand, TestCommandRes>({line}).content.Stored(); };
  // Takes out what was told before, so that the units read below come from the command.
  me.Take<MoveToEnter>();
  EXPECT_EQ("7 placed", say("troops 5408 7 rival 3"));
  const auto placed = me.Last<MoveToEnter>().enterList;
  ASSERT_EQ(7, placed.Size());
  EXPECT_EQ(3, placed.Last().curNum);
  // The owner of the placed troops was no enemy before, so the client must also be told of the new
  // relation, or it could not tell whose side they are on.
  EXPECT_TRUE(me.Last<RelationChange>().addenemies.Contains(placed.Last().id.owner));
  // An unknown side is answered with the usage line, and an unknown kind with a message of its
  // own.
  EXPECT_THAT(say("troops 5408 7 ours"), testing::StartsWith("troops WEAPON"));
  EXPECT_EQ("there is no such weapon", say("troops 1"));
}

}  // namespace
}  // namespace server
