#include "battlefield/command/PickInfo.hpp"

#include "battlefield/actors/Actor.hpp"

namespace kx {

PickInfo PickInfo::Of(const Actor& actor) {
  return {._id = actor.Id(),
          ._name = actor.InstName(),
          ._logicPos = actor.TransformPosLogic(),
          ._pickRange = actor.ColiRadius(),
          ._weaponType = actor.WeaponType(),
          ._armyType = actor.ArmyType(),
          ._gangId = actor.GangId(),
          ._campId = actor.CampId(),
          ._state = actor.StateValue()};
}

}  // namespace kx
