/*
 * Checks how goods are drawn in a cell, explained in a bubble and counted with a slider, by
 * opening small panels and tapping them. Some expected values depend on static game state, such as
 * the experience rate and the role data, which a test sets before it fills or shows the panel.
 */
#include "config/goods.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "mission/BattleMissionManager.hpp"
#include "tests/ui/fixture.hpp"
#include "ui/boxes/TipManager.hpp"
#include "ui/goods/IconBundleManager.hpp"
#include "ui/goods/PanelGoodsNumOption.hpp"
#include "ui/goods/PanelGoodsTip.hpp"

namespace kx {
namespace {

struct GoodsTest : PanelTest {
  // A fresh copy for each call, so a test can alter its own without touching the next one's.
  static path::Goods Steel() {
    path::Goods steel{.id = 3, .name = "Steel", .goodsType = 2};
    steel.icon = "steel";
    steel.quality = 3;
    steel.fragment = 1;
    steel.tipstype = 1;
    steel.tipsdesc = "Hard.";
    return steel;
  }
};

TEST_F(GoodsTest, ShowWhatTheyAre) {
  const auto cell = OpenText("<Object><Goods name=\"Goods\"/></Object>", false)->Below<PanelPart_Good>();
  const auto part = [&](const char* name) { return cell->GetObject().Find(name); };
  cell->SetData(Steel(), 12, false);
  EXPECT_EQ(part("Icon")->Get<TextureWidget>()->GetTexture(),
            IconBundleManager::Get(IconBundleType::icon_goods, "steel"));
  EXPECT_EQ(part("Border")->Get<SpriteWidget>()->SpriteName(), "quality_3_s");
  EXPECT_TRUE(part("CardMark")->Get<SpriteWidget>()->IsEnabled());
  EXPECT_EQ(part("Count")->Get<Label>()->Text(), "12");

  path::Goods experience = Steel();
  experience.id = 10;
  experience.icon = "no such icon";
  // The rate applies to the goods with id 10: 101 times 1.5 is 151.5, shown as 151. It is static,
  // so it is set back before the checks, or later tests would count with it.
  BattleMissionManager::ExpRate = 1.5f;
  cell->SetData(experience, 101, false);
  BattleMissionManager::ExpRate = 1;
  EXPECT_EQ(part("Count")->Get<Label>()->Text(), "151");
  EXPECT_EQ(part("Icon")->Get<TextureWidget>()->GetTexture(), Texture::Missing());
}

TEST_F(GoodsTest, TellMoreWhenTapped) {
  const auto panel =
      OpenText(R"(<Object><Goods name="a" offset="-300,0"/><Goods name="b" offset="500,350"/></Object>)", false);
  for (const char* name : {"a", "b"}) {
    const auto goods = panel->Find(name);
    goods->Get<PanelPart_Good>()->SetData(Steel(), 1, true);
    Tap(goods);
    const auto tip = world.First<PanelGoodsTip>();
    ASSERT_TRUE(tip);
    const Rect bubble = *BoundsOf(*tip->GetObject().Find("Bubble"), *ui->_anchorCenter);
    const float x = goods->Position().x;
    // The bubble opens towards the middle: for "a" at -300 it begins to the right of the goods,
    // for "b" at 500 it ends to the left of them.
    EXPECT_TRUE(x < 0 ? bubble.x > x : bubble.x + bubble.width < x) << name;
    // Here y grows upwards, so this is the bubble's upper edge. It matters for "b", which sits as
    // high as 350.
    EXPECT_LT(bubble.y + bubble.height, 384);
    Tap(Vec2{20, 20});
    // The reference turns false once the tip is destroyed, which a tap elsewhere does.
    EXPECT_FALSE(tip);
  }
}

TEST_F(GoodsTest, AreCounted) {
  const auto option = OpenText(R"(<Column class="PanelGoodsNumOption" active="false"><Label field="_num" literal=" "/>
      <Slider field="_slider" value="0.5" change="OnSilderChange"/><Button name="ok" literal="OK" click="OnBuildClick"/></Column>)",
                               false)
                          ->Get<PanelGoodsNumOption>();
  int told = 0;
  // With nothing to count the panel stays hidden.
  option->Init(0, {});
  EXPECT_FALSE(option->GetObject().IsActive());
  option->Init(7, [&] { told = option->GoodsNum(); });
  // The slider starts at 0.5, and half of 7 is 3.5, cut to 3.
  EXPECT_EQ(option->GoodsNum(), 3);
  option->GetObject().Below<Slider>()->SetValue(0);
  // Even at the slider's lowest end one is counted, not zero.
  EXPECT_EQ(option->GoodsNum(), 1);
  option->GetObject().Below<Slider>()->SetValue(1);
  Tap(option->GetObject().Find("ok"));
  // The callback reads the number from the option itself, so it has to run before the option is
  // destroyed.
  EXPECT_EQ(told, 7);
  EXPECT_FALSE(option) << "hidden, it would keep touches from the map";
}

TEST_F(GoodsTest, AndOtherThingsAreExplainedByABubble) {
  GameLobbyManager::RoleData.isCheckServer = false;
  const auto panel = OpenText(R"(<Object><IconButton icon="info" class="UITip" key="Tip_CryStal"/></Object>)", false);
  Frame();
  const auto button = panel->Child(0);
  Tap(button);
  const auto tip = TipManager::Instance();
  ASSERT_TRUE(tip);
  EXPECT_THAT(tip->GetObject().Below<Label>()->Text(), testing::StartsWith("Crystals come back by themselves"));
  // The same tip is hidden by the press and shown again by the release, not destroyed, so the
  // reference stays good for the rest of the test.
  Down(PixelsOf(*button));
  EXPECT_FALSE(tip->GetObject().IsActive());
  Up(PixelsOf(*button));
  EXPECT_TRUE(tip->GetObject().IsActive());
  Down({20, 20});
  EXPECT_FALSE(tip->GetObject().IsActive());

  LoadTables();
  GameLobbyManager::RoleData.vipLevel = 2;
  TipManager::ShowTips("Tip_CryStal", {});
  // Text() keeps the colour marks, so they are part of what is matched.
  EXPECT_THAT(tip->GetObject().Below<Label>()->Text(), testing::HasSubstr("up to [66CC00]1020[-]"));
}

}  // namespace
}  // namespace kx
