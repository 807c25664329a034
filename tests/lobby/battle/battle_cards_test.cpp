/*
 * Feeds made-up answers of the lobby to the client and checks what the battle cards show, where a
 * tap on them leads and when the client asks the lobby again. Tell delivers a list of running
 * battles, Card and TextOf find a card and read its labels, and the tests compare these with the
 * list. Requests that the client makes are gathered in sent, so a test clears it just before the
 * step whose requests it wants to count. Countdowns are driven by Pass and Frame, which let the
 * test decide how much time goes by.
 */
#include "alliance/membership.hpp"
#include "base/format.hpp"
#include "lobby/battle/PanelBattleMessageBox.hpp"
#include "lobby/battle/PanelReturnBtnEffect.hpp"
#include "mission/guide/LobbyGuideManager.hpp"
#include "tests/lobby/battle/quiet_lobby.hpp"
#include "ui/Request.hpp"

namespace kx {
namespace {

using lobby::protocol::battle::RoleDoingBattlecopyListRep;
using lobby::protocol::battle::RoleDoingBattlecopyListReq;
using testing::ElementsAre;
using testing::IsEmpty;

struct BattleCardsTest : QuietLobbyTest {
  void Tell(const RoleDoingBattlecopyListRep::Data& reply) { Reply<RoleDoingBattlecopyListRep>(reply); }
  // Cards are found by object name: "0" is the card of personal battles and "1" that of alliance
  // battles.
  Ref<Object> Card(const std::string& name) { return cards->GetObject().FindDeep(name); }
  /// What a part of a card says; nothing while it is hidden.
  std::string TextOf(const std::string& card, const std::string& part) {
    // The part itself has to exist under the card, since only the label below it is checked for
    // null.
    const auto text = Card(card)->FindDeep(part)->Below<Label>();
    return text ? text->Text() : "";
  }
};

// Goes through the states of a running battle and compares the text of its card, while the other
// card must stay as if nothing were running.
TEST_F(BattleCardsTest, SayWhatTheRoleIsDoing) {
  struct Case {
    int32_t battle, state;
    const char *action, *time;
  };
  for (const auto& [battle, state, action, time] : {
           // State 1 shows averageQueueTime (40) and state 4 shows inQueueTime (7), but only on
           // the personal card; the alliance card has no time in state 4.
           Case{PERSONAL, 1, "BTN_ENTER_BATTLE", "40s"},
           {PERSONAL, 2, "GAME_LOBBY_RETURN_BATTLE", ""},
           {PERSONAL, 3, "BTN_VIEW_ROOM", ""},
           {PERSONAL, 4, "BTN_QUIT_QUEUE", "7s"},
           {PERSONAL, 5, "BTN_GET_REWARD", ""},
           {PERSONAL, 6, "", ""},
           {ALLIANCE, 4, "LOBBY_BATTLE_STATE_ROOMSTART", ""},
           {ALLIANCE, 2, "GAME_LOBBY_RETURN_BATTLE", ""},
       }) {
    // Each reply carries both times with different values, so the text shown proves which of the
    // two was used.
    Tell({.battlecopyList = {{.id = 12, .battleId = battle, .state = state, .inQueueTime = 7, .averageQueueTime = 40}},
          .hasReward = false});
    const bool isGang = battle == ALLIANCE;
    EXPECT_EQ(TextOf(isGang ? "1" : "0", "State"), Text(action)) << battle << " " << state;
    EXPECT_EQ(TextOf(isGang ? "1" : "0", "Time"), time) << battle << " " << state;
    EXPECT_EQ(TextOf(isGang ? "0" : "1", "State"), Text("BTN_CHOOSE_BATTLE"));
    EXPECT_EQ(TextOf("1", "seasonName"), isGang ? "Three Rivers" : "") << "also without a season";
  }
}

TEST_F(BattleCardsTest, ATrainingCardTellsOfTheDrillOrOfItsLock) {
  using Data = PanelGameLobby_BattleState::BtnTypeData;
  // Draws card "0" straight from hand-made data instead of a reply. Each call builds a new bean,
  // so nothing is left over from the drawing before.
  const auto draw = [&](Data data, int32_t state, int32_t seconds) {
    data.copy = std::make_shared<GameLobbyManager::LobbyBattlecopyBean>();
    data.copy->state = state;
    data.copy->averageQueueTime = seconds;
    // Emptied before UpdateInfo, so that only requests caused by this drawing are counted.
    sent.clear();
    Card("0")->Get<PanelGameLobby_BattleState>()->UpdateInfo(std::make_shared<Data>(data));
  };
  // All three are drawn with 40 seconds, yet only state 2 shows them.
  for (const auto& [state, words, time] :
       {std::tuple{1, "Not begun", ""}, {2, "Drilling", "40s"}, {3, "Finished", ""}}) {
    draw({.type = "Training"}, state, 40);
    EXPECT_EQ(TextOf("0", "State"), words);
    EXPECT_EQ(TextOf("0", "Time"), time);
    EXPECT_THAT(sent, IsEmpty());
  }
  // A drill that is under way with no seconds left is out of date, so drawing it makes the client
  // ask for the list again.
  draw({.type = "Training"}, 2, 0);
  EXPECT_THAT(sent, ElementsAre(RoleDoingBattlecopyListReq::PROTOCOL_TYPE));

  // A locked card shows battleName where the state would stand, and nothing else besides its
  // title; the picture turns gray through its shader.
  draw({.type = "Training", .battleName = "From level 5", .isLock = true}, -1, 0);
  EXPECT_THAT(ShownTexts(Card("0")), ElementsAre("Military training", "From level 5"));
  EXPECT_EQ(Card("0")->FindDeep("Picture")->Get<TextureWidget>()->shader, "QRB/Gray");
}

TEST_F(BattleCardsTest, TheFourthAndFifthPlacesLeadToRanksAndTraining) {
  // The card is kept in a variable because the loop renames it, after which a search for "0"
  // wouldn't find it. The name alone decides which window a tap opens.
  const auto card = Card("0");
  for (const auto& [place, window] : {std::pair{"3", "PanelLobbyRank"}, {"4", "panelMilitaryTraining"}}) {
    card->name = place;
    Tap(card);
    ASSERT_TRUE(UIManager::TopPopup());
    // Only the beginning is compared, as the name of an opened window may end in "(Clone)".
    EXPECT_THAT(UIManager::TopPopup()->name, testing::StartsWith(window));
    Requests::ForgetBattle();
    UIManager::RemovePopupPanel();
  }
}

TEST_F(BattleCardsTest, LetTimePassForAllWhoHoldTheCopy) {
  Tell({.battlecopyList = {{.battleId = PERSONAL, .state = 4, .averageQueueTime = 2}}});
  // Taken before the time passes: the seconds are counted in this shared object, so whoever holds
  // it sees them change.
  const auto copy = GameLobbyManager::GetBattleState(1);
  EXPECT_EQ(TextOf("0", "Time"), "1s");
  Pass(3);
  EXPECT_EQ(copy->inQueueTime, 4);
  // The expected time starts at 2 and stops at zero, although the waiting time has gone on to 4.
  EXPECT_EQ(copy->averageQueueTime, 0);
  EXPECT_EQ(TextOf("0", "Time"), "4s");
}

TEST_F(BattleCardsTest, KeepAnOpenQueueBoxCountingWhenAListComes) {
  Tell({.battlecopyList = {{.battleId = PERSONAL, .state = 4, .inQueueTime = 5}}});
  Tap(Card("0"));
  // The open box must take over the new waiting time: 20 and 2.5 seconds show as 22s, whereas
  // counting on from the old 5 would give about 7s.
  Tell({.battlecopyList = {{.battleId = PERSONAL, .state = 4, .inQueueTime = 20}}});
  Pass(2.5f);
  EXPECT_THAT(ShownTexts(&world.First<PanelBattleMessageBox>()->GetObject()), testing::Contains("22s"));
  Tell({.battlecopyList = {{.battleId = PERSONAL, .state = 1}}});
  EXPECT_FALSE(world.First<PanelBattleMessageBox>()) << "there is no queue to leave";
}

TEST_F(BattleCardsTest, CountDownToTheSeasonsBattleAfterTheRegistration) {
  // The times are in milliseconds. Registration ended 100 seconds ago, and the battle starts in
  // 1'040'000 - 1'000'000 = 40'000, which the card shows as 40s.
  RoleDoingBattlecopyListRep::Data season{.endRegisterTime = 900'000,
                                          .serverCurTime = 1'000'000,
                                          .curRound = 3,
                                          .hasReward = false,
                                          .startFightTime = 1'040'000};
  Tell(season);
  EXPECT_EQ(TextOf("1", "seasonName"), Format(Text("PanelSeason_Name"), 3));
  EXPECT_EQ(TextOf("1", "seasonTime"), Text("PanelSeason_After_End") + " 40s");
  for (const int32_t state : {1, 2, 3, 4}) {
    season.battlecopyList = {{.id = 1, .battleId = ALLIANCE, .state = state}};
    // Every reply sets the countdown back to 40s, so each state is checked at the same 39s. State
    // 2 alone has no tip.
    Tell(season);
    Pass(1.5f);
    EXPECT_EQ(TextOf("1", "tip"), state == 2 ? "" : "The battle opens in 39s") << state;
    EXPECT_EQ(TextOf("1", "seasonTime"), "") << "the card tells of the battle";
  }
  Picture("season_opening");
  PanelGameLobbyReturnBtn::Instance()->SetHasReward(false);
  EXPECT_EQ(TextOf("1", "tip"), "The battle opens in 39s") << "the last season's reward changes no time";
}

// After an hour's sleep a single frame must be enough to send one request, since the queue times
// known before are stale.
TEST_F(BattleCardsTest, AskForTheirTimesAnewWhenTheMachineHasSlept) {
  Tell({.battlecopyList = {{.battleId = PERSONAL, .state = 4}}});
  sent.clear();
  OneTime::Sleep(3600);
  Frame();
  EXPECT_THAT(sent, ElementsAre(RoleDoingBattlecopyListReq::PROTOCOL_TYPE));
}

TEST_F(BattleCardsTest, AskForTheSeasonOnceTheRoleHasJoinedAnAlliance) {
  Tell({});
  sent.clear();
  SetRoleGang(7, "Foxes", "");
  // Nothing but joining the alliance has changed, and over ten seconds it must cause exactly one
  // request.
  Pass(10);
  EXPECT_THAT(sent, ElementsAre(RoleDoingBattlecopyListReq::PROTOCOL_TYPE));
}

TEST_F(BattleCardsTest, KnowTheSeasonsNextTime) {
  struct Case {
    int64_t fight, round, seconds;
    const char* caption;
  };
  // The present is 1500. Of two coming moments the nearer counts: a fight at 1600 gives 100 and a
  // round at 1900 gives 400, each against 500 for the other. A round of 0 isn't set, so the fight
  // at 2000 gives 500. A moment already past can give a negative number.
  for (const auto& [fight, round, seconds, caption] : {
           Case{1000, 2000, 500, "PanelSeason_After_Start"},
           {1600, 2000, 100, "PanelSeason_After_End"},
           {2000, 1400, -100, "PanelSeason_After_End"},
           {2000, 0, 500, "PanelSeason_After_End"},
           {2000, 1900, 400, "PanelSeason_After_Start"},
           {1400, 1300, -100, "PanelSeason_After_Start"},
       }) {
    const PanelGameLobbyReturnBtn::BtnTypeData data{
        .type = "GangBattle", .serverCurTime = 1500, .startFightTime = fight, .startNextRoundTime = round};
    EXPECT_EQ(data.GetSeasonTime().seconds, seconds) << fight << " " << round;
    EXPECT_STREQ(data.GetSeasonTime().caption, caption) << fight << " " << round;
  }

  // Registration is still open, and the next round is 3'499 milliseconds away, shown as 3s.
  const RoleDoingBattlecopyListRep::Data season{.endRegisterTime = 1'700'000'100'000,
                                                .startNextRoundTime = 1'700'000'003'999,
                                                .serverCurTime = 1'700'000'000'500,
                                                .curRound = 3,
                                                .hasReward = false};
  Tell(season);
  EXPECT_EQ(TextOf("1", "seasonName"), Format(Text("PanelSeason_Name"), 3));
  EXPECT_EQ(TextOf("1", "seasonTime"), Text("PanelSeason_After_Start") + " 3s");
  EXPECT_EQ(TextOf("0", "seasonName"), "");
  Tell({});
  EXPECT_EQ(TextOf("1", "seasonTime"), "") << "there is no season";
  Tell(season);
  sent.clear();
  // The 3 seconds run out within these ten and no answer comes, yet the client must not repeat its
  // request.
  Pass(10);
  EXPECT_THAT(sent, ElementsAre(RoleDoingBattlecopyListReq::PROTOCOL_TYPE)) << "once, however late the answer";
}

TEST_F(BattleCardsTest, LeadWhereTheirStateLeads) {
  Tell({});
  LobbyGuideManager::Instance()->RequestSaveStep(GuideStepEnum::Step4);  // beginners aren't offered an alliance
  Tap(Card("1"));
  Pass(1);
  ASSERT_TRUE(UIManager::TopPopup());
  EXPECT_EQ(UIManager::TopPopup()->name, "panelJoinGangMessageBox(Clone)");
  Requests::ForgetBattle();
  UIManager::RemovePopupPanel();

  // State 6 leads nowhere, so the tap must open no window.
  Tell({.battlecopyList = {{.id = 3, .battleId = PERSONAL, .state = 6}}});
  Tap(Card("0"));
  EXPECT_FALSE(UIManager::Popuping());
  Tell({.battlecopyList = {{.id = 3, .battleId = PERSONAL, .state = 4}}});
  Tap(Card("0"));
  EXPECT_TRUE(Shows(Text("BTN_QUIT_BATTLE_QUEUE")));
  UIManager::RemovePopupPanel();
  Tell({.battlecopyList = {{.id = 3, .battleId = PERSONAL, .state = 2}, {.id = 4, .battleId = PERSONAL, .state = 5}}});
  EXPECT_EQ(GameLobbyManager::GetBattleState(1)->id, 4) << "the later one has the card";
  // The new list replaces the old one, so the battle with id 4 can't be returned to any more,
  // while id 3 opens the question whether to go back.
  Tell({.battlecopyList = {{.id = 3, .battleId = PERSONAL, .state = 2}}});
  EXPECT_FALSE(GameLobbyManager::ReturnBattleByInstanceID(4));
  EXPECT_TRUE(GameLobbyManager::ReturnBattleByInstanceID(3));
  EXPECT_TRUE(Shows(Format(Text("GAME_LOBBY_MESSAGE"), Text("BATTLE_GANNET_NAME"))));
}

TEST_F(BattleCardsTest, LetPicturesFlyIntoTheirCells) {
  const auto panel = OpenText(R"(<Object size="600,300">
      <Object name="Cells"><Grid name="Grid" cellWidth="50" cellHeight="50"><Sprite sprite="star"/><Sprite sprite="star" active="false"/></Grid></Object>
      <Texture name="Effect" class="PanelReturnBtnEffect" _grid="Grid" size="40"/></Object>)",
                              false);
  const auto picture = panel->FindDeep("Effect");
  // Positions are relative to the parent, so the grid's place is the sum of its own offset and
  // that of Cells.
  const float rest = picture->Position().x,
              cells = panel->Find("Cells")->Position().x + panel->FindDeep("Grid")->Position().x;
  const auto effect = picture->Get<PanelReturnBtnEffect>();
  effect->Add({}, 2);
  effect->Add({}, 1);
  effect->PlayAnimationAll();
  // A second call during the flight must neither restart it nor add flights: the loop below still
  // sees two, in the order in which they were added.
  effect->PlayAnimationAll();
  for (const int cell : {2, 1}) {
    EXPECT_TRUE(picture->Get<TextureWidget>()->IsEnabled());
    // After 19 frames the picture is near its cell, for cell 2 about 100 right of the grid's
    // origin. Three more frames finish this flight; after the last one the picture is hidden and
    // back at rest.
    Frame(19);
    EXPECT_NEAR(picture->Position().x, cells + static_cast<float>(cell) * 50, 30);
    Frame(3);
  }
  EXPECT_FALSE(picture->Get<TextureWidget>()->IsEnabled());
  EXPECT_EQ(picture->Position().x, rest);
}

}  // namespace
}  // namespace kx
