/*
 * Checks how a player gets into the lobby and what it holds him to: the answer of the gateway,
 * signing in, names, portraits, sessions, refusals and the points of the technology tree. The
 * tests start servers of their own and mostly speak to them by protocol requests through a Player;
 * Visit is used where the state of the world itself has to be read or prepared. Signing in comes
 * first in most of them, because it yields the role and the session that later requests must
 * carry.
 */
#include <unistd.h>

#include <filesystem>

#include "config/kinds.hpp"
#include "protocol/lobby/gang.hpp"
#include "server/codes.hpp"
#include "server/lobby/cards/cards.hpp"
#include "server/lobby/deeds.hpp"
#include "server/lobby/goods.hpp"
#include "tests/server/player.hpp"

namespace server {
namespace {

TEST(Gateway, TellsTheLobbyOrWhyNot) {
  // The settings reach the client behind the # of the address of the forum page, which is checked
  // below.
  PracticeServer server({.settings = R"({"notReload": true})"});
  Player player(server);
  std::vector<std::string> says = player.AskGateway(server);
  EXPECT_EQ("login", says[0]);
  EXPECT_TRUE(says[3].starts_with("http://127.0.0.1:") && says[3].ends_with("/"));
  EXPECT_TRUE(says[4].starts_with("http://127.0.0.1:") &&
              says[4].ends_with(R"(/pages/forum.html#{"notReload": true})"));

  // Versions are compared part by part as numbers: 1.10 is newer than 1.2, although as text it
  // would sort before it.
  server.SetOldestVersion("1.2");
  EXPECT_EQ("unkown", player.AskGateway(server, "1.1.9.a")[0]);
  EXPECT_EQ("login", player.AskGateway(server, "1.10.0.a")[0]);
  // A notice takes the place of the login, even for a version that was let in a moment ago, until
  // Mend removes it.
  server.SetNotice("Back at noon");
  says = player.AskGateway(server, "1.10.0.a");
  EXPECT_EQ("notice", says[0]);
  EXPECT_EQ("Back at noon", says[5]);
  server.Mend();
  EXPECT_EQ("login", player.AskGateway(server)[0]);
}

TEST(Lobby, TakesANewPlayerInAndKnowsHimAgain) {
  PracticeServer server;
  Player player(server);
  player.SignIn("D@0123");
  EXPECT_TRUE(player.account.isNew);
  // Here 0 stands for a player who has yet to choose his name; after the naming it is 1.
  EXPECT_EQ(0, player.role.isRandomName);
  const LobbySaveNameReq::Data naming{
      .roleId = player.roleId, .sessionId = player.role.sessionId, .name = "Rommel7", .armyType = 2, .changeType = 2};
  EXPECT_EQ(Success, (player.Ask<LobbySaveNameReq, LobbySaveNameRep>(naming).result));

  Player again(server);
  again.SignIn("D@" + player.account.aliId.Stored());  // what the device has kept
  EXPECT_FALSE(again.account.isNew);
  EXPECT_EQ(player.roleId, again.roleId);
  EXPECT_EQ("Rommel7", again.role.roleName.Stored());
  EXPECT_EQ(1, again.role.isRandomName);

  Player other(server);
  other.SignIn("D@4567");
  EXPECT_NE(player.roleId, other.roleId);
}

TEST(Lobby, RemembersPlayersWhenItStartsAgain) {
  // The process id keeps test programs that run side by side off each other's file. A file left
  // behind by an earlier process of the same id is removed first, or the player would not start
  // anew.
  const std::string file = testing::TempDir() + "practice_memory_" + std::to_string(getpid());
  std::filesystem::remove(file);
  std::string token;
  int64_t roleId = 0;
  {
    // The block ends this server before the next one opens the file; two at a time are refused, as
    // the end of the test shows.
    PracticeServer server({.memory = file});
    Player player(server);
    player.SignIn("D@1");
    token = player.account.aliId.Stored();
    roleId = player.roleId;
  }
  PracticeServer server({.memory = file});
  Player player(server);
  player.SignIn("D@" + token);
  EXPECT_EQ(roleId, player.roleId);
  EXPECT_THROW(PracticeServer({.memory = file}), std::runtime_error) << "each would write over what the other keeps";
  std::filesystem::remove(file);
}

TEST(Lobby, ChecksNames) {
  PracticeServer server;
  Player player(server), other(server);
  player.SignIn("D@1");
  other.SignIn("D@2");
  const auto name = [](Player& who, const char* name) {
    return who.Ask<LobbySaveNameReq, LobbySaveNameRep>({.sessionId = who.role.sessionId, .name = name}).result;
  };
  EXPECT_EQ(Success, name(player, "NorthWind"));
  EXPECT_EQ(Success, name(player, "northwind"));  // his own
  // Names that differ in nothing but upper and lower case count as the same name.
  EXPECT_EQ(NameTaken, name(other, "NORTHWIND"));
  // Nothing, a blank, 17 letters, nine wide characters and a bar are refused. Eight wide
  // characters pass below although they take 24 bytes in UTF-8, so the length is not counted in
  // bytes.
  for (const char* bad : {"", "two words", "seventeenletters1", "北北北北北北北北北", "a|b"})
    EXPECT_EQ(BadName, name(other, bad));
  EXPECT_EQ(Success, name(other, "北北北北北北北北"));
}

TEST(Lobby, WhoComesWithANameHasDoneTheMissionToChooseOne) {
  PracticeServer server;
  Player player(server);
  // Signs in by hand and stops before a role exists, so that the request to create one can bring
  // the name with it.
  const int32_t user = player.Ask<AuthReq, AuthRep>({.wid = "D@1"}).userId;
  const auto create = [&](const char* head) {
    return player.Ask<LobbyCreateRoleReq, LobbyCreateRoleRep>(
        {.roleName = "NorthWind", .userId = user, .headId = head});
  };
  // The refused attempt asks for the same name as the next one, which has to find it still free.
  EXPECT_EQ(HeadLocked, create("role_icon_12").retCode);
  const int64_t id = create("role_icon_2").roleId;
  server.Visit([&](World& world) { EXPECT_EQ(1, CountOf(world.GetRole(id), Deed::ChangeName)); });
}

TEST(Lobby, KeepsThePortraitOfWhoAsksForALockedOne) {
  PracticeServer server;
  Player player(server);
  player.SignIn("D@1");
  // Portraits that he has not unlocked are refused, and so is an empty id. The check after the
  // loop makes sure that none of them was stored all the same.
  for (const char* locked : {"role_icon_9", "role_icon_21", "officer_3_b", "officer_8", ""}) {
    const auto refusal =
        player.Ask<LobbySaveHeadReq, LobbyRequestRes>({.sessionId = player.role.sessionId, .headId = locked});
    EXPECT_EQ(HeadLocked, refusal.ret) << locked;
  }
  server.Visit([&](World& world) { EXPECT_EQ("role_icon_1", world.GetRole(player.roleId).headId.Stored()); });
}

TEST(Lobby, ASessionEndsWithTheNextOne) {
  PracticeServer server;
  Player player(server), elsewhere(server);
  player.SignIn("D@1");
  // Polls at the address given at sign-in and tells whether the answer belongs to the session that
  // asked.
  const auto poll = [](Player& who) {
    return who
        .AskAt<LobbySynPoolReq, LobbySynPoolRep>(who.role.lobbyLoopServer.Stored(), {.sessionId = who.role.sessionId})
        .IsOfSession(who.role.sessionId.Stored());
  };
  EXPECT_TRUE(poll(player));
  // The same device name leads to the same role, and its new session ends the one before.
  elsewhere.SignIn("D@1");
  EXPECT_TRUE(poll(elsewhere));
  EXPECT_FALSE(poll(player));
  // Other requests of an ended session get a general refusal, whose reqType names the request that
  // was refused.
  const auto refusal = player.Ask<LobbySynRoleInfoReq, LobbyRequestRes>({.sessionId = player.role.sessionId});
  EXPECT_EQ(SessionOver, refusal.ret);
  EXPECT_EQ(LobbySynRoleInfoReq::PROTOCOL_TYPE, refusal.reqType);
}

TEST(Lobby, FailsItsClientsOnDemand) {
  // Held by a pointer so that the test can end the server while a request is still waiting.
  auto server = std::make_unique<PracticeServer>();
  Player player(*server);
  const auto signIn = [&] { return player.Ask<AuthReq, AuthRep>({.wid = "D@1"}).authCode; };
  server->Break("AuthReq", {.code = 77});
  EXPECT_EQ(77, signIn());
  // A cut connection reaches the caller as an exception, unlike the code above, which arrives in
  // an ordinary reply.
  server->Break("AuthReq", {.isCut = true});
  EXPECT_THROW(signIn(), std::runtime_error);
  server->Mend();
  EXPECT_EQ(Success, signIn());

  server->Break("AuthReq", {.isSilent = true});
  web::Client web;
  std::string ask;
  kxio::AppendFrame(ask, AuthReq::PROTOCOL_TYPE, kxio::Encode(AuthReq::Data{.wid = "D@1"}).Used());
  // Posted without waiting, since Player::Ask would wait for the answer that is being held back.
  const auto waiting = web.Post("http://" + player.lobby, ask);
  OneTime::Settle();
  EXPECT_FALSE(waiting->IsDone());
  server.reset();  // it ends although it owes an answer
  OneTime::Settle();
  // The client must learn that no answer will come, instead of waiting on.
  EXPECT_NE("", waiting->Error());
}

TEST(Lobby, RefusesRequestsThatItDoesNotKnow) {
  PracticeServer server;
  Player player(server);
  player.SignIn("D@1");
  // The session is valid, so it is the kind of request that is refused.
  const auto reply = player.Ask<LobbyRoleHeadListReq, LobbyRequestRes>({.sessionId = player.role.sessionId});
  EXPECT_EQ(UnknownRequest, reply.ret);
}

TEST(Lobby, UnlocksInTheTreeTakePointsThatComeBack) {
  using namespace kx::lobby::protocol::gang;
  PracticeServer server;
  Player player(server);
  player.SignIn("D@1");
  const std::string session = player.role.sessionId.Stored();
  const auto points = [&] { return player.Ask<LobbysynTechInfoReq, LobbysynTechInfoRep>({.sessionId = session}); };
  std::vector<int32_t> locked;
  server.Visit([&](World& world) {
    Role& role = world.GetRole(player.roleId);
    for (const kx::Card& card : kx::AllCards(world.tables, CardKind::Tech)) {
      if (OwnedLevel(world, role, CardKind::Tech, card.id) == 0) locked.push_back(card.id);
      // Items and gold are given in plenty for every card, so that points are the one thing that
      // can run short.
      Grant(world, role, {{card.itemId, 500}, {Good::GOLD, 100'000}});
    }
  });
  const int32_t most = points().max;
  EXPECT_EQ(points().techPoint, most);
  // One card more than there are points is needed, for the unlock that has to be refused.
  ASSERT_GT(std::ssize(locked), most);
  for (int32_t i = 0; i < most; ++i) {
    const auto reply = player.Ask<LobbyTechInfoUnLockReq, LobbyTechInfoUnLockRep>(
        {.sessionId = session, .techId = locked[static_cast<size_t>(i)]});
    EXPECT_EQ(reply.resCode, Success);
  }
  EXPECT_EQ(points().techPoint, 0);
  const int32_t next = locked[static_cast<size_t>(most)];
  const auto refusal =
      player.Ask<LobbyTechInfoUnLockReq, LobbyTechInfoUnLockRep>({.sessionId = session, .techId = next});
  EXPECT_EQ(refusal.resCode, NoTechPoint);
  const int64_t wait = points().time;
  EXPECT_GT(wait, 0);
  // The reply gives the wait in seconds, while the clock jumps by milliseconds. After exactly this
  // wait one point is back, not the full number.
  server.Visit([&](World& world) { world.clock.Jump(wait * 1000); });
  EXPECT_EQ(points().techPoint, 1);
}

}  // namespace
}  // namespace server
