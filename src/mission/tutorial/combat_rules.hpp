#pragma once

#include <cmath>

#include "protocol/client.hpp"

/// Who may fire at whom in the tutorial, and with what effect. In a record, `curHp` is the strength of one unit and
/// `sumHp` that of all.
namespace kx::tutorial {

using client::protocol::EnterAttr;

inline float Distance(const Vector2D& a, const Vector2D& b) { return std::hypot(a.x - b.x, a.y - b.y); }

bool IsBeaten(const EnterAttr& attr);
/// Whether `enemy` is hostile, in range, and of a kind that this weapon can harm.
bool CanFireAt(const EnterAttr& attr, const EnterAttr& enemy);
/// Whether a resting troop goes for `enemy`: the same within the radius of its awareness. Ships and buildings never do.
bool CheckCanFindEnemy(const EnterAttr& attr, const EnterAttr& enemy);

/// Whether shots of this army type also hit what stands near the target.
bool Splashes(int32_t armyType);
bool IsInSplash(const EnterAttr& target, const EnterAttr& bystander);
/// Whether this army type takes up a position before it fires.
bool SetsUp(int32_t armyType);

/// Applies the shots of one round. Returns the number of units that the defender has lost.
int32_t Hit(const EnterAttr& attacker, EnterAttr& defender);
/// Reduces a troop to this share of its units. Returns the number of units lost.
int32_t CutDown(EnterAttr& troop, float share);

}  // namespace kx::tutorial
