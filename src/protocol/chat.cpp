/*
 * Puts the chat server's messages, requests and answers alike, into the caller's table by type
 * alone; ids and fields stay in the header.
 */
#include "protocol/chat.hpp"

#include "net/registry.hpp"

namespace kx::chat::protocol {

void Register(ProtocolRows& rows) {
  rows.Add<ChatAuthReq>();
  rows.Add<ChatAuthRes>();
  rows.Add<UpdateInfo>();
  rows.Add<SendMessage>();
  rows.Add<SendMessageRes>();
  rows.Add<SynPublicMsgReq>();
  rows.Add<SynPublicMsgRep>();
  rows.Add<SynPrivateMsgReq>();
  rows.Add<SynPrivateMsgRep>();
  rows.Add<GetChannalMsgReq>();
  rows.Add<GetChannalMsgRep>();
  rows.Add<SendMessageToMany>();
  // The ids step from 12 to 14 here; no message in the header has 13.
  rows.Add<SynRedPointReq>();
  rows.Add<SynRedPointRep>();
  rows.Add<NotifyPrivateMsg>();
  rows.Add<NotifyServerUpdateRoleInfoReq>();
  rows.Add<NotifyServerUpdateRoleInfoRep>();
}

}  // namespace kx::chat::protocol
