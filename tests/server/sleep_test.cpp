/*
 * Checks what a sleep of the machine does to the two kinds of time: the lobby's clock counts it, a
 * battle's elapsed time doesn't. `OneTime::Sleep` stands for the sleep and `OneTime::Pass` for
 * time awake. One test goes through a running server with a connected soldier, the other through a
 * bare world that is still loading.
 */
#include "server/battle/battle.hpp"
#include "server/world.hpp"
#include "tests/server/soldier.hpp"

namespace server {
namespace {

TEST(SleepTest, BattlesStandStillWhileTheMachineSleepsAndTheLobbyGoesOn) {
  PracticeServer server;
  Player player(server);
  player.SignIn("D@1");
  const LobbyBattlecopyBean copy = player.QueueForFirstBattle();
  Soldier soldier(copy);
  soldier.Enter(player, copy);
  int64_t fought = 0, passed = 0;  // seconds since the last look
  // The captures keep the last readings, so each call gives the difference to the one before; the
  // first call of each round only sets these marks. Half a second is added before the division to
  // round to the nearest: 29.6 s count as 30, not 29.
  auto look = [&, battleTime = int64_t(0), lobbyTime = int64_t(0)]() mutable {
    server.Visit([&](World& world) {
      const int64_t elapsed = world.FindBattle(copy.id)->Elapsed(), now = world.clock.Now();
      fought = (elapsed - std::exchange(battleTime, elapsed) + SECOND / 2) / SECOND;
      passed = (now - std::exchange(lobbyTime, now) + SECOND / 2) / SECOND;
    });
  };
  for (const int speed : {1, 10}) {
    server.Visit([&](World& world) { world.clock.SetSpeed(speed); });
    look();
    OneTime::Sleep(8 * 3600);
    look();
    EXPECT_EQ(fought, 0);
    EXPECT_EQ(passed, 8 * 3600 * speed);
    server.Visit([&](World& world) { EXPECT_TRUE(world.IsOnline(player.roleId)) << "he has slept, too"; });
    OneTime::Pass(30);
    look();
    EXPECT_EQ(fought, 30 * speed);
  }
  EXPECT_TRUE(soldier.IsSentAway()) << "the moments that it was told of have passed";
  // The old connection has ended, but the battle goes on and takes the same player back over a new
  // one.
  Soldier(copy).Enter(player, copy);
}

TEST(SleepTest, BattlesAreNotHeldUpByASleepWhileTheServerLoads) {
  // The sleep falls between building the world and resuming it, so it mustn't be charged to a
  // battle that begins later: exactly the 30 seconds awake count.
  World world(1, Downloads(DataBesideProgram(), ""));
  OneTime::Sleep(8 * 3600);
  world.Resume(0);
  const Battle& battle = world.BeginBattle(101);
  world.Step();
  OneTime::Pass(30);
  world.Step();
  EXPECT_EQ(battle.Elapsed(), 30 * SECOND);
}

}  // namespace
}  // namespace server
