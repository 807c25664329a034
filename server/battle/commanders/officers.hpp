#pragma once

#include "server/battle/unit.hpp"
#include "server/lobby/officers/officers.hpp"

namespace kx::path {
struct OfficerPropertyNew;
}

namespace server {

/// Of a commander: those of his role's hired officers that are in use here.
struct Staff {
  kxio::Set<int32_t> officers;
};

/// Of a commander: those of his role's corps that can lead troops here.
struct Detachment {
  bool isChosen = false;  ///< until then the strongest ones serve
  kxio::Set<int32_t> officers;
  int64_t nextAdjustment = 0;  ///< on the battle's clock
};

/// The officer of a troop that joins another goes on to lead that one, unless it has its own.
void HandOnOfficer(const Unit& joiner, Unit& troop);

/// What the staff of a unit's owner adds in all, in percent.
const kx::path::OfficerPropertyNew& StaffBonus(const Unit& unit);
/// The factor on a troop's attack on one kind of defence, from the staff and from its own officer.
float OfficersEdge(const Unit& troop, int32_t defenceType);

}  // namespace server
