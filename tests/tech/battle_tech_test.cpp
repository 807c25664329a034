/*
 * Plays battles through the client's interface: policies are cast from a drawer or a quick bar on
 * the commander himself, a centre or a circle on the map, and research projects are begun, stopped
 * and finished. The tests prepare the battle on the server with OnServer, then wait until the
 * client has heard of it before they tap. Policy points serve as the main proof, since they fall
 * once a cast has gone through. Push hands the client a message it didn't ask for, to imitate late
 * or outdated answers.
 */
#include <thread>

#include "app/GameUtils.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/command/troops/PanelCapture.hpp"
#include "battlefield/hud/lists/PanelCityAndTroopList.hpp"
#include "protocol/ls/army.hpp"
#include "protocol/ls/policy.hpp"
#include "protocol/tech_state.hpp"
#include "resources/Localization.hpp"
#include "server/battle/commanders/buffs.hpp"
#include "server/battle/policies/points.hpp"
#include "server/battle/research/research.hpp"
#include "server/lobby/cards/cards.hpp"
#include "tech/casting/PanelPolicesBar.hpp"
#include "tech/casting/panelpolicy.hpp"
#include "tech/policies/PanelPolicesBarItem.hpp"
#include "tech/research/TechnologyManager.hpp"
#include "tests/battlefield/hud/hud.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/lists/PanelScrollView.hpp"

namespace kx {
namespace {

using namespace ls::protocol::policy;

// Finds the drawer, the bar and its entries by object name at each call, so tests keep no
// references of their own between steps.
struct CastingTest : HudTest {
  static Ref<Object> Drawer() { return UIManager::Instance()->_anchorRight->Find("panelpolicy(Clone)"); }
  static Ref<PanelPolicesBar> Bar() { return Hud("0apanelPolicies")->Get<PanelPolicesBar>(); }
  static Ref<Object> BarEntry(const std::string& place) { return Hud("0apanelPolicies")->Find("root/grid/" + place); }

