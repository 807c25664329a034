#pragma once

#include <arpa/inet.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <functional>
#include <stdexcept>
#include <string>
#include <thread>

#include "net/hub/frame.hpp"

namespace kxio {

inline std::string FrameBytes(int32_t id, std::string_view body) {
  std::string bytes;
  AppendFrame(bytes, id, std::span(reinterpret_cast<const uint8_t*>(body.data()), body.size()));
  return bytes;
}

inline sockaddr_in LoopbackAddress(int port) {
  sockaddr_in address = {};
  address.sin_family = AF_INET;
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  address.sin_port = htons(port);
  return address;
}

inline int ListenOnLoopback(int backlog) {
  const int socket = ::socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0);
  const sockaddr_in address = LoopbackAddress(0);
  if (bind(socket, reinterpret_cast<const sockaddr*>(&address), sizeof(address)) || listen(socket, backlog)) {
    throw std::runtime_error("no port for the test's server");
  }
  return socket;
}

inline int PortOf(int socket) {
  sockaddr_in address = {};
  socklen_t size = sizeof(address);
  getsockname(socket, reinterpret_cast<sockaddr*>(&address), &size);
  return ntohs(address.sin_port);
}

/// A server for tests that does what it should not. Each connection gets the same script, up to eight at a time.
class BadPeer {
 public:
  /// One end of a connection, byte by byte.
  class Line {
   public:
    Line(int socket, const std::atomic<bool>& isEnding) : _socket(socket), _isEnding(isEnding) {}
    ~Line() { close(_socket); }
    Line(const Line&) = delete;

    /// In pieces of at most `piece` bytes, each in a packet of its own.
    void Send(std::string_view bytes, size_t piece = std::string_view::npos) {
      const int yes = 1;
      setsockopt(_socket, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof(yes));
      while (!bytes.empty()) {
        const ssize_t sent = send(_socket, bytes.data(), std::min(piece, bytes.size()), MSG_NOSIGNAL);
        if (sent <= 0) return;
        bytes.remove_prefix(sent);
      }
    }

    /// What comes until there are `count` bytes, or until the other side is gone.
    std::string Receive(size_t count = std::string::npos) {
      while (_received.size() < count && ReceiveMore()) continue;
      return Take(count);
    }

    /// The body of a whole HTTP request.
    std::string ReceivePost(std::string* itsHead = nullptr) {
      size_t end;
      while ((end = _received.find("\r\n\r\n")) == _received.npos) {
        if (!ReceiveMore()) return "";
      }
      const std::string head = Take(end + 4);
      if (itsHead) *itsHead = head;
      const size_t length = head.find("Content-Length: ");
      return length == head.npos ? "" : Receive(std::stoul(head.substr(length + 16)));
    }

    void SendReply(std::string_view body, std::string_view status = "200 OK") {
      Send("HTTP/1.1 " + std::string(status) + "\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" +
           std::string(body));
    }

    /// Says nothing more, and keeps the connection until the end of the test.
    void Stall() {
      while (IsUp()) std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }

    bool IsUp() const { return !_isEnding; }

    /// Breaks the connection off instead of closing it.
    void Reset() {
      const linger now = {1, 0};
      setsockopt(_socket, SOL_SOCKET, SO_LINGER, &now, sizeof(now));
    }

   private:
    /// False when there is nothing more to come.
    bool ReceiveMore() {
      pollfd wait = {_socket, POLLIN, 0};
      while (poll(&wait, 1, 20) == 0) {
        if (_isEnding) return false;
      }
      char buffer[4096];
      const ssize_t count = recv(_socket, buffer, sizeof(buffer), 0);
      if (count > 0) _received.append(buffer, count);
      return count > 0;
    }

    std::string Take(size_t count) {
      const std::string taken = _received.substr(0, count);
      _received.erase(0, taken.size());
      return taken;
    }

    const int _socket;
    const std::atomic<bool>& _isEnding;
    std::string _received;
  };

  explicit BadPeer(const std::function<void(Line&)>& script) : _listener(ListenOnLoopback(16)) {
    for (std::thread& thread : _threads) thread = std::thread([this, script] { Serve(script); });
  }
  ~BadPeer() {
    _isEnding = true;
    for (std::thread& thread : _threads) thread.join();
    close(_listener);
  }
  BadPeer(const BadPeer&) = delete;

  int Port() const { return PortOf(_listener); }
  std::string Address() const { return "127.0.0.1:" + std::to_string(Port()); }

 private:
  void Serve(const std::function<void(Line&)>& script) {
    while (!_isEnding) {
      pollfd wait = {_listener, POLLIN, 0};
      if (poll(&wait, 1, 20) <= 0) continue;
      const int socket = accept(_listener, nullptr, nullptr);
      if (socket < 0) continue;  // another thread was quicker
      Line line(socket, _isEnding);
      script(line);
    }
  }

  const int _listener;
  std::atomic<bool> _isEnding = false;
  std::thread _threads[8];
};

/// A server that never takes a connection, its queue full: whoever connects waits for ever.
class DeafPeer {
 public:
  DeafPeer() {
    for (int& socket : _queued) {
      socket = ::socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0);
      const sockaddr_in address = LoopbackAddress(PortOf(_listener));
      connect(socket, reinterpret_cast<const sockaddr*>(&address), sizeof(address));
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
  }
  ~DeafPeer() {
    for (const int socket : _queued) close(socket);
    close(_listener);
  }
  DeafPeer(const DeafPeer&) = delete;

  std::string Address() const { return "127.0.0.1:" + std::to_string(PortOf(_listener)); }

 private:
  const int _listener = ListenOnLoopback(0);
  int _queued[3];
};

}  // namespace kxio
