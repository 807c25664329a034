#pragma once

#include <map>
#include <string>

#include "net/type.hpp"
#include "server/state.hpp"

namespace server {

/// A kind of state that a feature has listed as `Saved`, as those see it who write and read files.
struct SavedState {
  std::string name;
  const kxio::Type* type;
  void* (*make)(Stateful& owner);
  const void* (*find)(const Stateful& owner);  ///< null where it was never used
};

/// Throws when the name is taken.
void AddSavedState(SavedState state);
/// By name.
const std::map<std::string, SavedState>& SavedStates();

}  // namespace server
