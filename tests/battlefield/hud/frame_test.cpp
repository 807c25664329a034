/*
 * Checks the frame of buttons, figures and notices around the battle map. Its contents come by
 * three routes, and the tests use them all: the client's record of the player, which shows after
 * SynMainPlayer; messages pushed as if from the server; and changes made on the practice server
 * itself. Other tests guard the layout on narrow, wide and notched screens, and the border between
 * touches on the frame and touches on the map. Screen size and language are set before the battle
 * is entered, so that the frame is built with them.
 */
#include "app/testers/Cheater.hpp"
#include "base/text.hpp"
#include "battlefield/hud/PanelOtherFunc.hpp"
#include "battlefield/hud/position/PanelPointInput.hpp"
#include "battlefield/hud/position/PanelPosition.hpp"
#include "battlefield/hud/position/PanelPositionInput.hpp"
#include "battlefield/logs/LogManager.hpp"
#include "battlefield/map/TerrainDatabase.hpp"
#include "mission/guide/controls.hpp"
#include "protocol/lobby/battle.hpp"
#include "protocol/ls/battlearrange.hpp"
#include "protocol/ls/buff.hpp"
#include "resources/Localization.hpp"
#include "server/battle/commanders/buffs.hpp"
#include "server/battle/testers/stage.hpp"
#include "server/battle/troops/fighting.hpp"
#include "tech/TechAndPolicyManager.hpp"
#include "tests/battlefield/hud/hud.hpp"

