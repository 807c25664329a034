#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <utility>

#include "net/hub/frame.hpp"

namespace kxio {

/// Why something on the network failed.
struct NetError {
  std::string reason;
  int32_t code = -1;  ///< a socket error in the Windows numbering, or -1
};

// Socket errors that others know by their number.
constexpr int32_t CONNECTION_LOST = 10054;
constexpr int32_t NOT_CONNECTED = 10057;
constexpr int32_t CLOSED_BY_PEER = 10101;

/// Bytes that may wait for the other side to read, before another frame of any length: minutes of a busy battle.
constexpr size_t MOST_UNREAD = 8 << 20;

/// A TCP connection that carries frames. Its calls return at once; the work is done on the network thread, one for all
/// connections, and told there. What is told must not refer to things that may be gone by then.
class Connection {
 public:
  enum class Trouble {
    Address,  ///< no connection was tried: there is nothing behind this name
    Connect,
    Lost
  };

  /// What may be told. After `Close` only the fate of the frames is.
  struct Events {
    std::function<void()> onOpen = {};
    std::function<void(Frame frame)> onFrame = {};
    std::function<void(Frame frame)> onSent = {};
    /// This one did not get out.
    std::function<void(int32_t id, const NetError& error)> onUnsent = {};
    /// The connection is over, and nobody here closed it. The last of all.
    std::function<void(Trouble trouble, const NetError& error)> onTrouble = {};
  };

  struct Options {
    /// Time for each of the addresses that a name stands for.
    std::chrono::milliseconds connectTimeout{10'000};
    /// A server of the same network whose name may tell of a way to IPv4 addresses through IPv6.
    std::string neighbour = {};
  };

  /// Connects to "host:port". Frames that are sent meanwhile wait.
  Connection(const std::string& address, Events events, Options options);
  Connection(const std::string& address, Events events) : Connection(address, std::move(events), Options()) {}
  /// Closes it.
  ~Connection();
  Connection(const Connection&) = delete;

  /// False when the connection is over, and the frame lost. Frames go out whole, in this order. Where the other side
  /// has left more than MOST_UNREAD bytes waiting, the connection is lost.
  bool Send(Frame frame);
  /// Lets out what was sent before, then ends the connection.
  void Close();

  bool IsOpen() const;
  /// It ended by itself or could not be made.
  bool IsOver() const;

 private:
  friend class Listener;
  struct Core;

  explicit Connection(std::shared_ptr<Core> core) : _core(std::move(core)) {}

  const std::shared_ptr<Core> _core;
};

/// Takes connections on a port of this machine.
class Listener {
 public:
  /// Gets each new connection and says what to do with what it tells. The connection ends when nobody holds it.
  using Accept = std::function<Connection::Events(std::shared_ptr<Connection> connection)>;

  /// Port 0 is any free one. Throws when the port is taken. Who sends a longer body than `maxBody` loses his
  /// connection.
  explicit Listener(Accept accept, uint16_t port = 0, int32_t maxBody = MAX_FRAME_BODY);
  /// Ends all its connections at once. Nothing is told any more when this returns.
  ~Listener();

  uint16_t Port() const;

 private:
  struct Core;
  const std::shared_ptr<Core> _core;
};

}  // namespace kxio
