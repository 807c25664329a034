/*
 * Plays whole journeys around the end of a battle through the real windows: the journal, the final
 * report, votes and declarations, a newcomer's goals and the daily rewards. A test enters a
 * battle, changes the server's state through OnServer or OnRole, and then taps and waits until the
 * windows show the outcome. Names and texts are looked up among what is visible, so the window in
 * question must be open and on top. Values needed later, such as money or a rival's id, are
 * carried out of the server calls by reference.
 */
#include "app/scenes/Game.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "battlefield/logs/LogManager.hpp"
#include "battlefield/result/PanelDayResult.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "battlefield/targets/NewbieBattlefieldManager.hpp"
#include "events/PanelEvents.hpp"
#include "mission/guide/LobbyGuideManager.hpp"
#include "mission/guide/UIGuide.hpp"
#include "mission/trips/CameraTripManage.hpp"
#include "resources/Localization.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/ending/ending.hpp"
#include "server/battle/ending/vote.hpp"
#include "server/battle/standing/ranks.hpp"
#include "server/battle/testers/stage.hpp"
#include "server/battle/troops/fighting.hpp"
#include "server/world.hpp"
#include "tests/app/newcomer.hpp"
#include "tests/battlefield/battle.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

using testing::ElementsAre;

struct BattleEndTest : BattleTest {
  /// The first that can be seen.
  static Ref<Object> Visible(std::string_view name, Ref<Object> root = UIManager::Instance()->_anchorCenter) {
    // An inactive object hides its whole subtree, so the search doesn't go below it. The root is
    // used unchecked and must not be null; for InPopup that means a window has to be open.
    if (!root->IsActive()) return {};
    if (root->name == name) return root;
    for (const auto& child : root->Children()) {
      if (const auto found = Visible(name, child)) return found;
    }
    return {};
  }
  static Ref<Object> InPopup(std::string_view name) { return Visible(name, UIManager::TopPopup()); }

  // Makes a new account and role and joins it to the player's battle. Tests that need the rival
  // again keep the id and look the commander up in a later server call.
  static server::Commander& AddRival(server::Commander& player) {
    server::World& world = player.battle.world;
    return player.battle.Join(world.AddRole(world.AddAccount(), "Bert"));
  }
};

TEST_F(BattleEndTest, TheJournalTellsOfFightsAndLeadsThere) {
  ASSERT_TRUE(EnterBattle());
  // Far enough from the capital that a jump of the camera to this place can be told from staying
  // put.
  const Vec3 place = Capital() + Vec3{200, 0, 0};
  OnServer([&](server::Commander& player) {
    server::ClearStage(player.battle);
    server::Unit& tank = *server::Stage(player, {.kind = Kind::SHERMAN}).front();
    server::Unit& enemy =
        *server::Stage(player, {.kind = Kind::RIFLEMEN, .side = server::Side::Enemy, .middle = {{place.x, place.z}}})
             .front();
    // The tank is the winner, which makes the first entry; handing over a villagers' centre makes
    // the second.
    server::Beat(enemy, &tank);
    const auto& theirs = player.battle.UnitsOf(server::VILLAGERS);
    server::HandOver(**std::ranges::find_if(theirs, &server::Unit::IsCentre), player.id);
  });
  ASSERT_TRUE(Wait([] { return LogManager::Instance()->GetUnReadNum(LogType::RoleAttack, true) == 2; }));
  EXPECT_TRUE(Visible("logTip"));
  Picture("log_tip");
  Tap(Visible("btMessages"));
  Tap("Journal");
  const std::string fight = "Victory: M4 Sherman against Riflemen";
  ASSERT_TRUE(WaitFor(fight)) << testing::PrintToString(ShownTexts(UIManager::TopPopup()));
  // Opening the list marks its entries as read, and the tip goes with the last unread one.
  EXPECT_FALSE(Visible("logTip"));
  Tap(fight);
  ASSERT_TRUE(WaitFor("The two sides"));
  Picture("log_fight");
  Tap(InPopup("Close"));
  Picture("log_list");

  Tap(InPopup("SelectBox"));
  Tap("Delete");
  // The box ticked was the first in the list, so the entry below it remains.
  ASSERT_TRUE(Wait([] { return LogManager::Instance()->GetLogList(LogType::RoleAttack, false).Size() == 1; }));
  EXPECT_TRUE(LogManager::Instance()->GetLogList(LogType::RoleAttack, false).First().isRead);
  Tap("Trade");
  EXPECT_TRUE(WaitFor("Nothing of this kind has happened in the battle so far."));
  Picture("log_empty");
  Tap("Headquarters");
  EXPECT_TRUE(WaitFor("Your country"));
  EXPECT_FALSE(InPopup("Trace"));
  Tap("Fights");
  Tap(InPopup("Trace"));
  EXPECT_FALSE(UIManager::Popuping());
  // Tracing closes the windows and leads to the fight's place, which also shows that the entry
  // left over is the fight.
  EXPECT_TRUE(Wait([&] { return std::abs(Eye().GetViewParam().target.x - place.x) < 40; }));

  // Entries that came one by one wait, go before the others, and outlast a new list only while they wait.
  using namespace ls::protocol::login;
  const auto manager = LogManager::Instance();
  const auto push = [](int32_t id, int64_t role = PlayerManager::Instance()->MainPlayer()._id) {
    // The role defaults to the player's own; an entry for another role, such as 42 below, is
    // ignored.
    Push<UpdateRoleLog>({role, LogType::RoleTrade, {.id = id}});
  };
  // With isUpdate the waiting entries are taken into the list first; without it the list is
  // returned as it stands.
  const auto ids = [&](bool isUpdate) {
    std::vector<int32_t> listed;
    for (const LogEntry& log : manager->GetLogList(LogType::RoleTrade, isUpdate)) listed.push_back(log.id);
    return listed;
  };
  push(1), push(2), push(3, 42);
  // The newest comes first, and both now belong to the list.
  EXPECT_THAT(ids(true), ElementsAre(2, 1));
  push(7);
  // The new list replaces 2 and 1, which no longer wait. The 7 still does, so taking it in puts it
  // before the 7 already listed.
  Push<SynRoleLog>({.logListMap = {{LogType::RoleTrade, {.logs = {{.id = 7}, {.id = 5}}}}}});
  EXPECT_THAT(ids(false), ElementsAre(7, 5));
  EXPECT_THAT(ids(true), ElementsAre(7, 7, 5));
  // Removes one of the two entries with id 7, and the unknown 99 does no harm.
  manager->DeleteLogList({7, 99}, LogType::RoleTrade);
  EXPECT_THAT(ids(false), ElementsAre(7, 5));
  EXPECT_EQ(manager->GetUnReadNum(LogType::RoleTrade, true), -1);
}

