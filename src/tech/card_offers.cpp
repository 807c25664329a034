/*
 * Measures offers against the server's clock, in milliseconds.
 */
#include "tech/card_offers.hpp"

#include "app/session/GameLobbyManager.hpp"

namespace kx {

bool CardOffer::GetIsFinished() const { return _endTime < GameLobbyManager::ServerTime(); }

int64_t CardOffer::GetLeftTime() const { return SecondsUntil(_endTime); }

int64_t SecondsUntil(int64_t serverTime) {
  // Rounds down: 1999 left gives 1, 999 gives 0.
  return std::max<int64_t>(0, serverTime - GameLobbyManager::ServerTime()) / 1000;
}

}  // namespace kx
