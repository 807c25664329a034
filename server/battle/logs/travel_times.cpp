// Who sends troops on a way of minutes hears at once how long it takes, while he can still choose a nearer place.

#include <ranges>

#include "protocol/client.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/behaviours/behaviours.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/troops/orders.hpp"
#include "server/world.hpp"

namespace server {

/// Of a commander: the longest of the ways on which he has just sent troops. Those of a group are told of together.
struct LongestWay {
  float seconds = 0;  ///< 0: there is nothing to tell
  int64_t due = 0;    ///< on the battle's clock
};

namespace {

constexpr int32_t MINUTES_TOLD[] = {2, 3, 4, 5, 6, 7, 8, 9, 10, 12, 15, 20, 30, 45, 60};
constexpr float SECONDS_A_MINUTE = 60;

float SecondsFor(const Unit& troop, const ExecuteListBean& order) {
  constexpr float STEP = 16;
  const float usual = troop.kind.moveSpeed * troop.figures.speed * SpeedupAhead(troop);
  if (usual <= 0) return 0;
  float seconds = 0;
  Vector2D from = order.curpos;
  for (const Vector2D& next : order.pathList) {
    const float length = Distance(from, next);
    for (float gone = 0; gone < length; gone += STEP) {
      const float going = troop.battle.ground.SpeedAt(Between(from, next, gone / length), troop.type.pathType);
      seconds += std::min(STEP, length - gone) / (usual * (going > 0 ? going : 1));
    }
    from = next;
  }
  return seconds;
}

void NoteWay(const Unit& troop, const ExecuteListBean& order) {
  constexpr int64_t OTHERS_FOLLOW = SECOND / 4;
  Commander* owner = troop.Owner();
  if (!owner || !owner->link) return;
  if (troop.orders.Size() > 1) return;  // nobody knows when a queued order begins
  const float seconds = SecondsFor(troop, order);
  if (seconds < MINUTES_TOLD[0] * SECONDS_A_MINUTE) return;
  LongestWay& way = owner->State<LongestWay>();
  if (way.seconds == 0) way.due = troop.battle.Elapsed() + OTHERS_FOLLOW;
  way.seconds = std::max(way.seconds, seconds);
}

void TellOfWays(Battle& battle, double) {
  for (Commander& commander : battle.commanders | std::views::values) {
    LongestWay& way = commander.State<LongestWay>();
    if (way.seconds == 0 || battle.Elapsed() < way.due) continue;
    const float minutes = std::exchange(way.seconds, 0) / SECONDS_A_MINUTE;
    const int32_t told = *std::ranges::min_element(
        MINUTES_TOLD, {}, [&](int32_t each) { return std::abs(static_cast<float>(each) - minutes); });
    commander.Explain(kx::client::protocol::MoveFindPathReq::PROTOCOL_TYPE, Code(ArrivesInMinutes + told));
  }
}

const Feature travelTimes = {When(OrderTaken, NoteWay), When(BattleSteps, TellOfWays)};

}  // namespace
}  // namespace server
