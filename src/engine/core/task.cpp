/*
 * Ties C++ coroutines to the scheduler. Calling a coroutine makes a TaskState that its Task
 * handles share, and the body stays suspended until Start. A co_await in the body passes through
 * await_transform, which files the wait before the coroutine suspends; the scheduler resumes it
 * from there.
 */
#include "engine/core/task.hpp"

#include "base/log.hpp"
#include "engine/core/scheduler.hpp"
#include "engine/core/world.hpp"

namespace engine {

using Status = TaskState::Status;

TaskState::~TaskState() { End(); }

void TaskState::End() {
  followers.clear();  // two that wait for each other would hold each other for good
  // The handle is emptied before the destroy, so a second End finds nothing left to free.
  if (coroutine) std::exchange(coroutine, nullptr).destroy();
  if (status != Status::Done) status = Status::Failed;
}

bool Task::IsDone() const { return _state && (_state->status == Status::Done || _state->status == Status::Failed); }

// A stopped task is neither running nor done.
bool Task::IsRunning() const {
  return _state && (_state->status == Status::Running || _state->status == Status::Waiting);
}

void Task::Stop() {
  if (_state) World::Current()._scheduler->Stop(*_state);
}

Task Task::promise_type::get_return_object() {
  auto made = std::make_shared<TaskState>();
  made->coroutine = std::coroutine_handle<promise_type>::from_promise(*this);
  // A plain pointer, since the state owns the coroutine and with it this promise; a shared one
  // would keep both alive for good.
  state = made.get();
  return Task(std::move(made));
}

void Task::promise_type::unhandled_exception() {
  state->status = Status::Failed;
  const std::string origin = state->owner ? TypeName(typeid(*state->owner)) : "task";
  // The exception is still being handled here, so the bare throw raises it again inside Guard.
  Guard(origin, [] { throw; });
}

Task::promise_type::Waiting Task::promise_type::await_transform(NextFrame) { return await_transform(Frames{1}); }

Task::promise_type::Waiting Task::promise_type::await_transform(Frames frames) {
  World::Current()._scheduler->WaitFrames(*state, frames.count);
  return {};
}

Task::promise_type::Waiting Task::promise_type::await_transform(Seconds wait) {
  World::Current()._scheduler->WaitSeconds(*state, wait.seconds);
  return {};
}

Task::promise_type::Waiting Task::promise_type::await_transform(Until until) {
  World::Current()._scheduler->WaitUntil(*state, std::move(until.condition));
  return {};
}

Task::promise_type::Waiting Task::promise_type::await_transform(EndOfFrame) {
  World::Current()._scheduler->WaitForEndOfFrame(*state);
  return {};
}

Task::promise_type::WaitingForTask Task::promise_type::await_transform(Task other) {
  if (!other) return {true};
  // The new task runs up to its first wait within this call. If it finishes at once, the caller
  // goes on without losing a frame.
  if (other._state->status == Status::New) World::Current()._scheduler->Start(other._state, *state->owner);
  if (other._state->status == Status::Done) return {true};
  World::Current()._scheduler->WaitForTask(*state, other._state);
  // Also reached when the other has failed: suspending returns to Resume, which then finishes this
  // task as Failed.
  return {false};
}

}  // namespace engine
