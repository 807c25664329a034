#include "net/hub/handoff.hpp"

#include <utility>

namespace kxio {

const char* NameOf(NetChannelType channel) {
  constexpr const char* NAMES[] = {"Battle", "Chat", "Lobby", "LobbySync", "Battle2Lobby", "Lobby2Battle"};
  return NAMES[static_cast<size_t>(channel)];
}

void HandOff::SyncResult(SocketState state) {
  std::lock_guard hold(_lock);
  _lists.results.push_back(std::move(state));
}

void HandOff::SyncError(NetErrorResult error) {
  std::lock_guard hold(_lock);
  _lists.errors.push_back(std::move(error));
}

HandOff::Lists HandOff::Take() {
  std::lock_guard hold(_lock);
  return std::exchange(_lists, {});
}

}  // namespace kxio
