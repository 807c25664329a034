#pragma once

#include <cstdint>
#include <string>

namespace kx {

/// What a role calls its army: "Armoured Division No. 7". Empty for a type that the tables don't know.
std::string ArmyTitle(int32_t number, int32_t armyType, int32_t armyGrade);

}  // namespace kx
