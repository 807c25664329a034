#pragma once

#include <optional>
#include <string>
#include <vector>

#include "config/tech.hpp"

/// The figures of cards, level by level.
namespace kx {

/// A weapon's own figures with what a level of its technology adds; level 0 adds nothing. None for a level or a weapon
/// that there isn't.
std::optional<path::LobbyTechCost> TechFiguresAt(int32_t weaponId, int32_t level);

/// A line of a card's figures, as the player reads it.
struct CardValue {
  std::string caption, now, next;
  bool operator==(const CardValue&) const = default;
};

/// Each figure that the weapon has at a level, and what the next one adds. A locked card shows no gains.
std::vector<CardValue> GetTechValues(int32_t weaponId, int32_t level);
std::vector<CardValue> GetPolicyValues(const path::Policy& policy, bool isLock);

}  // namespace kx
