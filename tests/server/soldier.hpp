/*
 * Connects a test to a battle and speaks the client's protocol there. The connection's callbacks
 * put each frame, and the end of the connection, into a shared inbox; the test takes them out in
 * order with `Await`, which decodes the wanted kind and drops the rest. `Enter` must come before
 * other requests, since it carries the greeting and the login. Waiting goes through `OneTime`, so
 * a test needs its time before it uses a soldier.
 */
#pragma once

#include <deque>
#include <memory>
#include <mutex>
#include <optional>

#include "net/hub/connection.hpp"
#include "protocol/client.hpp"
#include "protocol/client/common.hpp"
#include "protocol/gate.hpp"
#include "protocol/ls/area.hpp"
#include "protocol/ls/battlefield.hpp"
#include "protocol/ls/common.hpp"
#include "protocol/ls/login.hpp"
#include "protocol/ls/role.hpp"
#include "tests/server/player.hpp"

namespace server {

using namespace kx::client::protocol;
using namespace kx::client::protocol::common;
using namespace kx::gate::protocol::gate;
using namespace kx::ls::protocol::area;
using namespace kx::ls::protocol::login;
using namespace kx::ls::protocol::role;
using kx::ls::protocol::battlefield::NotifyBattlefieldClose;
using kx::ls::protocol::common::RequestRes;
using kx::protocol::common::MapObjId;
using kx::protocol::common::MapObjState;
using kx::protocol::common::Vector2D;

/// A player's connection to a battle.
class Soldier {
 public:
  // Both callbacks hold their own share of the inbox instead of `this`, so they stay valid however
  // long the connection keeps them. Trouble is queued like a frame, so what came before it is
  // still read first.
  explicit Soldier(const LobbyBattlecopyBean& copy)
      : _connection(copy.ip.Stored() + ":" + copy.port.Stored(),
                    {.onFrame = [inbox = _inbox](kxio::Frame frame) { inbox->Keep(std::move(frame)); },
                     .onTrouble =
                         [inbox = _inbox](auto...) {
                           inbox->Keep({END, {}});
                         }}) {}

  template <class Message>
  void Send(const typename Message::Data& data) {
    _connection.Send({Message::PROTOCOL_TYPE, kxio::Encode(data).GetBytes()});
  }

  /// The next message of this kind for which `test` holds. Others are passed over. Without one in time it throws.
  template <class Message, class Test>
  typename Message::Data Await(Test test) {
    // Each frame is taken out for good, also those that don't fit, so messages have to be awaited
    // in the order in which they come. The time limit holds for each frame and not for the whole
    // wait.
    while (true) {
      const kxio::Frame frame = _inbox->Next();
      if (frame.id == END) throw std::runtime_error("the connection ended");
      if (frame.id != Message::PROTOCOL_TYPE) continue;
      auto data = kxio::Decode<typename Message::Data>(frame.body);
      if (test(data)) return data;
    }
  }
  template <class Message>
  typename Message::Data Await() {
    return Await<Message>([](const auto&) { return true; });
  }
  /// Whether the server ends the connection.
  bool IsSentAway() {
    while (_inbox->Next().id != END) continue;
    // There is no false: if the connection stays open and silent, `Next` throws, and the test
    // fails by that. All frames before the end are thrown away.
    return true;
  }

  /// The road from the gate to the map, all of it in view.
  MoveToEnter::Data Enter(const Player& player, const LobbyBattlecopyBean& copy) {
    // The server speaks first, and the role's info comes before the reply to the entry; awaiting
    // them the other way round would drop the info.
    Await<Challenge>();
    Send<EnterBattleFromLobbyReq>({.roleId = player.roleId, .id = copy.id, .battleId = copy.battleId});
    info = Await<SynRoleInfo>();
    Await<EnterBattleFromLobbyRep>();
    // Somebody without territories has to join an area first. Who returns to a battle already has
    // some and skips this.
    if (!info.haveTers) {
      Send<kx::ls::protocol::area::AreaCheckAndJoinReq>({});
      info = Await<SynRoleInfo>([](const auto& told) { return told.haveTers; });  // a pay day may come between
    }
    return Look({0, 0}, {1e6, 1e6});
  }
  MoveToEnter::Data Look(Vector2D from, Vector2D size) {
    Send<EnterWorld>({{.bottomLeft = from, .viewSize = size}});
    return Await<MoveToEnter>();
  }

  SynRoleInfo::Data info;

 private:
  // Shares the field with the protocol ids, so it must be a number that no message uses.
  static constexpr int32_t END = -1;

  /// The connection may still fill it when the soldier is gone.
  class Inbox {
   public:
    void Keep(kxio::Frame frame) {
      std::lock_guard hold(_lock);
      _frames.push_back(std::move(frame));
    }
    kxio::Frame Next() {
      // Locks only for the look itself. If the lock were held during the wait, `Keep` could never
      // add the frame that is waited for. Letting go between the look and the taking is fine while
      // only one thread takes frames.
      const auto hasCome = [this] {
        std::lock_guard hold(_lock);
        return !_frames.empty();
      };
      if (!OneTime::PassUntil(hasCome, 10)) throw std::runtime_error("nothing came");
      std::lock_guard hold(_lock);
      kxio::Frame frame = std::move(_frames.front());
      _frames.pop_front();
      return frame;
    }

   private:
    std::mutex _lock;
    std::deque<kxio::Frame> _frames;
  };

  // Must be declared before the connection, whose initializer copies it into the callbacks.
  const std::shared_ptr<Inbox> _inbox = std::make_shared<Inbox>();
  kxio::Connection _connection;
};

}  // namespace server
