// VIP levels, which follow what a role has paid, and what they sell: bags, and more exchanges of diamonds for gold.

#include "config/kinds.hpp"
#include "server/lobby/occasions.hpp"
#include "server/lobby/store/products.hpp"
#include "server/lobby/store/store_codes.hpp"
#include "server/saved.hpp"

namespace server {

// A role's record here. Purchases only add to `points` and `specialBags`, while the DayBegins
// handler below empties `dailyBags` and `exchanges`.
struct Vip {
  int32_t points = 0;
  kxio::Map<int32_t, int32_t> specialBags, dailyBags;  ///< bought, by level; the daily ones today
  int32_t exchanges = 0;                               ///< today
};

namespace {

using kx::lobby::protocol::login::LobbyBuyGoldReq;
using kx::lobby::protocol::login::LobbyBuyGoldRes;
using kx::lobby::protocol::login::LobbySelectGoldReq;
using kx::lobby::protocol::login::LobbySelectGoldRes;
using kx::lobby::protocol::role::LobbyBuyVipBagRep;
using kx::lobby::protocol::role::LobbyBuyVipBagReq;

const kx::path::TVipLevel& VipLevels(const World& world) { return world.tables.GetConfig<kx::path::TVipLevel>(); }

/// A point for each diamond that it is worth.
void GainPoints(World& world, Role& role, const Product& product) {
  // The sum is made in 64 bits and capped at INT32_MAX, so that a large purchase can't wrap the
  // points into a negative number.
  int32_t& points = role.State<Vip>().points;
  points = static_cast<int32_t>(std::min<int64_t>(int64_t{points} + WorthInDiamonds(product), INT32_MAX));
  // Each row within reach is tried and the highest level wins, so the order of rows doesn't
  // matter. With prices of 100 and 500, 600 points pass both. A level that is already higher
  // stays.
  for (const auto& row : VipLevels(world)) {
    if (points >= row.payPrice) role.vip = std::max(role.vip, row.level);
  }
}

void ShowInProfile(Session& session, const Role& role, LobbyRoleInfoRep::Data& profile) {
  // Points and bags are shown to their owner alone; for anybody else's profile the fields stay as
  // they came.
  if (role.id != session.role.id) return;
  const Vip& vip = role.State<Vip>();
  profile.curVipPoint = vip.points;
  // The top level has no next row and needs 0 more. If the next level costs 500 and the role has
  // 320 points, it needs 180.
  const auto* next = VipLevels(session.world).Get(role.vip + 1);
  profile.needVipPoint = next ? static_cast<int32_t>(next->payPrice) - vip.points : 0;
  profile.specialGiftBagNumMap = vip.specialBags;
  profile.dailyGiftBagNumMap = vip.dailyBags;
}

LobbyBuyVipBagRep::Data BuyVipBag(Session& session, const LobbyBuyVipBagReq::Data& ask) {
  constexpr int32_t DAILY = 1, SPECIAL = 2;
  auto& [world, role] = session;
  const auto* row = VipLevels(world).Get(ask.vipLevel);
  // Other types have to be refused here, because whatever isn't daily counts as special further
  // down.
  if (!row || (ask.type != DAILY && ask.type != SPECIAL)) throw Refusal(NotOnSale);
  if (role.vip < row->level) throw Refusal(VipTooLow);
  const bool isDaily = ask.type == DAILY;
  // A reference into the role's state, so that `Set` below changes the stored counts.
  auto& bags = isDaily ? role.State<Vip>().dailyBags : role.State<Vip>().specialBags;
  const int32_t bought = CountIn(bags, row->level);
  if (bought >= (isDaily ? row->dailyGiftBagMaxNum : row->specialGiftBagMaxNum)) throw Refusal(SoldOut);
  // The bag is counted only after this returns: if the deal throws, the role's limit is untouched.
  Exchange(world, role, {{Good::DIAMONDS, isDaily ? row->dailyGiftBagPrice : row->specialGiftBagPrice}},
           ParseGoods(isDaily ? row->dailyGiftBag : row->specialGiftBag, ",", "|"));
  bags.Set(row->level, bought + 1);
  return {};
}

// BuyGold asks this too, so the number shown and the limit enforced can't differ. A privilege of 2
// makes 3 + 2 = 5 a day.
LobbySelectGoldRes::Data CountExchanges(Session& session, const LobbySelectGoldReq::Data&) {
  constexpr int32_t USUAL_EXCHANGES = 3;
  return {session.role.State<Vip>().exchanges,
          USUAL_EXCHANGES + VipLevels(session.world).Privileges(session.role.vip).pressGoldPlusNum};
}

LobbyBuyGoldRes::Data BuyGold(Session& session, const LobbyBuyGoldReq::Data&) {
  constexpr int32_t ONE_LUCKY_IN = 5;
  auto& [world, role] = session;
  const auto [made, allowed] = CountExchanges(session, {});
  // Rows go by the day's exchange: after 2 made, row 3 sets the price. A table that ends early
  // stops the exchanges as the allowance does.
  const auto* row = world.tables.GetConfig<kx::path::TLobbyGold>().Get(made + 1);
  if (made >= allowed || !row) throw Refusal(NoExchangesLeft);
  const int32_t rate = world.random.Whole(1, ONE_LUCKY_IN) == 1 ? 2 : 1;
  Exchange(world, role, {{Good::DIAMONDS, row->diamond}}, {{Good::GOLD, row->gold * rate}});
  // Gems and money are read after the deal, and the counter rises last, so a refused exchange uses
  // up nothing.
  return {role.gem, role.money, row->diamond, row->gold * rate, rate, ++role.State<Vip>().exchanges};
}

const Feature vip = {
    Saved<Vip>("vip"),
    On<LobbyBuyVipBagReq, LobbyBuyVipBagRep>(BuyVipBag),
    On<LobbySelectGoldReq, LobbySelectGoldRes>(CountExchanges),
    On<LobbyBuyGoldReq, LobbyBuyGoldRes>(BuyGold),
    When(ProductCredited, GainPoints),
    When(ProfileAsked, ShowInProfile),
    When(RoleInfoAsked,
         [](Session& session, LobbySynRoleInfoRep::Data& info) { info.costPrice = session.role.State<Vip>().points; }),
    When(DayBegins,
         [](World&, Role& role) {
           // The special bags are left alone, so their limit holds across days. With `exchanges`
           // at 0 the prices start again from row 1.
           role.State<Vip>().dailyBags = {};
           role.State<Vip>().exchanges = 0;
         }),
};

}  // namespace
}  // namespace server
