/*
 * Steps a flight frame by frame and compares its place and heading with values worked out by hand,
 * then checks how a subtitle string is split.
 */
#include "mission/trips/PanelCameraTrip.hpp"
#include "mission/trips/PathFly.hpp"
#include "tests/ui/fixture.hpp"

namespace kx {
namespace {

using FlightTest = PanelTest;

TEST_F(FlightTest, PassesItsPosesOnTimeAndTurnsTheShortWay) {
  const auto plane = Object::Create("plane");
  const auto flight = plane->Add<PathFly>();
  const auto yaw = [](float degrees) { return Quaternion::Euler({0, degrees, 0}); };
  EXPECT_THROW(flight->StartFly({{}}, {}, true), std::invalid_argument);
  int ends = 0;
  flight->StartFly({{{0, 0, 0}, yaw(350), 0}, {{100, 0, 0}, yaw(10), 1}, {{100, 0, 100}, yaw(30), 2}},
                   {nullptr, [&ends] { ++ends; }}, true);

  Frame(2, 0.25f);
  EXPECT_NEAR(plane->Position().x, 50, 0.01f);
  // Halfway along a Catmull-Rom curve the pose after the next weighs -1/16, and its z of 100 gives
  // -6.25.
  EXPECT_NEAR(plane->Position().z, -6.25f, 0.01f) << "it swings out for the bend";
  // From 350 to 10 degrees the middle is 0, facing +z; the long way round would face 180.
  EXPECT_GT(plane->Forward().z, 0.99f);
  Frame(2, 0.25f);
  EXPECT_NEAR((plane->Position() - Vec3{100, 0, 0}).Length(), 0, 0.01f);
  EXPECT_NEAR(plane->EulerAngles().y, 10, 0.01f);
  // Now 2.75 of the 1 + 2 seconds are over.
  Frame(7, 0.25f);
  EXPECT_EQ(ends, 0);
  Frame(3, 0.25f);
  EXPECT_EQ(ends, 1);
  EXPECT_EQ(plane->Position(), (Vec3{100, 0, 100}));
}

TEST_F(FlightTest, SubtitlesComeInPairs) {
  // The first part is skipped, then seconds and line alternate: "soon" is no number and gives 0,
  // and the last 7 has no line.
  const auto lines = PanelCameraTrip::ParseSubtitles("ignored@3.5@Fir\nst@soon@Second@7");
  ASSERT_EQ(lines.size(), 2u);
  EXPECT_EQ(std::pair(lines[0].seconds, lines[0].line), std::pair(3.5f, std::string("First")));
  EXPECT_EQ(lines[1].seconds, 0);
  EXPECT_TRUE(PanelCameraTrip::ParseSubtitles("no times").empty());
}

}  // namespace
}  // namespace kx
