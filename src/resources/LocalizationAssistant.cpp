/*
 * Tells the lobby the player's language after the first sign-in, and asks it where the texts of
 * the battlefields are. A reply is cut down to the battlefields in the loaded tables and then
 * handed to Localization, which keeps the list. A reply that names a battlefield therefore needs
 * the tables, since ConfigSets throws without them.
 */
#include "resources/LocalizationAssistant.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "config/battlefield.hpp"
#include "protocol/lobby/login.hpp"
#include "protocol/lobby/role.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {

using namespace lobby::protocol::login;
using lobby::protocol::role::LobbySaveLanguageReq;

COMPONENT(LocalizationAssistant) {}

void LocalizationAssistant::OnLoginOk() {
  const auto self = Instance();
  // Raised before the request goes out and not lowered here, so a language chosen later isn't sent
  // by this way.
  if (std::exchange(self->_hasSynLanguageOnLoginOk, true)) return;
  SocketWorker::Send<LobbySaveLanguageReq>({.roleId = GameLobbyManager::EnterBattleData.roleId,
                                            .sessionId = GameLobbyManager::SessionId,
                                            .language = std::string(NameOf(Localization::CurLanguage()))});
}

Task LocalizationAssistant::LoadAllMapVersions() {
  const auto take = [](const SharedRecord& reply, const std::string& error) {
    // Written on success too, which clears the error of an earlier try. After a failure the
    // addresses known so far stay.
    Instance()->_errLoadAllMap = error;
    if (error.empty()) SetAllMapVersion(reply);
  };
  return SocketWorker::SendWWWProtocol(AllMapVersionReq::Data(), AllMapVersionReq::PROTOCOL_TYPE, NetChannelType::Lobby,
                                       take);
}

void LocalizationAssistant::SetAllMapVersion(const AllMapVersionRep::Data& reply) {
  Map<int32_t, MapUrl> known;
  for (const auto& [id, url] : reply.versions) {
    // The server may have battlefields that this client's tables lack.
    if (ResourceLoader::ConfigSets()._configBattles.battlefieldMap.Contains(id)) known.Add(id, url);
  }
  // Replaces the whole list: a battlefield that the reply leaves out is forgotten.
  Localization::SetAllMapVersion(known);
}

}  // namespace kx
