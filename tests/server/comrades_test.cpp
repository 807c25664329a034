// The computer commanders who keep a player company in the lobby.

#include <gmock/gmock.h>

#include "protocol/lobby/gang.hpp"
#include "protocol/lobby/social.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/rivals/rivals.hpp"
#include "server/battle/standing/ranks.hpp"
#include "server/lobby/friends.hpp"
#include "server/lobby/pushes.hpp"
#include "server/lobby/rooms/rooms.hpp"
#include "tests/server/asking.hpp"

namespace server {
namespace {

using namespace kx::lobby::protocol::gang;

/// Ada, the only player of a world with computer commanders.
struct ComradesTest : AskingTest {
  static constexpr int32_t COPPER = 100, PERSONAL = 101;

  // The world's clock is stopped before the rivals are invited, so their doings depend on the time
  // that a test skips and not on how fast the machine runs.
  ComradesTest() {
    server.Visit([](World& world) {
      world.clock.SetSpeed(0);
      InviteRivals(world);
    });
    ada.SignIn("D@ada");
  }

  void Found(int32_t rule) {
    As<LobbyCreateGangReq, LobbyCreateGangRep>(ada, {.name = "Otters", .badgeId = "gang_Badge_1001", .strategy = rule});
  }
  int64_t Open(int32_t battlefield) {
    return As<LobbyCreateRoomReq, LobbyCreateRoomRep>(ada, {.battlePrototypeId = battlefield}).roomId;
  }
  size_t MembersOf(int64_t room) {
    return As<LobbyRoomInfoReq, LobbyRoomInfoRep>(ada, {.roomId = room}).members.Size();
  }
  // Goes forward second by second, so that the computer commanders get their turns in between, as
  // they wouldn't in a single leap. A part of a second counts as a whole one, and zero or less
  // does nothing.
  void Skip(int64_t time) {
    server.Visit([&](World& world) {
      for (; time > 0; time -= SECOND) world.Skip(SECOND);
    });
  }

