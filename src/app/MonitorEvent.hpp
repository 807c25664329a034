#pragma once

#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "base/enum_name.hpp"

namespace kx::monitor {

/// A value of an event, in the form that analytics knows it by.
struct Value {
  std::string text;
};
/// A number of the tables: "id_7". Names stay as they are.
struct Id : Value {
  Id(int64_t id) : Value{"id_" + std::to_string(id)} {}
  Id(const std::string& id);
};
struct Level : Value {
  Level(int32_t level) : Value{"lv_" + std::to_string(level)} {}
};
struct Time : Value {
  Time(const std::string& time) : Value{"T_" + time} {}
};
struct Diamonds : Value {
  Diamonds(int32_t count) : Value{"D_" + std::to_string(count)} {}
};
struct Number : Value {
  Number(int64_t number) : Value{std::to_string(number)} {}
};
struct Flag : Value {
  Flag(bool flag) : Value{flag ? "1" : "0"} {}
};
/// A text, or a value of an enumeration by its name.
struct Name : Value {
  Name(std::string name) : Value{std::move(name)} {}
  Name(const char* name) : Value{name} {}
  template <class E>
    requires std::is_enum_v<E>
  Name(E value) : Value{base::EnumName(value)} {}
};

void Count(std::string_view id, std::string_view parameters, bool isInBattle, const std::vector<std::string>& values);

/// Something that players do. It is counted by calling it with the values of its parameters.
template <class... Values>
struct Event {
  std::string_view id = {};          ///< none: no longer counted, though the calls stay
  std::string_view parameters = {};  ///< their names, parted by blanks
  bool isInBattle = false;           ///< tells in which battle, too

  void operator()(Values... values) const {
    if (!id.empty()) Count(id, parameters, isInBattle, {std::move(values.text)...});
  }
};

}  // namespace kx::monitor
