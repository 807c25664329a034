#pragma once

#include <cstdint>

namespace server {

/// What the stores refuse with. The texts stand in assets/texts/store.txt.
enum StoreCode : int32_t {
  NotOnSale = 1050,
  SoldOut = 1051,
  ShelvesChanged = 1052,
  VipTooLow = 1053,
  NoExchangesLeft = 1054,
  CannotBeSold = 1055,
  CannotBeUsed = 1056,
  GiftCollected = 1057,
};

}  // namespace server
