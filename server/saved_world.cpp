#include "server/saved_world.hpp"

#include <filesystem>

#include "base/log.hpp"
#include "engine/data/files.hpp"
#include "engine/data/json.hpp"
#include "net/json.hpp"
#include "net/reflection.hpp"
#include "server/saved_states.hpp"

namespace server {
namespace {

namespace fs = std::filesystem;
using engine::Json;

template <kxio::Record R>
Json WriteRecord(const R& record) {
  return Json::parse(kxio::ToJson(record));
}

Json WriteStates(const Stateful& owner) {
  Json states = Json::object();
  for (const auto& [name, kind] : SavedStates()) {
    if (const void* state = kind.find(owner)) states[name] = Json::parse(kxio::ToJson(*kind.type, state));
  }
  return states;
}

void ReadStates(Stateful& owner, const Json& states) {
  for (const auto& [name, kind] : SavedStates()) {
    if (states.contains(name)) kxio::ReadJson(*kind.type, kind.make(owner), states.at(name));
  }
}

/// In the files of the first release these two were fields of the role.
void MoveFormerFields(Json& role) {
  if (role.contains("giftCodes")) role["states"]["giftCodes"]["used"] = Json(role["giftCodes"]);
  if (role.contains("hasVisitedPage")) role["states"]["pageVisit"]["isRewarded"] = Json(role["hasVisitedPage"]);
  role.erase("giftCodes");
  role.erase("hasVisitedPage");
}

Role ReadRole(Json json) {
  MoveFormerFields(json);
  Role role;
  ReadStates(role, json["states"]);
  json.erase("states");
  static_cast<RoleRecord&>(role) = kxio::FromJson<RoleRecord>(json);
  return role;
}

/// Throws, and leaves the world as it was, when the text makes no sense.
void ReadWorld(World& world, const std::string& text) {
  const Json json = Json::parse(text);
  std::map<int32_t, Account> accounts;
  for (const Json& each : json.at("accounts")) {
    const auto account = kxio::FromJson<Account>(each);
    accounts[account.userId] = account;
  }
  std::map<int64_t, Role> roles;
  for (const Json& each : json.at("roles")) {
    Role role = ReadRole(each);
    roles[role.id] = std::move(role);
  }
  Stateful states;
  ReadStates(states, json.value("states", Json()));
  const auto day = json.value("day", int32_t(0));
  const auto jumped = json.value("jumped", int64_t(0));

  world.accounts = std::move(accounts);
  world.roles = std::move(roles);
  static_cast<Stateful&>(world) = std::move(states);
  world.day = day;
  world.Resume(jumped);
}

/// How far the clock has come ahead of that on the wall. It grows all the time when it runs faster.
int64_t LeadOf(const Clock& clock) {
  return clock.Speed() == 1 ? clock.Jumped() : clock.Now() - base::ToUnixMilliseconds(base::Clock::UtcNow());
}

std::string WriteWorld(const World& world) {
  Json accounts = Json::array(), roles = Json::array();
  for (const auto& [id, account] : world.accounts) accounts.push_back(WriteRecord(account));
  for (const auto& [id, role] : world.roles) {
    roles.push_back(WriteRecord<RoleRecord>(role));
    roles.back()["states"] = WriteStates(role);
  }
  const Json json = {{"day", world.day},
                     {"jumped", LeadOf(world.clock)},
                     {"accounts", std::move(accounts)},
                     {"roles", std::move(roles)},
                     {"states", WriteStates(world)}};
  return json.dump(1);
}

/// False when the file makes no sense. A copy of it is put aside, and it stays where it is until the next save.
bool LoadOrPutAside(World& world, const std::string& file) {
  std::string fault;
  try {
    ReadWorld(world, engine::ReadChecked(file));
    return true;
  } catch (const engine::DamagedFile& error) {
    fault = error.what();
  } catch (const Json::exception& error) {
    fault = error.what();
  } catch (const std::invalid_argument& error) {
    fault = error.what();
  }
  std::string aside;
  for (int number = 1; fs::exists(aside = fmt::format("{}.damaged-{}", file, number));) ++number;
  fs::copy_file(file, aside);
  base::Log::Warning("practice server: {} is damaged, and kept as {}: {}", file, aside, fault);
  return false;
}

}  // namespace

void SavedWorld::Load(World& world) {
  if (_file.empty() || !fs::exists(_file) || LoadOrPutAside(world, _file)) return;
  const std::string copy = _file + ".copy";
  const bool isRestored = fs::exists(copy) && LoadOrPutAside(world, copy);
  world.saveNotice = isRestored ? "##PRACTICE_SAVE_RESTORED" : "##PRACTICE_SAVE_LOST";
  Save(world);  // a missing file would read as a wish to begin anew
}

void SavedWorld::Save(const World& world) {
  if (_file.empty()) return;
  std::string content = WriteWorld(world);
  if (content == _last) return;
  for (const std::string& file : {_file, _file + ".copy"}) {
    engine::WriteChecked(file, content);
    fs::permissions(file, fs::perms::owner_read | fs::perms::owner_write);
  }
  _last = std::move(content);
}

}  // namespace server
