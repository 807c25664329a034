/*
 * Feeds the battlefield's actors with server messages and checks what becomes of them: state,
 * health, models, allegiance and whether the player sees them. An actor comes in by a record,
 * either through Enter or in a pushed message, and later messages change or remove it. Models and
 * sight follow only after frames have passed, so the tests call Frame, Pass or Scout between a
 * message and what they expect of it. Times and ids matter throughout, since old news is dropped
 * and unknown ids are passed over.
 */
#include "battlefield/actors/ActorManager.hpp"

#include "app/testers/CheatConfig.hpp"
#include "battlefield/command/bar/PanelExecuteQueue.hpp"
#include "battlefield/map/WarFogMask.hpp"
#include "battlefield/session/DiplomacyManager.hpp"
#include "battlefield/session/FrameUpdateManager.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "resources/Localization.hpp"
#include "tests/battlefield/units.hpp"

namespace kx {
namespace {

namespace wire = client::protocol;

struct ActorsTest : UnitsTest {};

// Counts how often an actor's change event calls it.
struct ChangeCounter : Component {
  void Count() { ++count; }
  int count = 0;
};

TEST(ActorKindsTest, ReadsIdsFromTexts) {
  // This first number is 2^60 + 1, which a double cannot hold, so it has to be read as a whole
  // 64-bit number.
  EXPECT_EQ(Actor::TryParseMapObjId("1152921504606846977.5"), (MapObjId{1152921504606846977, 5}));
  EXPECT_EQ(Actor::MapObjIdToString({12, 5}), "12.5");
  // Both numbers are required and nothing may follow them. The last text fails because 4294967296
  // is 2^32, too large for 32 bits.
  for (const char* bad : {"", ".5", "12", "12.", "1.2.3", "1.4294967296"})
    EXPECT_FALSE(Actor::TryParseMapObjId(bad)) << bad;
  EXPECT_EQ(Actor::ArmyTypeToString(Actor::TryParseArmyType("5408.2").value()), "5408.2");
}

TEST_F(ActorsTest, KnowFormationsOwnersAndWhatCanHurtWhat) {
  // The upper bound belongs to the lower level: 200 units are still level 1 and 201 are level 2.
  // No units at all also count as level 1.
  for (const auto& [units, level] : {std::pair{0, 1}, {200, 1}, {201, 2}, {601, 3}, {20'000, 7}})
    EXPECT_EQ(Actor::GetLevelByArmyNum(units, Kind::RIFLEMEN), level) << units;
  EXPECT_EQ(Actor::GetLevelNameByArmyNum(201, Kind::RIFLEMEN), Localization::Get("FORMATION_BATTALION"));
  EXPECT_EQ(Actor::GetLevelNameByArmyNum(1, Kind::SPITFIRE), Localization::Get("FORMATION_COMPANY_AIR"));
  EXPECT_EQ(Actor::GetLevelNameByArmyNum(5, 77), "");
  EXPECT_TRUE(Actor::CanDamageTp(Kind::SHERMAN, Actor::CITY));
  EXPECT_FALSE(Actor::CanDamageTp(Kind::SHERMAN, 207)) << "a submarine";
  EXPECT_FALSE(Actor::CanDamageTp(77, 1));

  // Both ids carry a tag from bit 60 upwards, 3 for the gang and 7 for the camp. The player's gang
  // id is stored with its tag but his camp as a bare 2, so CAMP | 2 matches only with the tag set
  // aside.
  constexpr int64_t GANG = int64_t{3} << 60 | 8, CAMP = int64_t{7} << 60;
  PlayerInfo& player = PlayerManager::Instance()->MainPlayer();
  player._ganId = GANG;
  player._campId = 2;
  EXPECT_TRUE(Actor::IsMyGangMemberId(FRIEND, GANG));
  // The player himself is not counted as a member, and neither is the gang's own id.
  for (const int64_t other : {me, BEATEN, GANG}) EXPECT_FALSE(Actor::IsMyGangMemberId(other, GANG)) << other;
  EXPECT_TRUE(Actor::IsMyCampId(CAMP | 2));
  EXPECT_FALSE(Actor::IsMyCampId(CAMP | 1));
}

TEST_F(ActorsTest, StandWhereTheServerSaysAndTellChangesOnceAFrame) {
  EnterAttr record = Record(me, Kind::SPITFIRE, {10, 20});
  // The orientation need not have length 1: (3, 0) still faces straight along x.
  record.orientation = {3, 0};
  const auto plane = Enter(record);
  EXPECT_LT((plane->GetObject().WorldPosition() - origin - Vec3{10, 50, 20}).Length(), 3);  // it has begun to circle
  EXPECT_NEAR(plane->GetObject().Forward().x, 1, 1e-2);
  EXPECT_EQ(Enter(Record(me, Kind::FLETCHER, {}))->Altitude(), -3);

  const auto counter = Object::Create("counter")->Add<ChangeCounter>();
  plane->OnChanged.Add(counter.Get(), &ChangeCounter::Count);
  // Setting the record the actor already has is no change, so nobody is told.
  plane->SetEnterAttr(plane->Attr());
  Frame(2);
  EXPECT_EQ(counter->count, 0);
  // In bits, 5 is 101 and 6 is 110: setting off swaps the lowest bit for the second, stopping
  // swaps them back, and the third stays untouched.
  plane->SetState(5);
  Push<wire::MoveBroadcast>({.id = plane->Id(), .curPos = At({})});
  EXPECT_EQ(plane->StateValue(), 6);
  Push<wire::MoveStopBroadcast>({.id = plane->Id(), .curpos = At({})});
  EXPECT_EQ(plane->StateValue(), 5);
  Frame(3);
  // Three changes came before the first of these frames and make one call; the other two frames
  // add none.
  EXPECT_EQ(counter->count, 1);
}

TEST_F(ActorsTest, TakeOnlyResultsAndRecordsThatAreNotOlder) {
  EnterAttr record = Record(me, Kind::BARRACKS, {});
  record.objAttr.curState.processes.Add(MapObjState::Leveluping, {.curTime = 1, .totalTime = 60});
  const auto house = Enter(record), tank = Enter(Record(FOE, Kind::SHERMAN, {40, 0}));
  const auto hit = [&](int64_t time, int32_t left, int32_t retCode = 0) {
    Push<wire::MapAttackResult>({.retCode = retCode,
                                 .fightAttrObj = {tank->Id(), At({40, 0}), house->Id(), At({})},
                                 .attackerInfo = {.curNum = 9},
                                 .defenderInfo = {.sumHp = left},
                                 .time = time});
    return house->Hp();
  };
  // The house's record counts as of 10'000, so a result from 9'999 is dropped while one of the
  // same time is taken.
  EXPECT_EQ(hit(9'999, 90), 100);
  EXPECT_EQ(hit(10'000, 80), 80);
  EXPECT_EQ(hit(11'000, 70, 5), 80) << "a failed one";
  EXPECT_EQ(hit(12'999, 60), 60);
  // The process stood at 1 when the time was 10'000. Until 12'999 two full seconds have passed,
  // which makes 3; the started third one does not count.
  EXPECT_EQ(house->Attr().objAttr.curState.processes.At(MapObjState::Leveluping).curTime, 3);
  EXPECT_EQ(tank->Hp(), 9);

  // The same time as the last result, which an attack result would be allowed to have.
  record.lastUpdateTime = 12'999;
  Push<wire::NotifyChange>({.mapObj = record});
  EXPECT_EQ(house->Hp(), 60) << "a notice has to be newer";

  // The list names another id before the house, and that must not keep the house from getting its
  // share.
  Push<wire::MapAoeAttackResult>({.attackerId = tank->Id(),
                                  .attackerInfo = {.curNum = 8},
                                  .defenderInfoList = {{{FOE, 1}, {}}, {house->Id(), {.sumHp = 50}}},
                                  .time = 14'000});
  EXPECT_EQ(house->Hp(), 50);
  EXPECT_EQ(tank->Hp(), 8);
}

TEST_F(ActorsTest, StandMessagesThatMakeNoSense) {
  const MapObjId nobody{FOE, 1};
  Push<wire::MoveBroadcast>({.id = nobody});
  Push<wire::MapStartAttack>({.fightAttrObj = {.attackerId = nobody, .defenderId = nobody}});
  Push<wire::MapStartAoeAttack>({.attackerId = nobody});
  Push<wire::DelMapObject>({.leaveList = {nobody}});
  // There is no kind 77, so no actor comes of the record.
  EXPECT_FALSE(Enter(Record(me, 77, {})));

  const EnterAttr first = Record(me, Kind::SHERMAN, {}), last = Record(me, Kind::SHERMAN, {-9e6f, 9e9f});
  const auto tank = Enter(first);
  EnterAttr unknown = first;
  unknown.objAttr.weaType = 77;
  unknown.lastUpdateTime += 5;
  Push<wire::NotifyChange>({.mapObj = unknown});
  // Three records that test each other: the first is of an actor already here, which has to be
  // kept; the second is newer but of an unknown kind and must not change it; the third lies far
  // out and must still enter.
  Push<wire::MoveToEnter>({.enterList = {first, unknown, last}, .fightObjList = {{.attackerId = nobody}}});
  EXPECT_EQ(Find(first.id), tank);
  EXPECT_EQ(tank->WeaponType(), Kind::SHERMAN);
  EXPECT_TRUE(Find(last.id)) << "the rest of the message counts";

  // Neither an empty way nor one made of NaN and infinity may move the tank.
  for (const List<Vector2D>& path : {List<Vector2D>{}, List<Vector2D>{{NAN, INFINITY}}}) {
    Push<wire::MoveBroadcast>({.id = first.id, .toList = path});
    Pass(0.5f);
    EXPECT_EQ(PlaceOf(tank), Vec2());
  }
  Zoom(2);

  // The same id leaves and enters in one message. The old actor goes, which turns its reference
  // false, and a new one stands under the id.
  Push<wire::ChangeViewRes>({.enterList = {first}, .leaveList = {first.id}});
  Scout();
  EXPECT_FALSE(tank);
  EXPECT_TRUE(Find(first.id)->Exposed());
}

TEST_F(ActorsTest, AreSetUpOverSeveralFramesAndPassTheirModelsOn) {
  Scout();
  const auto manager = ActorManager::Instance();
  wire::MoveToEnter::Data crowd;
  for (float i = 0; i < 70; ++i) crowd.enterList.Add(Record(me, Kind::SHERMAN, {i, 0}));
  Push<wire::MoveToEnter>(crowd);
  // The last tank leaves before any frame has set it up, which takes the 70 waiting down to 69.
  Push<wire::MoveToLeave>({.leaveList = {crowd.enterList.Last().id}});
  Frame();
  EXPECT_EQ(manager->PendingCount(), 69u) << "a frame that destroys sets up nobody";
  Frame();
  // Between 39 and 67 of the 69 still wait, so one frame sets up at least 2 and at most 30.
  EXPECT_THAT(manager->PendingCount(), testing::AllOf(testing::Ge(39u), testing::Le(67u)));
  // The level stays on while actors wait to be set up and goes off once they are done.
  EXPECT_TRUE(FrameUpdateManager::Instance().GetLevelState(UpdaterLevel::level2));
  Scout();
  EXPECT_FALSE(FrameUpdateManager::Instance().GetLevelState(UpdaterLevel::level2));

  const auto tank = Find(crowd.enterList.First().id);
  const auto presenter = tank->CurrentPresenter();
  tank->SetIsSelected(true);
  Push<wire::MoveToLeave>({.leaveList = {tank->Id()}});
  // The presenter is not destroyed with its actor but switched off and handed to the next tank.
  // That one must show neither the selection circle nor the colour of the former owner.
  EXPECT_FALSE(presenter->GetObject().IsActive());
  const auto next = Enter(Record(FRIEND, Kind::SHERMAN, {}));
  EXPECT_EQ(next->CurrentPresenter(), presenter);
  EXPECT_FALSE(ShownPart(next, "circle"));
  EXPECT_GT(PaintOf(next).tintColor.g, PaintOf(next).tintColor.b) << "a friend's is green";
}

TEST_F(ActorsTest, GetTheirModelsFirstWhereTheCameraComesCloser) {
  Zoom(2);
  wire::MoveToEnter::Data crowd;
  // The crowd enters first but stands 3000 away, so by arrival the tank would be the last to get
  // its model.
  for (float i = 0; i < 100; ++i) crowd.enterList.Add(Record(me, Kind::SHERMAN, {3000 + i, 0}));
  Push<wire::MoveToEnter>(crowd);
  const auto tank = Enter(Record(me, Kind::SHERMAN, {}));
  Scout();
  // In layer 2 actors go without models; the move to layer 1 is what calls for them.
  EXPECT_FALSE(tank->CurrentPresenter());
  Eye().StartLayerTween(1);
  Frame(8);
  EXPECT_TRUE(tank->CurrentPresenter());
}

TEST_F(ActorsTest, ABuildingGetsTheModelOfItsLevelAndAPortThatOfItsShore) {
  const auto city = Enter(Record(me, Kind::CITY, {}));
  const auto small = city->CurrentPresenter();
  Change(city, [](EnterAttr& attr) { attr.level = 10; });
  EXPECT_THAT(city->CurrentPresenter()->GetObject().name, testing::StartsWith("city_model_5"));
  // The model that the grown city gave up serves the next city of the lower level.
  EXPECT_EQ(Enter(Record(me, Kind::CITY, {200, 0}))->CurrentPresenter(), small);

  // The sign of the facing picks the model: negative y gives _d, positive y _u, negative x _l and
  // positive x _r.
  for (const auto& [facing, name] :
       {std::pair{Vector2D{0, -9}, "_d"}, {{0, 9}, "_u"}, {{-9, 0}, "_l"}, {{9, 0}, "_r"}}) {
    EnterAttr port = Record(me, Kind::PORT, {});
    port.orientation = facing;
    EXPECT_THAT(Enter(port)->CurrentPresenter()->GetObject().name, testing::HasSubstr(std::string("_model_1") + name));
  }
}

TEST_F(ActorsTest, KeepQueuedOrdersAndFollowTheirOwnerIntoAnAlliance) {
  const auto tank = Enter(Record(me, Kind::SHERMAN, {})), other = Enter(Record(FRIEND, Kind::SHERMAN, {20, 0}));
  auto& queues = ActorManager::Instance()->ExeQueueData();
  // Only ids with at least one order get an entry, so the friend's tank has none. The number sent
  // along becomes the limit of the queue.
  Push<wire::QueryAllEventListRep>(
      {.eventLists = {{tank->Id(), {{.eventType = 2}}}, {other->Id(), {}}}, .eventNum = 5});
  EXPECT_EQ(PanelExecuteQueue::MaxQueueNum, 5);
  EXPECT_TRUE(queues.Contains(tank->Id()));
  EXPECT_FALSE(queues.Contains(other->Id()));
  // An answer without orders removes the entry altogether.
  Push<wire::AddExecuteListRep>({.id = tank->Id()});
  EXPECT_TRUE(queues.IsEmpty());

  // The role is the player's own, so his data and his tanks take up the new gang, while the
  // friend's tank keeps its empty name.
  Push<wire::NotifyRoleGangChange>({.roleId = me, .gangId = 44, .gangName = "Owls"});
  EXPECT_EQ(PlayerManager::Instance()->MainPlayer()._ganId, 44);
  EXPECT_EQ(tank->GangName(), "Owls");
  EXPECT_EQ(other->GangName(), "");
}

TEST_F(ActorsTest, EnemiesAreSeenWithinScoutRangeOrWhenTheyFire) {
  const auto scout = Enter(Record(FRIEND, Kind::SHERMAN, {}));
  // The scout sees up to 100 but not 100 itself: near, at 99, is within its range and edge is just
  // outside.
  const auto near = Enter(Record(FOE, Kind::SHERMAN, {99, 0})), edge = Enter(Record(FOE, Kind::SHERMAN, {0, 100}));
  const auto gun = Enter(Record(FOE, Kind::FIELD_GUN, {-150, 0})),
             village = Enter(Record(STRANGER, Kind::VILLAGE, {0, 300}));
  Scout();
  EXPECT_TRUE(near->CurrentPresenter());
  EXPECT_TRUE(village->CurrentPresenter()) << "places are always shown";
  EXPECT_FALSE(edge->Exposed() || edge->CurrentPresenter() || gun->Exposed());

  // The gun is too far off to be seen and gives itself away only by its fire. A shot that lands 11
  // from the scout does not do it, one at 9 does. The order of the rows matters, because the third
  // relies on the second. Turning on the village hides the gun again, and aiming at the scout
  // itself shows it once more.
  const std::tuple<MapObjId, Vec2, bool> attacks[] = {{{}, {11, 0}, false},
                                                      {{}, {9, 0}, true},
                                                      {{}, {60, 0}, true},  // it stays seen while it goes on firing
                                                      {village->Id(), {0, 300}, false},
                                                      {scout->Id(), {}, true}};
  for (const auto& [target, place, isSeen] : attacks) {
    Attack(gun, target, place);
    Scout();
    EXPECT_EQ(gun->Exposed(), isSeen) << place.x << "," << place.y;
  }

  // Edge stands at 100, so a radius of 120 takes it in. The lamp is scaled by the diameter, 2 *
  // 120 = 240.
  Change(scout, [](EnterAttr& attr) { attr.objAttr.viewRadius = 120; });
  Scout();
  EXPECT_TRUE(edge->CurrentPresenter()) << "an officer widens what it sees";
  EXPECT_EQ(scout->GetObject().Below<FogLamp>()->GetObject().Scale().x, 240) << "and so the lit ground";

  Push<ls::protocol::relation::RelationChange>({.addenemies = {STRANGER}, .remneutralas = {STRANGER}});
  EXPECT_TRUE(near->Exposed()) << "a quarrel with others hides nobody";
  // The scout's owner becomes an enemy, and its sight no longer serves the player: what it alone
  // revealed disappears with the next Scout.
  Push<ls::protocol::relation::RelationChange>({.addenemies = {FRIEND}, .remfriends = {FRIEND}});
  EXPECT_FALSE(scout->Exposed());
  Scout();
  EXPECT_FALSE(near->Exposed() || near->CurrentPresenter() || gun->Exposed());
  CheatConfig::Instance().BOpenAllView = true;
  Scout();
  EXPECT_TRUE(edge->CurrentPresenter());
}

}  // namespace
}  // namespace kx
