// A beaten building lies in ruins until its owner pacifies it, or rebuilds it where it is an annex.

#include "config/kinds.hpp"
#include "server/battle/alliances/accounts.hpp"
#include "server/battle/alliances/works.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/building/costs.hpp"
#include "server/battle/building/jobs.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/logs/notices.hpp"
#include "server/battle/occasions.hpp"
#include "server/handlers.hpp"
#include "server/words.hpp"
#include "server/world.hpp"

namespace server {

/// Of a centre that was captured or destroyed.
struct Neglect {
  int64_t remindAt = 0;   ///< on the battle's clock; 0 for never
  int64_t destroyer = 0;  ///< of its present owner's place; 0 where he got it in ruins
};

namespace {

using kx::ls::protocol::army::StartPacifyReq;

void Pacify(Commander& commander, const StartPacifyReq::Data& ask) {
  constexpr int32_t USUAL_SECONDS = 15;  // where the table names none
  Unit& ruin = InChargeOf(commander, ask.targetId);
  if (!ruin.Is(MapObjState::RUIN)) throw Refusal(NotPossible);
  const BuildingCost* cost = FindCost(commander.battle, ruin.kind.id, ruin.seen.level);
  Amounts price = ParseAmounts(cost ? cost->rebuildResCost : "", ";");
  if (cost) price.GetOrAdd(Good::MONEY) += cost->rebuildCost;
  const int32_t seconds = cost && cost->rebuildTime > 0 ? cost->rebuildTime : USUAL_SECONDS;
  Commission(CentreOf(ruin), {OrderFor(ruin, MapObjState::Pacifying), seconds, price});
  SparePushes(commander.role, PushMsgType::ArmyUnderAttack, ruin.Place());
  NoteGangExpense(commander, ruin, GangExpense::Building, price);
}

/// What stands around a centre isn't restored with it.
void TellOfRuinsAround(const Unit& centre) {
  for (const Unit* annex : AnnexesOf(centre)) {
    if (!annex->Is(MapObjState::RUIN)) continue;
    return Notify(centre.Owner(), PushMsgType::ArmyUnderAttack,
                  Words("PUSH_ANNEX_IN_RUINS", centre.seen.name, annex->kind.name), annex->Place());
  }
}

void Restore(Unit& ruin, const Process&) {
  ruin.SetActivity(MapObjState::IDLE);
  ruin.SetStrength(ruin.seen.objAttr.maxHp);
  AnnounceDone(ruin, BuildNews::Restored);
  if (ruin.IsCentre()) TellOfRuinsAround(ruin);
}

void RemindLater(Unit& centre, int64_t destroyer) {
  constexpr int64_t PATIENCE = 20 * SECOND;
  if (centre.IsCentre()) centre.State<Neglect>() = {centre.battle.Elapsed() + PATIENCE, destroyer};
}

kxio::Text ReminderOf(const Unit& centre, int64_t destroyer) {
  return destroyer == 0 ? Words("PUSH_STILL_IN_RUINS", centre.seen.name)
                        : Words("PUSH_SHOT_TO_RUINS", centre.seen.name, NameOfParty(centre.battle, destroyer));
}

/// Who leaves one of his places in ruins is told once that it brings him nothing. He may not have seen it fall.
void RemindOfRuins(Battle& battle) {
  for (auto& [id, commander] : battle.commanders) {
    for (Unit* centre : CentresOf(commander)) {
      Neglect& neglect = centre->State<Neglect>();
      if (neglect.remindAt == 0 || battle.Elapsed() < neglect.remindAt) continue;
      neglect.remindAt = 0;
      if (!centre->IsBeaten() || centre->Is(MapObjState::Pacifying)) continue;
      Notify(&commander, PushMsgType::ArmyUnderAttack, ReminderOf(*centre, neglect.destroyer), centre->Place());
    }
  }
}

const Feature ruins = {
    On<StartPacifyReq>(Pacify),
    WhenDone(MapObjState::Pacifying, Restore),
    When(UnitBeaten, [](Unit& unit, Unit* winner) { RemindLater(unit, winner ? winner->OwnerId() : 0); }),
    When(OwnerChanged, [](Unit& unit, const MapObjId&) { RemindLater(unit, 0); }),
    Every(5, RemindOfRuins),
};

}  // namespace
}  // namespace server
