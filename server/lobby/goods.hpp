#pragma once

#include <string_view>

#include "config/kinds.hpp"
#include "server/world.hpp"

/// What a role owns in the lobby, and the only way in which it changes:
///
///   Exchange(world, role, Times({{Good::DIAMONDS, row.price}}, ask.count), Times(ParseGoods(row.goods), ask.count));
///
/// Each call does all of it, or nothing and throws a Refusal that tells the player why.
namespace server {

using kx::Good;

/// Counts by the ids of the goods table, as messages carry them.
using GoodsCounts = kxio::Map<int32_t, int32_t>;

/// All that a role owns besides experience, money, diamonds and crystals. Read it as `role.State<Bag>()`.
struct Bag {
  struct Stack {
    int32_t count = 0;       ///< above 0
    int64_t updateTime = 0;  ///< when it last grew
  };
  kxio::Map<int32_t, Stack> stacks;  ///< by goods
};

int32_t Owned(const Role& role, int32_t goods);
bool CanSpend(const Role& role, const GoodsCounts& price);

/// Refuses goods that the table doesn't know, counts below zero, a price that the role can't pay without the gain, and
/// more than can be counted.
void Exchange(World& world, Role& role, const GoodsCounts& price, const GoodsCounts& gain);
inline void Grant(World& world, Role& role, const GoodsCounts& gain) { Exchange(world, role, {}, gain); }
inline void Spend(World& world, Role& role, const GoodsCounts& price) { Exchange(world, role, price, {}); }

/// A price in crystals, with a diamond for each that the role lacks.
GoodsCounts CrystalsOrDiamonds(const Role& role, int32_t price);

/// So many times as much. Refuses a factor below 1, as a client may send it.
GoodsCounts Times(const GoodsCounts& goods, int32_t factor);
/// 0 for what isn't there.
int32_t CountIn(const GoodsCounts& counts, int32_t goods);
/// Adds `more` to `sum`.
void AddGoods(GoodsCounts& sum, const GoodsCounts& more);
/// Goods as tables write them: "13,200|8086,1". Entries without a count are skipped.
GoodsCounts ParseGoods(const kxio::Text& text, std::string_view between = "|", std::string_view within = ",");

}  // namespace server
