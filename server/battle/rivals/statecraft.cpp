// A rival's diplomacy, and his voice in the vote on victory. He goes by the power of armies, and never betrays an ally.

#include "server/battle/alliances/gangs.hpp"
#include "server/battle/diplomacy/treaties.hpp"
#include "server/battle/ending/vote.hpp"
#include "server/battle/rivals/rivals.hpp"
#include "server/battle/rivals/staff.hpp"
#include "server/battle/standing/ranks.hpp"
#include "server/saved.hpp"

namespace server {

/// Of a rival.
struct Forbearance {
  kxio::Map<int64_t, int64_t> ends;  ///< by party, on the battle's clock: until then he seeks no change with it
};

namespace {

constexpr int64_t FORBEARANCE_TIME = 30 * MINUTE;
/// For which the other rivals wait when one has sued a player for peace.
constexpr int64_t TIME_BETWEEN_SUITORS = 5 * MINUTE;
/// Who has so many times another's power, or his points, has nothing to fear from him.
constexpr float SUPERIORITY = 1.5f;

/// With that of his alliance's other members.
int32_t PowerOfSide(const Commander& commander) {
  const Alliance* alliance = GangOf(commander);
  if (!alliance) return PowerOf(commander);
  int32_t power = 0;
  for (const Commander* member : MembersIn(commander.battle, alliance->id)) power += PowerOf(*member);
  return power;
}

bool IsSuperior(const Commander& one, const Commander& other) {
  return PowerOfSide(one) > PowerOfSide(other) * SUPERIORITY;
}

/// Members of his own alliance don't count.
bool HasAlly(const Commander& commander) {
  return std::ranges::any_of(commander.battle.commanders, [&](const auto& entry) {
    const Commander& other = entry.second;
    return PartyOf(commander, other) != PartyOf(other, commander) && AreFriends(other.battle, commander.id, other.id);
  });
}

/// A role speaks for itself, a leader for his alliance. Null for one that has left the battle.
const Commander* SpeakerOf(Battle& battle, int64_t party) {
  return MapObjId::isPlayerGang(party) ? LeaderIn(battle, party) : battle.FindCommander(party);
}

void Forbear(Commander& rival, int64_t other, int64_t time = FORBEARANCE_TIME) {
  int64_t& end = rival.State<Forbearance>().ends.GetOrAdd(other);
  end = std::max(end, rival.battle.Elapsed() + time);
}

void LetOthersWait(const Commander& suitor, const Commander& player) {
  for (auto& [id, other] : suitor.battle.commanders) {
    if (IsRival(other)) Forbear(other, PartyOf(player, other), TIME_BETWEEN_SUITORS);
  }
}

/// Peace with all but the weak. A pact takes peace first, and neither may have another.
bool Consents(const Commander& rival, const Commander& asker, const Overture& offer) {
  if (IsSuperior(rival, asker) && !IsNewcomer(asker)) return false;
  return offer.wanted == Relation::Neutral || (offer.former == Relation::Neutral && !HasAlly(rival) && !HasAlly(asker));
}

void AnswerOffers(Commander& rival) {
  for (const Overture& offer : OverturesIn(rival.battle).Copy()) {
    const Commander* asker = SpeakerOf(rival.battle, offer.from);
    if (!offer.IsOffer() || !asker || SpeakerOf(rival.battle, offer.to) != &rival) continue;
    Attempt([&] { AnswerOffer(rival.battle, offer.from, offer.to, offer.wanted, Consents(rival, *asker, offer)); });
    Forbear(rival, offer.from);
  }
}

/// He sues for peace with a player who is far stronger, and declares war on his nearest weaker neighbour when there is
/// nothing else to take.
void SeekChange(Commander& rival) {
  const Commander* prey = nullptr;
  const auto distance = [&](const Commander* to) { return Distance(to->Capital()->Place(), rival.Capital()->Place()); };
  const auto seek = [&](const Commander& other, Relation::Kind relation) {
    Attempt([&] { SeekRelation(rival.battle, PartyOf(rival, other), PartyOf(other, rival), relation); });
    Forbear(rival, PartyOf(other, rival));
  };
  for (const auto& [id, other] : rival.battle.commanders) {
    if (SpeakerOf(rival.battle, PartyOf(rival, other)) != &rival) continue;
    const int64_t* end = rival.State<Forbearance>().ends.Find(PartyOf(other, rival));
    if (!other.Capital() || IsNewcomer(other) || (end && *end > rival.battle.Elapsed())) continue;
    const Relation::Kind relation = RelationOf(rival.battle, rival.id, id);
    if (relation == Relation::Enemy && !IsRival(other) && IsSuperior(other, rival)) {
      seek(other, Relation::Neutral);
      LetOthersWait(rival, other);
    }
    if (relation != Relation::Neutral || PowerOfSide(other) >= PowerOfSide(rival)) continue;
    if (!prey || distance(&other) < distance(prey)) prey = &other;
  }
  const auto isHis = [&](const Overture& open) {
    return SpeakerOf(rival.battle, open.from) == &rival && !open.IsOffer();
  };
  if (prey && LacksTargets(rival) && std::ranges::none_of(OverturesIn(rival.battle), isHis))
    seek(*prey, Relation::Enemy);
}

/// Whether neither points nor arms can still turn what is left of the battle.
bool HasLostTo(const Commander& rival, const Commander& leader) {
  constexpr int64_t LAST_PART = 10;  // a tenth
  const int64_t whole = rival.battle.rules.timeLimit * MINUTE;
  return whole > 0 && rival.battle.LeftTime() * LAST_PART <= whole &&
         WinPointsOf(leader) > WinPointsOf(rival) * SUPERIORITY && IsSuperior(leader, rival);
}

/// For himself, for an ally, and for a player who has as good as won. Rivals don't settle a battle among themselves
/// over the players' heads.
Ballot BallotFor(const Commander& rival, const Commander& candidate) {
  const bool concedes = !IsRival(candidate) && HasLostTo(rival, candidate);
  return concedes || AreFriends(rival.battle, rival.id, candidate.id) ? Ballot::Approve : Ballot::Oppose;
}

/// All rivals vote together, those who oppose first: an approval that is about to be taken back must not decide.
void Vote(Battle& battle) {
  for (const Ballot ballot : {Ballot::Oppose, Ballot::Approve}) {
    for (auto& [id, voter] : battle.commanders) {
      if (!IsVoteOpen(battle) || !IsRival(voter) || VoicesOf(voter) == 0 || BallotOf(voter) == ballot) continue;
      if (BallotFor(voter, *CandidateOf(battle)) == ballot) CastVote(voter, ballot);
    }
  }
}

const Feature statecraft = {Saved<Forbearance>("forbearance")};

}  // namespace

void ConductAffairs(Commander& rival) {
  AnswerOffers(rival);
  SeekChange(rival);
  if (MayDeclare(rival)) Declare(rival);
  Vote(rival.battle);
}

}  // namespace server
