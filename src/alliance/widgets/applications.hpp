#pragma once

#include <algorithm>

#include "net/record.hpp"

namespace kx {

/// Applications as they come while the player looks at those that were there: his rows stay where they are, since he
/// may be about to press one, and new ones come below.
template <class Application>
List<Application> BelowThoseShown(const List<Application>& shown, const List<Application>& present) {
  const auto isIn = [](const List<Application>& list, int64_t id) {
    return std::ranges::count(list, id, &Application::id) > 0;
  };
  List<Application> all;
  for (const Application& old : shown) {
    if (isIn(present, old.id)) all.Add(old);
  }
  for (const Application& application : present) {
    if (!isIn(shown, application.id)) all.Add(application);
  }
  return all;
}

}  // namespace kx
