// The way from the lobby into a battle and back, through the whole client.

#include "app/scenes/Game.hpp"
#include "app/session/GameDataManager.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "battlefield/hud/PanelCharacterHead.hpp"
#include "chat/ChatManager.hpp"
#include "lobby/battle/PanelGameLobby_BattleState.hpp"
#include "lobby/room/PanelLobbyRoom.hpp"
#include "mail/MailManager.hpp"
#include "mail/PanelLobbyMailNew.hpp"
#include "resources/Localization.hpp"
#include "server/battle/battle.hpp"
#include "server/world.hpp"
#include "tests/app/client.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

using testing::HasSubstr;

// The tests look for the name "Gannet Strait" on the screen, so this id and that name belong
// together.
constexpr int32_t GANNET_STRAIT = 101;

// Each test starts with a client in the lobby and a server it can reach into: Visit works on the
// server's world, Break spoils the answers to one kind of request, and Mend ends that. Most steps
// are taps on visible words, followed by a wait for what they should cause.
struct BattleEntryTest : ClientTest {
  void SetUp() override {
    OneTime::PassMidnight();
    ASSERT_TRUE(EnterLobby());
  }

  /// What the card of personal battles says; nothing while it is hidden.
  static std::string Card() {
    const auto card = World::Current().First<PanelGameLobby_BattleState>();
    // Empty under the loading screen as well, so that a test waiting for a text doesn't take one
    // that the player can't see yet.
    return card && !UIManager::IsLoadingBkg() ? card->GetObject().FindDeep("State")->Below<Label>()->Text() : "";
  }
  /// Into the queue of the first battle, and out of the list again.
  void Queue() {
    Tap("Choose a battle");
    Tap("Fight now");
    Tap("Back to headquarters");
  }
  static Ref<Object> BattleMenu() {
    // Null outside a battle, which lets LeaveBattle poll for the button while the battle is still
    // loading.
    const auto hud = PanelCharacterHead::Instance();
    return hud ? hud->GetObject().FindDeep("btOption") : nullptr;
  }
  void LeaveBattle() {
    // The day's events may open over the menu, so each poll closes them before it tries the
    // button.
    const auto isFree = [&] { return CloseTodaysEvents() && CanTap(BattleMenu()); };
    // A failed ASSERT ends only this helper, not the test that called it.
    ASSERT_TRUE(Wait(isFree));
    Tap(BattleMenu());
    Tap("Leave battle");
  }
  // Asks for the instance first, since there is no Game while the client is in the lobby. It is
  // static so that Wait can take its address.
  static bool IsAtDoor() { return Game::Instance() && Game::Instance()->IsEnterWorld; }
  /// What the queue leads to, without the wait.
  void Match() {
    // Makes the battle on the server directly; the role must be known there, as at throws
    // otherwise.
    server->Visit([](server::World& world) {
      world.Match(world.roles.at(GameLobbyManager::EnterBattleData.roleId), GANNET_STRAIT);
    });
    // The server's change alone tells the client nothing, so the list is requested at once.
    GameLobbyManager::RequestDoingBattleCopy();
  }
  void GoIntoBattle() {
    Match();
    Tap("Enter the battle");
    ASSERT_TRUE(Wait(&IsAtDoor));
  }
  /// The role's part in its battle; null when it has none.
  const server::Commander* Commander(server::World& world) const {
    // Searches every battle for the role. The result points into the given world, so use it only
    // inside the Visit that supplied it.
    for (const auto& [id, battle] : world.battles) {
      if (const auto* commander = battle->FindCommander(GameLobbyManager::EnterBattleData.roleId)) return commander;
    }
    return nullptr;
  }
};

TEST_F(BattleEntryTest, LeadsIntoTheQueueAndOutOfIt) {
  // Asks the server rather than the screen, to prove that the role has really joined or left.
  const auto isQueued = [&] {
    bool isQueued = false;
    server->Visit([&](server::World& world) { isQueued = !world.queue.empty(); });
    return isQueued;
  };
  Tap("Choose a battle");
  Tap("Fight now");
  // The first tap only asks for confirmation: the role must still be queued, and "Keep waiting"
  // must leave it so.
  Tap("Leave the queue");
  EXPECT_TRUE(isQueued());
  Tap("Keep waiting");
  Tap("Leave the queue");
  Tap("Leave");
  ASSERT_TRUE(Wait([] { return Shows("Fight now"); }));
  EXPECT_FALSE(isQueued());
}

