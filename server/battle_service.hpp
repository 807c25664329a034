#pragma once

#include <map>
#include <memory>
#include <vector>

#include "net/hub/connection.hpp"
#include "server/link.hpp"

namespace server {

class Desk;

/// The battle servers' port: greets connections and answers what comes over them.
class BattleService {
 public:
  explicit BattleService(Desk& desk);

  uint16_t Port() const { return _listener.Port(); }

  /// Does what is due, again and again. Whoever calls it holds the desk's lock.
  void Work();

 private:
  struct Seat {
    std::shared_ptr<kxio::Connection> connection;
    Link link;
    bool hasAsked = false;
  };
  /// An answer that is held back, as all behind it on the same connection are.
  struct Late {
    double time;  ///< when it is due, in the program's seconds
    int32_t seat;
    kxio::Frame frame;
  };

  kxio::Connection::Events Greet(std::shared_ptr<kxio::Connection> connection);
  /// Closes the oldest of those who are in no battle yet when there are more than that.
  void Thin(bool hasAsked, int64_t most);
  void Answer(int32_t seat, const kxio::Frame& ask);
  void CloseSeats();

  Desk& _desk;
  std::map<int32_t, Seat> _seats;
  int32_t _lastSeat = 0;
  std::vector<Late> _late;
  double _nextKeepAlive = 0;
  kxio::Listener _listener;  // last: it must be gone before the rest is
};

}  // namespace server
