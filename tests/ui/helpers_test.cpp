/*
 * Tests the small tools that panels share: reused rows, countdowns, tabs, red points, stored
 * values, menus and the formatting of times and numbers. Most cases open a tiny panel from text,
 * act on it by taps or by letting time pass, and read the labels back. The formatting cases call
 * static functions and need no panel.
 */
#include "app/Preference.hpp"
#include "app/Utility.hpp"
#include "tests/ui/fixture.hpp"
#include "ui/boxes/KXClickMenu.hpp"
#include "ui/boxes/PanelCommonPopupMenu.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/time/Countdown.hpp"
#include "ui/time/UtilityTools.hpp"
#include "ui/widgets/RedPoint.hpp"
#include "ui/widgets/TabStrip.hpp"

namespace kx {
namespace {

using testing::ElementsAre;

struct Helpers : PanelTest {};

TEST_F(Helpers, RowsAreMadeOnceAndUsedAgain) {
  const auto panel = OpenText(R"(<Column size="300"><Grid name="Grid" perLine="1" cellHeight="40" cellWidth="200">
      <Row name="Proto"><Label literal="pattern"/><Button name="Take" literal="Take"/></Row></Grid></Column>)",
                              false);
  const auto grid = panel->Find("Grid"), proto = grid->Child(0);
  // Fills the grid and gives back each row's name joined to its text, so "0a" is the row named 0
  // showing "a".
  const auto show = [&](std::vector<std::string> names) {
    FillRows(grid, proto, names,
             [](const Ref<Object>& row, const std::string& name) { row->Below<Label>()->SetText(name); });
    std::vector<std::string> shown;
    for (auto& label : grid->AllBelow<Label>()) {
      // A row has two labels, its text and that of its button; the button's is left out.
      if (label->Text() != "Take") shown.push_back(label->GetObject().Parent()->name + label->Text());
    }
    return shown;
  };
  EXPECT_THAT(show({"a", "b", "c"}), ElementsAre("0a", "1b", "2c"));
  const auto third = grid->Find("2");
  EXPECT_EQ(RowOf(third->Find("Take")), 2u);
  // Two rows further down at a cell height of 40 makes 80.
  EXPECT_EQ(third->Position().y, grid->Find("0")->Position().y - 80);
  EXPECT_THAT(show({}), ElementsAre());
  EXPECT_THAT(show({"d", "e", "f", "g"}), ElementsAre("0d", "1e", "2f", "3g"));
  // The row put away by the empty fill is the very same object when it comes back, so references
  // to it stay good.
  EXPECT_EQ(grid->Find("2"), third);
}

TEST_F(Helpers, CountdownsTellWhatIsLeftAndWhenItIsOver) {
  const auto panel = OpenText(R"(<Label literal=" "/>)", false);
  const auto label = panel->Get<Label>();
  int over = 0;
  Countdown::Start(label, 61, {nullptr, [&] { over += 100; }});
  EXPECT_EQ(label->Text(), "1m1s");
  // Starting again on the same label replaces the first countdown. Its callback would add 100, so
  // the final count of 1 shows that it never ran.
  Countdown::Start(label, 2, {nullptr, [&] { ++over; }}, &UtilityTools::TimeParseToHms);
  EXPECT_EQ(label->Text(), "00:00:02");
  Pass(1.2f);
  // Of 2 seconds 0.8 is left, which still reads as one second.
  EXPECT_EQ(label->Text(), "00:00:01");
  EXPECT_EQ(over, 0);
  Pass(1);
  EXPECT_EQ(label->Text(), "00:00:00");
  EXPECT_EQ(over, 1);
  Countdown::Start(label, 3600 + 61);
  // The whole hour passes at once: 3661 less 3600 leaves 61, without a frame for each second.
  OneTime::Sleep(3600);
  Frame();
  EXPECT_EQ(label->Text(), "1m1s");
}

TEST_F(Helpers, TabsTellOnlyTheNewOne) {
  struct Listener : Component {
    std::vector<int> tabs;
    void OnTab(int tab) { tabs.push_back(tab); }
  };
  const auto panel = OpenText(
      R"(<Tabs class="TabStrip"><Tab name="Army" literal="Army" on="true"/><Tab name="Fleet" literal="Fleet"/></Tabs>)",
      false);
  const auto listener = panel->Add<Listener>();
  const auto strip = panel->Get<TabStrip>();
  // Added before the first frame, so the tab that starts switched on is told as well, as the first
  // 0.
  strip->onSelect.Add(listener.Get(), &Listener::OnTab);
  Frame();
  Tap("Fleet");
  Tap("Fleet");
  strip->Select("Army");
  // The second tap on Fleet adds nothing, as it is already selected, while Select by name is told
  // like a tap.
  EXPECT_THAT(listener->tabs, ElementsAre(0, 1, 0));
  EXPECT_EQ(strip->Selected(), 0);
}

TEST_F(Helpers, RedPointsFollowTheLobby) {
  const auto panel = OpenText(
      R"(<Tile icon="mail" class="RedPoint" keys="Mail,BattleHistory"><Badge name="Point" field="_point"/></Tile>)",
      false);
  const auto point = panel->Find("Point");
  EXPECT_FALSE(point->IsActive());
  // The tile names two keys, and setting this one number is enough to show the point. A frame has
  // to run before the point follows.
  RedPoint::Set(10, true);
  Frame();
  EXPECT_TRUE(point->IsActive());
  RedPoint::Set(10, false);
  Frame();
  EXPECT_FALSE(point->IsActive());
}

TEST_F(Helpers, StoredValuesAreUsedLikeVariables) {
  const Preference<int32_t> tab{"tab_{0}_{1}", 2};
  tab.For(1001, 7) = 5;
  EXPECT_EQ(tab.For(1001, 7), 5);
  // Each pair of numbers has a value of its own, and one that was never written gives the default,
  // 2.
  EXPECT_EQ(tab.For(1001, 8), 2);
  const Preference<int64_t> time{"time"};
  // Too large for 32 bits, so it would come back changed if it were cut on the way.
  time = 1'700'000'000'000;
  EXPECT_EQ(time, 1'700'000'000'000);
}

TEST_F(Helpers, MenusOpenTowardsTheMiddle) {
  int chosen = -1;
  for (const Vec3 at : {Vec3{400, -200, 0}, Vec3{-400, 200, 0}, Vec3{400, 200, 0}, Vec3{-400, -200, 0}}) {
    const auto menu = UIManager::ShowCommonPopUpMenu(at, {"MsgBox_OK", "MsgBox_Cancel", "AddProtect_Sure"},
                                                     {nullptr, [&](int entry) { chosen = entry; }});
    menu->Mark(1);
    // The sums are 200, -200, 600 and -600, so each of the four pictures gets its own name.
    Picture("menu" + std::to_string(static_cast<int>(at.x + at.y)));
    const auto bounds = BoundsOf(menu->GetObject(), *menu->GetObject().Parent()->Parent(), false);
    // The menu's middle must lie nearer to the centre than the point it opens at. Vertically 30 is
    // allowed on top.
    EXPECT_LT(std::abs(bounds->Center().x), std::abs(at.x));
    EXPECT_LT(std::abs(bounds->Center().y), std::abs(at.y) + 30);
    Tap(Text("MsgBox_Cancel"));
    EXPECT_EQ(chosen, 1);
    EXPECT_FALSE(menu);
  }
  const auto menu = UIManager::ShowCommonPopUpMenu({}, {"MsgBox_OK"}, {});
  Frame(2);
  // The press alone closes the menu; no release is needed.
  Down({50, 50});
  EXPECT_FALSE(menu);  // pressed elsewhere
}

class MenuRow : public Component {
  COMPONENT_CLASS(MenuRow);

