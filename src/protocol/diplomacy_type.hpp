#pragma once

#include <cstdint>

namespace kx {

/// How a role, an alliance or a map object stands to the player. Messages carry it as a number.
enum class DiplomacyType : int32_t { Owner, Enemy, Friend, Neutral, Surrender, COUNT };

}  // namespace kx
