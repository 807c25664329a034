/*
 * Hands out one program-wide number for each type of state, from zero.
 */
#include "server/state.hpp"

#include <atomic>

namespace server {

size_t Stateful::NewSlot() {
  static std::atomic<size_t> count = 0;
  return count++;
}

}  // namespace server
