// Taking a place on the battlefield, losing it, and the ways on from there.

#include "app/session/AutoEnterBattle.hpp"
#include "battlefield/areas/AreaPicture.hpp"
#include "battlefield/areas/PanelAreaJoinAuto.hpp"
#include "battlefield/areas/PanelQuiteBattle.hpp"
#include "battlefield/areas/panelBattleRebirth.hpp"
#include "battlefield/map/TerrainDatabase.hpp"
#include "battlefield/session/PanelStartGame.hpp"
#include "resources/Localization.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/world.hpp"
#include "tests/battlefield/hud/hud.hpp"
#include "tests/city/double_tap.hpp"

namespace kx {
namespace {

using namespace ls::protocol::area;
using ls::protocol::battlefield::QuitBattlefieldRes;

// EnterBattle() puts the player where he has a city, while EnterWithoutPlace() brings him in
// without one, so that the panel that assigns places comes up. LoseLastCity() leads from the first
// state into exile.
struct AreasTest : HudTest {
  /// As a player who comes from the lobby's queue: he has no place yet.
  bool EnterWithoutPlace(int32_t battlefield, const std::function<void(server::Battle&)>& prepare = {}) {
    if (!EnterLobby()) return false;
    // The role is admitted before the client enters, and prepare runs in the same visit, so
    // whatever it changes is in force when the client first asks for a place.
    server->Visit([&](server::World& world) {
      server::Role& role = world.roles.at(GameLobbyManager::EnterBattleData.roleId);
      server::Battle& battle = world.BattleFor(role, battlefield).Admit(role).battle;
      if (prepare) prepare(battle);
    });
    const auto entry = Object::Create("Entry")->Add<AutoEnterBattle>();
    entry->Init(battlefield, false);
    entry->EnterBattle();
    // The panel alone is not enough: the start panel has to be gone, too, before a test goes on to
    // tap.
    return Wait(
        [] { return World::Current().First<PanelAreaJoinAuto>() && !World::Current().First<PanelStartGame>(); });
  }
  bool LoseLastCity() {
    // The city goes to the raiders and still exists, which lets a test take it back. Waiting for
    // the message makes sure that the client has noticed the loss.
    OnServer([](server::Commander& me) { HandOver(*me.Capital(), server::RAIDERS); });
    return WaitFor("You have lost your last city");
  }
  static bool HasCity() { return PlayerManager::Instance()->HasCapital(); }
};

TEST_F(AreasTest, ANewcomerIsShownHisPlaceAndConfirmsIt) {
  ASSERT_TRUE(EnterWithoutPlace(GANNET_STRAIT));
  ASSERT_TRUE(Wait([] { return World::Current().First<PanelAreaJoinAuto>()->IsPlaced() && HasCity(); }));
  EXPECT_TRUE(Shows("Gannet Strait") && Shows("1h30m") && Shows("1000"));
  EXPECT_FALSE(Shows("Your camp"));
  // The map's width is counted in cells of 64 units. The picture is 540 wide, so a capital at a
  // quarter of the side has to be marked at 135. The tolerance of 0.001 is about half a unit of
  // the picture.
  const float side = TerrainDatabase::Map()._width * 64.0f;
  EXPECT_NEAR(InPopup("place")->Position().x / 540, Capital().x / side, 0.001);
  EXPECT_NEAR(InPopup("place")->Position().y / 540, Capital().z / side, 0.001);
  Pass(0.5);
  Picture("overview");
  Tap("To the front");
  EXPECT_TRUE(WaitForCamera(Capital()));
  EXPECT_FALSE(World::Current().First<PanelAreaJoinAuto>());
  EXPECT_TRUE(Player()._hasBorn);
}

TEST_F(AreasTest, APlaceIsAskedForUntilOneIsGiven) {
  // The server has to run before the player enters, as the very first request for a place is
  // already meant to get lost.
  StartServer();
  server->Break("AreaCheckAndJoinReq", {.loss = server::Trouble::Loss::Request});
  ASSERT_TRUE(EnterWithoutPlace(GANNET_STRAIT));
  // Tapped while he has no place yet. The wish must be remembered or the request repeated, because
  // nothing else is tapped before he stands at his capital.
  Tap("To the front");
  server->Mend();
  EXPECT_TRUE(WaitLong(HasCity));
  EXPECT_TRUE(WaitForCamera(Capital()));
}

TEST_F(AreasTest, WhoFindsNoPlaceMayLookOn) {
  ASSERT_TRUE(EnterWithoutPlace(GANNET_STRAIT, [](server::Battle& battle) {
    // These eight join before he asks and take up every place of this battlefield.
    for (int i = 0; i < 8; ++i) battle.Join(battle.world.AddRole(battle.world.AddAccount(), "Bo" + std::to_string(i)));
  }));
  ASSERT_TRUE(WaitFor("No place left"));
  Picture("no_place");
  Tap("Watch");
  EXPECT_FALSE(UIManager::Popuping() || HasCity());
}

TEST_F(AreasTest, WhoLosesHisLastCityBeginsAnewInTheAreaOfHisChoice) {
  ASSERT_TRUE(EnterBattle());
  ASSERT_TRUE(LoseLastCity());
  EXPECT_THAT(ShownTexts(), testing::Contains(testing::StartsWith("Start over within ")));
  Picture("rebirth");
  Tap(InPopup("help"));
  ASSERT_TRUE(WaitFor("Starting over"));
  Picture("rebirth_help");
  // The first tap closes the help, the second the window below it. The button for having no city
  // then brings the window back.
  Tap(InPopup("Close"));
  Tap(InPopup("Close"));
  Picture("exile");
  Tap("No city");
  Tap("Start over");
  ASSERT_TRUE(WaitFor("Area 3 (recommended)"));
  Picture("areas");
  // Deliberately not the recommended area, so that the check on the server at the end proves that
  // his own choice was followed.
  Tap(InPopup("UISubArea_1"));
  // A refusal has to leave the choice open, or there would be nothing to tap for the second
  // attempt.
  server->Break("AreaJoinReq", {.code = server::Busy});
  Tap("Begin here");
  ASSERT_TRUE(WaitFor(Localization::GetErrMsg(server::Busy)));
  server->Mend();
  Selector::Instance()->SetSingleSelection({._id = MapObjId{-1, 1}});  // whoever has beaten him
  // The second tap must not send another request: he would have a city by then, and the refusal
  // would show up as NotJoinable.
  TapTwice(*this, "Begin here");
  ASSERT_TRUE(Wait(HasCity));
  EXPECT_TRUE(Wait([] { return !Selector::Instance()->ActiveSelection()->_id; }));
  EXPECT_FALSE(Shows(Localization::GetErrMsg(server::NotJoinable)));
  EXPECT_TRUE(WaitForCamera(Capital()));
  EXPECT_FALSE(UIManager::Popuping() || panelBattleRebirthBtn::Instance());
  OnServer([](server::Commander& me) { EXPECT_EQ(me.battle.ground.FindSite(me.Capital()->territory)->area, 1); });
}

TEST_F(AreasTest, ACityThatIsTakenMeanwhileEndsTheExile) {
  ASSERT_TRUE(EnterBattle());
  // Hands the first city of the raiders to the player; one is enough, so the loop ends there. The
  // client has caught up once it knows of a capital and the button for starting over is gone.
  const auto takeCity = [this] {
    OnServer([](server::Commander& me) {
      for (server::Unit* unit : me.battle.UnitsOf(server::RAIDERS)) {
        if (unit->IsCity()) return HandOver(*unit, me.id);
      }
    });
    return Wait([] { return HasCity() && !panelBattleRebirthBtn::Instance(); });
  };
  // First the city comes while the message about the loss is still open, which has to close by
  // itself.
  ASSERT_TRUE(LoseLastCity());
  ASSERT_TRUE(takeCity());
  EXPECT_TRUE(Wait([] { return !UIManager::Popuping() && !Shows("You have lost your last city"); }));

  // Then it comes while he is choosing an area. He is told why the choice has ended, and the
  // button to begin is gone.
  ASSERT_TRUE(LoseLastCity());
  Tap("Start over");
  ASSERT_TRUE(WaitFor("Begin here"));
  ASSERT_TRUE(takeCity());
  EXPECT_TRUE(WaitFor(Localization::Get("SELECT_AREA_HAVE_CITY")));
  EXPECT_FALSE(Shows("Begin here"));
}

TEST_F(AreasTest, WhoGivesUpAloneHasNothingToCollect) {
  ASSERT_TRUE(EnterBattle());
  OnServer([](server::Commander& me) { Surrender(me); });
  ASSERT_TRUE(WaitFor("This battle brought no goods."));
  EXPECT_FALSE(Shows("Collect") || Shows("Collected"));
  Pass(1);
  Tap(InPopup("Close"));
  EXPECT_TRUE(WaitForLobby());
}

TEST_F(AreasTest, GivingUpIsOfferedAboveTheSituation) {
  ASSERT_TRUE(EnterBattle());
  Tap(Hud("btMap"));
  ASSERT_TRUE(WaitFor(Localization::Get("TARGETS_SURRENDER")));
  Tap(Localization::Get("TARGETS_SURRENDER"));
  ASSERT_TRUE(WaitFor("Giving up"));
  // The window that an exile gets serves here, too, although he still has his cities.
  EXPECT_TRUE(UIManager::TopPopup()->Below<panelBattleRebirth>());
  Picture("giving_up");
}

TEST_F(AreasTest, AnExileWhoseTimeIsUpReturnsToTheLobby) {
  ASSERT_TRUE(EnterBattle());
  ASSERT_TRUE(LoseLastCity());
  Tap(InPopup("Close"));
  // The skip goes past the time he is given to start over. The window was closed before, so the
  // return must not depend on its being open.
  OnServer([](server::Commander& me) { me.battle.world.Skip(601'000); });
  EXPECT_TRUE(WaitForLobby());
}

TEST_F(AreasTest, WhomTheServerRemovesReturnsToTheLobby) {
  ASSERT_TRUE(EnterBattle());
  Push<NotifyURKicked>({});
  EXPECT_TRUE(WaitForLobby());
}

TEST_F(AreasTest, OnlyOpenAreasCanBeJoinedAndAnExileMayGiveUp) {
  ASSERT_TRUE(EnterBattle());
  ASSERT_TRUE(LoseLastCity());
  Tap("Start over");
  ASSERT_TRUE(WaitFor("Begin here"));
  // Each line of the list has its own mark beside it; the active one shows which area is chosen.
  const auto isMarked = [](const std::string& line) { return Beside(line, "select")->IsActive(); };
  // Each pair holds the places and how many are taken. Area 2 with 5 of 10 is the emptiest and is
  // recommended; area 3 with 12 of 10 is full and shows 0 free places instead of -2. The -1 leaves
  // the choice free.
  Push<AreaCheckRep>({{{1, {10, 8}}, {2, {10, 5}}, {3, {10, 12}}}, -1});
  EXPECT_TRUE(isMarked("Area 2 (recommended)") && Shows("0/10"));
  Tap("Area 3 (full)");
  EXPECT_FALSE(Shows("Begin here"));
  // Moves the choice away from area 2, so that the next message has to bring it back.
  Tap("Area 1");

  // Now he is bound to area 2: it stays the recommended one although area 1 is empty, and area 1
  // is locked.
  Push<AreaCheckRep>({{{1, {10, 0}}, {2, {10, 5}}}, 2, 3600});
  EXPECT_TRUE(isMarked("Area 2 (recommended)") && Shows("Begin here"));
  // A locked area does not take the mark, but the button gives way to a hint at his own area until
  // he taps that one again.
  Tap("Area 1 (locked)");
  EXPECT_TRUE(isMarked("Area 2 (recommended)") && Shows("Your area:") && !Shows("Begin here"));
  Picture("areas_limited");
  Tap("Area 2 (recommended)");
  EXPECT_TRUE(Shows("Begin here"));

  OnServer([](server::Commander& me) { me.battle.world.clock.SetSpeed(0); });  // or its report would come up, too
  Tap("Give up");
  Tap(Localization::Get("MESSAGEBOX_YES"));
  ASSERT_TRUE(WaitFor(Localization::Get("QUIT_BATTLE_SUCCESS")));
  OnServer([](server::Commander& me) { EXPECT_TRUE(me.hasGivenUp); });
  Tap(Localization::Get("MESSAGEBOX_YES"));
  EXPECT_TRUE(WaitForLobby());
}

TEST_F(AreasTest, TheLeaveWindowAndThoseThatBorrowItTellOneAnswerOnce) {
  ASSERT_TRUE(EnterBattle());
  const std::string yes = Localization::Get("MESSAGEBOX_YES");
  OpenPopup("panelQuiteBattle", false);
  Push<QuitBattlefieldRes>({.retCode = 5, .needTime = 30});
  EXPECT_THAT(WaitForBox(), testing::HasSubstr("30s"));
  Tap(yes);
  Tap(Localization::Get("SETTINGS_AREA"));
  ASSERT_TRUE(WaitFor("Area 1"));
  EXPECT_FALSE(Shows("Begin here"));  // he has a city
  // The answer arrives while the area window lies over the leave window. If both reacted to it, a
  // second box would remain after the tap on yes.
  Push<QuitBattlefieldRes>({.needTime = 30});
  Tap(yes);
  EXPECT_FALSE(World::Current().First<KXMessageBox>());
  Tap(InPopup("Close"));
  PanelQuiteBattle::OnForceClose();
  EXPECT_FALSE(UIManager::Popuping());

  UIManager::AddFlatPanel(UIManager::Instance()->_anchorCenter, "Panels", "panelDeadSelect");
  Tap("Give up");
  // Declining must leave the panel usable, since giving up is tried again below.
  Tap(Localization::Get("MESSAGEBOX_NO"));
  Tap("No city");
  Picture("defeat_choice");
  Tap("Give up");
  Tap(yes);
  EXPECT_TRUE(WaitFor(Localization::Get("QUIT_BATTLE_SUCCESS")));
}

TEST(AreaPicture, FindsAreasOnlyInsideThePicture) {
  // Four cells make a picture of two by two, stored row by row: {0.9, 0.4} is column 1 of row 0
  // and gives 2, {0.2, 0.7} is column 0 of row 1 and gives 0.
  const path::Subarea map{.cutarea = {1, 2, 0, 3}};
  // A point on the dividing line belongs to the later cell, so the exact middle gives 3. Outside
  // is -1, which differs from the 0 a cell may hold. -0.1 is worth a case, as cutting off its
  // fraction after scaling would put it into row 0.
  const std::pair<Vec2, int32_t> cases[] = {{{0.1f, 0.1f}, 1}, {{0.9f, 0.4f}, 2},  {{0.2f, 0.7f}, 0},
                                            {{0.5f, 0.5f}, 3}, {{1.1f, 0.1f}, -1}, {{0.3f, -0.1f}, -1}};
  for (const auto& [at, area] : cases) EXPECT_EQ(AreaPicture::GetMapAreaIndex(map, at), area) << at.x << "," << at.y;
}

}  // namespace
}  // namespace kx
