/*
 * Plays a battle against rivals up to a known state, quits, starts the server again a day later
 * and checks that the player is back in the same battle with nothing changed. One helper boils all
 * commanders down to a flat list of numbers, so that the states before and after compare in one
 * step. The snapshot has to come after the last order and skip, and the battle may move on only
 * once the comparison is done.
 */
#include "app/scenes/Game.hpp"
#include "battlefield/session/DiplomacyManager.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/diplomacy/treaties.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/production/weapons.hpp"
#include "server/battle/rivals/rivals.hpp"
#include "server/battle/rivals/staff.hpp"
#include "server/battle/standing/ranks.hpp"
#include "server/lobby/deeds.hpp"
#include "tests/battlefield/battle.hpp"

namespace kx {
namespace {

using NextDayTest = BattleTest;

TEST_F(NextDayTest, APlayerQuitsInTheMiddleOfABattleAgainstRivalsAndGoesOnWhereHeWas) {
  using server::Commander, server::Kind, server::MINUTE;
  speed = 0;
  StartServer();
  server->Visit([](server::World& world) {
    world.random.Seed(1);
    InviteRivals(world);
  });
  ASSERT_TRUE(EnterBattle());
  const Vec3 capital = Capital();
  int64_t rival = 0;
  // Elapsed time comes first, then four numbers for each commander. A commander who is missing,
  // added or changed therefore makes the two lists differ.
  const auto sumUp = [&] {
    std::vector<int64_t> facts;
    OnServer([&](Commander& me) {
      facts.push_back(me.battle.Elapsed());
      for (const auto& [id, each] : me.battle.commanders) {
        facts.insert(facts.end(), {id, WinPointsOf(each), server::Whole(each.money), PowerOf(each)});
      }
    });
    return facts;
  };
  OnServer([&](Commander& me) {
    me.battle.world.Skip(10 * MINUTE);
    rival = me.battle.commanders.rbegin()->first;
    SeekRelation(me.battle, me.id, rival, server::Relation::Neutral);
    me.battle.world.Skip(MINUTE);
    // Ordered after the last skip, so the 200 are still in the making when he quits: none are held
    // on his return, all of them ten minutes later.
    OrderWeapons(me, FindWorks(me, Kind::ARSENAL)->Id(), Kind::RIFLEMEN, 200);
  });
  const std::vector<int64_t> before = sumUp();

  Quit();
  StartServer();
  server->Visit([](server::World& world) { world.Resume(24 * 60 * MINUTE); });
  Start();
  ASSERT_TRUE(Wait([] { return Game::Instance() && Game::Instance()->IsEnterWorld; })) << "straight back to the front";
  EXPECT_EQ(sumUp(), before);
  EXPECT_EQ(Capital(), capital);
  EXPECT_EQ(DiplomacyManager::Instance()->GetDiplomacy(rival, -1, 0), DiplomacyType::Neutral);
  OnServer([&](Commander& me) {
    EXPECT_EQ(CountOfToday(me.role, server::Deed::JoinBattleTimes), 1) << "he takes part today, too";
    EXPECT_EQ(CountOf(me.role, server::Deed::JoinBattleTimes), 1) << "in the same battle";
    const Commander& other = *me.battle.FindCommander(rival);
    // Units made from here on get higher instances, which tells them from those that were there
    // before.
    const int32_t lastInstance = me.battle.lastInstance;
    EXPECT_TRUE(IsRival(other));
    EXPECT_EQ(AmountHeld(*me.Capital(), Kind::RIFLEMEN), 0);
    me.battle.world.Skip(10 * MINUTE);
    EXPECT_EQ(AmountHeld(*me.Capital(), Kind::RIFLEMEN), 200);
    bool hasNewUnits = false;
    me.battle.ForEachUnit(
        [&](const server::Unit& unit) { hasNewUnits |= unit.Owner() && unit.Id().instance > lastInstance; });
    EXPECT_TRUE(hasNewUnits) << "the rivals play on";
  });
}

}  // namespace
}  // namespace kx
