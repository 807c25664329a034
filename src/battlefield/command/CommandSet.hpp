#pragma once

#include <vector>

namespace kx {

namespace path {
struct CommandType;
}
using path::CommandType;

/// What the bar offers for one selection, as rows of the table of commands.
struct CommandSet {
  std::vector<const CommandType*> _commands;
  const CommandType* _autoRunCommand = nullptr;  ///< has no button, and runs while no other does

  bool operator==(const CommandSet&) const = default;
};

}  // namespace kx
