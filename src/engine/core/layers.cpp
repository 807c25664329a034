/*
 * Gives each new layer name the next free number and remembers it for the rest of the run, so
 * numbers depend on the order of first use.
 */
#include "engine/core/layers.hpp"

#include <algorithm>
#include <stdexcept>
#include <string>
#include <vector>

namespace engine {

int LayerNamed(std::string_view name) {
  constexpr size_t MOST = 32;  // cameras keep a bit for each
  static std::vector<std::string> names = {"Default"};
  const auto found = std::find(names.begin(), names.end(), name);
  if (found != names.end()) return static_cast<int>(found - names.begin());
  // Known names were answered above, so a full list refuses only new ones.
  if (names.size() == MOST) throw std::length_error("no room for a layer \"" + std::string(name) + "\"");
  names.emplace_back(name);
  return static_cast<int>(names.size() - 1);
}

}  // namespace engine
