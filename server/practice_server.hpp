#pragma once

#include <functional>
#include <memory>
#include <string>

#include "server/options.hpp"

namespace server {

class World;

/// The game's services for clients on this machine: gateway, downloads, sign-in, lobby, chat and battles. It runs from
/// its making to its end, on threads of its own.
class PracticeServer {
 public:
  explicit PracticeServer(Options options = {});
  ~PracticeServer();

  /// The gateway, which tells clients all other addresses.
  std::string GatewayUrl() const;
  /// Where clients send their logs and find them again. They are kept for as long as it runs.
  std::string LogUrl() const;

  /// Looks at the server's world or changes it, while nobody else does.
  void Visit(const std::function<void(World& world)>& visit);

  // What clients can be made to suffer.

  /// From now on a kind of request ends badly: "LobbyLoginReq", "Gateway", "ChatSignIn" or "ChatPost".
  /// The pay centre has "PayOrder" and "PayReceipt".
  void Break(const std::string& request, Trouble trouble);
  /// From now on this decides for every request how it ends.
  void BreakByChance(std::function<Trouble(const std::string& request)> choose);
  /// The gateway lets nobody through and shows this text: a maintenance, or "<http://…>" and "<market://…>" for a page
  /// to open or an update to get. An empty one opens it again.
  void SetNotice(std::string notice);
  /// The gateway turns away clients below this version.
  void SetOldestVersion(std::string version);
  /// Ends everybody's session, as if they had signed in elsewhere.
  void EndSessions();
  /// Ends all that the calls above began, but for the sessions.
  void Mend();

 private:
  struct Core;
  const std::unique_ptr<Core> _core;
};

}  // namespace server
