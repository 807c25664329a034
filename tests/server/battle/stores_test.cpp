// What the market and the packs of a battle refuse, and what a battle counts for its roles.

#include "config/kinds.hpp"
#include "protocol/ls/bubble.hpp"
#include "protocol/ls/market.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/lobby/deeds.hpp"
#include "server/lobby/mail.hpp"
#include "server/lobby/store/products.hpp"
#include "tests/server/battle/field.hpp"

namespace server {
namespace {

using namespace kx::ls::protocol::bubble;
using namespace kx::ls::protocol::market;

// Ada's trade office and short forms of her requests. The members are initialised before the
// constructor's body runs, so the office already stands when its home is set to her capital.
struct BattleStores : FieldTest {
  static constexpr int32_t WAR_CHEST = 512, CONVOY = 501;

  BattleStores() { office.home = me.commander.capital; }
  TradingMarketInfoRes::Data Look() { return me.Ask<TradingMarketInfoReq, TradingMarketInfoRes>({office.Id()}); }
  int32_t Buy(int32_t ware) { return me.Ask<TradingMarketBuyReq, TradingMarketBuyRes>({office.Id(), ware}).retCode; }
  int32_t Collect(int32_t level) { return me.Ask<GiftRecieveReq, GiftRecieveRep>({WAR_CHEST, level}).code; }

