// Rooms, challenges and the league's season as players go through them.

#include <gmock/gmock.h>

#include "alliance/GangSceneManager.hpp"
#include "alliance/PanelLobbyManageGang.hpp"
#include "alliance/base/GangSceneCamera.hpp"
#include "battlefield/map/TerrainLoader.hpp"
#include "chat/ChatManager.hpp"
#include "lobby/room/PanelLobbyRoom.hpp"
#include "mission/guide/LobbyGuideManager.hpp"
#include "protocol/lobby/push.hpp"
#include "protocol/ls/gang.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/standing/ranks.hpp"
#include "server/lobby/rooms/alliance_battles.hpp"
#include "server/lobby/rooms/rooms.hpp"
#include "server/lobby/season/season.hpp"
#include "server/testers.hpp"
#include "tests/alliance/windows.hpp"
#include "tests/server/battle/field.hpp"
#include "tests/server/talker.hpp"
#include "ui/Request.hpp"

namespace kx {
namespace {

using namespace lobby::protocol::battle;
using lobby::protocol::common::LobbyRequestRes;

/// The player leads the Otters, of whom Anna is a member.
struct LeagueTest : AllianceWindowsTest {
  // The prototype id of the battle that windows call the Copper Cup. Requests and the server's own
  // calls take this number, while the tests tap the name.
  static constexpr int32_t COPPER = 100;

  // The base's SetUp comes first because it provides the server, which Anna needs. The alliance is
  // then founded directly on the server, so the client has to ask for its role's data again to
  // learn of it.
  void SetUp() override {
    AllianceWindowsTest::SetUp();
    anna.emplace(*server, "Anna");
    OnRole([&](server::World& world, server::Role& me) {
      server::AddMember(world, server::FoundAlliance(world, me, "Otters", "gang_Badge_1002"),
                        world.GetRole(anna->roleId));
      // The world's clock stands still, so neither a queue nor a season runs on while windows are
      // being tapped. Time passes when a test calls Skip, or when it sets the speed back to 1.
      world.clock.SetSpeed(0);
    });
    GameLobbyManager::RequestSynRoleInfo();
    Wait([] { return GameLobbyManager::EnterBattleData.gangId > 0; });
    // Banners would cover the windows' tabs.
    if (const auto banners = UIManager::Instance()->GetObject().FindDeep("panelPushNotify(Clone)")) banners->Destroy();
  }

  void Shot(const std::string& name) {
    Frame(10);
    Picture("league_" + name);
  }
  // Rows count from 0. The wait is for an entry of the menu that the tap opens, so a test can
  // choose from it straight away.
  void TapMember(int row) {
    Tap(PanelLobbyRoom::Instance()->GetObject().Below<PanelScrollView>()->Find(row));
    WaitFor(Localization::Get("POPUP_MENU_COMMANDER_DETAIL"));
  }
  void OpenBattlesPage() {
    Press("Alliance");
    WaitFor("Key facts");
    Press("Battles");
  }
  // Jump just moves the clock; the Step after it lets the world act on what has become due.
  void Skip(int64_t time) {
    server->Visit([&](server::World& world) {
      world.clock.Jump(time);
      world.Step();
    });
  }
  // Sends a request in Anna's name. The request is taken by value so that her session can be
  // filled in here, and callers name just the fields that matter to them.
  template <class Request, class Reply = LobbyRequestRes>
  typename Reply::Data AnnaAsks(typename Request::Data ask) {
    ask.sessionId = anna->role.sessionId;
    return anna->Ask<Request, Reply>(ask);
  }

