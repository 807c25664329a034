/*
 * Steps a world in tenths of a second and compares an object's place, its scale or a callback's
 * value with what the elapsed time should give. One-off glides come first, then tween components,
 * which disable themselves at their end, and last the blending of animation clips. The fixture
 * gives each test a new world and object.
 */
#include <gmock/gmock.h>

#include "engine/core.hpp"
#include "engine/motion/animation_player.hpp"
#include "engine/motion/tween.hpp"

namespace engine {
namespace {

struct MotionTest : testing::Test {
  World world;
  Ref<Object> object = Object::Create("object");
};

TEST_F(MotionTest, GlidesToItsEndAndTells) {
  bool isDone = false;
  // The delay of 0.1 takes one of the first six steps, which leaves 0.5 of the 1 second: 1 - 0.5 *
  // 0.5 = 0.75 of 10.
  MoveTo(object, {10, 0, 0}, {1, Curve::QuadOut, 0.1f, [&] { isDone = true; }});
  for (int i = 0; i < 6; ++i) world.Step(0.1f);
  EXPECT_NEAR(object->Position().x, 7.5f, 1e-4f);  // half the time, three quarters of the way
  for (int i = 0; i < 6; ++i) world.Step(0.1f);
  EXPECT_EQ(object->Position().x, 10);
  EXPECT_TRUE(isDone);
}

TEST_F(MotionTest, StopsWithItsObjectOrOnDemand) {
  float value = 0;
  Glide(object, 0, 10, [&](float v) { value = v; }, {1});
  world.Step(0.1f);
  StopMotions(object);
  world.Step(0.1f);
  EXPECT_NEAR(value, 1, 1e-4f);
  MoveTo(object, {1, 1, 1});
  // Nothing is compared after this; the step just has to get by with a motion whose object is
  // gone.
  object->Destroy();
  world.Step(0.1f);
}

TEST_F(MotionTest, ATweenRunsForthAndBackAndDisablesItself) {
  auto tween = object->Add<TweenPosition>();
  tween->to = {10, 0, 0};
  for (int i = 0; i < 11; ++i) world.Step(0.1f);
  EXPECT_EQ(object->Position().x, 10);
  EXPECT_FALSE(tween->IsEnabled());
  tween->PlayReverse();
  for (int i = 0; i < 5; ++i) world.Step(0.1f);
  EXPECT_NEAR(object->Position().x, 5, 1e-3f);
  tween->duration = 1;
  // Factor 0.25 lies midway between the keys at 0 and 0.5, which gives 0.45, or 4.5 of 10.
  TweenPosition::StaticType().FindField("keys")->Read(*tween, "0,0;0.5,0.9;1,1");
  tween->SetFactor(0.25f);
  EXPECT_NEAR(object->Position().x, 4.5f, 1e-3f);
  // With no duration, PlayForward has to reach the end by itself, without a step.
  tween->duration = 0;
  tween->PlayForward();
  EXPECT_EQ(object->Position().x, 10);
}

TEST_F(MotionTest, ALoopKeepsItsPhaseWhenItsEndsChange) {
  auto tween = object->Add<TweenScale>();
  tween->loop = Loop::PingPong;
  tween->from = {0, 0, 0};
  for (int i = 0; i < 15; ++i) world.Step(0.1f);
  EXPECT_NEAR(object->Scale().x, 0.5f, 1e-3f);
  tween->to = {2, 2, 2};
  // At 1.5 seconds the scale is on its way back; at 1.6 the factor is 0.4, and 0.4 * 2 = 0.8. A
  // restart would give 0.2.
  world.Step(0.1f);
  EXPECT_NEAR(object->Scale().x, 0.8f, 1e-3f);
}

TEST_F(MotionTest, ClipsFadeIntoEachOther) {
  auto turret = Object::Create("turret", object);
  auto player = object->Add<AnimationPlayer>();
  const auto clip = [&](const char* name, Wrap wrap, float from, float to) {
    const AnimationTrack track{player->AddPart(turret), AnimationTrack::Position, {{0, {from, 0, 0}}, {1, {to, 0, 0}}}};
    return AnimationClip{name, 1, wrap, 0, std::make_shared<std::vector<AnimationTrack>>(1, track)};
  };
  player->clips = {clip("idle", Wrap::Loop, 0, 0), clip("raise", Wrap::Hold, 10, 20)};
  player->Play("idle");
  player->CrossFade("raise", 0.5f);
  player->CrossFade("no such clip");
  for (int i = 0; i < 4; ++i) world.Step(0.1f);
  EXPECT_TRUE(player->IsPlaying("idle"));
  // After 0.4 seconds "raise" alone would be at 14 and "idle" at 0, so a place between them shows
  // that both still count.
  EXPECT_GT(turret->Position().x, 0);
  EXPECT_LT(turret->Position().x, 14);
  for (int i = 0; i < 10; ++i) world.Step(0.1f);
  EXPECT_FALSE(player->IsPlaying("idle"));
  EXPECT_EQ(turret->Position().x, 20);
}

}  // namespace
}  // namespace engine
