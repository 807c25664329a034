/*
 * Feeds battle results into the result window and checks its headings, pages and the collecting of
 * rewards, then the bands of the daily reward without any window. Results come as a history reply
 * of the lobby or as the notice that a battlefield closes, and Show takes both. Replies to a
 * collect request are pushed by hand, so a refusal and a success can follow each other on the same
 * open window.
 */
#include "app/session/GameLobbyManager.hpp"
#include "battlefield/result/PanelNewBattlefieldResult.hpp"
#include "config/DayRewardBand.hpp"
#include "config/rewards.hpp"
#include "engine/data/storage.hpp"
#include "tests/battlefield/battle.hpp"
#include "tests/ui/fixture.hpp"
#include "ui/lists/PanelPageView.hpp"

namespace kx {
namespace {

using lobby::protocol::battle::LobbyBattlefieldHistoryDetailRes;
using lobby::protocol::battle::LobbyCollectBattlefiledRewardRes;
using ls::protocol::battlefield::NotifyBattlefieldClose;
using testing::Contains;
using testing::ElementsAre;
using testing::IsSupersetOf;
using testing::Not;

// Holds the window that is open now. RoleData is static, so the constructor sets what the window
// reads from it, whatever another test has left there.
struct ResultWindowTest : PanelTest {
  ResultWindowTest() {
    LoadTables();
    GameLobbyManager::RoleData.isCheckServer = false;
    GameLobbyManager::RoleData.isViewVip = 1;
  }

  // Closes the former window before it opens the next, as texts of the old one would otherwise
  // still be found by Shows. Init has to come before the frames that lay the window out.
  template <class Told>
  void Show(const Told& told) {
    if (window) ClosePopup(window);
    window = PanelNewBattlefieldResult::Open();
    window->Init(told);
    Frame(2);
  }
  Ref<PanelPageView> Pages() const { return window->GetObject().Below<PanelPageView>(); }
  // Reads the texts below one named page, so a number expected on one page cannot be satisfied by
  // another.
  std::vector<std::string> Page(const char* name) const { return ShownTexts(window->GetObject().FindDeep(name)); }

