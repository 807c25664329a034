/*
 * Listens for the lobby's technology tree and passes each reply on as onTechPointState(false). In
 * a teaching battle no listener is added, so the event isn't raised.
 */
#include "tech/tree/TechnologyTreeManager.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "protocol/lobby/gang.hpp"

namespace kx {

COMPONENT(TechnologyTreeManager) {}

void TechnologyTreeManager::Start() {
  using lobby::protocol::gang::LobbyTechInfoTreeRep;
  if (GameLobbyManager::IsTeachBattle) return;
  SocketWorker::AddProtListener<LobbyTechInfoTreeRep>(this, &Self::OnGangTechTreeRep<LobbyTechInfoTreeRep::Data>);
}

}  // namespace kx
