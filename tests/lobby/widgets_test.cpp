// Small things of the lobby by themselves.

#include "config/client.hpp"
#include "lobby/PanelGameLobbyHornor.hpp"
#include "lobby/PanelloadingTip.hpp"
#include "resources/LoadingProgressBar.hpp"
#include "resources/ResourceLoader.hpp"
#include "tests/ui/fixture.hpp"

namespace kx {
namespace {

// The tables are loaded ahead of each test body, because the hints are read from them.
struct LobbyWidgetsTest : PanelTest {
  LobbyWidgetsTest() { LoadTables(); }
};

TEST_F(LobbyWidgetsTest, AStripMakesRoomAndLeavesItsRedPointBehind) {
  // Mail has its red point on and More has its own off. Once the strip has moved away, the point
  // on More must stand in for the one out of sight.
  const auto panel = OpenText(R"(
    <Object width="600" height="200">
      <Row class="PanelLobbyBtnEffect" name="Strip" _moveWidth="-300" gap="10">
        <Button name="Mail" literal="Mail"><RedDot name="MailPoint" field="_pad" active="true"/></Button>
        <Button name="More" literal="More" click="ShowBtnList" field="_btMore"><RedDot name="MorePoint" field="_pad"/>
          <Component class="TweenScale" from="1,1,1" to="1.1,1.1,1" loop="pingPong"/></Button>
      </Row>
    </Object>)",
                              false);
  const auto strip = panel->Find("Strip"), point = panel->FindDeep("MorePoint");
  const float rest = strip->Position().x;
  for (int i = 0; i < 3; ++i) {
    Tap("More");
    Pass(0.5f);
    // The first and third taps move the strip by -300, and the second brings it back to where it
    // rested. Half a second lets the movement end before the place is compared.
    const bool isAway = i % 2 == 0;
    EXPECT_FLOAT_EQ(strip->Position().x, isAway ? rest - 300 : rest);
    EXPECT_EQ(point->IsActiveSelf(), isAway);
  }
}

TEST_F(LobbyWidgetsTest, LoadingScreensGiveHints) {
  LoadingProgressBar bar;
  bar.Show();
  const auto panel = world.First<PanelloadingTip>();
  EXPECT_GT(panel->GetObject().Get<Panel>()->depth, panel->GetObject().Parent()->Get<Panel>()->depth) << "seen";
  // Looks the label up at each call, so it reads what is shown at that moment.
  const auto text = [&] { return panel->GetObject().Below<Label>()->Text(); };
  Frame(3);
  std::set<std::string> tips;
  for (const auto& row : ResourceLoader::ConfigSets().GetConfig<path::TInputLoadingtip>())
    tips.insert(row.content.Get());
  std::set<std::string> shown;
  // Which hint comes next isn't laid down here: each text must be one from the table, and over 40
  // looks there must be at least two different ones.
  for (int i = 0; i < 40; ++i) {
    EXPECT_TRUE(tips.contains(text())) << text();
    shown.insert(text());
    Pass(5);
  }
  EXPECT_GT(shown.size(), 1u);
}

TEST_F(LobbyWidgetsTest, TheHonourBadgeShowsFourMedalsAtMost) {
  const auto home = Open("panelGameLobby", ui->_anchorCenter);
  const auto badge = home->Below<PanelGameLobbyHornor>();
  const auto medals = [&](const std::vector<int32_t>& ids) {
    Map<int32_t, int32_t> worn;
    // Places count from 1, so the size before adding, plus one, is the next free place.
    for (const int32_t id : ids) worn.Add(static_cast<int32_t>(worn.Size()) + 1, id);
    badge->UpdateView({.name = "Raider", .curScore = 30, .scoreIcon = "honour_3"}, worn, true);
    std::string shown;
    for (int i = 0; i < 4; ++i) {
      const auto place = home->FindDeep("medal_" + std::to_string(i))->Get<SpriteWidget>();
      shown += place->SpriteName() == "icon_medal_empty" ? '-' : 'x';
    }
    return shown;
  };
  EXPECT_EQ(medals({}), "----");
  // An unknown medal leaves its own place empty, and the one after it doesn't move up.
  EXPECT_EQ(medals({1, 999, 2}), "x-x-") << "nobody knows the second one";
  // The fifth medal has no place and must be passed over without disturbing the other four.
  EXPECT_EQ(medals({1, 2, 3, 4, 1}), "xxxx");
}

}  // namespace
}  // namespace kx
