#pragma once

#include <functional>
#include <type_traits>
#include <utility>

#include "base/ref.hpp"

namespace kx {

/// A function to be called later, together with the object that it belongs to. Once that object is gone, the call does
/// nothing: a panel may be closed while its box is still open. So a closure that captures `this` names its owner:
///
///     UIManager::ShowMessageBox({.text = text}, {this, [this](int button) { Answer(button); }});
///     UIManager::ShowMessageBox({.text = text}, {this, &Self::Answer});
///     UIManager::ShowMessageBox({.text = text}, {nullptr, [count](int) { *count = 0; }});  // holds values alone
template <class... Args>
class Callback {
 public:
  Callback() = default;
  Callback(std::nullptr_t) {}

  /// A function, or a closure that captures nothing.
  template <class Call>
  requires(std::is_invocable_v<Call&, Args...> && !std::is_same_v<std::decay_t<Call>, Callback>) Callback(Call call)
      : _call(std::move(call)) {
    static_assert(std::is_empty_v<Call> || std::is_pointer_v<Call>,
                  "say whose closure this is: {this, [this] { ... }}, or {nullptr, ...} when it holds values alone");
  }
  /// A closure that captures values alone.
  template <class Call>
  requires std::is_invocable_v<Call&, Args...> Callback(std::nullptr_t, Call call) : _call(std::move(call)) {}
  /// A method of `owner`, or a closure that captures it.
  template <class Owner, class Call>
  Callback(Owner* owner, Call call) : _owner(owner), _isOwned(true) {
    if constexpr (std::is_member_function_pointer_v<Call>) {
      _call = [owner, call](Args... args) { (owner->*call)(std::forward<Args>(args)...); };
    } else {
      _call = std::move(call);
    }
  }

  explicit operator bool() const { return _call && (!_isOwned || _owner); }
  void operator()(Args... args) const {
    if (*this) _call(std::forward<Args>(args)...);
  }

 private:
  std::function<void(Args...)> _call;
  base::Ref<base::Referable> _owner;
  bool _isOwned = false;
};

}  // namespace kx
