#include "lobby/role/PanelCharacterInfo.hpp"

#include "protocol/lobby/role.hpp"
#include "ui/Request.hpp"

namespace kx {

COMPONENT(PanelCharacterInfo) {}

void PanelCharacterInfo::RequestRoleInfo() {
  Tell<lobby::protocol::role::LobbyRoleInfoReq>({.targetRoleId = _roleId, .targetRoleName = _roleName});
}

}  // namespace kx
