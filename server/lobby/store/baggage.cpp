// The bag: what lies in it, and using and selling that. What goods hold stands in their `vVals`.

#include <algorithm>

#include "config/goods.hpp"
#include "config/kinds.hpp"
#include "protocol/lobby/officer.hpp"
#include "server/handlers.hpp"
#include "server/lobby/deeds.hpp"
#include "server/lobby/goods.hpp"
#include "server/lobby/occasions.hpp"
#include "server/lobby/received.hpp"
#include "server/lobby/store/store_codes.hpp"
#include "server/saved.hpp"

namespace server {

// Lists the bag, and turns goods from it into gold or into what they hold. Looking into the bag
// stores the time of the visit, and the red point shows while a stack has changed since then.
// Selling and using both look up the goods in the table first, refuse what it doesn't allow, and
// then swap through a single Exchange. A new role also gets its recruit kit here.
struct BagVisit {
  int64_t time = 0;  ///< when the role has last looked into its bag
};

namespace {

namespace bag = kx::lobby::protocol::officer;

const kx::path::Goods* FindGoods(const World& world, int32_t id) {
  return world.tables.GetConfig<kx::path::TGoods>().Get(id);
}

bag::LobbyBagListRep::Data ListBag(Session& session, const bag::LobbyBagListReq::Data&) {
  session.role.State<BagVisit>().time = session.world.clock.Now();
  bag::LobbyBagListRep::Data list;
  for (const auto& [id, stack] : session.role.State<Bag>().stacks) {
    list.itemList.Add({id, stack.count, stack.updateTime});
    const auto* goods = FindGoods(session.world, id);
    // A stack whose goods the table no longer has is still listed, only without a label. Each
    // label goes in once, and 0 stands for none.
    if (goods && goods->labelId != 0 && std::ranges::count(list.labelList, goods->labelId) == 0) {
      list.labelList.Add(goods->labelId);
    }
  }
  return list;
}

bool HasNewGoods(Session& session) {
  const int64_t lastVisit = session.role.State<BagVisit>().time;
  // ListBag moves the time of the visit on, which puts the red point out until another stack
  // changes.
  return std::ranges::any_of(session.role.State<Bag>().stacks,
                             [&](const auto& entry) { return entry.second.updateTime > lastVisit; });
}

bag::LobbySoldGoodsRep::Data SellFromBag(Session& session, const bag::LobbySoldGoodsReq::Data& ask) {
  const auto* goods = FindGoods(session.world, ask.goodId);
  if (!goods || goods->price < 1) throw Refusal(CannotBeSold);
  Exchange(session.world, session.role, Times({{goods->id, 1}}, ask.goodNum),
           Times({{Good::GOLD, goods->price}}, ask.goodNum));
  return {goods->price * ask.goodNum};
}

bag::LobbyExchangeGoodsRep::Data UseFromBag(Session& session, const bag::LobbyExchangeGoodsReq::Data& ask) {
  auto& [world, role] = session;
  const auto* goods = FindGoods(world, ask.goodId);
  // The gain stays empty for unknown goods, for those that can't be used, and for those whose
  // `vVals` yield nothing. One check then refuses all three before anything is taken, and past it
  // `goods` can't be null.
  GoodsCounts gain = goods && goods->canUse == 1 ? Times(ParseGoods(goods->vVals), ask.goodNum) : GoodsCounts();
  if (gain.IsEmpty()) throw Refusal(CannotBeUsed);
  Exchange(world, role, {{goods->id, ask.goodNum}}, gain);
  // Counted after the exchange, so that a use that is refused there doesn't count as a deed.
  Count(world, role, Deed::UseSpecifiedGoods, {.amount = ask.goodNum, .subject = goods->id});
  return TellReceived(gain);
}

/// What the tutorial names as its reward. Its battle has no server, so everybody finds it in the depot from the start.
void GiveRecruitKit(World& world, Role& role) {
  // A table without the kit gives nothing, and the role is created all the same.
  if (FindGoods(world, Good::RECRUIT_KIT)) Grant(world, role, {{Good::RECRUIT_KIT, 1}});
}

const Feature baggage = {
    Saved<BagVisit>("bagVisit"),
    RedPoint(RemindKey::Bag, HasNewGoods),
    When(RoleCreated, GiveRecruitKit),
    On<bag::LobbyBagListReq, bag::LobbyBagListRep>(ListBag),
    On<bag::LobbySoldGoodsReq, bag::LobbySoldGoodsRep>(SellFromBag),
    On<bag::LobbyExchangeGoodsReq, bag::LobbyExchangeGoodsRep>(UseFromBag),
};

}  // namespace
}  // namespace server
