/*
 * Opens the pages that tell of a battle's targets and rewards, and feeds them data as a battle
 * would go on. The same page is filled again for each stage, so the checks also prove that texts
 * and buttons of the former stage disappear. Covered are the vote on victory, its fast variant,
 * the reward brackets by rank and the goals of newcomers. The brackets go through
 * NewbieBattlefieldManager first, which gets them from a pushed reply.
 */
#include "battlefield/targets/NewbieBattlefieldManager.hpp"
#include "battlefield/targets/panelSituationCommonReward.hpp"
#include "battlefield/targets/panelSituationCommonTarget.hpp"
#include "battlefield/targets/panelSituationFastTarget.hpp"
#include "battlefield/targets/panelSituationNewbieReward.hpp"
#include "tests/battlefield/battle.hpp"
#include "tests/ui/fixture.hpp"
#include "ui/Request.hpp"

namespace kx {
namespace {

using namespace ls::protocol::battlefield;

struct TargetsTest : PanelTest {
  TargetsTest() { LoadTables(); }

  // Wraps the piece in a window of fixed width and returns the Page component found below it. The
  // piece has to be the tag that creates this component.
  template <class Page>
  Ref<Page> OpenPage(const std::string& piece) {
    return OpenText("<Window width='490'><" + piece + "/></Window>", false)->Below<Page>();
  }
  // Goes from the label up to its button, so the text has to be on show. A disabled button is
  // found as well.
  static Ref<Button> ButtonOf(const std::string& text) { return LabelOf(text)->GetObject().Above<Button>(); }
};

TEST_F(TargetsTest, TheVoteGoesThroughItsStages) {
  const auto page = OpenPage<panelSituationCommonTarget>("SituationCommonTarget");
  VictoryVote::Record vote{.canDeclareTimeRemain = 90'000, .winNeedPercent = 67, .battleTime = 3'600'000};
  // Takes the vote by reference, so changes made to it between two calls reach the page.
  const auto show = [&](const char* picture) {
    page->InitData(vote);
    Frame(2);
    Picture(picture);
  };
  show("vote_early");
  EXPECT_TRUE(Shows("The vote can begin in"));
  // The button is already there but stays disabled while 90 seconds are left.
  EXPECT_FALSE(ButtonOf("Approve")->IsEnabled());

  vote.canDeclareTimeRemain = 0, vote.voteType = 1, vote.firstGangId = 5, vote.firstGangName = "Wolves";
  show("vote_declare");
  EXPECT_TRUE(Shows("Wolves") && !Shows("Approve"));
  EXPECT_FALSE(ButtonOf("Declare victory")->IsEnabled()) << "he is not of that alliance";

  // Two of three votes are 66.6 percent, cut and not rounded, which is below the 67 needed, so the
  // vote goes on.
  vote.voteState = 1, vote.totalVoterCnt = 3, vote.yesVoterCnt = 2, vote.noVoterCnt = vote.myVoterCnt = 1;
  vote.selfVoteState = 2;
  show("vote_running");
  EXPECT_TRUE(Shows("(66.6%)") && Shows("1(33.3%)") && !Shows("Declare victory"));
  // The player's own vote, selfVoteState 2, is marked by the skin of the button.
  EXPECT_EQ(ButtonOf("Oppose")->SkinName(), "button.danger");

  // 201 of 300 is exactly 67 percent, and reaching the limit is enough. The vote is decided
  // although voteState still says 1.
  vote.totalVoterCnt = 300, vote.yesVoterCnt = 201;
  show("vote_decided");
  EXPECT_TRUE(Shows(Text("panelSituation_labeltishi")) && !Shows("Approve") && !Shows("Your votes"));
}

TEST_F(TargetsTest, AFastBattleVotesEarlyWhenFewAreLeft) {
  const auto page = OpenPage<panelSituationFastTarget>("SituationFastTarget");
  // A minute is left in both rounds, so it is the flag alone that enables the button.
  for (const int32_t areFew : {0, 1}) {
    page->InitData(
        {.canDeclareTimeRemain = 60'000, .winNeedPercent = 60, .selfRank = 3, .canVoteByLessPeople = areFew});
    Frame(2);
    Picture(fmt::format("fast_{}", areFew));
    EXPECT_EQ(ButtonOf("Approve")->IsEnabled(), areFew == 1);
  }
  EXPECT_TRUE(Shows("Your rank: 3"));
  EXPECT_FALSE(Shows("No alliance leads")) << "here each commander fights for himself";
  EXPECT_TRUE(Shows("Alliance rank: --")) << "the player has none";
}

TEST_F(TargetsTest, RewardsNameThePlayersBracket) {
  const auto manager = NewbieBattlefieldManager::Instance();
  GameLobbyManager::EnterBattleData.battleId = 102;
  EXPECT_TRUE(manager->NeedFreshCurrentBattleRewards());
  // The brackets arrive out of order and are sorted by rank. 101 to 200 and 102 to 999 both hold
  // nothing, and the page shows them as one bracket from 101 down.
  BattleTest::Push<CheckBattlefieldRankRewardRep>(
      {{{101, 200, {}}, {1, 1, {{13, 600}, {10, 500}}}, {102, 999, {}}, {2, 100, {{13, 50}, {424242, 1}}}}});
  EXPECT_FALSE(manager->NeedFreshCurrentBattleRewards());
  EXPECT_EQ(manager->GetCurrentBattleRewards().front()._minRank, 1);

  const auto page = OpenPage<panelSituationCommonReward>("SituationCommonReward");
  page->InitRanks(manager->GetCurrentBattleRewards());
  // Rank 7 lies in the bracket from 2 to 100, which the page names as the one the player would
  // earn.
  page->InitMyDatas(7, "120", {13, 10}, {{13, 50}, {10, 0}}, {});
  Frame(2);
  Picture("rewards");
  EXPECT_TRUE(Shows("Rank 101 and below") && !Shows("Rank 102 and below") && Shows("--"));
  EXPECT_TRUE(Shows("As things stand, you earn the reward of rank 2-100."));

  // No frame passes before the checks, so InitMyDatas has to change the texts at once. Rank 150
  // falls into the joined bracket without a reward.
  page->InitMyDatas(150, "0", {13}, {{13, 0}}, {});
  EXPECT_TRUE(Shows("150") && Shows(Text("TARGETS_NO_REWARD")));
  EXPECT_TRUE(Shows("As things stand, you earn the reward of rank 101 and below."));
}

TEST_F(TargetsTest, NewcomersClaimVictoryOnceAllGoalsAreReached) {
  const auto page = OpenPage<panelSituationNewbieReward>("SituationNewbieReward");
  for (const int32_t finished : {2, 3}) {
    // One id is unknown, which must not keep the page from showing the 500 of the other or from
    // counting the goals.
    page->InitData({13, 424242}, {{13, 500}, {424242, 1}}, finished, 3);
    Frame(2);
    EXPECT_EQ(ButtonOf("Claim victory")->IsEnabled(), finished == 3);
  }
  EXPECT_TRUE(Shows("500") && Shows("Goals reached: 3/3"));
  Picture("newbie_reward");
}

}  // namespace
}  // namespace kx
