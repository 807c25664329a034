#pragma once

namespace server {

class Commander;
class World;
struct Role;

/// From now on computer commanders come into each battle with its first player, and keep players company in the lobby.
/// The programs call it; a world that doesn't has battles without them. Those of a saved battle play on in either case.
void InviteRivals(World& world);
bool AreRivalsInvited(const World& world);

/// Whether a computer plays this role. It has no account.
bool IsRivalRole(const Role& role);
/// One that belongs to no alliance, has applied to none, and is in no running battle.
Role& FindIdleRival(World& world);

bool IsRival(const Commander& commander);

}  // namespace server
