// The league's windows with replies that the practice server doesn't give.

#include <gmock/gmock.h>

#include "alliance/PanelLobbyManageGang.hpp"
#include "alliance/battles/PanelGangInviteBattle.hpp"
#include "alliance/season/PanelGangMatchOver.hpp"
#include "alliance/season/PanelLobbySeason.hpp"
#include "alliance/season/PanelTournamentGangScoreRankInfo.hpp"
#include "config/battlefield.hpp"
#include "lobby/room/PanelLobbyRoom.hpp"
#include "tests/lobby/battle/quiet_lobby.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {
namespace {

using namespace lobby::protocol::battle;
using namespace lobby::protocol::gang;
using namespace lobby::protocol::tournament;
using testing::ElementsAre;

// No server answers in these tests: each one hands the windows their replies through Reply and
// then checks what is shown and which requests were sent. That allows combinations of states,
// pages and refusals to be tried without playing up to them.
struct LeagueWindowsTest : QuietLobbyTest {
  // Counts since the start of the test and is never reset. A second request of the same type
  // therefore shows as 2, and one that must not be sent leaves the number as it was.
  template <class Request>
  int Asked() const {
    return static_cast<int>(std::ranges::count(sent, Request::PROTOCOL_TYPE));
  }
  // Searches just the topmost window, as windows behind it may use the same names.
  static Ref<Object> InWindow(const char* name) { return UIManager::TopPopup()->FindDeep(name); }
  /// Drags the window's list from its last row far past its end.
  void Pull() {
    const auto list = UIManager::TopPopup()->Below<PanelScrollView>();
    // The number is far beyond the rows of these lists, so the list ends up at its last one.
    list->MoveToItem(1000);
    Frame(2);
    const Vec2 middle = PixelsOf(list->GetObject());
    // The drag covers 500 pixels in 12 steps, and the second after it lets the list settle and ask
    // for its next page.
    Drag(middle + Vec2{0, 150}, middle - Vec2{0, 350}, 12);
    Pass(1);
  }
};

TEST_F(LeagueWindowsTest, TheLimitOfAlliancesIsTheSumOfTheAreas) {
  // The second number of each area counts: "1,3|2,4" gives 3 + 4 = 7. An area without one adds
  // nothing, so "1,3|2" stays at 3. If no area gives a number, there is no limit to show and the
  // sign for infinity stands in its place.
  for (const auto& [areas, limit] : {std::pair{"1,3|2,4", "7"}, {"1,3|2", "3"}, {"1,x", "∞"}, {"", "∞"}}) {
    EXPECT_EQ(PanelLobbyRoom::GetGangNumLimit({.areaLimitGang = areas}), limit);
  }
}

TEST_F(LeagueWindowsTest, ASeasonWithoutTimeLeftAsksForNoBattles) {
  PanelLobbySeason::Open();
  // The round ends at the very moment of the server's clock, so nothing is left of it and no
  // battles are asked for. The rank of -1 reads as unplaced.
  Reply<LobbyGetSeasonAndRoundRep>(
      {.endRegisterTime = 5000, .endRoundTime = 9000, .serverCurTime = 9000, .gangMatchRank = -1});
  EXPECT_TRUE(Shows("Unplaced"));
  EXPECT_EQ(Asked<LobbyGangBattleInfoReq>(), 0);
  // Now 90000 remain, which is what makes the window ask. The rank is left at its default and
  // shows as dashes.
  Reply<LobbyGetSeasonAndRoundRep>({.endRegisterTime = 5000, .endRoundTime = 99000, .serverCurTime = 9000});
  EXPECT_TRUE(Shows("The round ends in") && Shows("--"));
  EXPECT_EQ(Asked<LobbyGangBattleInfoReq>(), 1);
}

TEST_F(LeagueWindowsTest, ASeasonsBattleIsOpenedOnlyByWhoHasReadItsPrice) {
  PanelLobbySeason::Open();
  Reply<LobbyGetSeasonAndRoundRep>({.endRegisterTime = 9000, .endRoundTime = 99000, .serverCurTime = 5000});
  Reply<LobbyGangBattleInfoRep>({});
  Reply<ChooseBattleTypeRep>({.battleList = {{.battleId = ALLIANCE, .canEnter = true}}});
  Tap("Three Rivers");
  EXPECT_TRUE(Shows("Opening Three Rivers costs your alliance 1,000 gold. Open it?"));
  // The tap alone must not spend the alliance's gold. The request goes out after the question with
  // the price has been answered with yes.
  EXPECT_EQ(Asked<LobbyCreateRoomReq>(), 0);
  Tap(Text("MESSAGEBOX_YES"));
  EXPECT_EQ(Asked<LobbyCreateRoomReq>(), 1);
}

TEST_F(LeagueWindowsTest, ThePageOfBattlesKeepsRoomsApartAndARewardDoesNotRestart) {
  const auto window = OpenPopup("PanelLobbyManageGang");
  Frame();
  window->Get<PanelLobbyManageGang>()->InitTab(PanelLobbyManageGang::GangBattle);
  Frame(2);
  // Two rooms and one battle, given in another order than the page should use. The battle has an
  // instance but no room.
  Reply<LobbyGangBattleInfoRep>(
      {.maxOpenBattleCnt = 5,
       .gangBattleList = {{.roomId = 1, .battlefieldPrototypeId = 100, .state = 1},
                          {.roomId = 2, .battlefieldPrototypeId = 1001, .state = 3},
                          {.battlefieldPrototypeId = 1002, .state = 2, .battleInstanceId = 4, .hasReinforeReq = true}},
       .totalSize = 2});
  Reply<LobbyGangOverBattleIn24HoursRep>({{{.battlefieldPrototypeId = ALLIANCE, .state = 4, .battleInstanceId = 3}}});
  Requests::ForgetBattle();
  std::vector<std::string> names;
  for (int row = 0; row < 4; ++row) {
    names.push_back(
        window->FindDeep("Battles")->Below<PanelScrollView>()->Find(row)->FindDeep("lbName")->Get<Label>()->Text());
  }
  // The running battle comes first, then the queued room, the gathering one, and last the ended
  // battle from the second reply. Battles carry their instance's number in the name; rooms don't.
  EXPECT_THAT(names, ElementsAre("Gold Cup(ID:4)", "Silver Cup", "Copper Cup", "Three Rivers(ID:3)"));
  // The two rooms and the running battle make 3 of 5. The ended battle is listed but takes no
  // place.
  EXPECT_TRUE(Shows("3/5") && InWindow("NewReinforce")->IsActive());
  Picture("league_battles_full");
  // This ended battle came without details of its instance, so its reward can't be opened. The
  // message must leave the window standing.
  Tap("Reward");
  EXPECT_TRUE(Shows("This battle room has closed."));
  ASSERT_TRUE(window);
  Pull();
  Reply<LobbyGangBattleInfoRep>({.maxOpenBattleCnt = 5,
                                 .gangBattleList = {{.roomId = 5, .battlefieldPrototypeId = 100, .state = 1}},
                                 .totalSize = 2});
  // Page two brings one more room: 3 + 1 = 4. Had it replaced the first page, the count would have
  // dropped to 1.
  EXPECT_TRUE(Shows("4/5")) << "the second page adds to the first";
}

TEST_F(LeagueWindowsTest, ABattlesRewardIsInReachWhileTheAllianceFightsAnother) {
  const auto window = OpenPopup("PanelLobbyManageGang");
  Frame();
  window->Get<PanelLobbyManageGang>()->InitTab(PanelLobbyManageGang::GangBattle);
  Frame(2);
  // The alliance is fighting battle 5, which has the same prototype as the ended battle 3. The
  // button must go by the ended battle's own details and ask for its history, not be led astray by
  // the running one.
  Reply<RoleDoingBattlecopyListRep>({{{.id = 5, .battleId = ALLIANCE, .state = LobbyBattlecopyBean::Running}}});
  Reply<LobbyGangBattleInfoRep>({});
  Reply<LobbyGangOverBattleIn24HoursRep>(
      {{{.battlefieldPrototypeId = ALLIANCE,
         .state = 4,
         .battleInstanceId = 3,
         .battleInstanceBean = {.id = 3, .battleId = ALLIANCE, .state = LobbyBattlecopyBean::Ended}}}});
  Requests::ForgetBattle();
  Tap("Reward");
  EXPECT_EQ(Asked<LobbyBattlefieldHistoryDetailReq>(), 1);
}

TEST_F(LeagueWindowsTest, ChallengedAlliancesComeFirstAndBusyOnesLast) {
  OpenPopup<PanelGangInviteBattle>()->Init(ALLIANCE);
  LobbyMeetbattleChallengeListRep::Data reply;
  // State 1 comes first, then 0 in the order received, then 2; the unknown state 7 is left out. So
  // A, B, C, D, E turn into C, A, D, B.
  for (const auto& [name, state] : {std::pair{"A", 0}, {"B", 2}, {"C", 1}, {"D", 0}, {"E", 7}}) {
    reply.challengable.Add({.gangName = name, .state = state});
  }
  Reply<LobbyMeetbattleChallengeListRep>(reply);
  const auto list = UIManager::TopPopup()->Below<PanelScrollView>();
  std::string order;
  // Find gives an empty reference past the last row, which ends the loop.
  for (int row = 0; list->Find(row); ++row) order += list->Find(row)->FindDeep("lbName")->Get<Label>()->Text();
  EXPECT_EQ(order, "CADB");
  EXPECT_FALSE(list->Find(3)->FindDeep("inviteBtn")->Get<Button>()->IsEnabled());
  Requests::ForgetBattle();
  // Row 1 is A, which can still be challenged.
  Tap(list->Find(1)->FindDeep("inviteBtn"));
  EXPECT_EQ(Asked<LobbyMeetbattleChallengeReq>(), 0) << "it costs the own alliance something";
  Tap(Text("MESSAGEBOX_YES"));
  EXPECT_EQ(Asked<LobbyMeetbattleChallengeReq>(), 1);
}

TEST_F(LeagueWindowsTest, TheRankingKeepsTheCupThatItWasOpenedWithAndIsPulledForPages) {
  // Builds a page of 50 ranks from the given one on, so page(51) holds 51 to 100. It names 100 as
  // the alliance's own battle, while the window is opened with 1002: the reply must not switch the
  // cup.
  const auto page = [](int32_t first) {
    TournamentGangScoreRankInfoRep::Data reply{.totalPage = 2, .myBattleId = 100, .curBattleIds = {100, 1002, 1001}};
    for (int32_t rank = first; rank < first + 50; ++rank) reply.tournamentGangScoreRankInfoList.Add({.rank = rank});
    return reply;
  };
  OpenPopup<PanelTournamentGangScoreRankInfo>()->Init(1002);
  Frame();
  Reply<TournamentGangScoreRankInfoRep>(page(1));
  EXPECT_EQ(
      UIManager::TopPopup()->Below<PanelScrollView>()->Find(0)->FindDeep("spr_cup")->Get<SpriteWidget>()->SpriteName(),
      "cup_first");
  Pull();
  ASSERT_EQ(Asked<TournamentGangScoreRankInfoReq>(), 2);
  Reply<TournamentGangScoreRankInfoRep>(page(51));
  // Rank 50 was the last row before the second page came. The longer list must not jump back to
  // its top.
  EXPECT_TRUE(Shows("50")) << "it stays where it was";
  Pull();
  EXPECT_TRUE(Shows("100"));
  // Both pages are loaded, so pulling again must not ask for a third.
  EXPECT_EQ(Asked<TournamentGangScoreRankInfoReq>(), 2);
}

TEST_F(LeagueWindowsTest, ARefusedRewardKeepsItsWindowAndOnlyANewClothShowsTheOld) {
  GameLobbyManager::EnterBattleData.gangName = "Otters";
  // Shows the end of a season in a fresh window and gives the name of the old cloth, or an empty
  // string if it is hidden.
  const auto oldClothAfter = [&](int32_t flagLevel) {
    while (UIManager::Popuping()) UIManager::RemovePopupPanel();
    OpenPopup<PanelGangMatchOver>();
    Frame();
    Reply<LobbyAnimationMatchOverRep>({.falg = {.flagLevel = flagLevel}, .season = 3, .medal = 4});
    const auto cloth = InWindow("oldFlag");
    return cloth->IsActive() ? cloth->Get<SpriteWidget>()->SpriteName() : "";
  };
  // The order of these three matters, because the cloth seen last is remembered from one window to
  // the next. The first showing of 10021 reveals the old red one, the second has nothing new, and
  // the change to 1001 reveals the gold one that 10021 had left behind.
  EXPECT_EQ(oldClothAfter(10021), "bg_gang_red");
  EXPECT_EQ(oldClothAfter(10021), "");
  EXPECT_EQ(oldClothAfter(1001), "bg_gang_gold");
  Tap(InWindow("Collect"));
  Reply<LobbyGainLeagueMatchRewardRep>({.result = 2071});
  EXPECT_TRUE(Shows("Season 3 is over") && Shows("There is no reward for this season."));
  // After a refusal the window stays and says why. The final ranking, which follows a collected
  // reward, must not be asked for.
  EXPECT_EQ(Asked<LobbyLeagueMatchHistoryRankReq>(), 0);
}

}  // namespace
}  // namespace kx
