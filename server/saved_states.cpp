#include "server/saved_states.hpp"

#include <stdexcept>

namespace server {

/// Source files add to it before the program begins.
static std::map<std::string, SavedState>& AllSavedStates() {
  static std::map<std::string, SavedState> all;
  return all;
}

void AddSavedState(SavedState state) {
  if (!AllSavedStates().emplace(state.name, state).second) throw std::logic_error("two states named " + state.name);
}

const std::map<std::string, SavedState>& SavedStates() { return AllSavedStates(); }

}  // namespace server
