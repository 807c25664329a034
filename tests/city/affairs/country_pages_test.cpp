/*
 * Plays through the windows on a player's country: studying leadership, troop limits, renaming a
 * city, moving the capital and reading an alliance's log. The tests tap and type as a player would
 * and read the texts on the screen, while OnServer prepares the server's side and Push hands the
 * client a ready-made message. Server changes reach the client with a delay, so a step that
 * depends on one waits for its text or value first. The log lines and the leadership arithmetic
 * are also checked directly, without a window.
 */
#include "city/affairs/cities/gang_log.hpp"
#include "city/affairs/country/PanelRoleDetail.hpp"
#include "city/affairs/leadership/LeaderStudy.hpp"
#include "city/bubbles/BubbleEventManager.hpp"
#include "resources/ResourceLoader.hpp"
#include "server/battle/commanders/levels.hpp"
#include "tests/city/affairs/affairs.hpp"
#include "tests/city/double_tap.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/lists/PanelScrollView.hpp"

namespace kx {
namespace {

using namespace ls::protocol::globallist;
using testing::ElementsAre;

struct CountryPagesTest : AffairsTest {
  // Return ends the entry, and the frame after it lets the window take in the new value before the
  // test reads it.
  void TypeInto(const Ref<Object>& input, const std::string& text) {
    Tap(input);
    Type(text);
    Key("Return");
    Frame();
  }
};

TEST_F(CountryPagesTest, StudyRaisesLeadershipAndLinesLeadToTheMap) {
  Enter();
  const MapObjId village = Win(Kind::VILLAGE);
  Win(Kind::CITY);
  OnServer([](server::Commander& player) { player.Capital()->SetLevel(3), player.NoteCityChange(); });
  Open();
  Says("8800/h");
  Says("7/10");
  Picture("country");
  TapIn("btnLeadership");
  Says("Leadership can be studied from battle level 2 on. Goals and victories raise yours.");
  Picture("leadership-closed");
  TapIn("Close");

  OnServer([](server::Commander& player) { server::GainExperience(player, 200); });
  Says("7/14");
  // Read before anything is chosen, because the check after the study expects exactly 600 less.
  const int32_t steel = Steel();
  TapIn("btnLeadership");
  Says("0/100");
  EXPECT_FALSE(In("improve")->Get<Button>()->IsEnabled());
  Tap(In("money")->Find("more"));
  Says("1/100");
  // One point comes from money and 24 from the steel, which fits a quarter point per unit with the
  // fraction dropped: 99 / 4 = 24.75.
  TypeInto(In("steel")->Find("input"), "99");
  Says("25/100");
  Tap(In("steel")->Find("input"));
  Type("99");
  Key("Escape");
  Frame();
  EXPECT_TRUE(In("improve")) << "Escape leaves the field alone";
  TapIn("right");
  Says("1/100");  // the steel was the other city's
  TapIn("left");
  // The first city is back once nothing lies further left; only then is the steel field tapped
  // next the right one.
  Wait([] { return !In("left"); });
  Tap(In("steel")->Find("input"));
  Type("99");
  // Leaves the field by a tap instead of Return, so the 99 must be taken over before the amount
  // box opens as the third popup.
  Tap(In("steel")->FindDeep("amount"));
  ASSERT_TRUE(Wait([] { return UIManager::PopupNum() == 3; }));
  EXPECT_TRUE(Shows("25/100")) << "without Enter, too";
  Type("600");
  Picture("leadership-amount");
  TapSaid("OK");
  // 600 steel make 150 points, 151 with the one from money. 100 of them complete the first level,
  // and 51 count toward the 400 of the next.
  Says("51/400");
  Picture("leadership");
  TapTwice(*this, [] { return In("improve"); });
  Says("16");
  EXPECT_TRUE(Wait([&] { return Steel() == steel - 600; }));
  TapIn("Close");
  Says("7/16");

  TapIn("btnTroopLimit");
  Says("8");
  TapSaid("Lv.1[ff0000]<3[-]");
  Picture("troop-limit");
  TapIn("btnJump");
  EXPECT_FALSE(UIManager::Popuping());

  Open();
  // The yield of the village works as a link: it closes the windows and selects the village on the
  // map.
  TapSaid("400/h");
  EXPECT_FALSE(UIManager::Popuping());
  EXPECT_THAT(SelectedIds(), ElementsAre(village));

  const auto detail = OpenPopup<PanelRoleDetail>();
  Says("8800/h");
  Picture("detail-country");
  detail->ShowCityDetail(Player()._capitalName);
  Says("630/h");
  Picture("detail-city");
  TapSaid("90/h");
  EXPECT_FALSE(UIManager::Popuping());
}

TEST_F(CountryPagesTest, ACityIsRenamedProtectedAndMadeTheCapital) {
  Enter();
  const MapObjId second = Win(Kind::CITY);
  OnServer([](server::Commander& player) {
    // 45 crystals have to end as 5, so renaming the city and moving the capital take 40 together.
    player.role.crystal = 45;
    // With one name for both cities, only the capital's suffix tells them apart in the titles.
    for (server::Unit* city : server::CitiesOf(player)) city->seen.name = "Twin";
    player.NoteCityChange();
  });
  Open("resource");
  Says("Twin  Lv.1" + Localization::Get("CAPITAL_CITY"));
  Picture("cities");
  EXPECT_FALSE(In("setCapital")->Get<Button>()->IsEnabled());
  TapIn("convert");
  WaitFor(Localization::Get("Country_NoBusiness"));

  // Both rows read alike, so the other city is picked by its index in the list and not by its
  // text.
  Tap(In("Grid")->Above<PanelScrollView>()->Find(1));
  Wait([] { return !Said("Twin  Lv.1" + Localization::Get("CAPITAL_CITY")); });
  TapIn("changeName");
  Wait([] { return UIManager::PopupNum() == 2; });
  Frame(5);
  Type("Avon");
  Tap(&UIManager::TopPopup()->AllBelow<Button>().back()->GetObject());
  Says("Avon  Lv.1");
  TapIn("setCapital");
  TapIn("bt1");
  Says("Avon  Lv.1" + Localization::Get("CAPITAL_CITY"));
  EXPECT_TRUE(Wait([&] { return Player()._capitalId == second.instance && Player()._crystal == 5; }));

  TapSaid("Twin  Lv.1");
  Wait([] { return !Said("Make capital"); });
  TapIn("buyProtect");
  TapSaid("Free (1)");
  WaitForAnswers();
  TapIn("Close");
  Wait([] { return UIManager::PopupNum() == 1 && In("shield"); });
  Picture("cities-cooling");

  OnServer([&](server::Commander& player) {
    // The last value ties the trade office to the new capital. With it, the button that reported
    // no business before opens a shop.
    player.battle.Place({player.id, Kind::TRADE_OFFICE, player.Capital()->Place(), 1, 1, second.instance});
  });
  TapSaid("Avon  Lv.1");
  TapIn("btClose");
  Open();
  Says("Avon  Lv.1" + Localization::Get("CAPITAL_CITY"));
  TapIn("convert");
  EXPECT_TRUE(Wait([] { return ToLower(UIManager::TopPopup()->name) == "paneltraderandomstore(clone)"; }));
}

TEST_F(CountryPagesTest, AnAllianceCityShowsItsLogAndExileNothing) {
  Enter();
  Open("resource");
  const Text city = "Alliance City 7";
  const int64_t now = GameLobbyManager::ServerTime(), hour = 3'600'000;
  // The age is subtracted from one fixed server time, so the order of the entries doesn't depend
  // on how fast the test runs.
  const auto log = [&](int64_t age, int32_t type, int32_t pattern, Text first, Text goods, Text carriers = "") {
    return GangLogInfo{now - age, type, pattern, {{"{0}", first}, {"{1}", city}, {"{2}", goods}, {"{3}", carriers}}};
  };
  // Entries are given out of order and must come out newest first. Types 5 and 6 list goods in
  // groups of four with the amount last, so "a|1|2|3" reads ax3; type 7 uses pairs, so "a|3" reads
  // ax3 too. An incomplete group is dropped: the trailing "c" vanishes, and Di's entry yields no
  // line at all. The entry of Alliance City 8 is left out as another city's.
  const List<GangLogInfo> logs = {
      log(25 * hour, 7, 701, "Ada", "a|3|b|5"),     log(0, 5, 501, "[ff0000]Bo", "a|1|2|3|b|4|5|6|c"),
      log(hour, 5, 502, "Cy", "a|1|2|3", "junk|1"), log(2 * hour, 6, 601, city, "a|1|2|3"),
      log(3 * hour, 5, 501, "Di", "a|1|2"),         {now, 5, 501, {{"{1}", "Alliance City 8"}}}};
  std::vector<std::string> lines;
  for (const GangLogShow& line : GangLogOf(logs, city)) lines.push_back(line.content);
  EXPECT_THAT(lines, ElementsAre(Verbatim("[ff0000]Bo") + " donated ax3 to Alliance City 7.",
                                 Verbatim("[ff0000]Bo") + " donated bx6 to Alliance City 7.",
                                 "Cy donated ax3 to Alliance City 7, carried by .",
                                 "Sent:\u00a0ax3 went from Alliance City 7 to Alliance City 7.",
                                 "Ada spent ax3、bx5 on building in Alliance City 7."));
  // Ages are cut to whole units: one millisecond short of a minute is still "just now", and 49
  // hours are 2 days.
  EXPECT_EQ("just now", GangLogAge(59'999));
  EXPECT_EQ("1\u00a0hour ago", GangLogAge(hour));
  EXPECT_EQ("2\u00a0days ago", GangLogAge(49 * hour));

  const CityBean ofGang{.id = {int64_t(2) << 60, 1},
                        .type = CityBean::GangCity,
                        .name = city,
                        .resMap = {{1, {700}}, {3, {50, 0, 900}}},
                        .level = 2,
                        .gangMember = CityBean::eMember};
  const CityBean wonder{.id = {ofGang.id.owner, 2}, .type = Kind::ALLIANCE_WONDER, .name = "Citadel", .level = 1};
  Push<CityAndResRep>({.cityList = {ofGang, wonder, {.id = {Player()._id, 9}, .type = Kind::CITY, .name = "Own"}},
                       .gangLogList = logs});
  TapSaid("Citadel  Lv.1");
  EXPECT_TRUE(In("donate")) << "it is the alliance's, too";
  TapSaid("Alliance City 7  Lv.2");
  // The first and third numbers of good 3 are the ones shown, from {50, 0, 900}.
  Says("50/900");
  EXPECT_FALSE(In("changeName")->Get<Button>()->IsEnabled());
  Picture("cities-alliance");
  TapIn("donate");
  WaitFor(Localization::Get("AllCityNotHaveBusiness"));

  // Now the list has no city of the player's own. The alliance's city alone doesn't fill the page,
  // so the exile text takes its place.
  Push<CityAndResRep>({.cityList = {ofGang}});
  EXPECT_TRUE(Said(Localization::Get("Country_Exile")));
  EXPECT_FALSE(In("donate"));
}

TEST_F(CountryPagesTest, AStudyTakesNoMoreThanItCanUse) {
  ASSERT_TRUE(EnterLobby());
  const auto& levels = ResourceLoader::ConfigSets().GetConfig<path::TLeaderShipPointLevel>();
  LeaderStudy study(levels, {.fortuneScale = 1, .steelScale = 0.5f, .oilScale = 2, .studyLeader = 8, .exp = 100});
  // At half a point per steel, 3 units give no more than 2 do, so the odd one is handed back. The
  // next amount that adds a point is 4.
  study.Choose(Good::STEEL, 3);
  EXPECT_EQ(2, study.Chosen(Good::STEEL));
  EXPECT_EQ(4, study.NextStep(Good::STEEL));
  study.Choose(Good::RUBBER, 50);
  EXPECT_EQ(0, study.Chosen(Good::RUBBER)) << "it is worth nothing";
  // An excessive amount is cut to what the remaining levels hold: 8100 for level 8 and 10000 for
  // level 9, less the 100 already earned and the 1 from steel, which is 17999. That leaves no room
  // for the oil chosen afterwards.
  study.Choose(Good::MONEY, INT32_MAX);
  EXPECT_EQ(8100 + 10000 - 100 - 1, study.Chosen(Good::MONEY));
  EXPECT_EQ((LeaderStudy::Preview{9, 10000}), study.Outcome());
  study.Choose(Good::OIL, 5);
  EXPECT_EQ(0, study.Chosen(Good::OIL));

  // Level 10 is the end of the table, so there is nothing left to choose for.
  LeaderStudy complete(levels, {.fortuneScale = 1, .studyLeader = 10});
  complete.Choose(Good::MONEY, 5);
  EXPECT_FALSE(complete.HasChoice());
}

}  // namespace
}  // namespace kx
