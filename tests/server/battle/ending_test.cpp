/*
 * Plays battles to their end and checks who wins, why, and what each commander is told and paid,
 * along with the pushes and journal lines he gets on the way. An end comes by time, points, a vote
 * or declaration, a citadel held, reached training goals or nobody being left, and its cause is
 * read from closeCauseId. Tests set points and clock directly with Earn and JumpTo, then step the
 * battle so that it can react. The fixture adds a rival to the battle of FieldTest; DuelOn opens
 * other battlefields for two commanders.
 */
#include "server/battle/ending/ending.hpp"

#include "config/battlefield.hpp"
#include "config/kinds.hpp"
#include "protocol/ls/battlearrange.hpp"
#include "protocol/ls/battlefield.hpp"
#include "protocol/ls/prizepool.hpp"
#include "server/battle/ending/rewards.hpp"
#include "server/battle/ending/vote.hpp"
#include "server/battle/production/forming.hpp"
#include "server/battle/saving/saved_battles.hpp"
#include "server/battle/standing/ranks.hpp"
#include "server/lobby/deeds.hpp"
#include "server/lobby/mail.hpp"
#include "server/lobby/occasions.hpp"
#include "server/lobby/pushes.hpp"
#include "server/lobby/rooms/alliance_battles.hpp"
#include "tests/server/battle/field.hpp"

namespace server {
namespace {

using namespace kx::ls::protocol::battlefield;
using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;

struct EndingTest : FieldTest {
  static constexpr int32_t SORREL_PLAIN = 102, PROVING_GROUND = 106, THREE_RIVERS = 201;

  /// Two commanders on another battlefield.
  struct Duel {
    Battle& battle;
    Client first, second;
  };
  // The first role gets the battle through matching; the second joins the same one by making a
  // client on it, so the two are sure to meet.
  Duel DuelOn(int32_t prototype) {
    Role &one = NewRole("Cleo"), &other = NewRole("Dirk");
    Battle& field = world.Match(one, prototype);
    return {field, {field, one}, {field, other}};
  }

  using FieldTest::Pass;
  // Steps any battle, four quarter-seconds to a second, where the inherited Pass has only the
  // fixture's. Without the using-declaration this overload would hide the inherited one.
  static void Pass(Battle& field, int seconds) {
    for (int step = 0; step < seconds * 4; ++step) field.Step(0.25);
  }
  /// Its clock jumps, and a second passes.
  static void JumpTo(Battle& field, double minutes) {
    // No step is run for the time skipped; the battle notices the new time in the second after.
    field.seconds = minutes * 60;
    Pass(field, 1);
  }
  // Hands over a village without a fight. It takes the first that still belongs to VILLAGERS, so
  // repeated calls take different ones, and there must be one left.
  static void TakeVillage(Commander& commander) {
    const auto& units = commander.battle.UnitsOf(VILLAGERS);
    HandOver(**std::ranges::find(units, Kind::VILLAGE, [](Unit* unit) { return unit->kind.id; }), commander.id);
  }
  // Votes without naming a candidate, as opposed to the test that sends a candidate's id along.
  static int32_t Vote(Client& client, Ballot ballot) {
    return client.Ask<DeclareWinVoteReq, DeclareWinVoteRep>({static_cast<int32_t>(ballot)}).retCode;
  }
  static auto VoteInfo(Client& client) { return client.Ask<DeclareWinInfoReq, DeclareWinInfoRep>({}); }

  /// What the client has been pushed since this was last asked.
  static std::vector<std::string> Heard(Client& client) {
    std::vector<std::string> texts;
    // The exchange empties the kept list, so a bare call to Heard serves to forget what came
    // before.
    for (const KeptPush& push : std::exchange(client.commander.role.State<Pushes>().kept, {}))
      texts.push_back(push.content.Stored());
    return texts;
  }

