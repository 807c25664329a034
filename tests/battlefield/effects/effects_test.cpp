/*
 * Checks battle effects in a bare engine world, without a battle or a server. A test writes a
 * small model as markup, has it built and copied into the world, lets time pass in fixed steps and
 * then looks at the objects. Because the steps are fixed, the times in the markup can be compared
 * with the seconds passed. Effects that end by themselves destroy their object, which the tests
 * see when the reference turns false.
 */
#include <gtest/gtest.h>

#include "battlefield/effects/EffectAudio.hpp"
#include "battlefield/effects/ShakeCamera.hpp"
#include "battlefield/effects/SimpleTrailRenderer.hpp"
#include "battlefield/skirmish/SimBullet.hpp"
#include "engine/models/model_builder.hpp"
#include "engine/models/models.hpp"
#include "engine/space/particles.hpp"

namespace kx {
namespace {

struct EffectsTest : testing::Test {
  /// A copy of a model with this content, which may name the game's models and `other`.
  Ref<Object> Make(const std::string& content, const std::string& other = "") {
    // Wraps the content in a Model element and builds it on the world's shelf; names inside it are
    // resolved through the given finder.
    const auto build = [&](const std::string& name, const std::string& inside, const FindModel& find) {
      return BuildModel("<Model name='" + name + "'>" + inside + "</Model>", world.Shelf(), find);
    };
    const FindModel ofGame = [&](std::string_view name) { return world.Service<Models>().Find(name); };
    // The name "other" is built from the second text, whose own names go straight to the game's
    // models. So it can't refer to itself and recurse.
    return Object::Copy(build("effect", content, [&](std::string_view name) {
      return name == "other" ? build("other", other, ofGame) : ofGame(name);
    }));
  }
  void Pass(float seconds) {
    // Fifty steps make a second. The product is rounded, since a float just below a whole number
    // would otherwise lose a step; 0.3 seconds give 15.
    for (int steps = static_cast<int>(std::lround(seconds * 50)); steps > 0; --steps) world.Step(0.02f);
  }

