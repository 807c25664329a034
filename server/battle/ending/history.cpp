// Battles that are over, as the lobby has them: the history, the rewards that wait, and what they add to a profile.

#include "protocol/ls/battlefield.hpp"
#include "server/battle/ending/ending.hpp"
#include "server/handlers.hpp"
#include "server/lobby/battles.hpp"
#include "server/lobby/goods.hpp"
#include "server/lobby/occasions.hpp"

namespace server {
namespace {

using namespace kx::lobby::protocol::battle;

/// The role's parts in battles that are over.
std::vector<Commander*> VeteransOf(World& world, const Role& role) {
  // Walks the world's battles anew on each call. A battle that still runs, or in which the role
  // has no commander, gives null and is left out. The pointers lead into the battles themselves,
  // so changes made through them last.
  std::vector<Commander*> veterans;
  for (const auto& [id, battle] : world.battles) {
    if (Commander* commander = battle->IsOver() ? battle->FindCommander(role.id) : nullptr)
      veterans.push_back(commander);
  }
  return veterans;
}

// Searches the role's own ended battles alone, so an id that is unknown, still being fought or
// somebody else's is refused in the same way.
Commander& FindVeteran(Session& session, int32_t battleId) {
  for (Commander* veteran : VeteransOf(session.world, session.role)) {
    if (veteran->battle.id == battleId) return *veteran;
  }
  throw Refusal(NoBattle);
}

LobbyBattlefieldHistoryRes::Data ListEnded(Session& session, const LobbyBattlefieldHistoryReq::Data&) {
  LobbyBattlefieldHistoryRes::Data reply;
  for (const Commander* veteran : VeteransOf(session.world, session.role)) {
    const Battle& battle = veteran->battle;
    // The flag is `hasReward` turned round: true means that nothing is left to collect. The time
    // is divided before it is narrowed to 32 bits.
    reply.battlefields.Add({battle.id, battle.prototype, static_cast<int32_t>(battle.endTime / 1000),
                            !veteran->hasReward, BattlefieldHistoryCard::End});
  }
  return reply;
}

LobbyBattlefieldHistoryDetailRes::Data TellEnd(Session& session, const LobbyBattlefieldHistoryDetailReq::Data& ask) {
  const Commander& veteran = FindVeteran(session, ask.id);
  // A copy, since `auto` drops the reference: what is overwritten below changes the reply and not
  // the saved report.
  auto result = veteran.State<BattleReport>().told;
  // A report that was saved in another form has begun anew.
  result.id = veteran.battle.id;
  result.originalType = veteran.battle.prototype;
  // Read from the commander when asked, so that it agrees with `ListEnded` and changes once
  // `Collect` has run.
  result.reward.state = !veteran.hasReward;
  return result;
}

LobbyCollectBattlefiledRewardRes::Data Collect(Session& session, const LobbyCollectBattlefiledRewardReq::Data& ask) {
  Commander& veteran = FindVeteran(session, ask.instanceId);
  // This flag keeps a reward from being paid twice. It is cleared after the payments, so if
  // `Grant` throws, the reward still waits.
  if (!veteran.hasReward) throw Refusal(RewardCollected);
  const auto& told = veteran.State<BattleReport>().told;
  Grant(session.world, session.role, told.reward.goods);
  int32_t& honour = session.role.battleScore;
  // Adds no more than the room left below INT32_MAX, where the sum would overflow. At 2147483600,
  // an income of 100 adds 47.
  honour += std::min(told.privateIncome.battleScore.totalIncome, INT32_MAX - honour);
  veteran.hasReward = false;
  return {};
}

bool HasRewardOfBattle(Session& session) {
  return std::ranges::any_of(VeteransOf(session.world, session.role), &Commander::hasReward);
}

// Works on the role it is given and not on `session.role`; the session lends its world.
void DescribeGrades(Session& session, const Role& role, LobbyRoleInfoRep::Data& profile) {
  for (const Commander* veteran : VeteransOf(session.world, role)) {
    const auto& told = veteran->State<BattleReport>().told;
    profile.dataStatistics.totalSccre += told.privateScore;
    ++profile.dataStatistics.assessMap.GetOrAdd(told.reward.grade);
  }
}

/// The best grade with which the role has passed a battlefield.
void TellGradeReached(Session& session, const BattlefieldLegacy& battlefield, LobbyBattles& offer) {
  // The best one has the highest number; the others follow it from 1 on.
  const auto order = [](int32_t grade) { return grade % kx::ls::protocol::battlefield::Reward::S; };
  for (const Commander* veteran : VeteransOf(session.world, session.role)) {
    const auto& told = veteran->State<BattleReport>().told;
    const int32_t grade = told.reward.grade;
    if (veteran->battle.prototype != battlefield.id || told.result == BattleReport::DEFEAT || grade == 0) continue;
    // A `passStar` of 0 means none found yet. It needs its own test: its order is 0 like that of
    // S, so no grade would come before it.
    if (offer.passStar == 0 || order(grade) < order(offer.passStar)) offer.passStar = grade;
  }
}

const Feature history = {
    RedPoint(RemindKey::BattleHistory, HasRewardOfBattle),
    When(ProfileAsked, DescribeGrades),
    When(BattleOffered, TellGradeReached),
    On<LobbyBattlefieldHistoryReq, LobbyBattlefieldHistoryRes>(ListEnded),
    On<LobbyBattlefieldHistoryDetailReq, LobbyBattlefieldHistoryDetailRes>(TellEnd),
    On<LobbyCollectBattlefiledRewardReq, LobbyCollectBattlefiledRewardRes>(Collect),
};

}  // namespace
}  // namespace server
