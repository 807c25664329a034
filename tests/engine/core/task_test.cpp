/*
 * Checks how tasks start, wait, stop and end together with the component that runs them. The tasks
 * of Worker write their progress to done, and the tests compare it after each step of the world. A
 * step of 0.1 seconds resumes what is due, so the expected numbers follow from counting steps.
 */
#include <gmock/gmock.h>

#include "engine/core.hpp"

namespace engine {
namespace {

class Worker : public Component {
 public:
  Task Count(int to) {
    for (int i = 1; i <= to; ++i) {
      done = i;
      co_await NextFrame();
    }
  }
  Task Wait(float seconds) {
    co_await Seconds(seconds);
    ++done;
  }
  // The condition is taken by reference and has to live as long as the task waits.
  Task WaitFor(bool& condition) {
    co_await Until([&] { return condition; });
    ++done;
  }
  Task Break() {
    co_await NextFrame();
    throw std::runtime_error("broken");
  }
  Task After(Task other) {
    co_await other;
    done = 100;
  }
  Task AfterAndLong(Task other) {
    co_await other;
    co_await Seconds(100);
    done = 100;
  }
  Task EndMyself() {
    GetObject().Destroy();
    done = 5;
    co_await NextFrame();
    done = 6;
  }
  // Stops and restarts the task from within its own step; self has to be set before it runs.
  Task RunMyselfAgain() {
    StopTasks();
    Run(self);
    done = 1;
    co_await NextFrame();
    done = 2;
  }
  void Tick() { ++done; }

  int done = 0;
  Task self;
};

struct TaskTest : testing::Test {
  World world;
  Ref<Object> object = Object::Create("object");
  Ref<Worker> worker = object->Add<Worker>();
};

TEST_F(TaskTest, RunsAtOnceToItsFirstWaitAndThenOnceAFrame) {
  Task task = worker->Count(3);
  EXPECT_EQ(worker->done, 0);
  worker->Run(task);
  EXPECT_EQ(worker->done, 1);
  world.Step(0.1f);
  EXPECT_EQ(worker->done, 2);
  world.Step(0.1f);
  // The first of these steps counts to 3, and the second only leaves the loop and ends the task.
  world.Step(0.1f);
  EXPECT_EQ(worker->done, 3);
  EXPECT_TRUE(task.IsDone());
}

TEST_F(TaskTest, WaitsForTimeAndConditions) {
  bool condition = false;
  worker->Run(worker->Wait(0.25f));
  worker->Run(worker->WaitFor(condition));
  world.Step(0.1f);
  // 0.2 seconds are too short for a wait of 0.25; the third step reaches 0.3.
  world.Step(0.1f);
  EXPECT_EQ(worker->done, 0);
  world.Step(0.1f);
  EXPECT_EQ(worker->done, 1);
  condition = true;
  world.Step(0.1f);
  EXPECT_EQ(worker->done, 2);
}

TEST_F(TaskTest, AStoppedTaskGoesOnWhereItStood) {
  Task task = worker->Run(worker->Wait(100));
  task.Stop();
  world.Step(0.1f);
  EXPECT_EQ(worker->done, 0);
  // Running it again resumes behind the wait, without the rest of the 100 seconds.
  worker->Run(task);
  EXPECT_EQ(worker->done, 1);
}

TEST_F(TaskTest, OneThatIsStoppedAndRunByItsOwnStepGoesOn) {
  worker->self = worker->RunMyselfAgain();
  worker->Run(worker->self);
  EXPECT_EQ(worker->done, 1);
  world.Step(0.1f);
  EXPECT_EQ(worker->done, 2);
}

TEST_F(TaskTest, EndsWithDeactivationAndWithItsOwner) {
  Task task = worker->Run(worker->Count(100));
  object->SetActive(false);
  // Activating the object again doesn't bring the task back.
  object->SetActive(true);
  world.Step(0.1f);
  EXPECT_EQ(worker->done, 1);
  EXPECT_FALSE(task.IsRunning());

  worker->Run(worker->Count(100));
  object->Destroy();
  world.Step(0.1f);
  // Nothing is compared here: stepping on after the owner has gone must simply not crash.
  world.Step(0.1f);
}

TEST_F(TaskTest, OneThatWaitsForAnotherGoesOnWithItAndEndsWhenItBreaks) {
  worker->Run(worker->After(worker->Count(2)));
  EXPECT_EQ(worker->done, 1);
  world.Step(0.1f);
  // Count ends in this step, and the task that waits for it goes on within the same one.
  world.Step(0.1f);
  EXPECT_EQ(worker->done, 100);

  worker->done = 0;
  Task waiting = worker->Run(worker->After(worker->Break()));
  // Break throws here; the waiting task ends too, without reaching its last line.
  world.Step(0.1f);
  EXPECT_EQ(worker->done, 0);
  EXPECT_TRUE(waiting.IsDone());
}

TEST_F(TaskTest, OneThatHasGoneOnIsNotWokenByWhatItWaitedForBefore) {
  Task task = worker->Run(worker->AfterAndLong(worker->Count(2)));
  task.Stop();
  // This passes the first wait and enters the one of 100 seconds. When Count ends two steps later,
  // it must not wake the task, or done would be 100.
  worker->Run(task);
  world.Step(0.1f);
  world.Step(0.1f);
  EXPECT_EQ(worker->done, 2);
}

TEST_F(TaskTest, AStepThatEndsItsOwnObjectRunsOnToItsNextWait) {
  // Destroy empties the reference at once, so done is read through a plain pointer, and only
  // before the next step.
  Worker* memory = worker.Get();
  worker->Run(worker->EndMyself());
  EXPECT_EQ(memory->done, 5);
  world.Step(0.1f);
}

TEST_F(TaskTest, DelayedCallsGoOnWhileInactiveAndCanBeCancelled) {
  worker->CallLater(&Worker::Tick, 0.15f);
  worker->CallEvery(&Worker::Tick, 0, 0.1f);
  object->SetActive(false);
  for (int i = 0; i < 3; ++i) world.Step(0.1f);
  // One call comes from CallLater, due at 0.15 seconds, and three from CallEvery, one in each
  // step.
  EXPECT_EQ(worker->done, 4);
  worker->CancelCalls(&Worker::Tick);
  world.Step(0.1f);
  EXPECT_EQ(worker->done, 4);
}

}  // namespace
}  // namespace engine
