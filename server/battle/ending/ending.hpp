#pragma once

#include "protocol/lobby/battle.hpp"
#include "server/battle/battle.hpp"

/// How a battle ends, and what is kept of it for each who took part.
namespace server {

/// The rows of "tbattlefield_end_description".
enum class EndCause : int32_t { Time = 1, Points = 2, Vote = 3, Citadel = 4, Empty = 5, Training = 10 };

/// What results are refused with. The texts stand in assets/texts/battle_result.txt.
enum EndingCode : int32_t {
  RewardCollected = 1450,
  NoReward = 1451,
  TooEarlyToVote = 1452,
  NotLeading = 1453,
  DeclaredAlready = 1454,
  NoVoteOpen = 1455,
  NoVoice = 1456,
  CandidateChanged = 1457,
};

/// Of a commander, from the end on: the map isn't kept.
struct BattleReport {
  static constexpr int32_t CHAMPION = 1, WIN = 2, DEFEAT = 3;

  kx::lobby::protocol::battle::LobbyBattlefieldHistoryDetailRes::Data told;
};

/// Ranks everybody, the winner first, and tells them. Where alliances race, his comes first among them. Nothing happens
/// to a battle that is over.
void EndBattle(Battle& battle, EndCause cause, Commander* winner);
/// Whether his report says so: it isn't only for who came first.
bool HasWon(const Commander& commander);

}  // namespace server
