/*
 * Picks the actor class and the behaviours of an object by its army type. Every object gets the
 * common behaviours first, troops then get the spawning one, and last comes the set from the first
 * matching table row or a fallback. The returned list keeps the order of adding, so the order of
 * the template arguments carries meaning.
 */
#include "battlefield/behaviours/ActorConfig.hpp"

#include "battlefield/actors/Actor.hpp"
#include "battlefield/behaviours/BhAttack.hpp"
#include "battlefield/behaviours/BhCannonade.hpp"
#include "battlefield/behaviours/BhDie.hpp"
#include "battlefield/behaviours/BhGod.hpp"
#include "battlefield/behaviours/BhMiracleChangeEffect.hpp"
#include "battlefield/behaviours/BhMove.hpp"
#include "battlefield/behaviours/BhPick.hpp"
#include "battlefield/behaviours/BhScout.hpp"
#include "battlefield/behaviours/BhSpawn.hpp"
#include "battlefield/behaviours/BhStateChangeEffect.hpp"
#include "battlefield/behaviours/BhSymbol.hpp"
#include "battlefield/behaviours/BhTurretAttack.hpp"
#include "battlefield/behaviours/poses.hpp"

namespace kx {
namespace {

using Behaviours = std::vector<IActorBehaviour*>;

// The fold over the comma runs from left to right, so behaviours are added and listed as they are
// written. The list holds plain pointers and owns nothing.
template <class... Behaviour>
void AddBehaviours(Object& object, Behaviours& added) {
  (added.push_back(object.Add<Behaviour>().Get()), ...);
}

// One row: the types that share a set, and the AddBehaviours instance that adds it.
struct Assembly {
  std::vector<int32_t> armyTypes;
  void (*add)(Object&, Behaviours&);
};

// Each type stands in one row; in a second one it would be ignored, since the search stops at the
// first match. Keep the order within a row: type 2 has BhMove before BhDie, type 3 the reverse.
// Rows with both BhCannonade and BhAttack rely on those two to take turns by the actor's state.
const Assembly ASSEMBLIES[] = {
    {{1, 8, 13, 14}, AddBehaviours<BhDie, BhMove, BhSoldier, BhAttack>},
    {{2, 108}, AddBehaviours<BhMove, BhDie>},
    {{3, 10, 16, 201, 203, 205, 208}, AddBehaviours<BhDie, BhMove, BhAttack>},
    {{4, 5, 6, 7, 18}, AddBehaviours<BhDie, BhMove, BhTanks, BhAttack>},
    {{9}, AddBehaviours<BhDie, BhMove, BhScoutCar, BhAttack>},
    {{11, 12, 15}, AddBehaviours<BhDie, BhMove, BhSoldier, BhCannonade, BhAttack>},
    {{17, 401, 413}, AddBehaviours<BhStateChangeEffect, BhTurretAttack, BhDie>},
    {{101, 103, 104, 105, 106}, AddBehaviours<BhDie, BhMove, BhPlane>},
    {{102, 107, 109}, AddBehaviours<BhMove, BhAirSupply, BhDie>},
    {{202, 204}, AddBehaviours<BhDie, BhMove, BhShip, BhAttack>},
    {{207}, AddBehaviours<BhDie, BhMove>},
    {{301, 309, 310}, AddBehaviours<BhGod, BhStateChangeEffect>},
    {{306, 308}, AddBehaviours<BhStateChangeEffect, BhMiracleChangeEffect>},
};

}  // namespace

// The same test decides on BhSpawn below, so an ActorTroop and its spawning behaviour go together.
Ref<Actor> ActorConfig::AddActorByArmyType(Object& object, int32_t armyType) {
  if (Actor::IsTroopTp(armyType)) return object.Add<ActorTroop>();
  return object.Add<ActorBuilding>();
}

Behaviours ActorConfig::AddBehavioursByArmyType(Object& object, int32_t armyType) {
  Behaviours added;
  AddBehaviours<BhPick, BhScout, BhSymbol>(object, added);
  if (Actor::IsTroopTp(armyType)) AddBehaviours<BhSpawn>(object, added);
  const auto own = std::ranges::find_if(
      ASSEMBLIES, [&](const Assembly& assembly) { return std::ranges::count(assembly.armyTypes, armyType) > 0; });
  // A type in no row, such as 999, gets BhStateChangeEffect on top of the common ones.
  const auto add = own != std::end(ASSEMBLIES) ? own->add : AddBehaviours<BhStateChangeEffect>;
  add(object, added);
  return added;
}

}  // namespace kx