TEST_F(BattleEndTest, ItEndsUnderAnOpenWindowAndItsRewardIsCollectedOnce) {
  ASSERT_TRUE(EnterBattle());
  Tap(Visible("btMessages"));
  int32_t money = 0;
  OnServer([&](server::Commander& player) {
    money = player.role.money;
    // The rival scores before the player does, because the player's 1000 points bring the battle
    // to its end.
    server::Earn(AddRival(player), {.building = 300});
    server::Earn(player, {.fighting = 1000});
  });
  ASSERT_TRUE(WaitFor("Champion"));
  Picture("end_champion");
  for (int page = 1; page < 6; ++page) {
    Tap(InPopup("btn_nextPage"));
    // Its result isn't checked: the wait just lets the list of commanders arrive before the
    // picture is taken.
    if (page == 3) WaitFor("Bert");
    Wait([] { return !UIManager::IsWaiting(); });
    Pass(1);
    Picture(fmt::format("end_page{}", page));
  }
  // Five steps back to the first page, where the reward is collected.
  for (int page = 1; page < 6; ++page) Tap(InPopup("btn_previousPage"));
  Tap("Collect");
  ASSERT_TRUE(WaitFor("Collected"));
  EXPECT_TRUE(Wait([&] { return GameLobbyManager::RoleData.money == money + 600 + 500; })) << "as the bar shows it";
  Tap(InPopup("Close"));

  ASSERT_TRUE(WaitForLobby());
  Tap(Visible("3_btHistory"));
  Tap("Details");
  ASSERT_TRUE(WaitFor("Champion"));
  // The same report opened from the history knows that its reward is gone and doesn't offer it
  // again.
  EXPECT_TRUE(Shows("Collected") && !Shows("Collect"));

  constexpr int32_t OF_STAGES = 100 + 200 + 500;  // which he never collected
  while (UIManager::Popuping()) UIManager::RemovePopupPanel();
  Tap(Visible("1_btMail"));
  Tap(Localization::Get("MAIL_UNCOLLECTED"));
  ASSERT_TRUE(WaitFor("Collect"));
  Picture("end_mail");
  Tap("Collect");
  // The stages add 800 to the 1100 of the report, so he ends up 1900 above what he had.
  EXPECT_TRUE(Wait([&] { return GameLobbyManager::RoleData.money == money + 600 + 500 + OF_STAGES; }));
}

