// The package that a capital's level brings on offer, and the red points of a battle's events window. The time of an
// offer runs from the moment at which the commander first hears of it.

#include "config/kinds.hpp"
#include "config/rewards.hpp"
#include "protocol/ls/bubble.hpp"
#include "protocol/ls/login.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/ending/day_results.hpp"
#include "server/battle/stores/barter.hpp"
#include "server/handlers.hpp"
#include "server/lobby/events/events.hpp"
#include "server/lobby/goods.hpp"
#include "server/saved.hpp"

namespace server {

// Held for a commander and saved with the battle. An entry appears the first time its package is
// looked at and isn't removed here, so a later look finds the same end and the same lock.
struct CapitalOffers {
  struct Offer {
    int64_t end = 0;  ///< on the battle's clock
    bool isUnlocked = false;
  };
  kxio::Map<int32_t, Offer> byPackage;
};

namespace {

using namespace kx::ls::protocol::bubble;
using kx::ls::protocol::login::LogicRedSignReq;
using kx::ls::protocol::login::LogicRedSignRes;
using kx::path::BattlefieldGiftpackage;

int32_t CapitalLevel(const Commander& commander) { return commander.Capital() ? commander.Capital()->seen.level : 0; }

/// That of the highest level that his capital has reached. Null when there is none.
const BattlefieldGiftpackage* PackageOnOffer(const Commander& commander) {
  const kx::ConfigSets& tables = commander.battle.world.tables;
  // Walks down from the present level, since not every level needs a row of its own. With rows for
  // levels 5 and 10 and a capital at 7, it tries 7 and 6 in vain and stops at 5. Without a capital
  // the level is 0, the loop doesn't run and nothing is on offer.
  for (int32_t level = CapitalLevel(commander); level >= 1; --level) {
    if (const auto* offer =
            tables.GetConfig<kx::path::TBattlefieldGiftpackagenew>().Get(level, commander.battle.prototype))
      return tables.GetConfig<kx::path::TBattlefieldGiftpackage>().Get(offer->giftId);
  }
  return nullptr;
}

// Finds the offer or begins it, so even a mere look starts the clock. The end is stored as a
// moment and not as time left, which is why later looks don't prolong it.
CapitalOffers::Offer& OfferOf(Commander& commander, const BattlefieldGiftpackage& package) {
  auto& offers = commander.State<CapitalOffers>().byPackage;
  if (auto* offer = offers.Find(package.id)) return *offer;
  return offers.Add(package.id, {commander.battle.Elapsed() + package.timeLimit * SECOND});
}

L2CGiftNewRep::Data DescribeOffer(Commander& commander) {
  L2CGiftNewRep::Data reply{.buyType = false, .level = CapitalLevel(commander), .success = false};
  const BattlefieldGiftpackage* package = PackageOnOffer(commander);
  if (!package) return reply;
  const CapitalOffers::Offer& offer = OfferOf(commander, *package);
  reply.giftId = package->id;
  reply.buyType = offer.isUnlocked;
  // What goes out is the time left, not a moment. It is 0 both for an unlocked package and for one
  // that has run out; `buyType` tells the two apart.
  reply.startTime = offer.isUnlocked ? 0 : std::max<int64_t>(0, offer.end - commander.battle.Elapsed());
  reply.goodsMap = {{package->itemId, Owned(commander.role, package->itemId)}};
  return reply;
}

// The package is looked up anew instead of being taken from the request. The lock is opened only
// after the barter, so a refusal thrown there leaves the offer as it was.
void Unlock(Commander& commander, const GiftPackageNewBuyReq::Data& ask) {
  const BattlefieldGiftpackage* package = PackageOnOffer(commander);
  // When the capital has risen to another package since the client was told, the ids differ, and
  // he isn't sold something that he didn't ask for.
  if (!package || package->id != ask.giftId) throw Refusal(OfferIsOver);
  CapitalOffers::Offer& offer = OfferOf(commander, *package);
  if (offer.isUnlocked) throw Refusal(BoughtAlready);
  // The end itself is already too late, in step with `DescribeOffer`, which tells 0 from that
  // moment on.
  if (commander.battle.Elapsed() >= offer.end) throw Refusal(OfferIsOver);
  // The diamonds that the client has agreed to pay in place of missing items. When it names none,
  // that counts as 0.
  const int32_t* agreed = ask.goodsMap.Find(Good::DIAMONDS);
  Barter(commander, commander.Capital(),
         GoodsOrDiamonds(commander, package->itemId, package->itemNum, agreed ? *agreed : 0),
         ParseAmounts(package->goods, ";"));
  offer.isUnlocked = true;
}

// The offer is described after the attempt, whatever came of it, so that the client sees the state
// as it is now along with the success or failure.
L2CGiftNewRep::Data UnlockPackage(Commander& commander, const GiftPackageNewBuyReq::Data& ask) {
  const Code result = commander.Try(GiftPackageNewBuyReq::PROTOCOL_TYPE, [&] { Unlock(commander, ask); });
  L2CGiftNewRep::Data reply = DescribeOffer(commander);
  reply.success = result == Success;
  return reply;
}

LogicRedSignRes::Data TellBattleRedSigns(Commander& commander, const LogicRedSignReq::Data&) {
  constexpr int32_t CHECK_IN = 0, DAY_RESULT = 1, PACKAGE = 2;
  // One comparison covers both cases for the package, as the time left is 0 once it is unlocked.
  // Asking for the signs also begins a new offer, through `DescribeOffer`.
  return {{{CHECK_IN, !HasCheckedInToday(commander.role)},
           {DAY_RESULT, HasDayReward(commander)},
           {PACKAGE, DescribeOffer(commander).startTime > 0}}};
}

const Feature capitalPackage = {
    Saved<CapitalOffers>("capitalOffers"),
    On<L2CGiftNewReq, L2CGiftNewRep>(
        [](Commander& commander, const L2CGiftNewReq::Data&) { return DescribeOffer(commander); }),
    On<GiftPackageNewBuyReq, L2CGiftNewRep>(UnlockPackage),
    On<LogicRedSignReq, LogicRedSignRes>(TellBattleRedSigns),
};

}  // namespace
}  // namespace server
