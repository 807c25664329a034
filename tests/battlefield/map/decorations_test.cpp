/*
 * Plays a camera trip by setting its number and time by hand, and checks when a decoration's arrow
 * appears and when the decoration is gone.
 */
#include "battlefield/map/decorations/BattleFieldStaticDeco.hpp"
#include "mission/trips/CameraTripManage.hpp"
#include "tests/driver/driver.hpp"

namespace kx {
namespace {

struct ActiveDecorationTest : Driver {};

TEST_F(ActiveDecorationTest, ShowsAnArrowAtItsMomentOfATripAndGoes) {
  Launch();
  const auto trips = Object::Create("trips")->Add<CameraTripManage>();
  const auto decoration = Object::Create("decoration"), arrow = Object::Create("arrow", decoration);
  const auto behaviour = decoration->Add<BattleFieldStaticDeco>();
  behaviour->m_Arrow = arrow;
  arrow->SetActive(false);
  behaviour->InitActiveDeco({{"anim_id", "3"}, {"start_time", "2.5"}, {"end_time", "soon"}}, {2, 3, 4});
  // Wrong trip, too early, then right: the check at the head of each round looks at what the round
  // before did. The end time is no number and must not keep the arrow away.
  for (const auto& [trip, seconds] : {std::pair(2, 9.0f), {3, 2.4f}, {3, 2.5f}}) {
    EXPECT_FALSE(arrow->IsActive());
    trips->AnimId = trip;
    trips->AnimTime = seconds;
    Frame(2);
  }
  EXPECT_TRUE(arrow->IsActive());
  Pass(2);
  EXPECT_NEAR(arrow->Scale().z, 4, 0.01f);
  Pass(1);
  EXPECT_FALSE(decoration);
}

}  // namespace
}  // namespace kx
