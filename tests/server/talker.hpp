#pragma once

#include <mutex>

#include "net/hub/connection.hpp"
#include "protocol/common.hpp"
#include "protocol/messaging.hpp"
#include "server/world.hpp"
#include "tests/server/player.hpp"

namespace server {

/// A player without a client who is on the messaging service, too.
class Talker : public Player {
 public:
  using Bean = kx::protocol::common::RecvMessageBean;

  /// Signs in to the lobby under that name. `Connect` is left to the test.
  Talker(PracticeServer& server, const std::string& name) : Player(server), _server(server) {
    SignIn("device@" + name);
    server.Visit([&](World& world) { world.GetRole(roleId).name = name; });
  }

  /// The service's result. Without arguments he says who he is.
  int32_t Connect() { return Connect(roleId, role.sessionId.Stored()); }
  int32_t Connect(int64_t userId, const std::string& token) {
    const std::vector<std::string> appId = base::Split(role.addressChatServer.Stored(), "@");
    _heard = std::make_shared<Heard>();
    _connection = std::make_unique<kxio::Connection>(
        appId[0], kxio::Connection::Events{.onFrame = [heard = _heard](kxio::Frame frame) {
          std::lock_guard hold(heard->lock);
          heard->frames.push_back(std::move(frame));
        }});
    Send(kx::protocol::messaging::SignIn{.secret = appId[1], .userId = userId, .token = token});
    return Next<kx::protocol::messaging::SignedIn>().code;
  }

  template <class Record>
  void Send(const Record& record) {
    _connection->Send({Record::ID, kxio::Encode(record).GetBytes()});
  }
  /// Waits for the next one of this kind. Throws when none comes.
  template <class Record>
  Record Next() {
    std::optional<Record> record;
    const auto hasCome = [&] { return (record = Take<Record>()).has_value(); };
    if (!OneTime::PassUntil(hasCome, 15)) throw std::runtime_error("the messaging service is silent");
    return *record;
  }
  template <class Record>
  std::optional<Record> Take() {
    std::lock_guard hold(_heard->lock);
    const auto found = std::ranges::find(_heard->frames, Record::ID, &kxio::Frame::id);
    if (found == _heard->frames.end()) return {};
    const auto record = kxio::Decode<Record>(found->body);
    _heard->frames.erase(found);
    return record;
  }

  int32_t Join(int64_t room) {
    Send(kx::protocol::messaging::Join{room});
    Send(kx::protocol::messaging::KeepHistory{room});
    return Next<kx::protocol::messaging::Joined>().code;
  }

  /// A text as his client would fill it in.
  Bean Text(const std::string& text, int32_t msgType = 1) {
    _server.Visit([&](World& world) { _lastTime = std::max(_lastTime + 1, world.clock.Now()); });
    return {.fromRoleId = roleId,
            .message = text,
            .fromHead = "role_icon_3",
            .createTime = _lastTime,
            .msgType = msgType,
            .pos = {-1, -1}};
  }
  /// To a room or a role. Gives the service's result.
  int32_t Post(int64_t to, const Bean& bean) {
    namespace messaging = kx::protocol::messaging;
    const bool isRoom = to == messaging::WORLD_ROOM || messaging::IsAmong(messaging::BATTLE_ROOMS, to) ||
                        messaging::IsAmong(messaging::LOBBY_ROOMS, to) ||
                        messaging::IsAmong(messaging::GROUP_ROOMS, to);
    Send(messaging::Post{1, isRoom ? messaging::ChatType::Room : messaging::ChatType::Private, to, kxio::Encode(bean)});
    return Next<messaging::PostStatus>().code;
  }
  int32_t Say(int64_t to, const std::string& text) { return Post(to, Text(text)); }
  /// The next message for him.
  Bean Hear() { return kxio::Decode<Bean>(Next<kx::protocol::messaging::Delivery>().message.content.Used()); }

 private:
  struct Heard {
    std::mutex lock;
    std::vector<kxio::Frame> frames;
  };

  PracticeServer& _server;
  std::shared_ptr<Heard> _heard;
  std::unique_ptr<kxio::Connection> _connection;
  int64_t _lastTime = 0;
};

}  // namespace server
