// What a role's profile tells of all its battles together.

#include "config/battlefield.hpp"
#include "config/tech.hpp"
#include "protocol/ls/battlefield.hpp"
#include "server/battle/ending/ending.hpp"
#include "server/battle/occasions.hpp"
#include "server/lobby/alliances/alliances.hpp"
#include "server/lobby/battles.hpp"
#include "server/lobby/deeds.hpp"
#include "server/lobby/occasions.hpp"
#include "server/saved.hpp"

namespace server {

// Keeps two small tallies on each role and fills the battle figures of its profile when that is
// asked for. Polls add to the time played, and the end of a battle adds to the lesser victories.
// The profile reads both together with the deeds that are counted elsewhere, and takes the lesser
// victories off the wins to get the championships. Computer commanders get figures worked out from
// their score, which replace the counted ones.
struct TimePlayed {
  int64_t total = 0;  ///< milliseconds
  int64_t lastPoll = 0;
};

/// Victories of a role over single commanders in which another one came first.
struct LesserVictories {
  int32_t count = 0;
};

namespace {

using kx::lobby::protocol::role::DataInfoBean;
using kx::ls::protocol::battlefield::Reward;

/// The time between two polls counts, unless the client was away.
void CountTimePlayed(Session& session, LobbySynPoolRep::Data&) {
  // The time of this poll is stored even when the gap isn't counted, so the next gap starts here.
  // Polls at 0 s, 30 s and 10 min add 30 s and then nothing. On a role's first poll the gap
  // reaches back to 0 and is far too long to count.
  constexpr int64_t LONGEST_GAP = 2 * MINUTE;
  TimePlayed& time = session.role.State<TimePlayed>();
  const int64_t now = session.world.clock.Now(), gap = now - std::exchange(time.lastPoll, now);
  if (gap > 0 && gap <= LONGEST_GAP) time.total += gap;
}

void CountLesserVictories(Battle& battle) {
  // AddServiceRecord adds up victories only on battlefields that aren't for alliances, and takes
  // this count off that sum. Both sides must leave out the same battles.
  if (IsForAlliances(battle.rules)) return;
  for (auto& [id, commander] : battle.commanders) {
    if (commander.rank != 1 && HasWon(commander)) ++commander.role.State<LesserVictories>().count;
  }
}

/// Nobody has counted what computer commanders did for their score, so it is told as it may have been.
void InventServiceRecord(const Role& computer, DataInfoBean& figures) {
  constexpr int32_t SCORE_PER_BATTLE = 90, TIME_PER_BATTLE = 2700, KILLS_PER_BATTLE = 850;
  // Taken from the id, so that a commander shows the same habit each time. With a score of 1800
  // and a habit of 2 there are 20 battles, 5 victories and 2 championships.
  const auto habit = static_cast<int32_t>(computer.id % 7);
  const int32_t battles = computer.battleScore / SCORE_PER_BATTLE;
  figures.joinBattleCount = battles;
  figures.winCount = battles * (3 + habit) / 20;
  figures.privateBattleChampionCnt = figures.winCount / 2;
  figures.gameTime = int64_t{battles} * TIME_PER_BATTLE;
  figures.killCount = battles * KILLS_PER_BATTLE;
  figures.deadCount = figures.killCount * 5 / (6 + habit);
  figures.totalSccre = battles * (300 + habit * 40);
  // The grades must add up to the battles. Of 20 battles with 2 championships, 18 are left: A gets
  // 6, B 4, C 2, and D the remaining 6.
  int32_t left = battles - figures.privateBattleChampionCnt;
  figures.assessMap.Set(Reward::S, figures.privateBattleChampionCnt);
  for (const int32_t grade : {Reward::A, Reward::B, Reward::C}) {
    const int32_t share = left / 3;
    figures.assessMap.Set(grade, share);
    left -= share;
  }
  figures.assessMap.Set(Reward::D, left);
}

void AddServiceRecord(Session& session, const Role& role, LobbyRoleInfoRep::Data& profile) {
  const auto count = [&](Deed deed, int32_t subject = 0) {
    // Deeds are counted in 64 bits and the profile has 32, so larger counts stop at the maximum.
    return static_cast<int32_t>(std::min<int64_t>(CountOf(role, deed, subject), INT32_MAX));
  };
  auto& figures = profile.dataStatistics;
  figures.gameTime = role.State<TimePlayed>().total / 1000;
  figures.score = role.battleScore;
  figures.killCount = count(Deed::KillArmy);
  figures.deadCount = count(Deed::LostArmy);
  figures.winCount = count(Deed::WinBattleTimes);
  figures.joinBattleCount = count(Deed::JoinBattleTimes);
  for (const auto& [id, battlefield] : session.world.tables.GetConfig<kx::path::TBattlefieldLegacy>().battlefieldMap) {
    if (!IsForAlliances(battlefield)) figures.privateBattleChampionCnt += count(Deed::WinBattleTimes, id);
  }
  figures.privateBattleChampionCnt -= role.State<LesserVictories>().count;

  // This comes last because it overwrites what was counted above. The score stays, since the
  // invented figures rest on it.
  if (IsComputer(role.id)) InventServiceRecord(role, figures);

  profile.policyInfo.learnedPolicyNum = count(Deed::LearnPolicy);
  for (const auto& policy : session.world.tables.GetConfig<kx::path::TPolicyInfo>()) {
    if (const int32_t uses = count(Deed::UsePolicy, policy.id)) profile.policyInfo.policyUseNum.Set(policy.id, uses);
  }
}

const Feature serviceRecord = {
    Saved<TimePlayed>("timePlayed"),        Saved<LesserVictories>("lesserVictories"), When(Polled, CountTimePlayed),
    When(BattleEnds, CountLesserVictories), When(ProfileAsked, AddServiceRecord),
};

}  // namespace
}  // namespace server
