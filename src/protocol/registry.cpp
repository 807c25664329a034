#include "protocol/registry.hpp"

#include "net/registry.hpp"
#include "protocol/auth.hpp"
#include "protocol/chat.hpp"
#include "protocol/client.hpp"
#include "protocol/client/common.hpp"
#include "protocol/common.hpp"
#include "protocol/gate.hpp"
#include "protocol/lobby/accountBind.hpp"
#include "protocol/lobby/battle.hpp"
#include "protocol/ls/battlearrange.hpp"
#include "protocol/ls/battlefield.hpp"
#include "protocol/ls/common.hpp"
#include "protocol/ls/gametest.hpp"
#include "protocol/ls/login.hpp"
#include "protocol/ls/mission.hpp"
#include "protocol/ls/officer.hpp"
#include "protocol/ls/policy.hpp"
#include "protocol/ls/role.hpp"

namespace kxio {

void ProtocolConfig::LoadPrococols(std::vector<ProtocolItem>& list) {
  ProtocolRows rows(list);
  kx::protocol::common::Register(rows);
  kx::gate::protocol::gate::Register(rows);
  kx::protocol::auth::Register(rows);
  kx::client::protocol::Register(rows);
  kx::client::protocol::common::Register(rows);
  kx::chat::protocol::Register(rows);

  kx::ls::protocol::battlearrange::Register(rows);
  kx::ls::protocol::battlefield::Register(rows);
  kx::ls::protocol::common::Register(rows);
  kx::ls::protocol::gametest::Register(rows);
  kx::ls::protocol::login::Register(rows);
  kx::ls::protocol::mission::Register(rows);
  kx::ls::protocol::officer::Register(rows);
  kx::ls::protocol::policy::Register(rows);
  kx::ls::protocol::role::Register(rows);

  kx::lobby::protocol::accountBind::Register(rows);
  kx::lobby::protocol::battle::Register(rows);
}

}  // namespace kxio
