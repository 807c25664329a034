/*
 * Carries the life of a component between its object, which owns it, and the world, which shows,
 * hides and buries it. Tasks and delayed calls are passed on to the world's scheduler. Enabling,
 * destroying and running tasks check for retirement first, so a component whose life is over is
 * left alone.
 */
#include "engine/core/component.hpp"

#include "engine/core/scheduler.hpp"
#include "engine/core/type.hpp"
#include "engine/core/world.hpp"

namespace engine {

Component::~Component() {
  for (auto& task : _tasks) task->End();
}

const Type& Component::GetType() const {
  static const Type none = TypeBuilder<Component>::Build("Component", [](TypeBuilder<Component>&) {});
  return none;
}

void Component::SetEnabled(bool enabled) {
  if (enabled == _enabled) return;
  _enabled = enabled;
  // Before it woke only the flag changes; there is nothing to show or hide yet.
  if (!_woken || IsRetired()) return;
  if (IsRunning()) {
    World::Current().Show(*this);
  } else {
    World::Current().Hide(*this);
  }
}

void Component::Destroy() {
  if (IsRetired()) return;
  auto& components = _object->_components;
  auto mine = std::find_if(components.begin(), components.end(), [&](auto& c) { return c.get() == this; });
  // Ownership leaves the list before the erasure, so closing the gap doesn't delete the component
  // while its own method runs.
  auto self = std::move(*mine);
  components.erase(mine);
  World::Current().Bury(std::move(self));
}

Task Component::Run(Task task) {
  if (!task) return task;
  if (IsRetired() || !_object->IsActive()) {
    Log::Warning("{} ran a task while {}, so nothing ran", TypeName(typeid(*this)), IsRetired() ? "gone" : "inactive");
  } else {
    World::Current()._scheduler->Start(task._state, *this);
  }
  // The caller gets the task back even if it was not started.
  return task;
}

void Component::StopTasks() {
  for (auto& task : _tasks) World::Current()._scheduler->Stop(*task);
}

void Component::Schedule(Delegate<> call, float delay, float period) {
  World::Current()._scheduler->CallLater(call, delay, period);
}

void Component::Cancel(const Delegate<>& call) { World::Current()._scheduler->Cancel(call); }

// Whoever does not override these is taken off the world's list after the first call.
void Component::Frame() { _hasFrame = false; }
void Component::Late() { _hasLate = false; }

}  // namespace engine
