// What the lobby refuses about rooms and challenges, and what alliances win in the league.

#include "server/lobby/rooms/rooms.hpp"

#include <gmock/gmock.h>

#include "protocol/lobby/gang.hpp"
#include "protocol/lobby/tournament.hpp"
#include "protocol/result.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/map/settling.hpp"
#include "server/battle/map/territories.hpp"
#include "server/battle/rivals/rivals.hpp"
#include "server/battle/standing/ranks.hpp"
#include "server/codes.hpp"
#include "server/lobby/alliances/alliances.hpp"
#include "server/lobby/pushes.hpp"
#include "server/lobby/season/season.hpp"
#include "server/saved_world.hpp"
#include "tests/engine/data/temp_folder.hpp"
#include "tests/server/asking.hpp"
#include "tests/server/talker.hpp"

namespace server {
namespace {

using namespace kx::lobby::protocol::gang;
using namespace kx::lobby::protocol::tournament;

/// Otters: `chief` and `member`. Herons: `rival`, and `hand` without any rights.
struct RoomsTest : AskingTest {
  // Ids of battlefield prototypes. COPPER turns away a role that queues alone with OnlyAlliances,
  // while PERSONAL takes one, and also takes rooms of members without special rights.
  static constexpr int32_t COPPER = 100, SILVER = 1001, PERSONAL = 101, SORREL = 102, RIVERS = 201;

  // At speed 0 the world's time moves only when a test moves it, so nothing lapses or gets matched
  // in between. Both alliances are founded within one visit, and only their ids are kept; `Look`
  // finds the alliance anew for each check.
  RoomsTest() {
    server.Visit([&](World& world) {
      world.clock.SetSpeed(0);
      const auto found = [&](const char* name, Player& first, Player& second) {
        Alliance& alliance = FoundAlliance(world, world.GetRole(first.roleId), name, "gang_Badge_1001");
        AddMember(world, alliance, world.GetRole(second.roleId));
        return alliance.id;
      };
      otters = found("Otters", chief, member);
      herons = found("Herons", rival, hand);
    });
  }

  // Returns the refusal, or 0. `room` changes only on success, so after a refused opening the
  // later calls still mean the room opened before: the second try on COPPER answers Busy, and
  // `Start` then still asks for the first room.
  int32_t Open(Player& player, int32_t battlefield) {
    const auto reply = As<LobbyCreateRoomReq, LobbyCreateRoomRep>(player, {.battlePrototypeId = battlefield});
    if (reply.retCode == 0) room = reply.roomId;
    return reply.retCode;
  }
  // The request names a battlefield and no room, so the server has to find the room by who asks.
  // That is why `room` plays no part here.
  int32_t Join(Player& player, int32_t battlefield = COPPER) {
    return Result<LobbyJoinRoomReq, LobbyJoinRoomRep>(player, {.battlePrototypeId = battlefield});
  }
  int32_t Start(Player& player) { return Result<LobbyRoomIntoQueue>(player, {.roomId = room}); }
  int32_t Challenge(Player& player, int64_t whom, int32_t battlefield = COPPER) {
    return Result<LobbyMeetbattleChallengeReq>(player, {.targetGangId = whom, .battlefieldProtptypeId = battlefield});
  }
  RoleDoingBattlecopyListRep::Data Doing(Player& player) {
    return As<RoleDoingBattlecopyListReq, RoleDoingBattlecopyListRep>(player);
  }
  /// The latest of this type; its id is 0 when there is none.
  KeptPush PushOf(Player& player, PushMsgType type) {
    // The loop runs to the end on purpose: a later push of the same type overwrites an earlier
    // one. The result is a copy, so it can be read after the visit, but it doesn't follow later
    // changes; ask again after each step.
    KeptPush found;
    server.Visit([&](World& world) {
      for (const KeptPush& push : world.GetRole(player.roleId).State<Pushes>().kept) {
        if (push.type == static_cast<int32_t>(type)) found = push;
      }
    });
    return found;
  }
  // A snapshot taken during the visit. The id must belong to an alliance that exists, as the
  // result of the search is dereferenced unchecked.
  Alliance Look(int64_t id) {
    Alliance copy;
    server.Visit([&](World& world) { copy = *FindAlliance(world, id); });
    return copy;
  }
  /// Has somebody own all other starts of a battle.
  void LeaveFree(int64_t starts, int32_t battleId) {
    // Clears all owners first, so that a second call can also free starts: `LeaveFree(0, id)` and
    // then `LeaveFree(1, id)` ends with one. StartsToSpare is asked anew for each site because
    // every start handed to the rival lowers it; once it is down to `starts`, the remaining sites
    // stay free.
    server.Visit([&](World& world) {
      Battle& battle = *world.FindBattle(battleId);
      auto& owners = battle.State<Territories>().owners;
      owners = {};
      for (const Site& site : battle.ground.Sites()) {
        if (StartsToSpare(battle) > starts && IsFreeStart(battle, site)) owners.Set(site.territory, rival.roleId);
      }
    });
  }
  // The jump alone only changes the time. The step after it lets the world act on what has fallen
  // due, such as a queue or a challenge that has run out.
  void Skip(int64_t time) {
    server.Visit([&](World& world) {
      world.clock.Jump(time);
      world.Step();
    });
  }