TEST_F(BattleEntryTest, WhoWantsToLeaveTheQueueIsntLedIntoTheBattleThatHasJustBeenFound) {
  Tap("Choose a battle");
  Tap("Fight now");
  ASSERT_TRUE(Wait([] { return Shows("Leave the queue"); }));
  // The place is noted while the old button is there, because the button for entering will take
  // that place once the battle is found.
  const Vec2 button = PixelsOf(LabelOf("Leave the queue")->GetObject());
  Pass(0.5);
  Match();
  ASSERT_TRUE(Wait([] { return Shows("Enter the battle"); }));
  // This is the finger that was already on its way: it hits the new button just after it appears
  // and must have no effect.
  TapAtOnce(button);
  Pass(1);
  EXPECT_TRUE(Shows("Enter the battle"));
}

TEST_F(BattleEntryTest, LeadsToTheDoorOfABattleAndBack) {
  // Here the server's own queue finds the battle, without the shortcut of Match.
  Queue();
  Tap("Enter the battle");
  ASSERT_TRUE(Wait(&IsAtDoor));
  // Both sides have to agree: the server counts the commander as entered, and the client holds the
  // id of the same battle.
  server->Visit([&](server::World& world) {
    ASSERT_TRUE(Commander(world));
    EXPECT_TRUE(Commander(world)->hasEntered);
    EXPECT_EQ(Commander(world)->battle.id, GameLobbyManager::EnterBattleData.id);
  });
  WaitFor("Gannet Strait");
  Tap("To the front");

  // Any new sign-in would now be refused, so the return to the lobby succeeds only if the client
  // keeps the session it has.
  for (const char* request : {"AuthReq", "ChatSignIn"}) server->Break(request, {.code = 902});
  LeaveBattle();
  ASSERT_TRUE(WaitForLobby()) << "he is signed in already";
  EXPECT_TRUE(ChatManager::Instance()->IsConnected());
  Tap("Back to the battle");
  EXPECT_THAT(WaitForBox(), HasSubstr("Gannet Strait: your troops are in the field"));
  World::Current().First<KXMessageBox>()->OnButton1();
  EXPECT_TRUE(Wait(&IsAtDoor));
}

TEST_F(BattleEntryTest, BringsBackWhoStartsAnewInABattle) {
  GoIntoBattle();
  // A new start of the client, while the battle goes on at the server, must lead to it without a
  // tap.
  Start();
  EXPECT_TRUE(Wait(&IsAtDoor)) << "straight there";

  // With the battle over, the same start must end in the lobby instead of trying the old battle.
  server->Visit([&](server::World& world) { world.battles.begin()->second->End(); });
  Start();
  EXPECT_TRUE(WaitForLobby()) << "the battle is over, the lobby is still there";
}

TEST_F(BattleEntryTest, BringsTheRewardWhenABattleEnds) {
  GoIntoBattle();
  ASSERT_TRUE(Wait([&] { return CloseTodaysEvents() && CanTap(BattleMenu()); }));
  server->Visit([](server::World& world) { world.battles.begin()->second->End(); });
  ASSERT_TRUE(WaitFor("Battle report"));
  Pass(1);
  Key("Escape");
  ASSERT_TRUE(WaitForLobby());
  // The card learns of the reward after the return; once it is collected, the card offers a new
  // battle again.
  ASSERT_TRUE(Wait([] { return Card() == "Collect your reward"; }));
  Tap("Collect your reward");
  Tap("Collect");
  EXPECT_TRUE(Wait([] { return Shows("Collected") && Card() == "Choose a battle"; }));
}

TEST_F(BattleEntryTest, ARewardWhoseAnswerIsLostDoesntKeepThePlayerFromHisNextBattle) {
  Match();
  server->Visit([&](server::World& world) {
    world.battles.begin()->second->End();
    // The role never entered this battle, so the reward is granted by hand.
    world.battles.begin()->second->FindCommander(GameLobbyManager::EnterBattleData.roleId)->hasReward = true;
  });
  ASSERT_TRUE(WaitLong([] { return Card() == "Collect your reward"; }));
  Tap("Collect your reward");
  // The connection is cut on this request, so the client gets a box instead of an answer. After OK
  // the reward must count as collected, or the card would go on offering it and block the next
  // battle.
  server->Break("LobbyCollectBattlefiledRewardReq", {.isCut = true});
  Tap("Collect");
  WaitForBox();
  Tap("OK");
  EXPECT_TRUE(Wait([] { return Shows("Collected") && Card() == "Choose a battle"; }));
}

TEST_F(BattleEntryTest, WhoIsQuickerThanTheLobbyIsLedBackIntoHisBattle) {
  GoIntoBattle();
  // The late list leaves a gap in which the lobby is open but doesn't know of the running battle.
  // A tap on "Choose a battle" in that gap must still end in the question about returning.
  server->Break("RoleDoingBattlecopyListReq", {.delay = std::chrono::seconds(2)});
  LeaveBattle();
  ASSERT_TRUE(WaitForLobby());
  Tap("Choose a battle");
  EXPECT_THAT(WaitForBox(), HasSubstr("your troops are in the field"));
}

