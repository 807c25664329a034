/*
 * Turns shop lines and random shelves into StoreOffer, the one form in which the store's cards
 * draw both. ShelfWare::Of joins a commodity to its table rows and lets through only complete
 * ones, on which OfferOf for shelves relies. ShowPurchase comes at the end of an order, when the
 * lobby has handed out the goods.
 */
#include "store/goods/offers.hpp"

#include "app/GameUtils.hpp"
#include "config/goods.hpp"
#include "config/random_price.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "store/boxes/PanelGoodsResultShow.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

std::string LeftNote(int32_t count) { return Format(Localization::Get("GameStore_Left"), LeftText(count)); }

void MarkShelf(StoreOffer& card, const path::RandomshopStorage& shelf) {
  constexpr int32_t DISCOUNT = 3, SALE_IN_MARK = 2;
  const std::pair<const char*, Color> marks[] = {{"GameStore_Hot", {1, 0, 0, 1}},
                                                 {"GameStore_Commend", {1, 0, 0, 1}},
                                                 {"GameStore_Discount", {0.21176471f, 0.6745098f, 1, 1}},
                                                 {"GameStore_Tab_TimeLimit", {0.9490196f, 0.3019608f, 1, 1}}};
  // Types outside 1 to 4 leave the card without a mark.
  if (shelf.showType < 1 || shelf.showType > std::ssize(marks)) return;
  // Types count from 1 and the array from 0, so type 3 takes the third entry, the discount.
  const auto& [key, color] = marks[shelf.showType - 1];
  // Only a discount can show the size of the sale in its mark; the colour is the same either way.
  const bool tellsSale = shelf.showType == DISCOUNT && shelf.saleDisplayMode == SALE_IN_MARK;
  card.mark = tellsSale ? GameUtils::GetSaleJiaobiaoStr(shelf.goodsSale) : Localization::Get(key);
  card.markColor = color;
}

}  // namespace

std::optional<ShelfWare> ShelfWare::Of(const RandomShopCommodityBean& commodity) {
  const auto& tables = ResourceLoader::ConfigSets();
  const auto* shelf = tables.GetConfig<path::TRandomshopStorage>().Get(commodity.storageId);
  // The rate is part of the key, so the id by itself does not find the row.
  const auto* offer = tables.GetConfig<path::TRandomshopInfo>().Get(commodity.id, commodity.rate);
  // One missing row drops the ware, and so OfferOf may use the goods without a test.
  if (!shelf || !offer || !GoodsManager::GetGoods(offer->goodsId)) return {};
  return ShelfWare{*shelf, *offer, commodity.buyCount};
}

// What has been bought already goes into the sum, so the same count can cost more after a
// purchase.
int64_t ShelfWare::Total(int32_t count) const { return PriceOnShelf(shelf, offer, buyCount, count).total; }

StoreOffer OfferOf(const ShopItemBean& line) {
  const path::Goods* goods = GoodsManager::GetGoods(line.goodsId);
  StoreOffer card{.name = UIManager::GetQualityColor(line.quality) + line.name.Get(),
                  .picture = GoodsManager::GetGoodsTexture(line.goodsId),
                  .quality = std::max(line.quality, 1),
                  .isFragment = goods && goods->fragment == 1,
                  .currency = Currency(line.costType).Icon(),
                  .price = std::to_string(line.Price())};
  if (const std::string key = line.Mark(); !key.empty()) card.mark = Localization::Get(key);
  if (line.isDiscount == 1) card.oldPrice = std::to_string(line.originalPrice);
  if (line.isLimitSingleCnt == 1 || line.isLimitServerCnt == 1) {
    // Where both limits hold, the single one is shown: with 2 left of it and 50 on the server, the
    // note tells of 2. A line without limits gets no note and is never sold out.
    const int32_t left = line.isLimitSingleCnt == 1 ? line.remainSingleCnt : line.remainServerCnt;
    card.note = LeftNote(left);
    card.isSoldOut = left < 1;
  }
  return card;
}

StoreOffer OfferOf(const ShelfWare& ware, int32_t count) {
  constexpr int32_t SALE_AS_VALUE = 1;
  const auto& [shelf, offer, buyCount] = ware;
  const path::Goods& goods = *GoodsManager::GetGoods(offer.goodsId);
  StoreOffer card{.name = UIManager::GetQualityColor(goods.quality) + goods.name.Get(),
                  .picture = GoodsManager::GetGoodsTexture(goods.id),
                  .quality = std::max(goods.quality, 1),
                  .isFragment = goods.fragment == 1,
                  .count = std::to_string(offer.goodsCount),
                  .note = LeftNote(ware.Left()),
                  .currency = Currency(offer.costType).Icon(),
                  .price = std::to_string(PriceOnShelf(shelf, offer, buyCount, count).newPrice),
                  .isSoldOut = ware.Left() == 0};
  MarkShelf(card, shelf);
  // The mark is set before this, as a shelf without a sale may carry one too.
  if (shelf.isSale != 1) return card;
  card.oldPrice =
      std::to_string(GetOriginaPrice(offer.originalPrice, buyCount, count, offer.priceSetting.Stored()).newPrice);
  if (shelf.saleDisplayMode == SALE_AS_VALUE && shelf.goodsSale > 0) {
    // The sale is in ten-thousandths of the full price and the value is its inverse: 5000 gives
    // 200%, 8000 gives 125%, and 3000 gives 333% with the fraction cut off.
    const auto value = static_cast<int32_t>(10000 / static_cast<float>(shelf.goodsSale) * 100);
    card.highlight = Format(Localization::Get("GameStore_Value"), Format("{0}%", value));
  }
  return card;
}

void ShowPurchase(const PurchaseResult& goods, Currency currency, int64_t balanceAfter) {
  // The balance is the one the caller reckoned, not one from the reply, and is set before the
  // result window opens.
  currency.SetBalance(balanceAfter);
  PanelGoodsResultShow::ShowSinglePageGetGoods({{goods.itemId, goods.cnt}});
}

}  // namespace kx
