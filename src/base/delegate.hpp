#pragma once

#include <algorithm>
#include <cstddef>
#include <cstring>
#include <memory>
#include <typeinfo>
#include <vector>

#include "base/log.hpp"
#include "base/ref.hpp"
#include "base/type_name.hpp"

namespace base {

/// A method of an object, as a value: callable, and equal to another one made of the same object and method.
/// It knows when its object is gone and then does nothing.
template <class... Args>
class Delegate {
 public:
  Delegate() = default;

  /// The method may take anything that the arguments convert to.
  template <class T, class C, class Result, class... Parameters>
  requires std::derived_from<T, C> && std::derived_from<T, Referable> &&
      std::invocable<Result (C::*)(Parameters...), T*, Args...>
      Delegate(T* target, Result (C::*method)(Parameters...)) : _target(target), _type(&typeid(method)) {
    static_assert(sizeof(method) <= sizeof(_method));
    std::memcpy(_method, &method, sizeof(method));
    _call = [](const Delegate& self, Args... args) {
      Result (C::*method)(Parameters...);
      std::memcpy(&method, self._method, sizeof(method));
      (static_cast<T*>(self._target.Get())->*method)(static_cast<Args>(args)...);
    };
  }

  /// A function without an object. It never goes away.
  template <class Result, class... Parameters>
  requires std::invocable<Result (*)(Parameters...), Args...> Delegate(Result (*function)(Parameters...))
      : _type(&typeid(function)) {
    std::memcpy(_method, &function, sizeof(function));
    _call = [](const Delegate& self, Args... args) {
      Result (*function)(Parameters...);
      std::memcpy(&function, self._method, sizeof(function));
      function(static_cast<Args>(args)...);
    };
    _isFree = true;
  }

  bool IsAlive() const { return _call && (_isFree || _target); }
  Referable* Target() const { return _target.Get(); }

  void operator()(Args... args) const {
    if (IsAlive()) _call(*this, static_cast<Args>(args)...);
  }

  bool operator==(const Delegate& other) const {
    return _isFree == other._isFree && _target == other._target && _type && other._type && *_type == *other._type &&
           std::memcmp(_method, other._method, sizeof(_method)) == 0;
  }

 private:
  Ref<Referable> _target;
  void (*_call)(const Delegate&, Args...) = nullptr;
  const std::type_info* _type = nullptr;
  std::byte _method[2 * sizeof(void*)] = {};
  bool _isFree = false;
};

/// Listeners in the order in which they were added. A call reads the list once, at its start: who is added
/// meanwhile is not called yet, who is removed meanwhile still is, unless his object is gone.
template <class... Args>
class Listeners {
 public:
  using Listener = Delegate<Args...>;

  /// The same listener may be added more than once; it is then called as often.
  void Add(const Listener& listener) {
    auto changed = Living();
    changed->push_back(listener);
    _list = std::move(changed);
  }
  template <class T, class Method>
  void Add(T* target, Method method) {
    Add(Listener(target, method));
  }

  /// Takes out the latest one equal to `listener`.
  void Remove(const Listener& listener) {
    auto changed = Living();
    auto found = std::find(changed->rbegin(), changed->rend(), listener);
    if (found != changed->rend()) changed->erase(std::next(found).base());
    _list = std::move(changed);
  }
  template <class T, class Method>
  void Remove(T* target, Method method) {
    Remove(Listener(target, method));
  }

  void Clear() { _list.reset(); }
  bool IsEmpty() const {
    return !_list || std::none_of(_list->begin(), _list->end(), [](auto& listener) { return listener.IsAlive(); });
  }

  /// Calls every listener. An exception of one ends the call and reaches the caller.
  void Call(Args... args) const {
    const auto list = _list;
    if (!list) return;
    for (const Listener& listener : *list) listener(args...);
  }

 protected:
  std::shared_ptr<std::vector<Listener>> Living() const {
    auto living = std::make_shared<std::vector<Listener>>();
    if (_list)
      std::copy_if(_list->begin(), _list->end(), std::back_inserter(*living), [](auto& l) { return l.IsAlive(); });
    return living;
  }

  std::shared_ptr<const std::vector<Listener>> _list;
};

/// An event of the program itself: an exception of one listener is logged, and the next ones are called all the same.
template <class... Args>
class Event : public Listeners<Args...> {
 public:
  void operator()(Args... args) const {
    const auto list = this->_list;
    if (!list) return;
    for (const auto& listener : *list) {
      Guard(listener.Target() ? Origin(typeid(*listener.Target())) : Origin("listener"), [&] { listener(args...); });
    }
  }
};

}  // namespace base
