/*
 * Checks timed processes and a label that shows time, by advancing the clock by hand. Pass moves
 * the clock first and then steps the world, in quarters of a second, which floats hold exactly.
 */
#include "tests/ui/fixture.hpp"
#include "ui/time/UIProcessTime.hpp"
#include "ui/time/UIQueueProcesses.hpp"

namespace kx {
namespace {

struct Times : PanelTest {
  void Pass(float seconds) {
    // Time that is no multiple of 0.25 is rounded up to a whole step.
    for (; seconds > 0; seconds -= 0.25f) {
      OneTime::Pass(0.25f);
      world.Step(0.25f);
    }
  }
};

TEST_F(Times, OfProcessesAreCountedForTheirOwners) {
  const auto processes = Object::Create("processes")->Add<UIQueueProcesses>();
  const auto a = OpenText("<Object/>", false), b = OpenText("<Object/>", false);
  const Ref<Component> tank = a->Get<Widget>(), truck = b->Get<Widget>();
  std::string told;
  processes->AddProcess(tank, 1, [&] { told += "never "; });
  // Replaces the tank's first process, whose callback must not run. This callback itself removes
  // one process and adds another while it is being called.
  processes->AddProcess(tank, 2, [&] {
    told += "tank ";
    processes->RemoveProcess(truck);
    processes->AddProcess(tank, 1, [&] { told += "next"; });
  });
  processes->AddProcess(truck, 60, {});
  Pass(1.5f);
  EXPECT_NEAR(processes->GetProcessPassTime(tank), 1.5f, 0.01f);
  EXPECT_EQ(told, "");
  Pass(1);
  EXPECT_EQ(told, "tank ");
  EXPECT_EQ(processes->GetProcessPassTime(truck), 0);
  // The process added at 2 seconds would end at 3, but its owner is gone by then.
  a->Destroy();
  Pass(2);
  EXPECT_EQ(told, "tank ") << "nobody waits for it any more";
}

TEST_F(Times, RunOnLabels) {
  const auto label = OpenText(R"(<Label class="UIProcessTime" literal=" "/>)", false)->Get<Label>();
  const auto time = label->GetObject().Get<UIProcessTime>();
  int ends = 0;
  const auto end = [&] { ++ends; };
  const auto seconds = [&] { return std::atoi(label->Text().c_str()); };
  time->ResetTime(3, false, false, end);
  EXPECT_EQ(seconds(), 3);
  Pass(2.5f);
  // Half a second is left, and it is rounded up.
  EXPECT_EQ(seconds(), 1);
  EXPECT_EQ(ends, 0);
  Pass(0.5f);
  EXPECT_EQ(ends, 1) << "when the last second is over";
  EXPECT_EQ(label->Text(), "");
  // With no time to wait, the end is called within ResetTime.
  time->ResetTime(0, false, false, end);
  EXPECT_EQ(ends, 2);
  time->ResetTime(59, true, false, end);
  EXPECT_EQ(seconds(), 59);
  // Here the time counts up: 60 seconds are shown as 1 minute, and atoi reads just the number.
  Pass(1);
  EXPECT_EQ(seconds(), 1) << "minute";
  EXPECT_EQ(ends, 2);
}

}  // namespace
}  // namespace kx
