#pragma once

#include "config/MissionTargetType.hpp"
#include "server/world.hpp"

/// What roles have done, for missions, achievements and events. Whoever lets a role do something counts it once, and
/// knows nothing of those who care:
///
///   Count(world, role, Deed::SendMail);
///   Count(world, role, Deed::TrainArmy, {.amount = 3, .subject = weaponId, .battle = battle.id});
///
/// What a role has (a level, an alliance, five cities) is no deed: look at it.
namespace server {

/// Deeds have the numbers by which the tables ask for them.
using Deed = kx::path::MissionTargetType;

struct DeedDetails {
  int64_t amount = 1;
  int32_t subject = 0;  ///< the unit, building, goods, policy or battlefield that it was about; 0 for none
  int32_t battle = 0;   ///< the running battle in which it was done; 0 in the lobby
};

/// An amount below 1 counts nothing.
void Count(World& world, Role& role, Deed deed, const DeedDetails& details = {});
/// For what goes on since an earlier day, such as a battle: counts once today, and not towards the total.
void CountForToday(World& world, Role& role, Deed deed);

/// Since the role was made, and since its day began. Subject 0 is all subjects together. What counts from another
/// moment on remembers the count of that moment, or takes part in `DeedDone`.
int64_t CountOf(const Role& role, Deed deed, int32_t subject = 0);
int64_t CountOfToday(const Role& role, Deed deed, int32_t subject = 0);

/// After it has been counted.
inline constinit Occasion<World&, Role&, Deed, const DeedDetails&> DeedDone;

}  // namespace server
