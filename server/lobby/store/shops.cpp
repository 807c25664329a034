// What is sold for diamonds and gold: the goods of the game store, and those that the random store draws for each role.

#include "config/goods.hpp"
#include "config/kinds.hpp"
#include "config/random_price.hpp"
#include "server/handlers.hpp"
#include "server/lobby/deeds.hpp"
#include "server/lobby/store/products.hpp"
#include "server/lobby/store/store_codes.hpp"
#include "server/saved.hpp"

namespace server {

/// On a role what it has bought, on the world what all have.
struct ShopSales {
  // BuyLine notes only purchases of lines that have the limit in question, so a line without one
  // has no entry. Restock removes entries when a day begins.
  kxio::Map<int32_t, int32_t> counts;  ///< by line
};

// What one role's random store shows until the next draw. The commodities also carry how many of
// each the role has bought, so a new draw forgets those counts together with the goods.
struct RandomShelves {
  kxio::List<kx::lobby::protocol::shop::RandomShopCommodityBean> commodities;
  int64_t nextDraw = 0;  ///< 0 before the first one
};

namespace {

using namespace kx::lobby::protocol::shop;
using kx::path::LobbyShop;

/// Takes the price and gives the goods.
kxio::List<PurchaseResult> SellGoods(Session& session, int32_t costType, int64_t price, int32_t goodsId, int32_t each,
                                     int32_t count) {
  constexpr int32_t FOR_GOLD = 2;
  // Anything but the type for gold is paid in diamonds.
  const int32_t currency = costType == FOR_GOLD ? Good::GOLD : Good::DIAMONDS;
  const GoodsCounts gain = Times({{goodsId, each}}, count);
  // Exchange takes amounts of 32 bits. A larger price is refused as too little money instead of
  // being cut to a smaller number.
  if (price > INT32_MAX) throw Refusal(costType == FOR_GOLD ? NotEnoughMoney : NotEnoughGems);
  // Takes and gives in one call. It stands before the deed is counted, so a purchase that fails
  // here isn't counted.
  Exchange(session.world, session.role, {{currency, static_cast<int32_t>(price)}}, gain);
  Count(session.world, session.role, Deed::BuyFromGameStore, {.amount = count, .subject = goodsId});
  return {{.itemId = goodsId, .cnt = each * count}};
}

// The game store.

/// None while the line is not on sale.
std::optional<ShopItemBean> LineFor(Session& session, const LobbyShop& row) {
  auto& [world, role] = session;
  const auto* goods = world.tables.GetConfig<kx::path::TGoods>().Get(row.goodsId);
  if (!goods || row.status != 1) return {};
  const int64_t now = world.clock.Now();
  // Stays 0 for lines without a time limit, and the reply then tells 0 as the remaining time.
  const int64_t timeLeft = row.isLimitTime == 1 ? TimeOfDate(world, row.limitTimeEndTime) - now : 0;
  // The last second is already off sale, because the reply tells whole seconds and a limited line
  // would show 0 there.
  if (row.isLimitTime == 1 && (timeLeft < SECOND || now < TimeOfDate(world, row.limitTimeStartTime))) return {};
  // What remains is kept from going below 0, which would happen if the table's limit were lowered
  // beneath what has been sold.
  return ShopItemBean{
      .name = goods->name,
      .itemId = row.id,
      .icon = goods->icon,
      .describetion = goods->description,
      .quality = goods->quality,
      .goodsId = row.goodsId,
      .pri = row.pri,
      .coner_mark = row.conerMark,
      .isHot = row.isHot,
      .isNew = row.isNew,
      .costType = row.costType,
      .isDiscount = row.specialPrice > 0,
      .originalPrice = row.originalPrice,
      .specialPrice = row.specialPrice,
      .isLimitTime = row.isLimitTime,
      .remainTime = static_cast<int32_t>(std::min<int64_t>(timeLeft / SECOND, INT32_MAX)),
      .isLimitSingleCnt = row.limitSingleCount > 0,
      .remainSingleCnt = std::max(row.limitSingleCount - CountIn(role.State<ShopSales>().counts, row.id), 0),
      .isLimitServerCnt = row.limitServerCount > 0,
      .remainServerCnt = std::max(row.limitServerCount - CountIn(world.State<ShopSales>().counts, row.id), 0)};
}

LobbyShopListRep::Data ListLines(Session& session, const LobbyShopListReq::Data&) {
  LobbyShopListRep::Data list;
  for (const LobbyShop& row : session.world.tables.GetConfig<kx::path::TLobbyShop>()) {
    if (const auto line = LineFor(session, row)) list.shopItemList.Add(*line);
  }
  return list;
}

LobbyPurchaseItemRep::Data BuyLine(Session& session, const LobbyPurchaseItemReq::Data& ask) {
  const LobbyShop* row = session.world.tables.GetConfig<kx::path::TLobbyShop>().Get(ask.itemId);
  // A purchase goes through the same check as the list, at its own moment. A line whose time ended
  // after the client saw it is refused.
  const auto line = row ? LineFor(session, *row) : std::nullopt;
  if (!line) throw Refusal(NotOnSale);
  const int32_t count = ask.purchaseCnt;
  if (line->isLimitSingleCnt && count > line->remainSingleCnt) throw Refusal(SoldOut);
  if (line->isLimitServerCnt && count > line->remainServerCnt) throw Refusal(SoldOut);
  // Widened before multiplying, since 50000 times 50000 no longer fits into 32 bits. SellGoods
  // then refuses such a price. A row may hold several goods: three purchases of a row of 10
  // deliver 30.
  auto bought = SellGoods(session, row->costType, int64_t{line->Price()} * count, row->goodsId, row->goodsCount, count);
  // Called only after SellGoods has returned, so a refused payment uses up nothing of either
  // limit.
  const auto note = [&](ShopSales& sales) { sales.counts.Set(row->id, CountIn(sales.counts, row->id) + count); };
  if (line->isLimitSingleCnt) note(session.role.State<ShopSales>());
  if (line->isLimitServerCnt) note(session.world.State<ShopSales>());
  return {bought};
}

// Removing the entry makes the full limit available again. Lines without the flag keep their
// counts, so their limit holds beyond the day.
void Restock(const World& world, ShopSales& sales) {
  for (const LobbyShop& row : world.tables.GetConfig<kx::path::TLobbyShop>()) {
    if (row.isClearLimitCnt == 1) sales.counts.Remove(row.id);
  }
}

// The random store.

constexpr int64_t DRAW_PERIOD = 8 * HOUR;

void DrawShelves(World& world, RandomShelves& shelves) {
  const int64_t midnight = world.clock.StartOf(world.clock.Today());
  // Draws fall on whole periods from midnight. At 09:30 one period has passed, so the next draw is
  // at 16:00. Assigning the whole struct also empties the shelves of the draw before.
  shelves = {.nextDraw = midnight + ((world.clock.Now() - midnight) / DRAW_PERIOD + 1) * DRAW_PERIOD};
  for (const auto& shelf : world.tables.GetConfig<kx::path::TRandomshopStorage>()) {
    std::vector<RandomShopCommodityBean> choice;
    for (const auto& offer : world.tables.GetConfig<kx::path::TRandomshopInfo>()) {
      // An offer is told apart by its id and rate together. What an earlier shelf has drawn is
      // left out, so that no offer stands on two shelves.
      const bool isDrawn = std::ranges::any_of(
          shelves.commodities, [&](const auto& drawn) { return drawn.id == offer.id && drawn.rate == offer.rate; });
      if (offer.id == shelf.dropIds && !isDrawn) choice.push_back({shelf.id, offer.id, offer.rate});
    }
    // A closed shelf, or one for which no offer is left, stays out of the list. Past this line the
    // choice has at least one entry, so the last index is never negative.
    if (shelf.isOpen != 1 || choice.empty()) continue;
    shelves.commodities.Add(choice[static_cast<size_t>(world.random.Whole(0, static_cast<int>(choice.size()) - 1))]);
  }
}

int64_t SecondsToDraw(const World& world, const RandomShelves& shelves) {
  return SecondsUp(world.clock.TimeLeft(shelves.nextDraw, DRAW_PERIOD));
}

/// Goods are drawn when the role comes to look, so that its red point stays on until then.
LobbyRandomShopListRep::Data ListShelves(Session& session, const LobbyRandomShopListReq::Data&) {
  auto& shelves = session.role.State<RandomShelves>();
  // The time is worked out again for the reply, because a draw moves it on.
  if (SecondsToDraw(session.world, shelves) == 0) DrawShelves(session.world, shelves);
  return {shelves.commodities, SecondsToDraw(session.world, shelves)};
}

LobbyRandomShopTimeRep::Data TellNextDraw(Session& session, const LobbyRandomShopTimeReq::Data&) {
  auto& shelves = session.role.State<RandomShelves>();
  // Draws only for a role that has never had shelves, so that there is a real time to tell.
  // Shelves that are overdue later on are left to ListShelves.
  if (shelves.nextDraw == 0) DrawShelves(session.world, shelves);
  return {SecondsToDraw(session.world, shelves), shelves.nextDraw};
}

LobbyBuyRandomShopItemRep::Data BuyFromShelf(Session& session, const LobbyBuyRandomShopItemReq::Data& ask) {
  auto& [world, role] = session;
  auto& shelves = role.State<RandomShelves>();
  // Overdue shelves are refused and not drawn anew here, since the client is still showing the old
  // goods.
  if (SecondsToDraw(world, shelves) == 0) throw Refusal(ShelvesChanged);
  // The client names the shelf, not the goods. DrawShelves puts at most one commodity on each, so
  // the shelf's id is enough to find it.
  const auto commodity = std::ranges::find(shelves.commodities, ask.itemId, &RandomShopCommodityBean::storageId);
  if (commodity == shelves.commodities.end()) throw Refusal(NotOnSale);
  const auto* shelf = world.tables.GetConfig<kx::path::TRandomshopStorage>().Get(ask.itemId);
  const auto* offer = world.tables.GetConfig<kx::path::TRandomshopInfo>().Get(commodity->id, commodity->rate);
  // The commodities are saved with the role, while shelf and offer are read from the tables each
  // time. A row that has gone since the draw makes the goods unavailable.
  if (!shelf || !offer) throw Refusal(NotOnSale);
  // With a limit of 5 and 3 bought, 2 more are allowed and 3 are refused.
  if (ask.purchaseCnt > offer->limitBuycount - commodity->buyCount) throw Refusal(SoldOut);

  // The price depends on how many were bought before, so it must be worked out before the count
  // below goes up.
  const int64_t price = kx::PriceOnShelf(*shelf, *offer, commodity->buyCount, ask.purchaseCnt).total;
  auto bought = SellGoods(session, offer->costType, price, offer->goodsId, offer->goodsCount, ask.purchaseCnt);
  // The iterator points into the role's saved state, so this lasts until the next draw. It comes
  // after the sale, so a failed payment leaves the count as it was.
  commodity->buyCount += ask.purchaseCnt;
  return {bought};
}

// The role's counts and the world's are cleared on separate occasions, each by the same Restock.
const Feature shops = {
    Saved<ShopSales>("shopSales"),
    Saved<RandomShelves>("randomShelves"),
    On<LobbyShopListReq, LobbyShopListRep>(ListLines),
    On<LobbyPurchaseItemReq, LobbyPurchaseItemRep>(BuyLine),
    On<LobbyRandomShopListReq, LobbyRandomShopListRep>(ListShelves),
    On<LobbyRandomShopTimeReq, LobbyRandomShopTimeRep>(TellNextDraw),
    On<LobbyBuyRandomShopItemReq, LobbyBuyRandomShopItemRep>(BuyFromShelf),
    On<LobbyRandomShopPushReq, LobbyRandomShopPushRep>(
        [](Session&, const LobbyRandomShopPushReq::Data&) { return LobbyRandomShopPushRep::Data(); }),
    When(DayBegins, [](World& world, Role& role) { Restock(world, role.State<ShopSales>()); }),
    When(WorldDayBegins, [](World& world) { Restock(world, world.State<ShopSales>()); }),
};

}  // namespace
}  // namespace server
