#pragma once

#include <concepts>
#include <cstdint>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <typeinfo>
#include <vector>

namespace base {

/// Thrown when a Ref is used whose target is gone or was never set.
class NullReference : public std::runtime_error {
 public:
  explicit NullReference(const std::type_info& type);
};

/// Gives an object an identity that outlives it, so that any number of Refs can tell when it is gone.
/// Objects of this kind and their Refs belong to the main thread.
class Referable {
 public:
  Referable(const Referable&) = delete;
  Referable& operator=(const Referable&) = delete;

  /// Gone for everybody else, though its memory may still be there.
  bool IsRetired() const { return Generations()[_slot] != _generation; }

 protected:
  Referable();
  virtual ~Referable() { Retire(); }

  /// Turns every Ref to this object false.
  void Retire();

 private:
  template <class T>
  friend class Ref;

  static std::vector<uint32_t>& Generations() {
    static std::vector<uint32_t>& generations = *new std::vector<uint32_t>{0};  // slot 0 belongs to no object
    return generations;
  }

  uint32_t _slot;
  uint32_t _generation;
};

/// A checked reference to an object that somebody else owns. It reads none once that object is gone;
/// using it then throws. `T` may also be an interface that the object implements.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}

  template <class U>
  requires std::convertible_to<U*, T*> && std::derived_from<U, Referable> Ref(U* target) {
    if (!target || target->IsRetired()) return;
    const Referable* identity = target;
    _target = target;
    _slot = identity->_slot;
    _generation = identity->_generation;
  }

  /// To a side of an object that is not itself a Referable, such as an interface that a component implements.
  Ref(const Referable& identity, T* side) {
    if (!side || identity.IsRetired()) return;
    _target = side;
    _slot = identity._slot;
    _generation = identity._generation;
  }

  template <class U>
  requires(!std::same_as<U, T> && std::convertible_to<U*, T*>) Ref(const Ref<U>& other)
      : _target(other.Get()), _slot(other._slot), _generation(other._generation) {}

  /// The target, or null when it is gone.
  T* Get() const { return _target && Referable::Generations()[_slot] == _generation ? _target : nullptr; }

  T* operator->() const { return &**this; }
  T& operator*() const {
    T* target = Get();
    if (!target) throw NullReference(typeid(T));
    return *target;
  }

  explicit operator bool() const { return Get() != nullptr; }
  bool operator==(const Ref& other) const { return Get() == other.Get(); }
  bool operator==(const T* other) const { return Get() == other; }
  bool operator==(std::nullptr_t) const { return !Get(); }

 private:
  template <class U>
  friend class Ref;

  T* _target = nullptr;
  uint32_t _slot = 0;
  uint32_t _generation = 0;
};

}  // namespace base
