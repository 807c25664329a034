/*
 * Works out the kind of card sale from a reply's reminders, and enters the shared lobby messages
 * into the protocol rows.
 */
#include "protocol/lobby/common.hpp"

#include "net/registry.hpp"

namespace kx::lobby::protocol::common {

// A map with just one of the two keys gives 0, even if that key is on.
int32_t LobbySynPoolRep::Data::SaleType() const {
  // The lobby always tells of both kinds of cards.
  if (!remindMap.Contains(RemindKey::TechSale) || !remindMap.Contains(RemindKey::PolicySale)) return 0;
  // The kinds add up as bits: policy alone gives 1, technology alone 2, both 3.
  return (RemindKey::IsOn(remindMap, RemindKey::PolicySale) ? 1 : 0) +
         (RemindKey::IsOn(remindMap, RemindKey::TechSale) ? 2 : 0);
}

void Register(ProtocolRows& rows) {
  rows.Add<LobbyRequestRes>();
  rows.Add<LobbySynPoolReq>();
  rows.Add<LobbySynPoolRep>();
  rows.Add<LobbyHttpRequest>();
}

}  // namespace kx::lobby::protocol::common