  Client rival{battle, NewRole("Bert")};
};

TEST_F(EndingTest, WhenTimeIsUpMostPointsWinAndEverybodyIsToldWhatHeDid) {
  Unit& tank = Put(Kind::STUART, At(0));
  const MapObjId enemy = Put(Kind::RIFLEMEN, At(30), Side::Enemy, 10).Id();
  ASSERT_TRUE(PassUntil([&] { return !battle.Find(enemy); }));
  // As many kills as it has members are enough for the report to count the tank unit as an ace.
  tank.kills = tank.Count();
  TakeVillage(me.commander);
  Unit& village = *CentresOf(me.commander).back();
  // Taken and lost again, the village shows as 1 in total and 0 at the end.
  HandOver(village, RAIDERS);
  Count(world, me.commander.role, Deed::TrainArmy, {3, Kind::RIFLEMEN, battle.id});
  Earn(rival.commander, {.building = 500});
  // The forecast is asked before the battle ends and must name the gold that is paid afterwards.
  const auto expected = rival.Ask<CheckMyFutureIncomeReq, CheckMyFutureIncomeRep>({}).rewardMap;

  JumpTo(battle, 90);
  const auto mine = me.Last<NotifyBattlefieldClose>(), his = rival.Last<NotifyBattlefieldClose>();
  EXPECT_EQ(his.closeCauseId, "1");
  EXPECT_THAT(mine.parames, ElementsAre("Bert"));
  EXPECT_EQ(std::pair(his.result, his.personalRank), std::pair(BattleReport::CHAMPION, 1));
  EXPECT_EQ(std::pair(mine.result, mine.personalRank), std::pair(BattleReport::DEFEAT, 2));
  EXPECT_EQ(std::tuple(mine.kill, mine.aceForces, mine.produce), std::tuple(10, 1, 3));
  EXPECT_EQ(std::pair(mine.builds.At(Kind::VILLAGE).total, mine.builds.At(Kind::VILLAGE).curr), std::pair(1, 0));
  EXPECT_EQ(mine.resources.At(Good::STEEL).curr, AmountHeld(Capital(), Good::STEEL));
  EXPECT_EQ(his.reward.goods.At(Good::GOLD), 600 + 250);
  EXPECT_EQ(his.reward.goods.At(Good::GOLD), expected.At(Good::GOLD));

  // The battle is over already, so ending it again must not send a second report.
  battle.End();
  EXPECT_TRUE(me.Take<NotifyBattlefieldClose>().empty()) << "it ends once";
  const auto loaded = ReadBattle(world, WriteBattle(battle));
  EXPECT_EQ(loaded->FindCommander(me.commander.id)->State<BattleReport>().told.armyNum, 1) << "without its map";
}

TEST_F(EndingTest, TroopsThatAreStillBeingFormedAreNotInTheReport) {
  Put(Kind::STUART, At(0));
  Receive(Capital(), {{Kind::RIFLEMEN, 10}});
  // Ten riflemen being formed count as a troop during the battle, which makes 2 with the tank.
  // Both the client's number and the one kept in the report must leave them out at the end.
  OrderTroop(me.commander, FindUnit(me.commander.id, Kind::BARRACKS).Id(), Kind::RIFLEMEN, 10);
  ASSERT_EQ(me.Last<SynRoleInfo>().curArmyNum, 2);
  battle.End();
  EXPECT_EQ(me.Last<SynRoleInfo>().curArmyNum, 1) << "clients show this one";
  EXPECT_EQ(me.commander.State<BattleReport>().told.armyNum, 1) << "for the battle's history";
}

TEST_F(EndingTest, AVictoryInTheReportCountsAsOneAlsoForTheSecond) {
  // With four commanders the second place is a victory, while between the two of the first test it
  // was a defeat. The profile must count it as a win but not as a championship.
  Client third(battle, NewRole("Cleo")), last(battle, NewRole("Dirk"));
  Earn(rival.commander, {.building = 500});
  Earn(me.commander, {.building = 300});
  battle.End();
  EXPECT_EQ(me.Last<NotifyBattlefieldClose>().result, BattleReport::WIN);
  EXPECT_EQ(third.Last<NotifyBattlefieldClose>().result, BattleReport::DEFEAT);
  EXPECT_EQ(CountOf(third.commander.role, Deed::WinBattleTimes), 0);
  for (const auto& [winner, championships] : {std::pair(&me, 0), {&rival, 1}}) {
    Role& role = winner->commander.role;
    Session session{world, role};
    LobbyRoleInfoRep::Data profile;
    ProfileAsked(session, role, profile);
    EXPECT_EQ(profile.dataStatistics.winCount, 1);
    EXPECT_EQ(profile.dataStatistics.privateBattleChampionCnt, championships);
  }
}

TEST_F(EndingTest, VictoryPointsEndItEarly) {
  // One point short of 1000 the battle goes on; the next point ends it.
  Earn(me.commander, {.fighting = 999});
  Pass(1);
  EXPECT_FALSE(battle.IsOver());
  Earn(me.commander, {.fighting = 1});
  Pass(1);
  EXPECT_EQ(rival.Last<NotifyBattlefieldClose>().closeCauseId, "2");
  // Quitting a battle that is over succeeds but must not mark him as having given up.
  EXPECT_EQ((me.Ask<QuitBattlefieldReq, QuitBattlefieldRes>({}).retCode), Success);
  EXPECT_FALSE(me.commander.hasGivenUp) << "he was asked whether he would, but it ended first";
}

TEST_F(EndingTest, ItEndsWhenNobodyIsLeft) {
  // One kill makes the rival count as having fought, so he is rewarded although he gave up. The
  // other has done nothing and gets neither goods nor the mark for a reward.
  rival.commander.kills = 1;
  Surrender(rival.commander);
  Pass(1);
  EXPECT_FALSE(battle.IsOver());
  Surrender(me.commander);
  Pass(1);
  const auto end = me.Last<NotifyBattlefieldClose>();
  EXPECT_EQ(end.closeCauseId, "5");
  EXPECT_EQ(end.reward.grade, Reward::E);
  EXPECT_TRUE(end.reward.goods.IsEmpty()) << "he hasn't fought";
  EXPECT_FALSE(me.commander.hasReward);
  EXPECT_FALSE(rival.Last<NotifyBattlefieldClose>().reward.goods.IsEmpty());
  EXPECT_TRUE(rival.commander.hasReward);
  EXPECT_FALSE(HasWon(me.commander) || HasWon(rival.commander));
}

TEST_F(EndingTest, WhoHoldsTheCitadelWinsALongBattle) {
  auto [field, leader, holder] = DuelOn(SORREL_PLAIN);
  // The citadel's territory is found as that of the site with the most points, not by a fixed id.
  // All units there go to the holder, who then beats the leader's 5000 points without any of his
  // own.
  const int32_t orvane = std::ranges::max(field.ground.Sites(), {}, &Site::points).territory;
  field.ForEachUnit([&, id = holder.commander.id](Unit& unit) {
    if (unit.territory == orvane) HandOver(unit, id);
  });
  Earn(leader.commander, {.building = 5000});
  field.End();
  const auto end = holder.Last<NotifyBattlefieldClose>();
  EXPECT_EQ(end.closeCauseId, "4");
  EXPECT_EQ(end.parames.Size(), 2);
  EXPECT_EQ(end.result, BattleReport::CHAMPION);
}

TEST_F(EndingTest, NewcomersWinByTheirGoalsAlone) {
  for (const bool hasReachedThem : {true, false}) {
    Role& role = NewRole(hasReachedThem ? "Cleo" : "Dirk");
    Client newcomer(world.Match(role, PROVING_GROUND), role);
    Battle& field = newcomer.commander.battle;
    // Ending by the training goals names a winner; a plain End does not. The first pays 500 gold
    // and counts as a win, the second pays 50 and doesn't.
    hasReachedThem ? EndBattle(field, EndCause::Training, &newcomer.commander) : field.End();
    const auto end = newcomer.Last<NotifyBattlefieldClose>();
    EXPECT_EQ(end.result, hasReachedThem ? BattleReport::WIN : BattleReport::DEFEAT);
    EXPECT_EQ(end.reward.goods.At(Good::GOLD), hasReachedThem ? 500 : 50);
    EXPECT_EQ(CountOf(role, Deed::WinBattleTimes), hasReachedThem);
  }
}

TEST_F(EndingTest, TheVoteOpensByItselfAndGoesByLand) {
  EXPECT_EQ(Vote(me, Ballot::Approve), NoVoteOpen);
  // No battle time has gone by yet, so the full hour remains until the vote opens.
  EXPECT_EQ(VoteInfo(me).canDeclareTimeRemain, 60 * MINUTE);
  JumpTo(battle, 60);
  EXPECT_THAT(rival.Take<NotifyCanDeclareWin>(),
              testing::Contains(testing::Field(&NotifyCanDeclareWin::Data::notifyType, 2)));
  EXPECT_THAT(Heard(rival), testing::Contains(AllOf(HasSubstr("PUSH_VOTE_OPENED"), HasSubstr("Ada"))));
  EXPECT_EQ(Vote(me, Ballot(7)), NotPossible);
  EXPECT_EQ(Vote(me, Ballot::Approve), Success);
  EXPECT_EQ(Vote(rival, Ballot::Oppose), Success);
  auto info = VoteInfo(rival);
  // Each of the two has one vote for his land: one for, one against. The last number is the
  // rival's own vote, 2 for opposing.
  EXPECT_EQ(std::tuple(info.voteState, info.totalVoterCnt, info.yesVoterCnt, info.noVoterCnt, info.selfVoteState),
            std::tuple(1, 2, 1, 1, 2));
  EXPECT_EQ(info.layoutMap.At(Capital().territory), 1);

  // One point puts the rival ahead and makes him the candidate. The approval given to the former
  // one is not counted for him, but it counts again when that one retakes the lead with 2 points
  // to 1.
  Earn(rival.commander, {.building = 1});
  EXPECT_EQ(VoteInfo(me).yesVoterCnt, 0) << "his approval was not of this candidate";
  // Empties what has arrived, so that the call checked below can only be a new one.
  me.Take<NotifyCanDeclareWin>();
  Pass(1);
  EXPECT_EQ(me.Last<NotifyCanDeclareWin>().notifyType, 2) << "he is called to vote on him";
  Earn(me.commander, {.building = 2});
  EXPECT_EQ(VoteInfo(me).yesVoterCnt, 1);

  // The village brings a second vote, and two of three pass it without anybody voting again.
  TakeVillage(me.commander);
  Pass(1);
  EXPECT_EQ(Vote(me, Ballot::Oppose), NoVoteOpen) << "two of three have passed it";
  EXPECT_EQ((me.Ask<CheckMyVoteBoxStateReq, CheckMyVoteBoxStateRep>({}).myVoteBoxState), 0);
  // Land and points won after the vote has passed change nothing: the count stays at 3, the battle
  // has a minute left, and the leader at the time of passing still wins.
  TakeVillage(rival.commander);
  Earn(rival.commander, {.building = 500});
  info = VoteInfo(me);
  EXPECT_EQ(std::pair(info.totalVoterCnt, info.battleTime), std::pair(3, MINUTE));
  using namespace kx::ls::protocol::battlearrange;
  EXPECT_EQ((rival.Ask<LogicRankReq, LogicRankRep>({}).leftTime), MINUTE);
  Pass(60);
  const auto end = me.Last<NotifyBattlefieldClose>();
  EXPECT_EQ(end.closeCauseId, "3");
  EXPECT_EQ(end.personalRank, 1) << "he led when it passed";
}

TEST_F(EndingTest, AVoteCountsForWhomItWasMeantOnly) {
  const int64_t crows = FoundAlliance(world, me.commander.role, "Crows", "gang_Badge_1002").id;
  Earn(me.commander, {.building = 1});
  JumpTo(battle, 60);
  const auto approve = [&](Client& voter, int64_t candidate) {
    return voter.Ask<DeclareWinVoteReq, DeclareWinVoteRep>({static_cast<int32_t>(Ballot::Approve), candidate}).retCode;
  };
  // The candidate's id goes along with this vote. When the lead changes before the next one
  // arrives, it is refused instead of being counted for the new leader.
  EXPECT_EQ(approve(me, VoteInfo(me).firstGangId), Success);
  Earn(rival.commander, {.building = 2});
  EXPECT_EQ(approve(me, crows), CandidateChanged);
  EXPECT_EQ(VoteInfo(me).yesVoterCnt, 0);
}

TEST_F(EndingTest, BetweenAlliancesTheLeaderDeclares) {
  auto [field, leader, other] = DuelOn(THREE_RIVERS);
  const auto declare = [](Client& client) { return client.Ask<DeclareWinReq, DeclareWinRep>({}).retCode; };
  const auto box = [](Client& client) {
    return client.Ask<CheckMyVoteBoxStateReq, CheckMyVoteBoxStateRep>({}).myVoteBoxState;
  };
  Earn(leader.commander, {.building = 9000});
  EXPECT_EQ(declare(leader), TooEarlyToVote);
  // On this battlefield declaring takes two days, 2880 minutes.
  JumpTo(field, 2880);
  EXPECT_EQ(std::pair(box(leader), box(other)), std::pair(1, 0));
  EXPECT_EQ(declare(other), NotLeading);
  EXPECT_EQ(declare(leader), Success);
  EXPECT_EQ(declare(leader), DeclaredAlready);
  // The box shows 1 to the one who may declare and 0 to the other; after the declaration it shows
  // 3 to him and 2 to the other.
  EXPECT_EQ(std::pair(box(leader), box(other)), std::pair(3, 2));

  using namespace kx::ls::protocol::prizepool;
  const auto pool = leader.Ask<PrizePoolInfoReq, PrizePoolInfoRes>({});
  EXPECT_EQ(pool.phases.At(2).state, PhaseInfo::Done);
  EXPECT_EQ(pool.phases.At(3).state, PhaseInfo::Start);
  EXPECT_EQ(pool.personalPrize, (pool.totalPrize + 100 + 200) * 40 / 100);
  field.End();
  constexpr int32_t OF_FIRST_RANK = 1200;
  // The income paid at the end has to be the prize the pool promised plus the sum for the first
  // rank.
  EXPECT_EQ(leader.Last<NotifyBattlefieldClose>().privateIncome.money.rankIncome, pool.personalPrize + OF_FIRST_RANK);
}

/// Cleo and Dirk of the Crows meet Eve of the Otters.
struct CupTest : EndingTest {
  static constexpr int32_t COPPER_CUP = 100;
  // The roles must stay above the alliances: members are initialised in the order they are
  // declared, and each alliance is founded by one of these roles.
  Role &cleo = NewRole("Cleo"), &dirk = NewRole("Dirk"), &eve = NewRole("Eve");
  Alliance& crows = FoundAlliance(world, cleo, "Crows", "gang_Badge_1002");
  Alliance& otters = FoundAlliance(world, eve, "Otters", "gang_Badge_1002");

