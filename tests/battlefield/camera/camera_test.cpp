/*
 * Moves the battle camera by finger, wheel, pinch and direct calls, and checks where it looks, in
 * which layer it rests and what the practice server believes is on the screen. Each test enters a
 * battle first and then mostly brings the camera to a known place, as later checks measure from
 * there. Camera and server are brought together by waiting until the camera rests and the server
 * holds the same view. The tour of the cities runs on a pushed city list.
 */
#include "battlefield/command/Selector.hpp"
#include "battlefield/map/Common.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "server/battle/battle.hpp"
#include "tests/battlefield/battle.hpp"

namespace kx {
namespace {

struct BattleCameraTest : BattleTest {
  static constexpr Vec2 MIDDLE{640, 360};
  // The map is 96 * 64 = 6144 long, so this is near its middle and drags from here aren't cut
  // short by an edge.
  static constexpr Vec3 INLAND{3000, 0, 3000};

  static float Off(const Vec3& place) { return (Eye().TargetLogicPos() - place).Length(); }
  /// Until the camera rests, and the server knows what it shows.
  bool WaitForView() {
    // Asks the server only once the camera rests. The numbers are compared exactly, since the
    // server is to hold the very view that is shown.
    return Wait([&] {
      if (Eye().Moving()) return false;
      ViewParam known;
      OnServer([&](server::Commander& commander) { known = commander.view; });
      const ViewParam shown = Eye().GetViewParam();
      return known.target.x == shown.target.x && known.target.y == shown.target.y && known.distance == shown.distance;
    });
  }
};

TEST_F(BattleCameraTest, FollowsTheFingerCoastsAndStopsAtTheEdge) {
  ASSERT_TRUE(EnterBattle());
  EXPECT_LT(Off(Capital()), 1);

  LookAt(INLAND, 1);
  Down(MIDDLE);
  // A short move first, so that the place noted below is taken when the drag has already begun.
  // From there the finger goes 200 pixels, and the ground has to follow by the same 200.
  Move(MIDDLE + Vec2{20, 0});
  Frame();
  const Vec3 held = Eye().TargetLogicPos();
  Move(MIDDLE + Vec2{220, 0});
  // The finger stays still for these frames, so no speed is left when it lifts.
  Frame(8);
  EXPECT_NEAR(PixelsOf(held).x, MIDDLE.x + 200, 1);
  const Vec3 rested = Eye().TargetLogicPos();
  Up(MIDDLE + Vec2{220, 0});
  WaitForView();
  EXPECT_EQ(Off(rested), 0) << "a finger that has rested throws nothing";

  // Lifted while still moving: the camera goes on by itself, at least 50 farther than where the
  // finger let go.
  Drag(MIDDLE, MIDDLE - Vec2{300, 0});
  const float lifted = Eye().TargetLogicPos().x;
  EXPECT_TRUE(Eye().Moving());
  WaitForView();
  EXPECT_GT(Eye().TargetLogicPos().x, lifted + 50);

  // Only 60 from the edge. The edge stops x at 0 or above, while z must run on from 3000 to beyond
  // 3200.
  LookAt({60, 0, 3000}, 1);
  Drag(MIDDLE, MIDDLE + Vec2{300, 200});
  WaitForView();
  EXPECT_THAT(Eye().TargetLogicPos().x, testing::AllOf(testing::Ge(0), testing::Le(60)));
  EXPECT_GT(Eye().TargetLogicPos().z, 3200) << "it slides along the edge";

  Eye().FreezingCamera(true);
  const Vec3 frozen = Eye().TargetLogicPos();
  Drag(MIDDLE, MIDDLE - Vec2{300, 0});
  Wheel(MIDDLE, 1);
  Frame(2);
  EXPECT_EQ(Off(frozen), 0);
  EXPECT_EQ(Eye().LayerIndex(), 1);

  Eye().FreezingCamera(false);
  Down(MIDDLE);
  Move(MIDDLE - Vec2{200, 0});
  Frame();
  // Frozen in mid-drag, the camera must still come to rest and tell the server, or WaitForView
  // would run out of time.
  Eye().FreezingCamera(true);
  Up(MIDDLE - Vec2{200, 0});
  EXPECT_GT(Off(frozen), 0);
  EXPECT_TRUE(WaitForView()) << "it froze under the finger";
}

TEST_F(BattleCameraTest, ZoomsFromLayerToLayer) {
  ASSERT_TRUE(EnterBattle());
  LookAt(INLAND, 0);
  // Gives the zoom 1.5 seconds to settle. A layer is reached only when the distance is within 1 of
  // that layer's middle, so a stop between two layers fails.
  const auto restsIn = [&](int32_t layer) {
    Pass(1.5f);
    WaitForView();
    EXPECT_EQ(Eye().LayerIndex(), layer);
    EXPECT_NEAR(Eye().Distance(), Eye().Layers()[layer]._disMiddle, 1);
  };
  // One turn of the wheel is one layer. The second 3 is a turn in the outermost layer, which must
  // change nothing.
  for (const int32_t layer : {1, 2, 3, 3}) {
    Wheel(MIDDLE, -1);
    restsIn(layer);
  }
  Pinch(MIDDLE, 100, 700);
  restsIn(2);  // however far the fingers go on
  // Too small a pinch to change the layer, so the camera goes back to the middle of layer 2.
  Pinch(MIDDLE, 300, 320);
  restsIn(2);
  Eye().StartLayerTween(1);
  restsIn(1);
  Pinch(MIDDLE, 100, 700, 1);
  restsIn(0);

  const Vec2 corner = MIDDLE + Vec2{260, 0};
  // The ground under a point 260 pixels beside the middle, where a zoom about the middle would
  // show as a shift.
  const auto pointedAt = [&] { return TerrainCamera::WorldPosToLogicPos(Eye().ScreenToGroundPoint(corner)); };
  const Vec3 place = pointedAt();
  Wheel(corner, -1);
  restsIn(1);
  EXPECT_LT((pointedAt() - place).Length(), 3) << "what lies under the pointer stays there";
  Wheel(corner, 1);
  restsIn(0);

  // Also when the game moves the camera in the midst of it.
  Wheel(MIDDLE, -1);
  // Two frames into the zoom, it is still going on. The glide, and below it the jump, must reach
  // its place without stopping the zoom.
  Frame(2);
  Eye().LookAtLogicPos(Capital());
  restsIn(1);
  EXPECT_LT(Off(Capital()), 1);
  Wheel(MIDDLE, -1);
  Frame(2);
  Eye().LookAtLogicPosImmediate(INLAND);
  restsIn(2);
}

TEST_F(BattleCameraTest, AJumpEndsAGlide) {
  ASSERT_TRUE(EnterBattle());
  Eye().LookAtLogicPos(INLAND);
  // The glide takes up to 1.1 seconds, so at 0.3 it is still under way. If the jump didn't end it,
  // the camera would have left the capital again a second later.
  Pass(0.3f);
  Eye().LookAtLogicPosImmediate(Capital());
  Pass(1);
  EXPECT_LT(Off(Capital()), 1);
  Eye().LookAtLogicPos(INLAND);
  Pass(1.1f);
  EXPECT_LT(Off(INLAND), 1);
  WaitForView();
}

TEST_F(BattleCameraTest, AsksTheServerForAllThatIsOnTheScreen) {
  ASSERT_TRUE(EnterBattle());
  for (const int screenWidth : {960, 1280, 1680}) {
    World::Current().Service<Screen>().SetSize(screenWidth, 720);
    for (int32_t layer = 0; layer < 4; ++layer) {
      Eye().SetViewParam({.target = {INLAND.x, INLAND.z}, .distance = Eye().Layers()[layer]._disMiddle});
      const Rect asked = Eye().CalculateVisibleRectInLogic();
      // The corners of the screen as fractions of its size. Wider screens and farther layers show
      // more ground, so each pair has to be checked.
      for (const Vec2 corner : {Vec2{0, 0}, {1, 0}, {0, 1}, {1, 1}}) {
        EXPECT_TRUE(Eye().IsLogicPosInLayerVisibleRect(Eye().ViewPortToGroundPoint(corner), asked))
            << screenWidth << " in layer " << layer << " at " << corner.x << "," << corner.y;
      }
    }
    // At a corner of the map the view reaches past the edge, so the block numbers have to be cut
    // to the first column and the last row.
    Eye().LookAtLogicPosImmediate({0, 0, 96 * 64 - 1});
    EXPECT_EQ(Eye().CalculateVisibleRectInBasicBlock(12).minCol, 0);
    EXPECT_EQ(Eye().CalculateVisibleRectInBasicBlock(12).maxRow, Common::BASICBLOCK_SIDECOUNT() - 1);
  }
}

TEST_F(BattleCameraTest, AsksForWhatComesIntoSightWhileItMoves) {
  ASSERT_TRUE(EnterBattle());
  const auto isKnown = [&] {
    Vector2D from, size;
    OnServer([&](server::Commander& commander) { from = commander.view.bottomLeft, size = commander.view.viewSize; });
    const Rect shown = Eye().CalculateVisibleRectInLogic();
    // What is shown must lie within what the server was told, give or take 1 on each side.
    return shown.x >= from.x - 1 && shown.x + shown.width <= from.x + size.x + 1 && shown.y >= from.y - 1 &&
           shown.y + shown.height <= from.y + size.y + 1;
  };
  LookAt(INLAND, 1);
  Down(MIDDLE);
  // Twenty steps of 25 pixels, 500 in all, without lifting the finger. The client has to report
  // the view during the drag and not only at its end.
  for (int step = 1; step <= 20; ++step) {
    Move(MIDDLE + Vec2{25.0f * step, 0});
    Frame();
  }
  EXPECT_TRUE(Wait(isKnown)) << "the finger still holds the map";
  Eye().StartLayerTween(2);
  Pass(1);
  EXPECT_TRUE(Wait(isKnown));
  Up(MIDDLE + Vec2{500, 0});
}

TEST_F(BattleCameraTest, GoesRoundThePlayersCities) {
  ASSERT_TRUE(EnterBattle());
  PlayerInfo& player = PlayerManager::Instance()->MainPlayer();
  // The tour begins at the capital, 2, and goes on by number to 3 and round to 1, though the list
  // below comes as 3, 1, 2.
  player._capitalId = 2;
  const auto city = [&](int32_t instance) {
    // Each city's x is 1000 times its number, so the camera's rounded x tells which city it shows.
    return CityAttr{.id = {player._id, instance}, .pos = {1000.0f * instance, 500}};
  };
  Push<client::protocol::SynCityList>({player._id, {city(3), city(1), city(2)}});
  const auto next = [&] {
    Eye().CityNavigate();
    Frame(3);
    Eye().LookAtLogicPos(INLAND);  // comes too late
    Pass(1.1f);
    return std::lround(Eye().TargetLogicPos().x);
  };
  EXPECT_EQ(next(), 2000);
  EXPECT_EQ(next(), 3000);
  EXPECT_EQ(next(), 1000);
  // Away from the cities, the next step returns to the last one visited, 1, instead of going on to
  // 2.
  Eye().LookAtLogicPosImmediate(INLAND);
  EXPECT_EQ(next(), 1000);
  WaitForView();
}

}  // namespace
}  // namespace kx