  void OpenDrawer() {
    // The drawer has to be shut first, as the tap is meant to open it. The half second afterwards
    // lets it come to rest before its entries are tapped.
    Wait([] { return !Drawer()->Find("root")->IsActive(); });
    Tap(Hud("2apanelPolicies")->Find("btnShowHide"));
    Pass(0.5f);
  }
  bool WaitForPoints(int32_t points, Caller caller = Caller::current()) {
    // Compares the client's points, so it succeeds only when a change on the server has also
    // reached the screen's side.
    return Wait([&] { return Player()._curPolicyPoint == points; }, caller);
  }
  /// Sets them on the server.
  void HoldPoints(int32_t points) {
    // Only the difference is added: with 12 points held and 60 wanted, the server adds 48.
    OnServer([&](server::Commander& me) { server::AddPolicyPoints(me, points - server::PolicyPointsOf(me)); });
    WaitForPoints(points);
  }
  bool CapitalHas(int32_t buffId) {
    bool has = false;
    // The result is carried out through a captured variable, which relies on OnServer having run
    // the function before it returns.
    OnServer([&](server::Commander& me) { has = server::HasBuff(*me.Capital(), buffId); });
    return has;
  }
};

TEST_F(CastingTest, FromTheDrawerOnHimselfOnACentreAndOnACircle) {
  ASSERT_TRUE(EnterBattle());
  LookAt(Capital(), 1);
  HoldPoints(60);
  OnServer([](server::Commander& me) { server::StageAnnex(me, Kind::STEELWORKS); });
  OpenDrawer();
  Picture("policy_drawer");
  Tap("War bonds");
  WaitFor("Enact this policy?");
  Pass(0.5f);
  Picture("policy_confirm");
  Tap("Enact");
  // The policy costs 8 of the 60 points. The buff on the capital then proves that the server has
  // applied it as well.
  ASSERT_TRUE(WaitForPoints(52));
  EXPECT_TRUE(CapitalHas(401));
  EXPECT_TRUE(Hud("btSelectAll")->IsActive());

  OpenDrawer();
  Tap("Scrap drive");
  Tap("Enact");
  // Enacting without a target ends the attempt, so the drawer has to be opened and the policy
  // chosen again.
  WaitFor("You have chosen no city or district.");
  OpenDrawer();
  Tap("Scrap drive");
  Pass(0.5f);
  Tap(PixelsOf(Capital()));
  // The tap on the map has to reach the drawer as a target before Enact is tapped. It must not
  // select the capital as an ordinary tap would.
  ASSERT_TRUE(Wait([] { return static_cast<bool>(Drawer()->Get<panelpolicy>()->CurrentActor()); }));
  EXPECT_FALSE(IsAnythingSelected());
  Picture("policy_centre");
  Tap("Enact");
  ASSERT_TRUE(WaitForPoints(44));
  EXPECT_TRUE(CapitalHas(501));

  const Vec3 field = Capital() + Vec3{-170, 0, 20};
  OnServer([&](server::Commander& me) {
    // With the stage cleared, the field 170 to the side of the capital holds no troops, which the
    // refusal of the march below depends on.
    server::ClearStage(me.battle);
    server::SetCardLevel(me.battle.world, me.role, CardKind::Policy, 2009, 1);
  });
  // The drawer is opened only when the client knows of the new card.
  ASSERT_TRUE(Wait([] { return Player().PolicyInfos.Contains(2009); }));
  OpenDrawer();
  Picture("policy_cooling");
  EXPECT_FALSE(Drawer()->FindDeep("5")->Get<Button>()->IsEnabled()) << "it cools down";
  Tap("Forced march");
  // Two refusals follow one another: first there is no circle at all, then there is one without
  // troops in it. The second also removes the circle.
  Tap("Enact");
  WaitFor("Place the circle on the map first.");
  Tap(PixelsOf(field));
  Tap("Enact");
  WaitFor("None of your troops is in the circle. Tap the map where they are.");
  EXPECT_FALSE(Drawer()->Get<panelpolicy>()->CircleObj());

  OpenDrawer();
  Tap("Artillery barrage");
  Pass(0.5f);
  Tap(PixelsOf(field));
  Pass(0.5f);
  Picture("policy_circle");
  Tap("Enact");
  // The barrage costs 15: 44 - 15 = 29. The two refused marches have therefore cost nothing.
  ASSERT_TRUE(WaitForPoints(29));
  Pass(0.3f);
  Picture("policy_strike");
}

TEST_F(CastingTest, TheBarCastsOnceAndTheDrawerClaimsPoints) {
  width = 1024, height = 768;
  ASSERT_TRUE(EnterBattle());
  LookAt(Capital(), 1);
  HoldPoints(20);
  Tap("Quick use");
  ASSERT_TRUE(Wait([] { return Bar()->BShow(); }));
  Tap(BarEntry("4"));
  Tap("Enact");
  ASSERT_TRUE(WaitForPoints(12));
  Pass(0.4f);
  Picture("policy_bar");
  EXPECT_FALSE(BarEntry("4")->Get<Button>()->IsEnabled());

  // An answer that nobody waits for casts nothing, not even while a target is being chosen.
  Tap(BarEntry("1"));
  // No check is under way, so this consent must be ignored. The hint that still asks for a target
  // shows that the choice goes on.
  Push<CheckPolicyUsabilityRep>({0});
  EXPECT_TRUE(Shows("Tap one of your cities or districts"));
  // Giving up by the button and by Escape must both leave the entry ready for another tap. Escape
  // may not open a window on top of that.
  Tap(Drawer()->Parent()->Parent()->FindDeep("ButtonCancel"));
  EXPECT_TRUE(BarEntry("1")->Get<Button>()->IsEnabled());
  Tap(BarEntry("1"));
  Key("Escape");
  EXPECT_TRUE(BarEntry("1")->Get<Button>()->IsEnabled());
  EXPECT_FALSE(UIManager::Popuping());
  Tap("Quick use");
  EXPECT_FALSE(Bar()->BShow());

  OpenDrawer();
  Tap("Claim 4 points");
  WaitFor("The next points aren't due yet.");
  // The claim was refused as too early, so the server's battle time is moved on by 600 seconds to
  // make the points due.
  OnServer([](server::Commander& me) { me.battle.seconds += 600; });
  Push<ReceivePolicyRep>({12, 999});
  Tap("Claim 4 points");
  // 12 points and the 4 claimed make 16.
  ASSERT_TRUE(WaitForPoints(16));
  Tap(Drawer()->FindDeep("btnPoints"));
  EXPECT_TRUE(InPopup("lblName"));
}

TEST_F(CastingTest, APolicyBoughtFromTheDrawerIsCastAndPointsAreRefilled) {
  width = 1024, height = 768, language = "tc";
  ASSERT_TRUE(EnterBattle());
  // Sets the VIP level on both sides in one chained assignment, so the client doesn't have to be
  // told by a message.
  OnServer([](server::Commander& me) { me.role.vip = GameLobbyManager::RoleData.vipLevel = 5; });
  OpenDrawer();
  WaitFor("領取 4 點");
  EXPECT_TRUE(Drawer()->FindDeep("addNum")->IsActive());
  Picture("policy_drawer_tc");
  Tap(Drawer()->FindDeep("7"));  // it is on sale
  Wait([] { return UIManager::TopPopup() && InPopup("btUpdate")->IsActive() && !UIManager::IsWaiting(); });
  Picture("cards_battle_tc");
  Tap(InPopup("btUpdate"));
  Tap(InPopup("BtnUnlock"));
  Tap(Localization::Get("OK"));
  ASSERT_TRUE(Wait([] { return Player().PolicyInfos.Contains(2007); }));
  int32_t gold = 0;
  // The price isn't written down here: the server's gold after the purchase is read, and the
  // client has to arrive at the same amount.
  OnServer([&](server::Commander& me) { gold = me.role.money; });
  EXPECT_TRUE(Wait([&] { return GameUtils::MonyNum() == gold; })) << "it has cost some";
  Tap("總覽");
  WaitFor("政策總覽");
  Picture("policy_tree_tc");
  Tap(InPopup("Close"));
  Wait([] { return bool(InPopup("btUpdate")); });
  Tap(InPopup("Close"));
  // Looks for the sale mark among all texts of the drawer. It has to vanish once the policy is
  // owned.
  const auto isOnSale = [] { return std::ranges::count(ShownTexts(Drawer()), "特價") > 0; };
  EXPECT_TRUE(Wait([&] { return !isOnSale(); }));

  Tap(Drawer()->FindDeep("7"));
  Pass(0.5f);
  LookAt(Capital(), 1);
  Tap(PixelsOf(Capital()));
  Picture("policy_centre_tc");
  Tap(Drawer()->Parent()->Parent()->FindDeep("ButtonCommit"));
  ASSERT_TRUE(Wait([] { return Player().PolicyInfos.At(2007).lastUseTime > 0; }));
  OnServer([](server::Commander& me) {
    // Moves the server's clock on by 20 minutes and one second, past the end of the cool-down. The
    // change is then noted so that the client hears of it and lastUseTime goes back to 0.
    me.battle.world.Skip(1201'000);
    me.NoteChange();
  });
  ASSERT_TRUE(Wait([] { return Player().PolicyInfos.At(2007).lastUseTime == 0; }));
  OpenDrawer();
  EXPECT_TRUE(Drawer()->FindDeep("7")->Get<Button>()->IsEnabled());

  // The unasked answer brings up the box that is confirmed next. Afterwards the points must be at
  // their maximum, whatever that is.
  Push<ResetPolicyInfoRep>({0, 24});
  Picture("policy_reset_tc");
  Tap("確定");
  ASSERT_TRUE(Wait([] { return Player()._curPolicyPoint == Player()._maxPolicyPoint; }));
  Tap(Drawer()->FindDeep("btnPoints"));
  Wait([] { return InPopup("addNum")->IsActive(); });
  Picture("policy_points_tc");
}

TEST_F(CastingTest, AfterARefusedOrUnansweredCheckAPolicyCanBeTriedAgain) {
  ASSERT_TRUE(EnterBattle());
  HoldPoints(60);
  // A refusal and a silence take different ways through the client, yet both have to show their
  // message and free the policy again.
  const std::pair<server::Trouble, std::string> troubles[] = {
      {{.code = server::NotPossible}, Localization::GetErrMsg(server::NotPossible)},
      {{.isSilent = true}, Localization::Get("ConnectError_WaitingTimeOut")}};
  for (const auto& [trouble, message] : troubles) {
    server->Break("CheckPolicyUsabilityReq", trouble);
    OpenDrawer();
    Tap("War bonds");
    Tap("Enact");
    // The long wait is needed for the silent case, where the message comes only after the client
    // has given up waiting.
    ASSERT_TRUE(WaitLong([&] { return Shows(message); }));
    Pass(0.3f);
    // Return is pressed only if a window is up, as a message can also appear without one.
    if (UIManager::Popuping()) Key("Return");
    server->Mend();
  }
  OpenDrawer();
  Tap("War bonds");
  Tap("Enact");
  // Only the third attempt is paid for: 60 - 8 = 52.
  EXPECT_TRUE(WaitForPoints(52));
}

TEST_F(CastingTest, WhoIsProtectedIsWarnedBeforeHeStrikesACommander) {
  ASSERT_TRUE(EnterBattle());
  LookAt(Capital(), 1);
  const Vec3 field = Capital() + Vec3{-170, 0, 20};
  OnServer([&](server::Commander& me) {
    // The stage is cleared before the rival's city is put on it. The warning needs both that city
    // in the circle and the protection of one's own capital.
    server::ClearStage(me.battle);
    server::SetCardLevel(me.battle.world, me.role, CardKind::Policy, 2009, 1);
    server::Stage(me, {.kind = Kind::CITY, .side = server::Side::Rival, .middle = Vector2D{field.x, field.z}});
    server::AddBuff(*me.Capital(), server::PROTECTION, 600);
  });
  HoldPoints(60);
  // The client has to know of the protection before Enact is tapped, otherwise the test could run
  // ahead of the warning.
  ASSERT_TRUE(Wait([] { return Player().HasProtectCity() && Player().PolicyInfos.Contains(2009); }));
  OpenDrawer();
  Tap("Artillery barrage");
  Tap(PixelsOf(field));
  Tap("Enact");
  Tap(Localization::Get("LoginNotShow_Cancer"));
  // Declining the warning goes back to the choice of the target, so the second Enact needs no new
  // circle.
  EXPECT_TRUE(PolicyCaster::IsAwaitingTarget());
  Tap("Enact");
  Tap(Localization::Get("LoginNotShow_Sure"));
  // Only the confirmed strike is paid for: 60 - 15 = 45.
  EXPECT_TRUE(WaitForPoints(45));
}

TEST_F(CastingTest, ACastThatIsRefusedInTheEndDoesntCoolDown) {
  ASSERT_TRUE(EnterBattle());
  HoldPoints(60);
  Tap("Quick use");
  ASSERT_TRUE(Wait([] { return Bar()->BShow(); }));
  // The check before it is answered as usual and only the cast itself fails, so the entry must not
  // have begun to cool down on the strength of the check.
  server->Break("ApplyPolicyReq", {.code = server::NotPossible});
  Tap(BarEntry("4"));
  Tap("Enact");
  ASSERT_TRUE(WaitFor(Localization::GetErrMsg(server::NotPossible)));
  EXPECT_TRUE(BarEntry("4")->Get<Button>()->IsEnabled());
  server->Mend();
}

TEST_F(CastingTest, ACityOutOfSightIsChosenInTheList) {
  ASSERT_TRUE(EnterBattle());
  // The camera looks 1,500 away from the capital, so the city can't be tapped on the map and is
  // taken from the first row of the list.
  LookAt(Capital() + Vec3{1500, 0, 0}, 0);
  OpenDrawer();
  Tap("Emergency levy");
  Tap("Forces");
  Tap("Cities");
  const auto areas = PanelCityAndTroopList::Instance()->GetObject().FindDeep("areas");
  ASSERT_TRUE(Wait([&] { return areas->IsActive() && areas->Get<PanelScrollView>()->Find(0); }));
  Tap(areas->Get<PanelScrollView>()->Find(0));
  Picture("levy_list");
  Tap("Enact");
  EXPECT_TRUE(WaitForPoints(10));
}

TEST_F(CastingTest, ACityThatIsOnlyLookedAtInHomeAffairsIsNoTarget) {
  ASSERT_TRUE(EnterBattle());
  OpenDrawer();
  Tap("Scrap drive");
  Tap("Affairs");
  Tap("Build");
  // The selection made by the page mustn't be taken for the target; it ends the choice instead.
  EXPECT_TRUE(Wait(&IsAnythingSelected)) << "the page picks a centre";
  EXPECT_FALSE(PolicyCaster::IsAwaitingTarget());
}

TEST_F(CastingTest, ACoolDownGoesOnWhileNoFramesAreDrawn) {
  ASSERT_TRUE(EnterBattle());
  Tap("Quick use");
  ASSERT_TRUE(Wait([] { return Bar()->BShow(); }));
  BarEntry("4")->Get<PanelPolicesBarItem>()->CoolDown(2);
  // Time passes without a frame, and a single frame afterwards has to suffice. A countdown that
  // took one step per frame would still be running.
  OneTime::Pass(2.01);
  Frame(1);
  EXPECT_TRUE(BarEntry("4")->Get<Button>()->IsEnabled());
}

TEST_F(CastingTest, BothListsFollowAPolicyThatIsRaised) {
  ASSERT_TRUE(EnterBattle());
  Tap("Quick use");
  ASSERT_TRUE(Wait([] { return Bar()->BShow(); }));
  // Both lists are open before the level is raised, so they have to update what they already show.
  // The first text of an entry is its level.
  OpenDrawer();
  OnServer([](server::Commander& me) { server::SetCardLevel(me.battle.world, me.role, CardKind::Policy, 2004, 3); });
  ASSERT_TRUE(Wait([] { return Player().PolicyInfos.At(2004).level == 3; }));
  EXPECT_EQ(ShownTexts(Drawer()->FindDeep("4"))[0], "3");
  EXPECT_EQ(ShownTexts(BarEntry("4"))[0], "3");
}

TEST_F(CastingTest, ACircleGoesToTheTroopThatIsTappedInTheList) {
  ASSERT_TRUE(EnterBattle());
  LookAt(Capital(), 1);
  Tap(PixelsOf(Capital() + Vec3{150, 0, 100}));
  // This panel is opened to see that choosing a target on the map closes it.
  OpenPopup<PanelCapture>({.panel = "panelCapture", .isDimming = false});
  OpenDrawer();
  Tap("Forced march");
  Pass(0.5f);
  EXPECT_FALSE(World::Current().First<PanelCapture>()) << "it would hide the map";
  Tap("Forces");
  const auto troops = PanelCityAndTroopList::Instance()->GetObject().FindDeep("troops");
  ASSERT_TRUE(Wait([&] { return troops->IsActive() && troops->Get<PanelScrollView>()->Find(1); }));
  Tap(troops->Get<PanelScrollView>()->Find(1));
  const auto circle = Drawer()->Get<panelpolicy>()->CircleObj();
  ASSERT_TRUE(circle);
  // The circle's position is converted to the logical coordinates that the actors use, so that the
  // two can be compared.
  const Vec3 middle = TerrainCamera::WorldPosToLogicPos(circle->WorldPosition());
  // The test doesn't know which troop stands in the second row, so any troop less than 1 from the
  // circle's middle will do. Height is left out of the distance.
  EXPECT_TRUE(std::ranges::any_of(ActorManager::Instance()->Actors(), [&](const auto& one) {
    const Vec3 place = one.second->TransformPosLogic();
    return one.second->IsTroop() && std::hypot(place.x - middle.x, place.z - middle.z) < 1;
  }));
}

using BattleResearchTest = HudTest;

TEST_F(BattleResearchTest, AProjectIsBegunStoppedAndFinished) {
  ASSERT_TRUE(EnterBattle());
  Tap("Projects");
  ASSERT_TRUE(WaitFor("The year is 1939"));
  Pass(0.5f);
  Picture("research_idle");
  // The fields are told apart by position here: the last toggle opens the one with the drilling
  // projects.
  Tap(&InPopup("tgItem")->Parent()->AllBelow<Toggle>().back()->GetObject());
  ASSERT_TRUE(WaitFor("Deep drilling I"));
  Picture("research_tree");
  Tap("Concrete I");
  WaitFor("Status: not studied");
  EXPECT_FALSE(InPopup("btStart")->Get<Button>()->IsEnabled());
  Picture("research_locked");
  Tap("Back");
  Tap("Deep drilling I");
  Tap("Begin study");
  WaitFor("Status: being studied");
  Picture("research_running");
  // Stopping has to free the laboratory at once, so the same study can be begun again.
  Tap("Stop study");
  Tap(Localization::Get("MESSAGEBOX_YES"));
  Tap("Begin study");
  WaitFor("Status: being studied");

  Tap("Overview");
  WaitFor("Funds: 400");
  Picture("research_overview");
  // Opens another field while the drilling runs, to see that a second study is held off with a
  // message.
  Tap(&InPopup("overview")->FindDeep("Grid")->AllBelow<Button>().front()->GetObject());
  Tap("Automatic rifles I");
  WaitFor("Another study runs");
  Tap("Back");
  WaitFor("Field radios I");
  Picture("research_window");
  Tap("Back");
  WaitFor("Funds: 400");

  // The server is further than the countdown, which asks again when it has run out.
  OnServer([](server::Commander& me) {
    // The time is set beyond the study's end, then five steps of 0.25 seconds let the battle
    // notice it. The check makes sure of this before the client is tried.
    me.battle.seconds += 120;
    for (int step = 0; step < 5; ++step) me.battle.Step(0.25);
    EXPECT_TRUE(server::HasStudied(me, 431));
  });
  // The pushed overview still calls 431 running with 999 left, though the server has finished it.
  // The points and the idle notice below have to come from a newer answer.
  Push<ls::protocol::army::TechOverViewRes>({.techStudyBean = {.timeLeft = 999}, .curTechStudyState = {.id = 431}});
  WaitFor("Research points: 10");
  EXPECT_TRUE(Shows("Your laboratories are idle. Choose a field below."));

  // The next level's page tells what he has, and the price that will be taken.
  Tap(&InPopup("tgItem")->Parent()->AllBelow<Toggle>().back()->GetObject());
  WaitFor("Deep drilling II");
  EXPECT_TRUE(LabelOf("Deep drilling II")->GetObject().Above<Button>()->GetObject().FindDeep("spOwned")->IsActive());
  Tap("Deep drilling II");
  WaitFor("You have this level");
  EXPECT_TRUE(Shows("Deep drilling I") && Shows("Output of rare metal +6%"));
  // The price is read from the table for 432, the level after 431, so the test holds if the
  // table's price changes.
  EXPECT_TRUE(Shows(std::to_string(TechnologyManager::FindLevel(432)->costMoney)));
  Picture("research_second");
}

TEST_F(BattleResearchTest, AnOpenTreeShowsTheEndOfAStudy) {
  using ls::protocol::army::TechTreeRes;
  ASSERT_TRUE(EnterBattle());
  Tap("Projects");
  ASSERT_TRUE(WaitFor("The year is 1939"));
  Tap(&InPopup("tgItem")->Parent()->AllBelow<Toggle>().back()->GetObject());
  ASSERT_TRUE(WaitFor("Deep drilling I"));
  Tap("Deep drilling I");
  Tap("Begin study");
  WaitFor("Status: being studied");
  // Goes back to the tree before the study ends, so that it is the open tree that has to follow.
  Tap("Back");
  ASSERT_TRUE(WaitFor("Deep drilling I"));
  OnServer([](server::Commander& me) {
    me.battle.seconds += 120;
    for (int step = 0; step < 5; ++step) me.battle.Step(0.25);
  });
  // The pushed tree shows the study with 1 left. When that has run out, the client has to fetch
  // the finished state by itself for the second level to appear.
  Push<TechTreeRes>({{{43, {.id = 431, .state = static_cast<int32_t>(TechState::eBlue), .timeLeft = 1}}}});
  EXPECT_TRUE(WaitFor("Deep drilling II"));
}

}  // namespace
}  // namespace kx
