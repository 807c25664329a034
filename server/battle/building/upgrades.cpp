// Centres and annexes rise one level at a time.

#include "config/kinds.hpp"
#include "server/battle/alliances/accounts.hpp"
#include "server/battle/alliances/works.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/building/costs.hpp"
#include "server/battle/building/jobs.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/handlers.hpp"
#include "server/lobby/deeds.hpp"

namespace server {
namespace {

using kx::ls::protocol::army::CommonBuildLevelupInfoReq;
using kx::ls::protocol::army::CommonBuildLevelUpInfoRes;
using kx::ls::protocol::army::UpgradeBuildingReq;

// The stocks are told in any case. `maxlevel` starts out equal to the level and only becomes that
// of the kind if there is a next row: a building at level 3 of 5 gives 3 and 5, one without a next
// row gives 3 and 3 with no price.
CommonBuildLevelUpInfoRes::Data DescribeUpgrade(Commander& commander, const CommonBuildLevelupInfoReq::Data& ask) {
  Unit& building = OwnOrShared(commander, ask.id);
  if (!building.IsBuilding()) throw Refusal(NotPossible);
  CommonBuildLevelUpInfoRes::Data reply{.id = ask.id,
                                        .level = building.seen.level,
                                        .maxlevel = building.seen.level,
                                        .currMoney = AmountHeld(building, Good::MONEY),
                                        .currPeople = AmountHeld(building, Good::PEOPLE),
                                        .currReses = MaterialsHeld(building)};
  if (const BuildingCost* cost = FindNextLevel(building)) {
    reply.maxlevel = building.kind.maxLevel;
    reply.conditions = ConditionsOf(*cost, CentreOf(building));
    reply.money = Whole(cost->costMoney);
    reply.people = Whole(cost->costPeople);
    reply.time = cost->costTime;
    reply.ress = MaterialsOf(*cost);
  }
  return reply;
}

// All checks come before Commission, which takes the order or refuses it by throwing. The expense
// is noted after that, so that a refused order leaves no entry.
void Upgrade(Commander& commander, const UpgradeBuildingReq::Data& ask) {
  Unit& building = InChargeOf(commander, ask.targetId);
  if (!building.IsBuilding()) throw Refusal(NotPossible);
  if (building.IsBeaten()) throw building.IsCentre() ? Refusal(CentreInRuins) : Refusal(NotAtWork);
  const BuildingCost* cost = FindNextLevel(building);
  if (!cost) throw Refusal(HighestLevel);
  Unit& centre = CentreOf(building);
  // This is judged when the order is given. CompleteUpgrade doesn't look at the conditions again,
  // even if the job had to wait in between.
  if (!AreMet(ConditionsOf(*cost, centre))) throw Refusal(ConditionUnmet);
  Commission(centre, {OrderFor(building, MapObjState::Leveluping), cost->costTime, PriceOf(*cost)});
  NoteGangExpense(commander, centre, GangExpense::Upgrade, PriceOf(*cost));
}

// The new level is counted from the one the building has when the work ends, as the order carries
// none: 3 becomes 4. A building without a commander as owner rises as well, but nobody is credited
// with the deed.
void CompleteUpgrade(Unit& building, const Process&) {
  building.SetLevel(building.seen.level + 1);
  if (Commander* owner = building.Owner()) {
    Count(building.battle.world, owner->role, Deed::BuildingLevelUp, {1, building.kind.id, building.battle.id});
  }
  AnnounceDone(building, BuildNews::Upgraded);
}

// Upgrade orders its work under the same kind that CompleteUpgrade is registered for. If the two
// differed, the work would end without raising the level.
const Feature upgrades = {
    On<CommonBuildLevelupInfoReq, CommonBuildLevelUpInfoRes>(DescribeUpgrade),
    On<UpgradeBuildingReq>(Upgrade),
    WhenDone(MapObjState::Leveluping, CompleteUpgrade),
};

}  // namespace
}  // namespace server
