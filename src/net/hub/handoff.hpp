#pragma once

#include <cstdint>
#include <mutex>
#include <string>
#include <vector>

#include "base/arrival.hpp"

namespace kxio {

enum class NetChannelType : int32_t {
  Battle,  ///< the battle server's socket
  Chat,    ///< HTTP, as the next three
  Lobby,
  LobbySync,     ///< the lobby's regular poll
  Battle2Lobby,  ///< a second way to the lobby
  Lobby2Battle   ///< a short connection to a battle that the role is not looking at
};
const char* NameOf(NetChannelType channel);

enum class SocketStateType : int32_t { Connect, Send, Recive, Lost };

/// What happened on a channel.
struct SocketState {
  SocketStateType type;
  NetChannelType channel;
  uint32_t connection = 0;  ///< which of the channel's sockets, counted from 1; 0 for HTTP
  int32_t pid = 0;          ///< the message's id
  std::vector<uint8_t> data = {};
  uint32_t request = 0;  ///< which HTTP request it answers, counted from 1; 0 for sockets
  base::Arrival arrival = {};
};

/// What went wrong on a channel.
struct NetErrorResult {
  std::string message;
  NetChannelType channel;
  int32_t code = -1;     ///< a socket error in the Windows numbering, or -1
  int32_t pid = 0;       ///< the message that it hit, or 0
  uint32_t request = 0;  ///< which HTTP request gets no answer, counted from 1; 0 for sockets
  base::Arrival arrival = {};
};

/// Where the threads of the network leave what the main thread is to handle. It outlives both sides.
class HandOff {
 public:
  void SyncResult(SocketState state);
  void SyncError(NetErrorResult error);

  struct Lists {
    std::vector<SocketState> results;
    std::vector<NetErrorResult> errors;
  };
  /// All that counts by now, in the order in which it came.
  Lists Take();

 private:
  std::mutex _lock;
  Lists _lists;
};

}  // namespace kxio
