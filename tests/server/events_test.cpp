// What the lobby's events pay, and what they refuse.

#include "config/kinds.hpp"
#include "protocol/lobby/ranklist.hpp"
#include "protocol/lobby/shop.hpp"
#include "server/codes.hpp"
#include "server/lobby/deeds.hpp"
#include "tests/server/player.hpp"

namespace server {
namespace {

using namespace kx::lobby::protocol::ranklist;
using namespace kx::lobby::protocol::shop;
using kx::Kind;

// Signs in a fresh player for each test. The server is declared first because the player is
// connected to it.
struct LobbyEvents : testing::Test {
  LobbyEvents() { player.SignIn("D@1"); }

  // Fills in the session, so the tests name only what matters to them. The reply type is chosen
  // apart from the request, as a refusal comes in a different message from a success.
  template <class Request, class Reply>
  typename Reply::Data Ask(typename Request::Data ask = {}) {
    ask.sessionId = player.role.sessionId;
    return player.Ask<Request, Reply>(ask);
  }
  // Runs on the server with the player's role; roles.at throws if there is none, so it works only
  // after signing in.
  void OnRole(const std::function<void(World&, Role&)>& visit) {
    server.Visit([&](World& world) { visit(world, world.roles.at(player.roleId)); });
  }
  void Skip(int64_t time) {
    server.Visit([&](World& world) { world.Skip(time); });
  }

  // Goes day by day and stays where it is if today is the first. Tests of monthly counts start
  // here, or their check-ins could fall into two months.
  void SkipToFirstOfMonth() {
    server.Visit([](World& world) {
      while (base::Date(base::FromUnixMilliseconds(world.clock.Today() * DAY)).day != 1) world.Skip(DAY);
    });
  }

  PracticeServer server;
  Player player{server};
};

TEST_F(LobbyEvents, CountCheckInsWithinAMonth) {
  SkipToFirstOfMonth();
  OnRole([](World&, Role& role) { role.vip = 1; });
  // The seven check-ins fall on the 1st, 3rd and so on up to the 13th, so a missed day doesn't
  // break the count. The last skip leads to the 15th.
  for (int32_t day = 1; day <= 7; ++day, Skip(2 * DAY)) {
    EXPECT_EQ((Ask<LobbyDailySignReq, LobbyDailySignRes>().signNum), day);
    EXPECT_EQ((Ask<LobbyDailySignReq, LobbyRequestRes>().ret), CollectedAlready);
  }
  OnRole([](World&, Role& role) { EXPECT_EQ(role.gem, 500 + 2 * 30); });
  // The 15th plus 20 days is beyond the end of any month, so the count is back at 0.
  Skip(20 * DAY);
  // With sign set to false the request only asks for the state and doesn't check in.
  const auto state = Ask<LobbyDailySignReq, LobbyDailySignRes>({.sign = false});
  EXPECT_EQ(std::pair(state.isSign, state.signNum), std::pair(false, 0));
}

TEST_F(LobbyEvents, GoOnWhenTheMachinesDateWasAMonthAheadOnce) {
  SkipToFirstOfMonth();
  Ask<LobbyDailySignReq, LobbyDailySignRes>();
  // No month is longer than 31 days, so this is surely the next one, and its count begins at 1.
  Skip(31 * DAY);
  EXPECT_EQ((Ask<LobbyDailySignReq, LobbyDailySignRes>().signNum), 1);
  // Asked while the date is too far ahead, so that the shop plans its refresh from there. If that
  // plan survived the return, the wait would be weeks instead of at most 8 hours.
  Ask<LobbyRandomShopListReq, LobbyRandomShopListRep>();
  server.Visit([](World& world) {
    world.Resume(-30 * DAY);
    world.Step();
  });
  // Back in the first month, the count goes on from its one earlier check-in. The later date must
  // not make the server refuse this one.
  EXPECT_EQ((Ask<LobbyDailySignReq, LobbyDailySignRes>().signNum), 2);
  EXPECT_LE((Ask<LobbyRandomShopListReq, LobbyRandomShopListRep>().refreshTime), 8 * HOUR / SECOND);
}

TEST_F(LobbyEvents, PayATaskOnceAndOnlyOnItsDay) {
  constexpr int32_t DAY_1 = 11, DAY_2 = 12, KILL = 1102, CAPTURE = 1103;
  const auto refusal = [&](int32_t day, int32_t task) {
    return Ask<LobbyRoleActivityGetRewardReq, LobbyRequestRes>({.activityId = day, .taskId = task}).ret;
  };
  // 80 kills are more than the task wants: the paid reply shows a progress of 50, so it stops at
  // the goal.
  OnRole([](World& world, Role& role) { Count(world, role, Deed::KillArmy, {.amount = 80}); });
  EXPECT_EQ(refusal(DAY_1, CAPTURE), NotEarnedYet);
  EXPECT_EQ(refusal(DAY_2, KILL), OfferIsOver);
  const auto paid =
      Ask<LobbyRoleActivityGetRewardReq, LobbyRoleActivityRewardRep>({.activityId = DAY_1, .taskId = KILL});
  EXPECT_EQ(std::pair(paid.state, paid.progress), std::pair(2, 50));
  EXPECT_EQ(refusal(DAY_1, KILL), CollectedAlready);

  // The capture is earned on the first day but not collected. A day later it can't be claimed any
  // more, and the 80 kills of the day before don't count for the second day's task.
  OnRole([](World& world, Role& role) { Count(world, role, Deed::Occupy, {.subject = Kind::VILLAGE}); });
  Skip(DAY);
  EXPECT_EQ(refusal(DAY_1, CAPTURE), OfferIsOver);
  EXPECT_EQ(refusal(DAY_2, KILL), NotEarnedYet);
}

TEST_F(LobbyEvents, PayAnAnnouncementOnce) {
  const auto collect = [&](int64_t id) {
    return Ask<LobbyCollectVersionNoticeReq, LobbyCollectVersionNoticeRes>({.id = id}).ret;
  };
  EXPECT_EQ(collect(1), Success);
  EXPECT_EQ(collect(1), CollectedAlready);
  // An id that isn't among the announcements is refused like an offer that has ended.
  EXPECT_EQ(collect(77), OfferIsOver);
}

// Movement in the list is measured against the ranks at midnight, so the order must change after
// the day has been skipped.
TEST_F(LobbyEvents, TellWhoHasRisenSinceMidnight) {
  Player other{server};
  other.SignIn("D@2");
  EXPECT_GT((Ask<LobbyRoleRanklistReq, LobbyRoleRanklistRep>().selfRankPosition), 100) << "behind the computers";
  server.Visit([](World& world) {
    // Equal scores put both players ahead of the computers and leave the order between them to
    // something else.
    for (auto& [id, role] : world.roles) role.battleScore = 1'000'000;
  });
  Skip(DAY);
  // One point of experience breaks the tie: the other player rises to first place and this one
  // drops from first to second.
  server.Visit([&](World& world) { world.roles.at(other.roleId).exp = 1; });
  const auto ranks = Ask<LobbyRoleRanklistReq, LobbyRoleRanklistRep>();
  EXPECT_EQ(ranks.selfRankPosition, 2);
  EXPECT_EQ(ranks.selfRankInfo.fluctuate, RoleRankListBean::DOWN);
  EXPECT_EQ(ranks.roleRankListMap.At(1).fluctuate, RoleRankListBean::UP);
}

}  // namespace
}  // namespace server