namespace kx {
namespace {

using lobby::protocol::common::LobbySynPoolRep;
using lobby::protocol::common::RemindKey;
using ls::protocol::login::LogicRedSignRes;

// Takes the first label below the chip, which must have one.
Label& FigureOf(std::string_view chip) { return *HudTest::Hud(chip)->Below<Label>(); }
bool HasRedPoint(std::string_view button) { return HudTest::Hud(button)->Find("Marks")->Child(0)->IsActive(); }

TEST_F(HudTest, LeadsBackToTheLobby) {
  ASSERT_TRUE(EnterBattle());
  Tap(Hud("btOption"));
  Tap("Leave battle");
  EXPECT_TRUE(WaitForLobby());
}

TEST_F(HudTest, ShowsTheFiguresOfTheRole) {
  ASSERT_TRUE(EnterBattle());
  // These lines write to the client's record only. Nothing on the screen follows until
  // SynMainPlayer is called, so it comes after every such group of changes.
  Player()._curArmyNum = 3, Player()._maxArmyNum = 8, Player()._money = 2'500'000;
  // A limit of 0 leaves nothing to divide the experience by; the bar has to cope with it.
  Player()._curXp = 5, Player()._maxXp = 0;
  Player()._crystal = GameLobbyManager::RoleData.maxCrystal;
  PlayerManager::Instance()->SynMainPlayer();
  EXPECT_EQ(FigureOf("3LabelTroops").Text(), "3/8");
  EXPECT_EQ(FigureOf("money").Text(), UIManager::ChangeNumToFormatText(2'500'000));
  // Full crystals have a colour of their own. Further down, with a single crystal, they look like
  // the diamonds again.
  EXPECT_NE(FigureOf("crystals").GetColor(), FigureOf("diamonds").GetColor());
  EXPECT_EQ(GameLobbyManager::EnterBattleData.gangId, -1);

  GameLobbyManager::RoleData.vipLevel = 2;
  Player()._crystal = 1;
  PlayerManager::Instance()->SynMainPlayer();
  // At VIP level 2 the limit is coloured; at 999 the plain figure must come back.
  EXPECT_EQ(FigureOf("3LabelTroops").Text(), "3/[66CC00]8[-]");
  EXPECT_EQ(FigureOf("crystals").GetColor(), FigureOf("diamonds").GetColor());

  GameLobbyManager::RoleData.vipLevel = 999;
  PlayerManager::Instance()->SynMainPlayer();
  EXPECT_EQ(FigureOf("3LabelTroops").Text(), "3/8");

  Push<lobby::protocol::login::LobbySynRoleInfoRep>({.gem = 77});
  // A reply with an error code carries no usable figures, so the 77 gems of the one before have to
  // stay.
  Push<lobby::protocol::login::LobbySynRoleInfoRep>({.retCode = 1});
  EXPECT_EQ(FigureOf("diamonds").Text(), "77");

  Tap(Hud("crystals"));
  EXPECT_TRUE(WaitFor("Crystals come back by themselves, up to 1000. Higher VIP levels can hold more."));
  Picture("hud_crystals");
}

TEST_F(HudTest, TheUpperBarHasRoomBesideANotch) {
  width = 1024, height = 768;
  ASSERT_TRUE(EnterLobby());
  // Set between lobby and battle, so that the frame finds it when it is created.
  Cheater::SetValue("iPhoneX", true);
  ASSERT_TRUE(EnterBattle());
  const Rect position = BoxOnScreen(*Hud("5Position"));
  EXPECT_LE(position.x + position.width, BoxOnScreen(*Hud("money")).x);
  Picture("notch");
}

TEST_F(HudTest, KeepsThePathsThatGuidesFollow) {
  ASSERT_TRUE(EnterBattle());
  // Guides find their buttons by these paths, so renaming or moving an object on the way breaks
  // them. The odd spellings are part of the names.
  for (const std::string path :
       {"AnchorCenter/panelCharacterHead(Clone)/TopLeft/info/4LabelLeadPoint",
        "AnchorCenter/panelCharacterHead(Clone)/Bottom/btns/grid/btSelectAll",
        "AnchorCenter/panelCharacterHead(Clone)/BottomRight/root/panelOtherFunc/butttons/2apanelPolicies/btnShowHide",
        "AnchorRight/panelOtherFunc(Clone)/butttons/0apanelPolicies"}) {
    EXPECT_TRUE(World::Current().FindShown("UI Root (2D)/UI Camera/" + path)) << path;
  }
}

TEST_F(HudTest, ButtonsOpenTheirWindows) {
  constexpr float NEWS = 50, LETTERS = 20;  // units that the banner takes of the screen, and a title's height
  width = 1024, height = 768;
  ASSERT_TRUE(EnterBattle());
  const std::pair<const char*, const char*> windows[] = {
      {"btCity", "panelInternalAffaris"},  {"btMap", "panelSituation"},
      {"1btWarNews", "panelWarNews"},      {"1btMission", "panelBattleMissions"},
      {"2btTech", "panelTechAndPolicy"},   {"3btOfficer", "panelOfficer"},
      {"3LabelTroops", "panelTroopLimit"}, {"4LabelLeadPoint", "panelLeaderImprovement"},
      {"gold", "panelExchangeGold"},       {"btGift", "panelEvents"}};
  for (const auto& [button, window] : windows) {
    Tap(Hud(button));
    ASSERT_TRUE(Wait([] { return UIManager::Popuping() && !UIManager::IsWaiting(); })) << button;
    // Letter case differs between the names used here and those of the objects, hence the
    // comparison in lower case; the suffix marks an instance made from a model.
    EXPECT_EQ(ToLower(UIManager::TopPopup()->name), ToLower(window) + "(clone)");
    // A window may send further requests once it is open, so the waiting is checked a second time
    // before its layout is measured.
    Pass(0.3f);
    ASSERT_TRUE(Wait([] { return !UIManager::IsWaiting(); }));
    const auto title = InPopup("Title");
    // Heights count from the middle of the screen. The top of the title, half its height above its
    // centre, has to stay below the 50 units that the banner covers.
    EXPECT_LT(title->Find("Label")->WorldPosition().y + LETTERS / 2, Screen::HEIGHT / 2 - NEWS) << window;
    while (UIManager::TopPopup()) UIManager::RemovePopupPanel();
  }
}

TEST_F(HudTest, TouchesOnItPickNothing) {
  width = 1520;
  ASSERT_TRUE(EnterBattle());
  const Vec2 city = PixelsOf(Capital());
  Tap(city);
  ASSERT_TRUE(Wait(IsAnythingSelected));
  // The time passed sets this tap apart from the next, so that the two aren't taken for a quick
  // pair.
  Pass(1);
  Picture("hud_wide");
  // A pick there would select the ground.
  for (const Vec2 at : {Vec2{520, 20}, PixelsOf(*Hud("crystals")), PixelsOf(*Hud("stocks"))}) {
    Tap(at);
    Pass(1);
    EXPECT_TRUE(IsAnythingSelected()) << at.x << "," << at.y;
  }
}

TEST_F(HudTest, AQuickSecondTapOnTheLowerButtonsHaltsNobody) {
  ASSERT_TRUE(EnterBattle());
  LookAt(Capital(), 1);
  Pass(1);
  Picture("hud_lower_buttons");
  // Both places are noted before the selection, which puts the commands on the screen instead of
  // these buttons.
  const std::vector<Vec2> places = {PixelsOf(*Hud("btCityNavigate")), PixelsOf(*Hud("btSelectAll"))};
  Tap("Select troops");
  ASSERT_TRUE(Wait([] { return CanTap("Stop"); }));
  Pass(1);
  Picture("hud_commands");
  for (const char* command : {"Move", "Attack", "Stop"}) {
    const Vec2 there = PixelsOf(LabelOf(command)->GetObject());
    // More than 60 pixels sideways keep a second tap on the old place off each command, above all
    // off Stop.
    for (const Vec2 place : places) EXPECT_GT(std::abs(there.x - place.x), 60) << command;
  }
}

TEST_F(HudTest, ASecondTapWhereTroopsWereSelectedCountsOnceTheirListHasStoodThere) {
  width = 1600;
  ASSERT_TRUE(EnterBattle());
  LookAt(Capital(), 1);
  Pass(1);
  const Vec2 place = PixelsOf(*Hud("btSelectAll"));
  Tap(place);
  const size_t selected = Selected().size();
  Pass(0.2f);
  // This tap comes while the list of selected troops has only just appeared under the finger. It
  // must neither change the selection nor reach an entry.
  TapAtOnce(place);
  ASSERT_TRUE(Wait([] { return CanTap("Stop"); }));
  EXPECT_EQ(Selected().size(), selected);
  Pass(0.5f);
  // Half a second later the same place counts as part of the list, and a tap on it makes the
  // selection smaller.
  Tap(place);
  EXPECT_LT(Selected().size(), selected);
}

TEST_F(HudTest, ASelectedCityShowsItsStocksInPlaceOfTheBars) {
  ASSERT_TRUE(EnterBattle());
  EXPECT_FALSE(Hud("stocks")->IsActive());
  Tap(PixelsOf(Capital()));
  ASSERT_TRUE(Wait(IsAnythingSelected));
  Pass(1);
  EXPECT_FALSE(CanTap(Hud("btSelectAll")));
  // The upper strip has moved out of the way to make room for the stocks.
  EXPECT_EQ(Hud("Top")->Position().y, 150);

  auto& stocks = Player()._cityinfos[0].resMap;
  stocks.Set(3, {.num = 120, .rate = 45, .max = 900});
  // A resource without an entry must read "--" instead of keeping an old figure.
  stocks.Remove(5);
  PlayerManager::Instance()->SynMainPlayer();
  EXPECT_THAT(ShownTexts(Hud("stocks")), testing::IsSupersetOf({"120/900", "45/h", "--"}));

  Selector::Instance()->ClearSelection();
  Pass(1);
  EXPECT_FALSE(Hud("stocks")->IsActive());
  Tap("Select troops");
  EXPECT_GT(Selected().size(), 1u);
}

TEST_F(HudTest, TheStripLeavesTheTapAfterASelectionToTheMap) {
  ASSERT_TRUE(EnterBattle());
  const auto ranks = Hud("Top")->FindDeep("fastbattle");
  // Noted while the strip is in its usual place, since selecting the city moves it away.
  const Vec2 place = PixelsOf(*ranks);
  Tap(PixelsOf(Capital()));
  ASSERT_TRUE(Wait(IsAnythingSelected));
  Pass(1);
  Key("Escape");
  Pass(1);
  // The strip is on its way back, but a tap this soon after the selection has ended still belongs
  // to the map and may open no window. The last line makes sure that the strip can be tapped
  // later.
  Tap(place);
  Pass(0.5f);
  EXPECT_FALSE(UIManager::Popuping());
  EXPECT_TRUE(Wait([&] { return CanTap(ranks); }));
}

TEST_F(HudTest, ColumnsCanBePutAway) {
  ASSERT_TRUE(EnterBattle());
  // The first round puts both columns away and the second brings them back with the same two
  // buttons.
  for (const bool isThere : {false, true}) {
    Tap(Hud("Left")->Find("root/ButtonMore"));
    Tap(Hud("panelOtherFunc")->Find("ButtonMore"));
    Pass(0.5f);
    EXPECT_EQ(CanTap(Hud("btTroop")), isThere);
    EXPECT_EQ(CanTap(Hud("1btMission")), isThere);
    EXPECT_EQ(PanelOtherFunc::Instance()->IsMainMenuOpen(), isThere);
  }
}

TEST_F(HudTest, ALostTroopIsToldAndTheJournalIsMarked) {
  ASSERT_TRUE(EnterBattle());
  OnServer([](server::Commander& me) {
    server::Unit* killer =
        server::Stage(me, {.kind = Kind::STUART, .side = server::Side::Enemy, .offset = {400, 0}})[0];
    server::Beat(*server::Stage(me, {.kind = Kind::RIFLEMEN})[0], killer);
  });
  ASSERT_TRUE(Wait([] {
    // The place in the middle of the message depends on the map, so just its beginning and end are
    // compared.
    return std::ranges::any_of(ShownTexts(), [](const std::string& text) {
      return text.starts_with("Riflemen near ") && text.ends_with(": destroyed by Renegade Army.");
    });
  }));
  Pass(0.5f);
  Picture("troop_lost");
  Tap("Mail");
  ASSERT_TRUE(Wait([] { return UIManager::Popuping() && !UIManager::IsWaiting(); }));
  Pass(0.5f);
  Picture("troop_lost_messages");
  const auto marks = UIManager::TopPopup()->FindDeep("btMyLog")->AllBelow<SpriteWidget>();
  // Exactly one badge: the journal's button is marked, and not twice.
  EXPECT_EQ(std::ranges::count(marks, "badge.info", [](auto& mark) { return mark->SpriteName(); }), 1);
}

TEST_F(HudTest, ACapturedPlaceIsNamedOnceNoWindowHidesIt) {
  ASSERT_TRUE(EnterBattle());
  const auto& [territory, about] = *TerrainDatabase::SubAreaDis().terDepictInfo.begin();
  // Built from the same table and text that the client has, so the test depends on no particular
  // place name.
  const std::string news = Format(Localization::Get("Panelcapture_Taken"), about.name.Get());
  Tap(Hud("btCity"));
  ASSERT_TRUE(Wait([] { return UIManager::Popuping() && !UIManager::IsWaiting(); }));
  Push<client::protocol::TerritoryChanged>({.id = territory, .newOwnerId = Player()._id});
  Pass(1);
  // The news must wait while a window covers the map, and appear once the window is gone.
  EXPECT_FALSE(Shows(news));
  UIManager::RemovePopupPanel();
  EXPECT_TRUE(WaitFor(news));
  Picture("captured");
}

TEST_F(HudTest, TheTutorialLeavesLittleOfIt) {
  ASSERT_TRUE(EnterBattle());
  // The frame already stands in its usual form, so it is destroyed and built anew with the flag
  // set. Destroying it at once keeps two frames from existing side by side.
  PanelCharacterHead::Instance()->GetObject().DestroyNow();
  GameLobbyManager::IsTeachBattle = true;
  UIManager::AddFlatPanel(UIManager::Instance()->_anchorCenter, "Panels", "panelCharacterHead");
  Pass(1);
  Picture("hud_tutorial");
  EXPECT_TRUE(CanTap("Skip"));
  EXPECT_TRUE(CanTap(Hud("btSelectAll")));
  for (const char* gone : {"gold", "btGift", "1btMission", "btOption", "btTroop", "btSavePos"}) {
    EXPECT_FALSE(Hud(gone)->IsActive()) << gone;
  }
}

TEST_F(HudTest, RedPointsAndNoticesFollowTheServers) {
  ASSERT_TRUE(EnterLobby());
  // With the client's own polls cut off, no answer of the practice server can overwrite the marks
  // pushed below.
  server->Break("LobbySynPoolReq", {.isCut = true});  // the news are what the test says
  ASSERT_TRUE(EnterBattle());
  // As if nothing were on offer at first.
  PanelCharacterHead::Instance()->RefreshGiftRedUI(PanelEvents::BattlePackage, false);
  PanelCharacterHead::Instance()->SetIsCheckGift(false);
  // Being active isn't enough: a notice unfolds by its height, and counts as seen when it is
  // nearly at full size.
  const auto isSeen = [](std::string_view notice) { return Hud(notice)->IsActive() && Hud(notice)->Scale().y > 0.9f; };
  LobbySynPoolRep::Data poll{.sessionId = GameLobbyManager::SessionId};
  poll.remindMap.Set(RemindKey::Tech, true);
  poll.versionNotcie.Set(1, "Maintenance at noon");
  LogicRedSignRes::Data signs;
  signs.sign.Set(2, true);
  Push<LobbySynPoolRep>(poll);
  Push<LogicRedSignRes>(signs);
  Push<ls::protocol::battlearrange::LogicDipHaveNew>({});
  LogManager::updateBtLog(true);
  Frame();
  EXPECT_TRUE(HasRedPoint("2btTech") && HasRedPoint("btGift") && Hud("logTip")->IsActive());
  EXPECT_TRUE(PanelOtherFunc::Instance()->HaveNewDip);

  // The two notices take turns, and that of the packs comes once.
  Pass(2);
  // Two seconds in, the version notice has its turn; at six it is the packs'; at nine the version
  // is back and can be tapped.
  EXPECT_TRUE(isSeen("version") && !isSeen("package"));
  Pass(4);
  EXPECT_TRUE(!isSeen("version") && isSeen("package"));
  Pass(3);
  Tap("Maintenance at noon");
  EXPECT_TRUE(PanelEvents::Instance());
  // The same notice arrives again after it has been read and must stay hidden. The same holds for
  // the packs' notice below.
  Push<LobbySynPoolRep>(poll);
  EXPECT_FALSE(Hud("version")->IsActive());
  Pass(4);
  Push<LogicRedSignRes>(signs);
  EXPECT_FALSE(Hud("package")->IsActive());
}

TEST_F(HudTest, BuffsCountDownAndExplainThemselves) {
  using ls::protocol::buff::RoleBuffActive;
  constexpr int32_t MARCH = 301, OF_GANG = 21;
  ASSERT_TRUE(EnterBattle());
  // Each buff on show is one button in the grid, so counting the buttons counts the buffs.
  const auto shown = [] { return Hud("buffs")->Below<Grid>()->GetObject().AllBelow<Button>().size(); };
  OnServer([](server::Commander& player) { server::AddBuff(player, server::TRUCE, 3600); });
  ASSERT_TRUE(Wait([&] { return shown() == 1; }));

  // Five entries leave two buffs, and the truce from before is gone, so the list replaces what was
  // shown. The second entry for the march overrides the first; the one with no time left and the
  // one with the id 987654 don't appear.
  Push<ls::protocol::buff::RoleBuffList>({{{.buffId = MARCH, .lifetime = 500},
                                           {.buffId = MARCH, .lifetime = 4, .layer = 3},
                                           {.buffId = OF_GANG},
                                           {.buffId = 11, .lifetime = 0},
                                           {.buffId = 987654, .lifetime = 50}}});
  EXPECT_EQ(shown(), 2u);
  Pass(1.2f);
  // Of 4 seconds 2.8 are left, which is rounded up to "3s". The plain "3" is the number of layers,
  // and the buff given without a lifetime shows "∞".
  EXPECT_THAT(ShownTexts(Hud("buffs")), testing::IsSupersetOf({"3s", "3", "∞"}));

  // The old countdown doesn't end the renewed one.
  Push<RoleBuffActive>({{.buffId = MARCH, .lifetime = 8}});
  Tap(Hud("0Person_0"));
  // By now the old countdown would have run out, while the renewed one of 8 seconds has 3 left.
  // After four more seconds it ends too and takes its explanation along.
  Pass(5);
  EXPECT_TRUE(Shows("Forced march"));
  Picture("hud_buffs");
  Pass(4);
  EXPECT_EQ(shown(), 1u);
  EXPECT_FALSE(Shows("Forced march"));
}

TEST_F(HudTest, GoesToTypedCoordinatesAndTellsThem) {
  ASSERT_TRUE(EnterBattle());
  OpenPopup<PanelPointInput>({.panel = "panelPointInput"})->SetAction(&PanelPosition::OnGoto);
  const auto keys = InPopup("keys");
  const auto press = [&](std::initializer_list<size_t> places) {
    for (const size_t place : places) Tap(keys->Child(place));
  };
  // The first nine keys are the digits 1 to 9, so the place is one less than the digit.
  constexpr size_t SWITCH = 9, ZERO = 10, DELETE = 11;
  // Types 2, 3, 4 and 5. A field takes three digits, so the 5 is dropped, and deleting the 4
  // leaves X at 23.
  press({1, 2, 3, 4, DELETE});
  Tap("Go");
  EXPECT_TRUE(Shows("Enter both X and Y."));
  press({SWITCH, 3, ZERO});
  Picture("hud_keypad");
  Tap("Go");
  // One unit of a coordinate is 100 on the map: X 23 and Y 40 lead to 2300 and 4000.
  EXPECT_TRUE(WaitForCamera({2300, 0, 4000}));
  EXPECT_TRUE(WaitFor("X23 Y40"));

  OpenPopup<PanelPointInput>({.panel = "panelPointInput"})->SetAction(&PanelPosition::OnGoto);
  // Types 999 into both fields, far beyond the map, so the camera has to stop at its last point,
  // 96 * 64 - 1 = 6143.
  for (const size_t place : {8, 8, 8, 9, 8, 8, 8}) Tap(InPopup("keys")->Child(place));
  Tap("Go");
  EXPECT_TRUE(WaitForCamera({96 * 64 - 1, 0, 96 * 64 - 1})) << "the corner of the map";

  std::vector<int32_t> typed;
  OpenPopup<PanelPositionInput>({.panel = "panelPositionInput"})->SetAction({nullptr, [&](int32_t x, int32_t y) {
                                                                               typed = {x, y};
                                                                             }});
  // Text that isn't a number keeps the window open and doesn't reach the callback; the second
  // round closes it and delivers 12 and 7.
  for (const std::string y : {"far", "7"}) {
    InPopup("x")->Get<TextInput>()->SetText("12");
    InPopup("y")->Get<TextInput>()->SetText(y);
    Tap(Localization::Get("MESSAGEBOX_YES"));
    EXPECT_EQ(UIManager::Popuping(), y == "far");
  }
  EXPECT_THAT(typed, testing::ElementsAre(12, 7));
}

TEST_F(HudTest, FitsANarrowScreenInChinese) {
  width = 1024, height = 768, language = "tc";
  ASSERT_TRUE(EnterBattle());
  // Long figures, full limits and the optional buttons and marks together make the bar as crowded
  // as this test can, on the narrowest screen used here.
  Player()._money = 999'999, Player()._curArmyNum = Player()._maxArmyNum = 120, Player()._curXp = Player()._maxXp / 2;
  Player()._crystal = GameLobbyManager::RoleData.maxCrystal;
  PlayerManager::Instance()->SynMainPlayer();
  TechAndPolicyManager::blueFreeTech = true;
  PanelCharacterHead::Instance()->ShowAccountBtn(true);
  PanelCharacterHead::Instance()->RefreshGiftRedUI(PanelEvents::BattlePackage, true);
  Push<ls::protocol::buff::RoleBuffActive>({{.buffId = 4, .lifetime = 28000}});
  Pass(1.5f);
  Picture("hud_narrow");
  const Object& screen = *UIManager::Instance()->_anchorCenter;
  const Rect left = *BoundsOf(*Hud("TopLeft")->Find("info"), screen, false);
  // Both boxes are measured against the same object, so their edges can be compared: the left
  // group must end before the right one begins.
  EXPECT_LT(left.x + left.width, BoundsOf(*Hud("TopRight")->Find("info"), screen, false)->x);
  Tap(PixelsOf(Capital()));
  Pass(1);
  Picture("hud_narrow_city");
}

}  // namespace
}  // namespace kx
