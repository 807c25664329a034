// Alliances in a battle as a player goes through them. The other commanders have no clients.

#include <gmock/gmock.h>

#include "alliance/field/field_gang.hpp"
#include "alliance/widgets/PanelGangMessageBox.hpp"
#include "battlefield/actors/Actor.hpp"
#include "battlefield/session/DiplomacyManager.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "mission/guide/LobbyGuideManager.hpp"
#include "protocol/ls/common.hpp"
#include "protocol/ls/gang.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/standing/ranks.hpp"
#include "server/battle/transport/lines.hpp"
#include "server/battle/work/processes.hpp"
#include "server/testers.hpp"
#include "tests/battlefield/orders.hpp"
#include "tests/mail/social.hpp"
#include "tests/server/battle/field.hpp"

namespace kx {
namespace {

using server::Alliance;
using server::Commander;

// Points along +y need no turn and points along +x need -90 degrees, so negative angles turn
// clockwise. A target straight behind must come out as -180 rather than 180, which pins down the
// sign at the seam.
TEST(BearingTest, TurnsAnArrowThatPointsNorth) {
  // Only the first entry names std::pair: the list's element type is deduced from it and the bare
  // braces after it are converted. Its angle therefore has to be a float already.
  for (const auto& [to, degrees] : {std::pair{Vector2D{5, 0}, -90.f}, {Vector2D{0, 5}, 0.f}, {Vector2D{0, -5}, -180.f}})
    EXPECT_NEAR(Bearing::Between({}, to).degrees, degrees, 0.01);
  // Half a unit is dropped, not rounded up: 2.5 becomes 2.
  EXPECT_EQ(Bearing::Between({}, {2.5, 0}).distance, 2);
}

// The tests work from both ends. Taps and typing drive the real client, while OnServer reaches
// into the battle to prepare it, to act for commanders who have no client, and to check what
// arrived. News takes time to travel between the two, so what the client should show is mostly
// waited for instead of being checked at once.
struct FieldGangTest : OrdersTest {
  void SetUp() override {
    Begin();
    LobbyGuideManager::Instance()->RequestSaveStep(GuideStepEnum::Step4);
    LobbyGuideManager::EndSituationGuide();
  }

  // A tap may send a request, so this returns when the interface no longer waits for an answer,
  // and the next line of a test meets the finished window. The default argument is evaluated at
  // the call, so a failure points at the test's line and not at this helper.
  void Press(const std::string& text, Caller caller = Caller::current()) {
    Tap(text, caller);
    Wait([] { return !UIManager::IsWaiting(); }, caller);
  }
  // The object may still be on its way, so it is awaited before the tap. If it doesn't appear, the
  // tap is left out instead of being made on an empty reference.
  void PressNamed(const std::string& name, Caller caller = Caller::current()) {
    if (Wait([&] { return static_cast<bool>(SocialTest::Named(name)); }, caller)) Tap(SocialTest::Named(name), caller);
    Wait([] { return !UIManager::IsWaiting(); }, caller);
  }
  void Shot(const std::string& name) {
    Frame(10);
    Picture("field_" + name);
  }
  /// The row of the topmost window with this name in it. Strips behind it show names, too.
  static Ref<Object> RowWith(const std::string& name) {
    // The text must match the whole label, and the first match wins. The row is the parent of the
    // object that holds the label, so a button can be looked up from the result when it lies below
    // that same parent.
    for (const auto& label : UIManager::TopPopup()->AllBelow<Label>()) {
      if (label->Text() == name) return label->GetObject().Parent();
    }
    // The empty reference is a result of its own: tests wait for !RowWith(name) to learn that
    // somebody has left a list.
    return {};
  }
  void CloseTop() {
    UIManager::RemovePopupPanel();
    Frame(2);
  }