  Ref<PanelNewBattlefieldResult> window;
};

TEST_F(ResultWindowTest, HeadsEachResultInItsOwnWay) {
  constexpr int32_t COMMON = 102, NEWBIE = 106, UNKNOWN = 999;
  // The same result can read differently by battlefield: 3 is Defeat in COMMON but Goals not
  // reached in NEWBIE. An id without a known battlefield gets a neutral heading.
  const std::tuple<int32_t, int32_t, const char*> cases[] = {
      {COMMON, 1, "Champion"}, {COMMON, 2, "Victory"},           {COMMON, 3, "Defeat"},
      {NEWBIE, 2, "Victory"},  {NEWBIE, 3, "Goals not reached"}, {UNKNOWN, 0, "The battle is over"}};
  for (const auto& [battlefield, result, heading] : cases) {
    LobbyBattlefieldHistoryDetailRes::Data told{.id = 7, .originalType = battlefield, .duration = 4, .result = result};
    told.otherGangVPointDetail = {.gangName = "Bears", .rank = 1};
    Show(told);
    // Neither a rank nor a reward is given here, which reads as Not ranked and Collected. The
    // duration of 4 comes out as 10s.
    EXPECT_THAT(Page("Page1"), IsSupersetOf({heading, "10s", "Not ranked", "Collected"}));
    EXPECT_EQ(Shows("Champion alliance"), battlefield != NEWBIE);
    Picture(fmt::format("result_{}_{}", battlefield, result));
  }
}

TEST_F(ResultWindowTest, ShowsAllThatAnAllianceBattleTells) {
  // Ids such as 9999 and 424242 stand among known ones to show that the window copes with entries
  // it cannot name. The two amounts of 88 belong to such a building and must not turn up on Page5.
  LobbyBattlefieldHistoryDetailRes::Data told{.id = 7, .originalType = 201, .duration = 90'000, .personalRank = 22};
  told.reward = {.grade = 2, .goods = {{Good::GOLD, 900}, {424242, 1}, {Good::VETERAN_KIT, 2}}, .state = false};
  told.builds = {{Kind::VILLAGE, {7, 5}}, {9999, {88, 88}}};
  told.resources = {{Good::STEEL, {9000, 4000}}, {424242, {1, 1}}};
  told.result = 2;
  told.selfGangVPointDetail = {.gangName = "[ff0000]Wolves", .rank = 5, .gangScore = 31'000};
  told.otherGangVPointDetail = {.gangName = "Bears", .rank = 1, .gangScore = 99'000};
  // An income of -1 is shown as two dashes, and an addition is shown with its percentage, here
  // 90(10%).
  told.privateIncome.money = {.rankIncome = -1, .totalIncome = 900, .vipAddition = 90, .vipPercent = 10};
  told.gangIncome.battleScore = {.totalIncome = 48, .cityNumAddition = 8, .cityNumPercent = 20, .cityNum = 12};
  told.copperCup = 5, told.silverCup = 2, told.gangRankSize = 12;
  Show(told);
  // Page1, Page1_Gang, Page2 and Page5 make up the four.
  EXPECT_EQ(Pages()->TotalPageCount(), 4);
  EXPECT_THAT(Page("Page1"), IsSupersetOf({"22nd", "Bears", "900", "Alliance battle reward", "Collect"}));
  EXPECT_THAT(Page("Page1_Gang"), IsSupersetOf({Verbatim("[ff0000]Wolves").c_str(), "5/12", "31000", "48", "2"}));
  EXPECT_THAT(Page("Page2"), IsSupersetOf({"--", "90(10%)", "8(20%)", "12"}));
  EXPECT_THAT(Page("Page5"), IsSupersetOf({"7", "5", "Steel", "9000", "4000"}));
  EXPECT_THAT(Page("Page5"), Not(Contains("88")));
  for (int page = 0; page < 4; ++page) {
    Pages()->ScrollToPage(page, false);
    Picture(fmt::format("result_page{}", page));
  }

  // Adds up the ids instead of setting a flag: 7 proves one call with the right id, while a second
  // call would make 14.
  int collected = 0;
  window->onCollectReward = {nullptr, [&](int32_t id) { collected += id; }};
  // A reply with an error code leaves the button as it was and calls nobody, so the player can try
  // again. The reply without one then completes the collecting.
  BattleTest::Push<LobbyCollectBattlefiledRewardRes>({.retCode = 1450});
  EXPECT_TRUE(Shows("Collect") && collected == 0);
  BattleTest::Push<LobbyCollectBattlefiledRewardRes>({});
  // Shows matches whole texts, or Collected would also count as Collect.
  EXPECT_TRUE(Shows("Collected") && !Shows("Collect") && collected == 7);
}

// Two ways to a button without goods: points of honour in the private income, and a reward whose
// state says that it has not been collected yet.
TEST_F(ResultWindowTest, HonourIsCollectedWithoutGoods) {
  NotifyBattlefieldClose::Data told{.originalType = 102};
  told.privateIncome.battleScore.totalIncome = 5;
  Show(told);
  EXPECT_TRUE(CanTap("Collect"));
  Show(LobbyBattlefieldHistoryDetailRes::Data{.originalType = 102, .reward = {.state = false}});
  EXPECT_TRUE(CanTap("Collect")) << "its card would wait for ever";
}

// A tutorial battle settles its reward on the spot: after the tap the button is gone, no request
// is waited for, and the mission index is stored in the preferences.
TEST_F(ResultWindowTest, TheTutorialAsksNoServer) {
  GameLobbyManager::IsTeachBattle = true;
  Show(NotifyBattlefieldClose::Data{.originalType = 10, .reward = {.goods = {{Good::RECRUIT_KIT, 1}}}, .result = 2});
  EXPECT_EQ(Pages()->TotalPageCount(), 4);
  Tap("Collect");
  EXPECT_FALSE(Shows("Collect") || UIManager::IsWaiting());
  EXPECT_EQ(GetPreferences().GetInt("Mission_Index", 0), 7);

  // With isCheckServer on and no goods in the result, two of the four pages remain.
  GameLobbyManager::RoleData.isCheckServer = true;
  Show(NotifyBattlefieldClose::Data{.originalType = 10, .result = 2});
  EXPECT_EQ(Pages()->TotalPageCount(), 2);
}

// Ranks are written in three forms: #1 is a single rank, 3,10 a range with both ends included, and
// 11 everything from there on, which also takes rank 0. The row with id 2 is left out when the
// bands of 1 are asked for.
TEST(DayRewardBand, TheFirstThatHoldsARankIsItsBand) {
  path::TBattlefieldDayReward table;
  table.Append({{.id = 1, .rank = "11"},
                {.id = 1, .rank = "3,10"},
                {.id = 2, .rank = "#5"},
                {.id = 1, .rank = "#1", .exp = 10, .crystal = 100, .goods = "12,5;8103,5;8104,1"}});
  // The band of rank 1 stands last in the table but comes first here. The order matters, since the
  // first band that holds a rank is taken.
  const auto bands = path::DayRewardBand::AllOf(table, 1);
  for (const auto& [rank, first] : {std::pair(1, 1), {5, 3}, {10, 3}, {300, 11}, {0, 11}}) {
    EXPECT_EQ(std::ranges::find_if(bands, [rank = rank](auto& band) { return band.Holds(rank); })->first, first);
  }
  using Slot = std::pair<int32_t, int32_t>;
  // An addition of 20 percent turns 100 crystals into 120, 10 experience into 12 and 5 diamonds
  // into 6, but the kits stay at 5. Gold keeps its slot with 0, and the last of the goods gets
  // none.
  EXPECT_THAT(bands[0].Rewards(20),
              ElementsAre(Slot(Good::CRYSTALS, 120), Slot(Good::GOLD, 0), Slot(Good::BATTLE_EXPERIENCE, 12),
                          Slot(Good::DIAMONDS, 6), Slot(Good::VETERAN_KIT, 5)));
}

}  // namespace
}  // namespace kx
