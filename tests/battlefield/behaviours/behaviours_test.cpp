/*
 * Puts units and buildings into a running battle and checks how they react to what the server
 * tells: marching, turning and firing, digging in, dying, spawning, being tapped, building,
 * falling to ruin. A fixture test enters records, changes them by a pushed broadcast or through
 * Change and ChangeState, and lets time run with Pass or Frame. It then reads the outcome off the
 * actor's place, its presenter or the parts it shows. Many steps start from the place, facing or
 * zoom the step before left behind, so their order matters. The first test stands apart: it needs
 * only a bare World.
 */
#include "battlefield/behaviours/ActorConfig.hpp"

#include "battlefield/behaviours/BhMove.hpp"
#include "battlefield/behaviours/BhPick.hpp"
#include "battlefield/command/Selector.hpp"
#include "battlefield/overhead/PanelActorHead.hpp"
#include "battlefield/presenters/Corpse.hpp"
#include "battlefield/presenters/Presenter.hpp"
#include "battlefield/session/DiplomacyManager.hpp"
#include "tests/battlefield/units.hpp"

namespace kx {
namespace {

namespace wire = client::protocol;
using S = MapObjState;

struct BehavioursTest : UnitsTest {
  // Works only for an actor whose presenter is a stateful one, since the result is dereferenced at
  // once.
  static int32_t LookOf(const Ref<Actor>& actor) { return actor->PresenterAs<StatefulPresenter>()->CurrentState(); }
  static bool HasHead(const Ref<Actor>& actor) {
    // Heads are matched by the very actor they belong to, so the heads of other units on the map
    // don't count.
    return std::ranges::any_of(World::Current().All<PanelActorHead>(),
                               [&](auto& head) { return head->actor() == actor; });
  }
  /// Takes away the effects of this name, and tells how many there were.
  static int TakeEffects(const std::string& name) {
    int count = 0;
    // The loop ends when FindShown finds no more, so a destroyed effect must stop being shown at
    // once. A later call counts only effects that came up since.
    for (; const auto effect = World::Current().FindShown(name + "(Clone)"); ++count) effect->Destroy();
    return count;
  }
};

TEST(ActorConfigTest, GivesEachArmyTypeItsBehavioursInOrder) {
  World world;
  // The names that follow the three common ones, each with the blank that the loop below appends.
  // They are compared as one string, so the order counts: type 1 dies before it moves in the list,
  // type 2 after.
  const std::pair<int32_t, const char*> cases[] = {{1, "BhSpawn BhDie BhMove BhSoldier BhAttack "},
                                                   {2, "BhSpawn BhMove BhDie "},
                                                   {300, "BhSpawn BhStateChangeEffect "},
                                                   {301, "BhGod BhStateChangeEffect "},
                                                   {413, "BhStateChangeEffect BhTurretAttack BhDie "},
                                                   {414, "BhStateChangeEffect "}};
  for (const auto& [armyType, own] : cases) {
    std::string names;
    for (const IActorBehaviour* added : ActorConfig::AddBehavioursByArmyType(*Object::Create("a"), armyType))
      names += TypeName(typeid(*added)) + " ";
    EXPECT_EQ(names, std::string("BhPick BhScout BhSymbol ") + own);
  }
}

TEST_F(BehavioursTest, ATroopMarchesAlongItsWayPointsAndGlidesToWhereTheServerStopsIt) {
  const auto tank = Enter(Record(me, Kind::SHERMAN, {}));
  // The behaviour is there from the start but disabled until a path arrives, and it is disabled
  // again once the troop has stopped.
  const auto move = tank->GetObject().Get<BhMove>();
  EXPECT_FALSE(move->IsEnabled());
  // Two legs, 60 up and then 90 to the right. At 30 a second the troop is halfway up the first leg
  // after 1 second, and 30 along the second after 3.
  Push<wire::MoveBroadcast>({.id = tank->Id(), .curPos = At({}), .toList = {At({0, 60}), At({90, 60})}});
  Pass(1);
  EXPECT_NEAR(PlaceOf(tank).y, 30, 2.5);
  EXPECT_EQ(LookOf(tank), S::MOVE);
  Pass(2);
  // Applies the record again in the middle of the march. The troop must neither start the path
  // over nor turn back: it still heads for way point 1, the end of the second leg.
  tank->ApplyChange();
  Frame(2);
  EXPECT_EQ(move->NextWayPointInx(), 1u) << "the same path goes on";
  EXPECT_GT(tank->GetObject().Forward().x, 0.95);

  // The stop lies off the path, some 50 away. Half a second later the troop is on its way there
  // but has not arrived, so it neither jumps nor stays; after 1.2 seconds it stands exactly there.
  Push<wire::MoveStopBroadcast>({.id = tank->Id(), .curpos = At({80, 80})});
  Pass(0.5f);
  EXPECT_THAT(PlaceOf(tank).y, testing::AllOf(testing::Gt(60), testing::Lt(75)));
  Pass(0.7f);
  EXPECT_LT((PlaceOf(tank) - Vec2{80, 80}).Length(), 0.01);
  EXPECT_EQ(LookOf(tank), S::IDLE);
  EXPECT_FALSE(move->IsEnabled());

  Push<wire::MoveBroadcast>({.id = tank->Id(), .toList = {At({120, 80})}});
  Pass(3);
  const Vec2 end = PlaceOf(tank);
  // The troop may halt up to 8 short of its goal. A stop only 7 away is within that slack, so the
  // model must not move at all, hence the exact comparison below.
  Push<wire::MoveStopBroadcast>({.id = tank->Id(), .curpos = At(end + Vec2{7, 0})});
  Pass(1);
  EXPECT_LT((end - Vec2{120, 80}).Length(), 8);
  EXPECT_EQ(PlaceOf(tank), end);

  Push<wire::MoveBroadcast>({.id = tank->Id(), .toList = {At({140, 80})}});
  Pass(3);
  // Now the stop is about 40 behind a troop that already stands. That is more than the slack, so
  // it has to glide back although its march is over.
  Push<wire::MoveStopBroadcast>({.id = tank->Id(), .curpos = At({100, 80})});
  Pass(1.1f);
  EXPECT_LT((PlaceOf(tank) - Vec2{100, 80}).Length(), 0.01) << "it had reached its last way point long before";

  // From {100, 80} it is 20 to go, 4 seconds at speed 5. Halting 8 short, as a fast troop may,
  // would miss the 1.5 allowed after 4.2 seconds.
  Change(tank, [](EnterAttr& attr) { attr.objAttr.speed = 5; });
  Push<wire::MoveBroadcast>({.id = tank->Id(), .toList = {At({100, 100})}});
  Pass(4.2f);
  EXPECT_LT((PlaceOf(tank) - Vec2{100, 100}).Length(), 1.5f) << "a slow one doesn't wait farther off";
}

TEST_F(BehavioursTest, ATroopTurnsToItsTargetBeforeItFires) {
  const auto tank = Enter(Record(me, Kind::SHERMAN, {})), foe = Enter(Record(FOE, Kind::SHERMAN, {0, -40}));
  // The foe lies straight behind the tank. After 2 seconds it has turned 90 of the 180 degrees, so
  // its forward z is near 0, and it shows the moving look meanwhile. The whole turn takes 4
  // seconds, so it fires by 5.2.
  Attack(tank, foe->Id(), {0, -40});
  Pass(2);
  EXPECT_NEAR(tank->TransformForward().z, 0, 0.1) << "45 degrees a second";
  EXPECT_EQ(LookOf(tank), S::MOVE);
  Pass(3.2f);
  EXPECT_EQ(LookOf(tank), S::ATTACK);

  // Only the target's leaving is told, nothing about the attacker, which has to stop firing by
  // itself.
  Push<wire::MoveToLeave>({.leaveList = {foe->Id()}});
  Pass(1.2f);
  EXPECT_EQ(LookOf(tank), S::IDLE) << "its target left in mid-shot";

  // No actor with this id was entered. The tank turns the 90 degrees from the last target in 2 of
  // the 4 seconds, yet doesn't fire.
  Attack(tank, {FOE, 1}, {5000, 0});
  Pass(4);
  EXPECT_NEAR(tank->TransformForward().x, 1, 0.01) << "it faces what is out of view";
  EXPECT_EQ(LookOf(tank), S::IDLE);
  // Without a target id the place alone is enough to fire at. The tank already faces that way, so
  // 1.1 seconds suffice.
  Attack(tank, {}, {30, 0});
  Pass(1.1f);
  EXPECT_EQ(LookOf(tank), S::ATTACK) << "at a place";
}

TEST_F(BehavioursTest, GunsBombardAndTowersFireAtWhatIsOutOfView) {
  const auto gun = Enter(Record(me, Kind::FIELD_GUN, {})), tower = Enter(Record(me, Kind::GUN_TOWER, {50, 0}));
  // The state is a mask in which each state's number is the position of its bit, so two states can
  // hold at once. Unlike the tank, the gun faces its target within 3 frames.
  Push<wire::MapStartAoeAttack>(
      {.attackerId = gun->Id(), .targetPos = At({-900, 0}), .curState = {1 << S::ATTACK | 1 << S::SpecialBehavior2}});
  Frame(3);
  EXPECT_NEAR(gun->TransformForward().x, -1, 0.01);
  Pass(1.1f);
  EXPECT_EQ(LookOf(gun), S::ATTACK);

  // The second round shows that a tower fires again after it has been idle. The same unknown
  // target left the tank above idle.
  for (int again = 0; again < 2; ++again) {
    Attack(tower, {FOE, 1}, {900, 0});
    Pass(1.1f);
    EXPECT_EQ(LookOf(tower), S::ATTACK);
    ChangeState(tower, {S::IDLE});
    EXPECT_EQ(LookOf(tower), S::IDLE);
  }
}

TEST_F(BehavioursTest, InfantryDigsInOnlyWhileItStands) {
  EnterAttr record = Record(FOE, Kind::RIFLEMEN, {});
  // The men are dug in before anybody sees them, so the wall has to come from the record they
  // enter with and not from a change of state.
  record.objAttr.curState.value = 1 << S::SpecialBehavior1;
  const auto men = Enter(record);
  Enter(Record(me, Kind::SHERMAN, {30, 0}));
  Scout();
  EXPECT_TRUE(ShownPart(men, "wall")) << "also when it is seen only later";
  // The same men swap models with their state: the building stands for the troop while they dig
  // in, and the troop returns as soon as they move.
  ChangeState(men, {S::Executing, S::SpecialBehavior1});
  EXPECT_TRUE(ShownPart(men, "building") && !ShownPart(men, "troop"));
  ChangeState(men, {S::Executing, S::MOVE});
  EXPECT_TRUE(!ShownPart(men, "building") && ShownPart(men, "troop"));
}

TEST_F(BehavioursTest, TheDeadLeaveAWreckForFiveSecondsUnlessTheyComeBack) {
  // Kept to enter the same id once more after its death.
  const EnterAttr record = Record(me, Kind::SHERMAN, {});
  auto tank = Enter(record);
  EXPECT_TRUE(HasHead(tank));
  ChangeState(tank, {S::DEAD});
  Pass(2);
  // Death is told twice, first by the state and 2 seconds later by the number of units. There must
  // still be only one wreck.
  Change(tank, [](EnterAttr& attr) { attr.curNum = 0; });
  EXPECT_EQ(tank->GetObject().AllBelow<Corpse>().size(), 1u);
  EXPECT_FALSE(HasHead(tank));

  // The record comes back 2 seconds after the death. Six more seconds go well past the fifth, so
  // the pending removal must have been called off, and the actor must be the same object as
  // before.
  Enter(record);
  Pass(6);
  ASSERT_EQ(Find(record.id), tank);
  EXPECT_TRUE(HasHead(tank));
  EXPECT_TRUE(tank->CurrentPresenter()->GetObject().Get<MeshRenderer>()->IsEnabled());

  ChangeState(tank, {S::DEAD});
  // 4.8 seconds are just short of the five, and 0.4 more make 5.2, so the two checks enclose the
  // moment of removal.
  Pass(4.8f);
  EXPECT_TRUE(Find(record.id));
  Pass(0.4f);
  EXPECT_FALSE(Find(record.id));

  // Nobody sees this one die, so it goes at once and no wreck is waited for.
  const auto unseen = Enter(Record(FOE, Kind::SHERMAN, {}));
  const MapObjId id = unseen->Id();
  ChangeState(unseen, {S::DEAD});
  EXPECT_FALSE(Find(id));
}

TEST_F(BehavioursTest, ASpawningTroopIsAGhostWithEveryModelItGets) {
  EnterAttr record = Record(me, Kind::SHERMAN, {});
  record.objAttr.extState = ActorExtendState::Spawn;
  const auto tank = Enter(record);
  EXPECT_EQ(PaintOf(tank).shader, Shader::TroopTransparent);
  // Another weapon type brings another model, which has to be made a ghost as well.
  Change(tank, [](EnterAttr& attr) { attr.objAttr.weaType = Kind::TIGER; });
  EXPECT_EQ(PaintOf(tank).shader, Shader::TroopTransparent);
  // A model handed on must lose its ghostly paint, or a finished troop would look like a spawning
  // one.
  EXPECT_EQ(PaintOf(Enter(Record(me, Kind::SHERMAN, {}))).shader, Shader::Troop)
      << "its first model, with the next owner";

  // Selected while still a ghost: when the spawning ends, the paint must become the outline of a
  // selected troop and not the plain one.
  tank->SetIsSelected(true);
  tank->SetIsSpawn(false);
  Frame();
  EXPECT_EQ(PaintOf(tank).shader, Shader::TroopOutline);
  EXPECT_EQ(PaintOf(tank).tintColor, (Color{0, 15 / 255.0f, 124 / 255.0f, 1}));
}

TEST_F(BehavioursTest, TapsHitWithinARadiusThatGrowsWithTheDistance) {
  const auto tank = Enter(Record(me, Kind::SHERMAN, {})), house = Enter(Record(me, Kind::BARRACKS, {})),
             city = Enter(Record(me, Kind::CITY, {}));
  // A ray from 100 above straight down, shifted sideways by the given distance from the place
  // where all three actors stand.
  const auto hits = [&](const Ref<Actor>& actor, float off) {
    return actor->GetObject().Get<BhPick>()->HitTest({origin + Vec3{off, 100, 0}, {0, -1, 0}}, 0).has_value();
  };
  // Each pair of offsets encloses the radius: 10 for the tank in layer 0, a little over 17 for the
  // house in layer 1, 30 for the city in layer 3. There, house and tank can't be hit even in their
  // middle.
  EXPECT_TRUE(hits(tank, 9.9f) && !hits(tank, 10.1f));
  Zoom(1);
  EXPECT_TRUE(hits(house, 17.2f) && !hits(house, 17.4f));
  Zoom(3);
  EXPECT_TRUE(hits(city, 29.9f) && !hits(city, 30.1f));
  EXPECT_FALSE(hits(house, 0) || hits(tank, 0));

  Zoom(0);
  // Copied before the troop leaves, so that the same id can enter again. The selection has to
  // survive the time without an actor.
  const EnterAttr record = tank->Attr();
  Selector::Instance()->SetSingleSelection(PickInfo::Of(*tank));
  Push<wire::MoveToLeave>({.leaveList = {record.id}});
  EXPECT_TRUE(ShownPart(Enter(record), "circle")) << "it comes back selected";
}

TEST_F(BehavioursTest, ABuildingShowsItsWorkAndCelebratesOnlyWhatWasFinished) {
  using enum Presenter::StateModelType;
  const auto house = Enter(Record(me, Kind::BARRACKS, {}));
  // Asks for the presenter anew each time, so the answer fits the current zoom.
  const auto model = [&] { return house->PresenterAs<Presenter>()->GetModel(); };
  EXPECT_FALSE(HasHead(house));
  ChangeState(house, {S::Buiding});
  EXPECT_EQ(model(), Construction);
  EXPECT_TRUE(HasHead(house));
  ChangeState(house, {S::IDLE});
  EXPECT_EQ(TakeEffects("ChengShi_shengji"), 1);

  // A level-up that ends at level 1 has changed nothing and gives 0 effects; one that ends at
  // level 2 was finished and gives 1.
  for (const int32_t level : {1, 2}) {
    ChangeState(house, {S::Leveluping});
    Change(house, [&](EnterAttr& attr) { attr.objAttr.curState.value = 1, attr.level = level; });
    EXPECT_EQ(TakeEffects("ChengShi_shengji"), level - 1);
    EXPECT_EQ(model(), Normal);
  }

  ChangeState(house, {S::RUIN});
  // Also clears the explosion away, so that the last count finds only a new one. Zooming out and
  // back shows the ruin again but must not blow it up again.
  EXPECT_EQ(TakeEffects("BUD_boom_m"), 1);
  Zoom(2);
  EXPECT_EQ(model(), Normal);
  Zoom(1);
  EXPECT_EQ(model(), SubBuildRuin);
  EXPECT_EQ(TakeEffects("BUD_boom_m"), 0);
}

TEST_F(BehavioursTest, ARuinRaisesItsFlagWhenItsLastBuildingHasFallen) {
  // This house is 149 from the village and has the same owner, so while it stands the village
  // can't be captured.
  const auto village = Enter(Record(FOE, Kind::VILLAGE, {})), house = Enter(Record(FOE, Kind::BARRACKS, {149, 0}));
  // Neither this house, 150 away, nor the stranger's close by may hold up the capture. Both stay
  // standing to the end.
  Enter(Record(FOE, Kind::BARRACKS, {-150, 0}));
  Enter(Record(STRANGER, Kind::BARRACKS, {0, 70}));
  ChangeState(village, {S::RUIN});
  Pass(2);
  EXPECT_FALSE(ShownPart(village, "zhanling") || Actor::CanActorBeCaptured(village));
  // Only the house changes. The village gets no message and has to notice by itself within 1.1
  // seconds.
  Change(house, [](EnterAttr& attr) { attr.objAttr.sumHp = 0; });
  Pass(1.1f);
  EXPECT_TRUE(ShownPart(village, "zhanling") && Actor::CanActorBeCaptured(village));
  // A tap 60 beside the ruin's middle must not hit it, flag or no flag.
  EXPECT_FALSE(Presenter::Pick({origin + Vec3{60, 200, 0}, {0, -1, 0}}));
  Picture("ruin");
  Zoom(2);
  EXPECT_TRUE(ShownPart(village, "iconRuin(Clone)"));
  Picture("ruin_far");
  Change(house, [](EnterAttr& attr) { attr.objAttr.sumHp = 50; });
  Pass(1.1f);
  EXPECT_FALSE(ShownPart(village, "iconRuin(Clone)")) << "it can't be captured any more";
  Change(house, [](EnterAttr& attr) { attr.objAttr.sumHp = 0; });
  // Being pacified as well doesn't end the ruin, so the icon stays until the state is idle.
  ChangeState(village, {S::RUIN, S::Pacifying});
  Pass(1.1f);
  EXPECT_TRUE(ShownPart(village, "iconRuin(Clone)"));
  ChangeState(village, {S::IDLE});
  EXPECT_FALSE(ShownPart(village, "iconRuin(Clone)"));
}

TEST_F(BehavioursTest, CitiesShowProtectionAndSurrenderNearAndFar) {
  const auto shielded = Enter(Record(me, Kind::CITY, {-85, 0})), beaten = Enter(Record(BEATEN, Kind::CITY, {85, 0}));
  Change(shielded, [](EnterAttr& attr) { attr.objAttr.nbuffs = {{.buffId = 2, .lifetime = 600}}; });
  EXPECT_TRUE(ShownPart(shielded, "xinshoubaohu_04") && ShownPart(beaten, "whiteFlag(Clone)"));
  Picture("shield");
  // The shield's effect goes within 11 seconds although the protection lasts 600; the far icon
  // below still tells of it.
  Pass(11);
  EXPECT_TRUE(ShownPart(shielded, "root") && !ShownPart(shielded, "xinshoubaohu_04"));

  Zoom(2);
  EXPECT_TRUE(ShownPart(shielded, "iconGod") && ShownPart(beaten, "iconSurrender(Clone)"));
  EXPECT_FALSE(ShownPart(shielded, "icon") || ShownPart(shielded, "root") || ShownPart(beaten, "whiteFlag(Clone)"));
  Picture("shield_far");
  // The buff is still in the list but has no time left, so the plain icon must return.
  Change(shielded, [](EnterAttr& attr) { attr.objAttr.nbuffs = {{.buffId = 2, .lifetime = 0}}; });
  EXPECT_TRUE(ShownPart(shielded, "icon") && !ShownPart(shielded, "iconGod"));
}

}  // namespace
}  // namespace kx
