#pragma once

#include <cstdint>
#include <string_view>

namespace kx {

namespace path {
struct RandomshopInfo;
struct RandomshopStorage;
}  // namespace path

/// A share of a price, in ten thousandths, rounded up. It is figured in single precision, as the lobby does.
int32_t GetDiscountPrice(float originalPrice, float discountRate);

struct SteppedPrice {
  int64_t total = 0;
  int32_t newPrice = 0;  ///< of the last unit

  bool operator==(const SteppedPrice&) const = default;
};

/// What `buyCount` more units cost in the random store. `priceSetting` is "from|to|rate#…": the units of these numbers
/// cost that share of the list price `old`, and all others the list price itself. A setting that can't be read is
/// logged and gives 0.
SteppedPrice GetOriginaPrice(int32_t old, int32_t alreadyBuyCount, int32_t buyCount, std::string_view priceSetting);
/// The same for an offer on its shelf, less what a sale takes off.
SteppedPrice PriceOnShelf(const path::RandomshopStorage& shelf, const path::RandomshopInfo& offer,
                          int32_t alreadyBuyCount, int32_t buyCount);

}  // namespace kx
