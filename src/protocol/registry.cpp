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
#include "protocol/lobby/chat.hpp"
#include "protocol/lobby/cluster.hpp"
#include "protocol/lobby/common.hpp"
#include "protocol/lobby/drill.hpp"
#include "protocol/lobby/gametest.hpp"
#include "protocol/lobby/gang.hpp"
#include "protocol/lobby/log.hpp"
#include "protocol/lobby/login.hpp"
#include "protocol/lobby/mission.hpp"
#include "protocol/lobby/officer.hpp"
#include "protocol/lobby/pay.hpp"
#include "protocol/lobby/policy.hpp"
#include "protocol/lobby/push.hpp"
#include "protocol/lobby/ranklist.hpp"
#include "protocol/lobby/role.hpp"
#include "protocol/lobby/shop.hpp"
#include "protocol/lobby/social.hpp"
#include "protocol/lobby/tournament.hpp"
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
  kx::lobby::protocol::chat::Register(rows);
  kx::lobby::protocol::cluster::Register(rows);
  kx::lobby::protocol::common::Register(rows);
  kx::lobby::protocol::drill::Register(rows);
  kx::lobby::protocol::gametest::Register(rows);
  kx::lobby::protocol::gang::Register(rows);
  kx::lobby::protocol::log::Register(rows);
  kx::lobby::protocol::login::Register(rows);
  kx::lobby::protocol::mission::Register(rows);
  kx::lobby::protocol::officer::Register(rows);
  kx::lobby::protocol::pay::Register(rows);
  kx::lobby::protocol::policy::Register(rows);
  kx::lobby::protocol::push::Register(rows);
  kx::lobby::protocol::ranklist::Register(rows);
  kx::lobby::protocol::role::Register(rows);
  kx::lobby::protocol::shop::Register(rows);
  kx::lobby::protocol::social::Register(rows);
  kx::lobby::protocol::tournament::Register(rows);
}

}  // namespace kxio