  // Optional because she can't be made before SetUp has a server to give her.
  std::optional<server::Talker> anna;
};

TEST_F(LeagueTest, TwoGatherInARoomAndMeetInOneBattle) {
  OpenBattlesPage();
  Shot("battles_none");
  Press("Open a battle");
  ASSERT_TRUE(WaitFor("Copper Cup"));
  Shot("offers");
  Press("Open a room");
  Press("OK");
  // The player alone doesn't fill the room: a second member is needed, and until then the start
  // button must be disabled.
  ASSERT_TRUE(WaitFor("1 more needed"));
  const int64_t room = PanelLobbyRoom::Instance()->RoomId();
  EXPECT_FALSE(Named("1btnStart")->Get<Button>()->IsEnabled());
  Shot("room_alone");

  Press("Invite");
  WaitFor("Anna");
  Shot("room_invite");
  Press("Anna");
  EXPECT_TRUE(WaitFor("The invitation is on its way."));
  // Anna has no windows to accept the invitation in, so she asks the server herself. She names the
  // battle and no room.
  AnnaAsks<LobbyJoinRoomReq, LobbyJoinRoomRep>({.battlePrototypeId = COPPER});
  WaitForNews();
  ASSERT_TRUE(WaitFor("Ready for battle"));

  // Each room has a channel of its own, numbered from a common base: room 5 would talk on
  // LOBBY_ROOMS + 5. Anna has to join it before she can hear what the player writes.
  const int64_t channel = protocol::messaging::LOBBY_ROOMS + room;
  anna->Connect();
  ASSERT_EQ(anna->Join(channel), 0);
  ASSERT_TRUE(Wait([] { return ChatManager::Instance()->IsConnected(); }));
  PressNamed("Input");
  Type("Ready?");
  Press("Send");
  EXPECT_EQ(anna->Hear().message.Stored(), "Ready?");
  anna->Say(channel, "Ready!");
  EXPECT_TRUE(WaitFor("Ready!"));

  // Whom he meets there he can write to, and comes back to the room's talk.
  for (const char* way : {"POPUP_MENU_MAIL", "POPUP_MENU_PRIVATE_CHAT"}) {
    Press("Ready!");
    Press(Localization::Get(way));
    WaitForAnswers();
    // Two windows: the room and, above it, the mail or the private chat. Closing the upper one has
    // to lead back to the room.
    EXPECT_EQ(UIManager::PopupNum(), 2);
    Shot(way);
    PressNamed("Close");
    EXPECT_TRUE(PanelLobbyRoom::IsInRoom() && Shows("Ready!"));
  }
  // The private chat was on another channel, so the room's has to be chosen again when it closes.
  // Otherwise the next message would go to the wrong people.
  EXPECT_EQ(ChatManager::Instance()->CurChannelID(), channel);

  Press("Into battle");
  ASSERT_TRUE(WaitFor("Call it off"));
  EXPECT_FALSE(Named("btnLeave")->Get<Button>()->IsEnabled());
  Shot("room_queued");
  // The same button that queues the room also calls it off, after a question. Once out of the
  // queue it offers the battle again.
  PressNamed("1btnStart");
  ASSERT_TRUE(WaitFor(Localization::Get("BTN_QUIT_GANG_BATTLE_QUEUE")));
  PressNamed("btLeave");
  ASSERT_TRUE(WaitFor("Into battle"));

  TapMember(1);
  Shot("room_menu");
  // The lead goes to Anna, in the second row. The player's own attempt to queue must now be
  // refused by the server, and the button must stay as it was.
  Press("Pass the lead");
  Press("Into battle");
  EXPECT_TRUE(WaitFor(Localization::GetErrMsg(server::RoomCode::NotLeader)));
  EXPECT_TRUE(WaitFor("Into battle"));
  ASSERT_EQ(AnnaAsks<LobbyRoomIntoQueue>({.roomId = room}).ret, 0);
  // The clock stands still, so the queue runs out through this jump alone and the battle begins.
  Skip(server::World::QUEUE_TIME);
  GameLobbyManager::OnRefreashRoom(true);  // news of the room may come before that of its battle
  server->Visit([](server::World& world) { world.clock.SetSpeed(1); });
  GameLobbyManager::RequestDoingBattleCopy();
  ASSERT_TRUE(Wait([] { return TerrainLoader::IsIdle(); }));
  EXPECT_EQ(GameLobbyManager::EnterBattleData.battleId, COPPER);
  // The room is over for the chat too: its id is cleared.
  EXPECT_EQ(ChatManager::Instance()->RoomID, -1);
  EXPECT_TRUE(Wait([] { return ChatManager::Instance()->CurChannelID() == GameLobbyManager::EnterBattleData.gangId; }))
      << "such a battle begins with the talk of the alliance";
  // Anna sent nothing after queueing, yet she must be in the battle: it is the room's members who
  // are taken along.
  OnServer([&](server::Commander& me) { EXPECT_TRUE(me.battle.FindCommander(anna->roleId)); });
  Shot("battle");
}

TEST_F(LeagueTest, ARoomIsJoinedFromThePageAndClosesForWhoIsSentOut) {
  // The room in this test is Anna's, so she gets a duty in the alliance before she opens it.
  server->Visit([&](server::World& world) {
    server::AllianceOf(world, world.GetRole(anna->roleId))->FindMember(anna->roleId)->duty =
        server::GangDuty::DeputyChief;
  });
  OpenBattlesPage();
  const int64_t room = AnnaAsks<LobbyCreateRoomReq, LobbyCreateRoomRep>({.battlePrototypeId = COPPER}).roomId;
  Tell<lobby::protocol::push::LobbyNewPushInfoReq>({.count = 1});
  ASSERT_TRUE(WaitFor("Gathering")) << "the page hears of it, too";
  PressNamed("btSearch");
  EXPECT_TRUE(WaitFor("Anna"));
  Shot("players");
  PressNamed("Close");
  // Sets the room's queue time on the server behind the client's back: a time means queued, 0
  // means not. The page isn't told, so its button can still be tapped for a room that has just
  // become closed to him.
  const auto queue = [&](bool isQueued) {
    OnRole([&](server::World& world, server::Role& me) {
      server::RoomsOfAlliance(world, server::AllianceOf(world, me)->id).at(0)->queueTime =
          isQueued ? world.clock.Now() : 0;
    });
  };
  queue(true);
  Press("Join");
  EXPECT_TRUE(WaitFor(Localization::GetErrMsg(server::RoomCode::Queued)));
  // A refused Join must leave the page open, while one that succeeds replaces it with the room.
  ASSERT_TRUE(PanelLobbyManageGang::IsOpened());
  queue(false);
  Press("Join");
  ASSERT_TRUE(WaitFor("2/4"));
  EXPECT_FALSE(PanelLobbyManageGang::IsOpened());
  TapMember(0);
  EXPECT_TRUE(Shows(Localization::Get("POPUP_MENU_MAIL")));
  // Row 0 is Anna, who leads this room. The player can write to her but isn't offered her removal.
  EXPECT_FALSE(Shows("Remove"));

  // Anna removes the player. The room must close on the news of it, together with whatever was
  // opened above it: first the menu of a member, later the window for invitations.
  const auto sendOut = [&] {
    AnnaAsks<LobbyKickRoomReq>({.roomId = room, .targetRoleId = GameLobbyManager::EnterBattleData.roleId});
    WaitForNews();
    EXPECT_TRUE(Wait([] { return !PanelLobbyRoom::IsInRoom(); }));
  };
  sendOut();
  EXPECT_FALSE(Shows(Localization::Get("POPUP_MENU_MAIL")));

  OpenBattlesPage();
  Press("Join");
  ASSERT_TRUE(WaitFor("2/4"));
  Press("Invite");
  ASSERT_TRUE(WaitFor("Choose a commander"));
  sendOut();
  EXPECT_EQ(UIManager::PopupNum(), 0) << "there is no room to invite into";
}

TEST_F(LeagueTest, ARoomForAPersonalBattleIsOpenedLeftAsideAndFoundAgain) {
  GameLobbyManager::EnterSelectBattle(1);
  ASSERT_TRUE(WaitFor("Open a room"));
  WaitForAnswers();
  Press("Open a room");
  ASSERT_TRUE(WaitFor("In the room"));
  const int64_t room = PanelLobbyRoom::Instance()->RoomId();
  Shot("personal_room");
  Press("Running battles");
  Shot("personal_running");
  // The first Close shuts the running battles and the second the room's window.
  PressNamed("Close");
  PressNamed("Close");
  // IsInRoom speaks of the window. On the server the player keeps his place, which is why the card
  // offers the way back to the same room.
  ASSERT_FALSE(PanelLobbyRoom::IsInRoom());
  Shot("personal_card");
  Press("To your room");
  ASSERT_TRUE(WaitFor("Leave the room"));
  EXPECT_EQ(PanelLobbyRoom::Instance()->RoomId(), room);
  Press("Leave the room");
  EXPECT_TRUE(Wait([] { return !PanelLobbyRoom::IsInRoom() && !Shows("To your room"); }));
}

TEST_F(LeagueTest, AChallengeLeadsIntoItsBattle) {
  OpenBattlesPage();
  PressNamed("btChallenge");
  Press("Copper Cup");
  ASSERT_TRUE(WaitFor("NorthernStar"));
  Shot("challenge");
  PressNamed("Search");
  // Searching by the alliance's number has to narrow the list to that one alliance.
  Type("100003");
  PressNamed("btSearch");
  EXPECT_TRUE(Shows("DesertRats") && !Shows("NorthernStar"));
  PressNamed("inviteBtn");
  Press("OK");
  EXPECT_TRUE(WaitFor("Applied"));
  PressNamed("Close");
  WaitForNews();
  ASSERT_TRUE(WaitFor("Under way"));
  Shot("battles");
  PressNamed("btSupport");
  Shot("support");
  server->Visit([&](server::World& world) {
    // The challenge started the one battle of this world, so the first entry is the right one.
    server::Battle& battle = *world.battles.begin()->second;
    server::Client hers(battle, world.GetRole(anna->roleId));
    // Anna asks for reinforcements from inside the battle, which the lobby's page has to show the
    // player although he hasn't joined it.
    hers.Send<ls::protocol::gang::ReinforceModifyReq>({battle.id, hers.commander.Capital()->Id(), {{.productId = 1}}});
  });
  PressNamed("Close");
  ASSERT_TRUE(Wait([] { return static_cast<bool>(Named("NewReinforce")); }));
  PressNamed("btSupport");
  Press("Send");
  EXPECT_TRUE(WaitFor("1/1"));
  Shot("support_sent");
  PressNamed("Close");
  // The mark goes once her request is answered, not when the window is merely opened.
  EXPECT_TRUE(Wait([] { return !Named("NewReinforce"); }));
  PressNamed("Close");

  Press("News");
  ASSERT_TRUE(WaitFor("The battle against DesertRats has begun: Copper Cup. Will you join?"));
  Shot("call");
  Press(Localization::Get("PUSH_ACCEPT"));
  ASSERT_TRUE(Wait([] { return TerrainLoader::IsIdle(); }));
  // Accepting the call is what makes the player a commander in the battle, so the server must know
  // him there now.
  OnRole(
      [](server::World& world, server::Role& me) { EXPECT_TRUE(world.battles.begin()->second->FindCommander(me.id)); });
}

TEST_F(LeagueTest, TheBaseTellsHowTheSpoilsOfABattleWereShared) {
  OnRole([](server::World& world, server::Role& me) {
    // The battle is begun by hand, with the alliance as a side before the player joins it. The
    // client then enters an existing battle.
    server::AddSide(world.BeginBattle(COPPER), server::AllianceOf(world, me)->id, me.name);
    world.battles.begin()->second->Join(me);
  });
  ASSERT_TRUE(EnterBattle(COPPER));
  OnServer([](server::Commander& me) {
    server::Earn(me, {100});
    server::Obey(me, "booty 2");
  });
  Press("Alliance");
  Press("Spoils");
  PressNamed("btApply");
  ASSERT_TRUE(WaitFor("Withdraw"));
  Shot("spoils_applied");
  OnServer([](server::Commander& me) {
    // 121 steps of one second, just past two minutes, give the spoils time to be shared out before
    // the battle ends.
    for (int second = 0; second <= 120; ++second) me.battle.Step(1);
    me.battle.End();
  });
  ASSERT_TRUE(WaitFor("Champion"));
  Press("Collect");
  ASSERT_TRUE(WaitFor("Collected"));
  Pass(1);
  PressNamed("Close");
  ASSERT_TRUE(WaitForLobby());

  Press("Alliance");
  Press("Base");
  Pass(1);
  const Ref<GangSceneManager> base = GangSceneManager::Instance();
  const auto camera = World::Current().First<GangSceneCamera>()->GetObject().Get<Camera>();
  // The store is part of the scene and not a window, so it is tapped through the base's own
  // camera, at a point 8 above its position.
  Tap(PixelsOf(*camera, base->GetObject().FindDeep("Store")->WorldPosition() + Vec3{0, 8, 0}));
  Press("Spoils");
  EXPECT_TRUE(WaitFor("Went to members") && Shows("Sold for alliance gold"));
  Shot("spoils_shared");
  PressNamed("Close");

  // The battles to choose from have a way back of their own.
  PanelLobbyManageGang::Open();
  Press("Battles");
  Press("Open a battle");
  ASSERT_TRUE(WaitFor("Copper Cup"));
  EXPECT_FALSE(Shows(Localization::Get("HOME_RETURN")));
  Shot("from_base");
  // Going back from the choice of battles must end in the base, which has stayed entered all the
  // while, and not in the lobby.
  GameLobbyManager::OnReturnBtnClick();
  EXPECT_TRUE(WaitFor(Localization::Get("HOME_RETURN")) && base->IsEntered());
}

TEST_F(LeagueTest, TheSeasonHasRanksHistoryRulesAndAReward) {
  OnRole([](server::World& world, server::Role& me) {
    // The 30 cups given here are the 30 that the season's window has to show, and they put the
    // alliance into the Copper Cup's ranking.
    server::WinCups(world, *server::AllianceOf(world, me), COPPER, 30, 7);
  });
  OpenBattlesPage();
  Press("The season");
  ASSERT_TRUE(WaitFor("Needs cups"));
  EXPECT_TRUE(Shows("Season 2") && Shows("Round 1") && Shows("30"));
  Shot("season");
  Press("Rules");
  EXPECT_TRUE(Shows("x6") && Shows("x10") && Shows("= 9"));
  Shot("rules");
  PressNamed("Close");
  Press("History");
  EXPECT_TRUE(WaitFor("Ironsides"));
  Shot("history");
  PressNamed("Close");
  Press(Localization::Get("GANG_RANKING"));
  ASSERT_TRUE(WaitFor("Ironsides"));
  // The alliance is ranked in this season, but not in the past one that is chosen next.
  EXPECT_FALSE(Shows("Not entered"));
  Shot("ranks");
  Press("Season 1");
  Press("Gold");
  EXPECT_TRUE(WaitFor("Not entered"));
  Shot("ranks_past");
  PressNamed("Close");

  Press("Silver Cup");
  Press(Localization::Get("MESSAGEBOX_YES"));
  ASSERT_TRUE(WaitFor("1/20"));
  PressNamed("Close");
  ASSERT_TRUE(WaitFor("In the room"));
  Shot("season_room");
  Press("In the room");
  Press("Leave the room");
  EXPECT_TRUE(Wait([] { return !PanelLobbyRoom::IsInRoom() && !Shows("In the room"); }));
  WaitForAnswers();
  while (UIManager::Popuping()) UIManager::RemovePopupPanel();

  // Jumps over all rounds at once, so the season is over whatever round it was in.
  Skip(server::Season::ROUNDS * server::Season::ROUND_TIME);
  // Read before the reward is collected, so the check below measures the gain of 220 and not a
  // fixed total.
  const int32_t gems = GameLobbyManager::RoleData.gem;
  GameLobbyManager::RequestDoingBattleCopy();
  GameLobbyManager::SetCardMenuPos(2);
  Wait([] { return static_cast<bool>(Named("reward")); });
  Shot("card");
  PressNamed("reward");
  ASSERT_TRUE(WaitFor("Place 1 in the Copper Cup"));
  EXPECT_TRUE(Shows("Copper laurels"));
  Shot("over");
  PressNamed("Collect");
  ASSERT_TRUE(WaitFor("Final ranking"));
  EXPECT_TRUE(Wait([&] { return GameLobbyManager::RoleData.gem == gems + 220; }));
  Shot("finals");
  PressNamed("Close");
  // Once collected, the reward must be gone from the card, or it could be asked for again.
  EXPECT_FALSE(Named("reward"));
}

}  // namespace
}  // namespace kx
