/*
 * Prices purchases whose unit price depends on how many were bought before. Each unit is looked up
 * by its running number in the steps and summed, and a shelf on sale then takes its share of the
 * results.
 */
#include "config/random_price.hpp"

#include <cmath>
#include <optional>

#include "base/log.hpp"
#include "base/text.hpp"
#include "config/store.hpp"

namespace kx {
namespace {

/// None when a step that the search meets is damaged.
std::optional<int32_t> PriceOfUnit(int32_t listPrice, int64_t unit, const std::vector<std::string>& steps) {
  // The first step that holds the unit wins, both ends included, so damage behind it goes
  // unnoticed.
  for (const std::string& text : steps) {
    const auto step = base::ParseNumbers(text, "|");
    if (step.size() < 3) return {};
    if (step[0] <= unit && unit <= step[1]) {
      return GetDiscountPrice(static_cast<float>(listPrice), static_cast<float>(step[2]));
    }
  }
  return listPrice;
}

}  // namespace

int32_t GetDiscountPrice(float originalPrice, float discountRate) {
  const float price = std::ceil(discountRate * 0.0001f * originalPrice);
  // The cap keeps the cast defined for large prices; as a float, INT32_MAX rounds up to 2^31,
  // which the strict comparison excludes.
  return price < static_cast<float>(INT32_MAX) ? static_cast<int32_t>(price) : INT32_MAX;
}

SteppedPrice GetOriginaPrice(int32_t old, int32_t alreadyBuyCount, int32_t buyCount, std::string_view priceSetting) {
  const auto steps = base::Split(priceSetting, "#");
  SteppedPrice price;
  // A count of 0 still runs once, to quote the price of the last unit bought with a total of 0.
  // With a list price of 100, one bought, two wanted and "1|2|5000", units 2 and 3 cost 50 + 100.
  for (int64_t i = std::min(buyCount, 1); i <= buyCount; ++i) {
    const auto unit = PriceOfUnit(old, alreadyBuyCount + i, steps);
    if (!unit) {
      base::Log::Error("TRandomshopInfo price_setting has error data ");
      return {0, buyCount == 0 ? old : 0};
    }
    price.newPrice = *unit;
    if (i > 0) price.total += *unit;
  }
  return price;
}

SteppedPrice PriceOnShelf(const path::RandomshopStorage& shelf, const path::RandomshopInfo& offer,
                          int32_t alreadyBuyCount, int32_t buyCount) {
  const SteppedPrice list =
      GetOriginaPrice(offer.originalPrice, alreadyBuyCount, buyCount, offer.priceSetting.Stored());
  if (shelf.isSale != 1) return list;
  const auto share = static_cast<float>(shelf.goodsSale);
  // The sum is discounted as a whole and rounded once: two units at 5 with a share of 5000 total
  // 5, though one alone shows 3.
  return {GetDiscountPrice(static_cast<float>(list.total), share),
          GetDiscountPrice(static_cast<float>(list.newPrice), share)};
}

}  // namespace kx
