#pragma once

#include <any>
#include <stdexcept>
#include <string>
#include <type_traits>

#include "base/type_name.hpp"

namespace base {

/// Thrown when an Any is read as something that it does not hold.
class WrongType : public std::runtime_error {
 public:
  WrongType(const std::type_info& wanted, const std::type_info& held)
      : std::runtime_error(held == typeid(void) ? "there is nothing here, not even a " + TypeName(wanted)
                                                : "this is a " + TypeName(held) + ", not a " + TypeName(wanted)) {}
};

/// A value whose type only its sender and its receiver know: user data of rows and boxes, payment results.
/// It must be read as exactly the type that was put in; text literals go in as std::string.
class Any {
 public:
  Any() = default;
  Any(std::nullptr_t) {}
  Any(const char* text) : _value(std::string(text)) {}
  template <class T>
  requires(!std::is_same_v<std::decay_t<T>, Any> && std::is_copy_constructible_v<std::decay_t<T>>) Any(T&& value)
      : _value(std::forward<T>(value)) {}

  bool IsEmpty() const { return !_value.has_value(); }

  template <class T>
  bool Is() const {
    return _value.type() == typeid(T);
  }

  template <class T>
  const T& As() const {
    if (const T* value = std::any_cast<T>(&_value)) return *value;
    throw WrongType(typeid(T), _value.type());
  }

  template <class T>
  T Or(T otherwise) const {
    const T* value = std::any_cast<T>(&_value);
    return value ? *value : otherwise;
  }

 private:
  std::any _value;
};

}  // namespace base
