#pragma once

#include <cstdint>

namespace kx {

/// How a role, an alliance or a map object stands to the player. Messages carry it as a number.
enum class DiplomacyType : int32_t { Owner, Enemy, Friend, Neutral, Surrender, COUNT };

/// The player's own, or a friend's.
constexpr bool IsFriendly(DiplomacyType relation) {
  return relation == DiplomacyType::Owner || relation == DiplomacyType::Friend;
}
/// An enemy's, also once he has surrendered.
constexpr bool IsHostile(DiplomacyType relation) {
  return relation == DiplomacyType::Enemy || relation == DiplomacyType::Surrender;
}

}  // namespace kx