  World world;
};

TEST_F(EffectsTest, AGroupStartsItsEmittersInTurnAndOutlivesTheirLastParticle) {
  const auto effect = Make(R"(<Part name="a"><Component class="ParticleSystem" emitting="false" lifetime="1"/></Part>
                              <Part name="b"><Component class="ParticleSystem" emitting="false" lifetime="3"/></Part>
                              <Component class="ParticleGroup" _emmiters="a b" _delays="0,2"/>)");
  const auto emitters = effect->AllBelow<ParticleSystem>();
  // Adding the two flags counts the emitters that are running.
  const auto emitting = [&] { return emitters[0]->isEmitting + emitters[1]->isEmitting; };
  // The checks fall at 1.9, 4.9, 7.9 and 8.2 seconds. The first comes just before the delay of 2
  // for b is over. At 7.9 nothing emits any more, yet the object must still be there for the
  // particles in the air.
  Pass(1.9f);
  EXPECT_EQ(emitting(), 1);
  Pass(3);
  EXPECT_EQ(emitting(), 2);
  Pass(3);
  ASSERT_TRUE(effect);
  EXPECT_EQ(emitting(), 0);
  Pass(0.3f);
  EXPECT_FALSE(effect);
}

TEST_F(EffectsTest, SpawnersKeepTheirTimes) {
  const auto spawner = Make(R"(<Component class="ParticleSpawner" _delay="1" _interval="2" _seed="other"/>)",
                            R"(<Component class="SimParticle" _duration="3"/>)");
  const auto chain = Make(R"(<Part name="a"/><Part name="b" at="5 0 0"/>
      <Component class="EffectTime_Follow" effect="other other" effectTime="1,2" effectPosition="a b" scale="1,4"
                 followTheTarget="true"/>)");
  // The spawner acts at 1 and 3 seconds, and its copies live 3 seconds, so there is one at 2.5,
  // two at 3.5 and one again at 4.5. The times of the chain add up: a gets its effect at 1, b at 1
  // + 2 = 3.
  Pass(2.5f);
  EXPECT_EQ(spawner->ChildCount(), 1u);
  EXPECT_EQ(chain->Find("a")->ChildCount(), 1u);
  EXPECT_EQ(chain->Find("b")->ChildCount(), 0u);
  Pass(1);
  EXPECT_EQ(spawner->ChildCount(), 2u);
  EXPECT_EQ(chain->Find("b")->Child(0)->Scale().x, 4);
  Pass(1);
  EXPECT_EQ(spawner->ChildCount(), 1u) << "the first has lived its time";
}

TEST_F(EffectsTest, ATrailIsColouredByAgeAndEndsWithItsLastPoint) {
  const auto effect = Make(R"(<Component class="SimpleTrailRenderer" _colors="ff0000;0000ff" _startWidth="4"
                                         _lifeTime="0.5" _autoDestruct="true"/>)");
  // Twenty points are laid in 0.4 seconds, within the lifetime of 0.5, so it is the ring that
  // drops the oldest ones and not their age.
  for (float x = 0; x < 20; ++x) {
    effect->SetPosition({x, 0, 0});
    Pass(0.02f);
  }
  const MeshPtr band = effect->Get<SimpleTrailRenderer>()->GetMesh();
  // Each point has two vertices, one on either edge. The oldest point comes first and has the last
  // colour; the pair 28 and 29 belongs to the newest, where the band has its start width.
  ASSERT_EQ(band->vertices.size(), 30u) << "15 points fit into its ring";
  EXPECT_EQ(band->colors.front(), (Color{0, 0, 1, 1}));
  EXPECT_EQ(band->colors.back(), (Color{1, 0, 0, 1}));
  EXPECT_FLOAT_EQ((band->vertices[28] - band->vertices[29]).Length(), 4);
  Pass(0.6f);
  EXPECT_FALSE(effect);
}

TEST_F(EffectsTest, AnExplosionThrowsWhatLiesWithinItsRadius) {
  const auto wreck = Make(R"(<Part name="near" at="-3 0 0"><Component class="Debris"/></Part>
                             <Part name="far" at="30 0 0"><Component class="Debris"/></Part>
                             <Part name="blast"><Component class="ExplosionForce" _force="2000" _radius="10" _upModifier="3"/></Part>)");
  // The near piece lies 3 from the blast, inside the radius of 10, and the far one 30 away. The
  // first check catches the near piece in the air, the later ones after it has come down.
  Pass(0.2f);
  EXPECT_GT(wreck->Find("near")->Position().y, 1);
  Pass(3);
  EXPECT_EQ(wreck->Find("near")->Position().y, 0);
  EXPECT_LT(wreck->Find("near")->Position().x, -10);
  EXPECT_EQ(wreck->Find("far")->Position(), (Vec3{30, 0, 0}));
}

TEST_F(EffectsTest, ABillboardFacesTheCamera) {
  const auto camera = Object::Create("camera");
  camera->tag = "MainCamera";
  camera->SetForward({1, -1, 0});
  const auto sign = Make(R"(<Component class="Billboard3D" _layerScale="3,5"/>)");
  Pass(2);
  // A product of -1 means that the two directions are opposite, so the sign looks back at the
  // camera.
  EXPECT_NEAR(Dot(sign->Forward(), camera->Forward()), -1, 1e-4);
  EXPECT_NEAR(sign->Scale().x, 3, 0.01);
}

TEST_F(EffectsTest, OnlyBlastsCloseAheadShakeTheCamera) {
  // The third coordinate is the distance ahead: 100 lies within the range of 200, whereas -1 is
  // behind the camera and 201 just out of range.
  EXPECT_NEAR(ShakeCamera::WeightOf({-20, -300, 100}, 200), 0.47, 1e-5);
  EXPECT_EQ(ShakeCamera::WeightOf({0, 0, -1}, 200), 0);
  EXPECT_EQ(ShakeCamera::WeightOf({0, 0, 201}, 200), 0);
}

TEST_F(EffectsTest, AStagedTroopFiresVolleysInArcsThatLandSilently) {
  Make(R"(<Part name="muzzle" count="2"/><Part name="foe" at="0 0 100"/>
          <Component class="SimTroop" _target="foe" _muzzles="muzzle" _bullet="other" _repeat="3" _repeatInterval="0.1" _loopTime="5"/>)",
       R"(<Component class="SimBullet" _groundHit="hit_shell"/>)");
  // The moment of the first shot isn't assumed; up to 6 seconds are allowed for it, and the flight
  // is timed from there.
  for (int i = 0; i < 300 && !world.First<SimBullet>(); ++i) Pass(0.02f);
  Pass(0.76f);
  // Two muzzles firing three times make six bullets. The last volley leaves 0.2 seconds after the
  // first, so at 0.76 all are under way.
  ASSERT_EQ(world.All<SimBullet>().size(), 6u);
  EXPECT_NEAR(world.First<SimBullet>()->GetObject().WorldPosition().y, 15, 0.1);
  Pass(1.2f);
  EXPECT_FALSE(world.First<SimBullet>());
  ASSERT_EQ(world.All<EffectAudio>().size(), 6u);
  EXPECT_EQ(world.First<EffectAudio>()->clip, "");
  EXPECT_EQ(world.First<EffectAudio>()->GetObject().WorldPosition(), (Vec3{0, 0, 100}));
}

}  // namespace
}  // namespace kx
