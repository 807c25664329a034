#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "base/random.hpp"
#include "config/ConfigSets.hpp"
#include "net/record.hpp"
#include "server/clock.hpp"
#include "server/downloads.hpp"

namespace server {

/// Somebody who can sign in.
struct Account {
  int32_t userId = 0;
  kxio::Text wid;    ///< the channel's prefix and the channel's id, as first seen
  kxio::Text token;  ///< what the device keeps instead of that id
  kxio::Text username;
  kxio::Text password;  ///< as HashPassword makes it
  int64_t roleId = 0;   ///< 0: none yet
};

constexpr int32_t MAX_CRYSTAL = 1000;

/// A player's character.
struct Role {
  int64_t id = 0;
  int32_t userId = 0;
  kxio::Text name;
  bool isNamed = false;  ///< by the player, not by the server
  kxio::Text headId = "role_icon_1";
  int32_t level = 1;
  int32_t exp = 0;  ///< within the level
  int32_t money = 10'000;
  int32_t gem = 500;
  int32_t crystal = 100;
  int32_t vip = 0;
  int32_t armyNumber = 1;
  int32_t armyType = 0;
  int32_t armyGrade = 0;
  int32_t guideStep = 0;
  int64_t registerTime = 0;  ///< server time
  kxio::Text language;
};

/// Where the services are, as "host:port".
struct Addresses {
  std::string lobby;
  std::string loop;
};

/// All that the server knows. One caller at a time.
class World {
 public:
  World(double speed, Downloads downloads, Addresses addresses);

  Clock clock;
  const Downloads downloads;
  const Addresses addresses;
  kx::ConfigSets tables;
  base::Random random;

  std::map<int32_t, Account> accounts;
  std::map<int64_t, Role> roles;

  Account& AddAccount();
  Role& AddRole(Account& account);
  /// Null when nobody bears the name. Case does not count.
  Role* FindRole(const std::string& name);

  /// Starts a role's session and ends the one before.
  std::string BeginSession(const Role& role);
  void EndSession(int64_t roleId);
  /// The role of a session. Refuses a session that is over.
  Role& SignedIn(const std::string& sessionId);
  bool IsSignedIn(const std::string& sessionId) const { return _sessions.contains(sessionId); }

 private:
  std::map<std::string, int64_t> _sessions;  ///< to the role
};

/// A text that nobody can guess.
std::string MakeToken();

}  // namespace server