TEST_F(BattleEndTest, AVoteIsWatchedUntilItEndsTheBattle) {
  ASSERT_TRUE(EnterBattle());
  int64_t rival = 0;
  OnServer([&](server::Commander& player) {
    // Two commanders vote, so the player's approval makes 50% and the rival's later one 100%.
    rival = AddRival(player).id;
    server::Earn(player, {.building = 100});
    player.battle.seconds = 60 * 60;
    player.battle.world.Skip(2000);
  });
  Tap(Visible("btMap"));
  ASSERT_TRUE(WaitFor("Your votes"));
  Tap("Approve");
  ASSERT_TRUE(WaitLong([] { return Shows("(50%)"); }));
  Picture("vote_window");
  Tap(InPopup("reward"));
  ASSERT_TRUE(WaitFor("As things stand, you earn the reward of rank 1."));
  Picture("rewards_window");
  OnServer([&](server::Commander& player) {
    server::CastVote(*player.battle.FindCommander(rival), server::Ballot::Approve);
    // With the clock standing still, the battle can't end before the window has shown 100%. The
    // Skip below then moves the time on by hand.
    player.battle.world.clock.SetSpeed(0);
  });
  Tap(InPopup("target"));
  ASSERT_TRUE(WaitFor("(100%)"));
  EXPECT_FALSE(Shows("Approve"));
  OnServer([](server::Commander& player) { player.battle.world.Skip(62'000); });
  EXPECT_TRUE(WaitFor("Champion"));
}

TEST_F(BattleEndTest, AnOpenMapFollowsAnAlliancesDeclaration) {
  ASSERT_TRUE(EnterBattle(THREE_RIVERS));
  int64_t rival = 0;
  OnServer([&](server::Commander& player) {
    server::Commander& bert = AddRival(player);
    rival = bert.id;
    // The rival needs an alliance of his own, as the declaration is made in its name.
    server::FoundAlliance(player.battle.world, bert.role, "Crows", "gang_Badge_1003");
    server::Earn(bert, {.building = 100});
    player.battle.seconds = 48 * 60 * 60;
    player.battle.world.Skip(2000);
  });
  Tap(Visible("btMap"));
  ASSERT_TRUE(WaitFor("Declare victory"));
  OnServer([&](server::Commander& player) { server::Declare(*player.battle.FindCommander(rival)); });
  // The map was opened before the declaration, so the button has to change in the open window.
  EXPECT_TRUE(WaitFor("Approve"));
  // Answers still on their way must arrive before the window is closed.
  ASSERT_TRUE(Wait([] { return !UIManager::IsWaiting(); }));
  UIManager::RemovePopupPanel();

  Tap(Visible("btPrizePool"));
  Tap("Ranking");
  EXPECT_TRUE(WaitFor("Find an alliance")) << "he has none whose members could be ranked";
}

TEST_F(BattleEndTest, ANewcomerSeesHisGoals) {
  ASSERT_TRUE(EnterBattle(106));
  Tap(Visible("btMap"));
  ASSERT_TRUE(WaitFor("Goals reached: 0/4"));
  Wait([] { return !UIManager::IsWaiting(); });
  Picture("newbie_window");
  Tap(InPopup("reward"));
  EXPECT_TRUE(Wait([] { return InPopup("rule") && InPopup("num"); })) << "the rules, and a reward";
  while (UIManager::TopPopup()) UIManager::RemovePopupPanel();
  Tap("Missions");
  ASSERT_TRUE(WaitFor("Build a gun tower"));
  Picture("newbie_missions");
  while (UIManager::TopPopup()) UIManager::RemovePopupPanel();
}

TEST_F(BattleEndTest, AGuideLeadsOutOfANewcomersVictory) {
  // Named so that it lives until the test ends; an unnamed one would be gone after this line.
  const Newcomer newcomer;
  ASSERT_TRUE(EnterBattle(106));
  constexpr int32_t HAS_FOUGHT_BEFORE = 31;
  LobbyGuideManager::Instance()->SetGuideStep(HAS_FOUGHT_BEFORE);
  UIGuide::SetRunningId(HAS_FOUGHT_BEFORE);
  // The battle ends during this trip, and the second that passes below lets the news arrive while
  // it still runs.
  CameraTripManage::Instance()->PlayCameraTripByID(1, {});
  OnServer([](server::Commander& player) { server::EndBattle(player.battle, server::EndCause::Training, &player); });
  Pass(1);
  CameraTripManage::Instance()->SkipCameraTrip();  // the report waits for its end
  // One tip leads to collecting and the next to closing, so the taps have to follow in this order.
  ASSERT_TRUE(WaitFor(Localization::Get("Lobby_Guide_Tip14")));
  Tap("Collect");
  ASSERT_TRUE(WaitFor(Localization::Get("Lobby_Guide_Tip15")));
  Picture("newbie_victory");
  Pass(1);
  Tap(InPopup("Close"));
  EXPECT_TRUE(WaitForLobby());
}

TEST_F(BattleEndTest, TheRankRewardsLeaveTheMaskOfTheNextRequest) {
  ASSERT_TRUE(EnterBattle());
  // The server keeps silent about this request, so that the answer pushed below is the one that
  // arrives.
  server->Break("CheckBattlefieldRankRewardReq", {.isSilent = true});
  // The callback stands for a next request that puts up its own mask. If the handler ended the
  // waiting after calling it, that mask would be taken away.
  NewbieBattlefieldManager::Instance()->SendCheckBattlefieldRankReward(
      {nullptr, [] { UIManager::BeginWaiting(UIManager::Instance()); }});
  Push<ls::protocol::battlefield::CheckBattlefieldRankRewardRep>({});
  EXPECT_TRUE(UIManager::IsWaiting());
}

TEST_F(BattleEndTest, ALongBattlePaysEachDayAndHasAPool) {
  ASSERT_TRUE(EnterBattle(THREE_RIVERS));
  OnServer([](server::Commander& player) { server::Earn(player, {.building = 9000}); });
  Tap(Visible("btPrizePool"));
  ASSERT_TRUE(WaitFor("200/200"));
  Picture("prize_pool");
  Tap(InPopup("Close"));

  Game::ReturnLobby();
  ASSERT_TRUE(WaitForLobby());
  // The day changes while he is in the lobby, so its reward waits for him when he enters again.
  OnRole([](server::World& world, const server::Role&) { server::WorldDayBegins(world); });
  ASSERT_TRUE(EnterBattle());
  ASSERT_TRUE(WaitFor("Collect"));
  Picture("day_popup");
  EXPECT_TRUE(Shows("80") && Shows("800"));
  // The popup shows his own reward, without the ranks that can be leafed through on the events
  // page.
  EXPECT_FALSE(InPopup("Next") || Shows("Daily reward of rank 1"));
  Tap("Collect");
  // The window with what he received lies on top of the day's popup.
  ASSERT_TRUE(Wait([] { return UIManager::PopupNum() == 2; }));
  EXPECT_THAT(ShownTexts(UIManager::TopPopup()), testing::IsSupersetOf({"80", "800", "600"}));
  while (UIManager::TopPopup()) UIManager::RemovePopupPanel();

  Tap(Visible("btGift"));
  Tap(Localization::Get("PanelEvents_Tab_BattleDailyResult"));
  ASSERT_TRUE(WaitFor("Daily reward of rank 1"));
  Tap(InPopup("Next"));
  EXPECT_TRUE(WaitFor("Daily reward of rank 2"));
  // Rank 2 isn't his, so there is nothing to collect on that page.
  EXPECT_FALSE(Shows("Yours") || Shows("Collect"));
  Pass(1);
  Picture("day_page");

  OnServer([](server::Commander& player) { server::WorldDayBegins(player.battle.world); });
  EXPECT_TRUE(WaitFor("Collect")) << "the page is open over midnight";

  // Opens the day's popup over the events page, so that the same reward is on offer in both.
  Visible("entries")->Add<PanelDayResultFlag>();
  ASSERT_TRUE(Wait([] { return UIManager::PopupNum() == 2; }));
  Tap("Collect");
  ASSERT_TRUE(Wait([] { return UIManager::PopupNum() == 3; }));
  // Takes away the received goods and the popup and leaves the events page, which must have learnt
  // that its reward is collected.
  for (int popup = 0; popup < 2; ++popup) UIManager::RemovePopupPanel();
  EXPECT_TRUE(Shows("Daily reward of rank 1"));
  EXPECT_FALSE(Shows("Collect")) << "the page below offers it again";
}

TEST_F(BattleEndTest, ADaysRewardThatIsCollectedAmongTheEventsIsNotOfferedAfterThem) {
  // Has to be set before the lobby is entered, as the windows that follow loading depend on it.
  offersAlliance = true;
  ASSERT_TRUE(EnterLobby());
  LobbyGuideManager::Instance()->RequestSaveStep(GuideStepEnum::Step13);  // or no windows follow the loading screen
  OnRole([](server::World& world, server::Role& role) {
    // He joins before the day begins, or there would be no day of his to reward.
    world.BattleFor(role, THREE_RIVERS).Join(role);
    server::WorldDayBegins(world);
  });
  ASSERT_TRUE(EnterBattle(THREE_RIVERS));
  ASSERT_TRUE(WaitFor("Find an alliance"));
  PanelEvents::Open()->Jump(PanelEvents::BattleDailyResult);
  ASSERT_TRUE(WaitFor("Collect"));
  Tap("Collect");
  ASSERT_TRUE(WaitFor("Daily reward of rank 1"));
  while (UIManager::TopPopup()) UIManager::RemovePopupPanel();
  Pass(1);
  // The day's popup was still due after the events; since its reward is collected, it must not
  // appear.
  EXPECT_FALSE(UIManager::Popuping());
}

}  // namespace
}  // namespace kx
