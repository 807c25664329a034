// Many battles in a row, and one whose server goes away.
#include <malloc.h>

#include <filesystem>

#include "app/scenes/Game.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/overhead/PanelDropText.hpp"
#include "server/battle/testers/stage.hpp"
#include "tests/battlefield/units.hpp"
#include "tests/driver/monkey.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

struct BattleEnduranceTest : BattleTest {
  /// What a battle might leave behind.
  struct Remains {
    int64_t objects = 0, threads = 0, files = 0, bytes = 0;
  };

  static int64_t CountObjects(const std::vector<Ref<Object>>& objects) {
    int64_t count = std::ssize(objects);
    for (const Ref<Object>& object : objects) count += CountObjects(object->Children());
    return count;
  }
  static int64_t CountEntries(const char* folder) {
    return std::ranges::distance(std::filesystem::directory_iterator(folder));
  }
  static Remains MeasureRemains() {
    return {CountObjects(World::Current().Roots()), CountEntries("/proc/self/task"), CountEntries("/proc/self/fd"),
            static_cast<int64_t>(mallinfo2().uordblks + mallinfo2().hblkhd)};
  }

  /// Until shots fly and numbers rise.
  void StartFight() {
    const Vec3 field = Capital() + Vec3{0, 0, -300};
    LookAt(field, 0);
    OnServer([&](server::Commander& player) {
      server::ClearStage(player.battle);
      for (const int32_t kind : {UnitsTest::RIFLEMEN, UnitsTest::TANK, UnitsTest::HOWITZER, UnitsTest::FIGHTER}) {
        for (const server::Side side : {server::Side::Own, server::Side::Enemy}) {
          server::Stage(player, {.kind = kind, .troops = 4, .side = side, .middle = Vector2D{field.x, field.z}});
        }
      }
    });
    Wait([] { return static_cast<bool>(World::Current().First<PanelDropText>()); });
  }
};

TEST_F(BattleEnduranceTest, TenBattlesLeaveNothingBehind) {
  speed = 4;
  std::vector<Remains> remains;
  for (int battle = 0; battle < 10; ++battle) {
    SCOPED_TRACE(battle);
    ASSERT_TRUE(EnterBattle());
    StartFight();
    if (battle % 2) LookAt(Capital(), 2);  // left among chips, or in the middle of a shot
    Game::ReturnLobby();
    ASSERT_TRUE(WaitForLobby());
    Pass(5);
    ASSERT_FALSE(ActorManager::Instance());
    remains.push_back(MeasureRemains());
  }

  // The least after three battles, since requests on their way hold sockets and threads. The first two fill caches.
  const auto growth = [&](int64_t Remains::*what) {
    const auto least = [&](size_t first) {
      return std::ranges::min(std::span(remains).subspan(first, 3), {}, what).*what;
    };
    return least(7) - least(2);
  };
  constexpr int64_t BATTLES_BETWEEN = 5, SLACK = 2 << 20;  // a battle takes some 30 MB
  EXPECT_LT(growth(&Remains::objects), BATTLES_BETWEEN);
  EXPECT_LT(growth(&Remains::threads), BATTLES_BETWEEN);
  EXPECT_LT(growth(&Remains::files), BATTLES_BETWEEN);
  EXPECT_LT(growth(&Remains::bytes), SLACK);
}

TEST_F(BattleEnduranceTest, AnHourLeavesMemoryLevel) {
  if (!std::getenv("AN_HOUR")) GTEST_SKIP() << "takes minutes; AN_HOUR=1 measures it";
  constexpr float LONG_FRAME = 0.3f;
  constexpr int TENS = 6;
  speed = 20;
  ASSERT_TRUE(EnterBattle(SORREL_PLAIN));
  const auto pass = [&](float seconds) {
    for (float time = 0; time < seconds; time += LONG_FRAME) {
      Frame(1, LONG_FRAME);
      std::this_thread::sleep_for(std::chrono::milliseconds(static_cast<int>(LONG_FRAME * 1000 / speed)));
    }
  };
  std::vector<Remains> remains;
  for (int ten = 0; ten < TENS; ++ten) {
    const double end = World::Current().GameTime() + 600;
    for (int round = 0; World::Current().GameTime() < end; ++round) {
      StartFight();
      pass(10);
      for (int layer = 0; layer < 4; ++layer) {
        LookAt(Capital() + Vec3{static_cast<float>(round % 7 - 3) * 300, 0, static_cast<float>(round % 5 - 2) * 300},
               layer);
        pass(3);
      }
      for (const auto& control : engine::Monkey::Reachable()) {
        if (control && CanTap(control) && control->name != "btOption") Tap(PixelsOf(*control));
        pass(1);
        while (UIManager::TopPopup()) UIManager::RemovePopupPanel();
        pass(1);
      }
    }
    OnServer([](server::Commander& player) { server::ClearStage(player.battle); });
    LookAt(Capital(), 0);
    pass(20);
    remains.push_back(MeasureRemains());
    const Remains& now = remains.back();
    fmt::print("after {} min: {} objects, {} threads, {} files, {:.1f} MB\n", ten * 10 + 10, now.objects, now.threads,
               now.files, static_cast<double>(now.bytes) / (1 << 20));
  }
  constexpr int64_t SLACK = 4 << 20;  // the practice server keeps a journal of it all
  EXPECT_LT(remains.back().bytes - remains[1].bytes, SLACK);
  EXPECT_LT(remains.back().objects - remains[1].objects, 200);
}

TEST_F(BattleEnduranceTest, AConnectionThatIsLostInAFightLeadsBackToTheSameField) {
  ASSERT_TRUE(EnterBattle());
  StartFight();
  const Vec3 field = Eye().TargetLogicPos(), capital = Capital();
  server = nullptr;
  ASSERT_TRUE(WaitLong([] { return CanTap("Try again"); }));
  Picture("connection_lost");

  StartServer();
  Tap("Try again");
  ASSERT_TRUE(Wait([] { return Game::Instance() && Game::Instance()->IsEnterWorld; }));
  EXPECT_EQ(Capital(), capital);
  EXPECT_EQ(Eye().TargetLogicPos(), field);
  EXPECT_TRUE(Wait([] { return static_cast<bool>(World::Current().First<PanelDropText>()); })) << "the fight goes on";
}

TEST_F(BattleEnduranceTest, AWayBackThatGetsNoAnswerCanBeTriedAgain) {
  for (const char* request : {"LobbyHandleMeetBattleReq", "MapDataURLReq"}) {
    SCOPED_TRACE(request);
    ASSERT_TRUE(EnterBattle());
    server->Break(request, {.isSilent = true});
    Start();
    ASSERT_TRUE(WaitLong([] {
      if (CanTap("Try again")) return true;
      if (UIManager::Instance()) UIManager::EndWaiting();  // as answers to other requests do
      return false;
    }));
    server->Mend();
    Tap("Try again");
    ASSERT_TRUE(WaitForLobby()) << "the way back is tried once";
  }
}

}  // namespace
}  // namespace kx
