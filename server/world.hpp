#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <string>

#include "base/random.hpp"
#include "config/ConfigSets.hpp"
#include "server/clock.hpp"
#include "server/downloads.hpp"
#include "server/feature.hpp"
#include "server/role.hpp"

namespace server {

class Battle;
class Ground;

constexpr int32_t MAX_CRYSTAL = 1000;
/// Clients play this battlefield by themselves.
constexpr int32_t OFFLINE_BATTLE = 10;

/// Where the services are, as "host:port".
struct Addresses {
  std::string lobby;
  std::string loop;
  std::string battle;
  std::string pay;
  std::string chat;   ///< followed by "@" and the application's secret
  std::string pages;  ///< the whole address of the folder of web pages
};

/// A role that waits for a battle.
struct Waiting {
  int32_t prototype = 0;
  int64_t since = 0;  ///< server time
};

/// All that the server knows. One caller at a time.
class World : public Stateful {
 public:
  /// How long a role waits for a battle, in milliseconds.
  static constexpr int64_t QUEUE_TIME = 3000;

  World(double speed, Downloads downloads);
  ~World();

  Clock clock;
  const Downloads downloads;
  Addresses addresses;
  kx::ConfigSets tables;
  base::Random random;

  std::map<int32_t, Account> accounts;
  std::map<int64_t, Role> roles;
  std::map<int32_t, std::unique_ptr<Battle>> battles;
  std::map<int64_t, Waiting> queue;       ///< by role
  std::set<int64_t> rolesWithNewBattles;  ///< or with one that has ended: their clients have yet to hear of it
  std::map<int64_t, std::map<int32_t, bool>> reminders;  ///< by role: red points that testers have set
  bool hasFirstBattles = true;                           ///< otherwise new roles begin in the lobby
  std::string versionNotice;                             ///< a line for everybody's home screen
  std::string saveNotice;                                ///< what has become of a damaged save
  bool isKept = true;                                    ///< false while nothing can be saved

  int32_t day = 0;  ///< the last one that has begun

  Account& AddAccount();
  Role& AddRole(Account& account, const std::string& name);
  /// Refuses when there is none.
  Role& GetRole(int64_t id);
  /// Null when nobody bears the name. Case does not count, nor do blanks around it.
  Role* FindRole(const std::string& name);

  /// The experience that completes a role's level.
  int32_t ExpOfLevel(int32_t level) const;

  /// Starts a role's session and ends the one before.
  std::string BeginSession(const Role& role);
  void EndSession(int64_t roleId);
  /// The role of a session. Refuses a session that is over.
  Role& SignedIn(const std::string& sessionId);
  bool IsSignedIn(const std::string& sessionId) const { return _sessions.contains(sessionId); }
  /// Whether the role is signed in, and its client has asked for something lately.
  bool IsOnline(int64_t roleId) const;

  /// Null when there is no such battle.
  Battle* FindBattle(int32_t id);
  /// A new one.
  Battle& BeginBattle(int32_t prototype);
  /// A running battle of this prototype that has room for the role, or a new one.
  Battle& BattleFor(const Role& role, int32_t prototype);
  /// Has the role join that battle, with a city.
  Battle& Match(Role& role, int32_t prototype);

  /// Lets time pass, as much as the clock says. Battles leave out what passed while the program stood still.
  void Step();
  /// Lets so many milliseconds pass at once, with all that would have happened in them.
  void Skip(int64_t time);
  /// Puts the clock as far ahead as it was when the world was saved.
  void Resume(int64_t jumped);

  /// The ground of a battlefield, if there is a map of it to download.
  void LoadGround(int32_t prototype, Ground& ground) const;

 private:
  struct Visit {
    int64_t roleId = 0;
    double lastHeard = 0;  ///< in the seconds that the program has run
  };

  void BeginDay();
  void LeaveOutStandstill();

  std::map<std::string, Visit> _sessions;
  int64_t _lastStep = 0;                           ///< server time
  double _stoodStill = base::Clock::StoodStill();  ///< seconds that battles have left out
};

/// A role has come to be. Its first day begins right after.
inline constinit Occasion<World&, Role&> RoleCreated;
/// Many times a second. Go by the clock: any time may have passed since the last call.
inline constinit Occasion<World&> TimePasses;
/// Midnight has passed, once or several times, perhaps while the server was off. The world's day begins before the
/// roles' days, which begin whether they are signed in or not.
inline constinit Occasion<World&> WorldDayBegins;
inline constinit Occasion<World&, Role&> DayBegins;

/// A text that nobody can guess.
std::string MakeToken();

}  // namespace server
