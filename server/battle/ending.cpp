// How a battle ends, and what it brings those who took part.

#include "protocol/lobby/battle.hpp"
#include "protocol/ls/battlefield.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/occasions.hpp"
#include "server/handlers.hpp"
#include "server/lobby/goods.hpp"
#include "server/lobby/occasions.hpp"

namespace server {
namespace {

using namespace kx::lobby::protocol::battle;
using kx::ls::protocol::battlefield::NotifyBattlefieldClose;
using kx::ls::protocol::battlefield::Reward;

// The first gets 2000, the third 666. A rank still at 0 counts as 1, which avoids a division by
// zero.
int32_t MoneyOf(const Commander& commander) { return 2000 / std::max(1, commander.rank); }
/// Toward the honours that the larger battlefields ask for.
int32_t ScoreOf(const Commander& commander) { return 200 / std::max(1, commander.rank); }

/// The battle and the lobby tell the same in two records.
template <class Result>
Result Describe(const Commander& commander) {
  constexpr int32_t CHAMPION = 1, DEFEAT = 3;
  const Battle& battle = commander.battle;
  const int32_t rank = commander.rank;
  Result result{.id = battle.id, .originalType = battle.prototype, .progress = 1, .closeCauseId = "1", .level = 1};
  // The battle's clock runs in milliseconds, the record wants seconds.
  result.duration = static_cast<int32_t>(battle.Elapsed() / 1000);
  result.kill = commander.kills;
  result.lost = commander.losses;
  result.personalRank = rank;
  result.privateScore = ScoreOf(commander);
  result.result = rank == 1 ? CHAMPION : DEFEAT;
  // The grade has three steps though the result has two: the second gets an A and yet a defeat,
  // and from the third on it is a B.
  result.reward.grade = rank == 1 ? Reward::S : rank == 2 ? Reward::A : Reward::B;
  // Computed by the same function that Collect pays with, so what is told and what is granted
  // agree. Change the sum in MoneyOf, not here.
  result.reward.goods = {{Good::Money, MoneyOf(commander)}};
  result.privateIncome.money.rankIncome = result.privateIncome.money.totalIncome = MoneyOf(commander);
  return result;
}

/// The role's part in a battle that is over.
Commander& FindVeteran(Session& session, int32_t battleId) {
  Battle* battle = session.world.FindBattle(battleId);
  // An unknown battle, one still running and one the role had no part in all end in the same
  // refusal.
  Commander* commander = battle && battle->IsOver() ? battle->FindCommander(session.role.id) : nullptr;
  if (!commander) throw Refusal(NoBattle);
  return *commander;
}

LobbyBattlefieldHistoryRes::Data ListEnded(Session& session, const LobbyBattlefieldHistoryReq::Data&) {
  LobbyBattlefieldHistoryRes::Data reply;
  for (const auto& [id, battle] : session.world.battles) {
    const Commander* commander = battle->IsOver() ? battle->FindCommander(session.role.id) : nullptr;
    if (!commander) continue;
    // The flag is true when nothing waits to be collected, which also holds for those who gave up.
    // TellEnd fills its state in the same way.
    reply.battlefields.Add({id, battle->prototype, static_cast<int32_t>(battle->endTime / 1000), !commander->hasReward,
                            BattlefieldHistoryCard::End});
  }
  return reply;
}

LobbyBattlefieldHistoryDetailRes::Data TellEnd(Session& session, const LobbyBattlefieldHistoryDetailReq::Data& ask) {
  const Commander& commander = FindVeteran(session, ask.id);
  auto result = Describe<LobbyBattlefieldHistoryDetailRes::Data>(commander);
  result.reward.state = !commander.hasReward;
  return result;
}

LobbyCollectBattlefiledRewardRes::Data Collect(Session& session, const LobbyCollectBattlefiledRewardReq::Data& ask) {
  Commander& commander = FindVeteran(session, ask.instanceId);
  // A second request finds the flag cleared and is refused, so a battle pays once.
  if (!commander.hasReward) throw Refusal(NoBattle);
  Grant(session.world, session.role, {{Good::Money, MoneyOf(commander)}});
  // Adds no more than still fits: at a score of 2,147,483,600 there is room for 47, so 47 of 200
  // are added and the sum can't overflow.
  session.role.battleScore += std::min(ScoreOf(commander), INT32_MAX - session.role.battleScore);
  // Cleared after the grant, so that a grant that throws leaves the reward to be collected later.
  commander.hasReward = false;
  return {};
}

bool HasRewardOfBattle(Session& session) {
  return std::ranges::any_of(session.world.battles, [&](const auto& entry) {
    const Commander* commander = entry.second->IsOver() ? entry.second->FindCommander(session.role.id) : nullptr;
    return commander && commander->hasReward;
  });
}

const Feature ending = {
    RedPoint(RemindKey::BattleHistory, HasRewardOfBattle),
    On<LobbyBattlefieldHistoryReq, LobbyBattlefieldHistoryRes>(ListEnded),
    On<LobbyBattlefieldHistoryDetailReq, LobbyBattlefieldHistoryDetailRes>(TellEnd),
    On<LobbyCollectBattlefiledRewardReq, LobbyCollectBattlefiledRewardRes>(Collect),
};

}  // namespace

void Battle::End() {
  endTime = world.clock.Now();
  // Who has most left on the map comes first.
  std::map<int64_t, int64_t> strength;
  // Owners who aren't commanders get a sum here, too, but ranks are counted among commanders
  // alone.
  ForEachUnit([&](const Unit& unit) { strength[unit.OwnerId()] += unit.Strength(); });
  for (const auto& [role, commander] : commanders) {
    // Below the 0 of a commander who has lost everything, so whoever gave up comes after those who
    // stayed, whatever units he still has.
    if (commander.hasGivenUp) strength[role] = -1;
  }
  for (auto& [role, commander] : commanders) {
    commander.hasReward = !commander.hasGivenUp;
    commander.rank = 1;
    // The rank is 1 plus the number of stronger rivals, so equals share a place: strengths of 50,
    // 50 and 20 give ranks 1, 1 and 3. A commander without units has no entry yet; the lookup adds
    // one with 0.
    for (const auto& [other, rival] : commanders) commander.rank += strength[other] > strength[role];
    // Follows the ranking, because grade, money and score in the record are all worked out from
    // the rank.
    commander.Send<NotifyBattlefieldClose>(Describe<NotifyBattlefieldClose::Data>(commander));
  }
  // Raised after the loop, when every commander has his rank and his reward flag.
  BattleEnds(*this);
}

}  // namespace server
