#pragma once

#include <cstdint>
#include <queue>
#include <vector>

#include "base/delegate.hpp"
#include "engine/core/task.hpp"

namespace engine {

using namespace base;

class World;
struct TaskState;

/// A task that waits, and for which of its waits it is to be woken.
struct Sleeper {
  std::shared_ptr<TaskState> task;
  uint64_t wait;
  bool IsVoid() const;  ///< it waits no more, or for something else
};

/// A task as the scheduler sees it.
struct TaskState : std::enable_shared_from_this<TaskState> {
  enum class Status { New, Running, Waiting, Stopped, Done, Failed };

  ~TaskState();
  /// Frees the coroutine; the task can't run again.
  void End();

  std::coroutine_handle<> coroutine;
  Component* owner = nullptr;
  Status status = Status::New;
  bool isInStep = false;           ///< its coroutine runs right now
  uint64_t wait = 0;               ///< grows with every wait
  std::vector<Sleeper> followers;  ///< tasks that wait for this one
};

/// Wakes tasks and makes delayed calls when they are due. What sleeps costs nothing.
class Scheduler {
 public:
  explicit Scheduler(World& world) : _world(world) {}

  void Start(const std::shared_ptr<TaskState>& task, Component& owner);
  void Stop(TaskState& task);
  void RunDue();
  void RunEndOfFrame();

  void CallLater(Delegate<> call, float delay, float period);
  void Cancel(const Delegate<>& call);

  // What the running task waits for.
  void WaitFrames(TaskState& task, int frames);
  void WaitSeconds(TaskState& task, float seconds);
  void WaitUntil(TaskState& task, std::function<bool()> condition);
  void WaitForEndOfFrame(TaskState& task);
  void WaitForTask(TaskState& task, const std::shared_ptr<TaskState>& other);

 private:
  template <class Due>
  struct Timed {
    Due due;
    uint64_t order;  // of two at the same time the earlier asked comes first
    Sleeper sleeper;
    bool operator<(const Timed& other) const { return due != other.due ? due > other.due : order > other.order; }
  };
  struct Condition {
    Sleeper sleeper;
    std::function<bool()> test;
  };
  struct DelayedCall {
    Delegate<> call;
    double due;
    float period;
  };

  void Resume(std::shared_ptr<TaskState> task);
  void Finish(TaskState& task);
  Sleeper Sleep(TaskState& task);
  template <class Due>
  void WakeDue(std::priority_queue<Timed<Due>>& sleepers, Due now);
  void TestConditions();
  void MakeDelayedCalls();

  World& _world;
  uint64_t _order = 0;
  std::priority_queue<Timed<uint64_t>> _byFrame;
  std::priority_queue<Timed<double>> _byTime;
  std::vector<Condition> _conditions;
  std::vector<Sleeper> _endOfFrame;
  std::vector<DelayedCall> _calls;
};

}  // namespace engine
