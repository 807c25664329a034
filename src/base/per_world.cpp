#include "base/per_world.hpp"

#include <deque>

namespace base {
namespace {

std::deque<std::function<void()>>& Resets() {
  static auto& resets = *new std::deque<std::function<void()>>;
  return resets;
}

}  // namespace

void ResetWithWorld(std::function<void()> reset) { Resets().push_back(std::move(reset)); }

void ResetWorldStatics() {
  // By index: a destructor may reach a function's static for the first time, which adds to the list.
  for (size_t i = 0; i < Resets().size(); ++i) Resets()[i]();
}

}  // namespace base