  // These commanders act through server calls, so what a window would do for them, such as
  // founding or applying, has to be done by the test itself.
  static Commander& AddCommander(Commander& me, const std::string& name) {
    server::World& world = me.battle.world;
    return me.battle.Join(world.AddRole(world.AddAccount(), name));
  }
  // Founding works on the world and the role and is not given the battle. FollowAlliances
  // therefore has to come afterwards, so that the battle takes up the new alliance.
  static Alliance& FoundOtters(Commander& chief) {
    Alliance& alliance = server::FoundAlliance(chief.battle.world, chief.role, "Otters", "gang_Badge_1002");
    server::FollowAlliances(chief.battle);
    return alliance;
  }
  // The client keeps the alliance's id in two places, one for the battle and one from the lobby.
  // Waiting for one of them alone could let a test go on while windows that read the other still
  // see no alliance.
  bool WaitForMembership() {
    return Wait([] { return OwnFieldGangId() > 0 && GameLobbyManager::EnterBattleData.gangId > 0; });
  }
  /// Makes one of the computer's centres the player's, pays its way, and selects it.
  void SelectTaken(int32_t kind) {
    MapObjId id;
    // All of this happens in one visit to the server: the centre changes hands, gets its goods and
    // gives its id and place before the client is asked to look there.
    OnServer([&](Commander& me) {
      server::Unit* centre = nullptr;
      // The search runs through all units and keeps the last one that fits, so with several free
      // centres of this kind it is the last visited that is taken. There has to be at least one,
      // because the result is used without a check.
      me.battle.ForEachUnit(
          [&](server::Unit& unit) { centre = unit.kind.id == kind && !unit.Owner() ? &unit : centre; });
      server::HandOver(*centre, me.id);
      server::Receive(*centre, {{1, 90'000}, {2, 5000}, {3, 50'000}});
      id = centre->Id();
      // The battle's map is flat: its y becomes z in the scene, and the height is 0.
      origin = {centre->Place().x, 0, centre->Place().y};
    });
    LookAt(origin, 0);
    SelectWhenSeen(id);
  }
  // The client makes an actor for a unit some time after the server knows it, so the lookup is
  // repeated until it succeeds. If it never does, nothing is selected and the earlier selection
  // stays.
  void SelectWhenSeen(const MapObjId& id) {
    const auto find = [&] { return ActorManager::Instance()->TryGetActor(id); };
    if (Wait([&] { return static_cast<bool>(find()); })) Select(std::vector{find()});
  }
  /// Lets the work on what is selected be done as soon as the client shows it.
  MapObjId WaitForGangCentres(size_t count, int32_t process) {
    // The site comes from the current selection, so the caller must have selected the centre whose
    // work it wants finished.
    const MapObjId site = SelectedIds().at(0);
    // The client has to show the work before the server ends it. Finished at once, the state could
    // pass unseen and the picture would miss it.
    Wait([&] { return ActorManager::Instance()->TryGetActor(site)->HasState(process); });
    Shot("work_" + std::to_string(process));
    OnServer([&](Commander& me) { server::FinishProcess(*me.battle.Find(site), process); });
    MapObjId id;
    // The count is how many centres the alliance should have by now, and the newest is expected
    // last: with a citadel already there, a shared city is asked for with 2 and read at index 1.
    // The id is taken from the alliance's list, not from the site where the work began.
    OnServer([&](Commander& me) { id = server::GangCentresOf(me).at(count - 1)->Id(); });
    return id;
  }
};

TEST_F(FieldGangTest, IsFoundedAndApprovesAppointsAndDismisses) {
  OnServer([](Commander& me) { me.role.battleScore = 1000; });
  Press("Alliance");
  Press("Found your own");
  ASSERT_TRUE(WaitFor("200"));
  PressNamed("Name");
  Type("Otters");
  Shot("found");
  Press("Found the alliance");
  Press("OK");
  ASSERT_TRUE(WaitFor("Commander-in-chief"));
  ASSERT_TRUE(WaitForMembership());

  int64_t monty = 0;
  OnServer([&](Commander& me) {
    monty = AddCommander(me, "Monty").id;
    // Neither applicant has a client, so their applications are written straight into the
    // alliance.
    server::OwnGang(me).applications.Set(monty, 2);
    // The name starts with what a label would take for colour markup. It has to appear letter by
    // letter, which is why the test looks for it through Verbatim.
    server::OwnGang(me).applications.Set(AddCommander(me, "[ff0000]Rex").id, 1);
  });
  ASSERT_TRUE(Wait([] { return static_cast<bool>(SocialTest::Named("NewApply")); }));
  Press("Applications");
  ASSERT_TRUE(WaitFor(Verbatim("[ff0000]Rex")));
  Shot("applications");
  // The answer counts as given when the row has gone from the list. The row must be there to begin
  // with, since its button is looked up without a check.
  const auto answer = [&](const std::string& applicant, const char* button) {
    Tap(RowWith(applicant)->Find(button));
    Wait([&] { return !RowWith(applicant); });
  };
  answer("Monty", "btYes");
  // Late applies while the list is already open, so the window can't know him from what it has
  // loaded.
  OnServer([](Commander& me) { server::OwnGang(me).applications.Set(AddCommander(me, "Late").id, 3); });
  answer(Verbatim("[ff0000]Rex"), "btNo");
  // Both applicants in the open list are settled by now, yet the mark must stay because of Late. A
  // window that cleared it as soon as its own list ran empty would fail here.
  ASSERT_TRUE(Wait([] { return static_cast<bool>(SocialTest::Named("NewApply")); }));
  // Leaving the page and coming back makes it load the list again, and this time Late is in it.
  Press("About");
  Press("Applications");
  ASSERT_TRUE(WaitFor("Late"));
  answer("Late", "btNo");
  EXPECT_TRUE(Wait([] { return !SocialTest::Named("NewApply"); }));
  // Being let in must reach the diplomacy on the client as well: Monty counts as a friend now.
  EXPECT_EQ(DiplomacyManager::Instance()->GetDiplomacy(monty, OwnFieldGangId(), 0), DiplomacyType::Friend);

  Press("Overview");
  Press("Monty");
  Press("Change duty");
  Shot("menu");
  Press("Adviser");
  // The server is asked, because a changed label would not prove that the order had arrived there.
  OnServer([&](Commander& me) { EXPECT_EQ(server::PositionOf(*me.battle.FindCommander(monty)), 2); });
  PressNamed("EditNotice");
  World::Current().First<PanelGangMessageBox>()->InputAffiche()->SetText("Hold the river");
  Press("OK");
  ASSERT_TRUE(WaitFor("Hold the river"));
  Shot("overview");
  PressNamed("bt2GangMember");
  ASSERT_TRUE(WaitFor("Kills / losses"));
  Press("Monty");
  Shot("members");
  Press("Change duty");
  Press("Soldier");
  Press("About");
  ASSERT_TRUE(WaitFor("Victory points"));
  Shot("about");

  Press("Overview");
  Press("Monty");
  Press("Dismiss");
  Press("OK");
  // The strips behind the window may go on showing his name, so just the topmost window is
  // searched.
  EXPECT_TRUE(Wait([] { return !RowWith("Monty"); }));
  Press("About");
  Press("Leave alliance");
  Press("OK");
  EXPECT_TRUE(Wait([] { return OwnFieldGangId() == -1 && !UIManager::Popuping(); }));
}

TEST_F(FieldGangTest, AnApplicantStaysOutsideAndADismissalClosesHisWindow) {
  int64_t otters = 0;
  MapObjId theirCity;
  OnServer([&](Commander& me) {
    Commander& monty = AddCommander(me, "Monty");
    Alliance& alliance = FoundOtters(monty);
    // With this rule an application leaves the player outside, which the first half of the test
    // relies on.
    alliance.rule = Alliance::BY_APPROVAL;
    otters = alliance.id;
    theirCity = monty.Capital()->Id();
    origin = {monty.Capital()->Place().x, 0, monty.Capital()->Place().y};
  });
  Press("Alliance");
  PressNamed("bt1");
  ASSERT_TRUE(WaitFor("Otters"));
  Shot("list");
  Press("Otters");
  ASSERT_TRUE(WaitFor("Commander-in-chief"));
  Shot("detail");
  PressNamed("bt2GangLog");
  // A list of members arrives while the log is open, as a late reply would. Nothing is expected of
  // it, except that the window can still be used for the application that follows.
  Push<ls::protocol::battlearrange::LogicGangMembersRep>(
      {.gangMemberList = {{.rank = 1, .name = "Zoe", .position = 3}}, .myGang = false});
  PressNamed("bt1MyGang");
  // Another service than the battle's alliances may refuse it.
  server->Break("BattlefieldJoinGangApplyReq", {.loss = server::Trouble::Loss::Request});
  // This is a plain Tap because the request gets lost: Press would wait for an answer that isn't
  // coming. The refusal is pushed by hand instead, and it must end the waiting by itself.
  Tap("Apply");
  Push<ls::protocol::common::RequestRes>(
      {ls::protocol::gang::BattlefieldJoinGangApplyReq::PROTOCOL_TYPE, server::AllianceCode::Full});
  EXPECT_FALSE(UIManager::IsWaiting());
  // From here on requests arrive again, so the second attempt is a real application.
  server->Mend();
  Press("Apply");
  CloseTop();
  EXPECT_TRUE(WaitFor(Localization::Get("GANG_APPLICATION_ALREADY")));
  EXPECT_EQ(OwnFieldGangId(), -1);
  CloseTop();

  // Under the open rule the same wish makes him a member at once, this time by the command on the
  // city.
  OnServer([&](Commander& me) { server::FindAlliance(me.battle.world, otters)->rule = Alliance::OPEN; });
  LookAt(origin, 0);
  Stage({.kind = Kind::SHERMAN, .offset = {100, 0}, .isTough = true});  // scouts the city
  SelectWhenSeen(theirCity);
  TapCommand("Ask to join");
  ASSERT_TRUE(WaitForMembership());

  Press("Alliance");
  Press("Monty");
  // A newcomer may try to dismiss the chief. The server's refusal has to reach him as a message.
  Press("Dismiss");
  Press("OK");
  EXPECT_TRUE(WaitFor(Localization::GetErrMsg(server::AllianceCode::NoRight)));
  // He is removed on the server while his window is open, as if somebody else had dismissed him.
  // The window must close without any tap of his.
  OnServer([](Commander& me) { server::RemoveMember(me.battle.world, server::OwnGang(me), me.role); });
  EXPECT_TRUE(Wait([] { return !UIManager::Popuping() && GameLobbyManager::EnterBattleData.gangId <= 0; }));
}

TEST_F(FieldGangTest, InvitesAStrangerGivesACityBackAndAbandonsIt) {
  MapObjId theirCity;
  OnServer([&](Commander& me) {
    FoundOtters(me);
    const server::Unit& capital = *AddCommander(me, "Monty").Capital();
    theirCity = capital.Id();
    origin = {capital.Place().x, 0, capital.Place().y};
  });
  ASSERT_TRUE(WaitForMembership());
  LookAt(origin, 0);
  Stage({.kind = Kind::SHERMAN, .offset = {100, 0}, .isTough = true});  // scouts the city
  SelectWhenSeen(theirCity);
  TapCommand("Invite");
  EXPECT_TRUE(WaitFor(Localization::Get("CmdGangInviteOK")));

  // Counts the player's own cities as the client knows them. The capital makes 1 and the taken
  // city 2; sharing brings it back to 1, since the city is the alliance's then, giving back makes
  // 2 again, and abandoning ends at 1.
  const auto holds = [](size_t cities) { return PlayerManager::Instance()->MainPlayer()._cities.Size() == cities; };
  SelectTaken(Kind::CITY);
  ASSERT_TRUE(Wait([&] { return holds(2); }));
  TapCommand("Share city");
  Press("OK");
  SelectWhenSeen(WaitForGangCentres(1, server::MapObjState::RebuildingToCity));
  ASSERT_TRUE(Wait([&] { return holds(1); }));
  TapCommand("Give back");
  Shot("give_back");
  Press("OK");
  ASSERT_TRUE(Wait([&] { return holds(2); }));

  MapObjId city;
  OnServer([&](Commander& me) {
    // The city is looked up anew after it was given back: of the player's cities it is the one
    // that isn't the capital.
    for (server::Unit* each : server::CitiesOf(me)) city = each == me.Capital() ? city : each->Id();
  });
  SelectWhenSeen(city);
  TapCommand("Abandon");
  Shot("abandon");
  Press("OK");
  EXPECT_TRUE(Wait([&] { return holds(1) && !ActorManager::Instance()->TryGetActor(city); }));
  Shot("abandoned");
}

TEST_F(FieldGangTest, FoundsACityAndAMiracleAndAsksForSpoilsAndReinforcements) {
  OnServer([](Commander& me) {
    FoundOtters(me);
    server::Earn(me, {100});
    server::Obey(me, "booty 3");
    server::StageAnnex(me, Kind::TRADE_OFFICE);
  });
  ASSERT_TRUE(WaitForMembership());
  SelectTaken(Kind::VILLAGE);
  TapCommand("Stronghold");
  EXPECT_TRUE(WaitFor(
      Format(Localization::Get("CREATE_CB_TO_CENTER"), "Stronghold", "10m0s, People 200, Money 2000, Steel 1500")));
  Shot("stronghold_box");
  Press("Cancel");
  TapCommand("Citadel");
  Shot("wonder_box");
  Press("OK");
  // The quick finish is asked for and then cancelled, so the work is still running when
  // WaitForGangCentres looks for its state.
  TapCommand(Localization::Get("COMMAND_FINISH_QUICKLY"));
  EXPECT_TRUE(WaitFor(
      Format(Localization::Get("PROGRESS_FINISH_REBUILD_QUICK"), Selector::Instance()->ActiveSelection()->_name)));
  Press("Cancel");
  WaitForGangCentres(1, server::MapObjState::MiracleRebuilding);

  SelectTaken(Kind::CITY);
  Shot("city_bar");
  TapCommand("Share city");
  Press("OK");
  // The citadel is the alliance's first centre, so the shared city is the second.
  const MapObjId city = WaitForGangCentres(2, server::MapObjState::RebuildingToCity);
  SelectWhenSeen(city);
  Shot("gang_city");
  TapCommand(Localization::Get("COMMAND_REINFORCE"));
  Press("Food");
  Press("Resources");
  Press("Steel");
  Press("Oil");
  ASSERT_TRUE(WaitFor("5/8"));
  PressNamed("lbTime");
  ASSERT_TRUE(WaitFor("4/8"));
  Pass(2);  // until nothing is under way, on a slow line, too
  OnServer([&](Commander& me) {
    using namespace ls::protocol::gang;
    Commander& monty = AddCommander(me, "Monty");
    server::AddMember(me.battle.world, server::OwnGang(me), monty.role);
    // The membership is entered in the world first, then followed by the battle, and after that
    // the battle's commander gets his position.
    server::FollowAlliances(me.battle);
    server::SetPosition(monty, server::Position::Adviser);
    server::Client his(me.battle, monty.role);
    // The request carries the whole list. The entries chosen so far are fetched and sent back with
    // their ids, beside a new one that has a product but no id yet, so that the player's choices
    // are kept.
    ReinforceModifyReq::Data change{me.battle.id, city, {{.productId = 1}}};
    for (const auto& entry : his.Ask<ReinforceListReq, ReinforceListRep>({me.battle.id, city}).selected)
      change.selected.Add({entry.id, entry.productId});
    his.Send<ReinforceModifyReq>(change);
  });
  PressNamed("About");
  Press("Oil");
  ASSERT_TRUE(WaitFor("7/8")) << "what the adviser has just asked for stays";
  EXPECT_TRUE(Shows(Localization::Get("GOODS_PEOPLE_ABOUT"))) << "he is still reading it";
  ASSERT_TRUE(WaitFor("Too few portions"));
  Shot("reinforce");
  CloseTop();

  Press("Affairs");
  Press("Cities");
  Press("Ternwick  Lv.1");
  Shot("affairs");
  Press("Donate");
  EXPECT_TRUE(WaitFor("Ternwick")) << "it is the one that gets the goods";
  PressNamed("5btnAdd");
  PressNamed("Add");
  Shot("donation");
  Press("Send off");
  OnServer([&](Commander& me) {
    const auto& lines = me.battle.State<server::TransportLines>().lines;
    // The assertion leaves just this lambda, not the test, but it keeps First() from being called
    // on an empty list.
    ASSERT_EQ(lines.Size(), 1u);
    EXPECT_EQ(lines.First().to, city);
  });
  CloseTop();

  Press("Alliance");
  Press("Spoils");
  PressNamed("btApply");
  ASSERT_TRUE(WaitFor("Withdraw"));
  Shot("spoils");
  Press(Localization::Get("GANG_APPLICATION_ALREADY"));
  Shot("applicants");
  CloseTop();
  Press("Withdraw");
  EXPECT_TRUE(Wait([] { return !Shows("Withdraw"); }));

  PressNamed("bt5Reinforce");
  ASSERT_TRUE(WaitFor("7/24"));
  Shot("places");
  Press("Answer requests");
  Press("Send all");
  ASSERT_TRUE(WaitFor("4/4"));
  PressNamed("btCancel");
  ASSERT_TRUE(WaitFor("3/4"));
  Shot("answers");
  OnServer([&](Commander& me) {
    // The oil is compared with what the city held before, so the goods it started with don't
    // matter.
    const int32_t oil = server::AmountHeld(*me.battle.Find(city), Good::OIL);
    // 248 steps of a quarter second carry the battle 62 seconds on at once, enough for the
    // reinforcements to arrive.
    for (int step = 0; step < 62 * 4; ++step) me.battle.Step(0.25);
    EXPECT_EQ(server::AmountHeld(*me.battle.Find(city), Good::OIL), oil + 1600);
  });
}

TEST_F(FieldGangTest, AsksForNoReinforcementsOnceTheCityHasFallen) {
  OnServer([](Commander& me) { FoundOtters(me); });
  ASSERT_TRUE(WaitForMembership());
  SelectTaken(Kind::CITY);
  TapCommand(Localization::Get("COMMAND_REINFORCE"));
  ASSERT_TRUE(WaitFor("Food"));
  // The id is captured when the lambda is made, so the selection is read by the test and not from
  // within the visit to the server. The city then falls while its window is open.
  OnServer([id = SelectedIds().at(0)](Commander& me) { server::HandOver(*me.battle.Find(id), server::RAIDERS); });
  EXPECT_TRUE(WaitFor(Localization::GetErrMsg(server::NotYours)));
  EXPECT_TRUE(Wait([] { return !UIManager::Popuping(); }));
}

TEST_F(FieldGangTest, BuildsAndUpgradesInTheAlliancesCity) {
  OnServer([](Commander& me) { FoundOtters(me); });
  ASSERT_TRUE(WaitForMembership());
  SelectTaken(Kind::CITY);
  TapCommand("Share city");
  Press("OK");
  const MapObjId city = WaitForGangCentres(1, server::MapObjState::RebuildingToCity);
  Vec3 plot;
  OnServer([&](Commander& me) {
    server::Unit& shared = *me.battle.Find(city);
    // The shared city gets money of its own for the building and the upgrade that follow.
    server::Receive(shared, {{Good::MONEY, 40'000}});
    const Vector2D place = me.battle.ground.FindSite(shared.territory)->plots.at(4);
    plot = {place.x, 0, place.y};
  });
  const auto tapInPopup = [&](const std::string& path) {
    // The full path is used because the entries have no text to search for that would tell them
    // apart for certain, and the object must be shown, not just exist.
    const auto find = [&] { return World::Current().FindShown("UI Root (2D)/UI Camera/AnchorCenter/" + path); };
    if (!Wait([&] { return static_cast<bool>(find()); })) return;
    Pass(0.4f);
    Tap(find());
  };

  SelectWhenSeen(city);
  Shot("works_bar");
  TapCommand(Localization::Get("COMMAND_CONSTRUCT"));
  tapInPopup("panelConstruct(Clone)/ScrollView/Grid/2025");
  Shot("works_menu");
  tapInPopup("panelConstruct(Clone)/window/RightBottom/bt1");
  Pass(0.4f);
  // The site is chosen by a tap on the ground, so the plot's place is turned into pixels. That
  // works while the camera still looks at the city, where SelectTaken left it.
  Tap(PixelsOf(plot));
  const Ref<Actor> centre = ActorManager::Instance()->TryGetActor(city);
  // The building has to exist on the client before front() may be called on the list.
  ASSERT_TRUE(Wait([&] { return Actor::GetSubBuildings(centre).size() == 1; }));
  const Ref<Actor> barracks = Actor::GetSubBuildings(centre).front();
  Shot("works_site");
  OnServer([&, site = barracks->Id()](Commander& me) {
    server::FinishProcess(*me.battle.Find(site), MapObjState::Buiding);
  });
  ASSERT_TRUE(Wait([&] { return !barracks->HasState(MapObjState::Buiding); }));

  SelectWhenSeen(city);
  TapCommand(Localization::Get("COMMAND_UPGRADE_BUILDING"));
  ASSERT_TRUE(WaitFor("+2400"));
  Shot("works_upgrade");
  tapInPopup("panelUpgradeBuilding(Clone)/window/RB/bt2");
  ASSERT_TRUE(Wait([&] { return centre->HasState(MapObjState::Leveluping); }));
  SelectWhenSeen(city);
  TapCommand(Localization::Get("COMMAND_CANCEL_PROCESS"));
  Press(Localization::Get("MESSAGEBOX_YES"));
  // The cancelled upgrade must disappear from the same actor that showed it before.
  EXPECT_TRUE(Wait([&] { return !centre->HasState(MapObjState::Leveluping); }));
}

}  // namespace
}  // namespace kx
