/*
 * Puts units on a battlefield, lets frames pass and checks what can be seen and heard of a fight:
 * shots, turret angles, sounds, corpses. Some tests push broadcasts or state changes as a server
 * would, others call the presenter directly. The fixture's helpers then step frames until a
 * condition holds or its game time is used up, and read the result from the effect pool, the shown
 * parts or the audio service. A shot still in flight looks like a new one, so tests that expect no
 * fire wait for the pool to empty first.
 */
#include "base/random.hpp"
#include "battlefield/actors/bearing.hpp"
#include "battlefield/effects/EffectPool.hpp"
#include "battlefield/presenters/Corpse.hpp"
#include "battlefield/presenters/units/ScoutCarPresenter.hpp"
#include "battlefield/presenters/units/SoldierPresenter.hpp"
#include "battlefield/presenters/units/TroopsPresenter.hpp"
#include "battlefield/shots/BombPlane.hpp"
#include "battlefield/shots/BulletPlane.hpp"
#include "battlefield/shots/DropDown.hpp"
#include "config/combat.hpp"
#include "engine/audio/audio.hpp"
#include "engine/audio/source.hpp"
#include "resources/ResourceLoader.hpp"
#include "server/battle/testers/stage.hpp"
#include "tests/battlefield/units.hpp"

namespace kx {
namespace {

using S = MapObjState;

struct FightingTest : UnitsTest {
  void SetUp() override {
    UnitsTest::SetUp();
    // Seeded after the base set-up, so that numbers drawn there can't shift the sequence the test
    // gets.
    Random::Main().Seed(7);
  }

  /// Lets frames pass until it is so, for some seconds of game time at most.
  bool Within(float seconds, const std::function<bool()>& condition) {
    // The condition is asked before each frame, so one that already holds costs no game time. A
    // negated call, on the other hand, runs through the whole span.
    for (; seconds > 0 && !condition(); seconds -= FRAME_SECONDS) Frame();
    // Asked again because the last frame may have brought it about just as the time ran out. A
    // condition must therefore bear being called once more after it has held.
    return condition();
  }
  template <class T>
  bool Sees(float seconds) {
    return Within(seconds, [] { return static_cast<bool>(InTheAir<T>()); });
  }
  template <class T>
  static Ref<T> InTheAir() {
    // Null without a pool, which Sees takes as "not yet" and goes on waiting.
    return EffectPool::Instance() ? EffectPool::Instance()->GetObject().Below<T>() : nullptr;
  }
  // A missing pool counts as quiet, so this also holds before the first effect was ever lent.
  static bool IsQuiet() { return !EffectPool::Instance() || EffectPool::Instance()->LentCount() == 0; }
  /// An effect of the pool whose name begins so, or none.
  static Ref<Object> EffectNamed(std::string_view start) {
    if (!EffectPool::Instance()) return {};
    for (const Ref<Object>& effect : EffectPool::Instance()->GetObject().Children()) {
      // Inactive children are passed over, or an effect that has already ended could be taken for
      // a new impact.
      if (effect->IsActive() && effect->name.starts_with(start)) return effect;
    }
    return {};
  }
  static bool Sounds(const std::string& name) {
    for (const auto& source : World::Current().All<AudioSource>()) {
      for (const AudioClipPtr& clip : World::Current().Service<Audio>().PlayingOn(source)) {
        // A clip that plays but is faint doesn't count: the source has to be louder than half.
        if (clip->Name() == name && source->Loudness() > 0.5f) return true;
      }
    }
    return false;
  }
  // A target towards +x gives 90 and one towards -x gives 270, so the tests count on degrees from
  // 0 to 360 and not on negative angles.
  static float YawOf(const Ref<Object>& object) { return object->WorldRotation().ToEuler().y; }

