/*
 * Builds the client's full list of hub messages by calling the Register function of each protocol
 * area in turn. The areas know their own message types, and this code knows only the areas. All of
 * them write through one ProtocolRows object into the caller's vector. A message added to an area
 * that is already called here needs no change in this place, while a new area needs both its
 * include and its call.
 */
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
#include "protocol/ls/area.hpp"
#include "protocol/ls/army.hpp"
#include "protocol/ls/army/supplyArmy.hpp"
#include "protocol/ls/battlearrange.hpp"
#include "protocol/ls/battlefield.hpp"
#include "protocol/ls/bubble.hpp"
#include "protocol/ls/buff.hpp"
#include "protocol/ls/build.hpp"
#include "protocol/ls/chat.hpp"
#include "protocol/ls/common.hpp"
#include "protocol/ls/eventList.hpp"
#include "protocol/ls/gametest.hpp"
#include "protocol/ls/gang.hpp"
#include "protocol/ls/globallist.hpp"
#include "protocol/ls/login.hpp"
#include "protocol/ls/market.hpp"
#include "protocol/ls/mission.hpp"
#include "protocol/ls/officer.hpp"
#include "protocol/ls/policy.hpp"
#include "protocol/ls/prizepool.hpp"
#include "protocol/ls/quick.hpp"
#include "protocol/ls/relation.hpp"
#include "protocol/ls/role.hpp"
#include "protocol/ls/situation.hpp"
#include "protocol/ls/supply.hpp"
#include "protocol/ls/view.hpp"

namespace kxio {

void ProtocolConfig::LoadPrococols(std::vector<ProtocolItem>& list) {
  // Wraps the caller's vector, and every call below gets this same object by reference. The
  // function returns nothing, so the rows reach the caller only through list.
  ProtocolRows rows(list);
  // The shared areas come first: common records, gate, authentication, client and chat. Each
  // Register adds its types one by one, so the order of these calls is also the order in which the
  // areas are entered.
  kx::protocol::common::Register(rows);
  kx::gate::protocol::gate::Register(rows);
  kx::protocol::auth::Register(rows);
  kx::client::protocol::Register(rows);
  kx::client::protocol::common::Register(rows);
  kx::chat::protocol::Register(rows);

  // Areas under kx::ls. The three whose messages are defined in situation, supply and view build
  // their PROTOCOL_TYPE with 11 as the first argument of Id, for example Id(11, 5301) for
  // SituationDiagramReq, so within that group the second number has to tell the messages apart.
  kx::ls::protocol::area::Register(rows);
  kx::ls::protocol::army::Register(rows);
  // A namespace nested in army has a Register of its own and is called separately.
  kx::ls::protocol::army::supplyArmy::Register(rows);
  kx::ls::protocol::battlearrange::Register(rows);
  kx::ls::protocol::battlefield::Register(rows);
  kx::ls::protocol::bubble::Register(rows);
  kx::ls::protocol::buff::Register(rows);
  kx::ls::protocol::build::Register(rows);
  kx::ls::protocol::chat::Register(rows);
  kx::ls::protocol::common::Register(rows);
  kx::ls::protocol::eventList::Register(rows);
  kx::ls::protocol::gametest::Register(rows);
  kx::ls::protocol::gang::Register(rows);
  kx::ls::protocol::globallist::Register(rows);
  kx::ls::protocol::login::Register(rows);
  kx::ls::protocol::market::Register(rows);
  kx::ls::protocol::mission::Register(rows);
  kx::ls::protocol::officer::Register(rows);
  kx::ls::protocol::policy::Register(rows);
  kx::ls::protocol::prizepool::Register(rows);
  kx::ls::protocol::quick::Register(rows);
  kx::ls::protocol::relation::Register(rows);
  kx::ls::protocol::role::Register(rows);
  kx::ls::protocol::situation::Register(rows);
  kx::ls::protocol::supply::Register(rows);
  kx::ls::protocol::view::Register(rows);

  // Areas under kx::lobby. Nine of their names, such as chat, gang and role, also occur under
  // kx::ls, but they are different namespaces with different functions. The full qualification
  // picks the right one, so keep it when adding or moving a line; leaving out either twin would
  // leave its Register uncalled here.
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
