#pragma once

#include <functional>
#include <optional>

#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "protocol/lobby/social.hpp"
#include "resources/Localization.hpp"
#include "server/codes.hpp"
#include "server/world.hpp"
#include "tests/battlefield/battle.hpp"
#include "tests/server/player.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"

namespace kx {

/// The whole client in the lobby, and a second player named Monty, who plays without a client.
struct SocialTest : BattleTest {
  void SetUp() override;

  static std::string MyName() { return GameLobbyManager::RoleData.roleName.Stored(); }
  /// Monty asks the lobby.
  template <class Request, class Reply>
  typename Reply::Data MontyAsks(typename Request::Data ask) {
    ask.sessionId = monty->role.sessionId;
    return monty->Ask<Request, Reply>(ask);
  }

  /// The first active object of that name in the topmost popup, or else on the screen.
  static Ref<Object> Named(const std::string& name);
  /// Until the lobby has been asked for news, and what it said has had its effects.
  void WaitForNews();

  /// Asks the lobby. The answer tells how things are now, but comes after those to the next questions. Gives its
  /// number.
  template <class Request>
  uint32_t AskSlowly(const std::string& name) {
    typename Request::Data ask;
    SignRequest(ask);
    return Delay(name, [ask] { return SocketWorker::Send<Request>(ask); });
  }
  /// Until it has come and had its effects.
  bool WaitForAnswerTo(uint32_t question);

  std::optional<server::Player> monty;

 private:
  uint32_t Delay(const std::string& name, const std::function<uint32_t()>& ask);
};

}  // namespace kx
