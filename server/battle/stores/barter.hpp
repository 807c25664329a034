#pragma once

#include "server/battle/commander.hpp"

namespace server {

/// Takes a price and gives goods, all or nothing. Resources, supplies and weapons lie in the stock that `at` uses;
/// diamonds and all other goods are the role's. Once the battle is over nothing is sold, and those goods come by mail.
void Barter(Commander& commander, Unit* at, const Amounts& price, const Amounts& gain);

/// The diamonds that the lobby's store asks for one of these goods. Refuses goods that it doesn't sell.
int32_t DiamondsFor(const Commander& commander, int32_t goods);

/// What unlocks or refreshes something: `count` of the goods, and diamonds for those that the role lacks. Refuses when
/// that is more diamonds than the player has agreed to.
Amounts GoodsOrDiamonds(const Commander& commander, int32_t goods, int32_t count, int32_t agreedDiamonds);

}  // namespace server
