/*
 * Enters the requests and replies about friends, mail and alliance members in the protocol rows;
 * nested beans such as LobbyMail have no PROTOCOL_TYPE and get no row.
 */
#include "protocol/lobby/social.hpp"

#include "net/registry.hpp"

namespace kx::lobby::protocol::social {

void Register(ProtocolRows& rows) {
  rows.Add<LobbyFriendListReq>();
  rows.Add<LobbyFriendListRes>();
  rows.Add<LobbyAddFriendReq>();
  rows.Add<LobbyAddBlackReq>();
  rows.Add<LobbyRemoveFriendReq>();
  // The add, black list and remove requests have no reply type of their own; its flag tells which
  // change took place.
  rows.Add<LobbyFriendRes>();
  rows.Add<LobbyMailListReq>();
  rows.Add<LobbyMailListRes>();
  rows.Add<LobbyReadMailReq>();
  rows.Add<LobbyReadMailRes>();
  rows.Add<LobbySendPersionalMailReq>();
  rows.Add<LobbySendPersionalMailRes>();
  rows.Add<LobbySendGangMailReq>();
  rows.Add<LobbySendGangMailRes>();
  rows.Add<LobbyTakeAppendixReq>();
  rows.Add<LobbyTakeAppendixRes>();
  rows.Add<LobbyRemoveMailReq>();
  rows.Add<LobbyRemoveMailRes>();
  rows.Add<LobbyGangMemberListReq>();
  rows.Add<LobbyGangMemberListRes>();
  rows.Add<LobbyAddFriendByPushReq>();
  rows.Add<LobbyHandleAddFriendReq>();
}

}  // namespace kx::lobby::protocol::social
