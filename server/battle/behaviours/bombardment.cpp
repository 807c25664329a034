// Fire on a place until it is called off: guns from where they stand, bombers from above it.

#include "server/battle/battle.hpp"
#include "server/battle/behaviours/behaviours.hpp"
#include "server/battle/command_ids.hpp"
#include "server/battle/troops/fighting.hpp"

namespace server {
namespace {

/// Clients test the range before they spread the targets of several guns.
void CheckRange(Unit& troop, Vector2D& place) {
  constexpr float SPREAD = 32;
  if (!IsWithin(troop.Place(), place, troop.seen.objAttr.range + SPREAD)) throw Refusal(OutOfRange);
}

void ShellPlace(Unit& troop) { Shell(troop, troop.State<Conduct>().place); }

void Pound(Figures& figures) { figures.attack *= 1.25f; }

const Feature bombardment = {
    Behaves({.command = CommandId::Cannonade,
             .state = MapObjState::SpecialBehavior2,
             .preparation = 3,
             .check = CheckRange,
             .arrive = ShellPlace,
             .effect = Pound}),
    Behaves({.command = CommandId::Bomb,
             .state = MapObjState::SpecialBehavior2,
             .order = ExecuteListBean::Move,
             .arrive = ShellPlace,
             .effect = Pound}),
};

}  // namespace
}  // namespace server
