#pragma once

#include <functional>
#include <memory>

#include "engine/core/type.hpp"

namespace engine {

/// Whom a widget tells when something happens to it. Copies of the widget keep the handlers that a template names;
/// methods and closures stay with the original.
class Signal {
 public:
  /// A method that takes nothing, the sender (`Ref<Object>`), the value that the call brings, or all (`Arguments`).
  template <class T, class C, class... Args>
  requires std::derived_from<T, C>
  void Add(T* target, void (C::*method)(Args...)) {
    Listener listener;
    listener.owner = static_cast<Referable*>(target);
    listener.call = [target, method](const Arguments& arguments) {
      (target->*method)(ArgumentAs<std::remove_cvref_t<Args>>(arguments)...);
    };
    Append(std::move(listener));
  }
  /// Anything else. It goes with its owner.
  void Add(Ref<Component> owner, std::function<void()> call);
  /// By name: on a component of `target`, or on the nearest one above the sender that has such a handler.
  void Add(std::string handler, Ref<Object> target = {});

  /// In place of all others.
  template <class... Args>
  void Set(Args&&... args) {
    Clear();
    Add(std::forward<Args>(args)...);
  }
  void Clear() { _listeners.reset(); }
  bool IsEmpty() const { return !_listeners || _listeners->empty(); }

  /// An exception of one listener is logged, and the next ones are called all the same.
  void Call(Object& sender, std::any value = {}) const;

  /// The first component of `target`, or at or above `from`, that has the handler.
  static Ref<Component> FindReceiver(std::string_view handler, Ref<Object> target, Object* from);
  /// The names that a template gave.
  std::vector<std::string> Handlers() const;

  friend void ReadValue(Signal& value, std::string_view text) { value.Set(std::string(text)); }
  friend void CopyValue(const Signal& from, Signal& to, const Twins& twins);

 private:
  struct Listener {
    Ref<Referable> owner;
    std::function<void(const Arguments&)> call;

    std::string handler;
    Ref<Object> target;
  };

  void Append(Listener listener);

  // Calls read the list once, so it may change under them.
  std::shared_ptr<const std::vector<Listener>> _listeners;
};

}  // namespace engine
