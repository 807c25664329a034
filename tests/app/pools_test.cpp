/*
 * Checks the two pools that keep objects for another use. PoolManager hands back objects recycled
 * under a name, and PLGPoolManager copies a template when no returned copy is free. Both last only
 * as long as their scene, which ChangeScene() replaces.
 */
#include <gtest/gtest.h>

#include "app/pools/PLGPoolManager.hpp"
#include "app/pools/PoolManager.hpp"

namespace kx {
namespace {

using Pools = PLGPoolManager;

struct PoolsTest : testing::Test {
  // Loads another scene and runs one step of the world, after which the old scene's pools are
  // expected to be gone.
  void ChangeScene() {
    world.LoadScene("next");
    world.Step(0.1f);
  }
  World world;
};

TEST_F(PoolsTest, GivesOutWhatCameBackLastAndNothingTwice) {
  const auto pool = PoolManager::Instance();
  EXPECT_FALSE(pool->Alloc("text"));
  const auto first = Object::Create("first"), second = Object::Create("second"), third = Object::Create("third");
  // `second` goes in twice and `third` is destroyed while it waits, so the pool may give out
  // `second`, then `first`, then nothing.
  for (const auto& object : {first, second, second, third}) pool->Recycle("text", object);
  third->Destroy();
  EXPECT_FALSE(pool->Alloc("other"));
  EXPECT_EQ(pool->Alloc("text"), second);
  EXPECT_EQ(pool->Alloc("text"), first);
  EXPECT_FALSE(pool->Alloc("text"));

  ChangeScene();
  EXPECT_FALSE(pool);
  EXPECT_TRUE(PoolManager::Instance()) << "the next scene has its own";
}

TEST_F(PoolsTest, SpawnsCopiesAndUsesThemAgain) {
  const auto original = Object::Create("slot");
  original->SetPosition({1, 2, 3});
  // The null entry must do no harm to the template beside it.
  Pools::AddPools(Pools::TerrainStaticObj, {original, nullptr});

  const auto a = Pools::TrySpawn(Pools::TerrainStaticObj, "slot");
  const auto b = Pools::TrySpawn(Pools::TerrainStaticObj, "slot");
  ASSERT_TRUE(a && b);
  EXPECT_NE(a, b);
  EXPECT_EQ(a->Position(), original->Position());
  // Returned twice, `a` may be given out only once: the next spawn gets it, and the one after that
  // must get another object.
  for (int i = 0; i < 2; ++i) Pools::DeSpawn(Pools::TerrainStaticObj, a);
  EXPECT_FALSE(a->IsActive());
  EXPECT_EQ(Pools::TrySpawn(Pools::TerrainStaticObj, "slot"), a);
  EXPECT_TRUE(a->IsActive());
  EXPECT_NE(Pools::TrySpawn(Pools::TerrainStaticObj, "slot"), a);

  Pools::DeSpawn(Pools::TerrainStaticObj, original);
  EXPECT_TRUE(original->IsActive()) << "it is none of the copies";
}

TEST_F(PoolsTest, FetchesAMissingTemplateOnce) {
  const Pools::LoadResource load = [] { return Object::Create("wall"); };
  EXPECT_FALSE(Pools::TrySpawn(Pools::AttackEffect, "wall", load)) << "there is no such pool";
  Pools::AddPools(Pools::TerrainStaticObj, {});
  EXPECT_FALSE(Pools::TrySpawn(Pools::TerrainStaticObj, "wall"));
  // The loader supplies the missing template. The next call passes no loader and succeeds because
  // the template was kept.
  EXPECT_TRUE(Pools::TrySpawn(Pools::TerrainStaticObj, "wall", load));
  EXPECT_TRUE(Pools::TrySpawn(Pools::TerrainStaticObj, "wall"));

  ChangeScene();
  EXPECT_FALSE(Pools::GetPoolByName(Pools::TerrainStaticObj)) << "it went with its scene";
}

}  // namespace
}  // namespace kx
