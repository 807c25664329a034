/*
 * Registers an empty handler for buff notices at start, so their arrival changes nothing here.
 */
#include "battlefield/hud/buffs/BattleBuffManager.hpp"

#include "app/session/SocketWorker.hpp"

namespace kx {

COMPONENT(BattleBuffManager) {}

void BattleBuffManager::Start() {
  SocketWorker::AddProtListener<client::protocol::NotifyBuffActive>(this, &Self::OnNotifyBuffActive);
}

}  // namespace kx
