#pragma once

#include <functional>

#include "net/hub/frame.hpp"
#include "net/record.hpp"

namespace server {

class Commander;
class World;

/// A connection to a battle server, as it looks from the server.
struct Link {
  World& world;
  std::function<void(kxio::Frame frame)> send;
  Commander* commander = nullptr;  ///< who plays here, once he is known
  bool isOver = false;             ///< set it to end the connection

  template <class Message>
  void Send(const typename Message::Data& data) const {
    send({Message::PROTOCOL_TYPE, kxio::Encode(data).GetBytes()});
  }
};

}  // namespace server
