/*
 * Keeps what a role owns in two places, purses that are fields of the role and stacks in its bag,
 * behind one set of goods ids. Exchange checks the whole price and the whole gain before
 * ChangeOwned touches the first balance; levels and deeds follow after that. Sums and products are
 * worked out in 64 bits and pass through Countable, so one that is negative or too large ends in a
 * Refusal instead of wrapping.
 */
#include "server/lobby/goods.hpp"

#include <limits>

#include "base/text.hpp"
#include "config/goods.hpp"
#include "config/kinds.hpp"
#include "config/role.hpp"
#include "server/lobby/deeds.hpp"
#include "server/lobby/occasions.hpp"
#include "server/saved.hpp"
#include "server/testers.hpp"

namespace server {
namespace {

int32_t Countable(int64_t count) {
  if (count < 0) throw Refusal(BadGoods);
  if (count > std::numeric_limits<int32_t>::max()) throw Refusal(TooManyGoods);
  return static_cast<int32_t>(count);
}

/// Null for goods that lie in the bag.
int32_t RoleRecord::*PurseFor(int32_t goods) {
  switch (goods) {
    case Good::EXPERIENCE:
      return &Role::exp;
    case Good::GOLD:
      return &Role::money;
    case Good::DIAMONDS:
      return &Role::gem;
    case Good::CRYSTALS:
      return &Role::crystal;
    default:
      return nullptr;
  }
}

Code LackOf(int32_t goods) {
  switch (goods) {
    case Good::GOLD:
      return NotEnoughMoney;
    case Good::DIAMONDS:
      return NotEnoughGems;
    case Good::CRYSTALS:
      return NotEnoughCrystals;
    case Good::HORN:
      return NoHorns;
    default:
      return NotEnoughGoods;
  }
}

Code CheckPrice(const Role& role, const GoodsCounts& price) {
  for (const auto& [goods, count] : price) {
    // Experience can be gained but never paid, so it is refused as a price even when the role has
    // enough.
    if (count < 0 || goods == Good::EXPERIENCE) return BadGoods;
    if (Owned(role, goods) < count) return LackOf(goods);
  }
  return Success;
}

void ChangeOwned(World& world, Role& role, int32_t goods, int32_t change) {
  if (const auto purse = PurseFor(goods)) {
    role.*purse += change;
    return;
  }
  auto& stacks = role.State<Bag>().stacks;
  Bag::Stack& stack = stacks.GetOrAdd(goods);
  // A change of 0 adds an empty stack that the last line takes out again, so the bag keeps no
  // stack with a count of 0.
  stack.count += change;
  if (change > 0) stack.updateTime = world.clock.Now();
  if (stack.count == 0) stacks.Remove(goods);
}

/// At the highest level the bar fills and stays full.
void RaiseLevel(const World& world, Role& role) {
  const auto& levels = world.tables.GetConfig<kx::path::TLobbyRoleLevel>();
  // With 250 experience on a level that takes 100, and 200 for the next, the role goes up once and
  // keeps 150. The level is raised only after its own cost has been read.
  while (levels.Get(role.level + 1) && role.exp >= world.ExpOfLevel(role.level)) {
    role.exp -= world.ExpOfLevel(role.level++);
  }
  role.exp = std::min(role.exp, world.ExpOfLevel(role.level));
}

std::string GiveGoods(Session& session, Arguments& words) {
  const int32_t goods = words.Number();
  Grant(session.world, session.role, {{goods, words.Number()}});
  // For experience this is what RaiseLevel has left, which can be less than before the gift.
  return fmt::format("you have {} of goods {} now", Owned(session.role, goods), goods);
}

const Feature owning = {
    Saved<Bag>("bag"),
    When(SigningIn,
         [](Session& session, LobbyLoginRep::Data& reply) { reply.hornCnt = Owned(session.role, Good::HORN); }),
    Command("give", "GOODS COUNT", GiveGoods),
};

}  // namespace

int32_t CountIn(const GoodsCounts& counts, int32_t goods) {
  const int32_t* count = counts.Find(goods);
  return count ? *count : 0;
}

int32_t Owned(const Role& role, int32_t goods) {
  if (const auto purse = PurseFor(goods)) return role.*purse;
  const Bag::Stack* stack = role.State<Bag>().stacks.Find(goods);
  return stack ? stack->count : 0;
}

bool CanSpend(const Role& role, const GoodsCounts& price) { return CheckPrice(role, price) == Success; }

void Exchange(World& world, Role& role, const GoodsCounts& price, const GoodsCounts& gain) {
  // Relies on Success converting to false.
  if (const Code lack = CheckPrice(role, price)) throw Refusal(lack);
  for (const auto& [goods, count] : gain) {
    const bool isKnown = PurseFor(goods) || world.tables.GetConfig<kx::path::TGoods>().Get(goods);
    if (!isKnown || count < 0) throw Refusal(BadGoods);
    // Called only for its refusal. The price is taken off first, as goods may stand on both sides:
    // 100 owned, 30 paid and 50 gained make 120.
    Countable(int64_t(Owned(role, goods)) - CountIn(price, goods) + count);
  }

  for (const auto& [goods, count] : price) ChangeOwned(world, role, goods, -count);
  for (const auto& [goods, count] : gain) ChangeOwned(world, role, goods, count);
  if (gain.Contains(Good::EXPERIENCE)) RaiseLevel(world, role);

  // The amounts come from price and gain, not from the balances, so experience that is cut off at
  // the highest level still counts in full.
  Count(world, role, Deed::CostDiamondCount, {.amount = CountIn(price, Good::DIAMONDS)});
  Count(world, role, Deed::GainDiamond, {.amount = CountIn(gain, Good::DIAMONDS)});
  Count(world, role, Deed::GainMoney, {.amount = CountIn(gain, Good::GOLD)});
  Count(world, role, Deed::RoleExp, {.amount = CountIn(gain, Good::EXPERIENCE)});
}

GoodsCounts CrystalsOrDiamonds(const Role& role, int32_t price) {
  // A price of 30 with 12 crystals held becomes 12 crystals and 18 diamonds. Whether the role has
  // the diamonds shows only when the price is checked or spent.
  const int32_t held = std::min(price, Owned(role, Good::CRYSTALS));
  return {{Good::CRYSTALS, held}, {Good::DIAMONDS, price - held}};
}

GoodsCounts Times(const GoodsCounts& goods, int32_t factor) {
  if (factor < 1) throw Refusal(BadGoods);
  GoodsCounts product;
  for (const auto& [id, count] : goods) product.Add(id, Countable(int64_t(count) * factor));
  return product;
}

void AddGoods(GoodsCounts& sum, const GoodsCounts& more) {
  // The inner check stops a negative count from lowering the sum, the outer one a sum that is too
  // large.
  for (const auto& [goods, count] : more) sum.Set(goods, Countable(int64_t(CountIn(sum, goods)) + Countable(count)));
}

GoodsCounts ParseGoods(const kxio::Text& text, std::string_view between, std::string_view within) {
  GoodsCounts goods;
  for (const auto& entry : base::ParseRows(text.Stored(), between, within)) {
    // Goods that are named twice add up: "13,200|13,50" gives 250 of 13. Fields after the second
    // are ignored.
    if (entry.size() >= 2) AddGoods(goods, {{entry[0], entry[1]}});
  }
  return goods;
}

}  // namespace server
