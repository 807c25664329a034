/*
 * Reads and sets the diamonds or gold that the client shows, and adds horns.
 */
#include "store/wallet.hpp"

#include <algorithm>

#include "app/GameUtils.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "protocol/lobby/pay.hpp"
#include "ui/Request.hpp"

namespace kx {

int32_t Currency::Balance() const { return _isDiamond ? GameUtils::GemNum() : GameUtils::MonyNum(); }

void Currency::SetBalance(int64_t balance) const {
  // Clamped before it is narrowed: -5 becomes 0, and too large a sum stops at the limit.
  const auto count = static_cast<int32_t>(std::clamp<int64_t>(balance, 0, INT32_MAX));
  (_isDiamond ? GameLobbyManager::RoleData.gem : GameLobbyManager::RoleData.money) = count;
  if (_isDiamond) return GameUtils::SetGemNum(count);
  // Where there is a `PlayerManager`, its main player holds the gold as well.
  if (const auto players = PlayerManager::Instance()) players->MainPlayer()._gold = count;
}

void GainHorns(int32_t count) {
  GameLobbyManager::hornCnt += count;
  Tell<lobby::protocol::pay::GetDailyBoonUIReq>({});
}

}  // namespace kx
