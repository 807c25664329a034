/*
 * Enters the push messages, ids 1601 to 1609, into the caller's table: three requests with their
 * replies, then three requests that have none here.
 */
#include "protocol/lobby/push.hpp"

#include "net/registry.hpp"

namespace kx::lobby::protocol::push {

void Register(ProtocolRows& rows) {
  rows.Add<LobbyPushInfoReq>();
  rows.Add<LobbyPushInfoRep>();
  rows.Add<LobbyPushSettingsReq>();
  rows.Add<LobbyPushSettingsRep>();
  rows.Add<LobbyNewPushInfoReq>();
  rows.Add<LobbyNewPushInfoRep>();
  rows.Add<LobbyPushReplyReq>();
  rows.Add<LobbyPushSettingChangeReq>();
  rows.Add<DeviceIsReceiveOfflinePush>();
}

}  // namespace kx::lobby::protocol::push
