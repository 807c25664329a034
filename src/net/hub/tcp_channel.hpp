#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "net/hub/connection.hpp"
#include "net/hub/handoff.hpp"

namespace kxio {

/// A channel with a socket of its own. What happens on it comes by way of the hand-off lists. All calls belong to the
/// main thread.
class TcpChannel {
 public:
  TcpChannel(NetChannelType type, std::shared_ptr<HandOff> handOff) : _type(type), _handOff(std::move(handOff)) {}

  /// Leaves the former connection, whatever became of it, and makes a new one to "host:port". `lobbyHost` may tell of a
  /// way to IPv4 addresses through IPv6.
  void Connect(const std::string& address, const std::string& lobbyHost);
  /// Lets out what was sent before, and ends the connection.
  void Disconnect();
  /// Brings over one message on a connection of its own.
  void SendOnce(Frame frame, const std::string& address, const std::string& lobbyHost);
  /// What can't be sent is an error in the lists, with code 10057 where there was never a connection.
  void Send(Frame frame);

  NetChannelType Type() const { return _type; }
  /// From the frame that handled the connection's beginning to the one that handles its end.
  bool IsConnected() const { return _isConnected; }
  /// No connection, and none under way.
  bool IsIdle() const { return !_socket || _socket->IsOver(); }
  const std::string& Address() const { return _address; }

  /// Takes note of a connection's beginning or end. False when it concerns a former connection.
  bool Handle(const SocketState& state);

 private:
  Connection::Events Events(uint32_t connection, const std::string& address) const;

  const NetChannelType _type;
  const std::shared_ptr<HandOff> _handOff;
  std::unique_ptr<Connection> _socket;
  std::string _address;
  uint32_t _connection = 0;
  bool _isConnected = false;
  bool _wasConnected = false;
};

}  // namespace kxio
