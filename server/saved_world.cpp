#include "server/saved_world.hpp"

#include <filesystem>

#include "engine/data/files.hpp"
#include "net/json.hpp"

namespace server {

void SavedWorld::Load(World& world) {
  if (_file.empty() || !std::filesystem::exists(_file)) return;
  _last = engine::ReadFile(_file);
  const auto memory = kxio::FromJson<Memory>(_last);
  for (const Account& account : memory.accounts) world.accounts[account.userId] = account;
  for (const Role& role : memory.roles) world.roles[role.id] = role;
}

void SavedWorld::Save(const World& world) {
  if (_file.empty()) return;
  Memory memory;
  for (const auto& [id, account] : world.accounts) memory.accounts.Add(account);
  for (const auto& [id, role] : world.roles) memory.roles.Add(role);
  std::string content = kxio::ToJson(memory);
  if (content == _last) return;
  engine::WriteFile(_file, content);
  std::filesystem::permissions(_file, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
  _last = std::move(content);
}

}  // namespace server
