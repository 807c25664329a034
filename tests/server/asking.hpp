#pragma once

#include "protocol/result.hpp"
#include "tests/server/player.hpp"

namespace server {

/// For tests in which several players ask the lobby, each in his own session.
struct AskingTest : testing::Test {
  template <class Request, class Reply>
  static typename Reply::Data As(Player& player, typename Request::Data ask = {}) {
    ask.sessionId = player.role.sessionId;
    return player.Ask<Request, Reply>(ask);
  }
  template <class Request, class Reply = LobbyRequestRes>
  static int32_t Result(Player& player, const typename Request::Data& ask = {}) {
    const auto reply = As<Request, Reply>(player, ask);
    return *kx::ResultIn(reply);
  }
};

}  // namespace server
