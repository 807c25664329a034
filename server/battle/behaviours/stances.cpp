// What troops do where they stand: guns set up, infantry takes cover in a wood, scouts scan for those who did.

#include "server/battle/battle.hpp"
#include "server/battle/behaviours/behaviours.hpp"
#include "server/battle/command_ids.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/troops/fighting.hpp"

namespace server {
namespace {

void DigIn(Figures& figures) {
  figures.range *= 1.25f;
  figures.attack *= 1.5f;
  figures.isRooted = true;
}

void CheckForest(Unit& troop, Vector2D&) {
  // Looks at where the troop stands and not at the place asked for, because Covert has no order to
  // take it anywhere.
  if (troop.battle.ground.TerrainAt(troop.Place()) != kx::path::TerrainType::FOREST) throw Refusal(NoForest);
}

void Hide(Figures& figures) { figures.isHidden = figures.holdsFire = figures.isRooted = true; }

// Affects troops that are ready in Covert; for one still preparing BehaviourOf gives 0, and it
// carries on.
void Reveal(Unit& troop) {
  if (BehaviourOf(troop) == CommandId::Covert) EndBehaviour(troop);
}

void Scan(Figures& figures) {
  figures.view *= 2;
  figures.holdsFire = figures.isRooted = true;
}

// Goes through the scouts that are ready and outside, and ends the cover of hidden units in view
// of them unless the owners are friends.
void RevealScanned(Battle& battle) {
  battle.ForEachUnit([&](const Unit& scout) {
    if (!scout.Is(MapObjState::SpecialBehavior2) || BehaviourOf(scout) != CommandId::Scan || scout.IsInside()) return;
    battle.ForEachNear(scout.Place(), scout.seen.objAttr.viewRadius, [&](Unit& other) {
      if (other.figures.isHidden && !AreFriends(battle, scout.OwnerId(), other.OwnerId())) Reveal(other);
    });
  });
}

// Scan is no stance, so an interruption ends it, while Setup and Covert last until the troop sets
// off. Covert also ends when the troop opens fire or is hit.
const Feature stances = {
    Behaves({.command = CommandId::Setup, .preparation = 5, .effect = DigIn, .isStance = true}),
    Behaves({.command = CommandId::Covert, .preparation = 5, .check = CheckForest, .effect = Hide, .isStance = true}),
    Behaves({.command = CommandId::Scan, .state = MapObjState::SpecialBehavior2, .preparation = 2, .effect = Scan}),
    When(UnitOpensFire, Reveal),
    When(UnitHit, [](Unit&, Unit& defender, int32_t) { Reveal(defender); }),
    When(SecondPasses, RevealScanned),
};

}  // namespace
}  // namespace server
