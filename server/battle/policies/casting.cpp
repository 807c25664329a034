// A commander casts the policies whose cards his role has, or may try for free.

#include "protocol/ls/policy.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/own_state.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/policies/effects.hpp"
#include "server/battle/policies/points.hpp"
#include "server/battle/policies/policy_codes.hpp"
#include "server/handlers.hpp"
#include "server/lobby/cards/cards.hpp"
#include "server/lobby/deeds.hpp"
#include "server/lobby/occasions.hpp"
#include "server/saved.hpp"

namespace server {

/// Of a commander.
struct PolicyCoolDowns {
  kxio::Map<int32_t, int64_t> ends;  ///< by policy, on the battle's clock
};

/// Of a role, in all its battles.
struct PolicyPointsSpent {
  int32_t count = 0;
};

namespace {

using namespace kx::ls::protocol::policy;

int64_t SecondsToCool(const Commander& commander, int32_t policyId) {
  const int64_t* end = commander.State<PolicyCoolDowns>().ends.Find(policyId);
  // Rounded down: with 1500 ms left it gives 1, and with 999 ms it gives 0, which Prepare takes as
  // cooled. A policy that was not cast yet has no entry and gives 0, too.
  return end ? std::max<int64_t>(0, *end - commander.battle.Elapsed()) / 1000 : 0;
}

void DescribePolicies(const Commander& commander, RoleInfo& info) {
  const World& world = commander.battle.world;
  const CardOffers offers = OffersFor(world, commander.role, CardKind::Policy);
  // Trials go in first, and owned cards after them. Where a policy is in both, the owned level
  // replaces that of the trial, and its end time goes with it.
  for (const auto& [id, period] : offers.free) {
    info.policyInfos.Set(id, {SecondsToCool(commander, id), period.level, period.endTime});
  }
  for (const auto& [id, level] : OwnedCards(world, commander.role, CardKind::Policy)) {
    info.policyInfos.Set(id, {SecondsToCool(commander, id), level});
  }
}

void AimAtCentre(Cast& cast, const MapObjId& id) {
  Unit* centre = cast.caster.battle.Find(id);
  // The id comes from the client, so it may name nothing, something that is no centre, another's
  // centre or one already beaten. All these get the same refusal.
  if (!centre || !centre->IsCentre() || centre->OwnerId() != cast.caster.id || centre->IsBeaten()) {
    throw Refusal(NoCentreForPolicy);
  }
  cast.place = centre->Place();
  cast.units = {centre};
}

/// A strike into the fog is allowed even where nobody is: a refusal would tell what the caster can't see. Buildings he
/// does see, so he is told why these can't be hit.
void CheckStrike(const Cast& cast) {
  const Battle& battle = cast.caster.battle;
  const auto isProtected = [](const Unit* unit) { return unit->figures.isInvincible; };
  // One unit that can be hit is enough to let the strike pass. For an empty list all_of is true,
  // so the search for a reason goes on below.
  if (!std::ranges::all_of(cast.units, isProtected)) return;
  if (std::ranges::any_of(cast.units, &Unit::IsBuilding)) throw Refusal(Protected);
  // Neutral and allied buildings were not collected in cast.units, so the circle has to be
  // searched again for them. The first one found decides which refusal he gets; without one the
  // strike is allowed.
  battle.ForEachNear(cast.place, static_cast<float>(cast.policy.circleRadius), [&](const Unit& unit) {
    const auto relation = RelationOf(battle, cast.caster.id, unit.OwnerId());
    if (unit.IsBuilding() && relation == Relation::Neutral) throw Refusal(StrikeAtPeace);
    if (unit.IsBuilding() && relation == Relation::Friend) throw Refusal(StrikeAtAlly);
  });
}

void AimAtCircle(Cast& cast, const Vector2D& place) {
  const Battle& battle = cast.caster.battle;
  // A coordinate that is no number fails both comparisons and is refused, too.
  const auto isWithin = [&](float along) { return along >= 0 && along <= battle.ground.Side(); };
  if (!isWithin(place.x) || !isWithin(place.y)) throw Refusal(CircleBeyondMap);
  cast.place = place;
  const bool isForOwn = cast.policy.target.Stored() == "Army", isForEnemies = cast.policy.target.Stored() == "Enemy";
  battle.ForEachNear(place, static_cast<float>(cast.policy.circleRadius), [&](Unit& unit) {
    // For his own only troops are meant, for enemies buildings as well. With any other target
    // nobody is collected, and neither check below applies.
    const bool isMeant = isForOwn ? unit.OwnerId() == cast.caster.id && !unit.IsBuilding()
                                  : isForEnemies && AreEnemies(battle, cast.caster.id, unit.OwnerId());
    if (isMeant && !unit.IsBeaten()) cast.units.push_back(&unit);
  });
  if (isForOwn && cast.units.empty()) throw Refusal(NoTroopsInCircle);
  if (isForEnemies) CheckStrike(cast);
}

/// Refuses whatever speaks against it.
template <class Ask>
Cast Prepare(Commander& commander, const Ask& ask) {
  const World& world = commander.battle.world;
  const int32_t level = UsableLevel(world, commander.role, CardKind::Policy, ask.id);
  const auto* policy = world.tables.GetConfig<kx::path::TPolicy>().Get(ask.id, level);
  // Without a row for this policy at the level he may use, it counts as locked.
  if (!policy) throw Refusal(CardLocked);
  if (SecondsToCool(commander, ask.id) > 0) throw Refusal(PolicyCoolsDown);
  if (PolicyPointsOf(commander) < policy->battleCostPoint) throw Refusal(TooFewPolicyPoints);
  Cast cast{commander, *policy};
  // A policy with neither a circle nor a centre, such as one for the role itself, keeps an empty
  // list of units.
  if (policy->rangeType.Stored() == "circle") {
    AimAtCircle(cast, ask.position);
  } else if (policy->target.Stored() == "MapObject") {
    AimAtCentre(cast, ask.mapObjId);
  }
  // Both checks need the finished cast: CheckGainOf looks at the units that aiming has put into
  // it.
  CheckRoomFor(cast);
  CheckGainOf(cast);
  return cast;
}

// A trial run: Prepare spends nothing and sets no cool-down, so the client gets the very code that
// a real cast would be refused with now.
CheckPolicyUsabilityRep::Data CheckUsability(Commander& commander, const CheckPolicyUsabilityReq::Data& ask) {
  try {
    Prepare(commander, ask);
    return {Success};
  } catch (const Refusal& refusal) {
    return {refusal.code};
  }
}

void ApplyPolicy(Commander& commander, const ApplyPolicyReq::Data& ask) {
  // Checks everything again, whatever CheckUsability said before, as points and units may have
  // changed since. From here on nothing refuses, so payment and effect belong together.
  const Cast cast = Prepare(commander, ask);
  const kx::path::Policy& policy = cast.policy;
  Battle& battle = commander.battle;
  AddPolicyPoints(commander, -policy.battleCostPoint);
  commander.role.State<PolicyPointsSpent>().count += policy.battleCostPoint;
  // From seconds to milliseconds, in 64 bits so that long times don't overflow: 600 s at 50000 on
  // the clock end at 650000.
  commander.State<PolicyCoolDowns>().ends.Set(policy.id, battle.Elapsed() + policy.coolingTime * int64_t(1000));
  TakeEffect(cast);
  // Each unit in the cast tells of the effect by itself; a policy for the role has no units and
  // shows nothing here.
  for (const Unit* unit : cast.units) {
    unit->Tell<kx::client::protocol::PolicyShowEffectRes>({{unit->Id()}, policy.id, policy.level});
  }
  Count(battle.world, commander.role, Deed::UsePolicy, {1, policy.id, battle.id});
}

const Feature policyCasting = {
    Saved<PolicyCoolDowns>("policyCoolDowns"),
    Saved<PolicyPointsSpent>("policyPointsSpent"),
    When(RoleDescribed, DescribePolicies),
    When(ProfileAsked,
         [](Session&, const Role& role, LobbyRoleInfoRep::Data& profile) {
           // Counted on the role and not on the commander, so the profile shows the sum over his
           // battles.
           profile.policyInfo.usePolicyPointCount = role.State<PolicyPointsSpent>().count;
         }),
    On<CheckPolicyUsabilityReq, CheckPolicyUsabilityRep>(CheckUsability),
    On<ApplyPolicyReq>(ApplyPolicy),
};

}  // namespace
}  // namespace server
