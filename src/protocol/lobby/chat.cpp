/*
 * Enters the lobby's chat messages into the protocol rows that the caller hands in, each request
 * followed by its reply.
 */
#include "protocol/lobby/chat.hpp"

#include "net/registry.hpp"

namespace kx::lobby::protocol::chat {

// The rows follow the ids, from Id(20, 901) to Id(20, 924): a request has the odd number, its
// reply the next even one. LobbyMessage has no PROTOCOL_TYPE and travels inside
// LobbySynGangChatMsgRep, so it gets no row.
void Register(ProtocolRows& rows) {
  rows.Add<LobbySynGangChatMsgReq>();
  rows.Add<LobbySynGangChatMsgRep>();
  rows.Add<LobbyChatGangReq>();
  rows.Add<LobbyChatGangRep>();
  rows.Add<LobbyGetRoleBaseInfoByNameReq>();
  rows.Add<LobbyGetRoleBaseInfoByNameRep>();
  rows.Add<LobbyGetRoleGangChatUrlReq>();
  rows.Add<LobbyGetRoleGangChatUrlRep>();
  rows.Add<LobbyReduceMyHornReq>();
  rows.Add<LobbyReduceMyHornRep>();
  rows.Add<LobbySendBirdAfterPrivateChatReq>();
  rows.Add<LobbySendBirdAfterPrivateChatRep>();
  rows.Add<LobbySendBirdCreateSmallGroupReq>();
  rows.Add<LobbySendBirdCreateSmallGroupRep>();
  rows.Add<LobbySendBirdKickMemberReq>();
  rows.Add<LobbySendBirdKickMemberRep>();
  rows.Add<LobbySendBirdSearchRoleReq>();
  rows.Add<LobbySendBirdSearchRoleRep>();
  rows.Add<LobbySendBirdUpadateNameReq>();
  rows.Add<LobbySendBirdUpadateNameRep>();
  rows.Add<LobbySendBirdInviteRoleToGroupReq>();
  rows.Add<LobbySendBirdInviteRoleToGroupRep>();
  rows.Add<LobbySendBirdHandleInviteReq>();
  rows.Add<LobbySendBirdHandleInviteRep>();
}

}  // namespace kx::lobby::protocol::chat
