#pragma once

#include "protocol/lobby/battle.hpp"
#include "server/battle/battle.hpp"
#include "server/handlers.hpp"

/// Battles as the lobby has them: what is on offer, what a role waits for, what it is in.
namespace server {

using kx::lobby::protocol::battle::LobbyBattlecopyBean;
using kx::lobby::protocol::battle::LobbyBattles;
using kx::lobby::protocol::battle::RoleDoingBattlecopyListRep;
using kx::path::BattlefieldLegacy;

/// Refuses an id that names none, and the one that clients play by themselves.
const BattlefieldLegacy& OfferedBattlefield(const World& world, int32_t prototype);
bool IsForAlliances(const BattlefieldLegacy& battlefield);
/// Refuses a role that lacks the honour for it.
void CheckHonour(const World& world, const Role& role, const BattlefieldLegacy& battlefield);
/// Whether the role has its place in a running battle of this `memberType`, and hasn't given up.
bool IsFighting(const World& world, const Role& role, int32_t memberType);

/// The copy as this role sees it, whether it takes part or not.
LobbyBattlecopyBean CopyFor(const Role& role, Battle& battle);

/// A battlefield is offered to a role. Who adds a reason against it locks it.
inline constinit Occasion<Session&, const BattlefieldLegacy&, LobbyBattles&> BattleOffered;
/// A role asks what it has to do with. Of several copies of one kind its client shows the last.
inline constinit Occasion<Session&, RoleDoingBattlecopyListRep::Data&> OwnCopiesListed;

}  // namespace server
