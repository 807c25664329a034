#pragma once

#include <string>

#include "net/reflection.hpp"
#include "server/feature.hpp"
#include "server/saved_states.hpp"

namespace server {

/// Keeps a state from one start of the server to the next, wherever it hangs. It has to be a record (net/record.hpp)
/// outside any anonymous namespace. Its name and those of its fields stand in the saved file: a field may be added
/// later, but none renamed or removed.
template <kxio::Record S>
Addition Saved(std::string name) {
  return {[name] {
    AddSavedState({.name = name,
                   .type = &kxio::TypeOf<S>(),
                   .make = [](Stateful& owner) -> void* { return &owner.State<S>(); },
                   .find = [](const Stateful& owner) -> const void* { return owner.FindState<S>(); }});
  }};
}

}  // namespace server
