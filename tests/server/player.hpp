#pragma once

#include <gtest/gtest.h>

#include <stdexcept>
#include <string>

#include "base/text.hpp"
#include "net/hub/frame.hpp"
#include "protocol/auth.hpp"
#include "protocol/lobby/battle.hpp"
#include "protocol/lobby/common.hpp"
#include "protocol/lobby/login.hpp"
#include "protocol/lobby/role.hpp"
#include "server/practice_server.hpp"
#include "tests/driver/one_time.hpp"
#include "web/http.hpp"

namespace server {

using namespace kx::protocol::auth;
using namespace kx::lobby::protocol::battle;
using namespace kx::lobby::protocol::common;
using namespace kx::lobby::protocol::login;
using namespace kx::lobby::protocol::role;

/// Somebody who plays without a client: sends what a client would send.
class Player {
 public:
  explicit Player(const PracticeServer& server) { AskGateway(server); }

  /// What the gateway says, field by field.
  std::vector<std::string> AskGateway(const PracticeServer& server, const std::string& version = "1.0.a") {
    const std::string reply = Wait(_web.PostForm(server.GatewayUrl(), {{"id", "device"}, {"ver", version}}))->Bytes();
    const std::vector<std::string> fields = base::Split(reply, "|");
    if (fields.size() != 6) throw std::runtime_error("the gateway says " + reply);
    lobby = fields[1] + ":" + fields[2];
    return fields;
  }

  /// Sends a request to the lobby. Another reply than `Reply` throws.
  template <class Request, class Reply>
  typename Reply::Data Ask(const typename Request::Data& ask) {
    return AskAt<Request, Reply>(lobby, ask);
  }
  template <class Request, class Reply>
  typename Reply::Data AskAt(const std::string& address, const typename Request::Data& ask) {
    std::string bytes;
    kxio::AppendFrame(bytes, Request::PROTOCOL_TYPE, kxio::Encode(ask).Used());
    const auto reply = Wait(_web.Post("http://" + address + "/?roleid=1", bytes));
    if (!reply->Error().empty()) throw std::runtime_error(reply->Error());
    const kxio::Frame frame = kxio::ParseFrame(reply->Bytes());
    if (frame.id != Reply::PROTOCOL_TYPE) throw std::runtime_error("an unexpected reply");
    return kxio::Decode<typename Reply::Data>(frame.body);
  }

  /// The road from the device's id into the lobby, with a new role if need be.
  void SignIn(const std::string& wid) {
    account = Ask<AuthReq, AuthRep>({.wid = wid});
    roleId = Ask<LobbyGetRoleIdReq, LobbyGetRoleIdRep>({.userId = account.userId}).roleId;
    if (roleId <= 0) roleId = Ask<LobbyCreateRoleReq, LobbyCreateRoleRep>({.userId = account.userId}).roleId;
    role = Ask<LobbyLoginReq, LobbyLoginRep>({.roleId = roleId});
  }

  /// Queues for the battle that the login named; the copy that this led to.
  LobbyBattlecopyBean QueueForFirstBattle() {
    const auto queued = Ask<LobbySingleRoleIntoQueue, LobbyRequestRes>(
        {.sessionId = role.sessionId, .battlefieldPrototypeId = role.teachBattle.battleId});
    EXPECT_EQ(0, queued.ret);
    return Ask<RoleDoingBattlecopyListReq, RoleDoingBattlecopyListRep>({.sessionId = role.sessionId})
        .battlecopyList.First();
  }

  web::Client::Handle Wait(web::Client::Handle request) {
    OneTime::PassUntil([&] { return request->IsDone(); }, 60);
    return request;
  }

  std::string lobby;  ///< its address
  AuthRep::Data account;
  int64_t roleId = 0;
  LobbyLoginRep::Data role;

 private:
  web::Client _web;
};

}  // namespace server
