#include "app/kx.hpp"
#include "app/session/GameLobbyManager.hpp"

namespace kx {

/// Says that no money moves. That is only true of the practice server, whose pay centre is on this machine.
class PayNote : public Component {
  COMPONENT_CLASS(PayNote);

  void Wake() override {
    const std::string payServer = GameLobbyManager::RoleData.payServer;
    if (!payServer.empty() && !payServer.starts_with("127.0.0.1:")) GetObject().SetActive(false);
  }
};

COMPONENT(PayNote) {}

}  // namespace kx
