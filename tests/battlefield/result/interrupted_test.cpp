// A battle ends while the player is in the middle of an order.

#include "battlefield/command/CommandManager.hpp"
#include "server/battle/ending/ending.hpp"
#include "tests/battlefield/orders.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

// Gives both tests the same frame: an order is begun, the battle is won under it, and the report
// must still work to the end.
struct InterruptedOrderTest : OrdersTest {
  bool WinAtOnce() {
    OnServer([](server::Commander& player) { EndBattle(player.battle, server::EndCause::Points, &player); });
    return WaitFor("Champion");
  }
  void CollectAndLeave() {
    Pass(1);
    Tap("Collect");
    // A failed assertion leaves this method but not the test that called it, so it belongs at a
    // test's end.
    ASSERT_TRUE(WaitFor("Collected"));
    Tap(UIManager::TopPopup()->FindDeep("Close"));
    EXPECT_TRUE(WaitForLobby());
  }
};

TEST_F(InterruptedOrderTest, OneThatWaitsForItsTargetIsCancelled) {
  Select(Stage({.kind = Kind::SHERMAN}).front());
  TapCommand("Move");
  ASSERT_TRUE(CommandManager::Instance()->isShowCancel);
  ASSERT_TRUE(WinAtOnce());
  EXPECT_FALSE(CommandManager::Instance()->isShowCancel);
  // With the order already cancelled, the key must not close the report instead.
  Key("Escape");  // meant the order
  Pass(1);
  EXPECT_TRUE(Shows("Champion"));
  Picture("end_under_order");
  CollectAndLeave();
}

TEST_F(InterruptedOrderTest, APathThatIsBeingDrawnIsDropped) {
  Select(Stage({.kind = Kind::SHERMAN, .offset = {-60, 0}}).front());
  Down(PixelsOf(At({-60, 0})));
  for (const Vec2 place : {Vec2{-50, 10}, {-20, 45}, {20, 45}}) {
    Move(PixelsOf(At(place)));
    // A frame after each move, so that every point of the path is taken in.
    Frame();
  }
  ASSERT_TRUE(World::Current().FindShown("DragArrow"));
  ASSERT_TRUE(WinAtOnce());
  EXPECT_FALSE(World::Current().FindShown("DragArrow"));
  // The finger is still down when the battle ends. Moving and lifting it afterwards must neither
  // revive the path nor disturb the report.
  Move(PixelsOf(At({60, 0})));
  Up(PixelsOf(At({60, 0})));
  CollectAndLeave();
}

}  // namespace
}  // namespace kx
