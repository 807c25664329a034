// The alliance's workshop makes things for its members, who pay with what they have contributed.

#include "config/kinds.hpp"
#include "protocol/lobby/gang.hpp"
#include "server/handlers.hpp"
#include "server/lobby/alliances/rules.hpp"
#include "server/lobby/deeds.hpp"
#include "server/lobby/goods.hpp"
#include "server/lobby/pushes.hpp"
#include "server/saved.hpp"
#include "server/words.hpp"

namespace server {

struct WorkshopOrder {
  int32_t goods = 0;
  // What was paid when ordering, so that a cancelled order gives back that sum even if the
  // product's price has changed since.
  int32_t price = 0;
  int64_t endTime = 0;
};

/// Of a role.
struct WorkshopOrders {
  kxio::List<WorkshopOrder> orders;
};

namespace {

using namespace kx::lobby::protocol::gang;

// For each role, not for the alliance as a whole.
constexpr size_t MOST_ORDERS = 3;

/// Level is the alliance's, and the price in contribution.
struct WorkshopProduct {
  int32_t goods, level;
  int64_t seconds;
  int32_t price;
};
/// Kits, a book to hire officers with, truces and orders: all of them can be used.
constexpr WorkshopProduct PRODUCTS[] = {{Good::RECRUIT_KIT, 1, 5 * 60, 60}, {Good::TRAINING_BOOK, 1, 10 * 60, 100},
                                        {Good::TRUCE_8, 1, 30 * 60, 100},   {Good::ORDERS_2, 2, 30 * 60, 150},
                                        {Good::TRUCE_24, 3, 60 * 60, 250},  {Good::VETERAN_KIT, 4, 60 * 60, 300}};

// The clock is also given the full making time of the goods, which is 0 for goods that are no
// longer among the products.
int64_t TimeLeft(const World& world, const WorkshopOrder& order) {
  const auto* product = std::ranges::find(PRODUCTS, order.goods, &WorkshopProduct::goods);
  return world.clock.TimeLeft(order.endTime, product == std::end(PRODUCTS) ? 0 : product->seconds * SECOND);
}

BuyGangTechInfoRes::Data ShowWorkshop(Session& session, const BuyGangTechInfoReq::Data&) {
  auto& [world, role] = session;
  BuyGangTechInfoRes::Data reply{.buildLevel = OwnAlliance(world, role).level,
                                 .contributions = Owned(role, Good::CONTRIBUTION),
                                 .queueLength = MOST_ORDERS};
  for (const WorkshopOrder& order : role.State<WorkshopOrders>().orders) {
    // An order that is due stays in the list until DeliverFromWorkshop next runs, so at least one
    // second is shown.
    const int32_t left = std::max(1, SecondsUp(TimeLeft(world, order)));
    reply.ownList.Add({.id = order.goods, .time = left, .cost = order.price});
  }
  for (const auto& [goods, level, seconds, price] : PRODUCTS) reply.techList.Add({goods, level, seconds, price});
  return reply;
}

Code OrderInWorkshop(Session& session, const LobbyGangBuyTechReq::Data& ask) {
  auto& [world, role] = session;
  const Alliance& alliance = OwnAlliance(world, role);
  const auto* product = std::ranges::find(PRODUCTS, ask.techId, &WorkshopProduct::goods);
  auto& orders = role.State<WorkshopOrders>().orders;
  // The test for the end comes first, because there is no product there whose level could be read.
  if (product == std::end(PRODUCTS) || alliance.level < product->level) throw Refusal(AllianceCode::NotMadeHere);
  if (orders.Size() >= MOST_ORDERS) throw Refusal(AllianceCode::WorkshopBusy);
  // Paid after the other refusals and before the order is added, so if this throws, nothing is
  // queued.
  Spend(world, role, {{Good::CONTRIBUTION, product->price}});
  // Orders run side by side, not one after another: two kits of 5 * 60 seconds ordered together
  // are both done after 300 seconds.
  orders.Add({product->goods, product->price, world.clock.Now() + product->seconds * SECOND});
  return Success;
}

/// The one that would be done last.
Code CancelInWorkshop(Session& session, const LobbyGangCancelTechReq::Data& ask) {
  auto& orders = session.role.State<WorkshopOrders>().orders;
  // Orders are added at the end and the same goods take equally long, so the first match from the
  // back is the one that ends last. The whole price is returned, however far the work has come.
  for (size_t i = orders.Size(); i-- > 0;) {
    if (orders[i].goods != ask.techId) continue;
    Grant(session.world, session.role, {{Good::CONTRIBUTION, orders[i].price}});
    orders.RemoveAt(i);
    return Success;
  }
  throw Refusal(AllianceCode::NotMadeHere);
}

/// Those who have left the alliance get what they have paid for, too.
void DeliverFromWorkshop(World& world) {
  for (auto& [id, role] : world.roles) {
    // Roles that have no orders on record are passed over.
    if (!role.FindState<WorkshopOrders>()) continue;
    auto& orders = role.State<WorkshopOrders>().orders;
    // Goes from the back, so that removing an order doesn't shift those still to be looked at.
    for (size_t i = orders.Size(); i-- > 0;) {
      if (TimeLeft(world, orders[i]) > 0) continue;
      // Copied first, because the order is gone after RemoveAt and the goods are still needed for
      // the grant and the count.
      const int32_t goods = orders[i].goods;
      orders.RemoveAt(i);
      Grant(world, role, {{goods, 1}});
      Count(world, role, Deed::GangProduct, {.subject = goods});
      SendPush(world, role, {.type = PushMsgType::GangProduceFinished, .content = Words("PUSH_WORKSHOP_DONE")});
    }
  }
}

const Feature workshop = {
    Saved<WorkshopOrders>("workshopOrders"),  On<BuyGangTechInfoReq, BuyGangTechInfoRes>(ShowWorkshop),
    On<LobbyGangBuyTechReq>(OrderInWorkshop), On<LobbyGangCancelTechReq>(CancelInWorkshop),
    When(TimePasses, DeliverFromWorkshop),
};

}  // namespace
}  // namespace server
