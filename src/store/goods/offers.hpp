#pragma once

#include <optional>

#include "config/store.hpp"
#include "protocol/lobby/shop.hpp"
#include "store/StoreCard.hpp"
#include "store/wallet.hpp"

/// The wares of the goods page and of the random store, as their cards and their detail window show them.
namespace kx {

using lobby::protocol::shop::PurchaseResult;
using lobby::protocol::shop::RandomShopCommodityBean;
using lobby::protocol::shop::ShopItemBean;

/// A commodity of the random store with its rows.
struct ShelfWare {
  /// None when the tables lack a row of it.
  static std::optional<ShelfWare> Of(const RandomShopCommodityBean& commodity);

  int32_t Left() const { return std::max(offer.limitBuycount - buyCount, 0); }
  int64_t Total(int32_t count) const;

  path::RandomshopStorage shelf;
  path::RandomshopInfo offer;
  int32_t buyCount = 0;
};

StoreOffer OfferOf(const ShopItemBean& line);
/// With the price of the last of `count` more units.
StoreOffer OfferOf(const ShelfWare& ware, int32_t count = 1);

/// After the lobby has sold something: shows what is left of the currency, and the goods.
void ShowPurchase(const PurchaseResult& goods, Currency currency, int64_t balanceAfter);

}  // namespace kx
