// The staff that roles hire: for gold, diamonds or goods, or for money.

#include "base/text.hpp"
#include "config/kinds.hpp"
#include "config/officer_rules.hpp"
#include "server/handlers.hpp"
#include "server/lobby/deeds.hpp"
#include "server/lobby/officers/officers.hpp"
#include "server/lobby/store/products.hpp"
#include "server/lobby/store/store_codes.hpp"
#include "server/saved.hpp"

namespace server {
namespace {

using namespace kx::lobby::protocol::officer;
using kx::path::OfficerInfoNew;

constexpr int32_t OFFICER_PRODUCT = 1, BAG_PRODUCT = 2;  // types of products

/// Refuses one whom the role has, or isn't offered now.
const OfficerInfoNew& OfficerForHire(const World& world, const Role& role, int32_t id) {
  const OfficerInfoNew* row = world.tables.GetConfig<kx::path::TOfficerInfoNew>().Get(id);
  // Where the sale window gives no answer, the officer counts as not on sale. The second test goes
  // by the day on which the role registered.
  if (!row || !IsInSaleWindow(*row, world.clock.DateOf(world.clock.Now())).value_or(false) ||
      !IsForRoleOf(*row, world.clock.DateOf(role.registerTime))) {
    throw Refusal(NotOnSale);
  }
  if (role.State<OwnedOfficers>().byId.Contains(id)) throw Refusal(OfficerHiredAlready);
  return *row;
}

// For gold and diamonds a price of 0 means free and a negative one that he can't be had that way,
// while goods need both an id and a number above 0. A type that matches none of these, such as an
// unknown number from the request, ends in the refusal.
GoodsCounts FeeOf(const OfficerInfoNew& row, kx::path::OfficerBuyType type) {
  using enum kx::path::OfficerBuyType;
  if (type == Gold && row.gold >= 0) return {{Good::GOLD, row.gold}};
  if (type == Diamonds && row.diamond >= 0) return {{Good::DIAMONDS, row.diamond}};
  if (type == Goods && row.exchangeGoodsId > 0 && row.exchangeGoodsNum > 0)
    return {{row.exchangeGoodsId, row.exchangeGoodsNum}};
  throw Refusal(NotOnSale);
}

LobbyOfficerRep::Data ListHired(Session& session, const LobbyOfficerReq::Data&) {
  LobbyOfficerRep::Data reply;
  for (const auto& [id, officer] : session.role.State<OwnedOfficers>().byId) reply.officerList.Add(officer);
  for (const OfficerInfoNew& row : session.world.tables.GetConfig<kx::path::TOfficerInfoNew>()) {
    // `Set` allows for several officers who cost the same goods.
    if (row.exchangeGoodsId > 0) reply.havaGoodsMap.Set(row.exchangeGoodsId, Owned(session.role, row.exchangeGoodsId));
  }
  return reply;
}

LobbyBuyOfficerRep::Data BuyOfficer(Session& session, const LobbyBuyOfficerReq::Data& ask) {
  auto& [world, role] = session;
  // OfficerForHire has to refuse before anything is spent: Hire passes over an officer whom the
  // role already has without a word, and the fee would be gone.
  Spend(world, role, FeeOf(OfficerForHire(world, role, ask.oid), kx::path::OfficerBuyType(ask.buyType)));
  Hire(world, role, ask.oid);
  return {};
}

/// Who has paid twice for the same one gets diamonds instead.
void DeliverOfficers(World& world, Role& role, const Product& product) {
  if (product.type == OFFICER_PRODUCT) {
    // Asked again on delivery, since the role may have hired him in another way after placing the
    // order.
    const bool isHis = role.State<OwnedOfficers>().byId.Contains(product.productId);
    return isHis ? Grant(world, role, {{Good::DIAMONDS, WorthInDiamonds(product)}})
                 : Hire(world, role, product.productId);
  }
  if (product.type != BAG_PRODUCT) return;
  if (const auto* bag = world.tables.GetConfig<kx::path::TLobbyGiftbag>().Get(product.productId)) {
    // Officers in a bag whom the role already has are passed over by Hire, without diamonds in
    // return.
    for (const int32_t id : base::ParseNumbers(bag->officerIds.Stored(), "|")) Hire(world, role, id);
  }
}

const Feature hiring = {
    Saved<OwnedOfficers>("ownedOfficers"),
    On<LobbyOfficerReq, LobbyOfficerRep>(ListHired),
    On<LobbyBuyOfficerReq, LobbyBuyOfficerRep>(BuyOfficer),
    When(ProductOrdered,
         [](World& world, Role& role, const Product& product) {
           // Called for its refusals alone, so that an officer who can't be hired isn't ordered.
           // Gift bags pass without this check.
           if (product.type == OFFICER_PRODUCT) OfficerForHire(world, role, product.productId);
         }),
    When(ProductCredited, DeliverOfficers),
};

}  // namespace

void Hire(World& world, Role& role, int32_t officer) {
  auto& owned = role.State<OwnedOfficers>().byId;
  // Returning before the count keeps a repeated or unknown officer from adding to the role's
  // deeds.
  if (owned.Contains(officer) || !world.tables.GetConfig<kx::path::TOfficerInfoNew>().Get(officer)) return;
  owned.Add(officer, {.id = officer, .level = 1, .use = false});
  Count(world, role, Deed::RecruitOfficer, {.subject = officer});
}

}  // namespace server
