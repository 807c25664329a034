/*
 * Drives the role window, the achievements and the medals by taps and compares what is shown with
 * what the test server holds. Tests that need a past write deeds, gems or battle losses straight
 * into the server's records before opening the window that shows them. Failures are staged with
 * server->Break ahead of the tap or request that sends the message, and Mend comes before a retry
 * that is to succeed. Towards the end the role window is left out: one test speaks to the server
 * in protocol messages, and two check the display order and the officers' ring by themselves.
 */
#include "app/GameUtils.hpp"
#include "chat/window/PanelNewChat.hpp"
#include "config/officer.hpp"
#include "config/tech.hpp"
#include "lobby/achievements/achievement_rules.hpp"
#include "lobby/role/CharacterInfoManger.hpp"
#include "lobby/role/pages/PanelCharacterInfoSub2.hpp"
#include "resources/ResourceLoader.hpp"
#include "server/battle/battle.hpp"
#include "server/codes.hpp"
#include "server/lobby/deeds.hpp"
#include "tests/account/accounts.hpp"
#include "tests/battlefield/battle.hpp"
#include "tests/ui/online.hpp"

namespace kx {
namespace {

using server::Deed;

struct ProfileTest : AccountTest {
  /// Windows below may show the same text.
  void TapOnTop(const std::string& text) {
    // A button counts when it shows exactly this one text, so one with a second label is passed
    // over. The first match is tapped; without a match the test is marked as failed but runs on,
    // since ADD_FAILURE does not return.
    for (const auto& button : UIManager::TopPopup()->AllBelow<Button>()) {
      if (ShownTexts(&button->GetObject()) == std::vector{text}) return Tap(&button->GetObject());
    }
    ADD_FAILURE() << "no button " << text;
  }
};

TEST_F(ProfileTest, ShowsTheCareerAndChangesNameHeadAndArmy) {
  ASSERT_TRUE(EnterLobby());
  OnRole([](server::World& world, server::Role& role) {
    // 5 wins out of 8 battles give the 62.5% looked for below, and 700 killed against 500 lost
    // give 1.4.
    for (const auto& [deed, amount] : {std::pair{Deed::JoinBattleTimes, 8},
                                       {Deed::WinBattleTimes, 5},
                                       {Deed::KillArmy, 700},
                                       {Deed::LostArmy, 500}}) {
      Count(world, role, deed, {amount});
    }
    int uses = 0;
    for (const auto& policy : world.tables.GetConfig<path::TPolicyInfo>()) {
      // The first seven policies are used 1, 2 and so on up to 7 times, 28 in all. Braces evaluate
      // from left to right, so the count goes up before the id is read.
      if (uses < 7) Count(world, role, Deed::UsePolicy, {++uses, policy.id});
    }
  });
  OpenRoleWindow();
  EXPECT_TRUE(Shows("62.5%") && Shows("1.4"));
  Picture("role_career");
  Tap(OnTop("page")->Parent()->Find("right"));
  Pass(1);
  // 7 of 28 uses are 25.0% and 3 of 28 are 10.7%. Taken from the 25 uses of the five policies
  // shown, the first share would be 28.0%.
  EXPECT_TRUE(Shows("25.0%") && Shows("10.7%")) << "shares of all seven";
  // The sixth policy has 2 of 28 uses, which is 7.1%, and must be left out.
  EXPECT_FALSE(Shows("7.1%")) << "five places";
  Picture("role_policies");

  Tap("Rename");
  Fill(&UIManager::TopPopup()->Below<TextInput>()->GetObject(), "Ashford");
  TapOnTop("Rename");
  // One window left means that the small one has closed and the role window is still open.
  ASSERT_TRUE(Wait([] { return GameLobbyManager::RoleData.roleName == "Ashford" && UIManager::PopupNum() == 1; }));

  Tap(OnTop("btChangeArmy"));
  Fill(&UIManager::TopPopup()->Below<TextInput>()->GetObject(), "42");
  Tap("Save");
  ASSERT_TRUE(Wait([] { return UIManager::PopupNum() == 1; }));
  Tap(OnTop("btChangeArmy"));
  EXPECT_EQ(UIManager::TopPopup()->Below<TextInput>()->Text(), "42") << "the next change begins with this one";
  // Saving the number unchanged must close the small window as well.
  Tap("Save");
  ASSERT_TRUE(Wait([] { return UIManager::PopupNum() == 1; }));

  Tap("Portrait");
  Settle();
  Pass(2);
  // The object named 1 leads to role_icon_2, so its name runs one behind the icon's number.
  Tap(OnTop("1"));
  Pass(2);
  Tap(Says("SELECT_USER_ICON_SAVE_BTN"));
  ASSERT_TRUE(Wait([] { return GameLobbyManager::Avater == "role_icon_2"; }));
  Tap(OnTop("bt2Vip"));
  Pass(1);
  Picture("role_vip");
  Tap(OnTop("bt4Account"));
  Picture("role_account");

  server::Player other{*server};
  other.SignIn("D@other");
  // Asks for the Vip page of somebody else. The window must still open, but with that page and the
  // account page inactive.
  CharacterInfoManger::RequestCharacterInfo(other.roleId, "", "Vip");
  ASSERT_TRUE(WaitFor(other.role.roleName.Stored()));
  EXPECT_EQ(UIManager::PopupNum(), 1);
  EXPECT_FALSE(Shows("62.5%")) << "the player's own career";
  for (const char* own : {"Rename", "Portrait", "Find an alliance"}) EXPECT_FALSE(Shows(own)) << own;
  EXPECT_FALSE(OnTop("bt2Vip")->IsActive() || OnTop("bt4Account")->IsActive());
  Picture("role_other");

  // The id after that of the newest role belongs to nobody, so the lobby answers NoRole. Neither a
  // window nor the waiting state may be left behind.
  CharacterInfoManger::RequestCharacterInfo(other.roleId + 1, "", "");
  EXPECT_TRUE(WaitFor(Localization::GetErrMsg(server::NoRole)));
  EXPECT_TRUE(Wait([] { return !UIManager::Popuping() && !UIManager::IsWaiting(); }));
}

TEST_F(ProfileTest, PaysOnceForANameWhoseAnswerIsLost) {
  ASSERT_TRUE(EnterLobby());
  OnRole([](server::World&, server::Role& role) { role.gem = 1500; });
  OpenRoleWindow();
  Tap("Rename");
  Fill(&UIManager::TopPopup()->Below<TextInput>()->GetObject(), "Ashford");
  UIManager::RemovePopupPanel(CharacterInfoManger::panel);  // the back key closes it behind the small one
  server->Break("LobbySaveNameReq", {.isCut = true});
  TapOnTop("Rename");
  EXPECT_THAT(WaitForBox(), testing::HasSubstr("may have been done"));
  server->Mend();
  // OK sends the name again. The role window is closed already, so this time no window at all may
  // remain.
  TapOnTop("OK");
  ASSERT_TRUE(Wait([] { return GameLobbyManager::RoleData.roleName == "Ashford" && !UIManager::Popuping(); }));
  EXPECT_TRUE(Shows("Ashford"));

  OpenRoleWindow();
  Tap(OnTop("btChangeArmy"));
  Fill(&UIManager::TopPopup()->Below<TextInput>()->GetObject(), "42");
  Tap("Save");
  ASSERT_TRUE(Wait([] { return UIManager::PopupNum() == 1; }));
  OnRole([](server::World&, server::Role& role) {
    // 1500 gems less one price of 500 leave 1000; paying for both requests would leave 500. The
    // army number costs nothing.
    EXPECT_EQ(std::tuple(role.name.Stored(), role.armyNumber, role.gem), std::tuple("Ashford", 42, 1000));
  });
}

TEST_F(ProfileTest, ShowsTheOldPortraitAgainWhenTheLobbyRefuses) {
  ASSERT_TRUE(EnterLobby());
  OpenRoleWindow();
  Tap("Portrait");
  Settle();
  Pass(2);
  Tap(OnTop("1"));
  Pass(2);
  server->Break("LobbySaveHeadReq", {.code = 900});
  Tap(Says("SELECT_USER_ICON_SAVE_BTN"));
  // The new portrait is in place before the refusal is taken in, and the refusal then brings back
  // role_icon_1.
  EXPECT_EQ(GameLobbyManager::Avater, "role_icon_2");
  EXPECT_TRUE(Wait([] { return GameLobbyManager::Avater == "role_icon_1"; }));
}

TEST_F(ProfileTest, ClaimsStepsAndWearsTheMedalForAllToSee) {
  constexpr int32_t BUILDER = 3;
  ASSERT_TRUE(EnterLobby());
  OnRole([](server::World& world, server::Role& role) {
    // 100 built are enough for all three steps of the builder's achievement, while 400 killed
    // leave another one at 400/1000.
    Count(world, role, Deed::Build, {100});
    Count(world, role, Deed::KillArmy, {400});
  });
  Tap(Named("8_btAchievement"));
  for (const char* step : {"Brick by brick (1/3)", "Brick by brick (2/3)", "Brick by brick (3/3)"}) {
    // Waiting for the step's own number keeps the next tap from coming before the former claim has
    // been taken in.
    ASSERT_TRUE(WaitFor(step));
    Settle();
    Picture("achievements");
    Tap("Claim");
  }
  ASSERT_TRUE(WaitFor("Personal 1/7"));
  // The 500 gems of the start plus 10, 30 and 100 for the three steps make 640.
  EXPECT_TRUE(Wait([] { return GameUtils::GemNum() == 500 + 10 + 30 + 100; }));
  EXPECT_TRUE(Shows("400/1000") && Shows("200"));
  Tap("Portraits");
  Picture("achievement_heads");
  const auto isReached = [](const Ref<SpriteWidget>& mark) { return mark->GetObject().name == "reached"; };
  EXPECT_EQ(std::ranges::count_if(UIManager::TopPopup()->AllBelow<SpriteWidget>(), isReached), 2);
  while (UIManager::Popuping()) UIManager::RemovePopupPanel();

  Tap(Named("roleMedals"));
  Tap("Steel heart");
  ASSERT_TRUE(WaitFor("Not earned yet"));
  EXPECT_FALSE(Shows("Wear"));
  Tap(OnTop("Close"));
  Tap("Master builder");
  Tap("Wear");
  ASSERT_TRUE(WaitFor("Take off"));
  Picture("medal_detail");
  Key("Escape");
  ASSERT_TRUE(WaitFor("Medals worn  1/4"));
  EXPECT_EQ(Named("roleMedals")->Find("medal_0")->Get<SpriteWidget>()->SpriteName(), "medal_builder");
  Picture("role_medals");
  Tap("Titles");
  EXPECT_TRUE(WaitFor("Titles earned  1/13"));
  Picture("role_titles");

  server::Player other{*server};
  other.SignIn("D@other");
  const auto seen = other.Ask<server::LobbyRoleInfoReq, server::LobbyRoleInfoRep>(
      {.sessionId = other.role.sessionId, .targetRoleId = RoleId()});
  // Places in the lobby's list count from 1, while the role window calls its first place medal_0.
  // Both must hold the builder's medal.
  EXPECT_EQ(*seen.activeMedalList.Find(1), BUILDER);

  Tap(OnTop("bt2Medal"));
  Tap("Master builder");
  Tap("Show in chat");
  ASSERT_TRUE(Wait([] { return static_cast<bool>(World::Current().First<PanelNewChat>()); }));
  EXPECT_THAT(UIManager::TopPopup()->Below<TextInput>()->Text(), testing::Not(testing::IsEmpty()));
}

struct BattleProfileTest : BattleTest {};

TEST_F(BattleProfileTest, BeginsWithTheStandingInTheBattle) {
  ASSERT_TRUE(EnterBattle());
  OnServer([](server::Commander& commander) {
    commander.kills = 120;
    commander.losses = 45;
  });
  CharacterInfoManger::RequestCharacterInfo(GameLobbyManager::EnterBattleData.roleId, "", "");
  EXPECT_TRUE(WaitFor("120/45"));
  EXPECT_TRUE(Shows("Rename") && !Shows("Portrait"));
  Picture("role_battle");
}

TEST_F(BattleProfileTest, HasNoFiguresWhenTheBattleTellsNone) {
  ASSERT_TRUE(EnterBattle());
  server->Break("ShowBattleRoleInfoReq", {.code = 900});
  CharacterInfoManger::RequestCharacterInfo(GameLobbyManager::EnterBattleData.roleId, "", "");
  // A battle that refuses to answer must look different from a commander with no kills and no
  // losses, hence dashes and not 0/0.
  EXPECT_TRUE(WaitFor("--"));
  EXPECT_FALSE(Shows("0/0"));
  Picture("role_battle_silent");
}

struct AchievementTest : OnlineTest {};

TEST_F(AchievementTest, TheLobbyGivesNothingThatIsNotEarned) {
  using namespace lobby::protocol::role;
  using lobby::protocol::common::LobbyRequestRes;
  const auto& session = player.role.sessionId;
  // This role has no deeds yet, so both the claim and the medal are refused. Asking for
  // LobbyRequestRes gives the return code of the refusal.
  EXPECT_EQ((player.Ask<LobbyAchievementReceiveReq, LobbyRequestRes>({0, session, 1}).ret), server::StepNotReached);
  EXPECT_EQ((player.Ask<LobbyAchievementMetalWearReq, LobbyRequestRes>({0, session, 1}).ret), server::MedalNotEarned);
  server.Visit([&](server::World& world) {
    for (const Deed deed : {Deed::WinBattleTimes, Deed::KillArmy, Deed::Build, Deed::Occupy, Deed::TrainArmy}) {
      Count(world, world.GetRole(player.roleId), deed, {100'000});
    }
  });
  // Five achievements are taken through three steps each, and the medals of 1, 2, 3 and 5 fill the
  // four places. Number 6 is earned but not worn, so its refusal below comes from the lack of room
  // and not from a missing medal.
  for (const int32_t id : {1, 2, 3, 5, 6}) {
    for (int step = 0; step < 3; ++step)
      player.Ask<LobbyAchievementReceiveReq, LobbyAchievementReceiveRep>({0, session, id});
    if (id != 6) player.Ask<LobbyAchievementMetalWearReq, LobbyAchievementMetalWearRep>({0, session, id});
  }
  EXPECT_EQ((player.Ask<LobbyAchievementReceiveReq, LobbyRequestRes>({0, session, 1}).ret), server::StepNotReached);
  EXPECT_EQ((player.Ask<LobbyAchievementMetalWearReq, LobbyRequestRes>({0, session, 6}).ret), server::TooManyMedals);
}

struct ProfilePartsTest : PanelTest {
  ProfilePartsTest() { LoadTables(); }
};

TEST_F(ProfilePartsTest, RewardsComeFirstAndFinishedAchievementsLast) {
  Map<int32_t, AchievementState> states;
  // 3 has a reward waiting and leads, 2 and 5 are under way and follow by id, and 1 is finished
  // and comes last. 6 and 99 must drop out.
  const AchievementState told[] = {{1, true, 3, 50},  {5, false, 1, 2}, {2, false, 1, 0},
                                   {3, false, 1, 10}, {6, false, 9, 0}, {99, true, 1, 0}};
  for (const AchievementState& state : told) states.Add(state.achievementId, state);
  std::vector<int32_t> order;
  for (const AchievementState& state : InOrderOfDisplay(states)) order.push_back(state.achievementId);
  EXPECT_THAT(order, testing::ElementsAre(3, 2, 5, 1));
}

TEST_F(ProfilePartsTest, TheRingOfOfficersShowsEverySlice) {
  const auto page = OpenPopup<PanelCharacterInfoSub2>();
  // Takes whichever officer the table lists first, so the expected name follows the table.
  const auto& [id, officer] = *ResourceLoader::ConfigSets().GetConfig<path::TOfficer>().officerMap.begin();
  page->UpdateInfo(lobby::protocol::role::OfficerInfoBean{9000, {{1, 5}, {3, 2}, {5, 1}}, id, 2400, 3});
  Frame(2);
  EXPECT_TRUE(Shows(officer.name.Get()) && Shows("+3"));
  std::vector<float> ends;
  for (const auto& sprite : page->GetObject().AllBelow<SpriteWidget>()) {
    if (sprite->fillShape == FillShape::Radial) ends.push_back(sprite->fillAmount);
  }
  // The counts 5, 2 and 1 add up to 8. Each fill runs from the start of the ring to the end of its
  // own share, 5/8 = 0.625, 7/8 = 0.875 and 8/8 = 1, and the longest is found first.
  EXPECT_THAT(ends, testing::ElementsAre(1, 0.875f, 0.625f));
  Picture("role_officers");
}

}  // namespace
}  // namespace kx
