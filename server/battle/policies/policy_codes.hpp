#pragma once

#include <cstdint>

namespace server {

/// What policies refuse with. The texts stand in assets/texts/casting.txt.
enum PolicyCode : int32_t {
  PolicyCoolsDown = 1750,
  TooFewPolicyPoints = 1751,
  NoCentreForPolicy = 1752,
  NoTroopsInCircle = 1753,
  CircleBeyondMap = 1754,
  NoRoomForLevy = 1755,
  PolicyPointsFull = 1756,
  NothingToRaise = 1757,
  NothingToRepair = 1758,
  StrikeAtPeace = 1759,
  StrikeAtAlly = 1760,
};

}  // namespace server
