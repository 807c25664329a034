#pragma once

#include <vector>

#include "battlefield/command/PickInfo.hpp"

// Which troops can enter which bases. A base is a barracks, an airfield, a naval base or a ship that carries troops;
// an area is a centre that can have bases around it.
namespace kx {

using Actors = std::vector<Ref<Actor>>;

// By army types.
bool IsTroopBase(int32_t armyType);
bool IsCarrierShip(int32_t armyType);

// Those in view that belong to the player, to his alliance or to its members.
Actors GetMySideTroopBaseList();
Actors GetMySideTroopBaseAreaList();
Actors GetAffiliatedTroopBaseList(const Actor& area);
/// The bases that admit at least one of these troops.
Actors GetClassifyTroopBaseList(const Picks& troops);

/// The one among an area's bases that a troop goes to: that of its own service, or else the next that may have room for
/// it. None when there is no such.
Ref<Actor> BaseFor(int32_t armyType, const Actors& bases);

/// The services among them: 1 for the army, 2 for the air force, 4 for the navy.
int32_t GetSelectTroopMask(const Picks& piList);
int32_t GetTroopBaseMask(const Actors& baseList);

}  // namespace kx
