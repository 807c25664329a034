/*
 * Keeps the ids of seen missions in memory for one role and turns them into bytes and back. Config
 * loads the file when it is first needed and drops the data when the role changes; the checks and
 * the setters go through it. Marks stay in memory until SaveConfig writes them.
 */
#include "mission/CachedMissionData.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "engine/data/storage.hpp"

namespace kx {
namespace {

constexpr const char* SEEN_FILE = "old_mission_list";

template <class Number>
Number TakeBigEndian(std::string_view& bytes) {
  if (bytes.size() < sizeof(Number)) throw FileError("it ends too early");
  std::make_unsigned_t<Number> value = 0;
  // The bytes 00 00 01 02 give 258. Without the cast to unsigned, a byte from 80 hex up could be
  // extended with ones and spoil the higher bytes.
  for (const char byte : bytes.substr(0, sizeof(Number))) value = value << 8 | static_cast<uint8_t>(byte);
  bytes.remove_prefix(sizeof(Number));
  return static_cast<Number>(value);
}

template <class Number>
void PutBigEndian(std::string& bytes, Number value) {
  for (int shift = 8 * (sizeof(Number) - 1); shift >= 0; shift -= 8) bytes += static_cast<char>(value >> shift);
}

std::set<int32_t> TakeIds(std::string_view& bytes) {
  std::set<int32_t> ids;
  // A count of zero or less gives an empty set, and an id that occurs twice is kept once.
  for (auto left = TakeBigEndian<int32_t>(bytes); left > 0; --left) ids.insert(TakeBigEndian<int32_t>(bytes));
  return ids;
}

void PutIds(std::string& bytes, const std::set<int32_t>& ids) {
  PutBigEndian(bytes, static_cast<int32_t>(ids.size()));
  for (const int32_t id : ids) PutBigEndian(bytes, id);
}

}  // namespace

void OldMissionsConfig::LoadFromStream(std::string_view bytes) {
  if (TakeBigEndian<int64_t>(bytes) != roleId) return;
  _lobbyData = TakeIds(bytes);
  for (auto left = TakeBigEndian<int32_t>(bytes); left > 0; --left) {
    // Read in a statement of its own, because the order in which arguments are evaluated isn't
    // fixed and the id must be taken before its list.
    const auto battle = TakeBigEndian<int32_t>(bytes);
    _battleData.insert_or_assign(battle, TakeIds(bytes));
  }
}

std::string OldMissionsConfig::SaveToStream() const {
  std::string bytes;
  PutBigEndian(bytes, roleId);
  PutIds(bytes, _lobbyData);
  PutBigEndian(bytes, static_cast<int32_t>(_battleData.size()));
  for (const auto& [battle, ids] : _battleData) {
    PutBigEndian(bytes, battle);
    PutIds(bytes, ids);
  }
  return bytes;
}

OldMissionsConfig* CachedMissionData::Config() {
  const int64_t role = GameLobbyManager::EnterBattleData.roleId;
  if (_config && _config->roleId != role) _config.reset();
  if (!_config && GetFiles().Has(SEEN_FILE)) {
    try {
      const std::string bytes = GetFiles().Read(SEEN_FILE);
      // Created before loading, so that what was read ahead of any damage is kept. If reading the
      // file itself fails, there is still no config, and the next call tries again.
      _config = OldMissionsConfig{.roleId = role};
      _config->LoadFromStream(bytes);
    } catch (const FileError& error) {
      Log::Warning("{}: {}", SEEN_FILE, error.what());
    }
  }
  return _config ? &*_config : nullptr;
}

OldMissionsConfig& CachedMissionData::ConfigToEdit() {
  // Config comes first to load a stored file; otherwise the next save would overwrite its marks
  // with an almost empty set.
  if (!Config()) _config = OldMissionsConfig{.roleId = GameLobbyManager::EnterBattleData.roleId};
  return *_config;
}

bool CachedMissionData::CheckIsNewInLobby(int32_t missionId) {
  return Config() && !_config->_lobbyData.contains(missionId);
}

bool CachedMissionData::CheckIsNewInBattle(int32_t missionId) {
  if (!Config()) return false;
  const auto seen = _config->_battleData.find(GameLobbyManager::EnterBattleData.id);
  // A battle without an entry has nothing new. With 5 and 7 seen, 9 is new and 7 isn't.
  return seen != _config->_battleData.end() && !seen->second.contains(missionId);
}

void CachedMissionData::SetLobbyMissionOld(int32_t missionId) { ConfigToEdit()._lobbyData.insert(missionId); }

void CachedMissionData::SetBattleMissionOld(int32_t missionId) {
  // The first mark creates the battle's entry, and from then on its unmarked missions count as
  // new.
  ConfigToEdit()._battleData[GameLobbyManager::EnterBattleData.id].insert(missionId);
}

void CachedMissionData::SaveConfig() {
  if (!_config) return;
  try {
    GetFiles().Write(SEEN_FILE, _config->SaveToStream());
  } catch (const FileError& error) {
    Log::Warning("{}", error.what());
  }
}

}  // namespace kx
