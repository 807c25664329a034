#pragma once

namespace server {

class Commander;
class World;

/// From now on computer commanders come into each battle with its first player. The programs call it; a world that
/// doesn't has battles without them. Those of a saved battle play on in either case.
void InviteRivals(World& world);

bool IsRival(const Commander& commander);

}  // namespace server
