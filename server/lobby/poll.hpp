#pragma once

#include <cstdint>

namespace server {

struct Role;

/// When the role's client was last heard of, to the minute. Of a computer's, when it came.
int64_t LastSeen(const Role& role);

}  // namespace server