  CupTest() { AddMember(world, crows, dirk); }
};

TEST_F(CupTest, AnAlliancesDeclarationOutlastsItsSpeakerAndItsLead) {
  const auto mayDeclare = [](int64_t gangId) {
    return AllOf(testing::Field(&NotifyCanDeclareWin::Data::notifyType, 1),
                 testing::Field(&NotifyCanDeclareWin::Data::gangId, gangId));
  };
  // Round one has the speaker leave his alliance and come back before the vote; round two goes
  // straight to it. In both he gives up once it has passed.
  for (const bool leaves : {true, false}) {  // or he gives up
    Battle& field = world.Match(cleo, COPPER_CUP);
    // Both sides are entered before the clients join, so each commander finds his alliance's side
    // there.
    for (const int64_t side : {crows.id, otters.id}) AddSide(field, side, "");
    Client first(field, cleo), speaker(field, dirk), other(field, eve);
    Earn(other.commander, {.building = 100});
    JumpTo(field, 60);
    EXPECT_THAT(other.Last<NotifyCanDeclareWin>(), mayDeclare(otters.id));
    Earn(first.commander, {.building = 300});
    Pass(field, 1);
    EXPECT_THAT(speaker.Last<NotifyCanDeclareWin>(), mayDeclare(crows.id)) << "who takes the lead is called, too";

    ASSERT_EQ((speaker.Ask<DeclareWinReq, DeclareWinRep>({}).retCode), Success);
    if (leaves) {
      RemoveMember(world, crows, dirk);
      Pass(field, 1);
      // The declaration belongs to the alliance, so it stands while the one who made it is no
      // longer a member.
      EXPECT_EQ(VoteInfo(other).firstGangName, "Crows");
      AddMember(world, crows, dirk);
      Pass(field, 1);
    }
    EXPECT_EQ((first.Ask<DeclareWinVoteReq, DeclareWinVoteRep>({1, crows.id}).retCode), Success);
    EXPECT_FALSE(IsVoteOpen(field)) << "it has passed";
    Surrender(speaker.commander);
    // The others now lead with 600 points to 300, but the vote has passed and the Crows still win
    // when the last minute is over.
    Earn(other.commander, {.building = 500});
    Pass(field, 61);
    EXPECT_THAT(first.Last<NotifyBattlefieldClose>().parames, ElementsAre("Crows"));
  }
}

TEST_F(CupTest, AlliancesRaceWithThePointsOfAllTheirMembers) {
  Battle& field = world.Match(cleo, COPPER_CUP);
  for (const int64_t side : {crows.id, otters.id}) AddSide(field, side, "");
  Client first(field, cleo), second(field, dirk), other(field, eve);
  Earn(first.commander, {.building = 400});
  Earn(second.commander, {.building = 400});
  Earn(other.commander, {.building = 700});
  JumpTo(field, 5);
  using kx::ls::protocol::battlearrange::BattlefieldVictoryProgressRes;
  const auto race = second.Last<BattlefieldVictoryProgressRes>();
  // The race adds up the members, 400 + 400, so the Crows lead with 800 although the best single
  // commander, with 700, is on the other side.
  EXPECT_EQ(std::tuple(race.ownerName.Stored(), race.ownerRank, race.ownerWinPoint), std::tuple("Crows", 1, 800));
  EXPECT_EQ(std::tuple(race.enemyName.Stored(), race.enemyRank, race.enemyWinPoint), std::tuple("Otters", 2, 700));
  EXPECT_FALSE(field.IsOver());

  const int32_t gold = crows.gold;
  // This brings the Crows to 1000 points and ends the battle.
  Earn(second.commander, {.building = 200});
  Pass(field, 1);
  const auto won = first.Last<NotifyBattlefieldClose>(), lost = other.Last<NotifyBattlefieldClose>();
  EXPECT_THAT(won.parames, ElementsAre("Crows"));
  // By himself the first has 400 points, behind 700 and 600, hence rank 3 in a winning alliance.
  // The loser has the best personal rank, and the alliance's place decides the result.
  EXPECT_EQ(std::tuple(won.result, won.personalRank, won.gangRank), std::tuple(BattleReport::CHAMPION, 3, 1));
  EXPECT_EQ(std::tuple(lost.result, lost.personalRank, lost.gangRank), std::tuple(BattleReport::DEFEAT, 1, 2));
  EXPECT_TRUE(HasWon(first.commander) && HasWon(second.commander) && !HasWon(other.commander));
  EXPECT_EQ(crows.gold, gold + won.gangIncome.money.totalIncome);
  EXPECT_GT(won.gangIncome.battleScore.totalIncome, lost.gangIncome.battleScore.totalIncome);
  EXPECT_EQ(won.copperCup, 6);

  const auto& pay = won.privateIncome.money;
  EXPECT_EQ(pay.gangRankPercent, 30) << "for his alliance's place, not for his own";
  EXPECT_EQ(pay.totalIncome, pay.rankIncome + pay.scoreIncome + pay.gangRankAddition);
  EXPECT_GT(pay.gangRankAddition, 0);
}

TEST_F(EndingTest, EachMidnightPaysOnceByRank) {
  auto [field, first, second] = DuelOn(SORREL_PLAIN);
  const auto collect = [](Client& client) {
    return client.Ask<BattlefieldDayRewardReceiveReq, BattlefieldDayRewardReceiveRes>({}).retCode;
  };
  EXPECT_EQ(collect(second), NoReward);
  // The first midnight fixes rank and points to compare with. The 70 points earned after it lift
  // the second commander by one rank, which the next midnight reports as the day's change.
  WorldDayBegins(world);
  Earn(second.commander, {.building = 70});
  WorldDayBegins(world);
  const auto day = second.Ask<BattlefiledDayRewardReq, BattlefiledDayRewardRes>({});
  EXPECT_EQ(std::tuple(day.rank, day.rankChange, day.integralChange, day.state), std::tuple(1, 1, 70, false));

  Role& role = second.commander.role;
  role.vip = 2;
  const int32_t money = role.money;
  EXPECT_EQ(collect(second), Success);
  EXPECT_EQ(collect(second), RewardCollected);
  EXPECT_EQ(std::pair(role.money - money, Owned(role, Good::VETERAN_KIT)), std::pair(880, 1));
  EXPECT_EQ(collect(me), NoReward) << "a short battle has no days";

  // The end of the battle sends by mail what was not collected, after which collecting answers
  // that it has been. Whoever collected in time gets no mail.
  field.End();
  EXPECT_EQ(collect(first), RewardCollected);
  EXPECT_EQ(CountIn(first.commander.role.State<Mailbox>().mails.Last().goods, Good::GOLD), 600) << "it comes by mail";
  EXPECT_TRUE(second.commander.role.State<Mailbox>().mails.IsEmpty());
}

TEST_F(EndingTest, WhoLosesTroopsHearsOfIt) {
  const auto heard = [&] { return Heard(rival); };
  Unit& tank = Put(Kind::STUART, At(0));
  const auto lose = [&] { Beat(*battle.Place({rival.commander.id, Kind::RIFLEMEN, At(30), 10}), &tank); };
  // Drops the pushes that setting the scene may have caused.
  heard();
  lose();
  Pass(1);
  EXPECT_THAT(heard(), ElementsAre(HasSubstr("PUSH_TROOP_LOST")));
  // Both losses fall into the quiet time after the first push. Nothing is heard for 20 seconds,
  // and by 30 one push gives their number, 2.
  lose();
  lose();
  Pass(20);
  EXPECT_THAT(heard(), ElementsAre()) << "a lost battle is no train of banners";
  Pass(10);
  EXPECT_THAT(heard(), ElementsAre(AllOf(HasSubstr("PUSH_TROOPS_LOST"), HasSubstr("2"))));

  Unit& marching = *battle.Place({rival.commander.id, Kind::RIFLEMEN, At(30), 100});
  GiveOrder(marching, {.eventType = ExecuteListBean::Move, .despos = At(250)});
  ASSERT_TRUE(PassUntil([&] { return marching.Count() < 100; }));
  EXPECT_THAT(heard(), ElementsAre(HasSubstr("PUSH_TROOPS_ATTACKED")));
}

TEST_F(EndingTest, ARaidersAttackRaisesAnAlarmOnceAtEachPlaceAndNamesIt) {
  // Places the rival's troop 60 east of the place and raiders 30 further on, and waits for the
  // first casualties. The raiders are removed before it returns, so a second raid at the same
  // place begins afresh.
  const auto raid = [&](const Unit& place) {
    const Vector2D camp = EastOf(place.Place(), 60);
    const Unit& troop = *battle.Place({rival.commander.id, Kind::RIFLEMEN, camp, 200});
    Unit& raiders = *battle.Place({RAIDERS, Kind::STUART, EastOf(camp, 30), 5});
    EXPECT_TRUE(PassUntil([&] { return troop.Count() < 200; }));
    Beat(raiders, nullptr);
    Pass(1);
    return Heard(rival);
  };
  const Unit &village = FindUnit(VILLAGERS, Kind::VILLAGE), &mine = FindUnit(VILLAGERS, Kind::RESOURCE_DISTRICT);
  const auto alarmAt = [](const Unit& place) {
    return testing::Contains(AllOf(HasSubstr("PUSH_TROOPS_ATTACKED"), HasSubstr(place.seen.name.Stored())));
  };
  EXPECT_THAT(raid(village), alarmAt(village));
  // The same place raises no second alarm, while another one does and is named in the push.
  EXPECT_THAT(raid(village), ElementsAre());
  EXPECT_THAT(raid(mine), alarmAt(mine));
}

TEST_F(EndingTest, WhoStormsAVillageIsToldWhenACommanderAttacksHim) {
  const Unit& village = FindUnit(VILLAGERS, Kind::VILLAGE);
  const Vector2D place{village.Place().x + 60, village.Place().y};
  Unit& troop = *battle.Place({rival.commander.id, Kind::RIFLEMEN, place, 200});
  // Losses while he storms the village are his own doing and stay silent, even with enemy riflemen
  // nearby. The alarm comes only once another commander's tanks join in.
  GiveOrder(troop, {.eventType = ExecuteListBean::Attack, .targetId = village.Id()});
  Put(Kind::RIFLEMEN, {place.x, place.y + 30}, Side::Enemy, 100);
  ASSERT_TRUE(PassUntil([&] { return troop.Count() < 200; }));
  EXPECT_THAT(Heard(rival), ElementsAre());
  Put(Kind::STUART, {place.x + 30, place.y}, Side::Own, 60);
  Pass(10);
  EXPECT_THAT(Heard(rival), testing::Contains(HasSubstr("PUSH_TROOPS_ATTACKED")));
}

TEST_F(EndingTest, WhoCannotShootAtTheAircraftThatAttackHimIsToldWhatDoes) {
  const auto bomb = [&] {
    Unit& victim = *battle.Place({rival.commander.id, Kind::STUART, At(30), 20});
    Put(Kind::MITCHELL, At(0));
    EXPECT_TRUE(PassUntil([&] { return victim.Count() < 20; }));
    Pass(5);
    return Heard(rival);
  };
  // With an anti-aircraft gun at hand he needs no advice. When the stage is cleared, the push
  // names that same gun, and the next raid doesn't repeat it.
  battle.Place({rival.commander.id, Kind::BOFORS, At(60), 1});
  EXPECT_THAT(bomb(), testing::Not(testing::Contains(HasSubstr("PUSH_AIR_ATTACK"))));
  ClearStage(battle);
  Pass(1);
  Heard(rival);
  EXPECT_THAT(bomb(), testing::Contains(AllOf(HasSubstr("PUSH_AIR_ATTACK"), HasSubstr("UNIT_BOFORS"))));
  EXPECT_THAT(bomb(), testing::Not(testing::Contains(HasSubstr("PUSH_AIR_ATTACK"))));
  Put(Kind::STUART, At(0));
  Pass(10);
  EXPECT_THAT(Heard(rival), testing::Contains(HasSubstr("PUSH_TROOPS_ATTACKED"))) << "on the ground, too";
}

TEST_F(EndingTest, WhoHasHeardOfAnAirRaidOnHisPlaceHearsOfTheArmyThatFollows) {
  TakeVillage(rival.commander);
  const Unit& village = *CentresOf(rival.commander).back();
  // Attacks with two units for 20 seconds and returns only what was heard in that time, since
  // earlier pushes are dropped first. An air raid must not use up the alarm for the first ground
  // attack, but a ground attack silences the next one.
  const auto attackWith = [&](int32_t kind) {
    Unit& troop = Put(kind, EastOf(village.Place(), 60), Side::Own, 2);
    Heard(rival);
    Pass(20);
    Beat(troop, nullptr);
    return Heard(rival);
  };
  const auto alarm = testing::Contains(HasSubstr("PUSH_UNDER_ATTACK"));
  EXPECT_THAT(attackWith(Kind::MITCHELL), alarm);
  EXPECT_THAT(attackWith(Kind::STUART), alarm);
  EXPECT_THAT(attackWith(Kind::STUART), testing::Not(alarm));
}

TEST_F(EndingTest, ACommandersCityIsNoVillage) {
  TakeVillage(me.commander);
  EXPECT_THAT(Heard(me), ElementsAre());
  HandOver(*rival.commander.Capital(), me.commander.id);
  EXPECT_THAT(Heard(me), ElementsAre(HasSubstr("PUSH_CITY_TAKEN")));
  EXPECT_THAT(Heard(rival), testing::Contains(HasSubstr("PUSH_PLACE_LOST")));
}

TEST_F(EndingTest, TheJournalTellsBothSidesAndKeepsWhatWasRead) {
  // The bar and the braces also appear in the journal's own texts and keys. A name that contains
  // them must reach the line without its bar, or it could be read as part of the format.
  rival.commander.role.name = "Bert|{troop}";
  me.Take<UpdateRoleLog>();
  rival.Take<UpdateRoleLog>();
  Put(Kind::STUART, At(0));
  const MapObjId enemy = battle.Place({rival.commander.id, Kind::RIFLEMEN, At(30), 10})->Id();
  ASSERT_TRUE(PassUntil([&] { return !battle.Find(enemy); }));
  const auto valueOf = [](const Log& log, const char* key) {
    return std::ranges::find(log.paramMap, kxio::Text(key), &LogProperty::key)->value.Stored();
  };
  const Log won = me.Last<UpdateRoleLog>().log, lost = rival.Last<UpdateRoleLog>().log;
  EXPECT_EQ(valueOf(won, "{enemyLost}"), "10");
  EXPECT_EQ(valueOf(lost, "{lost}"), "10");
  EXPECT_THAT(valueOf(won, "{opponent}"), testing::Not(HasSubstr("|")));

  // Each round writes about a village won and lost, more lines in all than the journal keeps. With
  // the newest deleted, 99 are left.
  for (int capture = 0; capture < 60; ++capture) {
    TakeVillage(rival.commander);
    HandOver(*CentresOf(rival.commander).back(), VILLAGERS);
  }
  const int32_t newest = rival.Last<UpdateRoleLog>().log.id;
  // The line before the newest is marked as read. Once the newest is deleted it comes first, and
  // it must still be marked when the whole journal is sent on entering again.
  rival.Send<ReadRoleLog>({.id = newest - 1});
  rival.Send<DelRoleLogReq>({{newest}});
  const auto logs = rival
                        .Ask<kx::ls::protocol::role::EnterBattleFromLobbyReq, SynRoleLog>(
                            {.roleId = rival.commander.id, .id = battle.id})
                        .logListMap.At(1)
                        .logs;
  EXPECT_EQ(logs.Size(), 99);
  EXPECT_TRUE(logs[0].isRead && !logs[1].isRead);

  // Clients put the last value in place of a line that goes on after the word for a city.
  rival.Take<UpdateRoleLog>();
  Unit& city = *rival.commander.Capital();
  const std::string name = city.seen.name.Stored();
  Beat(city, &Put(Kind::STUART, At(0)));
  EXPECT_THAT(rival.Take<UpdateRoleLog>().front().log.title.Stored(), HasSubstr(name));
}

TEST_F(EndingTest, ABetterRankNeverEarnsLess) {
  for (const int32_t battlefield : {GANNET_STRAIT, SORREL_PLAIN, THREE_RIVERS}) {
    SCOPED_TRACE(battlefield);
    const Duel duel = DuelOn(battlefield);
    // Asks for the earnings at any rank, whatever rank he really has, so that neighbouring ranks
    // from 1 to 8 compare on equal deeds.
    const auto experience = [&](int32_t rank) { return EarningsOf(duel.first.commander, rank).experience.Total(); };
    for (int32_t rank = 1; rank < 8; ++rank) EXPECT_GE(experience(rank), experience(rank + 1)) << "rank " << rank;
  }
}

}  // namespace
}  // namespace server
