#include "tests/battlefield/hud/hud.hpp"

namespace kx {
namespace {

TEST_F(HudTest, LeadsBackToTheLobby) {
  ASSERT_TRUE(EnterBattle());
  Pass(1);
  Picture("hud");
  Tap(Hud("btOption"));
  Tap("Leave battle");
  EXPECT_TRUE(WaitForLobby());
}

}  // namespace
}  // namespace kx
