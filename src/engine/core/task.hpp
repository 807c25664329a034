#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>

#include "base/ref.hpp"

namespace engine {

class Component;
struct TaskState;

/// Work that waits: a coroutine that a component runs (`Component::Run`). Making one runs nothing yet.
///
///     Task panelCreatRoleName::Count() {
///       for (int seconds = 1;; ++seconds) {
///         _time->SetText(Utility::SecondsToTimeLeftString(seconds));
///         co_await Seconds(1);
///       }
///     }
///
/// Copies are handles of the same task.
class Task {
 public:
  struct promise_type;

  Task() = default;
  explicit Task(std::shared_ptr<TaskState> state) : _state(std::move(state)) {}

  bool IsDone() const;     ///< ran to its end, or failed
  bool IsRunning() const;  ///< started and not at its end
  /// Ends it where it stands. Running it again goes on from there, without the rest of the wait that it was in.
  void Stop();

  explicit operator bool() const { return _state != nullptr; }
  bool operator==(const Task&) const = default;

 private:
  friend class Component;
  friend class Scheduler;
  friend struct promise_type;

  std::shared_ptr<TaskState> _state;
};

// What a task can wait for with co_await, besides another task.
struct NextFrame {};
struct Frames {
  int count;
};
/// Game time; 0 is the next frame.
struct Seconds {
  float seconds;
};
/// Tested once a frame. Let the condition refer to the task's own variables (`[&]`): what a lambda written inside of a
/// co_await holds by value, g++ 12 frees twice, so only what needs no freeing is taken.
struct Until {
  template <class Condition>
  requires std::is_trivially_destructible_v<Condition>
  explicit Until(Condition condition) : condition(condition) {}

  std::function<bool()> condition;
};
/// After this frame was drawn.
struct EndOfFrame {};

struct Task::promise_type {
  struct Waiting {
    bool await_ready() const noexcept { return false; }
    void await_suspend(std::coroutine_handle<>) const noexcept {}
    void await_resume() const noexcept {}
  };
  struct WaitingForTask {
    bool isDone;
    bool await_ready() const noexcept { return isDone; }
    void await_suspend(std::coroutine_handle<>) const noexcept {}
    void await_resume() const noexcept {}
  };

  Task get_return_object();
  std::suspend_always initial_suspend() noexcept { return {}; }
  std::suspend_always final_suspend() noexcept { return {}; }
  void return_void() noexcept {}
  void unhandled_exception();

  Waiting await_transform(NextFrame);
  Waiting await_transform(Frames frames);
  Waiting await_transform(Seconds wait);
  Waiting await_transform(Until until);
  Waiting await_transform(EndOfFrame);
  WaitingForTask await_transform(Task other);

  TaskState* state = nullptr;
};

}  // namespace engine
