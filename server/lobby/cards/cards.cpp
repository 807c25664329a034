// Unlocking and raising cards. Requests name the card alone: what is missing is paid in diamonds without asking.

#include "server/lobby/cards/cards.hpp"

#include "config/kinds.hpp"
#include "protocol/lobby/gang.hpp"
#include "protocol/lobby/policy.hpp"
#include "server/lobby/deeds.hpp"
#include "server/lobby/goods.hpp"
#include "server/lobby/occasions.hpp"
#include "server/saved.hpp"

namespace server {

/// The levels that a role has paid for, by card.
struct CardLevels {
  // Cards that every role has from the start are missing here until they are raised; LevelOf makes
  // up for that.
  kxio::Map<int32_t, int32_t> techs, policies;
};

/// The technology tree takes a point for each unlock, and they come back one after the other.
struct TechPoints {
  // The number of points isn't stored. CountTechPoints works it out from the time left until this
  // moment, and UnlockInTree moves the moment one period further.
  int64_t fullAt = 0;  ///< when the role has all of them again
};

namespace {

using namespace kx::lobby::protocol::gang;
using namespace kx::lobby::protocol::policy;

// Gives a pointer to a member, to be applied to a role's CardLevels with `.*`, so that both kinds
// share the code that reads and writes levels.
auto LevelsOfKind(CardKind kind) { return kind == CardKind::Tech ? &CardLevels::techs : &CardLevels::policies; }

int32_t LevelOf(const Role& role, const Card& card) {
  // An initial card counts as level 1 without a saved entry, and a saved higher level wins: 0
  // saved gives 1, 3 saved gives 3.
  return std::max(CountIn(role.State<CardLevels>().*LevelsOfKind(card.kind), card.id), card.isInitial ? 1 : 0);
}

Card Known(const World& world, CardKind kind, int32_t id) {
  const auto card = kx::FindCard(world.tables, kind, id);
  if (!card) throw Refusal(NoSuchCard);
  return *card;
}

kx::Shortfall ShortfallOf(const World& world, const Role& role, const Card& card, const kx::CardCost& cost) {
  return {world.tables, card, cost, Owned(role, card.itemId), Owned(role, Good::GOLD)};
}

/// The money, and the goods of all cards of a kind.
kxio::Map<int32_t, float> BagFor(const World& world, const Role& role, CardKind kind) {
  kxio::Map<int32_t, float> bag;
  bag.Set(Good::GOLD, static_cast<float>(Owned(role, Good::GOLD)));
  for (const Card& card : kx::AllCards(world.tables, kind)) {
    // Goods that the role has none of are left out, while gold is always listed, even at 0.
    if (const int32_t count = Owned(role, card.itemId)) bag.Set(card.itemId, static_cast<float>(count));
  }
  return bag;
}

/// Sales are for unlocking.
int32_t DiamondsFor(const World& world, const Role& role, const Card& card, const kx::Shortfall& missing) {
  const CardOffers offers = OffersFor(world, role, card.kind);
  // The level is read from the role, so the price has to be asked before SetCardLevel, or an
  // unlock would no longer count as one and lose its sale.
  const auto* sale = LevelOf(role, card) == 0 ? offers.sales.Find(card.id) : nullptr;
  return sale ? missing.SalePrice(sale->discount) : missing.Price();
}

enum class Diamonds { MayPay, Never };

/// One step up. Gives the goods that it took.
GoodsCounts Raise(Session& session, const Card& card, Diamonds diamonds) {
  auto& [world, role] = session;
  const int32_t level = LevelOf(role, card);
  // The tables have no cost beyond the last level, and that is what marks a card as being at its
  // highest.
  const auto cost = kx::CostOfLevel(world.tables, card, level + 1);
  if (!cost) throw Refusal(CardAtItsHighest);
  const kx::Shortfall missing = ShortfallOf(world, role, card, *cost);
  // Diamonds need the consent of both the caller and the card at its present level. When cards and
  // money are both short, the refusal names the cards.
  if (missing.IsAny() && (diamonds == Diamonds::Never || !card.TakesDiamonds(level))) {
    throw missing.cards > 0 ? Refusal(NotEnoughCards) : Refusal(NotEnoughMoney);
  }

  GoodsCounts price = cost->resCost.Copy();
  // The role gives what it has and diamonds stand in for the rest: of 10 cards with 3 missing, 7
  // are taken and the 3 go into the diamond price.
  price.Set(card.itemId, cost->weaponCost - missing.cards);
  price.Set(Good::GOLD, cost->Money() - missing.money);
  AddGoods(price, {{Good::DIAMONDS, DiamondsFor(world, role, card, missing)}});
  // The exchange comes before the new level, so a refusal in it leaves the card as it was.
  Exchange(world, role, price, {{Good::EXPERIENCE, cost->roleExp}});
  SetCardLevel(world, role, card.kind, card.id, level + 1);

  if (card.kind == CardKind::Tech) {
    // `level` is still the one from before the step, so 0 means that the card was locked until
    // now.
    Count(world, role, level == 0 ? Deed::TechUnlock : Deed::TechLevelup, {.subject = card.id});
  } else {
    Count(world, role, Deed::LearnPolicy, {.subject = card.id});
  }
  return price;
}

template <class Reply, CardKind kind, class Ask>
Reply TellTree(Session& session, const Ask&) {
  return {OwnedCards(session.world, session.role, kind), BagFor(session.world, session.role, kind)};
}

template <class Reply>
Reply RaiseAndTell(Session& session, CardKind kind, int32_t id) {
  // Raise comes first, so that the levels and the bag in the reply already show the step and what
  // it took.
  Raise(session, Known(session.world, kind, id), Diamonds::MayPay);
  return {Success, OwnedCards(session.world, session.role, kind), BagFor(session.world, session.role, kind)};
}

constexpr int32_t MOST_TECH_POINTS = 5;
constexpr int64_t TECH_POINT_PERIOD = 20 * MINUTE;

int64_t TimeToFullPoints(const Session& session) {
  // Passes 5 * 20 = 100 minutes along, the time in which an empty stock fills up.
  return session.world.clock.TimeLeft(session.role.State<TechPoints>().fullAt, MOST_TECH_POINTS * TECH_POINT_PERIOD);
}

LobbysynTechInfoRep::Data CountTechPoints(Session& session, const LobbysynTechInfoReq::Data&) {
  const int64_t wait = TimeToFullPoints(session);
  // Rounds up, as a point still on its way isn't there yet. With 50 minutes to go, 3 points are
  // missing and 2 are left; the next comes after 50 - 2 * 20 = 10 minutes.
  const int64_t missing = (wait + TECH_POINT_PERIOD - 1) / TECH_POINT_PERIOD;
  const int64_t next = missing > 0 ? wait - (missing - 1) * TECH_POINT_PERIOD : 0;
  return {
      .max = MOST_TECH_POINTS, .time = SecondsUp(next), .techPoint = MOST_TECH_POINTS - static_cast<int32_t>(missing)};
}

/// The technology tree shows no price in diamonds, so it takes none. Unlocking takes no time.
LobbyTechInfoUnLockRep::Data UnlockInTree(Session& session, const LobbyTechInfoUnLockReq::Data& ask) {
  const Card card = Known(session.world, CardKind::Tech, ask.techId);
  if (LevelOf(session.role, card) > 0) throw Refusal(CardOwnedAlready);
  // At least one point left means at most 80 minutes to go, so the period added below stays within
  // the 100 of an empty stock.
  if (CountTechPoints(session, {}).techPoint < 1) throw Refusal(NoTechPoint);
  LobbyTechInfoUnLockRep::Data reply{.tech = {.weaponId = card.id, .level = 1}};
  // Raise throws when goods are short, and the point is spent only after it, so a refused unlock
  // costs none.
  for (const auto& [goods, count] : Raise(session, card, Diamonds::Never)) {
    // The price may hold entries of 0, such as diamonds that weren't needed, and those aren't
    // shown.
    if (count > 0) reply.needGood.Set(goods, {goods, count});
  }
  // Adds to the time still running instead of starting it anew: 10 minutes left become 30, so the
  // next point still comes after 10.
  const int64_t wait = TimeToFullPoints(session) + TECH_POINT_PERIOD;
  session.role.State<TechPoints>().fullAt = session.world.clock.Now() + wait;
  return reply;
}

LobbyTechInfoUnLockConfirmRep::Data ConfirmUnlock(Session& session, const LobbyTechInfoUnLockConfirmReq::Data& ask) {
  // Changes nothing, since UnlockInTree has done the whole unlock already. It only checks that the
  // card is owned.
  if (LevelOf(session.role, Known(session.world, CardKind::Tech, ask.techId)) == 0) throw Refusal(CardLocked);
  return {};
}

/// Whether the role has all that some step takes.
template <CardKind kind>
bool HasCardToRaise(Session& session) {
  return std::ranges::any_of(kx::AllCards(session.world.tables, kind), [&](const Card& card) {
    // Without a single card of its kind in stock, a step doesn't light the red point, even if gold
    // alone would pay for it.
    if (Owned(session.role, card.itemId) == 0) return false;
    const auto cost = kx::CostOfLevel(session.world.tables, card, LevelOf(session.role, card) + 1);
    return cost && !ShortfallOf(session.world, session.role, card, *cost).IsAny();
  });
}

const Feature cardSteps = {
    Saved<CardLevels>("cards"),
    Saved<TechPoints>("techPoints"),
    On<LobbysynTechInfoReq, LobbysynTechInfoRep>(CountTechPoints),
    On<LobbyTechInfoTreeReq, LobbyTechInfoTreeRep>(
        TellTree<LobbyTechInfoTreeRep::Data, CardKind::Tech, LobbyTechInfoTreeReq::Data>),
    On<LobbyShowPolicyTreeReq, LobbyShowPolicyTreeRep>(
        TellTree<LobbyShowPolicyTreeRep::Data, CardKind::Policy, LobbyShowPolicyTreeReq::Data>),
    On<LobbyTechInfoLevelUpReq, LobbyTechInfoLevelUpRep>(
        [](Session& session, const LobbyTechInfoLevelUpReq::Data& ask) {
          return RaiseAndTell<LobbyTechInfoLevelUpRep::Data>(session, CardKind::Tech, ask.techId);
        }),
    On<LobbyLearnPolicyReq, LobbyLearnPolicyRep>([](Session& session, const LobbyLearnPolicyReq::Data& ask) {
      // Learning and raising are the same request: Raise starts from level 0 for a policy that is
      // locked.
      return RaiseAndTell<LobbyLearnPolicyRep::Data>(session, CardKind::Policy, ask.policyId);
    }),
    On<LobbyTechInfoUnLockReq, LobbyTechInfoUnLockRep>(UnlockInTree),
    On<LobbyTechInfoUnLockConfirmReq, LobbyTechInfoUnLockConfirmRep>(ConfirmUnlock),
    RedPoint(RemindKey::Tech, HasCardToRaise<CardKind::Tech>),
    RedPoint(RemindKey::Policy, HasCardToRaise<CardKind::Policy>),
};

}  // namespace

kxio::Map<int32_t, int32_t> OwnedCards(const World& world, const Role& role, CardKind kind) {
  kxio::Map<int32_t, int32_t> levels;
  // Goes by the tables, not by the saved levels. That brings in the initial cards and leaves out a
  // saved card that the tables no longer have.
  for (const Card& card : kx::AllCards(world.tables, kind)) {
    if (const int32_t level = LevelOf(role, card)) levels.Add(card.id, level);
  }
  return levels;
}

int32_t OwnedLevel(const World& world, const Role& role, CardKind kind, int32_t id) {
  const auto card = kx::FindCard(world.tables, kind, id);
  // An unknown id counts as locked here, where Known would refuse it.
  return card ? LevelOf(role, *card) : 0;
}

void SetCardLevel(World& world, Role& role, CardKind kind, int32_t id, int32_t level) {
  // Looks the card up first, so an unknown id is refused before anything is saved. Listeners of
  // CardRaised are called after the write and read the new level.
  const Card card = Known(world, kind, id);
  (role.State<CardLevels>().*LevelsOfKind(kind)).Set(id, level);
  CardRaised(world, role, card);
}

int32_t UsableLevel(const World& world, const Role& role, CardKind kind, int32_t id) {
  if (const int32_t owned = OwnedLevel(world, role, kind, id)) return owned;
  // The offers need a name of their own, because `period` points into them.
  const CardOffers offers = OffersFor(world, role, kind);
  const auto* period = offers.free.Find(id);
  return period ? period->level : 0;
}

}  // namespace server
