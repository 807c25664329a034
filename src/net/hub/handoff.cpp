#include "net/hub/handoff.hpp"

#include <algorithm>
#include <iterator>
#include <tuple>

namespace kxio {
namespace {

/// Those that came at one moment, which only a clock that stands still brings about, are sorted by where they came
/// from.
template <class News>
std::vector<News> TakeArrived(std::vector<News>& news) {
  const auto end = std::ranges::find_if_not(news, [](const News& one) { return one.arrival.Counts(); });
  std::vector<News> taken(std::make_move_iterator(news.begin()), std::make_move_iterator(end));
  news.erase(news.begin(), end);
  std::ranges::stable_sort(taken, {}, [](const News& one) { return std::tie(one.arrival, one.channel, one.request); });
  return taken;
}

}  // namespace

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
  return {TakeArrived(_lists.results), TakeArrived(_lists.errors)};
}

}  // namespace kxio
