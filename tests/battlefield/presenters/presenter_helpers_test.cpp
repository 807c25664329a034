/*
 * Checks the helpers around the presenters: how many shots are let through, how colours blend over
 * time, which texts rise from a hit and where a shot-down aircraft lands. The first two need just
 * a bare World whose steps move the time on. The others use the units fixture and feed it server
 * messages or state changes.
 */
#include "battlefield/presenters/Presenter.hpp"

#include "battlefield/overhead/PanelDropText.hpp"
#include "battlefield/presenters/ColorTweener.hpp"
#include "battlefield/presenters/Corpse.hpp"
#include "battlefield/presenters/PresenterPerfomanceHelper.hpp"
#include "config/goods.hpp"
#include "resources/GoodsManager.hpp"
#include "tests/battlefield/units.hpp"

namespace kx {
namespace {

// Adds nothing to the base; the type of its own gives these tests their own suite name.
struct PresenterHelpersTest : UnitsTest {};

TEST(ShotBudgetTest, LetsFiveThroughAndThenFewUpToTwenty) {
  World world;
  const auto granted = [](int asked) {
    int count = 0;
    while (asked-- > 0) count += PresenterPerfomanceHelper::CanShoot();
    return count;
  };
  EXPECT_EQ(granted(5), 5);
  // Five are used up, so 15 more reach the ceiling of 20. Asking 2000 times gets there even if a
  // single request is seldom granted.
  EXPECT_EQ(granted(2000), 15);
  for (int i = 0; i < 10; ++i) world.Step(0.25f);
  // Ten steps make 2.5 seconds, in which 12 of the 20 places have become free again.
  EXPECT_EQ(granted(2000), 12);
}

TEST(ColorTweenerTest, BlendsBetweenItsKeysAndLeavesTheLastColour) {
  World world;
  const auto effect = Object::Create("effect");
  const auto renderer = effect->Add<MeshRenderer>();
  const auto tweener = effect->Add<ColorTweener>();
  tweener->_renders = {renderer};
  // Keys are seconds and a colour: black at 0.5, full red at 1.5.
  tweener->GetType().FindField("_colors")->Read(*tweener, "0.5,000000;1.5,FF0000");
  // At 0.25 the renderer still has its own red of 1, at 0.5 the first key sets 0, and then red
  // grows by 0.25 a step. From 1.5 on nothing more is written, so 0.75 stays.
  for (const float red : {1.0f, 0.0f, 0.25f, 0.5f, 0.75f, 0.75f, 0.75f}) {
    world.Step(0.25f);
    EXPECT_FLOAT_EQ(renderer->GetColor().r, red);
  }
}

TEST_F(PresenterHelpersTest, AHitShowsItsDamageAndThePlayersOwnAlsoWhatItBrings) {
  const auto mine = Enter(Record(me, Kind::SHERMAN, {})), foe = Enter(Record(FOE, Kind::SHERMAN, {30, 0}));
  Scout();
  const auto read = [](const Ref<PanelDropText>& panel) {
    std::string lines;
    for (const auto& [line, isNumber] : panel->Drops()) lines += line;
    return lines;
  };
  const auto shown = [&](const MapObjId& attacker, int32_t hurt) {
    // Old panels go first, so that the one found below belongs to this hit.
    for (const auto& panel : World::Current().All<PanelDropText>()) panel->GetObject().Destroy();
    Push<client::protocol::MapAttackResult>(
        {.fightAttrObj = {.attackerId = attacker, .defenderId = foe->Id()}, .defenderInfo = {.attrMap = {{2, -hurt}}}});
    const auto panel = World::Current().First<PanelDropText>();
    return panel ? read(panel) : "";
  };
  const std::string gains = "[c35dea]+Exp 33[-] \n[ffff67]+" + GoodsManager::GetGoods(1)->name.Get() + " 36[-] \n";
  // The calls build on each other, as gains not yet told are saved up from hit to hit; their order
  // matters.
  EXPECT_EQ(shown(mine->Id(), 3), "-3" + gains);
  EXPECT_EQ(shown({FRIEND, 1}, 3), "-3");
  // A hit without damage opens no panel, which reads as an empty text.
  EXPECT_EQ(shown(mine->Id(), 0), "");
  EXPECT_EQ(shown(mine->Id(), 2), "-2") << "many hits are told together";
  // One man is left, so a hit of 1 finishes the foe and the gains are told at once.
  Change(foe, [](EnterAttr& attr) { attr.curNum = 1; });
  EXPECT_EQ(shown(mine->Id(), 1), "-1" + gains) << "the last one leaves nothing untold";

  Change(foe, [](EnterAttr& attr) { attr.curNum = 9; });
  EXPECT_EQ(shown(mine->Id(), 3), "-3");
  // Looks for a panel that holds the gains alone, without a damage line, which comes later by
  // itself.
  EXPECT_TRUE(Wait([&] { return std::ranges::count(World::Current().All<PanelDropText>(), gains, read) > 0; }))
      << "nor does a fight that is broken off";
}

TEST_F(PresenterHelpersTest, AnAircraftFallsAheadOfWhereItWasHit) {
  const auto plane = Enter(Record(me, Kind::SPITFIRE, {}));
  ChangeState(plane, {MapObjState::DEAD});
  ASSERT_TRUE(Wait([&] { return static_cast<bool>(plane->GetObject().Below<Corpse>()); }));
  const auto corpse = plane->GetObject().Below<Corpse>();
  Pass(3.5f);
  // Measured from where it was hit: after 3.5 seconds it lies about 86 further along z and near
  // the ground, and its mesh is no longer drawn.
  const Vec3 place = corpse->GetObject().WorldPosition() - origin;
  EXPECT_NEAR(place.y, 0.5, 1.5);
  EXPECT_NEAR(place.z, 86, 3);
  EXPECT_FALSE(corpse->GetObject().Get<MeshRenderer>()->IsEnabled());
}

}  // namespace
}  // namespace kx
