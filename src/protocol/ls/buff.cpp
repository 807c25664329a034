/*
 * Adds the buff messages to the caller's rows, four for roles, then four for alliances.
 */
#include "protocol/ls/buff.hpp"

#include "net/registry.hpp"

namespace kx::ls::protocol::buff {

void Register(ProtocolRows& rows) {
  rows.Add<RoleBuffListReq>();
  rows.Add<RoleBuffList>();
  rows.Add<RoleBuffActive>();
  // Carries just the buff's id, not a PNBuff.
  rows.Add<RoleBuffFadeOut>();
  rows.Add<GangBuffListReq>();
  rows.Add<GangBuffList>();
  rows.Add<GangBuffActive>();
  rows.Add<GangBuffFadeOut>();
}

}  // namespace kx::ls::protocol::buff
