#pragma once

#include <cstdint>
#include <string>
#include <type_traits>

#include "base/format.hpp"
#include "base/numbers.hpp"
#include "engine/data/storage.hpp"

namespace kx {

/// A small value that outlives the program, used like a variable. It is on the disk as soon as it is set.
///
///     static inline const Preference<bool> IsMuted{"Muted"};
///     static inline const Preference<int32_t> LastTab{"tab_{0}_{1}", 2};  // with places, one value for each role
///
///     if (!IsMuted) Play();
///     IsMuted = true;
///     LastTab.For(role, battle) = tab;
template <class T>
class Preference {
 public:
  explicit Preference(std::string key, T otherwise = {}) : _key(std::move(key)), _otherwise(std::move(otherwise)) {}

  /// The one whose key has these values in its places.
  template <class... Values>
  Preference For(const Values&... values) const {
    return Preference(base::Format(_key, values...), _otherwise);
  }

  T Get() const {
    const engine::Preferences& all = engine::GetPreferences();
    if constexpr (std::is_same_v<T, std::string>) {
      return all.GetText(_key, _otherwise);
    } else if constexpr (std::is_floating_point_v<T>) {
      return all.GetFloat(_key, _otherwise);
    } else if constexpr (sizeof(T) > sizeof(int32_t)) {
      return base::ParseOr<int64_t>(all.GetText(_key), _otherwise);
    } else {
      return static_cast<T>(all.GetInt(_key, static_cast<int32_t>(_otherwise)));
    }
  }
  operator T() const { return Get(); }

  const Preference& operator=(const T& value) const {
    engine::Preferences& all = engine::GetPreferences();
    if constexpr (std::is_same_v<T, std::string>) {
      all.SetText(_key, value);
    } else if constexpr (std::is_floating_point_v<T>) {
      all.SetFloat(_key, value);
    } else if constexpr (sizeof(T) > sizeof(int32_t)) {
      all.SetText(_key, std::to_string(value));
    } else {
      all.SetInt(_key, static_cast<int32_t>(value));
    }
    return *this;
  }

  bool IsSet() const { return engine::GetPreferences().Has(_key); }
  void Remove() const { engine::GetPreferences().Remove(_key); }

 private:
  std::string _key;
  T _otherwise;
};

}  // namespace kx
