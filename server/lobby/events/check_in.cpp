// The check-in: once a day, for the next reward of the month. A missed day loses none of them but the last.

#include "config/goods.hpp"
#include "protocol/lobby/login.hpp"
#include "server/handlers.hpp"
#include "server/lobby/events/events.hpp"
#include "server/lobby/goods.hpp"
#include "server/saved.hpp"

namespace server {

struct CheckIns {
  int32_t lastDay = 0;
  int32_t count = 0;  ///< in the month of that day
  /// The month before that, and its count: it goes on when only the machine's date was wrong meanwhile.
  int32_t formerMonth = 0, formerCount = 0;
};

namespace {

using namespace kx::lobby::protocol::login;

int MonthOf(int32_t day) {
  const base::Date date(base::FromUnixMilliseconds(day * DAY));
  return date.year * 12 + date.month;
}

LobbyDailySignRes::Data CheckIn(Session& session, const LobbyDailySignReq::Data& ask) {
  auto& [world, role] = session;
  CheckIns& made = role.State<CheckIns>();
  const int32_t month = MonthOf(role.day), lastMonth = MonthOf(made.lastDay);
  const int32_t count = month == lastMonth ? made.count : month == made.formerMonth ? made.formerCount : 0;
  if (!ask.sign) return {HasCheckedInToday(role), count};
  const auto* reward = world.tables.GetConfig<kx::path::TDailySign>().Get(count + 1);
  if (HasCheckedInToday(role) || !reward) throw Refusal(CollectedAlready);
  Grant(world, role, {{reward->goodsId, reward->CountFor(role.vip)}});
  if (month != lastMonth) made.formerMonth = lastMonth, made.formerCount = made.count;
  made.lastDay = role.day;
  made.count = count + 1;
  return {true, made.count};
}

const Feature checkIn = {
    Saved<CheckIns>("checkIns"),
    On<LobbyDailySignReq, LobbyDailySignRes>(CheckIn),
};

}  // namespace

bool HasCheckedInToday(const Role& role) { return role.State<CheckIns>().lastDay == role.day; }

}  // namespace server
