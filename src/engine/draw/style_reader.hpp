#pragma once

#include <deque>
#include <filesystem>
#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/draw/style.hpp"

namespace engine {

/// Things by name, in the order in which they came. Their places in memory stay.
template <class T>
class Named {
 public:
  T& Put(const std::string& name, T value) {
    if (auto known = _byName.find(name); known != _byName.end()) return *known->second = std::move(value);
    _names.push_back(name);
    return *(_byName[name] = &_values.emplace_back(std::move(value)));
  }
  const T* Find(std::string_view name) const {
    auto found = _byName.find(name);
    return found == _byName.end() ? nullptr : found->second;
  }
  const std::vector<std::string>& Names() const { return _names; }

 private:
  struct HashName {
    using is_transparent = void;
    size_t operator()(std::string_view name) const { return std::hash<std::string_view>()(name); }
  };

  std::deque<T> _values;
  std::vector<std::string> _names;
  std::unordered_map<std::string, T*, HashName, std::equal_to<>> _byName;
};

/// All that the files of a style say.
struct StyleSheet {
  Named<Color> colors;
  std::unordered_map<std::string, Color> tones;  ///< by `HexOf` the colour whose place they take
  Named<TextStyle> texts;
  Named<Skin> skins;
  Named<Sprite> sprites, icons;
  Named<std::string> iconsByAlias;
};

/// "#rrggbb"
std::string HexOf(const Color& color);

/// Fills an empty sheet from the folders "style" and "icons" of `assets`. What is wrong is logged with its file and
/// left out. Gives the number of such faults.
int ReadStyle(const std::filesystem::path& assets, StyleSheet& sheet);

}  // namespace engine
