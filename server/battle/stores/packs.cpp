// A battlefield's gift packs: bought once in a battle, they pay a prize at each of several levels.

#include "config/kinds.hpp"
#include "config/rewards.hpp"
#include "protocol/ls/bubble.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/stores/barter.hpp"
#include "server/handlers.hpp"
#include "server/lobby/goods.hpp"
#include "server/lobby/store/products.hpp"
#include "server/lobby/store/store_codes.hpp"
#include "server/saved.hpp"

namespace server {

/// Of a commander.
struct BoughtPacks {
  // A pack that is present counts as bought, even while its list is still empty.
  kxio::Map<int32_t, kxio::List<int32_t>> collectedLevels;  ///< by pack
};

/// Of a role: packs that it has paid money for, until a battle asks about them. So none is lost with its client.
struct PaidPacks {
  kxio::List<int32_t> ids;
};

namespace {

using namespace kx::ls::protocol::bubble;
using kx::path::BattlefieldGiftpackage;

// The type of those products whose `productId` is the id of a pack.
constexpr int32_t PRODUCT_OF_BATTLE = 3;

// A pack belongs to one prototype of battle. Asked for in another, it is refused just like one
// that doesn't exist.
const BattlefieldGiftpackage& PackOf(const Commander& commander, int32_t id) {
  const auto* pack = commander.battle.world.tables.GetConfig<kx::path::TBattlefieldGiftpackage>().Get(id);
  if (!pack || pack->sceneId != commander.battle.prototype) throw Refusal(OfferIsOver);
  return *pack;
}

/// Null unless he has bought the pack. One that is paid when the battle is over waits for the next.
kxio::List<int32_t>* CollectedLevels(Commander& commander, const BattlefieldGiftpackage& pack) {
  auto& bought = commander.State<BoughtPacks>().collectedLevels;
  // Settled before the paid packs are touched, as the removal below uses up a payment. A pack that
  // he already has in this battle leaves the payment where it is, for a later one.
  const bool canBegin = !bought.Contains(pack.id) && !commander.battle.IsOver();
  if (canBegin && commander.role.State<PaidPacks>().ids.Remove(pack.id)) bought.Add(pack.id);
  // Points into the saved state, so what a caller adds to the list is kept.
  return bought.Find(pack.id);
}

GiftPackageRecieveListRep::Data TellPack(Commander& commander, const GiftPackageRecieveListReq::Data& ask) {
  // Even this question turns a waiting payment into a bought pack.
  const auto* levels = CollectedLevels(commander, PackOf(commander, ask.giftId));
  return {levels ? *levels : kxio::List<int32_t>(), levels != nullptr};
}

GiftPackageBuyRep::Data BuyPack(Commander& commander, const GiftPackageBuyReq::Data& ask) {
  const BattlefieldGiftpackage& pack = PackOf(commander, ask.giftId);
  // This call may itself take up a payment that was waiting. Then he is refused here, before he
  // spends diamonds on a pack that he has paid for already.
  if (CollectedLevels(commander, pack)) throw Refusal(BoughtAlready);
  // Packs with a price in money come only by way of `PaidPacks`, never for diamonds.
  if (pack.dollar > 0) throw Refusal(PriceHasChanged);
  // No city takes part, since only diamonds change hands.
  Barter(commander, nullptr, {{Good::DIAMONDS, pack.diamond}}, {});
  commander.State<BoughtPacks>().collectedLevels.Add(pack.id);
  return {};
}

// Each level of a pack pays once, and in any order. The level is noted after the prize has been
// handed over, so a refusal thrown in the barter leaves it to be collected.
GiftRecieveRep::Data CollectLevel(Commander& commander, const GiftRecieveReq::Data& ask) {
  auto* levels = CollectedLevels(commander, PackOf(commander, ask.giftId));
  const auto* prize =
      commander.battle.world.tables.GetConfig<kx::path::TBattlefieldGiftpackageInfo>().Get(ask.giftId, ask.level);
  // With prizes at levels 10 and 15, a commander who has reached 12 gets the first and is refused
  // the second.
  if (!levels || !prize || ask.level > LevelReached(commander)) throw Refusal(NotEarnedYet);
  if (levels->Contains(ask.level)) throw Refusal(CollectedAlready);
  // Prizes part their entries with "|", unlike the goods of a capital's package, which use ";".
  Barter(commander, commander.Capital(), {}, ParseAmounts(prize->prize, "|"));
  levels->Add(ask.level);
  return {};
}

/// Nobody comes back to collect what he has earned.
void PayOutPacks(Battle& battle) {
  for (auto& [id, commander] : battle.commanders) {
    // Runs through the prizes of all packs; a row's `id` is that of its pack. Levels that he
    // hasn't reached or has collected aren't sorted out here: `CollectLevel` refuses them, and
    // each call has its own `ResultOf`, so that one refusal doesn't end the round for the others.
    for (const auto& prize : battle.world.tables.GetConfig<kx::path::TBattlefieldGiftpackageInfo>()) {
      if (commander.State<BoughtPacks>().collectedLevels.Contains(prize.id))
        ResultOf([&] { CollectLevel(commander, {prize.id, prize.level}); });
    }
  }
}

// The client names the product, and its pack is found from there. `NotEarnedYet` means that no
// payment for it has been credited so far.
RefreshGiftRep::Data TakePaidPack(Commander& commander, const RefreshGiftReq::Data& ask) {
  const auto* product = commander.battle.world.tables.GetConfig<kx::path::TPayPrototype>().Get(ask.goodsId);
  if (!product || product->type != PRODUCT_OF_BATTLE) throw Refusal(OfferIsOver);
  return {CollectedLevels(commander, PackOf(commander, product->productId)) ? Success : NotEarnedYet};
}

/// Sold only to who fights a battle that the pack is for.
void CheckForBattle(World& world, Role& role, const kx::path::PayPrototype& product) {
  // The check is called for other kinds of products, too, and has no say about them.
  if (product.type != PRODUCT_OF_BATTLE) return;
  const auto* pack = world.tables.GetConfig<kx::path::TBattlefieldGiftpackage>().Get(product.productId);
  // One battle is enough: it must be of the pack's prototype, still going on, and have this role
  // among its commanders.
  const bool isOfUse = pack && std::ranges::any_of(world.battles, [&](auto& entry) {
                         Battle& battle = *entry.second;
                         return battle.prototype == pack->sceneId && !battle.IsOver() && battle.FindCommander(role.id);
                       });
  if (!isOfUse) throw Refusal(NotOnSale);
}

void CreditPack(World&, Role& role, const kx::path::PayPrototype& product) {
  // Notes the payment with the role and touches no battle. `CollectedLevels` moves it to a
  // commander at the next question about the pack.
  if (product.type == PRODUCT_OF_BATTLE) role.State<PaidPacks>().ids.Add(product.productId);
}

const Feature giftPacks = {
    Saved<BoughtPacks>("boughtPacks"),
    Saved<PaidPacks>("paidPacks"),
    When(ProductOrdered, CheckForBattle),
    When(ProductCredited, CreditPack),
    When(BattleEnds, PayOutPacks),
    On<GiftPackageRecieveListReq, GiftPackageRecieveListRep>(TellPack),
    On<GiftPackageBuyReq, GiftPackageBuyRep>(BuyPack),
    On<GiftRecieveReq, GiftRecieveRep>(CollectLevel),
    On<RefreshGiftReq, RefreshGiftRep>(TakePaidPack),
};

}  // namespace
}  // namespace server
