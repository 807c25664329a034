// A beaten building lies in ruins until its owner pacifies it, or rebuilds it where it is an annex.

#include "server/battle/alliances/accounts.hpp"
#include "server/battle/alliances/works.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/building/costs.hpp"
#include "server/battle/building/jobs.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/kinds.hpp"
#include "server/handlers.hpp"

namespace server {
namespace {

using kx::ls::protocol::army::StartPacifyReq;

void Pacify(Commander& commander, const StartPacifyReq::Data& ask) {
  constexpr int32_t USUAL_SECONDS = 30;  // where the table names none
  Unit& ruin = InChargeOf(commander, ask.targetId);
  if (!ruin.Is(MapObjState::RUIN)) throw Refusal(NotPossible);
  const BuildingCost* cost = FindCost(commander.battle, ruin.kind.id, ruin.seen.level);
  Amounts price = ParseAmounts(cost ? cost->rebuildResCost : "", ";");
  if (cost) price.GetOrAdd(Resource::MONEY) += cost->rebuildCost;
  const int32_t seconds = cost && cost->rebuildTime > 0 ? cost->rebuildTime : USUAL_SECONDS;
  Commission(CentreOf(ruin), {OrderFor(ruin, MapObjState::Pacifying), seconds, price});
  NoteGangExpense(commander, ruin, GangExpense::Building, price);
}

void Restore(Unit& ruin, const Process&) {
  ruin.SetActivity(MapObjState::IDLE);
  ruin.SetStrength(ruin.seen.objAttr.maxHp);
  AnnounceDone(ruin, BuildNews::Restored);
}

const Feature ruins = {
    On<StartPacifyReq>(Pacify),
    WhenDone(MapObjState::Pacifying, Restore),
};

}  // namespace
}  // namespace server
