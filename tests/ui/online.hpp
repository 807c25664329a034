#pragma once

#include "tests/server/player.hpp"
#include "tests/ui/fixture.hpp"

namespace kx {

/// Panels of a player who is signed in to the lobby of a practice server of his own. Others join him without a client:
/// `server::Player other{server}`.
struct OnlineTest : PanelTest {
  OnlineTest();
  ~OnlineTest() override;

  /// Lets frames pass until the waiting mask is gone.
  void WaitForAnswers(Caller caller = Caller::current());

  server::PracticeServer server;
  server::Player player{server};
};

}  // namespace kx
