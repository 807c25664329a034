/*
 * Registers the request and the reply about bought places in the execute queues.
 */
#include "protocol/ls/eventList.hpp"

#include "net/registry.hpp"

namespace kx::ls::protocol::eventList {

void Register(ProtocolRows& rows) {
  rows.Add<LogicSycBuyArmyEventReq>();
  rows.Add<LogicSycBuyArmyEventRep>();
}

}  // namespace kx::ls::protocol::eventList
