/*
 * Puts the messages about territories and the course of a battle into the caller's protocol table,
 * one row for each type.
 */
#include "protocol/ls/situation.hpp"

#include "net/registry.hpp"

namespace kx::ls::protocol::situation {

void Register(ProtocolRows& rows) {
  rows.Add<SituationDiagramReq>();
  rows.Add<SituationDiagramRes>();
  rows.Add<CityBelongInfoReq>();
  rows.Add<CityBelongInfoRes>();
  rows.Add<BattlefieldProgressReq>();
  rows.Add<BattlefieldProgressRes>();
  rows.Add<BattlefieldInfoReq>();
  rows.Add<BattlefieldInfoRes>();
}

}  // namespace kx::ls::protocol::situation
