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
  /// How much the last three have more than three before them. The least of each three counts, since requests on their
  /// way hold sockets and threads.
  static int64_t Growth(std::span<const Remains> remains, size_t first, int64_t Remains::*what) {
    const auto least = [&](auto three) { return std::ranges::min(three, {}, what).*what; };
    return least(remains.last(3)) - least(remains.subspan(first, 3));
  }

  /// Until shots fly and numbers rise.
  void StartFight() {
    const Vec3 field = Capital() + Vec3{0, 0, -300};
    LookAt(field, 0);
    OnServer([&](server::Commander& player) {
      server::ClearStage(player.battle);
      for (const int32_t kind : {Kind::RIFLEMEN, Kind::SHERMAN, Kind::FIELD_GUN, Kind::SPITFIRE}) {
        for (const server::Side side : {server::Side::Own, server::Side::Enemy}) {
          server::Stage(player, {.kind = kind, .troops = 4, .side = side, .middle = Vector2D{field.x, field.z}});
        }
      }
    });
    Wait([] { return static_cast<bool>(World::Current().First<PanelDropText>()); });
  }

  /// In long frames.
  void PassQuickly(float seconds) {
    constexpr float LONG_FRAME = 0.3f;
    Frame(static_cast<int>(std::ceil(seconds / LONG_FRAME)), LONG_FRAME);
  }

  /// Fights, flights over the map and all windows, again and again; then there is peace.
  void PlayTenMinutes() {
    const double end = World::Current().GameTime() + 600;
    for (int round = 0; World::Current().GameTime() < end; ++round) {
      StartFight();
      PassQuickly(10);
      for (int layer = 0; layer < 4; ++layer) {
        LookAt(Capital() + Vec3{static_cast<float>(round % 7 - 3) * 300, 0, static_cast<float>(round % 5 - 2) * 300},
               layer);
        PassQuickly(3);
      }
      for (const auto& control : engine::Monkey::Reachable()) {
        if (control && CanTap(control) && control->name != "btOption") Tap(PixelsOf(*control));
        PassQuickly(1);
        while (UIManager::TopPopup()) UIManager::RemovePopupPanel();
        PassQuickly(1);
      }
    }
    OnServer([](server::Commander& player) { server::ClearStage(player.battle); });
    LookAt(Capital(), 0);
    PassQuickly(20);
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

  // The first two fill caches.
  const auto growth = [&](int64_t Remains::*what) { return Growth(remains, 2, what); };
  constexpr int64_t BATTLES_BETWEEN = 5, SLACK = 2 << 20;  // a battle takes some 30 MB
  EXPECT_LT(growth(&Remains::objects), BATTLES_BETWEEN);
  EXPECT_LT(growth(&Remains::threads), BATTLES_BETWEEN);
  EXPECT_LT(growth(&Remains::files), BATTLES_BETWEEN);
  EXPECT_LT(growth(&Remains::bytes), SLACK);
}

TEST_F(BattleEnduranceTest, AnHourLeavesMemoryLevel) {
  if (!std::getenv("AN_HOUR")) GTEST_SKIP() << "takes minutes; AN_HOUR=1 measures it";
  speed = 20;
  ASSERT_TRUE(EnterBattle(SORREL_PLAIN));
  std::vector<Remains> remains;
  for (int minutes = 10; minutes <= 60; minutes += 10) {
    PlayTenMinutes();
    const Remains& now = remains.emplace_back(MeasureRemains());
    fmt::print("after {} min: {} objects, {} threads, {} files, {:.1f} MB\n", minutes, now.objects, now.threads,
               now.files, static_cast<double>(now.bytes) / (1 << 20));
  }
  // The first ten minutes fill caches. After that land is kept up to a limit, and the battle's journal without one.
  EXPECT_LT(Growth(remains, 1, &Remains::objects), 300);
  EXPECT_LT(Growth(remains, 1, &Remains::bytes), 3 << 19);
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
    ASSERT_TRUE(WaitLong([] { return CanTap("Try again"); }));
    server->Mend();
    Tap("Try again");
    ASSERT_TRUE(WaitForLobby()) << "the way back is tried once";
  }
}

}  // namespace
}  // namespace kx
