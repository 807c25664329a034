// The strips at the top of a battle's screen, and the war news behind them.

#include "battlefield/news/PanelBattleProgress.hpp"
#include "battlefield/news/PanelSceneWinPoint.hpp"
#include "battlefield/news/PanelWarNews.hpp"
#include "battlefield/news/PanelWarNewsSituation.hpp"
#include "battlefield/news/WarNewsRankLine.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/standing/ranks.hpp"
#include "server/words.hpp"
#include "server/world.hpp"
#include "store/boxes/PanelGoodsResultShow.hpp"
#include "tests/battlefield/hud/hud.hpp"
#include "tests/ui/fixture.hpp"

namespace kx {
namespace {

using namespace ls::protocol::battlearrange;
using namespace ls::protocol::battlefield;

// Reads the strip by object paths and plays the server's part by running code on the battle that
// the client is in. A battle has to be entered before the strip is read or a rival is added.
struct WarNewsTest : HudTest {
  static Ref<Object> InStrip(std::string_view path) {
    return World::Current().First<PanelBattleProgress>()->GetObject().Find(path);
  }
  static std::string MyRank() { return ShownTexts(InStrip("rank/myRank")).at(0); }
  // Two frames pass first, for right after a tap nothing may be waiting yet, and the condition
  // would hold before the request has gone out.
  bool WaitForAnswer() {
    Frame(2);
    return Wait([] { return !UIManager::IsWaiting(); });
  }
  // The points count as fighting and carry their reason along, which the log spells out later: 720
  // for Bo reads "Bo: +720 for taking Port Pellmouth".
  void AddRival(const std::string& name, int32_t points) {
    OnServer([&](server::Commander& me) {
      server::World& world = me.battle.world;
      Earn(me.battle.Join(world.AddRole(world.AddAccount(), name)), {.fighting = points},
           server::Words("POINTS_FOR_CAPTURE", "Port Pellmouth"));
    });
  }
};

TEST_F(WarNewsTest, TakingAVillageMovesStripRanksAndLists) {
  ASSERT_TRUE(EnterBattle());
  // With his score wiped the player has 0 against Bo's 9, hence rank 2; Cy's equal 0 doesn't push
  // him down to 3.
  OnServer([](server::Commander& me) { me.State<server::Score>() = {}; });
  AddRival("Bo", 9);
  AddRival("[ff0000]Cy", 0);
  ASSERT_TRUE(Wait([] { return MyRank() == "2" && Shows("Bo"); }));
  OnServer([](server::Commander& me) {
    const auto isVillage = [](const server::Unit* unit) { return unit->kind.id == Kind::VILLAGE; };
    // The result is dereferenced twice, as an iterator and as the pointer behind it, so the
    // villagers must still hold a village here. Its points have to lift the player past Bo's 9 for
    // rank 1.
    HandOver(**std::ranges::find_if(me.battle.UnitsOf(server::VILLAGERS), isVillage), me.id);
    Surrender(me.battle.commanders.rbegin()->second);
  });
  ASSERT_TRUE(Wait([] { return MyRank() == "1"; }));
  Picture("strip");

  Tap(InStrip("rank/myRank"));
  ASSERT_TRUE(WaitFor("Your place"));
  Picture("news_commanders");
  Tap("Territory");
  ASSERT_TRUE(WaitFor("Villages") && WaitForAnswer());
  // The labels are counted from the end of the line: the fourth from last is the number of
  // villages, 1 after the handover.
  const auto own = InPopup("cities")->Below<WarNewsRankLine>()->GetObject().AllBelow<Label>();
  EXPECT_EQ(own[own.size() - 4]->Text(), "1");
  Tap("Alliances");
  ASSERT_TRUE(WaitFor("There is no alliance in this battle."));
  EXPECT_TRUE(CanTap("Join one"));
  Picture("news_no_alliances");
  // South comes first in the message but has rank 2, so a list in order of arrival would fail the
  // check of heights. North has 5 of 5 members and must be marked as full.
  Push<LogicGangRankRep>({{{.gangId = 7, .rank = 2, .name = "South", .leader = "Bo", .battleMax = 5},
                           {.gangId = 8, .rank = 1, .name = "North", .score = 90, .battleNum = 5, .battleMax = 5}}});
  Frame();
  EXPECT_GT(LabelOf("North")->GetObject().WorldPosition().y, LabelOf("South")->GetObject().WorldPosition().y);
  EXPECT_TRUE(Shows("5/5" + Localization::Get("FULL")));
  Picture("news_alliances");

  Tap("Commanders");
  // The ranks run against the expected order. Holder is third but has a city, Exile is second
  // without one, and Quit comes last in spite of rank 1 and 3 cities, being the one record that
  // doesn't set isQuit to false. None of the three is the player.
  Push<LogicAllMemberRankRep>(
      {.allMemberList = {
           {.roleId = 91, .rank = 1, .name = "Quit", .cityNum = 3},
           {.roleId = 92, .rank = 2, .name = "Exile", .isQuit = false},
           {.roleId = 93, .rank = 3, .name = "Holder", .isQuit = false, .rankChange = 77, .cityNum = 1}}});
  Frame();
  const auto height = [](const char* name) { return LabelOf(name)->GetObject().WorldPosition().y; };
  EXPECT_TRUE(height("Holder") > height("Exile") && height("Exile") > height("Quit"));
  EXPECT_TRUE(Shows("Your place")) << "though the player isn't listed";
  Picture("news_without_own");
  Tap("Holder");
  EXPECT_TRUE(WaitFor("Add as friend"));
  Picture("news_menu");
}

TEST_F(WarNewsTest, AStagesPrizeIsCollectedOnce) {
  ASSERT_TRUE(EnterBattle());
  AddRival("Bo", 720);
  int32_t money = 0;
  OnServer([&](server::Commander& me) {
    // Taken before the prize, so that the last look at the server can tell one payment of 100 from
    // none or two.
    money = me.role.money;
    Earn(me, {.building = 150});
  });
  ASSERT_TRUE(WaitFor("400") && WaitFor("Bo"));  // the next stage
  Picture("strip_stage");
  EXPECT_GT((PixelsOf(*InStrip("rank/time")) - PixelsOf(*InStrip("stage"))).y, 20) << "one lies on the other";
  Tap(InStrip("stage"));
  ASSERT_TRUE(WaitFor("A foothold"));
  EXPECT_TRUE(Shows("Taking any of these"));
  Picture("news_victory");
  Tap(Localization::Get("BTN_GET_REWARD"));
  ASSERT_TRUE(Wait([] { return World::Current().First<PanelGoodsResultShow>() != nullptr; }));
  World::Current().First<PanelGoodsResultShow>()->OnOk();
  ASSERT_TRUE(WaitFor("Collected"));
  OnServer([&](server::Commander& me) { EXPECT_EQ(me.role.money, money + 100); });
  Tap("Your rival's");
  ASSERT_TRUE(WaitForAnswer());
  // The line is compared by its end, which leaves open what the log puts before the name.
  EXPECT_THAT(ShownTexts(), testing::Contains(testing::EndsWith("Bo: +720 for taking Port Pellmouth")));
  Picture("news_log");
}

TEST_F(WarNewsTest, TheStripFollowsRaceAndVoteAndAlliancesHaveTheirLogs) {
  ASSERT_TRUE(EnterBattle(THREE_RIVERS));
  EXPECT_TRUE(WaitFor(Localization::Get("PARTY_RAIDERS"))) << "there is no other alliance";
  // The time is in milliseconds: 86'400'000 are exactly one day, shown as "01" and "00". The name
  // loses its bracketed part, and the flags that aren't set here give "0/0".
  Push<BattlefieldVictoryProgressRes>({.leftTime = 86'400'000, .ownerName = "Iron Guard(IG)", .ownerRank = 7});
  EXPECT_THAT(ShownTexts(InStrip("progress")), testing::IsSupersetOf({"Iron Guard", "7th", "01", "D", "00", "0/0"}));

  const auto shown = [] {
    return std::tuple(InStrip("vote/champion")->IsActive(), InStrip("vote/other")->IsActive(),
                      InStrip("vote/other/effect")->IsActive());
  };
  // These messages build on one another, so their order matters. State 1 for the player's own
  // alliance shows the champion's part, state 2 the other one; the box state 4 lights the effect,
  // and the answer to a vote puts it out while the part stays.
  Push<NotifyCanDeclareWin>({1, Player()._ganId});
  EXPECT_EQ(shown(), std::tuple(true, false, false));
  Push<NotifyCanDeclareWin>({2});
  Push<CheckMyVoteBoxStateRep>({4});
  EXPECT_EQ(shown(), std::tuple(false, true, true));
  Push<DeclareWinVoteRep>({});
  EXPECT_EQ(shown(), std::tuple(false, true, false));
  Picture("strip_alliances");
  // State 1 again, but for an alliance that isn't the player's, so neither part may show.
  Push<NotifyCanDeclareWin>({1, 12345});
  EXPECT_EQ(shown(), std::tuple(false, false, false));

  Tap(InStrip("progress"));
  ASSERT_TRUE(WaitFor("There is no alliance in this battle."));
  Push<LogicGangRankRep>({{{.gangId = 8, .rank = 1, .name = "North", .flag = 75'000}}});
  ASSERT_TRUE(WaitFor("75000/100000"));
  Picture("news_race");
  // An alliance's log takes the place of the tabs, which is why "Commanders" is gone until the way
  // back is tapped.
  Tap(Beside("North", "log"));
  ASSERT_TRUE(WaitFor("No points have been earned yet."));
  EXPECT_FALSE(Shows("Commanders"));
  Picture("news_race_log");
  Tap(InPopup("back"));
  EXPECT_TRUE(Shows("Commanders"));
}

TEST_F(WarNewsTest, WhoJoinsTheLeadingAllianceMayDeclareVictory) {
  ASSERT_TRUE(EnterBattle(THREE_RIVERS));
  const auto mayDeclare = [] { return InStrip("vote/champion")->IsActive(); };
  server::Alliance* crows = nullptr;
  OnServer([&](server::Commander& me) {
    server::World& world = me.battle.world;
    server::Commander& bert = me.battle.Join(world.AddRole(world.AddAccount(), "Bert"));
    // The pointer outlives this call and is used in the two later ones, so the world has to keep
    // the alliance at its address.
    crows = &server::FoundAlliance(world, bert.role, "Crows", "gang_Badge_1003");
    server::Earn(bert, {.building = 100});
    // 48 hours are 172,800 seconds of battle.
    me.battle.seconds = 48 * 60 * 60;
    world.Skip(2000);
  });
  // Time for a wrongly sent right to arrive; without it the check would pass merely because
  // nothing had come yet.
  Pass(1);
  EXPECT_FALSE(mayDeclare());
  OnServer([&](server::Commander& me) { server::AddMember(me.battle.world, *crows, me.role); });
  EXPECT_TRUE(Wait(mayDeclare));
  OnServer([&](server::Commander& me) { server::RemoveMember(me.battle.world, *crows, me.role); });
  EXPECT_TRUE(Wait([&] { return !mayDeclare(); }));
}

TEST_F(WarNewsTest, AMarkOfPointsStaysWhereItsObjectWasUntilItHasFaded) {
  ASSERT_TRUE(EnterBattle());
  const auto target = Object::Create("Target");
  target->SetPosition(Capital());
  const auto mark = UIManager::AddSceneUI("Panels", "panelSceneWinPoint");
  mark->Get<PanelSceneWinPoint>()->Init(target);
  // The mark needs frames in which its target still exists, to learn the place it must keep
  // afterwards.
  Frame(2);
  target->Destroy();
  Frame(2);
  // The mark belongs 30 pixels off the capital: with the capital at y 400 it is expected at 370,
  // and 370 - 400 + 30 leaves 0. Less than one pixel is allowed for rounding.
  EXPECT_LT((PixelsOf(*mark) - PixelsOf(Capital()) + Vec2{0, 30}).Length(), 1);
  Pass(2.5f);
  // The reference doesn't keep the mark alive; it turns false once the object has been destroyed.
  EXPECT_FALSE(mark);
}

// Static rules of the panels, which need neither a server nor a battle.
struct WarNewsRulesTest : PanelTest {};

TEST_F(WarNewsRulesTest, ShortNamesStandInBrackets) {
  // A short name counts if its brackets close the whole name. With text after them, in the wrong
  // order or without an opening one, both functions give the name back unchanged.
  const std::array<const char*, 3> cases[] = {{"Iron Guard(IG)", "Iron Guard", "IG"},
                                              {"(IG)Iron", "(IG)Iron", "(IG)Iron"},
                                              {"A)b(c", "A)b(c", "A)b(c"},
                                              {"Plain)", "Plain)", "Plain)"}};
  for (const auto& [name, without, shortName] : cases) {
    EXPECT_EQ(PanelBattleProgress::RemoveShortName(name), without);
    EXPECT_EQ(PanelBattleProgress::GetShortName(name), shortName);
  }
}

TEST_F(WarNewsRulesTest, BarsChangeTheirColourAtTheThresholds) {
  const auto fill = Object::Create("Fill")->Add<SpriteWidget>();
  // A threshold belongs to the upper colour, as 0.39 and 0.4 show. The values are floats: 0.7f is
  // slightly less than the double 0.7, so a comparison with doubles would pick the wrong sprite.
  // The first pair is spelt out to give the list its type.
  for (const auto& [value, sprite] : {std::pair(0.39f, "process_green"),
                                      {0.4f, "progress_front"},
                                      {0.7f, "process_red"},
                                      {0.9f, "process_darkred"},
                                      {1.0f, "process_gold"}}) {
    PanelWarNews::SetProgressColor(fill, value, false);
    EXPECT_EQ(fill->SpriteName(), sprite);
  }
}

TEST_F(WarNewsRulesTest, MalformedRulesAreLeftOut) {
  // Announced beforehand, since the parser is expected to log a fault for the entry without a "#".
  AllowFault("panelSituation :c");
  const auto rules = PanelWarNewsSituation::ParseRules("a#10*b#20*c");
  // The stars part the entries and "#" parts name from points, so "a" and "b" remain; the size
  // must be certain before rules[1] is read.
  ASSERT_EQ(rules.size(), 2u);
  EXPECT_EQ(rules[1].name + rules[1].points, "b20");
  EXPECT_THAT(Logged(), testing::HasSubstr("panelSituation :c"));
}

}  // namespace
}  // namespace kx
