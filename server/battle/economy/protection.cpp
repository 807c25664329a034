// Truces protect a centre for the minutes that the table of goods names. A commander's first short one is free.

#include "config/goods.hpp"
#include "config/kinds.hpp"
#include "config/store.hpp"
#include "protocol/ls/view.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/building/jobs.hpp"
#include "server/battle/commanders/buffs.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/handlers.hpp"
#include "server/lobby/deeds.hpp"
#include "server/lobby/goods.hpp"
#include "server/saved.hpp"

namespace server {

/// Of a commander.
struct FreeTruce {
  // PayForTruce sets it, and it is saved with the commander, so the free truce doesn't return
  // after a restart.
  bool isUsed = false;
};

/// Of a centre.
struct TrucePauses {
  // In milliseconds. An entry that has run out may stay: TrucePauseLeft makes 0 of it.
  kxio::Map<int32_t, int64_t> endTimes;  ///< by goods, on the battle's clock
};

namespace {

using kx::ls::protocol::view::ProtectSystemBuyReq;
using kx::ls::protocol::view::ProtectSystemInfoRep;
using kx::ls::protocol::view::ProtectSystemInfoReq;

// The first entry is the free one, so their order matters. BeginTruce refuses goods that aren't
// listed here.
constexpr int32_t TRUCES[] = {Good::TRUCE_8, Good::TRUCE_24, Good::TRUCE_72};
constexpr int32_t FREE_TRUCE = TRUCES[0];
// Multiplied by 1000 where it is added to the battle's clock.
constexpr int32_t TRUCE_PAUSE = 600;  ///< seconds until the same kind can be used at a centre again

int32_t TrucePauseLeft(const Unit& centre, int32_t goods) {
  const int64_t* endTime = centre.State<TrucePauses>().endTimes.Find(goods);
  // A centre that hasn't used this kind has no entry and no pause. With an end at 900,000 and
  // 300,000 elapsed, 600 seconds are left; once the end has passed, the difference is negative and
  // becomes 0.
  return endTime ? std::max(0, SecondsUp(*endTime - centre.battle.Elapsed())) : 0;
}

bool IsFreeTruce(const Commander& commander, int32_t goods) {
  return goods == FREE_TRUCE && !commander.State<FreeTruce>().isUsed;
}

ProtectSystemInfoRep::Data DescribeProtection(Commander& commander, const ProtectSystemInfoReq::Data& ask) {
  const Unit& centre = OwnCentre(commander, ask.id);
  ProtectSystemInfoRep::Data reply{.sceneId = commander.battle.id,
                                   .id = ask.id,
                                   .remainTime = BuffSecondsLeft(centre, PROTECTION),
                                   .diamond = commander.role.gem};
  for (const int32_t goods : TRUCES) {
    reply.itemList.Add({goods, Owned(commander.role, goods), TrucePauseLeft(centre, goods), TRUCE_PAUSE});
    if (IsFreeTruce(commander, goods)) reply.freeNumMap.Set(goods, 1);
  }
  return reply;
}

void PayForTruce(Commander& commander, const ProtectSystemBuyReq::Data& ask) {
  World& world = commander.battle.world;
  // Comes before goods and diamonds are looked at, so the free truce is used up first even when
  // the client asks to buy.
  if (IsFreeTruce(commander, ask.goodsId)) {
    commander.State<FreeTruce>().isUsed = true;
    return;
  }
  // Takes a truce that the role already has. The purchase below charges diamonds and uses the
  // truce at once, without passing it through the role's goods.
  if (!ask.isNeedBuy) return Spend(world, commander.role, {{ask.goodsId, 1}});
  const auto* offer = world.tables.GetConfig<kx::path::TLobbyShop>().Get(ask.goodsId);
  if (!offer) throw Refusal(BadGoods);
  Spend(world, commander.role, {{Good::DIAMONDS, offer->originalPrice}});
}

/// Its time comes on top of what is left.
void BeginTruce(Commander& commander, const ProtectSystemBuyReq::Data& ask) {
  Battle& battle = commander.battle;
  Unit& centre = OwnCentre(commander, ask.id);
  const auto* goods = battle.world.tables.GetConfig<kx::path::TGoods>().Get(ask.goodsId);
  // Being in the table isn't enough: vVal is read as minutes below, which holds for truces.
  if (!goods || std::ranges::count(TRUCES, ask.goodsId) == 0) throw Refusal(BadGoods);
  if (centre.IsBeaten()) throw Refusal(CentreInRuins);
  const int64_t left = BuffSecondsLeft(centre, PROTECTION);
  // FOREVER is a mark and not a time, so nothing may be added to it.
  if (left == FOREVER || TrucePauseLeft(centre, ask.goodsId) > 0) throw Refusal(TooSoon);
  // Payment can still refuse. It therefore follows the other checks, and comes before the centre
  // is changed.
  PayForTruce(commander, ask);
  // Minutes become seconds: with 1,000 seconds left and a vVal of 480, the new time is 1,000 +
  // 28,800 = 29,800.
  AddBuff(centre, PROTECTION, static_cast<int32_t>(left + goods->vVal * 60));
  centre.State<TrucePauses>().endTimes.Set(ask.goodsId, battle.Elapsed() + TRUCE_PAUSE * 1000);
  Count(battle.world, commander.role, Deed::UseSpecifiedGoods, {1, ask.goodsId, battle.id});
  commander.NoteChange();
}

ProtectSystemInfoRep::Data Protect(Commander& commander, const ProtectSystemBuyReq::Data& ask) {
  commander.Try(ProtectSystemBuyReq::PROTOCOL_TYPE, [&] { BeginTruce(commander, ask); });
  // Described after the attempt, so that the reply has the new remaining time, pause and diamonds.
  return DescribeProtection(commander, {ask.sceneId, ask.id});
}

const Feature protection = {
    Saved<FreeTruce>("freeTruce"),
    Saved<TrucePauses>("trucePauses"),
    On<ProtectSystemInfoReq, ProtectSystemInfoRep>(DescribeProtection),
    On<ProtectSystemBuyReq, ProtectSystemInfoRep>(Protect),
};

}  // namespace
}  // namespace server
