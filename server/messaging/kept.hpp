#pragma once

#include "protocol/messaging.hpp"

/// What the messaging service remembers. All of it is bounded, and the oldest goes first.
namespace server::messaging {

using namespace kx::protocol::messaging;

/// A role's state.
struct User {
  Profile profile;
  kxio::Map<int64_t, List<Message>> conversations;  ///< by the other user; the latest one last
  List<Message> waiting;                            ///< came while he was away
  List<Ban> bans;
};

/// The world's state.
struct Rooms {
  kxio::Map<int64_t, List<Message>> histories;  ///< of the rooms that keep one
};

}  // namespace server::messaging