TEST_F(BattleEntryTest, AMailThatIsBeingWrittenWaitsForItsWriter) {
  MailManager::SendPersonalMail();
  // Looks the panel up at each call, as the change into the battle lies between the two uses.
  const auto body = [] { return World::Current().First<PanelLobbyMailNew>()->GetObject().FindDeep("Body"); };
  Tap(body());
  Type("We meet at the old mill.");
  Match();
  ASSERT_TRUE(Wait([] { return Card() == "Enter the battle"; }));
  GameLobbyManager::ReturnBattleByInstanceID(GameLobbyManager::GetBattleState(1)->id);  // as his room does it
  ASSERT_TRUE(Wait(&IsAtDoor));
  // Opened again inside the battle, the letter must still hold the text typed in the lobby.
  MailManager::SendPersonalMail();
  EXPECT_EQ(body()->Get<TextInput>()->Text(), "We meet at the old mill.");
}

TEST_F(BattleEntryTest, WhoIsInTheLobbyWhenHisBattleEndsIsntCalledBackIntoIt) {
  GoIntoBattle();
  LeaveBattle();
  ASSERT_TRUE(Wait([] { return Card() == "Back to the battle"; }));
  Tap("Back to the battle");
  // The box is opened while the battle runs and stays open past its end, so its button acts on
  // outdated knowledge and must lead to the report.
  WaitForBox();
  server->Visit([](server::World& world) { world.battles.begin()->second->End(); });
  ASSERT_TRUE(WaitLong([] { return Card() == "Collect your reward"; }));
  World::Current().First<KXMessageBox>()->OnButton1();
  EXPECT_TRUE(WaitFor("Battle report")) << "also from a box that was open before";
}

TEST_F(BattleEntryTest, LearnsOfTheRunningBattleAfterLostAnswers) {
  // Not the helper Match, because that would request the list; here the client has to find the
  // battle by itself.
  server->Visit([](server::World& world) {
    world.Match(world.roles.at(GameLobbyManager::EnterBattleData.roleId), GANNET_STRAIT);
  });
  server->Break("RoleDoingBattlecopyListReq", {.isCut = true});
  Start();
  ASSERT_TRUE(Wait(&GameLobbyManager::IsOpen));
  Pass(2);
  // Without an answer the lobby still opens and behaves as if no battle were running, until a
  // later request gets through.
  EXPECT_EQ(Card(), "Choose a battle");
  server->Mend();
  EXPECT_TRUE(WaitLong([] { return Card() == "Enter the battle"; }));

  // Also on the way of a newcomer.
  server->Visit([](server::World& world) { world.hasFirstBattles = true; });
  // Marks the player as waiting for a first battle. With both requests cut, the counter reaching
  // 3s shows that the wait goes on, and after Mend it must end in the battle without a tap.
  GameDataManager::IsIWaitEnterBattle = true;
  server->Break("RoleDoingBattlecopyListReq", {.isCut = true});
  server->Break("LobbySingleRoleIntoQueue", {.isCut = true});
  Start();
  ASSERT_TRUE(WaitLong([] { return Shows("3s"); }));
  server->Mend();
  EXPECT_TRUE(WaitLong(&IsAtDoor));
}

TEST_F(BattleEntryTest, LearnsThatTheBattleHasBegunWhenTheNewsOfItWasLost) {
  Queue();
  server->Break("LobbySynPoolReq", {.isCut = true});
  server->Visit([](server::World& world) {
    world.Match(world.roles.at(GameLobbyManager::EnterBattleData.roleId), GANNET_STRAIT);
  });
  const auto isNewsTold = [&] {
    bool isTold = false;
    // An empty set means that the server has handed out the news and won't repeat it. Mending
    // before that could let the news through and prove nothing.
    server->Visit([&](server::World& world) { isTold = world.rolesWithNewBattles.empty(); });
    return isTold;
  };
  ASSERT_TRUE(WaitLong(isNewsTold));
  server->Mend();
  EXPECT_TRUE(WaitLong([] { return Card() == "Enter the battle"; }));
}

TEST_F(BattleEntryTest, TakesUpTheWaitForTheFirstBattle) {
  server->Visit([](server::World& world) { world.hasFirstBattles = true; });
  GameDataManager::IsIWaitEnterBattle = true;
  // A refusal, unlike a lost answer, ends the wait: the lobby opens and the flag is cleared.
  server->Break("LobbySingleRoleIntoQueue", {.code = 326});
  Start();
  ASSERT_TRUE(Wait(&GameLobbyManager::IsOpen)) << "a refusal ends it";
  EXPECT_FALSE(GameDataManager::IsIWaitEnterBattle);

  server->Mend();
  // Now the battle exists before the client starts, so it must go straight in and clear the flag
  // too.
  Match();
  GameDataManager::IsIWaitEnterBattle = true;
  Start();
  EXPECT_TRUE(Wait(&IsAtDoor)) << "the battle has begun without the player";
  EXPECT_FALSE(GameDataManager::IsIWaitEnterBattle);
}

