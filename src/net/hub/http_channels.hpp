#pragma once

#include <array>
#include <deque>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "net/hub/frame.hpp"
#include "net/hub/handoff.hpp"
#include "web/http.hpp"

namespace kxio {

/// The channels that post each message to a web address of theirs. Replies come by way of the hand-off lists, in the
/// order in which they arrive. All calls belong to the main thread.
class HttpChannels {
 public:
  /// So many requests are under way at a time; the others wait in their order.
  static constexpr size_t MAX_HTTP_CONNECT = 4;
  static constexpr double TIMEOUT = 10;  ///< seconds

  explicit HttpChannels(std::shared_ptr<HandOff> handOff, double timeout = TIMEOUT)
      : _handOff(std::move(handOff)), _timeout(timeout) {}

  void SetUrl(NetChannelType channel, std::string url) { _urls[channel] = std::move(url); }
  bool HasUrl(NetChannelType channel) const { return _urls.contains(channel); }

  /// Gives the request's number, which its answer will bear.
  uint32_t Post(NetChannelType channel, Frame frame);
  /// That of the latest one. Numbers go up throughout the program, whichever scene's channels take the request.
  static uint32_t Posted() { return _posted; }
  /// Ends what takes too long, and starts what waits, as far as there is room. To be called in every frame.
  void PostWaiting();

  /// The client of the whole program, so that what is under way survives a change of scenes.
  static web::Client& Client();

 private:
  struct Task {
    NetChannelType channel;
    Frame frame;
    uint32_t number;
  };

  struct Timed {
    web::Client::Handle handle;
    double timeout;  ///< in seconds from when it begins to connect
  };

  static void EndLate();
  web::Client::Handle Start(const Task& task) const;

  const std::shared_ptr<HandOff> _handOff;
  const double _timeout;
  std::map<NetChannelType, std::string> _urls;
  std::array<web::Client::Handle, MAX_HTTP_CONNECT> _underWay;
  std::deque<Task> _waiting;
  static inline uint32_t _posted = 0;
  static inline std::vector<Timed> _timed;  ///< what is under way throughout the program
};

}  // namespace kxio
