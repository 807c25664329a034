/*
 * Keeps accounts, roles, sessions and battles, and moves them along by one clock. Step is the
 * heartbeat: it begins a new day when one is due, lets the lobby's features act, takes roles whose
 * wait is over from the queue into battles, and then advances the battles from _lastStep up to
 * now. Skip drives the same code by jumping the clock. Time in which the machine stood still
 * counts for the clock, but is taken out of what the battles catch up on.
 */
#include "server/world.hpp"

#include <fmt/format.h>

#include <random>

#include "base/log.hpp"
#include "base/text.hpp"
#include "battlefield/map/data/MapDataSet.hpp"
#include "battlefield/map/data/TerrainTileSet.hpp"
#include "config/battlefield.hpp"
#include "config/combat.hpp"
#include "config/role.hpp"
#include "server/battle/battle.hpp"
#include "server/codes.hpp"

namespace server {

/// Battles advance in steps of at most this, in milliseconds.
constexpr int64_t LONGEST_STEP = 250;

/// Throws for a folder that lacks some: to a server without them, saved battles look damaged.
static void ReadTables(const Downloads& downloads, const kx::ConfigSets& tables) {
  size_t count = 0;
  base::Guard("tables", [&] {
    downloads.ReadTables([&](const std::string& name, const std::string& bytes) {
      const auto* table = tables._mapTable.Find(name);
      if (table && kx::ConfigSets::ParseConfig(*table, kxio::AsBytes(bytes))) ++count;
    });
  });
  const bool hasUnits = !tables.GetConfig<kx::resouce::tech::WeaponInfo>().weapons.IsEmpty();
  // An empty folder name is accepted as it is. Otherwise each table of the set must have been
  // parsed, and the weapons must not be empty.
  if (downloads.Folder().empty() || (count == tables._mapTable.Size() && hasUnits)) return;
  throw std::runtime_error("there are no tables for this version of the game in " + downloads.Folder() +
                           ". The folder has to be one that pack_assets has made.");
}

// The clock is declared before random and _lastStep, so it is ready when they read it.
World::World(double speed, Downloads downloads)
    : clock(speed),
      downloads(std::move(downloads)),
      random(static_cast<uint64_t>(clock.Now())),
      _lastStep(clock.Now()) {
  // The member, not the parameter of the same name, which has been moved from.
  ReadTables(this->downloads, tables);
}

// Defined here, where Battle is a complete type: the unique_ptrs in battles need that to destroy
// it.
World::~World() = default;

// One above the highest key: after roles 200001 and 200005 comes 200006. If the highest entry is
// removed, its number is given out again.
template <class Things>
static auto NextId(const Things& things, typename Things::key_type first) {
  return things.empty() ? first : things.rbegin()->first + 1;
}

Account& World::AddAccount() {
  const int32_t id = NextId(accounts, 100'001);
  Account& account = accounts[id];
  account.userId = id;
  account.token = MakeToken();
  return account;
}

Role& World::AddRole(Account& account, const std::string& name) {
  const int64_t id = NextId(roles, 200'001);
  Role& role = roles[id];
  role.id = account.roleId = id;
  role.userId = account.userId;
  role.name = name;
  role.registerTime = clock.Now();
  // Set before the features hear of the role, so that BeginDay doesn't begin the same day for it
  // again.
  role.day = clock.Today();
  RoleCreated(*this, role);
  DayBegins(*this, role);
  return role;
}

Role& World::GetRole(int64_t id) {
  const auto found = roles.find(id);
  if (found == roles.end()) throw Refusal(NoRole);
  return found->second;
}

Role* World::FindRole(const std::string& name) {
  const std::string_view wanted = base::Trim(name);
  for (auto& [id, role] : roles) {
    if (base::EqualsIgnoringCase(role.name.Stored(), wanted)) return &role;
  }
  return nullptr;
}

int32_t World::ExpOfLevel(int32_t level) const {
  const auto& levels = tables.GetConfig<kx::path::TLobbyRoleLevel>();
  const auto *row = levels.Get(level), *next = levels.Get(level + 1);
  // The table holds running totals: with 300 at this level and 500 at the next, the answer is 200.
  // A level without a successor gets 100.
  return row && next ? next->exp - row->exp : 100;
}

/// Clients that are away for no longer than the server itself aren't missed.
static double SecondsAwake() { return base::Clock::RealTime() - base::Clock::StoodStill(); }

std::string World::BeginSession(const Role& role) {
  // Leaves a role with one session at most, so a second client signs out the first.
  EndSession(role.id);
  std::string session = MakeToken();
  _sessions.emplace(session, Visit{role.id, SecondsAwake()});
  return session;
}

void World::EndSession(int64_t roleId) {
  std::erase_if(_sessions, [&](const auto& session) { return session.second.roleId == roleId; });
}

Role& World::SignedIn(const std::string& sessionId) {
  const auto session = _sessions.find(sessionId);
  if (session == _sessions.end()) throw Refusal(SessionOver);
  session->second.lastHeard = SecondsAwake();
  return roles.at(session->second.roleId);
}

bool World::IsOnline(int64_t roleId) const {
  constexpr double SILENCE = 40;  // seconds; a client in a battle polls every 15
  return std::ranges::any_of(_sessions, [&](const auto& session) {
    return session.second.roleId == roleId && SecondsAwake() - session.second.lastHeard < SILENCE;
  });
}

Battle* World::FindBattle(int32_t id) {
  const auto found = battles.find(id);
  return found == battles.end() ? nullptr : found->second.get();
}

Battle& World::BeginBattle(int32_t prototype) {
  const int32_t id = NextId(battles, 1);
  // While its constructor runs, the battle isn't in the map yet, so FindBattle can't find it from
  // there.
  return *battles.emplace(id, std::make_unique<Battle>(*this, id, prototype)).first->second;
}

Battle& World::BattleFor(const Role& role, int32_t prototype) {
  // Goes by number, so the battle with the lowest one fills up first.
  for (auto& [id, battle] : battles) {
    if (battle->prototype == prototype && battle->HasRoomFor(role.id)) return *battle;
  }
  return BeginBattle(prototype);
}

Battle& World::Match(Role& role, int32_t prototype) { return BattleFor(role, prototype).Join(role).battle; }

void World::BeginDay() {
  day = clock.Today();
  WorldDayBegins(*this);
  for (auto& [id, role] : roles) {
    // Passes over roles that have had this day already, such as one made just now. A role that
    // missed several midnights gets a single DayBegins.
    if (!clock.IsNewDaySince(role.day)) continue;
    role.day = day;
    DayBegins(*this, role);
  }
}

// Goes by a minute at most, so that features and battles see the time pass in pieces: 150 seconds
// become 60, 60 and 30. Zero or less does nothing.
void World::Skip(int64_t time) {
  for (; time > 0; time -= MINUTE) {
    clock.Jump(std::min(time, MINUTE));
    Step();
  }
}

void World::Resume(int64_t jumped) {
  clock.Jump(jumped);
  // Follows the jump, or the battles would have to play through all of it at the next Step.
  _lastStep = clock.Now();
  _stoodStill = base::Clock::StoodStill();  // a sleep before this moment is behind the battles already
}

/// Clients reckon with moments that the battle was to reach by then. So they have to join it anew, whether they stood
/// still as well or not.
void World::LeaveOutStandstill() {
  const double stoodStill = base::Clock::StoodStill(), time = stoodStill - std::exchange(_stoodStill, stoodStill);
  if (time == 0) return;
  // From real seconds to server milliseconds: 10 seconds at speed 2 add 20,000. This may put
  // _lastStep ahead of now; the battles then rest until the clock has caught up.
  _lastStep += static_cast<int64_t>(time * 1000 * clock.Speed());
  for (auto& [id, battle] : battles) {
    for (auto& [role, commander] : battle->commanders) commander.Leave();
  }
}

void World::Step() {
  if (clock.IsNewDaySince(day)) BeginDay();
  base::Guard("lobby", [&] { TimePasses(*this); });  // the battles go on, whatever fails there
  // Read once: what passes while the battles are advanced is left for the next call.
  const int64_t now = clock.Now();
  std::erase_if(queue, [&](const auto& entry) {
    const auto& [roleId, waiting] = entry;
    if (now < waiting.since + QUEUE_TIME) return false;
    Role& role = roles.at(roleId);
    BattleFor(role, waiting.prototype).Admit(role);
    rolesWithNewBattles.insert(roleId);
    return true;
  });
  LeaveOutStandstill();  // after the clock was read, or a sleep right now would be made up
  while (_lastStep < now) {
    // A gap of 600 ms is walked in steps of 250, 250 and 100, with all battles taking each step
    // before the next begins.
    const int64_t step = std::min(LONGEST_STEP, now - _lastStep);
    // One that fails doesn't hold up the others.
    for (const auto& entry : battles) {
      base::Guard("battle", [&] { entry.second->Step(static_cast<double>(step) / 1000); });
    }
    _lastStep += step;
  }
}

void World::LoadGround(int32_t prototype, Ground& ground) const {
  const auto* row = tables.GetConfig<kx::path::TBattlefieldLegacy>().battlefieldMap.Find(prototype);
  const std::string map = row ? downloads.ReadMap(row->map_file.Stored()) : "";
  // Without a row or a map, the ground stays as the caller made it.
  if (map.empty()) return;
  ground = Ground(kxio::Decode<kx::path::MapDataSet>(kxio::AsBytes(map)),
                  kxio::Decode<kx::path::TerrainTileSet>(kxio::AsBytes(downloads.ReadTiles())),
                  tables.GetConfig<kx::path::TMapTerrainEffect>());
}

std::string MakeToken() {
  // Drawn from the system, not from the world's own random, whose seed is the time of its start.
  // Four numbers of eight hex digits make 32 characters.
  std::random_device chance;
  return fmt::format("{:08x}{:08x}{:08x}{:08x}", chance(), chance(), chance(), chance());
}

}  // namespace server
