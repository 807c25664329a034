#pragma once

#include "server/battle/commander.hpp"

/// The vote on victory. Among single commanders it opens by itself when its time has come, and is on whoever leads;
/// between alliances the leader has to declare. Each territory is a voice of its holder. Once enough of them approve,
/// the battle ends after a last few minutes.
namespace server {

enum class Ballot : int32_t { None, Approve, Oppose };

bool MayDeclare(const Commander& commander);
/// Opens the vote, with his own approval. Refuses unless `MayDeclare`.
void Declare(Commander& commander);

/// Milliseconds until the battle's end, which a vote that has passed brings near; 0 where there is none in sight.
int64_t TimeToEnd(const Battle& battle);
/// Whether votes are taken now.
bool IsVoteOpen(const Battle& battle);
/// Who wins if it passes; null while none was opened.
Commander* CandidateOf(Battle& battle);
int32_t VoicesOf(const Commander& commander);
/// A ballot is for or against one candidate: it rests while another leads.
Ballot BallotOf(const Commander& commander);
/// He may change his mind until it has passed. Refuses unless `IsVoteOpen`, and who holds no land.
void CastVote(Commander& commander, Ballot ballot);

}  // namespace server
