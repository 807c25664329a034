/*
 * Carries coroutine tasks from one wait to the next. A wait files a Sleeper by frame, game time,
 * condition, end of frame or as follower of another task, and the task is resumed when its turn
 * comes. Stopping a task leaves its Sleeper where it lies; the wait number shows later that it is
 * void. Resumed tasks may file new waits meanwhile, so the loops fix their limit or take their
 * list beforehand.
 */
#include "engine/core/scheduler.hpp"

#include <algorithm>

#include "engine/core/world.hpp"

namespace engine {

using Status = TaskState::Status;

// A task stopped in wait 3 and started again may be in wait 4 by now: it is Waiting, yet the entry
// for 3 must not wake it.
bool Sleeper::IsVoid() const { return task->status != Status::Waiting || task->wait != wait; }

void Scheduler::Start(const std::shared_ptr<TaskState>& task, Component& owner) {
  if (task->status != Status::New && task->status != Status::Stopped) return;
  if (task->isInStep) {  // its own step stopped it and now lets it go on
    task->status = Status::Running;
    return;
  }
  task->owner = &owner;
  auto& tasks = owner._tasks;
  if (std::find(tasks.begin(), tasks.end(), task) == tasks.end()) {
    // A stopped task whose old Sleeper still lies in a queue has a higher count and stays until a
    // later sweep.
    std::erase_if(tasks, [](auto& t) {
      const bool isForgotten = t->status == Status::Stopped && t.use_count() == 1;  // nobody can run it again
      return isForgotten || t->status == Status::Done || t->status == Status::Failed;
    });
    tasks.push_back(task);
  }
  Resume(task);
}

void Scheduler::Stop(TaskState& task) {
  // A running one keeps its step; its next wait finds it stopped.
  if (task.status == Status::Waiting || task.status == Status::Running) task.status = Status::Stopped;
}

// Held by value, so that the task outlives its step even if its owner's list lets go of it.
void Scheduler::Resume(std::shared_ptr<TaskState> task) {
  if (!task->coroutine) return;
  task->status = Status::Running;
  task->isInStep = true;
  task->coroutine.resume();
  task->isInStep = false;
  // A task that waits for a failed one is marked Failed while its coroutine merely hangs at the
  // co_await; done() alone would miss it.
  if (task->status == Status::Failed || task->coroutine.done()) Finish(*task);
}

void Scheduler::Finish(TaskState& task) {
  const bool failed = task.status == Status::Failed;
  if (!failed) task.status = Status::Done;
  // Moved out first because End clears them. Done has to be set before End too, which turns any
  // other status into Failed.
  const auto followers = std::move(task.followers);
  task.End();
  for (auto& follower : followers) {
    if (follower.IsVoid()) continue;
    if (failed) {  // who waits for a task that broke ends with it
      follower.task->status = Status::Failed;
      Finish(*follower.task);
    } else {
      Resume(follower.task);
    }
  }
}

// A task stopped within its own step stays Stopped, so this Sleeper is void from the start and the
// coroutine rests at its co_await until Start.
Sleeper Scheduler::Sleep(TaskState& task) {
  if (task.status == Status::Running) task.status = Status::Waiting;
  return {task.shared_from_this(), ++task.wait};
}

void Scheduler::WaitFrames(TaskState& task, int frames) {
  // At least one frame: 0 asked for in frame 10 is due in frame 11.
  _byFrame.push({_world.FrameCount() + std::max(frames, 1), ++_order, Sleep(task)});
}

void Scheduler::WaitSeconds(TaskState& task, float seconds) {
  if (seconds <= 0) return WaitFrames(task, 1);
  _byTime.push({_world.GameTime() + seconds, ++_order, Sleep(task)});
}

void Scheduler::WaitUntil(TaskState& task, std::function<bool()> condition) {
  _conditions.push_back({Sleep(task), std::move(condition)});
}

void Scheduler::WaitForEndOfFrame(TaskState& task) { _endOfFrame.push_back(Sleep(task)); }

void Scheduler::WaitForTask(TaskState& task, const std::shared_ptr<TaskState>& other) {
  if (other->status == Status::Failed) {
    task.status = Status::Failed;
    return;
  }
  other->followers.push_back(Sleep(task));
}

template <class Due>
void Scheduler::WakeDue(std::priority_queue<Timed<Due>>& sleepers, Due now) {
  const uint64_t last = _order;  // who falls asleep meanwhile is not woken in this frame
  while (!sleepers.empty() && sleepers.top().due <= now && sleepers.top().order <= last) {
    // Copied before the pop, as the resumed task may push into this same queue.
    const Sleeper sleeper = sleepers.top().sleeper;
    sleepers.pop();
    if (!sleeper.IsVoid()) Resume(sleeper.task);
  }
}

void Scheduler::TestConditions() {
  const size_t count = _conditions.size();
  for (size_t i = 0; i < count; ++i) {
    if (_conditions[i].sleeper.IsVoid()) continue;
    const auto task = _conditions[i].sleeper.task;
    auto test = std::move(_conditions[i].test);  // it may add conditions and so move the list
    bool isMet = false;
    const bool isSound = Guard(typeid(*task->owner), [&] { isMet = test(); });
    // Put back by index, since the list may have moved; an unmet condition needs its test again
    // next frame.
    _conditions[i].test = std::move(test);
    if (!isSound) {
      task->status = Status::Failed;
      Finish(*task);
    } else if (isMet) {
      Resume(task);
    }
  }
  std::erase_if(_conditions, [](auto& condition) { return condition.sleeper.IsVoid(); });
}

void Scheduler::RunDue() {
  WakeDue(_byFrame, _world.FrameCount());
  WakeDue(_byTime, _world.GameTime());
  TestConditions();
  MakeDelayedCalls();
}

void Scheduler::RunEndOfFrame() {
  // The list is emptied first, so a task that waits for the end of the frame again lands in the
  // next round.
  for (auto& sleeper : std::exchange(_endOfFrame, {})) {
    if (!sleeper.IsVoid()) Resume(sleeper.task);
  }
}

void Scheduler::CallLater(Delegate<> call, float delay, float period) {
  _calls.push_back({call, _world.GameTime() + delay, period});
}

void Scheduler::Cancel(const Delegate<>& call) {
  for (auto& delayed : _calls) {
    // Emptied rather than erased, because a call may cancel while MakeDelayedCalls walks the list
    // by index.
    if (delayed.call == call) delayed.call = {};
  }
}

void Scheduler::MakeDelayedCalls() {
  const size_t count = _calls.size();
  for (size_t i = 0; i < count; ++i) {
    if (_calls[i].due > _world.GameTime()) continue;
    const auto call = _calls[i].call;
    if (_calls[i].period > 0) {
      // Counted from the due time, not from now: with period 1, a call due at 5 and made at 5.3
      // comes next at 6.
      _calls[i].due += _calls[i].period;
    } else {
      _calls[i].call = {};
    }
    if (call.IsAlive()) Guard(typeid(*call.Target()), [&] { call(); });
  }
  std::erase_if(_calls, [](auto& delayed) { return !delayed.call.IsAlive(); });
}

}  // namespace engine
