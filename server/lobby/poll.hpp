#pragma once

#include <cstdint>

namespace server {

class World;
struct Role;

/// Its client has just been heard of. A computer commander is there while he fights.
bool IsPresent(const World& world, const Role& role);

/// When the role's client was last heard of, to the minute. Of a computer's, when it came.
int64_t LastSeen(const Role& role);

}  // namespace server