  // The server must be declared before the player, who is connected to it when she is made and has
  // to be gone before it is.
  PracticeServer server;
  Player ada{server};
};

// Follows one alliance all the way: rivals join it, one enters her room unasked and another by
// invitation, and the three fight on one side. The result then reaches the lobby as cups and
// alliance experience.
TEST_F(ComradesTest, JoinHerAllianceFillHerRoomAndFightBesideHer) {
  Found(Alliance::OPEN);
  Skip(4 * MINUTE);
  const auto members = As<LobbySelfGangInfoReq, LobbySelfGangInfoRep>(ada).memberList;
  // Ada and five computer commanders.
  ASSERT_EQ(members.Size(), 6u);
  const int64_t room = Open(COPPER);
  Skip(20 * SECOND);
  EXPECT_EQ(MembersOf(room), 2u) << "as few as it takes";
  const auto inRoom = As<LobbyRoomInfoReq, LobbyRoomInfoRep>(ada, {.roomId = room}).members;
  // Looks for a member who isn't in the room yet. With six members and two in the room there is
  // one, which is why the result is used without a check.
  const auto* guest = std::ranges::find_if(
      members, [&](auto& member) { return std::ranges::count(inRoom, member.id, &RoomMemberBean::roleId) == 0; });
  EXPECT_EQ(Result<LobbyRoomInviteReq>(ada, {.targetRoleId = guest->id, .roomId = room}), 0);
  Skip(10 * SECOND);
  EXPECT_EQ(MembersOf(room), 3u);

  ASSERT_EQ(Result<LobbyRoomIntoQueue>(ada, {.roomId = room}), 0);
  Skip(10 * SECOND);
  server.Visit([&](World& world) {
    Battle& battle = *world.battles.begin()->second;
    Commander& player = *battle.FindCommander(ada.roleId);
    // The computers have settled by now, but the player has no capital until Join is called for
    // her below.
    EXPECT_FALSE(player.Capital()) << "she chooses her start herself";
    std::map<int64_t, int> sides;
    for (const auto& [id, commander] : battle.commanders) {
      // The alliance is used without a null check, so every commander in this battle must belong
      // to one.
      ++sides[AllianceOf(world, commander.role)->id];
      EXPECT_TRUE(&commander == &player || commander.Capital());
    }
    EXPECT_GE(sides.size(), 2u) << "and somebody to fight";
    // The three who were in the room when it entered the queue, with nobody added to her side.
    EXPECT_EQ(sides[AllianceOf(world, player.role)->id], 3);
    battle.Join(player.role);
    EXPECT_TRUE(player.Capital());
    // The points are given before the end, since it is the end of the battle that turns them into
    // what the lobby shows.
    Earn(player, {.fighting = 900});
    battle.End();
  });
  EXPECT_EQ((As<LobbyGetSeasonAndRoundReq, LobbyGetSeasonAndRoundRep>(ada).cupCopperCnt), 6);
  EXPECT_GT((As<LobbySelfGangInfoReq, LobbySelfGangInfoRep>(ada).level), 1) << "the battle brings experience";
}

TEST_F(ComradesTest, StayAwayWhileSheClearsHerAlliance) {
  Found(Alliance::OPEN);
  Skip(4 * MINUTE);
  // A whole day in one leap, after which the alliance must have neither grown nor shrunk.
  server.Visit([](World& world) { world.Skip(DAY); });
  const auto members = [&] { return As<LobbySelfGangInfoReq, LobbySelfGangInfoRep>(ada).memberList; };
  EXPECT_EQ(members().Size(), 6u);
  // The loop runs over the list as it was before the first dismissal, so changes to the alliance
  // don't disturb it.
  for (const auto& member : members()) {
    if (member.id == ada.roleId) continue;
    EXPECT_EQ((Result<LobbyKickGangMemberReq, LobbyKickGangMemberRep>(ada, {.targetId = member.id})), 0);
    // Each dismissal leaves the computers 10 seconds in which they could come back. One who did
    // would still be a member when she tries to leave at the end.
    Skip(10 * SECOND);
  }
  EXPECT_EQ((Result<LobbyQuitGangReq, LobbyQuitGangRep>(ada)), 0);
}

// Unlike a battle from the queue, a duel exists before anybody is in it, and the computers of both
// alliances come only after a player has joined.
TEST_F(ComradesTest, FollowHerIntoADuelWithAComputerAlliance) {
  Found(Alliance::OPEN);
  Skip(4 * MINUTE);
  // The gold is given directly, so that the challenge doesn't depend on what the alliance has
  // earned.
  server.Visit([&](World& world) { AllianceOf(world, world.GetRole(ada.roleId))->gold = 1000; });
  const auto rivals = As<LobbyMeetbattleChallengeListReq, LobbyMeetbattleChallengeListRep>(ada).challengable;
  // Takes the sixth alliance of the list, so at least six must be offered for a challenge.
  ASSERT_EQ(
      Result<LobbyMeetbattleChallengeReq>(ada, {.targetGangId = rivals[5].gangId, .battlefieldProtptypeId = COPPER}),
      0);
  Skip(MINUTE);
  server.Visit([&](World& world) {
    Battle& battle = *world.battles.begin()->second;
    EXPECT_TRUE(battle.commanders.empty()) << "it waits for a player";
    battle.Join(world.GetRole(ada.roleId));
  });
  Skip(20 * SECOND);
  server.Visit([&](World& world) {
    std::map<int64_t, int> sides;
    for (const auto& [id, commander] : world.battles.begin()->second->commanders) {
      ++sides[AllianceOf(world, commander.role)->id];
    }
    EXPECT_EQ(sides.size(), 2u);
    // Ada and one computer commander; how many the rivals send is left open, as long as somebody
    // comes.
    EXPECT_EQ(sides[AllianceOf(world, world.GetRole(ada.roleId))->id], 2) << "the other places are for players";
    EXPECT_GT(sides[rivals[5].gangId], 0);
  });
}

// Under this rule the computers apply and don't simply enter. Only the one she accepts becomes a
// member, and so only that one can make the room's second guest.
TEST_F(ComradesTest, WaitForAChoosyChiefAndLeaveARoomWithHer) {
  Found(Alliance::BY_APPROVAL);
  Skip(4 * MINUTE);
  const auto applications = As<LobbyGangApprovalInfoReq, LobbyGangApprovalInfoRep>(ada).memberApplys;
  ASSERT_EQ(applications.Size(), 5u);
  EXPECT_EQ((Result<LobbyGangApplyHandleReq, LobbyGangApplyHandleRep>(ada, {.targetId = applications.First().id})), 0);
  const int64_t room = Open(COPPER);
  Skip(20 * SECOND);
  ASSERT_EQ(MembersOf(room), 2u);
  EXPECT_EQ(Result<LobbyLeaveRoomReq>(ada, {.roomId = room}), 0);
  // The comrade was still in the room when she left. No room of the alliance may remain, so he has
  // to go as well.
  server.Visit([&](World& world) {
    EXPECT_TRUE(RoomsOfAlliance(world, AllianceOf(world, world.GetRole(ada.roleId))->id).empty());
  });
}

// The same invitation gets two answers. A rival who is in a battle with Ada refuses and stays
// without an alliance; an idle one agrees.
TEST_F(ComradesTest, DontChangeSidesInABattleForAnInvitation) {
  // With approval needed, no rival gets into the alliance unasked, so membership shows the answer
  // to the invitation.
  Found(Alliance::BY_APPROVAL);
  // The foe comes first and is in a battle from then on; the second round looks for an idle rival
  // again.
  for (const bool isFoe : {true, false}) {
    int64_t guest = 0;
    server.Visit([&](World& world) {
      guest = FindIdleRival(world).id;
      if (isFoe) world.Match(world.GetRole(ada.roleId), 101).Join(world.GetRole(guest));
    });
    ASSERT_EQ(Result<LobbyGangInviteReq>(ada, {.targetRoleId = guest}), 0);
    Skip(10 * SECOND);
    server.Visit([&](World& world) {
      EXPECT_EQ(AllianceOf(world, world.GetRole(guest)) == nullptr, isFoe);
      const auto answer = isFoe ? PushMsgType::RefuseGang : PushMsgType::AgreeGang;
      // The answer also reaches Ada as the last push kept for her, with a type that tells
      // agreement from refusal.
      EXPECT_EQ(world.GetRole(ada.roleId).State<Pushes>().kept.Last().Type(), answer);
    });
  }
}

TEST_F(ComradesTest, BecomeFriendsWhoComeIntoAPersonalRoom) {
  // Name and id are copied out, because the role may be used only while the server is being
  // visited.
  std::string name;
  int64_t friendId = 0;
  server.Visit([&](World& world) {
    const Role& rival = FindIdleRival(world);
    name = rival.name.Stored();
    friendId = rival.id;
  });
  // The friend is asked by name, but the room's invitation goes by id, so both are needed.
  Result<kx::lobby::protocol::social::LobbyAddFriendByPushReq>(ada, {.targetRoleName = name});
  Skip(10 * SECOND);
  server.Visit([&](World& world) { EXPECT_TRUE(FriendsOf(world.GetRole(ada.roleId)).Contains(friendId)); });
  const int64_t room = Open(PERSONAL);
  EXPECT_EQ(Result<LobbyRoomInviteReq>(ada, {.targetRoleId = friendId, .roomId = room}), 0);
  Skip(10 * SECOND);
  EXPECT_EQ(MembersOf(room), 2u);
  ASSERT_EQ(Result<LobbyRoomIntoQueue>(ada, {.roomId = room}), 0);
  Skip(10 * SECOND);
  // Two came from the room. More than two in the battle means that the queue filled it with
  // others.
  server.Visit([](World& world) { EXPECT_GT(world.battles.begin()->second->commanders.size(), 2u) << "others, too"; });
}

}  // namespace
}  // namespace server
