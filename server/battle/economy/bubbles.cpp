// What a commander can do at his capital from time to time: collect its tax, hear of its affairs, take gold for
// himself, and move it.

#include "config/kinds.hpp"
#include "protocol/ls/bubble.hpp"
#include "protocol/ls/login.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/crystals.hpp"
#include "server/battle/economy/income.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/occasions.hpp"
#include "server/handlers.hpp"
#include "server/lobby/goods.hpp"
#include "server/saved.hpp"
#include "server/words.hpp"

namespace server {

using kx::ls::protocol::bubble::BubbleEvent;

/// Of a commander.
struct Bubbles {
  kxio::Map<int32_t, int64_t> readyTimes;  ///< by type, on the battle's clock
  int32_t affairsHeard = 0;
};

namespace {

using namespace kx::ls::protocol::bubble;

/// Of a commander: what his client knows.
struct ToldBubbles {
  std::vector<BubbleEvent> events;
};

constexpr int64_t TAX_PAUSE = 10 * MINUTE, AFFAIRS_PAUSE = 15 * MINUTE, GOLD_PAUSE = 30 * MINUTE, MOVING_PAUSE = HOUR;
constexpr float TAXED_HOURS = 0.25f;  ///< of the capital's income
constexpr int32_t GOLD_FOUND = 100;
constexpr int32_t MOVING_PRICE = 20;  ///< crystals

struct Affair {
  const char* story;
  int32_t goods;
  int32_t amountPerLevel;  ///< of the capital
};

constexpr Affair AFFAIRS[] = {{"AFFAIR_SCRAP", Good::STEEL, 300},
                              {"AFFAIR_VOLUNTEERS", Good::PEOPLE, 120},
                              {"AFFAIR_TANKER", Good::OIL, 150},
                              {"AFFAIR_TYRES", Good::RUBBER, 100}};

int64_t PauseOf(int32_t type) {
  return type == BubbleEvent::Type_Tax       ? TAX_PAUSE
         : type == BubbleEvent::Type_Affairs ? AFFAIRS_PAUSE
         : type == BubbleEvent::Type_Gold    ? GOLD_PAUSE
                                             : MOVING_PAUSE;
}

BubbleEvent DescribeBubble(const Commander& commander, const Unit& capital, int32_t type) {
  constexpr float ASIDE = 30;  // so that each can be tapped, and the city between them
  const int64_t* readyTime = commander.State<Bubbles>().readyTimes.Find(type);
  BubbleEvent event{.type = type, .id = capital.Id(), .pos = capital.Place(), .cd_max = PauseOf(type)};
  if (type == BubbleEvent::Type_Gold) {
    event.pos.y += ASIDE;
  } else {
    event.pos.x += type == BubbleEvent::Type_Tax ? ASIDE : -ASIDE;
  }
  event.cd = readyTime ? std::max<int64_t>(0, *readyTime - commander.battle.Elapsed()) : 0;
  event.state = event.cd > 0 ? BubbleEvent::State_CD : BubbleEvent::State_Trigger;
  if (type == BubbleEvent::Type_MoveCapital) {
    event.price = MOVING_PRICE;
  } else if (capital.IsBeaten()) {
    event.state = BubbleEvent::State_End;  // until order is restored
  }
  return event;
}

std::vector<BubbleEvent> ListBubbles(const Commander& commander) {
  std::vector<BubbleEvent> events;
  if (const Unit* capital = commander.Capital()) {
    for (const int32_t type :
         {BubbleEvent::Type_Tax, BubbleEvent::Type_Affairs, BubbleEvent::Type_Gold, BubbleEvent::Type_MoveCapital}) {
      events.push_back(DescribeBubble(commander, *capital, type));
    }
  }
  return events;
}

/// Those that have become ready, or have gone with the capital to another city.
void TellChangedBubbles(Commander& commander) {
  const std::vector<BubbleEvent> now = ListBubbles(commander);
  const std::vector<BubbleEvent> told = std::exchange(commander.State<ToldBubbles>().events, now);
  BubbleEventRes::Data news;
  for (BubbleEvent event : told) {
    event.state = BubbleEvent::State_End;
    if (std::ranges::none_of(now, [&](const BubbleEvent& other) { return other.IsSame(event); })) {
      news.bubleEventList.Add(event);
    }
  }
  for (const BubbleEvent& event : now) {
    const auto isKnown = [&](const BubbleEvent& known) {
      return known.type == event.type && known.id == event.id && known.state == event.state;
    };
    if (std::ranges::none_of(told, isKnown)) news.bubleEventList.Add(event);
  }
  if (commander.isOnMap && !news.bubleEventList.IsEmpty()) commander.Send<BubbleEventRes>(news);
}

BubbleEventRes::Data AnswerBubbles(Commander& commander, const BubbleEventReq::Data& ask) {
  TellChangedBubbles(commander);  // notes what he knows from now on, so that he hears of its end
  BubbleEventRes::Data reply;
  for (const BubbleEvent& event : ListBubbles(commander)) {
    if (ask.type == BubbleEvent::Type_All || ask.type == event.type) reply.bubleEventList.Add(event);
  }
  return reply;
}

void MoveCapital(Commander& commander, const MapObjId& id) {
  const Unit& city = commander.Own(id);
  if (!city.IsCity() || city.IsBeaten() || &city == commander.Capital()) throw Refusal(NotPossible);
  if (city.Is(MapObjState::RebuildingToCity)) throw Refusal(Busy);  // its alliance is to have it
  if (!SpendCrystals(commander, MOVING_PRICE)) throw Refusal(NotEnoughCrystals);
  commander.capital = id.instance;
  commander.NoteCityChange();
}

void HearAffair(Commander& commander, BubbleEventOprateRes::Data& reply) {
  const Affair& affair = AFFAIRS[commander.State<Bubbles>().affairsHeard++ % std::size(AFFAIRS)];
  reply.dialogue = Words(affair.story);
  reply.goods.Set(affair.goods, affair.amountPerLevel * commander.Capital()->seen.level);
}

/// Clients also send this by themselves when a cool-down is over. That only asks what has become of the event.
BubbleEventOprateRes::Data OperateBubble(Commander& commander, const BubbleEventOprateReq::Data& ask) {
  const int32_t type = ask.bubble.type;
  const std::vector<BubbleEvent> events = ListBubbles(commander);
  const auto event = std::ranges::find(events, type, &BubbleEvent::type);
  if (event == events.end() || commander.battle.IsOver()) throw Refusal(NoSuchThing);
  BubbleEventOprateRes::Data reply{.bubble = *event, .expRate = 1};
  if (ask.bubble.state != BubbleEvent::State_Trigger || event->state != BubbleEvent::State_Trigger) return reply;

  if (type == BubbleEvent::Type_MoveCapital) MoveCapital(commander, ask.bubble.id);
  if (type == BubbleEvent::Type_Affairs) HearAffair(commander, reply);
  Unit& capital = *commander.Capital();
  if (type == BubbleEvent::Type_Tax) reply.goods.Set(Good::MONEY, Whole(RatesOf(capital).moneyRate * TAXED_HOURS));
  Receive(capital, reply.goods);
  if (type == BubbleEvent::Type_Gold) {
    reply.goods.Set(Good::GOLD, GOLD_FOUND);
    Grant(commander.battle.world, commander.role, reply.goods);
    using kx::ls::protocol::login::SynRoleInfoDynamic;
    commander.Send<SynRoleInfoDynamic>({{{SynRoleInfoDynamic::Data::GOLD, commander.role.money}}});
  }
  commander.State<Bubbles>().readyTimes.Set(type, commander.battle.Elapsed() + PauseOf(type));
  TellChangedBubbles(commander);
  reply.bubble = DescribeBubble(commander, capital, type);
  return reply;
}

const Feature bubbles = {
    Saved<Bubbles>("bubbles"),
    On<BubbleEventReq, BubbleEventRes>(AnswerBubbles),
    On<BubbleEventOprateReq, BubbleEventOprateRes>(OperateBubble),
    When(SecondPasses,
         [](Battle& battle) {
           for (auto& [role, commander] : battle.commanders) {
             if (commander.isOnMap) TellChangedBubbles(commander);  // the others would miss it for good
           }
         }),
};

}  // namespace
}  // namespace server
