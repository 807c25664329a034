/*
 * Decides whether a role may order a product, and delivers what has been paid. Before an order,
 * CheckLimits compares the role and the time with the rows of the gift bags. Credit then grants
 * the contents or diamonds, raises the count of purchases, queues the news for the next polls and
 * lets other features deliver their part. That count feeds back into the limits, the bonus of a
 * first purchase and the offers that the shop lists. Credit doesn't check the limits again.
 */
#include "server/lobby/store/products.hpp"

#include <cmath>

#include "base/text.hpp"
#include "config/kinds.hpp"
#include "server/battle/troops/orders.hpp"
#include "server/lobby/occasions.hpp"
#include "server/lobby/store/store_codes.hpp"
#include "server/saved.hpp"

namespace server {

struct UntoldCredit {
  int32_t itemId = 0;
  kxio::Text orderId;
};

struct Purchases {
  kxio::Map<int32_t, int32_t> times;  ///< by product
  kxio::List<UntoldCredit> untold;    ///< one goes with each poll
};

namespace {

using namespace kx::lobby::protocol::pay;
using namespace kx::lobby::protocol::shop;
using kx::path::LobbyGiftbag;

constexpr int32_t GIFT_BAG = 2;     // the type of these products
constexpr int32_t ORDER_PLACE = 9;  // the product that clients know as places for orders
constexpr int32_t BAG_WITHDRAWN = -1, BAG_FOR_NEWCOMERS = 2;

const LobbyGiftbag* BagOf(const World& world, const Product& product) {
  // Null both for products of another type and for a bag that the table lacks. CheckLimits tells
  // them apart by the type and refuses the second, while Credit gives diamonds for both.
  return product.type == GIFT_BAG ? world.tables.GetConfig<kx::path::TLobbyGiftbag>().Get(product.productId) : nullptr;
}

/// A bag for newcomers is on sale for `displayDurTime` seconds from the role's first moment.
int64_t EndOfWelcome(const Role& role, const LobbyGiftbag& bag) {
  // The table has seconds and the clock milliseconds. A value of 86400 ends the offer one day
  // after registration.
  return role.registerTime + bag.displayDurTime * SECOND;
}

bool IsInSeason(const World& world, const Role& role, const LobbyGiftbag& bag) {
  const int64_t now = world.clock.Now();
  // For newcomers only the role's age counts, and the dates in the row are ignored. Other bags are
  // on sale without an end unless `isLimitTime` is 1, and then both dates belong to the sale.
  if (bag.status == BAG_FOR_NEWCOMERS) return now < EndOfWelcome(role, bag);
  return bag.status != BAG_WITHDRAWN && (bag.isLimitTime != 1 || (TimeOfDate(world, bag.limitTimeStartTime) <= now &&
                                                                  now <= TimeOfDate(world, bag.limitTimeEndTime)));
}

void CheckLimits(World& world, Role& role, const Product& product) {
  // Checked ahead of the return below, so that it holds whatever type the product has.
  if (product.itemId == ORDER_PLACE && TimesBought(role, ORDER_PLACE) > 0) throw Refusal(SoldOut);
  if (product.type != GIFT_BAG) return;
  const LobbyGiftbag* bag = BagOf(world, product);
  if (!bag || !IsInSeason(world, role, *bag) || role.level < bag->roleLevel) throw Refusal(NotOnSale);
  if (role.vip < bag->vipLevel) throw Refusal(VipTooLow);
  // With a limit of 1 the second order is refused. A limit of 0 refuses the first one too.
  if (TimesBought(role, product.itemId) >= bag->limitSingleCount) throw Refusal(SoldOut);
  // A row names the bag that must come before it, but purchases are counted by product. So the
  // products that sell that bag are searched for, and each of them must have been bought. If none
  // sells it, nothing is required.
  for (const Product& other : world.tables.GetConfig<kx::path::TPayPrototype>()) {
    const bool comesBefore = other.type == GIFT_BAG && other.productId == bag->preGiftBagId;
    if (comesBefore && TimesBought(role, other.itemId) == 0) throw Refusal(NotOnSale);
  }
}

GemItemBean OfferOf(const Role& role, const Product& product) {
  // The count also decides on the bonus for a first purchase, so an offer must be made before the
  // purchase in question is counted.
  const int32_t times = TimesBought(role, product.itemId);
  return {.itemId = product.itemId,
          .waresId = product.waresId,
          .name = product.name,
          .icon = product.icon,
          .desc = product.desc,
          .extraDesc = product.extraDesc,
          .gem = product.gem,
          .giftGem = product.giftGem,
          .firstGiftGem = times == 0 ? product.firstGiftGem : 0,
          .price = product.price,
          .isHot = product.isHot,
          .isDiscount = product.isDiscount == 1,
          .type = product.type,
          .productId = product.productId,
          .limitBattleId = product.limitBattleId,
          .buyCount = times,
          .nameCopy = product.waresId};
}

GoodsCounts ContentsOf(const LobbyGiftbag& bag) {
  GoodsCounts goods = {{Good::DIAMONDS, bag.diamond}, {Good::CRYSTALS, bag.crystal}, {Good::GOLD, bag.gold}};
  const auto ids = base::ParseNumbers(bag.goodsIds.Stored(), "|");
  const auto counts = base::ParseNumbers(bag.goodsCounts.Stored(), "|");
  // Ids and counts belong together by their place in the two texts, and whatever has no partner is
  // left out. "5|7" with "2|3|4" gives two of 5 and three of 7.
  for (size_t i = 0; i < std::min(ids.size(), counts.size()); ++i) AddGoods(goods, {{ids[i], counts[i]}});
  return goods;
}

void TellOfCredit(Session& session, LobbySynPoolRep::Data& news) {
  auto& untold = session.role.State<Purchases>().untold;
  // The oldest goes first and is dropped once told, so several credits take as many polls to be
  // reported.
  if (untold.IsEmpty()) return;
  news.payItemId = untold[0].itemId;
  news.teachHost = untold[0].orderId;
  untold.RemoveAt(0);
}

const Feature products = {
    Saved<Purchases>("purchases"),
    On<GetGemShopReq, GetGemShopRep>(
        [](Session& session, const GetGemShopReq::Data&) { return GemShopOf(session.world, session.role); }),
    On<LobbyGiftInfoListReq, LobbyGiftInfoListRep>(
        [](Session& session, const LobbyGiftInfoListReq::Data&) { return GiftTimesOf(session.world, session.role); }),
    When(ProductOrdered, CheckLimits),
    When(Polled, TellOfCredit),
    When(SigningIn,
         [](Session& session, LobbyLoginRep::Data& reply) { reply.payServer = session.world.addresses.pay; }),
};

}  // namespace

int32_t TimesBought(const Role& role, int32_t itemId) { return CountIn(role.State<Purchases>().times, itemId); }

int32_t WorthInDiamonds(const Product& product) {
  constexpr int32_t DIAMONDS_A_DOLLAR = 60;
  // Products without diamonds of their own are valued by their price, rounded up to whole units. A
  // price of 4.99 makes 5 times 60, or 300.
  return product.gem > 0 ? product.gem : static_cast<int32_t>(std::ceil(product.price)) * DIAMONDS_A_DOLLAR;
}

void Credit(World& world, Role& role, const Product& product, const std::string& orderId) {
  const LobbyGiftbag* bag = BagOf(world, product);
  // The grant comes first: if it throws, nothing has been counted or queued yet. The offer is also
  // read while the old count stands, since the bonus for a first purchase would otherwise be lost.
  Grant(world, role, bag ? ContentsOf(*bag) : GoodsCounts{{Good::DIAMONDS, OfferOf(role, product).Diamonds()}});
  if (product.itemId == ORDER_PLACE) ++role.State<OrderPlaces>().bought;
  auto& purchases = role.State<Purchases>();
  purchases.times.Set(product.itemId, TimesBought(role, product.itemId) + 1);
  purchases.untold.Add({product.itemId, orderId});
  // Raised last, so that the features taking part find the purchase counted already.
  ProductCredited(world, role, product);
}

GetGemShopRep::Data GemShopOf(World& world, const Role& role) {
  GetGemShopRep::Data shop;
  // All products are listed, also those that CheckLimits would refuse to this role. The refusal
  // comes with the order.
  for (const Product& product : world.tables.GetConfig<kx::path::TPayPrototype>()) {
    shop.gemItems.Add(OfferOf(role, product));
  }
  return shop;
}

LobbyGiftInfoListRep::Data GiftTimesOf(World& world, const Role& role) {
  LobbyGiftInfoListRep::Data list;
  for (const LobbyGiftbag& bag : world.tables.GetConfig<kx::path::TLobbyGiftbag>()) {
    // Only these bags have an end that differs from role to role, so only they need to be told
    // with a time.
    if (bag.status == BAG_FOR_NEWCOMERS && IsInSeason(world, role, bag)) {
      list.gifts.Add({bag.id, EndOfWelcome(role, bag)});
    }
  }
  return list;
}

int64_t TimeOfDate(const World& world, const kxio::Text& date) {
  // The date is converted as if it were UTC, and then the server's lead is taken off. With a lead
  // of 8 hours, 08:00 in the table is 00:00 UTC.
  return base::ToUnixMilliseconds(base::ParseDate(date.Stored())) - world.clock.HoursAheadOfUtc() * HOUR;
}

}  // namespace server
