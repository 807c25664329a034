#pragma once

#include <cmath>

#include "protocol/client.hpp"

/// Who may fire at whom in the tutorial, and with what effect. In a record, `curHp` is the strength of one unit and
/// `sumHp` that of all.
namespace kx::tutorial {

using client::protocol::EnterAttr;

inline float Distance(const Vector2D& a, const Vector2D& b) { return std::hypot(a.x - b.x, a.y - b.y); }

bool IsBeaten(const EnterAttr& attr);
/// Whether `enemy` is one, is in range, and can be harmed by this weapon.
bool CanFireAt(const EnterAttr& attr, const EnterAttr& enemy);
/// The same within what a resting troop is aware of. Ships and buildings never chase.
bool CheckCanFindEnemy(const EnterAttr& attr, const EnterAttr& enemy);

/// By army type: its shots also hit what stands near the target.
bool Splashes(int32_t armyType);
bool IsInSplash(const EnterAttr& target, const EnterAttr& bystander);
/// By army type: it takes up a position before it is seen to fire.
bool SetsUp(int32_t armyType);

/// One round's shots. Gives the number of units that the defender has lost.
int32_t Hit(const EnterAttr& attacker, EnterAttr& defender);
/// Leaves this share of a troop, and gives its losses.
int32_t CutDown(EnterAttr& troop, float share);

}  // namespace kx::tutorial
