#include "server/world.hpp"

#include <random>

#include <fmt/format.h>

#include "base/text.hpp"
#include "server/codes.hpp"

namespace server {

World::World(double speed, Downloads downloads, Addresses addresses)
    : clock(speed), downloads(std::move(downloads)), addresses(std::move(addresses)), random(std::random_device()()) {}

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

Role& World::AddRole(Account& account) {
  const int64_t id = NextId(roles, 200'001);
  Role& role = roles[id];
  role.id = account.roleId = id;
  role.userId = account.userId;
  role.registerTime = clock.Now();
  return role;
}

Role* World::FindRole(const std::string& name) {
  for (auto& [id, role] : roles) {
    if (base::EqualsIgnoringCase(role.name.Stored(), name)) return &role;
  }
  return nullptr;
}

std::string World::BeginSession(const Role& role) {
  EndSession(role.id);
  std::string session = MakeToken();
  _sessions.emplace(session, role.id);
  return session;
}

void World::EndSession(int64_t roleId) {
  std::erase_if(_sessions, [&](const auto& session) { return session.second == roleId; });
}

Role& World::SignedIn(const std::string& sessionId) {
  const auto session = _sessions.find(sessionId);
  if (session == _sessions.end()) throw Refusal(SessionOver);
  return roles.at(session->second);
}

std::string MakeToken() {
  std::random_device chance;
  return fmt::format("{:08x}{:08x}{:08x}{:08x}", chance(), chance(), chance(), chance());
}

}  // namespace server
