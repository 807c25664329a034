/*
 * Fires bullets and spawns effects in a bare world that is stepped by hand, without server or
 * battle. A bullet is given its speed and gravity, calculates a trajectory, flies it and has to
 * switch itself off at the end. The effect tests watch how many objects the pool has lent out and
 * whether they return to it, both after their time and when their carrier goes away.
 */
#include <gtest/gtest.h>

#include "battlefield/effects/EffectPool.hpp"
#include "battlefield/shots/Bullet.hpp"
#include "engine/models/models.hpp"
#include "engine/space/particles.hpp"

namespace kx {
namespace {

struct ShotsTest : testing::Test {
  // Short enough to measure a near miss: at a speed of 64 a bullet moves 0.32 a step, well below
  // the 1.5 allowed.
  static constexpr float STEP = 0.005f;

  Ref<Bullet> MakeBullet(float speed, float gravity) {
    const auto bullet = Object::Create("shell")->Add<Bullet>();
    bullet->_speed = speed;
    bullet->_halfGravity = gravity;
    bullet->_accuracy = 1;
    return bullet;
  }
  void Pass(float seconds) {
    // Rounds up to whole steps: 0.05 seconds take three of them.
    for (; seconds > 0; seconds -= 0.02f) world.Step(0.02f);
  }

  World world;
};

TEST_F(ShotsTest, BulletsComeToTheirTargets) {
  // The slope is vertical over horizontal speed at the start, with both bounds exclusive. It tells
  // a flat shot from a lob at the same target, which the hit alone would not.
  struct Case {
    const char* what;
    float speed, gravity;
    Vec3 target, muzzleAhead;
    float leastSlope, mostSlope;
  };
  const Vec3 gun{100, 5, 100};
  // From the gun to the first target it is 50 along the ground and 5 down, a slope of -0.1; to the
  // aircraft it is 45 along and 45 up, a slope of 1.
  for (const Case& shot : {Case{"straight", 64, 0, {140, 0, 130}, {}, -0.11f, -0.09f},
                           Case{"straight up to an aircraft", 64, 0, {100, 50, 145}, {}, 0.99f, 1.01f},
                           Case{"near and flat", 64, -20, {100, 0, 190}, {}, 0, 0.3f},
                           Case{"beyond half the reach, a lob", 64, -20, {100, 0, 220}, {}, 2, 4},
                           Case{"out of reach", 64, -20, {700, 0, 100}, {}, 0.9f, 1.6f},
                           Case{"without any speed", 0, -20, {150, 0, 100}, {}, 0.8f, 1.6f},
                           Case{"near and too high for its speed", 20, -20, {110, 50, 100}, {}, 5, 50},
                           Case{"along x from a long barrel", 64, -20, {190, 0, 100}, {6, 1, 0}, 0, 0.3f}}) {
    SCOPED_TRACE(shot.what);
    const auto bullet = MakeBullet(shot.speed, shot.gravity);
    const Bullet::Trajectory way = bullet->CalculateTrajectory(gun, shot.target);
    const float slope = way.speedV.y / std::hypot(way.speedV.x, way.speedV.z);
    EXPECT_GT(slope, shot.leastSlope);
    EXPECT_LT(slope, shot.mostSlope);

    // The way is calculated from the gun, but the flight may begin further ahead at the muzzle;
    // the last case checks that the target is still hit then.
    bullet->Fly(gun + shot.muzzleAhead, way, gun);
    float nearest = 1000, flown = 0;
    // The limit of 20 seconds keeps a bullet that never ends from hanging the test; the check of
    // flown below then fails.
    for (; bullet->GetObject().IsActive() && flown < 20; flown += STEP) {
      world.Step(STEP);
      nearest = std::min(nearest, (bullet->GetObject().WorldPosition() - shot.target).Length());
    }
    EXPECT_LT(nearest, 1.5f);
    EXPECT_LT(flown, 20);
  }
}

TEST_F(ShotsTest, ShotsWithoutAnyDistanceEnd) {
  for (const float gravity : {0.0f, -20.0f}) {
    // The target lies straight below, exactly at the start, or straight above, so the horizontal
    // distance is zero each time and must not leave the bullet flying forever.
    for (const float height : {0.0f, 5.0f, 500.0f}) {
      const auto bullet = MakeBullet(64, gravity);
      bullet->Fly({0, 5, 0}, bullet->CalculateTrajectory({0, 5, 0}, {0, height, 0}), {0, 4, 0});
      Pass(25);
      EXPECT_FALSE(bullet->GetObject().IsActive()) << gravity << " " << height;
    }
  }
}

TEST_F(ShotsTest, ABlastComesOutOfThePoolAsGoodAsNew) {
  const Ref<Object> original = world.Service<Models>().Find("hit_shell");
  const auto puffs = [](const Ref<Object>& blast) {
    size_t count = 0;
    for (const auto& system : blast->AllBelow<ParticleSystem>()) count += system->Particles().size();
    return count;
  };
  const Ref<Object> first = EffectPool::Spawn(original, {1, 0, 0});
  Pass(0.05f);
  const size_t fresh = puffs(first);
  EXPECT_GT(fresh, 0u);
  EXPECT_NE(EffectPool::Spawn(original, {}), first);
  Pass(3);
  EXPECT_EQ(EffectPool::Instance()->LentCount(), 0u);

  // Both blasts are back by now and the pool hands out the other one first, so it takes two spawns
  // to get this one again. The condition is evaluated before the second spawn, which fixes their
  // order.
  EXPECT_EQ(EffectPool::Spawn(original, {}) ? EffectPool::Spawn(original, {9, 0, 0}) : nullptr, first);
  Pass(0.05f);
  // Counted after the same time as on its first use; particles left over from then would raise the
  // number.
  EXPECT_EQ(puffs(first), fresh);
  EXPECT_EQ(first->WorldPosition(), (Vec3{9, 0, 0}));
}

TEST_F(ShotsTest, AFlashEndsWithTheMuzzleThatCarriesIt) {
  const Ref<Object> original = world.Service<Models>().Find("flash_gun");
  const auto pooled = Object::Create("muzzle"), destroyed = Object::Create("muzzle");
  EffectPool::Attach(original, *pooled);
  EffectPool::Attach(original, *destroyed);
  // A muzzle can vanish in two ways, switched off for reuse or destroyed. In both cases the flash
  // has to go back to the pool, and the one switched off must not keep it as a child.
  pooled->SetActive(false);
  destroyed->Destroy();
  world.Step(STEP);
  EXPECT_EQ(pooled->ChildCount(), 0u);
  EXPECT_EQ(EffectPool::Instance()->LentCount(), 0u);
}

}  // namespace
}  // namespace kx
