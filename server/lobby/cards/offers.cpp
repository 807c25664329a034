// There is always a card of each kind to try for free, and some on sale. They take turns in rounds, which count from
// the day on which the role was made.

#include "server/lobby/cards/cards.hpp"
#include "server/lobby/occasions.hpp"
#include "server/saved.hpp"

namespace server {

struct ToldOffers {
  int64_t round = 0;  ///< the latest one that a poll has announced
};

namespace {

using kx::lobby::protocol::role::LobbyRoleFreeLimitOrDiscountRep;
using kx::lobby::protocol::role::LobbyRoleFreeLimitOrDiscountReq;

constexpr int64_t OFFER_ROUND = 3 * DAY;
constexpr int32_t FREE_LEVEL = 1;
/// The prices of a round's sales. The first card is the free one: who likes it can keep it.
constexpr int32_t SALE_PRICES[] = {5000, 7000};

int64_t RoundOf(const World& world, const Role& role) {
  return std::max<int64_t>(0, world.clock.Now() - role.registerTime) / OFFER_ROUND;
}

LobbyRoleFreeLimitOrDiscountRep::Data TellOffers(Session& session, const LobbyRoleFreeLimitOrDiscountReq::Data& ask) {
  auto reply = AllOffersFor(session.world, session.role);
  reply.type = ask.type;
  return reply;
}

/// Clients ask anew each time that the keys are on, so these are on for a single poll.
void AnnounceOffers(Session& session, LobbySynPoolRep::Data& news) {
  const int64_t round = RoundOf(session.world, session.role);
  const bool isNew = std::exchange(session.role.State<ToldOffers>().round, round) != round;
  news.remindMap.Set(RemindKey::TechSale, isNew);
  news.remindMap.Set(RemindKey::PolicySale, isNew);
}

const Feature cardOffers = {
    Saved<ToldOffers>("cardOffers"),
    On<LobbyRoleFreeLimitOrDiscountReq, LobbyRoleFreeLimitOrDiscountRep>(TellOffers),
    When(Polled, AnnounceOffers),
};

}  // namespace

CardOffers OffersFor(const World& world, const Role& role, CardKind kind) {
  std::vector<Card> cards = kx::AllCards(world.tables, kind);
  std::erase_if(cards, [](const Card& card) { return card.isInitial || !card.unlockByDiamond; });
  if (cards.empty()) return {};
  std::ranges::stable_sort(cards, {}, &Card::phase);

  const int64_t round = RoundOf(world, role), endTime = role.registerTime + (round + 1) * OFFER_ROUND;
  size_t turn = static_cast<size_t>(round) * std::size(SALE_PRICES);
  CardOffers offers;
  offers.free.Set(cards[turn % cards.size()].id, {.level = FREE_LEVEL, .endTime = endTime});
  for (const int32_t price : SALE_PRICES) {
    offers.sales.Set(cards[turn++ % cards.size()].id, {.endTime = endTime, .discount = price});
  }
  return offers;
}

LobbyRoleFreeLimitOrDiscountRep::Data AllOffersFor(const World& world, const Role& role) {
  constexpr int32_t BOTH_KINDS = 3;
  const CardOffers policies = OffersFor(world, role, CardKind::Policy), techs = OffersFor(world, role, CardKind::Tech);
  return {BOTH_KINDS, policies.free, techs.free, policies.sales, techs.sales};
}

}  // namespace server
