// What runs by the day: the free gift, the month card with its diamonds by mail, and the rented place in build queues.

#include "config/kinds.hpp"
#include "server/handlers.hpp"
#include "server/lobby/mail.hpp"
#include "server/lobby/store/products.hpp"
#include "server/lobby/store/store_codes.hpp"
#include "server/saved.hpp"
#include "server/words.hpp"

namespace server {

// Keeps the days and times up to which a role's daily benefits run. Orders for a card or a queue
// place that still runs are refused, but a payment that arrives anyway makes it longer. The card's
// diamonds go out by mail, at the purchase and whenever a day begins, for all days since the last
// one mailed. The free gift is collected by request, once a day. Days are whole numbers of the
// world's clock, while the queue's end is a time in milliseconds.
struct DailyBoons {
  int32_t giftDay = 0;        ///< when the free gift was last collected
  int32_t cardLastDay = 0;    ///< of the month card
  int32_t cardMailedDay = 0;  ///< up to which its diamonds are sent
  int64_t waitQueueEnd = 0;
};

namespace {

using namespace kx::lobby::protocol::pay;

constexpr const char *MONTH_CARD = "month_card", *WAIT_QUEUE = "queue_01";
constexpr int32_t CARD_DAYS = 30, CARD_DIAMONDS_A_DAY = 50, QUEUE_DAYS = 7;
constexpr int32_t FREE_CRYSTALS = 20, FREE_HORNS = 1;
constexpr int32_t BOON_WAITS = 1, BOON_COLLECTED = 2, BOON_FOR_SALE = 3;

int32_t CardDaysLeft(const World& world, const Role& role) {
  // The last day itself still counts: if it is today, one day is left. A card that has run out
  // gives 0, not a negative number.
  return std::max(role.State<DailyBoons>().cardLastDay - world.clock.Today() + 1, 0);
}

// This runs only when an order is taken. Credit doesn't ask again, so BeginRunning has to cope
// with a card or place that is still running.
void CheckRunning(World& world, Role& role, const Product& product) {
  const std::string ware = product.waresId.Stored();
  if (ware == MONTH_CARD && CardDaysLeft(world, role) > 0) throw Refusal(SoldOut);
  if (ware == WAIT_QUEUE && world.clock.Now() < WaitQueueEnd(role)) throw Refusal(SoldOut);
}

/// Also for the days on which the server was off. A card for which diamonds were sent while the machine's date was
/// ahead goes on from today.
void MailCardDiamonds(World& world, Role& role) {
  auto& boons = role.State<DailyBoons>();
  // Both days move back by the same amount, which keeps the number of days still to be paid. With
  // 110 mailed, 130 as the last day and today 100, they become 100 and 120: 20 days remain. A
  // single day ahead is left alone, and nothing is sent until the date has passed it.
  if (const int32_t ahead = boons.cardMailedDay - world.clock.Today(); ahead > 1) {
    boons.cardMailedDay -= ahead;
    boons.cardLastDay -= ahead;
  }
  // With 10 mailed, 39 as the last day and today 13, three days are due, or 150 diamonds in one
  // mail. After the last day the minimum stays there, so the card stops paying once it is mailed
  // in full.
  const int32_t days = std::min(world.clock.Today(), boons.cardLastDay) - boons.cardMailedDay;
  if (days < 1) return;
  // Moved on before the mail is written, because its text tells the days that are left after this
  // payment.
  boons.cardMailedDay += days;
  SendMail(world, role,
           {.id = Mail::MONTH_CARD_ID,
            .title = Words("MAIL_MONTH_CARD"),
            .content = Words("MAIL_MONTH_CARD_TEXT", boons.cardLastDay - boons.cardMailedDay),
            .goods = {{Good::DIAMONDS, days * CARD_DIAMONDS_A_DAY}}});
}

void BeginRunning(World& world, Role& role, const Product& product) {
  auto& boons = role.State<DailyBoons>();
  // A place that still runs is extended from its end, one that has run out from now. Two purchases
  // in a row thus give 14 days.
  if (product.waresId.Stored() == WAIT_QUEUE)
    boons.waitQueueEnd = std::max(world.clock.Now(), boons.waitQueueEnd) + QUEUE_DAYS * DAY;
  if (product.waresId.Stored() != MONTH_CARD) return;
  // Only the last day moves for a running card. The mailed day must stay, or days would be paid
  // twice or left out.
  if (CardDaysLeft(world, role) > 0) {
    boons.cardLastDay += CARD_DAYS;
    return;
  }
  // Yesterday counts as mailed, so that today's diamonds go out at once. Bought on day 100, the
  // card runs from 100 to 129, which makes 30 days.
  boons.cardMailedDay = world.clock.Today() - 1;
  boons.cardLastDay = boons.cardMailedDay + CARD_DAYS;
  MailCardDiamonds(world, role);
}

bool IsGiftWaiting(const World& world, const Role& role) {
  return role.State<DailyBoons>().giftDay != world.clock.Today();
}

GetDailyBoonUIRep::Data ShowBoons(Session& session, const GetDailyBoonUIReq::Data&) {
  // A running card is shown as collected because its diamonds come by mail, and CollectBoon hands
  // out nothing but the free gift.
  auto& [world, role] = session;
  const int32_t daysLeft = CardDaysLeft(world, role);
  return {.curGem = role.gem,
          .curCrystal = role.crystal,
          .curHorn = Owned(role, Good::HORN),
          .monthCardSwitch = 1,
          .monthCardItemId = MONTH_CARD,
          .normalBoonState = IsGiftWaiting(world, role) ? BOON_WAITS : BOON_COLLECTED,
          .normalBoonCrystalCnt = FREE_CRYSTALS,
          .normalBoonHornCnt = FREE_HORNS,
          .monthCardState = daysLeft > 0 ? BOON_COLLECTED : BOON_FOR_SALE,
          .monthCardBoonPerDay = CARD_DIAMONDS_A_DAY,
          .monthCardBoonRemainDays = daysLeft,
          .waitQueueEndTime = WaitQueueEnd(role)};
}

GainDailyBoonRep::Data CollectBoon(Session& session, const GainDailyBoonReq::Data& ask) {
  constexpr int32_t FREE_GIFT = 1;
  auto& [world, role] = session;
  if (ask.boonType != FREE_GIFT || !IsGiftWaiting(world, role)) throw Refusal(GiftCollected);
  Grant(world, role, {{Good::CRYSTALS, FREE_CRYSTALS}, {Good::HORN, FREE_HORNS}});
  // Noted after the grant, so that a grant that throws leaves the gift waiting.
  role.State<DailyBoons>().giftDay = world.clock.Today();
  return {role.gem, role.crystal, Owned(role, Good::HORN)};
}

const Feature dailyBoons = {
    Saved<DailyBoons>("dailyBoons"),
    On<GetDailyBoonUIReq, GetDailyBoonUIRep>(ShowBoons),
    On<GainDailyBoonReq, GainDailyBoonRep>(CollectBoon),
    When(ProductOrdered, CheckRunning),
    When(ProductCredited, BeginRunning),
    When(DayBegins, MailCardDiamonds),
    RedPoint(RemindKey::DailyReward, [](Session& session) { return IsGiftWaiting(session.world, session.role); }),
};

}  // namespace

int64_t WaitQueueEnd(const Role& role) { return role.State<DailyBoons>().waitQueueEnd; }

}  // namespace server
