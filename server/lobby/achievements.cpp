// Achievements follow the role's deeds. Each step is claimed by itself, and the last one brings a medal to wear.

#include "server/lobby/achievements.hpp"

#include "config/battlefield.hpp"
#include "config/kinds.hpp"
#include "config/role.hpp"
#include "server/lobby/battles.hpp"
#include "server/lobby/deeds.hpp"
#include "server/lobby/goods.hpp"
#include "server/lobby/occasions.hpp"
#include "server/saved.hpp"

namespace server {

// Saved with the role. Progress isn't in here: it is worked out from the role's deeds whenever
// somebody asks, so only what the player has claimed and what he wears must be kept.
struct Achievements {
  // The number of the last step claimed. Steps are claimed in order and without gaps, so this plus
  // one is the next to claim.
  kxio::Map<int32_t, int32_t> claimedSteps;  ///< by achievement
  int32_t points = 0;
  // Without duplicates, in the order in which they were put on. The position in the list is the
  // place, so taking one off moves the later ones up.
  kxio::List<int32_t> wornMedals;
};

/// What no achievement brings.
struct AwardedMedals {
  // An entry of its own already means that the medal has been earned; see `WayToMedal`.
  kxio::Map<int32_t, int32_t> counts;  ///< by medal
};

namespace {

using namespace kx::lobby::protocol::role;
using kx::lobby::protocol::common::AchievementState;
using kx::lobby::protocol::common::CategorizedAchievementsSummary;
using kx::path::LobbyAchievement;
using kx::path::LobbyAchievementSteps;

constexpr int32_t OWN_CATEGORY = 1, ALLIANCE_CATEGORY = 2;
constexpr size_t MOST_MEDALS_WORN = 4;

const auto& AllAchievements(const World& world) { return world.tables.GetConfig<kx::path::TLobbyAchievement>(); }

// Callers take null to mean that the table has no such step.
const LobbyAchievementSteps* FindStep(const World& world, int32_t achievement, int32_t step) {
  return world.tables.GetConfig<kx::path::TLobbyAchievementSteps>().Get(achievement, step);
}

/// For the alliance's achievements only the battles of alliances count.
int64_t ProgressTowards(const World& world, const Role& role, const LobbyAchievement& row, Deed target) {
  // The level is read from the role itself, not from the counted deeds.
  if (target == Deed::RoleLevel) return role.level;
  const bool isBattle = target == Deed::FinishBattleTimes || target == Deed::WinBattleTimes;
  if (row.category != ALLIANCE_CATEGORY || !isBattle) return CountOf(role, target);
  // Adds up the counts kept for each battlefield. With 3 and 2 wins on two alliance battlefields
  // and 7 on another, the total is 5, not 12.
  int64_t count = 0;
  for (const auto& [id, battlefield] : world.tables.GetConfig<kx::path::TBattlefieldLegacy>().battlefieldMap) {
    if (IsForAlliances(battlefield)) count += CountOf(role, target, id);
  }
  return count;
}

// Describes the step that the player is working on, which is the first one not yet claimed.
// Nothing is stored, so the answer is right again as soon as a deed is counted or a step is
// claimed.
AchievementState AchievementOf(const World& world, const Role& role, const LobbyAchievement& row) {
  const int32_t claimed = CountIn(role.State<Achievements>().claimedSteps, row.id);
  // With 3 steps of which 1 is claimed, this gives step 2, unfinished. With all 3 claimed,
  // `std::min` holds the step at 3 instead of a fourth that doesn't exist, and the achievement is
  // finished.
  AchievementState state{row.id, claimed >= row.maxSteps, std::min(claimed + 1, row.maxSteps)};
  if (const auto* step = FindStep(world, row.id, state.step)) {
    const int64_t progress = ProgressTowards(world, role, row, static_cast<Deed>(step->target));
    // Capped at the goal: 25 deeds towards a goal of 10 show as 10. The minimum is taken in 64
    // bits, before the cast, so that a large count can't wrap around.
    state.progress = static_cast<int32_t>(std::min<int64_t>(progress, step->Goal()));
  }
  return state;
}

/// Null while no reward waits.
const LobbyAchievementSteps* ReachedStep(const World& world, const AchievementState& state) {
  const auto* step = FindStep(world, state.achievementId, state.step);
  // `isFinished` has to be asked as well. After the last claim the state still names the last
  // step, often with full progress, and its reward could otherwise be claimed again and again.
  return !state.isFinished && step && state.progress >= step->Goal() ? step : nullptr;
}

CategorizedAchievementsSummary SumUpAchievements(const Session& session, int32_t category) {
  CategorizedAchievementsSummary summary{.canReceive = false};
  for (const LobbyAchievement& row : AllAchievements(session.world)) {
    if (row.category != category) continue;
    const AchievementState state = AchievementOf(session.world, session.role, row);
    ++summary.achievementsTotal;
    // The flag adds 1 or 0. Finished means that all steps are claimed; a last step that is reached
    // but unclaimed doesn't count yet.
    summary.finishedAchievementsCount += state.isFinished;
    if (ReachedStep(session.world, state)) summary.canReceive = true;
  }
  return summary;
}

bool HasStepToClaim(Session& session) {
  return SumUpAchievements(session, OWN_CATEGORY).canReceive ||
         SumUpAchievements(session, ALLIANCE_CATEGORY).canReceive;
}

// The list holds only the category asked for, but the summaries cover both.
LobbyAchievementCategorizedRep::Data ListAchievements(Session& session,
                                                      const LobbyAchievementCategorizedReq::Data& ask) {
  kxio::Map<int32_t, AchievementState> states;
  for (const LobbyAchievement& row : AllAchievements(session.world)) {
    if (row.category == ask.category) states.Add(row.id, AchievementOf(session.world, session.role, row));
  }
  return {ask.category, states, SumUpAchievements(session, OWN_CATEGORY), SumUpAchievements(session, ALLIANCE_CATEGORY),
          session.role.State<Achievements>().points};
}

LobbyAchievementReceiveRep::Data ClaimStep(Session& session, const LobbyAchievementReceiveReq::Data& ask) {
  auto& [world, role] = session;
  const LobbyAchievement* row = AllAchievements(world).Get(ask.achievementId);
  // The client names just the achievement, and the step is found here, so each request claims one
  // step and none can be skipped. An unknown achievement gets the same refusal as a step not
  // reached.
  const auto* step = row ? ReachedStep(world, AchievementOf(world, role, *row)) : nullptr;
  if (!step) throw Refusal(StepNotReached);
  Grant(world, role, {{Good::DIAMONDS, step->awardDiamonds}, {Good::EXPERIENCE, step->generalExp}});
  Achievements& achieved = role.State<Achievements>();
  // This is what moves `AchievementOf` on to the next step. Without it the same reward would stay
  // open.
  achieved.claimedSteps.Set(row->id, step->step);
  achieved.points += step->awardAchievementPoints;
  // Worked out anew after the claim, so it describes the next step, which may already be reached.
  // If two steps count the same deed with goals of 10 and 20, then 25 deeds show the second as 20
  // of 20 right after the first is claimed.
  return {AchievementOf(world, role, *row), SumUpAchievements(session, OWN_CATEGORY),
          SumUpAchievements(session, ALLIANCE_CATEGORY), achieved.points};
}

// Medals.

AchievementState WayToMedal(const World& world, const Role& role, int32_t medal) {
  for (const LobbyAchievement& row : AllAchievements(world)) {
    if (row.awardMetalId == medal) return AchievementOf(world, role, row);
  }
  // No achievement leads to this medal, so there are no steps to show, only whether it was ever
  // awarded.
  return {.isFinished = role.State<AwardedMedals>().counts.Contains(medal)};
}

/// How often the role has earned it.
int32_t CountOfMedal(const World& world, const Role& role, int32_t medal) {
  const int32_t awarded = CountIn(role.State<AwardedMedals>().counts, medal);
  // The flag counts as 1 or 0. A medal awarded 3 times gives 3, and one from a finished
  // achievement gives 1 though it has no entry among the awarded.
  return std::max<int32_t>(awarded, WayToMedal(world, role, medal).isFinished);
}

/// By their places, from 1.
kxio::Map<int32_t, int32_t> WornMedals(const Role& role) {
  kxio::Map<int32_t, int32_t> places;
  // `place` is raised before use, so the worn medals 7 and 4 become 1 → 7 and 2 → 4.
  for (int32_t place = 0; const int32_t medal : role.State<Achievements>().wornMedals) places.Add(++place, medal);
  return places;
}

LobbyAchievementMetalInfoRep::Data DescribeMedal(Session& session, const LobbyAchievementMetalInfoReq::Data& ask) {
  return {ask.metalId, WayToMedal(session.world, session.role, ask.metalId),
          session.role.State<Achievements>().wornMedals.Contains(ask.metalId)};
}

LobbyAchievementMetalWearRep::Data WearMedal(Session& session, const LobbyAchievementMetalWearReq::Data& ask) {
  auto& worn = session.role.State<Achievements>().wornMedals;
  if (!ask.isWear) {
    // Taking off needs no checks, and a medal that isn't worn changes nothing.
    worn.RemoveIf([&](int32_t medal) { return medal == ask.wearMetalId; });
    return {};
  }
  // Reaching the goal of the last step isn't enough for an achievement's medal: the step must be
  // claimed too.
  if (!WayToMedal(session.world, session.role, ask.wearMetalId).isFinished) throw Refusal(MedalNotEarned);
  // Asked before the limit, so that a repeated request for a medal already worn succeeds even when
  // all places are taken.
  if (!worn.Contains(ask.wearMetalId)) {
    if (worn.Size() >= MOST_MEDALS_WORN) throw Refusal(TooManyMedals);
    worn.Add(ask.wearMetalId);
  }
  return {ask.wearMetalId};
}

LobbyAchievementFinishedRep::Data ListFinishedAchievements(Session& session, const LobbyAchievementFinishedReq::Data&) {
  kxio::Set<int32_t> finished;
  for (const LobbyAchievement& row : AllAchievements(session.world)) {
    if (AchievementOf(session.world, session.role, row).isFinished) finished.Add(row.id);
  }
  return {finished, session.role.State<Achievements>().points, WornMedals(session.role)};
}

// `role` is the one whose profile is shown, which needn't be the session's own. The session only
// lends the world.
void AddMedalsToProfile(Session& session, const Role& role, LobbyRoleInfoRep::Data& profile) {
  profile.achievementPoint = role.State<Achievements>().points;
  profile.activeMedalList = WornMedals(role);
  for (const auto& medal : session.world.tables.GetConfig<kx::path::TLobbyAchievementMetal>()) {
    // Medals that the role doesn't have are listed too, with a count of 0.
    profile.medalList.Add({medal.id, CountOfMedal(session.world, role, medal.id)});
  }
}

const Feature achievements = {
    Saved<Achievements>("achievements"),
    Saved<AwardedMedals>("medals"),
    On<LobbyAchievementCategorizedReq, LobbyAchievementCategorizedRep>(ListAchievements),
    On<LobbyAchievementFinishedReq, LobbyAchievementFinishedRep>(ListFinishedAchievements),
    On<LobbyAchievementReceiveReq, LobbyAchievementReceiveRep>(ClaimStep),
    On<LobbyAchievementMetalInfoReq, LobbyAchievementMetalInfoRep>(DescribeMedal),
    On<LobbyAchievementMetalWearReq, LobbyAchievementMetalWearRep>(WearMedal),
    RedPoint(RemindKey::Achievement, HasStepToClaim),
    When(ProfileAsked, AddMedalsToProfile),
    When(SigningIn,
         [](Session& session, LobbyLoginRep::Data& reply) {
           reply.canReceiveAchievement = HasStepToClaim(session);
           reply.activeMedals = WornMedals(session.role);
         }),
    When(RoleInfoAsked,
         [](Session& session, LobbySynRoleInfoRep::Data& reply) {
           reply.canReceiveAchievement = HasStepToClaim(session);
         }),
};

}  // namespace

// The first award creates the entry, and later ones raise its count.
void AwardMedal(Role& role, int32_t medal) { ++role.State<AwardedMedals>().counts.GetOrAdd(medal); }

int32_t AchievementPointsOf(const Role& role) { return role.State<Achievements>().points; }

}  // namespace server
