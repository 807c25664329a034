#pragma once

#include "server/battle/commander.hpp"

/// Rows of "tbuff" that are in force for a time. Whoever gives a buff also says what it does:
///
///   AddBuff(troop, FORCED_MARCH, 600);
///   When(FiguresCounted, [](const Unit& unit, Figures& figures) { if (HasBuff(unit, FORCED_MARCH)) … });
namespace server {

// Those that clients know by number.
constexpr int32_t SILENCE = 1;     ///< it can't attack
constexpr int32_t PROTECTION = 2;  ///< nothing harms a city and its annexes, until its owner attacks a commander
constexpr int32_t TRUCE = 4;       ///< nothing harms it

constexpr int32_t FOREVER = -1;

/// For so many seconds from now, in place of one of the same row.
void AddBuff(Unit& unit, int32_t buffId, int32_t seconds);
/// One for all that he has.
void AddBuff(Commander& commander, int32_t buffId, int32_t seconds);
void RemoveBuff(Unit& unit, int32_t buffId);
void RemoveBuff(Commander& commander, int32_t buffId);

/// The rows of those that a unit or a commander bears.
std::vector<int32_t> BuffsOf(const Stateful& bearer);
/// Its own, or its commander's.
bool HasBuff(const Unit& unit, int32_t buffId);
/// Of its own one; 0 without it.
int64_t BuffSecondsLeft(const Unit& unit, int32_t buffId);

/// Whether any of his cities is.
bool IsProtected(const Commander& commander);
/// Troops attack the buildings that they are sent beside, so that counts as an attack. Clients ask first.
void EndProtectionBeside(const Unit& troop, const Vector2D& goal);

}  // namespace server
