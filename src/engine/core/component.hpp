#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "base/delegate.hpp"
#include "engine/core/object.hpp"
#include "engine/core/task.hpp"

namespace engine {

/// A part of an object, with the calls of its life. Each call runs guarded: an exception ends that call alone.
class Component : public Referable {
 public:
  ~Component() override;

  Object& GetObject() const { return *_object; }
  virtual const Type& GetType() const;

  bool IsEnabled() const { return _enabled; }
  void SetEnabled(bool enabled);
  /// Enabled, on an object that is active together with all above it.
  bool IsRunning() const { return _enabled && _object && _object->IsActive() && !IsRetired(); }

  /// Removes this component alone; its object stays.
  void Destroy();

  /// Runs `task` at once, up to its first wait. It ends with this component and when its object is deactivated.
  /// A task that was stopped goes on where it stood.
  Task Run(Task task);
  void StopTasks();

  /// Calls `method` once after `seconds`, also while the object is inactive.
  template <class Self>
  void CallLater(void (Self::*method)(), float seconds) {
    Schedule(Delegate<>(static_cast<Self*>(this), method), seconds, 0);
  }
  /// Calls `method` after `delay` seconds and then every `period` seconds.
  template <class Self>
  void CallEvery(void (Self::*method)(), float delay, float period) {
    Schedule(Delegate<>(static_cast<Self*>(this), method), delay, period);
  }
  template <class Self>
  void CancelCalls(void (Self::*method)()) {
    Cancel(Delegate<>(static_cast<Self*>(this), method));
  }

 protected:
  /// Once, inside the call that creates the component or first activates its object; template fields are already set.
  virtual void Wake() {}
  /// Each time it becomes active and enabled, after `Wake`.
  virtual void Shown() {}
  /// Once, while active and enabled, before its first `Frame`; who made the object has filled it by then.
  virtual void Start() {}
  virtual void Frame();
  /// After every component's `Frame` and the tasks.
  virtual void Late();
  virtual void Hidden() {}
  /// At the end of its life, if it had woken.
  virtual void Gone() {}

  /// Its object got or lost a child, or has them in another order; also before it woke.
  virtual void ChildrenChanged() {}

  /// Asked before `Wake`; a component that must not live says false and is gone.
  virtual bool MayLive() { return true; }

 private:
  friend class World;
  friend class Object;
  friend class Scheduler;

  void Schedule(Delegate<> call, float delay, float period);
  void Cancel(const Delegate<>& call);

  static constexpr int32_t NotListed = -1;

  Object* _object = nullptr;
  std::vector<std::shared_ptr<TaskState>> _tasks;
  int32_t _frameIndex = NotListed;  // place in the world's list of components with a Frame
  int32_t _lateIndex = NotListed;
  bool _enabled = true;
  bool _woken = false;
  bool _shown = false;
  bool _startAsked = false;
  bool _hasFrame = true;  // until the default Frame was once called
  bool _hasLate = true;
};

template <class T>
Ref<T> Object::Add() {
  T* const added = new T();
  const Ref<Component> alive = Adopt(std::unique_ptr<Component>(added));
  return alive ? Ref<T>(added) : Ref<T>();
}

template <class T>
Ref<T> Object::GetOrAdd() {
  auto found = Get<T>();
  return found ? found : Add<T>();
}

template <class T>
Ref<T> Object::Get() const {
  for (auto& component : _components) {
    if (T* found = dynamic_cast<T*>(component.get())) return Ref<T>(*component, found);
  }
  return {};
}

template <class T>
std::vector<Ref<T>> Object::GetAll() const {
  std::vector<Ref<T>> all;
  for (auto& component : _components) {
    if (T* found = dynamic_cast<T*>(component.get())) all.push_back(Ref<T>(*component, found));
  }
  return all;
}

template <class Visit>
bool Object::Walk(bool inactiveToo, const Visit& visit) const {
  if (!inactiveToo && !_active) return false;
  if (visit(*this)) return true;
  for (auto& child : _children) {
    if (child->Walk(inactiveToo, visit)) return true;
  }
  return false;
}

template <class T>
Ref<T> Object::Below(bool inactiveToo) const {
  Ref<T> found;
  Walk(inactiveToo, [&](const Object& object) { return static_cast<bool>(found = object.Get<T>()); });
  return found;
}

template <class T>
std::vector<Ref<T>> Object::AllBelow(bool inactiveToo) const {
  std::vector<Ref<T>> all;
  Walk(inactiveToo, [&](const Object& object) {
    for (auto& found : object.GetAll<T>()) all.push_back(found);
    return false;
  });
  return all;
}

template <class T>
Ref<T> Object::Above(bool inactiveToo) const {
  for (const Object* object = this; object; object = object->_parent) {
    if (!inactiveToo && !object->_active) continue;
    if (auto found = object->Get<T>()) return found;
  }
  return {};
}

}  // namespace engine
