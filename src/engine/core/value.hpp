#pragma once

#include <charconv>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <vector>

#include "base/type_name.hpp"
#include "engine/core/component.hpp"

namespace engine {

/// During a copy: each original, object or component, with its copy.
using Twins = std::unordered_map<const Referable*, Referable*>;

/// How a field of type V takes a template's text or object, and how it is copied. An enumeration is read by name
/// where `NamesOf(V)` lists its names:
///
///     inline auto NamesOf(Overflow) { return std::array{std::pair{"free", Overflow::Free}, …}; }
template <class V>
struct ValueOf {
  static constexpr bool PointsToObject = false;

  static void Read(V& value, std::string_view text) {
    if constexpr (std::same_as<V, std::string>) {
      value = text;
    } else if constexpr (std::same_as<V, bool>) {
      if (text != "true" && text != "false") throw std::invalid_argument("is neither true nor false");
      value = text == "true";
    } else if constexpr (std::is_arithmetic_v<V>) {
      auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
      if (error != std::errc() || end != text.data() + text.size()) throw std::invalid_argument("is no number");
    } else if constexpr (std::is_enum_v<V>) {
      for (auto& [name, named] : NamesOf(V())) {
        if (text == name) return void(value = named);
      }
      std::string known;
      for (auto& [name, named] : NamesOf(V())) known += (known.empty() ? "" : ", ") + std::string(name);
      throw std::invalid_argument("is none of " + known);
    } else if constexpr (requires { ReadValue(value, text); }) {
      ReadValue(value, text);
    } else {
      throw std::invalid_argument("cannot be set in a template");
    }
  }
  static void Bind(V&, Object&) { throw std::invalid_argument("holds no object"); }
  static bool IsBound(const V&) { return false; }
  static void Copy(const V& from, V& to, const Twins& twins) {
    if constexpr (requires { CopyValue(from, to, twins); }) {
      CopyValue(from, to, twins);
    } else {
      to = from;
    }
  }
};

template <class T>
struct ValueOf<Ref<T>> {
  static constexpr bool PointsToObject = true;

  static void Read(Ref<T>&, std::string_view) { throw std::invalid_argument("holds an object, no text"); }
  static void Bind(Ref<T>& value, Object& target) {
    if constexpr (std::same_as<T, Object>) {
      value = &target;
    } else {
      const Ref<T> found = target.Below<T>(true);  // a shared piece may have it further inside
      if (!found) throw std::invalid_argument("wants a " + TypeName<T>() + ", which \"" + target.name + "\" has not");
      value = found;
    }
  }
  static bool IsBound(const Ref<T>& value) { return static_cast<bool>(value); }
  static void Copy(const Ref<T>& from, Ref<T>& to, const Twins& twins) {
    const Referable* original = dynamic_cast<const Referable*>(from.Get());
    const auto twin = original ? twins.find(original) : twins.end();
    to = twin == twins.end() ? from : Ref<T>(*twin->second, dynamic_cast<T*>(twin->second));
  }
};

/// A list takes one element from each object that names the field, in their order, or texts separated by ",";
/// by ";" where an element has several numbers itself.
template <class V>
struct ValueOf<std::vector<V>> {
  static constexpr bool PointsToObject = ValueOf<V>::PointsToObject;

  static void Read(std::vector<V>& values, std::string_view text) {
    constexpr char Separator = requires(V value) { ReadValue(value, text); }
    ? ';' : ',';
    values.clear();
    while (!text.empty()) {
      const size_t end = text.find(Separator);
      V value{};
      ValueOf<V>::Read(value, text.substr(0, end));
      values.push_back(std::move(value));
      text = end == std::string_view::npos ? "" : text.substr(end + 1);
    }
  }
  static void Bind(std::vector<V>& values, Object& target) {
    V value{};
    ValueOf<V>::Bind(value, target);
    values.push_back(std::move(value));
  }
  static bool IsBound(const std::vector<V>& values) { return !values.empty(); }
  static void Copy(const std::vector<V>& from, std::vector<V>& to, const Twins& twins) {
    to.resize(from.size());
    for (size_t i = 0; i < from.size(); ++i) ValueOf<V>::Copy(from[i], to[i], twins);
  }
};

void ReadValue(Vec2& value, std::string_view text);   ///< "x,y"
void ReadValue(Vec3& value, std::string_view text);   ///< "x,y,z"
void ReadValue(Color& value, std::string_view text);  ///< "RRGGBB", "RRGGBBAA" or a colour of the style

}  // namespace engine
