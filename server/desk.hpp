#pragma once

#include <functional>
#include <map>
#include <mutex>
#include <optional>
#include <set>
#include <string>

#include "net/hub/frame.hpp"
#include "server/feature.hpp"
#include "server/handlers.hpp"
#include "server/options.hpp"
#include "server/world.hpp"

namespace server {

/// A request has come, and nobody has read it yet. Nothing is locked, and several may come at once.
inline constinit Occasion<> RequestComes;

/// Brings requests to those who answer them, and the world through time. All services share it, and whoever uses it or
/// the world holds its lock.
class Desk {
 public:
  Desk(const Options& options, Downloads downloads) : world(options.speed, std::move(downloads)) {}

  std::mutex lock;
  World world;
  std::map<std::string, Trouble> troubles;                          ///< by request
  std::function<Trouble(const std::string& request)> troublemaker;  ///< asked about all others

  /// What a request asks for. This needs no lock, so that a long one holds up nobody. Throws when it makes no sense.
  /// The world may keep lists of it, which count their holders without a lock: so it has to end before the lock does.
  Question Read(const kxio::Frame& ask);
  /// The reply, if there is one.
  std::optional<kxio::Frame> Answer(const Question& ask, const Trouble& trouble, Link* link = nullptr);
  /// What was ordered for a kind of request.
  Trouble TroubleWith(int32_t request) const;
  Trouble TroubleWith(const std::string& request) const;

 private:
  std::set<int32_t> _unknown;  ///< requests that the log has named
};

}  // namespace server
