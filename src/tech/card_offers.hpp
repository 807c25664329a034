#pragma once

#include "config/cards.hpp"

namespace kx {

/// Something that holds for a card until a time.
struct CardOffer {
  int32_t _id = 0;
  int32_t _level = 0;
  int64_t _endTime = 0;  ///< of the server's clock
  bool _isLock = true;   ///< the player hasn't unlocked the card since the offer came

  /// One that ends this very moment is not.
  bool GetIsFinished() const;
  bool GetIslock() const { return _isLock; }
  void Unlock() { _isLock = false; }
  bool IsOpen() const { return _isLock && !GetIsFinished(); }
  /// Whole seconds.
  int64_t GetLeftTime() const;
};

/// A card may be used at `_level` without being owned.
struct FreeLimitInfo : CardOffer {};

/// A card takes fewer diamonds to unlock.
struct SaleInfo : CardOffer {
  int32_t _salePercent = FULL_PRICE;
  CardKind _saleType = CardKind::Tech;
  int32_t _goodId = 0;  ///< 0 for a card that the tables don't know
};

/// Whole seconds until a moment of the server's clock; 0 when it is past.
int64_t SecondsUntil(int64_t serverTime);

}  // namespace kx
