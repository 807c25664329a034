/*
 * Feeds hand-made data to alliance widgets and checks what comes out: which sprites a flag draws,
 * which alliances each view of the join list picks and how it orders them, and which texts the
 * technology popup shows. The flag and popup tests need LoadTables before their widget is opened.
 * The join list test calls a static function on plain data and opens no window.
 */
#include <gmock/gmock.h>

#include "alliance/PanelLobbyManageGang.hpp"
#include "alliance/UIGangFlag.hpp"
#include "alliance/join/PanelLobbyJoinGang.hpp"
#include "alliance/tech/PanelGangTechDetail.hpp"
#include "alliance/widgets/PanelGangFlag.hpp"
#include "tests/ui/fixture.hpp"

namespace kx {
namespace {

using GangWidgetTest = PanelTest;

TEST_F(GangWidgetTest, AFlagShowsItsClothAndStars) {
  LoadTables();
  const auto slot = OpenText(R"(<Window><GangFlag size="200"/></Window>)", false)->Below<UIGangFlag>();
  const struct {
    protocol::common::GangFlagBean bean;
    const char* cloth;
    bool shines;
    int stars;
  } cases[] = {{{"nobadge", 4, 10021}, "bg_gang_badage", false, 0},
               {{"gang_Badge_1001", 1, 5}, "bg_gang_red", false, 0},
               {{"gang_Badge_1001", 4, 10011}, "bg_gang_org", true, 3},
               {{"gang_Badge_1001", 5, 10012}, "bg_gang_org", false, 1},
               {{"gang_Badge_1001", 9, 1002}, "bg_gang_purple", false, 2}};
  for (const auto& [bean, cloth, shines, stars] : cases) {
    slot->UpdateView(bean, false);
    std::vector<std::string> shown;
    for (const auto& sprite : slot->GetObject().AllBelow<SpriteWidget>()) {
      // A sprite whose colour has no red counts as hidden, so one tinted black is skipped although
      // it is still below the slot.
      if (sprite->GetColor().r > 0) shown.push_back(sprite->SpriteName());
    }
    EXPECT_THAT(shown, testing::Contains(cloth));
    // The bool is compared as 0 or 1, so a second spark would fail as well.
    EXPECT_EQ(std::ranges::count(shown, "spark"), shines) << bean.flagLevel;
    EXPECT_EQ(std::ranges::count(shown, "star"), stars) << bean.scoreLevel;
  }
  // The same slot took all the beans, so a single PanelGangFlag means that UpdateView reuses the
  // flag it has.
  EXPECT_EQ(slot->GetObject().AllBelow<PanelGangFlag>(true).size(), 1u);
}

TEST_F(GangWidgetTest, TheViewsOfAlliancesToJoinChooseAndSort) {
  using Panel = PanelLobbyJoinGang;
  List<Panel::Gang> gangs;
  for (int32_t i = 1; i <= 40; ++i) {
    gangs.Add({.gangId = i,
               .rankId = i == 6 ? -1 : i,
               .gangersNum = i <= 5    ? 25
                             : i == 40 ? 20
                                       : 10,
               .gangersMax = 25,
               .applyState = i % 20 == 0,
               .createTime = i});
  }
  // Five of the 40 alliances are full with 25 of 25, which leaves 35, so the 30 is a limit on the
  // length of the list.
  const auto recommended = Panel::Select(gangs, Panel::Recommended);
  EXPECT_EQ(recommended.Size(), 30u);
  EXPECT_TRUE(std::ranges::none_of(recommended, [](auto& gang) { return gang.gangId <= 5; })) << "full ones";
  // Indexes are one less than the ids. Alliance 40 leads with 20 members against 10, ranks 7 and 8
  // follow, and 6 comes last because its rank is -1.
  const auto few = Panel::Select({gangs[5], gangs[7], gangs[6], gangs[39]}, Panel::Recommended);
  EXPECT_EQ((std::vector{few[0].gangId, few[1].gangId, few[2].gangId, few[3].gangId}),
            (std::vector<int64_t>{40, 7, 8, 6}));
  EXPECT_EQ(Panel::Select(gangs, Panel::Ranked)[29].gangId, 30);
  EXPECT_EQ(Panel::Select(gangs, Panel::Newest)[0].gangId, 40);
  // applyState is set for multiples of 20, here 20 and 40.
  EXPECT_EQ(Panel::Select(gangs, Panel::Applied).Size(), 2u);
  EXPECT_EQ(Panel::Select(gangs, Panel::All).Size(), 40u);
}

TEST_F(GangWidgetTest, ATechnologyWithLevelsTellsWhatTheNextOneNeeds) {
  LoadTables();
  const auto detail = OpenPopup<PanelGangTechDetail>();
  detail->SetData({.techId = 1, .curlevel = 1});
  EXPECT_TRUE(Shows("Better boots") && Shows("Technology centre at level 2"));
  detail->SetData({.techId = 1, .curlevel = PanelGangTechDetail::MaxLevel});
  EXPECT_EQ(std::ranges::count(ShownTexts(), Text("LOBBY_REFIT_TECH_DETAIL_MAX_LEVEL")), 2);
}

}  // namespace
}  // namespace kx
