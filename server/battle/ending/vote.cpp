/*
 * Runs the vote that can end a battle early, from the moment it falls due to the end of the last
 * minutes. The state is a `VictoryVote` kept with the battle, and `FollowVote` moves it on each
 * second: due, opened, passed, ended. Clients act on it through `Declare` and `CastVote`, and both
 * of these count the voices at once. The candidate is worked out afresh by `CandidateOf`, and each
 * ballot remembers the party it was cast on, so a change of leader sets ballots aside without
 * deleting them.
 */
#include "server/battle/ending/vote.hpp"

#include "config/battlefield.hpp"
#include "protocol/ls/battlefield.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/ending/ending.hpp"
#include "server/battle/ending/rewards.hpp"
#include "server/battle/logs/notices.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/standing/ranks.hpp"
#include "server/handlers.hpp"
#include "server/saved.hpp"
#include "server/words.hpp"

namespace server {

/// Voices.
struct VoteCount {
  // `all` includes the voices of those who haven't voted, so `yes` and `no` together may be fewer.
  int32_t all = 0, yes = 0, no = 0;
};

// `candidate` is the value of `PartyOfCandidate` when the ballot was cast; `BallotOf` compares it
// with the present one.
struct CastBallot {
  int32_t ballot = 0;
  int64_t candidate = 0;  ///< an alliance, or a role without one
};

/// Of a battle.
struct VictoryVote {
  bool isDue = false;  ///< and the commanders were told
  bool isOpened = false;
  int64_t candidate = 0;                   ///< a role; 0 for whoever leads
  int64_t toldCandidate = 0;               ///< as in a ballot: who may declare or is voted on, as the commanders know
  kxio::Map<int64_t, CastBallot> ballots;  ///< by role
  bool hasPassed = false;
  VoteCount decidingCount;
  int64_t end = 0;  ///< on the battle's clock, once it has passed
};

namespace {

using namespace kx::ls::protocol::battlefield;

// What `NotifyCanDeclareWin` and `CheckMyVoteBoxStateRep` say.
constexpr int32_t NO_VOTE = 0, MAY_DECLARE = 1, MAY_VOTE = 2, HAS_VOTED = 3;
constexpr int32_t STANDING_CHANGED = 3;  // the notice alone: the vote's button goes, and clients ask for the ranks

bool HasVote(const Battle& battle) { return battle.setup.voteNeedPercent > 0; }
bool NeedsDeclaration(const Battle& battle) { return battle.setup.voteType == 1; }

int64_t TimeUntilVote(const Battle& battle) {
  // Never below 0, which `IsVoteDue` takes for the time having come. With a `canVoteTime` of 30,
  // it is 0 from the thirtieth minute on.
  return std::max<int64_t>(0, battle.setup.canVoteTime * MINUTE - battle.Elapsed());
}

/// Others have given up, and there is no reason to wait.
bool AreFewLeft(const Battle& battle) {
  const auto left =
      std::ranges::count_if(battle.commanders, [](const auto& entry) { return !entry.second.hasGivenUp; });
  // Somebody must have given up, so a battle that merely began small doesn't qualify. With a limit
  // of 2, five commanders of whom three gave up are few; two who both fight on are not. `atoi`
  // makes 0 of text without a number.
  return left < std::ssize(battle.commanders) && left <= std::atoi(battle.setup.canVoteCauseNoPeople.Stored().c_str());
}

bool IsVoteDue(const Battle& battle) {
  return HasVote(battle) && !battle.IsOver() && (TimeUntilVote(battle) == 0 || AreFewLeft(battle));
}

VoteCount CountVoices(const Battle& battle) {
  // Once the vote has passed its count stands still, though land goes on changing hands.
  if (const auto& vote = battle.State<VictoryVote>(); vote.hasPassed) return vote.decidingCount;
  VoteCount count;
  for (const auto& [role, commander] : battle.commanders) {
    // Voices are those of this moment and not of when the ballot was cast: who loses land after
    // voting loses weight.
    const int32_t voices = VoicesOf(commander);
    count.all += voices;
    if (BallotOf(commander) == Ballot::Approve) count.yes += voices;
    if (BallotOf(commander) == Ballot::Oppose) count.no += voices;
  }
  return count;
}

/// 0 while there is none.
int64_t PartyOfCandidate(Battle& battle) {
  const Commander* candidate = CandidateOf(battle);
  if (!candidate) return 0;
  const Alliance* alliance = GangOf(*candidate);
  return alliance ? alliance->id : candidate->id;
}

kxio::Text NameOfCandidate(Battle& battle) {
  // Outside alliance battles there must be a candidate, or null is dereferenced. Call it only once
  // the vote is opened.
  return NameOfParty(battle, IsForAlliances(battle.rules) ? PartyOfCandidate(battle) : CandidateOf(battle)->id);
}

/// That of the candidate, or before there is one the leading alliance. May be null.
const Alliance* FirstGangOf(Battle& battle) {
  if (const Commander* candidate = CandidateOf(battle)) return GangOf(*candidate);
  const std::vector<Alliance*> ranked = GangsIn(battle);
  return ranked.empty() ? nullptr : ranked.front();
}

void TellOfVote(Battle& battle, int32_t news) {
  const Alliance* first = FirstGangOf(battle);
  for (const auto& [role, commander] : battle.commanders)
    commander.Send<NotifyCanDeclareWin>({news, first ? first->id : 0});
}

void OpenVote(Battle& battle) {
  // Has to come first: until it is set `CandidateOf` returns null, which would leave no party to
  // note and no leader to name.
  battle.State<VictoryVote>().isOpened = true;
  battle.State<VictoryVote>().toldCandidate = PartyOfCandidate(battle);
  TellOfVote(battle, MAY_VOTE);
  const kxio::Text leader = NameOfCandidate(battle);
  for (auto& [role, commander] : battle.commanders) {
    if (!commander.hasGivenUp) Notify(&commander, PushMsgType::BattleClose, Words("PUSH_VOTE_OPENED", leader));
  }
}

/// Only the leading alliance may declare, and others may take the lead before it does.
void FollowLeader(Battle& battle) {
  const Alliance* first = FirstGangOf(battle);
  const int64_t party = first ? first->id : 0;
  // The exchange stores the new party and gives back the old one, so a notice goes out only on a
  // change. Before any alliance leads both are 0, and nobody is told.
  if (std::exchange(battle.State<VictoryVote>().toldCandidate, party) != party) TellOfVote(battle, MAY_DECLARE);
}

/// Another leads now. Calls those who have not voted on him.
void FollowCandidate(Battle& battle) {
  const int64_t party = PartyOfCandidate(battle);
  if (std::exchange(battle.State<VictoryVote>().toldCandidate, party) == party) return;
  const Alliance* first = FirstGangOf(battle);
  for (const auto& [role, commander] : battle.commanders) {
    // Ballots on the former leader already read as None here, so their voters are called again.
    // Who voted on this party when it led before has his ballot back and is left alone.
    if (BallotOf(commander) == Ballot::None) commander.Send<NotifyCanDeclareWin>({MAY_VOTE, first ? first->id : 0});
  }
}

void DecideVote(Battle& battle) {
  const VoteCount count = CountVoices(battle);
  // Multiplied out, so that no fraction is lost to division: at 60 percent of 10 voices, 5 fail
  // and 6 pass. The test for 0 is needed because with no voices at all 0 < 0 is false and the vote
  // would pass.
  if (count.yes == 0 || count.yes * 100 < count.all * battle.setup.voteNeedPercent) return;
  VictoryVote& vote = battle.State<VictoryVote>();
  // Names the winner, so that a vote which opened by itself no longer follows whoever leads.
  vote.candidate = CandidateOf(battle)->id;
  vote.decidingCount = count;
  vote.end = battle.Elapsed() + battle.setup.voteExtendMinutes * MINUTE;
  vote.hasPassed = true;
  TellOfVote(battle, STANDING_CHANGED);
  const kxio::Text winner = NameOfCandidate(battle);
  for (auto& [role, commander] : battle.commanders) {
    Notify(&commander, PushMsgType::BattleClose, Words("PUSH_VOTE_PASSED", winner, battle.setup.voteExtendMinutes));
  }
}

void FollowVote(Battle& battle) {
  VictoryVote& vote = battle.State<VictoryVote>();
  // `isDue` stays set from here on, even if the conditions for it cease.
  if (!vote.isDue && IsVoteDue(battle)) {
    vote.isDue = true;
    // The vote may be open already, as `Declare` checks the time itself and needn't wait for this
    // pass.
    if (!vote.isOpened && !NeedsDeclaration(battle)) OpenVote(battle);
  }
  // Reached only where a declaration is needed, as other votes have just been opened above.
  if (vote.isDue && !vote.isOpened) FollowLeader(battle);
  if (IsVoteOpen(battle)) {
    FollowCandidate(battle);
    DecideVote(battle);  // land changes hands
  }
  // Looked at after the decision, so with no extra minutes the battle ends in the same pass. The
  // candidate is asked for again, since he may have given up meanwhile.
  if (vote.hasPassed && battle.Elapsed() >= vote.end) EndBattle(battle, EndCause::Vote, CandidateOf(battle));
}

kxio::Map<int32_t, int32_t> BallotsByTerritory(const Battle& battle) {
  kxio::Map<int32_t, int32_t> ballots;
  for (const auto& [role, commander] : battle.commanders) {
    if (BallotOf(commander) == Ballot::None || commander.hasGivenUp) continue;
    for (const Unit* centre : CentresOf(commander)) {
      // Centres without a territory have no place on the map. A resting ballot counts as None, so
      // its land isn't marked either.
      if (centre->territory != 0) ballots.Set(centre->territory, static_cast<int32_t>(BallotOf(commander)));
    }
  }
  return ballots;
}

DeclareWinInfoRep::Data DescribeVote(Commander& commander, const DeclareWinInfoReq::Data&) {
  constexpr int64_t ASK_AGAIN = 10 * SECOND;
  const Battle& battle = commander.battle;
  const VictoryVote& vote = battle.State<VictoryVote>();
  const VoteCount count = CountVoices(battle);
  // A vote that opens by itself does so within the next second.
  const int64_t untilVote =
      vote.isDue ? 0 : std::max(SECOND, HasVote(battle) ? TimeUntilVote(battle) : battle.LeftTime());
  // Where the battle has no vote, the remaining time is that of the battle itself and the
  // percentage needed is shown as 100.
  DeclareWinInfoRep::Data reply{.canDeclareTimeRemain = untilVote,
                                .voteState = vote.isOpened,
                                .totalVoterCnt = count.all,
                                .yesVoterCnt = count.yes,
                                .noVoterCnt = count.no,
                                .myVoterCnt = VoicesOf(commander),
                                .selfVoteState = static_cast<int32_t>(BallotOf(commander)),
                                .nextRefreshTime = IsVoteOpen(battle) ? ASK_AGAIN : 0,
                                .layoutMap = BallotsByTerritory(battle),
                                .winNeedPercent = HasVote(battle) ? battle.setup.voteNeedPercent : 100,
                                .battleTime = TimeToEnd(battle),
                                .voteExtendTime = battle.setup.voteExtendMinutes * MINUTE,
                                .selfRank = RankOf(commander),
                                .selfGangRank = RankOfGang(commander.battle, GangIdOf(battle, commander.id)),
                                .selfCityCnt = static_cast<int32_t>(CitiesOf(commander).size()),
                                .voteType = battle.setup.voteType,
                                .score = WinPointsOf(commander),
                                .canVoteByLessPeople = AreFewLeft(battle)};
  if (const Alliance* first = FirstGangOf(commander.battle)) {
    reply.firstGangId = first->id;
    reply.firstGangName = first->name;
    reply.firstGangFlag = FlagOf(battle.world, *first);
  }
  return reply;
}

CheckMyVoteBoxStateRep::Data DescribeVoteBox(Commander& commander, const CheckMyVoteBoxStateReq::Data&) {
  // Before the opening the box can only offer a declaration. After the vote has passed, or the
  // battle has ended, it shows nothing.
  if (!commander.battle.State<VictoryVote>().isOpened) return {MayDeclare(commander) ? MAY_DECLARE : NO_VOTE};
  if (!IsVoteOpen(commander.battle)) return {NO_VOTE};
  return {BallotOf(commander) == Ballot::None ? MAY_VOTE : HAS_VOTED};
}

Code CheckDeclaration(const Commander& commander) {
  if (commander.battle.State<VictoryVote>().isOpened) return Code(DeclaredAlready);
  // Asks for the conditions themselves and not `isDue`, which may lag behind by up to one pass of
  // `FollowVote`.
  if (!IsVoteDue(commander.battle)) return Code(TooEarlyToVote);
  const Commander* first = FirstInRace(commander.battle);
  // Any member of the leading alliance may declare, not just its foremost commander. The first
  // `GangOf` test keeps two commanders without an alliance from passing as allies because both
  // give null.
  const bool leads = first == &commander || (GangOf(commander) && GangOf(commander) == GangOf(*first));
  return leads && !commander.hasGivenUp ? Success : Code(NotLeading);
}

DeclareWinRep::Data TakeDeclaration(Commander& commander, const DeclareWinReq::Data&) {
  Declare(commander);
  return {};
}

/// Who voted before he could hear of a new leader meant the former one.
DeclareWinVoteRep::Data TakeVote(Commander& commander, const DeclareWinVoteReq::Data& ask) {
  const Alliance* first = FirstGangOf(commander.battle);
  // The client sends the alliance it was shown, or 0 without one. Compared only while the vote is
  // open, so that a closed one is refused by `CastVote` with its own reason.
  if (IsVoteOpen(commander.battle) && ask.voteGangId != (first ? first->id : 0)) throw Refusal(CandidateChanged);
  CastVote(commander, static_cast<Ballot>(ask.voteType));
  return {};
}

const Feature victoryVote = {
    Saved<VictoryVote>("victoryVote"),
    When(SecondPasses, FollowVote),
    On<DeclareWinInfoReq, DeclareWinInfoRep>(DescribeVote),
    On<CheckMyVoteBoxStateReq, CheckMyVoteBoxStateRep>(DescribeVoteBox),
    On<DeclareWinReq, DeclareWinRep>(TakeDeclaration),
    On<DeclareWinVoteReq, DeclareWinVoteRep>(TakeVote),
};

}  // namespace

bool MayDeclare(const Commander& commander) { return CheckDeclaration(commander) == Success; }

void Declare(Commander& commander) {
  if (const Code code = CheckDeclaration(commander)) throw Refusal(code);
  VictoryVote& vote = commander.battle.State<VictoryVote>();
  vote.candidate = commander.id;
  // `CandidateOf` would otherwise pick the speaker of the alliance that `FollowLeader` noted last,
  // instead of the one declaring. `OpenVote` fills it in again.
  vote.toldCandidate = 0;  // another may have led a moment ago
  OpenVote(commander.battle);
  // Must follow `OpenVote`, since before it the candidate's party is 0 and the ballot would not
  // count.
  vote.ballots.Set(commander.id, {static_cast<int32_t>(Ballot::Approve), PartyOfCandidate(commander.battle)});
  // His own voices may be enough: with 6 of 10 and 60 percent needed, it passes at once.
  DecideVote(commander.battle);
}

int64_t TimeToEnd(const Battle& battle) {
  const VictoryVote& vote = battle.State<VictoryVote>();
  if (!vote.hasPassed) return battle.LeftTime();
  const int64_t untilEnd = std::max<int64_t>(0, vote.end - battle.Elapsed());
  // A passed vote can't prolong a battle that has a time limit: with five extra minutes and three
  // left, it is three.
  return battle.rules.timeLimit > 0 ? std::min(untilEnd, battle.LeftTime()) : untilEnd;
}

bool IsVoteOpen(const Battle& battle) {
  const VictoryVote& vote = battle.State<VictoryVote>();
  return vote.isOpened && !vote.hasPassed && !battle.IsOver();
}

Commander* CandidateOf(Battle& battle) {
  const VictoryVote& vote = battle.State<VictoryVote>();
  if (!vote.isOpened || battle.commanders.empty()) return nullptr;
  // In a vote that opened by itself `candidate` is 0 until it passes, and the choice falls to
  // `FirstInRace` below.
  Commander* named = battle.FindCommander(vote.candidate);
  // Where alliances race, it is on the one that has declared, also when its speaker leaves it or gives up.
  if (named && IsForAlliances(battle.rules) && MapObjId::isPlayerGang(vote.toldCandidate))
    named = LeaderIn(battle, vote.toldCandidate);
  // Also covers an alliance without a speaker, or whose speaker has given up: the vote then is on
  // whoever leads the race.
  return named && !named->hasGivenUp ? named : FirstInRace(battle);
}

int32_t VoicesOf(const Commander& commander) {
  // Who has given up has no voice, even for centres that are still his.
  return commander.hasGivenUp ? 0 : static_cast<int32_t>(CentresOf(commander).size());
}

Ballot BallotOf(const Commander& commander) {
  // The entry stays while another leads. An approval of A reads as None under B, and as Approve
  // again once A is back in front.
  const CastBallot* cast = commander.battle.State<VictoryVote>().ballots.Find(commander.id);
  return cast && cast->candidate == PartyOfCandidate(commander.battle) ? static_cast<Ballot>(cast->ballot)
                                                                       : Ballot::None;
}

void CastVote(Commander& commander, Ballot ballot) {
  // The number comes straight from the client through a cast, so anything but the two real answers
  // is turned away here.
  if (ballot != Ballot::Approve && ballot != Ballot::Oppose) throw Refusal(NotPossible);
  if (!IsVoteOpen(commander.battle)) throw Refusal(NoVoteOpen);
  if (VoicesOf(commander) == 0) throw Refusal(NoVoice);
  // Replaces his earlier ballot, if any, and ties the new one to the present candidate.
  commander.battle.State<VictoryVote>().ballots.Set(commander.id,
                                                    {static_cast<int32_t>(ballot), PartyOfCandidate(commander.battle)});
  DecideVote(commander.battle);
}

}  // namespace server