/// It would lie over the lobby without being seen.
TEST_F(BattleEntryTest, ARoomThatTheLobbyDoesNotTellOfIsClosedAgain) {
  // The request gets no answer at all, so the room has to give up by itself, tell the player and
  // close after OK.
  server->Break("LobbyRoomInfoReq", {.isSilent = true});
  PanelLobbyRoom::Open(1, GANNET_STRAIT, 5);
  EXPECT_NE(WaitForBox(), "");
  Tap("OK");
  EXPECT_TRUE(Wait([] { return !PanelLobbyRoom::IsInRoom(); }));
}

TEST_F(BattleEntryTest, TellsEveryRefusalInTheLobby) {
  const auto isTold = [] { return Shows(Localization::GetErrMsg(178)); };
  const auto refuses = [&](const char* request, const char* button) {
    SCOPED_TRACE(request);
    server->Break(request, {.code = 178});
    Tap(button);
    EXPECT_TRUE(Wait(isTold));
    server->Mend();
    // Waits until the message is gone, or the next refusal could be taken as told because of the
    // old text.
    EXPECT_TRUE(Wait([&] { return !UIManager::IsWaiting() && !isTold(); }));
  };
  refuses("ChooseBattleTypeReq", "Choose a battle");
  Tap("Back to headquarters");
  Tap("Choose a battle");
  refuses("LobbySingleRoleIntoQueue", "Fight now");
  Tap("Fight now");
  Tap("Leave the queue");
  refuses("LobbyRoleCancelQueueReq", "Leave");
  // The refused "Leave" has kept the role in the queue, so a battle is still found for it.
  Tap("Enter the battle");
  EXPECT_TRUE(Wait(&IsAtDoor));
}

TEST_F(BattleEntryTest, LeadsBackWhenTheBattlesServerRefuses) {
  Match();
  ASSERT_TRUE(Wait([] { return Card() == "Enter the battle"; }));
  // Refused early, while the client is still on its way: the message appears, the loading screen
  // goes and the button can be pressed again.
  server->Break("MapDataURLReq", {.code = 326});
  Tap("Enter the battle");
  EXPECT_TRUE(Wait([] { return Shows(Localization::GetErrMsg(326)); }));
  EXPECT_FALSE(UIManager::IsLoadingBkg());
  server->Mend();

  // Refused later, at the entrance itself: this time a box explains it, and its button is the way
  // back to the lobby.
  server->Break("EnterBattleFromLobbyReq", {.code = 326});
  Tap("Enter the battle");
  EXPECT_THAT(WaitForBox(), HasSubstr("This battle is no longer running"));
  Pass(40);  // he needn't read it at once
  Tap("Back to headquarters");
  EXPECT_TRUE(WaitForLobby());
}

TEST_F(BattleEntryTest, SurvivesAServerThatStopsAnywhere) {
  // The client may move on by itself at any moment, so the finger doesn't wait for what it has seen to stay.
  const auto tapIfThere = [&](const Ref<Object>& object) {
    if (CanTap(object)) Tap(PixelsOf(*object));
  };
  // Log texts that mark successive moments on the way into the battle; the server is stopped at
  // each of them in turn.
  for (const char* place : {"EnterBattleOk", "LoadBattleAssets", "Connecting battle server", "reached battle"}) {
    SCOPED_TRACE(place);
    Match();
    // Clears what earlier rounds have logged, so that the text found belongs to this attempt.
    ClearLog();
    Tap("Enter the battle");
    ASSERT_TRUE(Wait([&] { return Logged().find(place) != std::string::npos; }));
    server = nullptr;
    ASSERT_TRUE(WaitLong([] { return CanTap("Try again"); }));
    StartServer();
    // Cleared once more, so that "Login to lobby" can only come from signing in to the new server.
    ClearLog();
    const auto isInLobbyAnew = [&] {
      CloseTodaysEvents();
      for (const char* wayOn : {"Try again", "Back to headquarters", "Leave battle"}) {
        if (const auto label = LabelOf(wayOn)) tapIfThere(&label->GetObject());
      }
      if (!Shows("Leave battle")) tapIfThere(BattleMenu());  // a battle may outlast its server's restart
      // All three are needed: a new login, a lobby that nothing covers, and a card that already
      // has its text.
      return Logged().find("Login to lobby") != std::string::npos && CanTap("Mail") && !Card().empty();
    };
    ASSERT_TRUE(WaitLong(isInLobbyAnew));
  }
}

}  // namespace
}  // namespace kx