  // Sets a unit at the origin against a foe and returns the shooter; the foe stays in the member
  // for tests that move or remove it. Both must have entered before the attack, which needs their
  // ids.
  Ref<Actor> Duel(int32_t weapon, Vec2 foePlace, int32_t foeWeapon = Kind::SHERMAN) {
    const auto unit = Enter(Record(me, weapon, {}));
    foe = Enter(Record(FOE, foeWeapon, foePlace));
    Scout();
    Attack(unit, foe->Id(), foePlace);
    return unit;
  }
  static void Remove(const Ref<Actor>& actor) { ActorManager::Instance()->RemoveActor(actor->Id()); }

  Ref<Actor> foe;
};

TEST_F(FightingTest, EveryArmedUnitFiresAndItsShotsComeDownNearTheTarget) {
  foe = Enter(Record(FOE, Kind::SHERMAN, {0, 36}));
  for (const auto& [id, weapon] : ResourceLoader::ConfigSets()._configGameUnit.weapons) {
    // Of the armed kinds, troops and the gun tower take part; the others are skipped.
    if (!Actor::IsTroopTp(weapon.armyType) && id != Kind::GUN_TOWER) continue;
    SCOPED_TRACE(weapon.artPrefix.Stored());
    const auto unit = Enter(Record(me, id, {}));
    // The presenter may come some frames after the actor, and the lines below use it without
    // asking.
    ASSERT_TRUE(Wait([&] { return static_cast<bool>(unit->CurrentPresenter()); }));
    unit->CurrentPresenter()->Check();
    if (unit->GetObject().Below<PresenterPipeline>()->Shooting()._shooting) {
      unit->CurrentPresenter()->PlayShooting(foe);
      Ref<Object> impact;
      EXPECT_TRUE(Within(60, [&] {
        // Once found, the impact is kept, so later passes neither search again nor swap it for
        // another one.
        for (const char* kind : {"hit_", "miss_", "splash_"}) impact = impact ? impact : EffectNamed(kind);
        return static_cast<bool>(impact);
      }));
      // Height is left out of the distance. Without an impact the value is 0, so a missing one is
      // reported by the check above and not a second time here.
      EXPECT_LT(impact ? Flat(impact->WorldPosition() - foe->TransformPos()).Length() : 0, 50);
    }
    Remove(unit);
    // The next unit may start only when the pool is empty, or an impact left by this one would be
    // credited to it.
    ASSERT_TRUE(Within(10, IsQuiet));
  }
  EXPECT_THAT(Logged(), testing::Not(testing::HasSubstr("troopName")));
}

TEST_F(FightingTest, ATankLaysItsTurretFollowsItsTargetAndHoldsFireWhenItIdles) {
  const auto tank = Enter(Record(me, Kind::SHERMAN, {}));
  foe = Enter(Record(FOE, Kind::SHERMAN, {40, 0}));
  const auto presenter = tank->CurrentPresenter();
  const auto turret = ShownPart(tank, "turret");
  presenter->PlayShooting(foe);
  ASSERT_TRUE(Sees<Bullet>(2.2f));
  EXPECT_NEAR(YawOf(turret), 90, 2);
  // A forward vector with y below -0.01 would point downwards; level or raised passes.
  EXPECT_GT(turret->Forward().y, -0.01f) << "the barrel doesn't dip";
  EXPECT_TRUE(Sounds("fire_cannon"));

  // Moves the foe from one side to the other without a new order, so the turret has to follow by
  // itself from 90 to 270.
  foe->SetTransformPos(origin + Vec3{-40, 0, 0});
  EXPECT_TRUE(Within(4, [&] { return std::fabs(YawOf(turret) - 270) < 2; }));
  presenter->PlayIdle();
  // Shots fired before the idle order may still land. Once they are gone, a bullet within the next
  // six seconds could only come from a tank that kept firing.
  EXPECT_TRUE(Within(6, IsQuiet));
  EXPECT_FALSE(Sees<Bullet>(6));

  Remove(tank);
  // The next tank gets the same presenter back, so the turret that was left at about 270 must have
  // returned to its rest rotation.
  EXPECT_EQ(Enter(Record(me, Kind::SHERMAN, {}))->CurrentPresenter(), presenter);
  EXPECT_EQ(turret->Rotation(), Quaternion());
}

// The target place alternates between two points while the order is repeated. At 11 apart the
// aiming begins anew and no shot comes in about four seconds; at 9 it carries on and fires, so the
// limit lies between the two.
TEST_F(FightingTest, ANearbyPlaceDoesNotRestartTheFire) {
  const auto presenter = Enter(Record(me, Kind::SHERMAN, {}))->CurrentPresenter();
  const auto firesWhileToldEveryHalfSecond = [&](float apart) {
    bool fires = false;
    for (int i = 0; i < 8; ++i) {
      presenter->PlayShooting(origin + Vec3{i % 2 ? apart : 0, 0, 40});
      // The |= doesn't short-circuit, so the wait runs in every round and keeps the orders half a
      // second apart until a bullet is in the air.
      fires |= Sees<Bullet>(0.5f);
    }
    return fires;
  };
  // The silent case goes first, since bullets left over from the other one would be seen here.
  EXPECT_FALSE(firesWhileToldEveryHalfSecond(11));
  EXPECT_TRUE(firesWhileToldEveryHalfSecond(9));
}

TEST_F(FightingTest, ShotsFlyOnAndEndWhateverBecomesOfShooterAndTarget) {
  // Three fates: the shooter is removed, the shooter dies, the target is removed. The last one
  // ignores its argument and takes the foe of the current duel.
  const std::function<void(const Ref<Actor>&)> fates[] = {Remove, [&](auto& unit) { ChangeState(unit, {S::DEAD}); },
                                                          [&](auto&) { Remove(foe); }};
  for (const auto& fate : fates) {
    const auto launcher = Duel(Kind::KATYUSHA, {0, 90});
    ASSERT_TRUE(Sees<Bullet>(8));
    // Held from before the fate, so that the check below is about this very rocket and not a later
    // one.
    const auto rocket = InTheAir<Bullet>();
    fate(launcher);
    Frame(3);
    EXPECT_TRUE(rocket->IsRunning());
    EXPECT_TRUE(Within(8, IsQuiet));
    EXPECT_FALSE(Sees<Bullet>(6));
    for (const auto& actor : {launcher, foe}) {
      // The fate may have removed one of the two already, and its reference is then empty.
      if (actor) Remove(actor);
    }
  }
}

TEST_F(FightingTest, NothingFiresWhereThePlayerDoesNotLook) {
  Duel(Kind::SHERMAN, {0, 40});
  ASSERT_TRUE(Sees<Bullet>(5));
  // The attack order stays in force throughout. Zooming out ends the fire, and zooming back in
  // must resume it without a new order.
  Zoom(2);
  EXPECT_TRUE(Within(6, IsQuiet));
  EXPECT_FALSE(Sees<Bullet>(6));
  Zoom(1);
  EXPECT_TRUE(Sees<Bullet>(6));
}

TEST_F(FightingTest, InfantryMarchesDigsInAndLeavesOneCorpse) {
  const auto squad = Enter(Record(me, Kind::RIFLEMEN, {}));
  const auto clips = squad->GetObject().Below<AnimationPlayer>();
  // The path leads towards +x, hence the yaw of 90 for the squad and later for its wall.
  Push<client::protocol::MoveBroadcast>({.id = squad->Id(), .curPos = At({}), .toList = {At({90, 0})}});
  Pass(1);
  EXPECT_TRUE(clips->IsPlaying("move"));
  EXPECT_TRUE(Sounds("march"));
  EXPECT_NEAR(YawOf(&clips->GetObject()), 90, 10);

  ChangeState(squad, {S::IDLE, S::SpecialBehavior1});
  Pass(0.5f);
  EXPECT_FALSE(clips->IsPlaying("move"));
  EXPECT_NEAR(YawOf(ShownPart(squad, "wall")), 90, 10);
  ChangeState(squad, {S::Executing});
  // The building takes the place of both the men and their wall.
  EXPECT_TRUE(ShownPart(squad, "building") && !ShownPart(squad, "troop") && !ShownPart(squad, "wall"));

  ChangeState(squad, {S::DEAD});
  EXPECT_TRUE(clips->IsPlaying("dead") && clips->body->IsEnabled());
  Pass(1.5f);
  EXPECT_EQ(squad->GetObject().AllBelow<Corpse>().size(), 1u);
  // Asking for the model after death must not bring the body back beside the corpse.
  squad->CurrentPresenter()->ShowModel(true);
  EXPECT_FALSE(clips->body->IsEnabled());

  Remove(squad);
  // The same animation player is used again, so what death changed on it has to be undone: the
  // hidden body, the clip and the scale.
  EXPECT_EQ(Enter(Record(me, Kind::RIFLEMEN, {}))->GetObject().Below<AnimationPlayer>(), clips);
  EXPECT_TRUE(clips->body->IsEnabled() && !clips->IsPlaying("dead"));
  EXPECT_EQ(clips->GetObject().Scale(), (Vec3{1, 1, 1}));
}

TEST_F(FightingTest, ABombardmentGoesOnThroughTheReportsOfItsResults) {
  const auto gun = Enter(Record(me, Kind::FIELD_GUN, {}));
  // An empty id with a place: the gun fires at ground and not at a unit.
  Attack(gun, {}, {0, 100});
  bool fires = false;
  for (int second = 0; second < 8; ++second) {
    // Reports arrive about a second apart while no bullet is seen. If each one started the fire
    // anew, a gun that needs longer than that would never shoot.
    ChangeState(gun, {S::ATTACK, S::SpecialBehavior2});
    fires |= Sees<Bullet>(1);
  }
  EXPECT_TRUE(fires);
}

TEST_F(FightingTest, AShipTurnsItsSideToTheTargetAndBackWhenItSailsOn) {
  const auto ship = Duel(Kind::FLETCHER, {0, 80}, Kind::FLETCHER);
  const Ref<Object> hull = &ship->CurrentPresenter()->GetObject();
  ASSERT_TRUE(Sees<Bullet>(5));
  // The target lies straight ahead at yaw 0, so about 77 means the hull shows its side while the
  // cannon still points forward, within some 18 degrees (cosine 0.95).
  EXPECT_NEAR(YawOf(hull), 77, 8);
  EXPECT_GT(ShownPart(ship, "cannon")->Forward().z, 0.95f);
  ChangeState(ship, {S::IDLE});
  Push<client::protocol::MoveBroadcast>({.id = ship->Id(), .curPos = At({}), .toList = {At({0, 200})}});
  Pass(1.2f);
  // The hull turns relative to its actor, so after sailing on the two must agree again.
  EXPECT_LT(AngleBetween(hull->WorldRotation(), ship->TransformRot()), 0.5f);
}

TEST_F(FightingTest, AircraftCircleTheirPlaceAndBankIntoTheTurn) {
  const auto plane = Enter(Record(me, Kind::SPITFIRE, {}));
  Pass(40);
  for (int i = 0; i < 10; ++i) {
    const Vec2 before = PlaceOf(plane);
    Pass(1);
    // This measures the chord, not the arc: at radius 42 an arc of 20 has a chord of about 19.8,
    // well within the tolerance.
    EXPECT_NEAR((PlaceOf(plane) - before).Length(), 20, 1);
    EXPECT_NEAR(before.Length(), 42, 20);
  }
  // A level plane would give 0, as its up is at right angles to the flat direction. Above 0.3 it
  // leans towards the centre by more than 17 degrees.
  EXPECT_GT(Dot(ShownPart(plane, "body")->Up(), Flat(origin - plane->TransformPos()).Normalized()), 0.3f);

  Remove(plane);
  const auto next = Enter(Record(me, Kind::SPITFIRE, {150, 0}));
  Pass(30);
  // A plane still circling the former place, at most 62 from it, would be at least 88 away from
  // here.
  EXPECT_LT((PlaceOf(next) - Vec2{150, 0}).Length(), 70);
}

TEST_F(FightingTest, AGuardingFighterKeepsItsTargetAndBombsWhistle) {
  const auto fighter = Duel(Kind::SPITFIRE, {0, 50});
  ChangeState(fighter, {S::ATTACK, S::SpecialBehavior1});
  Frame(20);
  // The result is ignored on purpose: this just gives shots from before the guarding order time to
  // end.
  Within(5, IsQuiet);
  EXPECT_TRUE(Sees<BulletPlane>(20));
  Remove(fighter);

  Duel(Kind::STUKA, {0, 25});
  ASSERT_TRUE(Sees<BombPlane>(30));
  EXPECT_TRUE(Within(2, [] { return Sounds("bomb_whistle"); }));
}

TEST_F(FightingTest, ATransportDropsEveryTwoSecondsWhileItSupplies) {
  const auto plane = Enter(Record(me, Kind::DAKOTA, {}));
  Pass(2);
  ChangeState(plane, {S::Supplying});
  Pass(1.5f);
  ChangeState(plane, {S::Supplying});
  Frame(2);
  // The second report at 1.5 seconds must not start the rhythm anew, which would drop another load
  // at once. The next one is due after 2 seconds and is there at about 2.2.
  EXPECT_EQ(World::Current().All<DropDown>().size(), 1u);
  Pass(0.7f);
  EXPECT_EQ(World::Current().All<DropDown>().size(), 2u);
  Picture("supply_drop");
  ChangeState(plane, {S::IDLE});
  Pass(3);
  EXPECT_FALSE(Sees<DropDown>(4));
}

TEST_F(FightingTest, AScoutCarHidesScansAndIsFoundOut) {
  const auto actor = Enter(Record(me, Kind::ARMOURED_CAR, {}));
  ScoutCarPresenter& car = *actor->PresenterAs<ScoutCarPresenter>();
  car.PlayScan();
  car.PlayIdle();
  // Going idle leaves the scan running; it takes EndScanning to hide it.
  EXPECT_EQ(ShownPart(actor, "scan")->Scale().x, 350);
  car.EnterCovert();
  EXPECT_EQ(PaintOf(actor).shader, Shader::TroopCovert);
  Picture("scout_car");
  car.EndScanning();
  EXPECT_FALSE(ShownPart(actor, "scan"));

  car.PlayBeScaned();
  EXPECT_EQ(PaintOf(actor).shader, Shader::Troop);
  // The mark is still there after 2.8 seconds and gone after 3.2, so it lasts about three.
  Pass(2.8f);
  EXPECT_TRUE(ShownPart(actor, "found"));
  Pass(0.4f);
  EXPECT_FALSE(ShownPart(actor, "found"));
}

/// The practice server's own fight, from the first shot to the last wreck.
TEST_F(FightingTest, ASkirmishEndsInWrecksAndLeavesNothingBehind) {
  origin = Capital() + Vec3{-150, 0, -150};
  Zoom(0);
  OnServer([&](server::Commander& player) {
    // Cleared first, so that the wrecks below come from the units staged here.
    server::ClearStage(player.battle);
    server::Stage(player, {.kind = Kind::SHERMAN, .troops = 6, .middle = At({-30, 0})});
    server::Stage(player, {.kind = Kind::SHERMAN, .side = server::Side::Enemy, .size = 1, .middle = At({25, 0})});
  });
  ASSERT_TRUE(Wait([] { return static_cast<bool>(World::Current().First<Corpse>()); }));
  Pass(0.3f);
  EXPECT_TRUE(Sounds("blast_large"));
  Picture("skirmish");
  // Both must hold in the same frame, as a wreck may outlast the effects or the other way round.
  EXPECT_TRUE(Wait([] { return IsQuiet() && !World::Current().First<Corpse>(); }));
}

}  // namespace
}  // namespace kx
