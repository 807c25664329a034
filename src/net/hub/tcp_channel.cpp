/*
 * Keeps one numbered socket connection for a channel and turns its events into entries of the
 * hand-off lists. Connect raises the number and gives it to the callbacks, so each state carries
 * the number of its connection. Handle later compares the two, and only then do the flags behind
 * IsConnected and Send change. SendOnce goes past all this with a connection of its own.
 */
#include "net/hub/tcp_channel.hpp"

#include "base/log.hpp"

namespace kxio {

void TcpChannel::Connect(const std::string& address, const std::string& lobbyHost) {
  base::Log::Info("====== Connecting socket to {} {} ... ======", NameOf(_type), address);
  _isConnected = _wasConnected = false;
  _address = address;
  // The new number makes states of the former connection stale, even those already in the lists.
  _socket = std::make_unique<Connection>(address, Events(++_connection, address),
                                         Connection::Options{.neighbour = lobbyHost});
}

void TcpChannel::Disconnect() {
  _isConnected = _wasConnected = false;
  _socket.reset();
}

void TcpChannel::SendOnce(Frame frame, const std::string& address, const std::string& lobbyHost) {
  const int32_t id = frame.id;
  // Connect counts from 1, so Handle takes no state with number 0 for one of the lasting
  // connection.
  Connection once(address, Events(0, address), {.neighbour = lobbyHost});
  if (!once.Send(std::move(frame))) _handOff->SyncError({"BeginSend error: not connected", _type, NOT_CONNECTED, id});
}

void TcpChannel::Send(Frame frame) {
  const int32_t id = frame.id;
  if (!_socket) return _handOff->SyncError({"BeginSend error: there is no connection", _type, -1, id});
  // The socket may be open before Handle has seen its Connect state, so both are asked. Once it
  // was connected, a failed send counts as a loss and not as a missing connection.
  if (_wasConnected || _socket->IsOpen()) {
    if (_socket->Send(std::move(frame))) return;
    return _handOff->SyncError({"BeginSend error: the connection is lost", _type, CONNECTION_LOST, id});
  }
  _handOff->SyncError({"BeginSend error: not connected", _type, NOT_CONNECTED, id});
}

bool TcpChannel::Handle(const SocketState& state) {
  // Disconnect leaves the number as it is, so the number alone would still match after it.
  if (state.connection != _connection || !_socket) return false;
  // Each type but Connect counts as an end here, so pass no states of sent or received frames.
  _isConnected = state.type == SocketStateType::Connect;
  _wasConnected |= _isConnected;
  return true;
}

// The callbacks hold copies and a share of the hand-off lists, never `this`, so they don't depend
// on the channel's life.
Connection::Events TcpChannel::Events(uint32_t connection, const std::string& address) const {
  const auto result = [handOff = _handOff, channel = _type, connection](SocketStateType type, Frame frame = {}) {
    handOff->SyncResult({type, channel, connection, frame.id, std::move(frame.body)});
  };
  const auto fail = [handOff = _handOff, channel = _type](const std::string& text, const NetError& error,
                                                          int32_t id = 0) {
    handOff->SyncError({text, channel, error.code, id});
  };
  return {
      .onOpen = [=] { result(SocketStateType::Connect); },
      .onFrame = [=](Frame frame) { result(SocketStateType::Recive, std::move(frame)); },
      .onSent = [=](Frame frame) { result(SocketStateType::Send, std::move(frame)); },
      .onUnsent = [=](int32_t id, const NetError& error) { fail("SendCallback error: " + error.reason, error, id); },
      .onTrouble =
          [=, channel = _type](Connection::Trouble trouble, const NetError& error) {
            using enum Connection::Trouble;
            // Trouble before the connection stands is an error alone. Later trouble gives Lost
            // first, which lets Handle clear the flag.
            if (trouble == Address) return fail("BeginConnect to " + address + " error", error);
            if (trouble == Connect) return fail("ConnectCallback error, " + error.reason, error);
            result(SocketStateType::Lost);
            // The server of a short connection may end it as it likes.
            if (channel != NetChannelType::Lobby2Battle) fail("ReceiveCallback error, " + error.reason, error);
          },
  };
}

}  // namespace kxio
