// The way from the first frame to the lobby, through the whole client.

#include "account/AccountManager.hpp"
#include "app/scenes/Game.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "app/testers/Cheater.hpp"
#include "battlefield/hud/PanelCharacterHead.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "engine/data/files.hpp"
#include "engine/device/device.hpp"
#include "lobby/role/panelCreatRoleName.hpp"
#include "mission/BattleMissionManager.hpp"
#include "resources/Localization.hpp"
#include "server/world.hpp"
#include "store/boxes/PanelGoodsResultShow.hpp"
#include "tests/app/client.hpp"
#include "ui/UIManager.hpp"
#include "ui/boxes/KXMessageBox.hpp"

namespace kx {
namespace {

using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

// Each test finds a server running but calls Start() itself, so that it can first break the
// server, set a notice or pass other addresses.
struct RoadTest : ClientTest {
  RoadTest() { StartServer(); }
};

TEST_F(RoadTest, LeadsNewPlayersAndThoseWhoReturnToTheLobby) {
  Start();
  ASSERT_TRUE(WaitForLobby());
  const int64_t role = GameLobbyManager::EnterBattleData.roleId;
  const std::string name = GameLobbyManager::RoleData.roleName.Stored();
  EXPECT_TRUE(GameLobbyManager::IsFirstLogin);
  EXPECT_EQ(World::Current().Service<Device>().sleepTimeout, 120) << "at first the screen may sleep";
  server->Visit([&](server::World& world) {
    EXPECT_TRUE(world.roles.at(role).isNamed);
    EXPECT_EQ(world.roles.at(role).name.Stored(), name);
  });

  // Server and client both start again over the same disk, so the role and its name have to come
  // from what was stored.
  StartServer();
  Start();
  ASSERT_TRUE(WaitForLobby());
  EXPECT_EQ(GameLobbyManager::EnterBattleData.roleId, role);
  EXPECT_EQ(GameLobbyManager::RoleData.roleName.Stored(), name);
}

TEST_F(RoadTest, LeadsNewPlayersThroughTheirFirstBattle) {
  hasFirstBattles = true;
  StartServer();
  // The first round plays into the battle and leaves it by the menu. In the others one request on
  // the way there is refused, and the player must reach the lobby all the same.
  for (const std::string refused : {"", "LobbySingleRoleIntoQueue", "MapDataURLReq"}) {
    SCOPED_TRACE(refused);
    // Without its folder the client counts as a new installation, so it asks for a name again.
    std::filesystem::remove_all(disk / "client");
    server->Mend();
    if (!refused.empty()) server->Break(refused, {.code = 326});
    Start();
    ASSERT_TRUE(Wait([] { return CanTap("Take command"); }));
    // Gives Ashford0, Ashford24 and Ashford13. As the names differ, one left in RoleData by an
    // earlier round can't satisfy the last check.
    const std::string name = "Ashford" + std::to_string(refused.size());
    Type(name);
    Tap("Take command");
    if (refused.empty()) {
      ASSERT_TRUE(Wait([] { return Game::Instance() && Game::Instance()->IsEnterWorld; }));
      ASSERT_TRUE(Wait([] { return PlayerManager::Instance()->HasCapital(); }));
      EXPECT_EQ(PlayerManager::Instance()->MainPlayer()._name, name);
      Tap("To the front");
      while (UIManager::TopPopup()) UIManager::RemovePopupPanel();  // the offer of an alliance
      Tap(PanelCharacterHead::Instance()->GetObject().FindDeep("btOption"));
      Tap("Leave battle");
    }
    EXPECT_TRUE(Wait(&GameLobbyManager::IsOpen));
    EXPECT_EQ(GameLobbyManager::RoleData.roleName.Stored(), name);
  }
}

TEST_F(RoadTest, LetsPlayersTakeAnotherAccount) {
  Start();
  ASSERT_TRUE(WaitForLobby());
  const int64_t role = GameLobbyManager::EnterBattleData.roleId;

  // As the page for accounts does it.
  AccountManager::SetCurrentAccount(AccountManager::Empty_Account);
  // With no current account and this flag set, ReLogin() stops at the choice of sign-in, whereas
  // LoginOut() further down leads back to the lobby without a tap.
  GameLobbyManager::IsChangeAccountLogin = true;
  AccountManager::Instance()->ReLogin();
  Tap("Play on this device");
  ASSERT_TRUE(WaitForLobby());
  EXPECT_EQ(GameLobbyManager::EnterBattleData.roleId, role) << "the device still has the same one";

  AccountManager::Instance()->LoginOut();
  ASSERT_TRUE(Wait([] { return !GameLobbyManager::IsOpen(); }));
  ASSERT_TRUE(WaitForLobby()) << "the device signs in by itself";

  // Has to be set before Start(), so that the new client offers the form for a name and a
  // password.
  Cheater::SetValue(Cheater::KEY_ShowDebugLogin, true);
  Start();
  Tap("Sign in");
  EXPECT_TRUE(Wait([] { return Shows("Please enter a name and a password."); }));
  // Both fields are children of the same parent, so either can be found by name from whichever
  // TextInput comes first.
  Tap(World::Current().First<TextInput>()->GetObject().Parent()->Find("User Name"));
  Type("rommel");
  Tap(World::Current().First<TextInput>()->GetObject().Parent()->Find("Password"));
  Type("tulip7");
  Key("Return");
  ASSERT_TRUE(WaitForLobby());
  EXPECT_NE(GameLobbyManager::EnterBattleData.roleId, role);
}

TEST_F(RoadTest, GreetsANewInstallationWithWords) {
  // A gateway that never answers holds the client on its first screen, so the words can't be gone
  // before they are looked for.
  server->Break("Gateway", {.isSilent = true});
  Start();
  ASSERT_TRUE(Wait([] { return Shows("IRON MERIDIAN"); }));
  EXPECT_TRUE(Shows("THE WAR IS DECIDED ON THE MAP"));
}

TEST_F(RoadTest, AsksOneGatewayAfterTheOther) {
  // Two addresses in one string, parted by "#". The test's server is only behind the second, so
  // reaching the lobby shows that the client moved on from the first.
  Start("http://127.0.0.1:1/gateway# " + gateway);
  EXPECT_TRUE(WaitForLobby());
}

TEST_F(RoadTest, IsRedirectedOnce) {
  StartServer(R"({"gateway_redirect": true, "colour": "#ff0000"})");
  Start();
  EXPECT_TRUE(WaitForLobby());
  // The line break in the pattern matters: without it the redirected connection, logged with
  // ".device" after the colon, would match as well.
  EXPECT_THAT(Logged(), HasSubstr("ConnectGateway:\n"));
  EXPECT_THAT(Logged(), HasSubstr("ConnectGateway:.device\n"));
}

TEST_F(RoadTest, GoesOnAfterEveryRefusal) {
  using server::Trouble;
  // Returns a function instead of breaking the request at once, so that each trouble starts only
  // when its case has its turn. The trouble is copied into it, since the parameter is gone by
  // then.
  const auto breaks = [&](const char* request, Trouble trouble) {
    return [this, request, trouble] { server->Break(request, trouble); };
  };
  const struct {
    std::function<void()> begin;
    const char* text;
    const char* button = "Try again";
  } cases[] = {
      {[&] { server->SetOldestVersion("99"); }, "This version of the game is too old"},
      {[&] { server->SetNotice("Back at ten.<http://127.0.0.1/news>"); }, "Back at ten."},
      {breaks("Gateway", {.isCut = true}), "The game server can't be reached"},
      {breaks("DataURLReq", {.code = 903}), "Something went wrong"},
      {breaks("DataURLReq", {.isSilent = true}), "The server didn't say where the game's data are"},
      {breaks("AuthReq", {.isSilent = true}), "Your account couldn't be checked in time"},
      {breaks("LobbyGetRoleIdReq", {.code = 901}), "Something went wrong"},
      {breaks("LobbyCreateRoleReq", {.code = 901}), "Something went wrong"},
      {breaks("LobbyLoginReq", {.code = 903}), "Something went wrong"},
      {breaks("LobbyLoginReq", {.isCut = true}), "Headquarters took too long to let you in"},
  };
  for (const auto& refusal : cases) {
    SCOPED_TRACE(refusal.text);
    // Each case begins as a new installation, because a role or data left by the one before would
    // let the client skip requests such as LobbyCreateRoleReq.
    std::filesystem::remove_all(disk / "client");
    refusal.begin();
    Start();
    EXPECT_THAT(WaitForBox(), HasSubstr(refusal.text));
    // All three kinds of trouble are undone, whichever the case used, and before the tap, since
    // the next attempt has to succeed.
    server->Mend();
    server->SetNotice("");
    server->SetOldestVersion("");
    Tap(refusal.button);
    EXPECT_TRUE(WaitForLobby());
  }
}

TEST_F(RoadTest, OffersTheSignInAgainWhenAnAccountIsRefused) {
  // Unlike the refusals above, this one leads back to the choice of sign-in and not to a box with
  // "Try again".
  server->Break("AuthReq", {.code = 902});
  Start();
  ASSERT_TRUE(Wait([] { return CanTap("Play on this device"); }));
  server->Mend();
  Tap("Play on this device");
  EXPECT_TRUE(WaitForLobby());
}

TEST_F(RoadTest, TellsAPlayerWhoseSessionHasEnded) {
  Start();
  ASSERT_TRUE(WaitForLobby());
  server->EndSessions();
  EXPECT_THAT(WaitForBox(), HasSubstr("You were signed out"));
  Tap("Try again");
  EXPECT_TRUE(WaitForLobby());
}

TEST_F(RoadTest, SurvivesAServerThatStopsAnywhere) {
  // Pieces of log lines, in the order of the road. The server is stopped as soon as the piece
  // shows up in the log.
  const char* places[] = {"reached logo", "ConnectGateway", "GetDataUrlOK", "Downloading",  "BeginDownloadBundles",
                          "reached data", "Login to lobby", "LoginSuccess", "reached name", "reached lobby"};
  for (const char* place : places) {
    SCOPED_TRACE(place);
    std::filesystem::remove_all(disk / "client");
    // Otherwise a piece logged in an earlier round would be found at once and the server stopped
    // too soon.
    ClearLog();
    Start();
    // The comparison needs a std::string, as two char pointers would be compared by address. Only
    // here does the client need help to get past the naming.
    if (place == std::string("reached lobby")) WaitForLobby();
    ASSERT_TRUE(Wait([&] { return Logged().find(place) != std::string::npos; }));
    server = nullptr;
    EXPECT_THAT(WaitForBox(), HasSubstr("Try again"));
    // The new server must be up before the tap, or the attempt would fail again.
    StartServer();
    Tap("Try again");
    EXPECT_TRUE(WaitForLobby());
  }
}

TEST_F(RoadTest, TakesANameFromWhoTypesOnAfterARefusal) {
  Start();
  ASSERT_TRUE(Wait([] { return CanTap("Take command"); }));
  // An empty name and one with a space are both refused. The first Return sends the name, the
  // second closes the box, and the wait makes sure that it is gone before more is typed.
  for (const char* refused : {"", "two words"}) {
    Type(refused);
    Key("Return");
    WaitForBox();
    Key("Return");
    Wait([] { return !World::Current().First<KXMessageBox>(); });
  }
  Type("Ashford");
  Key("Return");
  EXPECT_TRUE(Wait(&GameLobbyManager::IsOpen));
  // Also shows that nothing of "two words" was left in front of the new name.
  EXPECT_EQ(GameLobbyManager::RoleData.roleName.Stored(), "Ashford");
}

TEST_F(RoadTest, GoesOnWithANameThatTheLobbyTookWithoutAnAnswer) {
  Start();
  ASSERT_TRUE(Wait([] { return CanTap("Take command"); }));
  // Only the answer is missing. After the box is closed no name is typed again, yet the lobby must
  // open with the one that was sent.
  server->Break("LobbySaveNameReq", {.isSilent = true});
  Type("Ashford");
  Tap("Take command");
  EXPECT_THAT(WaitForBox(), HasSubstr("The server didn't answer in time"));
  server->Mend();
  Tap("OK");
  EXPECT_TRUE(Wait(&GameLobbyManager::IsOpen));
  EXPECT_EQ(GameLobbyManager::RoleData.roleName.Stored(), "Ashford");
}

TEST_F(RoadTest, KeepsSecrets) {
  Start();
  SocketWorker::IsTracing = true;  // writes all messages to the log
  std::string installation;
  // Asks for the device's login only to learn the installation's secret. The callback writes to a
  // local variable, so the test has to wait for it before it reads or leaves.
  AccountManager::Instance()->DeviceLogin(
      {nullptr, [&](bool, auto&, const std::string& account) { installation = account; }});
  ASSERT_TRUE(WaitForLobby());
  const std::string account = AccountManager::CurrentAccount();
  ASSERT_THAT(account, StartsWith("D@"));
  // The account's prefix "D@" is no secret and is cut off. A secret that stayed empty would fail
  // the test, since every text contains the empty one.
  const std::string secrets[] = {account.substr(2), GameLobbyManager::SessionId, installation};
  // Proves that messages were really traced; without that, finding no secrets in the log would
  // mean nothing.
  EXPECT_THAT(Logged(), HasSubstr("Send AuthReq"));
  const std::string preferences = ReadFile(disk / "client/preferences");
  for (const std::string& secret : secrets) {
    EXPECT_THAT(Logged(), Not(HasSubstr(secret)));
    EXPECT_THAT(preferences, Not(HasSubstr(secret)));
  }
}

TEST_F(RoadTest, AsksBeforeTheBackKeyEndsTheGame) {
  // A function and not a reference, so that the service is looked up in the World that is current
  // at each call.
  const auto& device = [this]() -> Device& { return World::Current().Service<Device>(); };
  server->SetNotice("Back at ten.");
  Start();
  WaitForBox();
  Key("Escape");
  EXPECT_THAT(WaitForBox(), HasSubstr("Back at ten.")) << "there would be no way on without it";
  server->SetNotice("");
  Tap("Try again");

  ASSERT_TRUE(Wait([] { return CanTap("Take command"); }));
  Key("Escape");
  EXPECT_THAT(WaitForBox(), HasSubstr("leave the game"));
  // The first Escape asked whether to leave, and this one takes the question back and leaves the
  // naming screen as it was.
  Key("Escape");
  ASSERT_TRUE(CanTap("Take command")) << "a role without a name has no other screen";
  Tap(World::Current().First<panelCreatRoleName>()->GetObject().FindDeep("Input"));
  ASSERT_TRUE(WaitForLobby());

  Tap("Gift code");
  Tap(&UIManager::TopPopup()->Below<TextInput>()->GetObject());
  Type("IRON-1");
  // The first Escape only ends the typing, and the popup closes with the second.
  Key("Escape");
  EXPECT_TRUE(UIManager::Popuping()) << "what was typed isn't lost";
  Key("Escape");
  EXPECT_FALSE(UIManager::Popuping());

  bool isConfirmed = false;
  // Escape has to count as confirming the page, so that the callback still runs and whatever waits
  // for it goes on.
  PanelGoodsResultShow::ShowSinglePageGetGoods({{12, 1}}, {nullptr, [&] { isConfirmed = true; }});
  Key("Escape");
  EXPECT_TRUE(isConfirmed);
  EXPECT_FALSE(UIManager::Popuping());
  BattleMissionManager::IsPopMissionComplete = true;
  Key("Escape");
  EXPECT_FALSE(UIManager::TopPopup()) << "a finished goal waits for a tap";
  BattleMissionManager::IsPopMissionComplete = false;

  Key("Escape");
  EXPECT_FALSE(World::Current().First<KXMessageBox>()) << "he closes one thing after the other";
  // An Escape that follows closely on another is not taken as a wish to leave. After this pause
  // the same key brings up the question.
  Pass(1);
  Key("Escape");
  EXPECT_THAT(WaitForBox(), HasSubstr("leave the game"));
  Key("Escape");
  EXPECT_FALSE(World::Current().First<KXMessageBox>());
  Pass(1);
  EXPECT_FALSE(device().IsQuitting());
  // Only OK in the box ends the game; the check before this shows that a question closed with
  // Escape did not.
  Key("Escape");
  Tap("OK");
  EXPECT_TRUE(device().IsQuitting());
}

TEST_F(RoadTest, AnUpdateOpensItsPageInTheStore) {
  server->SetNotice("There is a new version.<market://game>");
  Start(gateway.substr(0, gateway.rfind('/')));  // the server's bare address will do
  std::string opened;
  // Set after Start(), because the device belongs to the World that is current then. The function
  // catches the address instead of opening it.
  World::Current().Service<Device>().browser = [&](const std::string& url) { opened = url; };
  WaitForBox();
  // A notice with a web address still offers another try, as in GoesOnAfterEveryRefusal; one with
  // a market address offers the update instead.
  EXPECT_FALSE(Shows(Localization::Get("LOGO_RETRY"))) << "this version won't get in";
  Tap(Localization::Get("LOGO_UPDATE"));
  EXPECT_EQ(opened, "market://game");
  EXPECT_TRUE(WaitFor("Get the new version where you got the game."));
  Picture("update_notice");
}

TEST_F(RoadTest, EachSignInAsksAgainBeforeProtectionIsGivenUp) {
  Start();
  // Cleared after the start and before the lobby, so only the sign-in in between can have set it
  // again.
  PlayerManager::_showAttackRemoveProtect = false;
  ASSERT_TRUE(WaitForLobby());
  EXPECT_TRUE(PlayerManager::_showAttackRemoveProtect);
}

}  // namespace
}  // namespace kx
