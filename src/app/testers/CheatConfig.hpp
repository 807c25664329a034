#pragma once

#include <functional>
#include <string>

#include "base/ordered.hpp"

namespace kx {

/// Commands of testers that need no server. What they are called is written down nowhere: the build knows their
/// digests alone.
class CheatConfig {
 public:
  static CheatConfig& Instance();

  /// Does what a command stands for; false when it is none of these.
  bool SetCheatCode(const std::string& code);

  /// Nothing on the map is hidden.
  bool BOpenAllView = false;

 private:
  CheatConfig();

  base::OrderedMap<std::string, std::function<void()>> _commands;  ///< by digest
};

}  // namespace kx
