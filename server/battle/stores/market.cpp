// The market of trade offices. A commander has one set of wares, whichever office he asks at; they are paid from the
// stock of that office's city.

#include "protocol/ls/market.hpp"

#include "config/kinds.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/logs/journal.hpp"
#include "server/battle/stores/barter.hpp"
#include "server/handlers.hpp"
#include "server/lobby/goods.hpp"
#include "server/saved.hpp"

namespace server {

// The wares are replaced as a whole at each draw, while `lastWare` goes on counting across draws.
// A `nextDraw` of 0 makes the first look at the market draw the first wares.
struct Market {
  kxio::List<kx::ls::protocol::market::TradingMarketWare> wares;
  int32_t lastWare = 0;  ///< no number is used twice, so that a ware of an earlier draw can't be bought
  int64_t nextDraw = 0;  ///< on the battle's clock
  int32_t day = 0;
  int32_t refreshes = 0;  ///< on that day
};

namespace {

using namespace kx::ls::protocol::market;

// The refreshes are those that he has before privileges; `RefreshesLeft` adds what these grant.
constexpr int32_t WARES = 12, REFRESHES_A_DAY = 5;
constexpr int64_t DRAW_EVERY = 30 * MINUTE;
/// What a refresh costs.
constexpr int32_t NEWS_A_REFRESH = 1;

struct Commodity {
  int32_t goods;
  int32_t worth;  ///< in money
};
constexpr Commodity COMMODITIES[] = {{Good::MONEY, 1},  {Good::PEOPLE, 4}, {Good::STEEL, 2},
                                     {Good::RUBBER, 4}, {Good::OIL, 3},    {Good::RARE_METAL, 8}};
// Kept out of the list above, so that diamonds can be asked as a price but are never drawn as the
// goods on sale.
constexpr Commodity DIAMOND = {Good::DIAMONDS, 120};

/// The trader keeps a fifth, except on a bargain. Every third ware is sold for diamonds.
TradingMarketWare DrawWare(base::Random& random, int32_t number) {
  constexpr int32_t KINDS = std::size(COMMODITIES), LOT = 600;
  const int32_t sold = random.Whole(0, KINDS - 1);
  const Commodity& got = COMMODITIES[sold];
  // The step from the goods sold is at least 1 and less than the number of kinds, so a ware never
  // costs what it gives. From index 4 a step of 3 leads to 7, which wraps round to 1. The numbers
  // of a draw are consecutive, so four of its twelve wares are for diamonds.
  const Commodity& paid = number % 3 == 0 ? DIAMOND : COMMODITIES[(sold + random.Whole(1, KINDS - 1)) % KINDS];
  const bool isBargain = random.Whole(1, 5) == 1;
  // For a worth of 1200 the price is 1440, or 960 on a bargain.
  const int32_t worth = LOT * random.Whole(1, 4), price = worth * (isBargain ? 4 : 6) / 5;
  // Both worths are turned into amounts of goods here. A worth of 1200 gives 600 steel, and the
  // ordinary price of 1440 is 360 rubber or 12 diamonds. With this lot and these worths each
  // division comes out whole; other numbers might lose a remainder.
  return {number, got.goods, worth / got.worth, paid.goods, price / paid.worth, false, isBargain};
}

// Wares that were bought vanish along with the rest. The next draw is counted from now, so a
// refresh that he pays for also puts off the free one. Counting that refresh is left to the
// caller.
void DrawWares(Commander& commander) {
  Market& market = commander.State<Market>();
  market.wares = {};
  for (int32_t i = 0; i < WARES; ++i) market.wares.Add(DrawWare(commander.battle.world.random, ++market.lastWare));
  market.nextDraw = commander.battle.Elapsed() + DRAW_EVERY;
}

/// As of now.
Market& MarketOf(Commander& commander) {
  Market& market = commander.State<Market>();
  // However many periods have gone by since the last look, this makes one draw.
  if (commander.battle.Elapsed() >= market.nextDraw) DrawWares(commander);
  // Stores today and compares the day that was there before, so the count goes back to 0 on the
  // first look of a new day. Code that reads `refreshes` has to come through here first, or it
  // sees the count of an earlier day.
  if (std::exchange(market.day, commander.role.day) != commander.role.day) market.refreshes = 0;
  return market;
}

// The command that a unit knows decides whether it is a trade office, not its kind. One that is
// beaten doesn't trade.
Unit& TradeOffice(const Commander& commander, const MapObjId& id) {
  constexpr int32_t TRADE = 64;  // the command
  Unit& office = commander.Own(id);
  if (!office.Knows(TRADE) || office.IsBeaten()) throw Refusal(NoMarketHere);
  return office;
}

// With 2 more by privilege and 3 used, 4 are left. This can exceed the `refreshMaxNum` that
// clients are told, which leaves privileges out.
int32_t RefreshesLeft(Commander& commander) {
  return REFRESHES_A_DAY + PrivilegesOf(commander).tradeRefreshPlusNum - MarketOf(commander).refreshes;
}

TradingMarketInfoRes::Data DescribeMarket(Commander& commander, const Unit& office) {
  // Comes first, as it may draw new wares. After it the next draw lies ahead, so the time told
  // below is above 0.
  const Market& market = MarketOf(commander);
  TradingMarketInfoRes::Data reply{.id = office.Id(),
                                   .nextRefreshTime = market.nextDraw - commander.battle.Elapsed(),
                                   .diamond = commander.role.gem,
                                   .wares = market.wares,
                                   .refreshNum = RefreshesLeft(commander),
                                   .refreshMaxNum = REFRESHES_A_DAY,
                                   .goodsId = Good::MARKET_NEWS,
                                   .costNum = NEWS_A_REFRESH,
                                   .maxNum = Owned(commander.role, Good::MARKET_NEWS)};
  // The amounts are those of the city that this office belongs to, so they differ from office to
  // office while the wares stay the same.
  for (const Commodity& commodity : COMMODITIES) *reply.Stock(commodity.goods) = AmountHeld(office, commodity.goods);
  return reply;
}

TradingMarketInfoRes::Data TellMarket(Commander& commander, const TradingMarketInfoReq::Data& ask) {
  return DescribeMarket(commander, TradeOffice(commander, ask.id));
}

TradingMarketBuyRes::Data BuyWare(Commander& commander, const TradingMarketBuyReq::Data& ask) {
  Unit& office = TradeOffice(commander, ask.id);
  // Has to be a reference: the mark set at the end must reach the saved market. This call may also
  // draw anew, and then a number from the old wares is no longer found.
  auto& wares = MarketOf(commander).wares;
  const auto ware = std::ranges::find(wares, ask.wareId, &TradingMarketWare::instanceId);
  if (ware == wares.end()) throw Refusal(OfferIsOver);
  if (ware->wasBought) throw Refusal(BoughtAlready);
  // Paid before the ware is marked, so that a refusal thrown in the barter leaves it on sale.
  Barter(commander, &office, {{ware->costId, ware->costNumber}}, {{ware->goodsId, ware->goodsNumber}});
  WriteLog(commander, LogKind::Traded, office.Place(), {{"city", CentreOf(office).seen.name}});
  ware->wasBought = true;
  return {.id = ask.id, .wareId = ask.wareId};
}

TradingMarketRefreshDiamondRes::Data TellRefreshPrice(Commander& commander,
                                                      const TradingMarketRefreshDiamondReq::Data& ask) {
  if (RefreshesLeft(commander) < 1) throw Refusal(NoRefreshLeft);
  // The price of a refresh for one who has no news to give. The client sends back what it agreed
  // to as `costDiamond`.
  return {ask.id, NEWS_A_REFRESH * DiamondsFor(commander, Good::MARKET_NEWS)};
}

TradingMarketInfoRes::Data RefreshMarket(Commander& commander, const TradingMarketRefreshReq::Data& ask) {
  Unit& office = TradeOffice(commander, ask.id);
  // Also brings the day up to date through `MarketOf`, which the direct increment below relies on.
  // The payment comes before the count and the draw, so a refusal costs him neither a refresh nor
  // his present wares.
  if (RefreshesLeft(commander) < 1) throw Refusal(NoRefreshLeft);
  Barter(commander, &office, GoodsOrDiamonds(commander, Good::MARKET_NEWS, NEWS_A_REFRESH, ask.costDiamond), {});
  ++commander.State<Market>().refreshes;
  DrawWares(commander);
  return DescribeMarket(commander, office);
}

const Feature tradingMarket = {
    Saved<Market>("market"),
    On<TradingMarketInfoReq, TradingMarketInfoRes>(TellMarket),
    On<TradingMarketBuyReq, TradingMarketBuyRes>(BuyWare),
    On<TradingMarketRefreshDiamondReq, TradingMarketRefreshDiamondRes>(TellRefreshPrice),
    On<TradingMarketRefreshReq, TradingMarketInfoRes>(RefreshMarket),
};

}  // namespace
}  // namespace server
