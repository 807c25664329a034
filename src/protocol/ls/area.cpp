/*
 * Enters the area messages in the protocol rows by rising number, 1000 to 1007; no type has 1005.
 */
#include "protocol/ls/area.hpp"

#include "net/registry.hpp"

namespace kx::ls::protocol::area {

void Register(ProtocolRows& rows) {
  rows.Add<AreaCheckReq>();
  rows.Add<AreaCheckRep>();
  rows.Add<AreaJoinReq>();
  rows.Add<AreaJoinRep>();
  rows.Add<NotifyURKicked>();
  rows.Add<AreaCheckAndJoinReq>();
  rows.Add<AreaCheckAndJoinRep>();
}

}  // namespace kx::ls::protocol::area
