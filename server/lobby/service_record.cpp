// What a role's profile tells of all its battles together.

#include "config/battlefield.hpp"
#include "config/tech.hpp"
#include "server/lobby/battles.hpp"
#include "server/lobby/deeds.hpp"
#include "server/lobby/occasions.hpp"
#include "server/saved.hpp"

namespace server {

struct TimePlayed {
  int64_t total = 0;  ///< milliseconds
  int64_t lastPoll = 0;
};

namespace {

/// The time between two polls counts, unless the client was away.
void CountTimePlayed(Session& session, LobbySynPoolRep::Data&) {
  constexpr int64_t LONGEST_GAP = 2 * MINUTE;
  TimePlayed& time = session.role.State<TimePlayed>();
  const int64_t now = session.world.clock.Now(), gap = now - std::exchange(time.lastPoll, now);
  if (gap > 0 && gap <= LONGEST_GAP) time.total += gap;
}

void AddServiceRecord(Session& session, const Role& role, LobbyRoleInfoRep::Data& profile) {
  const auto count = [&](Deed deed, int32_t subject = 0) {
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

  profile.policyInfo.learnedPolicyNum = count(Deed::LearnPolicy);
  for (const auto& policy : session.world.tables.GetConfig<kx::path::TPolicyInfo>()) {
    if (const int32_t uses = count(Deed::UsePolicy, policy.id)) profile.policyInfo.policyUseNum.Set(policy.id, uses);
  }
}

const Feature serviceRecord = {
    Saved<TimePlayed>("timePlayed"),
    When(Polled, CountTimePlayed),
    When(ProfileAsked, AddServiceRecord),
};

}  // namespace
}  // namespace server