  // A reference to the role itself, so the tests see what a purchase takes and can change gems or
  // the day for the next request.
  Role& role = me.commander.role;
  Unit& office = Put(Kind::TRADE_OFFICE, At(0));
};

TEST_F(BattleStores, SellEachWareOnceAndOnlyToWhoCanPay) {
  const auto wares = Look().wares;
  // Both references point into the local copy of the offer, so they keep their values while
  // purchases change the market itself.
  const TradingMarketWare &forGoods = wares[0], &forDiamonds = wares[2];
  // Paying away exactly what the office holds empties it of the ware's price. With the gems at 0
  // as well, both ways of paying have to fail.
  Pay(office, {{forGoods.costId, AmountHeld(office, forGoods.costId)}});
  role.gem = 0;
  EXPECT_EQ(Buy(forGoods.instanceId), NotEnoughStock);
  EXPECT_EQ(Buy(forDiamonds.instanceId), NotEnoughGems);

  // The office gets the exact price back, so a purchase must leave 0 of it. A second charge by the
  // refused repeat would be noticed, too.
  Receive(office, {{forGoods.costId, forGoods.costNumber}});
  const int32_t before = AmountHeld(office, forGoods.goodsId);
  EXPECT_EQ(Buy(forGoods.instanceId), Success);
  EXPECT_EQ(Buy(forGoods.instanceId), BoughtAlready);
  EXPECT_EQ(AmountHeld(office, forGoods.costId), 0);
  EXPECT_EQ(AmountHeld(office, forGoods.goodsId), before + forGoods.goodsNumber);

  // The clock is moved directly, without running the battle. The ware asked for next hasn't been
  // bought before, so the refusal can only come from the time.
  battle.seconds += 30 * 60;
  EXPECT_EQ(Buy(wares[1].instanceId), OfferIsOver);
  me.Send<TradingMarketInfoReq>({Capital().Id()});
  EXPECT_EQ(me.Complaint(), NoMarketHere);
}

TEST_F(BattleStores, RefreshAtTheirOwnPriceAndWithinTheirLimit) {
  // The request names a price of its own, and a negative one is refused instead of paying her.
  me.Send<TradingMarketRefreshReq>({office.Id(), Good::MARKET_NEWS, 1, -5});
  EXPECT_EQ(me.Complaint(), PriceHasChanged);
  Grant(world, role, {{Good::MARKET_NEWS, 1}});
  // Six requests meet a limit of five. The first takes the granted market news and the other four
  // cost 10 gems each, so 500 becomes 460; the 999 named by the client is never charged.
  for (int i = 0; i < 6; ++i) me.Send<TradingMarketRefreshReq>({office.Id(), 0, 0, 999});
  EXPECT_EQ(me.Complaint(), NoRefreshLeft);
  EXPECT_EQ(role.gem, 500 - 4 * 10);
  // The limit belongs to the day: with the next one all five refreshes are back.
  ++role.day;
  EXPECT_EQ(Look().refreshNum, 5);
}

// Buying the pack and reaching a level are separate conditions. Level 5 is refused first for want
// of the pack's level and paid after the experience, and the gems and crystals at the end show
// that the refused repeat paid nothing.
TEST_F(BattleStores, PayEachLevelOfABoughtPackOnce) {
  const auto buy = [&](int32_t pack) { return me.Ask<GiftPackageBuyReq, GiftPackageBuyRep>({pack, 2}).code; };
  EXPECT_EQ(Collect(1), NotEarnedYet);
  EXPECT_EQ(buy(511), OfferIsOver) << "of another battlefield";
  EXPECT_EQ(buy(WAR_CHEST), Success);
  EXPECT_EQ(buy(WAR_CHEST), BoughtAlready);
  EXPECT_EQ(Collect(5), NotEarnedYet);
  GainExperience(me.commander, 3000);
  EXPECT_EQ(Collect(5), Success);
  EXPECT_EQ(Collect(5), CollectedAlready);
  EXPECT_EQ(std::pair(role.gem, role.crystal), std::pair(400, 200));
}

// Neither the client's refresh message nor its request to buy makes the pack count as bought. Only
// Credit, called on the server, does that.
TEST_F(BattleStores, GiveAPaidPackWithoutBeingToldButNotOnAClientsWord) {
  constexpr int32_t LEND_LEASE = 521, ITS_PRODUCT = 31;
  Role& buyer = NewRole("Bo");
  Client other(world.Match(buyer, 102), buyer);
  const auto isBought = [&] {
    return other.Ask<GiftPackageRecieveListReq, GiftPackageRecieveListRep>({LEND_LEASE}).bought;
  };
  other.Send<RefreshGiftReq>({ITS_PRODUCT});
  other.Send<GiftPackageBuyReq>({LEND_LEASE, 2});
  EXPECT_FALSE(isBought());
  Credit(world, buyer, *world.tables.GetConfig<kx::path::TPayPrototype>().Get(ITS_PRODUCT), "1");
  EXPECT_TRUE(isBought());
}

// Once the battle has ended, what was earned comes by mail, further purchases are refused without
// taking gems, and a payment that arrives late is kept for the buyer's next battle.
TEST_F(BattleStores, SellNothingForABattleThatIsOverAndKeepNothingBack) {
  constexpr int32_t LEND_LEASE = 521, ITS_PRODUCT = 31;
  me.Ask<GiftPackageBuyReq, GiftPackageBuyRep>({WAR_CHEST, 2});
  GainExperience(me.commander, 3000);
  battle.End();
  EXPECT_EQ(CountIn(role.State<Mailbox>().mails.Last().goods, Good::CRYSTALS), 100)
      << "that of level 5, which he hasn't collected";
  EXPECT_NE(Collect(5), Success);
  const int32_t diamonds = role.gem;
  me.Ask<GiftPackageNewBuyReq, L2CGiftNewRep>({CONVOY, {{Good::DIAMONDS, 40}}});
  // The refusal must come before the payment: the request offers 40 diamonds, and the gems have to
  // stay as they were.
  EXPECT_EQ(me.Complaint(), NoBattle);
  EXPECT_EQ(role.gem, diamonds);

  const auto& product = *world.tables.GetConfig<kx::path::TPayPrototype>().Get(ITS_PRODUCT);
  Role& buyer = NewRole("Bo");
  // The order of the two rounds matters. In the first the battle ends between order and payment,
  // so a new order throws, and the credited pack isn't bought there. The second round credits
  // nothing itself; the pack is bought in it thanks to the payment of the first.
  for (const bool isOver : {true, false}) {
    Client other(world.Match(buyer, 102), buyer);
    ProductOrdered(world, buyer, product);
    if (isOver) {
      other.commander.battle.End();
      EXPECT_THROW(ProductOrdered(world, buyer, product), Refusal);
      Credit(world, buyer, product, "1");
    }
    const auto pack = other.Ask<GiftPackageRecieveListReq, GiftPackageRecieveListRep>({LEND_LEASE});
    EXPECT_NE(pack.bought, isOver) << "it waits for the next battle";
  }
}

TEST_F(BattleStores, OfferTheCapitalsPackageForAWhile) {
  // The request lists the goods with which she means to pay. The server checks them against what
  // she holds, so naming them isn't enough.
  const auto unlock = [&](int32_t diamonds) {
    return me.Ask<GiftPackageNewBuyReq, L2CGiftNewRep>({CONVOY, {{Good::ORDERS_1, 2}, {Good::DIAMONDS, diamonds}}})
        .success;
  };
  EXPECT_FALSE(unlock(0)) << "he hasn't the goods that he names";
  // After an hour the offer itself has run out, which is now the reason for the refusal. Neither
  // attempt may have cost a gem.
  battle.seconds += 3600;
  EXPECT_FALSE(unlock(40));
  EXPECT_EQ(me.Complaint(), OfferIsOver);
  EXPECT_EQ(role.gem, 500);
}

TEST_F(BattleStores, BattlesCountAsJoinedFinishedAndWon) {
  Commander &second = battle.Join(NewRole("Bo")), &quitter = battle.Join(NewRole("Cy"));
  Put(Kind::STUART, At(100), Side::Own, 500);
  // The flag is set by hand, so that Cy counts as having given up without the other effects of a
  // surrender. He joined, but the end of the battle counts neither as finished nor as won for him.
  quitter.hasGivenUp = true;
  battle.End();
  // The three counts stand in the order joined, finished, won, and the joined one is counted for
  // this battlefield alone.
  const auto deedsOf = [](const Commander& commander) {
    return std::array{CountOf(commander.role, Deed::JoinSpecifiedBattleTimes, GANNET_STRAIT),
                      CountOf(commander.role, Deed::FinishBattleTimes), CountOf(commander.role, Deed::WinBattleTimes)};
  };
  EXPECT_THAT(deedsOf(me.commander), testing::ElementsAre(1, 1, 1));
  EXPECT_THAT(deedsOf(second), testing::ElementsAre(1, 1, 0));
  EXPECT_THAT(deedsOf(quitter), testing::ElementsAre(1, 0, 0));
}

}  // namespace
}  // namespace server
