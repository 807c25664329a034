/*
 * Moves goods between a role, a city's stock and the mail. Barter splits price and gain by who
 * keeps them, checks the stock, settles the role's part and then the stock's. Once the battle is
 * over it turns to mail instead. GoodsOrDiamonds works out a price, with DiamondsFor giving the
 * cost of what is missing.
 */
#include "server/battle/stores/barter.hpp"

#include "config/battlefield.hpp"
#include "config/goods.hpp"
#include "config/kinds.hpp"
#include "config/store.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/rivals/rivals.hpp"
#include "server/lobby/mail.hpp"
#include "server/words.hpp"

namespace server {
namespace {

struct SortedGoods {
  Amounts ofStock, ofRole;
};

SortedGoods SortByKeeper(const World& world, const Amounts& amounts) {
  constexpr int32_t SUPPLIES = 1, WEAPONS = 3;  // types of goods, with resources between them
  SortedGoods sorted;
  for (const auto& [goods, amount] : amounts) {
    const auto* row = world.tables.GetConfig<kx::path::TGoods>().Get(goods);
    // Types 1 to 3 belong to the stock; other types, and goods without a row, are the role's.
    const bool isStocked = row && row->goodsType >= SUPPLIES && row->goodsType <= WEAPONS;
    // Zero amounts are dropped, so an empty part means that there is nothing to move.
    if (amount != 0) (isStocked ? sorted.ofStock : sorted.ofRole).Add(goods, amount);
  }
  return sorted;
}

/// One mail holds all that he hadn't collected when the battle ended.
void SendAfter(const Commander& commander, const Amounts& goods) {
  const Battle& battle = commander.battle;
  if (goods.IsEmpty() || IsRival(commander)) return;
  // The id depends on the battle alone, so every call for the same battle uses the same one.
  SendMail(battle.world, commander.role,
           {.id = -battle.id,
            .title = Words("MAIL_UNCOLLECTED"),
            .content = Words("MAIL_UNCOLLECTED_TEXT", battle.rules.name),
            .goods = goods});
}

}  // namespace

void Barter(Commander& commander, Unit* at, const Amounts& price, const Amounts& gain) {
  World& world = commander.battle.world;
  const SortedGoods paid = SortByKeeper(world, price), got = SortByKeeper(world, gain);
  if (commander.battle.IsOver()) {
    if (!price.IsEmpty()) throw Refusal(NoBattle);
    // Only the role's goods are sent; those for the stock lapse with the battle.
    return SendAfter(commander, got.ofRole);
  }
  const bool needsStock = !paid.ofStock.IsEmpty() || !got.ofStock.IsEmpty();
  // A barter of the role's goods alone needs no city, so `at` may then be null.
  if (needsStock && (!at || !CityOf(*at))) throw Refusal(NoCityToStore);
  if (needsStock && !CanPay(*at, paid.ofStock)) throw Refusal(NotEnoughStock);
  // Comes after the checks of the stock and before any change to it: if the role's part is
  // refused, the stock is still untouched.
  Exchange(world, commander.role, paid.ofRole, got.ofRole);
  commander.NoteChange();
  if (!needsStock) return;
  Pay(*at, paid.ofStock);
  Receive(*at, got.ofStock);
}

int32_t DiamondsFor(const Commander& commander, int32_t goods) {
  const auto* ware = commander.battle.world.tables.GetConfig<kx::path::TLobbyShop>().Get(goods);
  if (!ware) throw Refusal(NotEnoughGoods);
  return ware->originalPrice;
}

Amounts GoodsOrDiamonds(const Commander& commander, int32_t goods, int32_t count, int32_t agreedDiamonds) {
  // With 5 needed, 3 owned and a price of 10 diamonds, 2 are missing: the result is 3 goods and 20
  // diamonds.
  const int32_t missing = count - Owned(commander.role, goods);
  if (missing <= 0) return {{goods, count}};
  const int32_t diamonds = missing * DiamondsFor(commander, goods);
  // A lower price than agreed passes, and only the lower one is charged.
  if (diamonds > agreedDiamonds) throw Refusal(PriceHasChanged);
  return {{goods, count - missing}, {Good::DIAMONDS, diamonds}};
}

}  // namespace server