 public:
  void Open() { menu = UIManager::ShowCommonPopUpMenu({400, 200, 0}, {"MsgBox_OK"}, {}); }
  Ref<PanelCommonPopupMenu> menu;
};
// Makes Open known by name, so that click="Open" in the template can find it.
COMPONENT(MenuRow) { Bind<&Self::Open>(type); }

TEST_F(Helpers, AMenuOutlivesTheQuickTapThatOpensIt) {
  const auto row = OpenText(R"(<Button class="MenuRow" text="MsgBox_OK" click="Open"/>)", false);
  Pass(0.3f);
  // Both events are put in without a frame between them. A press elsewhere closes a menu, so the
  // tap that opens this one must not be taken for such a press.
  for (const auto kind : {WindowEvent::TouchDown, WindowEvent::TouchUp}) {
    GetWindow().Inject({.kind = kind, .at = PixelsOf(*row)});
  }
  Frame(3);
  EXPECT_TRUE(row->Get<MenuRow>()->menu);
}

TEST_F(Helpers, ClickMenusCanHaveASecondColumn) {
  // No container is open yet and no window is given, so there is nothing to hold a menu and the
  // result is empty.
  EXPECT_FALSE(KXClickMenuContainer::DoModal({}, {}, {"a"}, {}, {}));
  const auto list = OpenText(R"(<Object size="400" class="KXClickMenuContainer"/>)", false);
  std::vector<std::string> chosen;
  const KXClickMenuDelegate second = {
      nullptr, [&](const Any& data, int entry) { chosen.push_back(data.As<std::string>() + std::to_string(entry)); }};
  // Its callback opens the second column while the first is still handling the choice. It refers
  // to the second delegate, which therefore has to be declared before it.
  const KXClickMenuDelegate first = {nullptr, [&](const Any& data, int entry) {
                                       chosen.push_back(data.As<std::string>() + std::to_string(entry));
                                       if (entry == 1)
                                         KXClickMenuContainer::SecondMenu(second, "duty", {"Adviser", "Soldier"});
                                     }};
  const auto menu =
      KXClickMenuContainer::DoModal(first, "member", {"Write", "Change duty_Second", "Remove"}, {500, -300, 0}, list);
  Pass(0.3f);
  // The ending "_Second" belongs to the entry's definition and is not part of the text on screen.
  Tap("Change duty");
  Frame(2);
  Picture("click_menu");
  Tap("Soldier");
  Pass(0.3f);
  EXPECT_THAT(chosen, ElementsAre("member1", "duty1"));
  EXPECT_FALSE(menu);
}

TEST_F(Helpers, OfTwoWindowsWithClickMenusBothStay) {
  const auto first = OpenText(R"(<Object size="400" class="KXClickMenuContainer"/>)", false);
  const auto second = OpenText(R"(<Object size="400" class="KXClickMenuContainer"/>)", false);
  Frame();
  ASSERT_TRUE(first && second);
  const auto parentFor = [](const Ref<Object>& window) {
    return KXClickMenuContainer::DoModal({}, {}, {"a"}, {}, window)->GetObject().Parent();
  };
  EXPECT_EQ(parentFor(first), first);
  // Without a window given, the menu goes to the one opened last.
  EXPECT_EQ(parentFor({}), second);
  second->Destroy();
  // Closing the second window must leave the first able to hold menus.
  EXPECT_EQ(parentFor(first), first);
}

TEST_F(Helpers, TimesAreToldInTheirLargestUnits) {
  const auto left = [](double seconds) { return Utility::SecondsToTimeLeftString(seconds); };
  // Two neighbouring units at most are told: 90061 is a day, an hour, a minute and a second and
  // gives "1d1h", while 86460 gives "1d", as its hours are zero. 59.9996 is rounded before it is
  // split, so it reads "1m0s" and not "60s".
  EXPECT_THAT((std::vector{left(90061), left(86400), left(86460), left(3600), left(61), left(59), left(0), left(-1),
                           left(59.9996), left(1e300)}),
              ElementsAre("1d1h", "1d", "1d", "1h", "1m1s", "59s", "0s", "--", "1m0s", "NA"));
  const auto wait = [](double seconds) { return Utility::SecondsToTimeLeftMinuteString(seconds); };
  // Parts of a second count as a whole one: 30.2 becomes 31, and 90.5 becomes 91, which is
  // "1m31s".
  EXPECT_THAT((std::vector{wait(30.2), wait(30), wait(90.5), wait(0)}), ElementsAre("<31s", "<30s", "1m31s", ""));

  using Tools = UtilityTools;
  EXPECT_THAT((std::vector{Tools::TimeParseToHmOrMs(3599), Tools::TimeParseToHmOrMs(3600),
                           Tools::TimeParseToHmOrMs(90000), Tools::TimeParseToHourOrMinute(90000),
                           Tools::TimeParseTod_h_m_s(90061000), Tools::TimeParseToHms(90061000)}),
              ElementsAre("59m59s", "01h00m", "25h00m", "1h", "1d 01:01:01", "25:01:01"));
  int refresh = 0;
  EXPECT_EQ(Tools::SetTimeText(refresh, 3661), "1h1m");
  // With hours and minutes on show the text next changes after a minute, so the refresh interval
  // is set to 60 seconds.
  EXPECT_EQ(refresh, 60);
  EXPECT_EQ(Utility::BitsToString(256), "1  0000  0000");
  // 32 digits make eight groups of four, with seven gaps of two spaces: 14.
  EXPECT_EQ(Utility::BitsToString(0xffffffff).size(), 32u + 14);
}

TEST_F(Helpers, NumbersAndWideScreens) {
  // Short forms begin at a million and keep at most five characters before the unit. So 1234567
  // gives "1.234M", but its negative only "-1.23M", as the sign takes a place.
  EXPECT_THAT((std::vector{UIManager::ChangeNumToFormatText(999999), UIManager::ChangeNumToFormatText(1000000),
                           UIManager::ChangeNumToFormatText(1234567), UIManager::ChangeNumToFormatText(12345678),
                           UIManager::ChangeNumToFormatText(2147483647), UIManager::ChangeNumToFormatText(-1234567),
                           UIManager::ChangeNumToFormatText(999999999)}),
              ElementsAre("999999", "1M", "1.234M", "12.34M", "2.147G", "-1.23M", "1000M"));
  EXPECT_FLOAT_EQ(UIManager::GetWideScaleWidth(-300), -400);
  // The fixture's own screen widens by 4/3, as -300 to -400 shows. At 4:3 nothing is widened, so
  // the panel keeps its 200.
  screen.SetSize(1024, 768);
  const auto panel = OpenText(R"(<Sprite sprite="panel" size="200,100"/>)", false);
  UIManager::ResetObjectWidthAndPos(panel, true);
  EXPECT_EQ(panel->Get<Widget>()->Width(), 200);
}

}  // namespace
}  // namespace kx
