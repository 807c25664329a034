/*
 * Turns a link from outside into a question to the player and, if he agrees, into a token sent
 * back by another link. A link sets a flag; the question follows at once in the lobby or in a
 * battle's world, and otherwise when the lobby is next entered, as Wake subscribes to that event.
 */
#include "account/DeepLinkManager.hpp"

#include "app/scenes/Game.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "engine/device/device.hpp"
#include "resources/Localization.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"

namespace kx {

using lobby::protocol::accountBind::LobbyCommunityAppBindGameRep;
using lobby::protocol::accountBind::LobbyCommunityAppBindGameReq;

COMPONENT(DeepLinkManager) { Bind<&Self::_DeepLinkCallback>(type); }

void DeepLinkManager::Wake() { GameLobbyManager::OnEnterLobby.Add(this, &DeepLinkManager::AskPlayer); }

void DeepLinkManager::_DeepLinkCallback(const std::string& url) {
  if (url.empty()) return;
  _isAsked = true;
  const auto battle = Game::Instance();
  if (GameLobbyManager::IsOpen() || (battle && battle->IsEnterWorld)) AskPlayer();
}

/// Any program can open a link, so the player has a say.
void DeepLinkManager::AskPlayer() {
  // Clearing the flag here makes one link ask once: entering the lobby again after a refusal asks
  // nothing.
  if (!std::exchange(_isAsked, false)) return;
  const auto allow = [this] {
    Request<LobbyCommunityAppBindGameReq, LobbyCommunityAppBindGameRep>(this, {}).Then(&Self::ResponseAppAuth);
  };
  UIManager::Confirm({.title = Localization::Get("NOTE"),
                      .text = Localization::Get("COMPANION_APP_ASKS"),
                      .buttons = {Localization::Get("OK"), Localization::Get("CANCEL")}},
                     {this, allow});
}

void DeepLinkManager::ResponseAppAuth(const Token& token) {
  World::Current().Service<Device>().browser(fmt::format("com.quorvantis.parlane://api?token={}&roleId={}&userId={}",
                                                         token.token.Stored(), token.roleId, token.userId));
}

}  // namespace kx
