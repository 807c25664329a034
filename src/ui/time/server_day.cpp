#include "ui/time/server_day.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {

constexpr int64_t SECOND = 1000;

/// The news of midnight may come a moment before the client's clock shows it.
int64_t EndOfServerDay() {
  constexpr int64_t DAY = 86'400'000;
  const int64_t now = GameLobbyManager::ServerTime();
  return now - ToUnixMilliseconds(UtilityTools::UtcToServerTime(now + SECOND)) % DAY + DAY;
}

float SecondsToNextDay() {
  constexpr int64_t AFTERWARDS = 2;
  return static_cast<float>((EndOfServerDay() - GameLobbyManager::ServerTime()) / SECOND + AFTERWARDS);
}

}  // namespace kx
