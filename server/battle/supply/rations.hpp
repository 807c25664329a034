#pragma once

#include "server/battle/unit.hpp"

/// The food, fuel and ammunition that the troops of commanders carry, and use up while they are on the map: marches
/// burn fuel faster, and fights ammunition. A troop that has run out of one bears a buff until it gets more.
namespace server {

struct Ration {
  int32_t amount = 0;
  int32_t capacity = 0;
  int32_t use = 0;  ///< in an hour of rest

  int32_t Need() const { return capacity - amount; }
  bool IsLow() const { return int64_t{amount} * 5 < capacity; }
  float Hours() const { return use > 0 ? static_cast<float>(amount) / static_cast<float>(use) : 0; }
};

/// `goods` is one of `Good::SUPPLIES`.
Ration RationOf(const Unit& troop, int32_t goods);
void SetRation(Unit& troop, int32_t goods, int32_t amount);
/// So many men of `from` are about to join the troop, with what they carry.
void MixRations(Unit& troop, const Unit& from, int32_t men);

}  // namespace server