  // Must stand before the talkers: members are built in the order of their declaration, and each
  // talker is given the server. It is also destroyed after them.
  PracticeServer server;
  Talker chief{server, "Chief"}, member{server, "Member"}, rival{server, "Rival"}, hand{server, "Hand"};
  int64_t otters = 0, herons = 0, room = 0;
};

// Goes through one room's life, from the refused openings to the last one leaving. The gold frames
// it: 1000 while the room is open and 2000 after it was left without a battle, so the stake comes
// back. The two successful steps that the rest builds on are asserted.
TEST_F(RoomsTest, OnlyWhoMayOpensJoinsLeadsAndStarts) {
  EXPECT_EQ(Open(member, COPPER), AllianceCode::NoRight);
  EXPECT_EQ(Open(chief, SILVER), RoomCode::TooFewCups);
  EXPECT_EQ(Open(chief, RIVERS), RoomCode::AllianceTooLow);
  EXPECT_EQ(Result<LobbySingleRoleIntoQueue>(chief, {.battlefieldPrototypeId = COPPER}), RoomCode::OnlyAlliances);
  ASSERT_EQ(Open(chief, COPPER), 0);
  EXPECT_EQ(Look(otters).gold, 1000);
  EXPECT_EQ(Open(chief, COPPER), RoomCode::Busy);
  EXPECT_EQ(Start(chief), RoomCode::TooFew);
  // The only open room for COPPER belongs to the Otters. To a Heron it counts as closed, and its
  // id doesn't help him to look into it either.
  EXPECT_EQ(Join(rival), RoomCode::Closed);
  EXPECT_EQ(Result<LobbyRoomInfoReq>(rival, {.roomId = room}), RoomCode::NotInRoom);
  EXPECT_EQ(Result<LobbyRoomInviteReq>(chief, {.targetRoleId = rival.roleId, .roomId = room}),
            RoomCode::OtherIsStranger);

  // Opening the room is what sent this push to the other member of the alliance; nobody has
  // invited him by hand.
  EXPECT_EQ(PushOf(member, PushMsgType::GangBattleOpened).params.battlePrototypeId, COPPER);
  ASSERT_EQ(Join(member), 0);
  EXPECT_EQ(Start(member), RoomCode::NotLeader);
  EXPECT_EQ(Result<LobbyKickRoomReq>(member, {.roomId = room, .targetRoleId = chief.roleId}), RoomCode::NotLeader);
  EXPECT_EQ(Result<LobbyRoomChangeLeaderReq>(chief, {.roomId = room, .targetRoleId = rival.roleId}),
            RoomCode::NoSuchMember);

  ASSERT_EQ(Start(chief), 0);
  // The room is already queued with two when one of them loses his alliance. The minute after it
  // shows that the queue doesn't go on with the one who is left: he is back in a room that waits,
  // and can leave it.
  server.Visit([&](World& world) { RemoveMember(world, *FindAlliance(world, otters), world.GetRole(member.roleId)); });
  Skip(MINUTE);
  EXPECT_TRUE(Doing(member).battlecopyList.IsEmpty()) << "he has left the room with the alliance";
  EXPECT_EQ(Doing(chief).battlecopyList.First().state, LobbyBattlecopyBean::InRoom) << "one is too few";
  EXPECT_EQ(Result<LobbyLeaveRoomReq>(chief, {.roomId = room}), 0);
  EXPECT_EQ(Look(otters).gold, 2000);
}

// An invitation is remembered, so a second one is refused, but being sent out wipes it and the
// last invitation succeeds again. The talk follows the membership in the room, not the moment of
// joining the channel.
TEST_F(RoomsTest, WhoIsSentOutNoLongerTalksInItUntilHeIsInvitedAgain) {
  const auto invite = [&] {
    return Result<LobbyRoomInviteReq>(chief, {.targetRoleId = member.roleId, .roomId = room});
  };
  ASSERT_EQ(Open(chief, COPPER), 0);
  EXPECT_EQ(invite(), 0);
  EXPECT_EQ(invite(), RoomCode::AlreadyInvited);
  ASSERT_EQ(Join(member), 0);
  // A lobby room's channel is its id counted from LOBBY_ROOMS, so the test can work it out without
  // asking the server.
  const int64_t channel = kx::protocol::messaging::LOBBY_ROOMS + room;
  member.Connect();
  rival.Connect();
  EXPECT_NE(rival.Join(channel), 0);
  EXPECT_EQ(member.Join(channel), 0);
  EXPECT_EQ(member.Say(channel, "here"), 0);
  EXPECT_EQ(Result<LobbyKickRoomReq>(chief, {.roomId = room, .targetRoleId = member.roleId}), 0);
  // He joined the channel while he was a member and has never left it, so the refusal must come
  // from a check at each message. The history is still answered, but empty, although "here" was
  // said in it.
  EXPECT_NE(member.Say(channel, "still here"), 0);
  member.Send(kx::protocol::messaging::AskRoomHistory{channel, 20});
  EXPECT_TRUE(member.Next<kx::protocol::messaging::RoomHistory>().messages.IsEmpty());
  EXPECT_EQ(invite(), 0);
}

// The battle is begun for the rival before the room opens, so that there is a running one to join.
// The member, who may not open a room on COPPER, may open and lead a personal one, and the lead
// passes to the chief when he leaves.
TEST_F(RoomsTest, APersonalRoomIsSavedPassesToWhoStaysAndJoinsARunningBattle) {
  int32_t running = 0;
  server.Visit([&](World& world) { running = world.Match(world.GetRole(rival.roleId), PERSONAL).id; });
  ASSERT_EQ(Open(member, PERSONAL), 0);
  EXPECT_EQ(Result<LobbySingleRoleIntoQueue>(member, {.battlefieldPrototypeId = PERSONAL}), RoomCode::Busy);
  EXPECT_EQ(Join(hand, PERSONAL), RoomCode::Closed);
  ASSERT_EQ(Join(chief, PERSONAL), 0);
  engine::TempFolder disk;
  server.Visit([&](World& world) { SavedWorld(disk / "world.json").Save(world); });
  EXPECT_EQ(Result<LobbyLeaveRoomReq>(member, {.roomId = room}), 0);
  EXPECT_EQ((As<LobbyRoomInfoReq, LobbyRoomInfoRep>(chief, {.roomId = room}).leaderId), chief.roleId);

  // Goes back to the state before the member left: he is in the room again and leads it. That is
  // why he, and not the chief, sends it into the battle next. Without the saved room, both of the
  // following requests would have nothing to refer to.
  server.Visit([&](World& world) { SavedWorld(disk / "world.json").Load(world); });
  // The refused attempt must leave the room as it was, since the same request with the right id
  // succeeds right after it. The chief is then in the battle as well, without having asked for it.
  EXPECT_EQ(Result<LobbyRoomIntoBattleInstance>(member, {.roomId = room, .instanceId = running + 1}), NotJoinable);
  EXPECT_EQ(Result<LobbyRoomIntoBattleInstance>(member, {.roomId = room, .instanceId = running}), 0);
  EXPECT_EQ(Doing(chief).battlecopyList.First().id, running);
}

// With one free start, a room of two is refused as a whole instead of sending one of them. When
// the chief has left, the one member fits and takes that start, so the chief can't enter on his
// own any more.
TEST_F(RoomsTest, ARoomJoinsOnlyABattleWithAStartForEachMember) {
  int32_t running = 0;
  server.Visit([&](World& world) { running = world.Match(world.GetRole(rival.roleId), PERSONAL).id; });
  LeaveFree(1, running);
  // Captures by reference and is made before the room exists; `room` is read only when it is
  // called, after `Open` has set it.
  const auto go = [&] { return Result<LobbyRoomIntoBattleInstance>(member, {.roomId = room, .instanceId = running}); };
  ASSERT_EQ(Open(member, PERSONAL), 0);
  ASSERT_EQ(Join(chief, PERSONAL), 0);
  EXPECT_EQ(go(), NotJoinable);
  EXPECT_EQ(Result<LobbyLeaveRoomReq>(chief, {.roomId = room}), 0);
  EXPECT_EQ(go(), 0);
  EXPECT_EQ((Result<EnterBattlecopyReq, EnterBattlecopyRep>(chief, {.id = running})), NotJoinable)
      << "it still runs, but is full";
}

// He queues first and then enters a running battle by himself. The minute gives the queue time to
// place him, so a place in it that had outlived his entry would show up as a second battle in his
// list.
TEST_F(RoomsTest, WhoEntersABattleHimselfNoLongerWaitsForOne) {
  int32_t running = 0;
  server.Visit([&](World& world) {
    running = world.Match(world.GetRole(rival.roleId), PERSONAL).id;
    world.GetRole(hand.roleId).isNamed = true;
  });
  EXPECT_EQ(Result<LobbySingleRoleIntoQueue>(hand, {.battlefieldPrototypeId = PERSONAL}), 0);
  EXPECT_EQ((As<EnterBattlecopyReq, EnterBattlecopyRep>(hand, {.id = running}).id), running);
  Skip(MINUTE);
  EXPECT_EQ(Doing(hand).battlecopyList.Size(), 1u);
  server.Visit([&](World& world) { world.GetRole(hand.roleId).battleScore = 100; });
  EXPECT_EQ(Result<LobbySingleRoleIntoQueue>(hand, {.battlefieldPrototypeId = SORREL}), RoomCode::Busy)
      << "his card would lead back into one of the two alone";
}

// Both Herons get the push, but only the rival may answer it. His refusal removes it for the hand
// too and tells the challenger, after which the same alliance can be challenged again. The second
// challenge gets no answer within a day, and the Otters have their 2000 gold.
TEST_F(RoomsTest, AChallengeIsAnsweredOnceAndByWhoMay) {
  using Accept = LobbyMeetbattleAcceptChallengeReq;
  EXPECT_EQ(Challenge(member, herons), AllianceCode::NoRight);
  // One's own alliance is treated like one that doesn't exist.
  EXPECT_EQ(Challenge(chief, otters), AllianceCode::NoSuchAlliance);
  EXPECT_EQ(Challenge(chief, herons, PERSONAL), NoBattle);
  ASSERT_EQ(Challenge(chief, herons), 0);
  EXPECT_EQ(Challenge(chief, herons), RoomCode::AlreadyChallenged);
  EXPECT_EQ(Result<Accept>(hand, {.id = PushOf(hand, PushMsgType::BeChallenged).id}), AllianceCode::NoRight);
  EXPECT_EQ(Result<LobbyMeetbattleRefuseChallengeReq>(rival, {.id = PushOf(rival, PushMsgType::BeChallenged).id}), 0);
  EXPECT_EQ(PushOf(hand, PushMsgType::BeChallenged).id, 0);
  EXPECT_NE(PushOf(chief, PushMsgType::RefuseChallenged).id, 0);

  ASSERT_EQ(Challenge(chief, herons), 0);
  Skip(DAY);
  EXPECT_EQ(Result<Accept>(rival, {.id = PushOf(rival, PushMsgType::BeChallenged).id}), RoomCode::ChallengeLapsed);
  EXPECT_EQ(Look(otters).gold, 2000);
}

// The push is the member's only way to see the call, so a failed attempt mustn't use it up. With
// no start free he is refused and keeps it; with one free he gets in and it is gone.
TEST_F(RoomsTest, ACallToADuelStaysUntilItCanBeFollowed) {
  ASSERT_EQ(Challenge(chief, herons), 0);
  ASSERT_EQ(Result<LobbyMeetbattleAcceptChallengeReq>(rival, {.id = PushOf(rival, PushMsgType::BeChallenged).id}), 0);
  // Looks the push up at each call, as the test needs its state before and after every attempt.
  const auto call = [&] { return PushOf(member, PushMsgType::JoinChallengedBattle); };
  const auto id = static_cast<int32_t>(call().params.battleInstanceId);
  LeaveFree(0, id);
  EXPECT_EQ(Result<LobbyHandleMeetBattleReq>(member, {.instanceId = id}), NotJoinable);
  EXPECT_NE(call().id, 0);
  LeaveFree(1, id);
  EXPECT_EQ((As<LobbyHandleMeetBattleReq, LobbyHandleMeetBattleRep>(member, {.instanceId = id}).battleDetail.id), id);
  EXPECT_EQ(call().id, 0);
}

TEST_F(RoomsTest, AChallengedComputerAllianceSendsItsOwnCommanders) {
  const auto list = As<LobbyMeetbattleChallengeListReq, LobbyMeetbattleChallengeListRep>(chief).challengable;
  EXPECT_EQ(Challenge(chief, list[0].gangId), RoomCode::RivalIsBusy);
  server.Visit([](World& world) { InviteRivals(world); });
  ASSERT_EQ(Challenge(chief, list[5].gangId), 0);
  server.Visit([&](World& world) {
    // Nobody accepts here: the challenge to a computer alliance leads to a battle by itself, and
    // this takes the first one in the world.
    Battle& battle = *world.battles.begin()->second;
    battle.Join(world.GetRole(chief.roleId));
    world.Skip(3 * SECOND);
    // A set, so several commanders of one alliance count once. The matcher wants exactly these two
    // ids, so a commander from a third alliance would fail the test.
    std::set<int64_t> sides;
    for (const auto& [id, commander] : battle.commanders) sides.insert(AllianceOf(world, commander.role)->id);
    EXPECT_THAT(sides, testing::UnorderedElementsAre(otters, list[5].gangId));
  });
}

// Follows one duel from the call to the season's reward: who may come, what the result brings, how
// the table shows it, and what is left when the season has changed.
TEST_F(RoomsTest, ADuelBringsCupsAndTheSeasonItsReward) {
  ASSERT_EQ(Challenge(chief, herons), 0);
  ASSERT_EQ(Result<LobbyMeetbattleAcceptChallengeReq>(rival, {.id = PushOf(rival, PushMsgType::BeChallenged).id}), 0);
  const auto id = static_cast<int32_t>(PushOf(member, PushMsgType::JoinChallengedBattle).params.battleInstanceId);
  // Declining takes the call away from the one who declines. The member's call, and the battle,
  // remain.
  EXPECT_EQ(Result<LobbyHandleMeetBattleReq>(hand, {.instanceId = id, .join = false}), 0);
  EXPECT_EQ(PushOf(hand, PushMsgType::JoinChallengedBattle).id, 0);
  Talker stranger(server, "Stranger");
  EXPECT_EQ(Result<LobbyHandleMeetBattleReq>(stranger, {.instanceId = id}), RoomCode::OtherSide);
  for (Player* player : {&chief, &member, &rival}) {
    EXPECT_EQ((As<EnterBattlecopyReq, EnterBattlecopyRep>(*player, {.id = id}).id), id);
  }
  // The chief earns 30, the member 20 and the rival nothing, so the rival comes third among the
  // commanders although his alliance comes second.
  server.Visit([&](World& world) {
    Battle& battle = *world.FindBattle(id);
    Earn(*battle.FindCommander(chief.roleId), {.fighting = 30});
    Earn(*battle.FindCommander(member.roleId), {.fighting = 20});
    battle.End();
  });
  // The same win is seen in two measures below: a score of 60 here, and 6 cups in the season's
  // data and in the ranks.
  EXPECT_EQ(Look(otters).score, 60) << "once, for two members";
  EXPECT_EQ(Look(herons).honours.seconds, 1) << "the second alliance, with the third commander";
  EXPECT_EQ((As<LobbyGetSeasonAndRoundReq, LobbyGetSeasonAndRoundRep>(member).cupCopperCnt), 6);
  // Pages count from 1: the second page of ten begins at rank (2 - 1) * 10 + 1 = 11. Three pages
  // of ten mean 21 to 30 alliances in the table.
  const auto ranks =
      As<TournamentGangScoreRankInfoReq, TournamentGangScoreRankInfoRep>(member, {.page = 2, .count = 10});
  EXPECT_EQ(ranks.totalPage, 3);
  EXPECT_EQ(ranks.tournamentGangScoreRankInfoList.First().rank, 11);
  EXPECT_EQ(ranks.myRank.cupNum, 6);

  server.Visit([&](World& world) {  // into the round's last hour, whichever hour the test began at
    // `Jump` takes a distance and not a time, hence the subtraction of now. With a round that ends
    // at hour 100 and a clock at hour 30, it jumps 100 - 1 - 30 = 69 hours and lands at hour 99.
    world.clock.Jump(AllSeasons(world).Last().RoundEnd() - HOUR - world.clock.Now());
  });
  EXPECT_EQ(Open(chief, COPPER), RoomCode::RegistrationOver);
  EXPECT_FALSE(Doing(member).hasReward);
  // The hour completes the current round, and four more rounds pass after it. Only then is there a
  // reward, and only for those whose alliance took part; the stranger has none.
  Skip(4 * Season::ROUND_TIME + HOUR);
  EXPECT_TRUE(Doing(member).hasReward);
  EXPECT_FALSE(Doing(stranger).hasReward);
  EXPECT_EQ((As<LobbyAnimationMatchOverReq, LobbyAnimationMatchOverRep>(member).rank), ranks.myRank.rank);
  const auto collect = [&] {
    return Result<LobbyGainLeagueMatchRewardReq, LobbyGainLeagueMatchRewardRep>(member, {.season = 2});
  };
  // The reward is paid out once. The cups are back at 0 by now, so the reward rests on the result
  // of the season that has ended and not on the current count.
  EXPECT_EQ(collect(), 0);
  EXPECT_EQ(collect(), RoomCode::NoSeasonReward);
  EXPECT_EQ((As<LobbyGetSeasonAndRoundReq, LobbyGetSeasonAndRoundRep>(member).cupCopperCnt), 0);
}

}  // namespace
}  // namespace server
