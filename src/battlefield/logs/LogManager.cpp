/*
 * Keeps the journal's entries by type, in three lists each. A full synchronisation replaces
 * everything but the pending entries; single entries join the pending ones until GetLogList is
 * called with isUpdate and moves them to the merged ones. Deleting and marking as read reach only
 * the merged and synchronised lists, so a pending entry has to be merged before either can affect
 * it.
 */
#include "battlefield/logs/LogManager.hpp"

#include <ranges>

#include "app/session/SocketWorker.hpp"
#include "battlefield/logs/LogLayout.hpp"
#include "battlefield/session/PlayerManager.hpp"

namespace kx {

COMPONENT(LogManager) {}

static int32_t CountUnread(const std::vector<LogEntry>& logs) {
  return static_cast<int32_t>(std::ranges::count(logs, false, &LogEntry::isRead));
}

void LogManager::Start() {
  SocketWorker::AddProtListener<SynRoleLog>(this, &Self::OnSynRoleLog);
  SocketWorker::AddProtListener<UpdateRoleLog>(this, &Self::OnUpdateRoleLog);
}

void LogManager::OnSynRoleLog(const SynRoleLog::Data& all) {
  // Empties the other two lists of every type, including types that the message doesn't name.
  for (auto& [type, lists] : _logInfo) lists = {.pending = std::move(lists.pending)};
  _hasRoleNew = false;
  for (const auto& [type, list] : all.logListMap) {
    const auto& logs = _logInfo[type].synchronised = {list.logs.begin(), list.logs.end()};
    if (!LogType::IsGangLog(type) && CountUnread(logs) > 0) _hasRoleNew = true;
  }
}

void LogManager::OnUpdateRoleLog(const UpdateRoleLog::Data& news) {
  updateBtLog(true);
  if (news.roleId != PlayerManager::Instance()->MainPlayer()._id) return;
  _logInfo[news.type].pending.push_back(news.log);
  if (!LogType::IsGangLog(news.type)) _hasRoleNew = true;
}

List<LogEntry> LogManager::GetLogList(int32_t type, bool isUpdate) {
  Lists& lists = _logInfo[type];
  // The exchange leaves pending empty, so the next call doesn't add the same entries again.
  if (isUpdate) std::ranges::move(std::exchange(lists.pending, {}), std::back_inserter(lists.merged));
  List<LogEntry> logs;
  // Merged entries have the newest last and are turned round: merged 1, 2 and synchronised 9, 8
  // give 2, 1, 9, 8.
  for (const LogEntry& log : lists.merged | std::views::reverse) logs.Add(log);
  for (const LogEntry& log : lists.synchronised) logs.Add(log);
  return logs;
}

void LogManager::DeleteLogList(const List<int32_t>& ids, int32_t type) {
  Lists& lists = _logInfo[type];
  const auto remove = [](std::vector<LogEntry>& logs, int32_t id) {
    const auto found = std::ranges::find(logs, id, &LogEntry::id);
    if (found == logs.end()) return false;
    logs.erase(found);
    return true;
  };
  for (const int32_t id : ids) {
    if (!remove(lists.synchronised, id)) remove(lists.merged, id);
  }
}

void LogManager::MarkRead(int32_t id, int32_t type) {
  Lists& lists = _logInfo[type];
  for (auto* logs : {&lists.merged, &lists.synchronised}) {
    // `|=` can only raise the flag, so entries with other ids keep theirs.
    for (LogEntry& log : *logs) log.isRead |= log.id == id;
  }
}

int32_t LogManager::GetUnReadNum(int32_t type, bool isUpdate) const {
  // The flag goes before the lists: once HasRoleNew(false) is called, the answer is -1 even if
  // unread entries remain.
  if (!_hasRoleNew) return -1;
  const auto found = _logInfo.find(type);
  if (found == _logInfo.end()) return 0;
  const Lists& lists = found->second;
  // Pending entries count only with the flag that would make GetLogList include them.
  return (isUpdate ? CountUnread(lists.pending) : 0) + CountUnread(lists.merged) + CountUnread(lists.synchronised);
}

std::vector<std::string> LogManager::GetVectoryPointLog(const List<LogEntry>& logs) {
  std::vector<std::string> lines;
  for (const LogEntry& log : logs) {
    if (const auto layout = LogLayout::Of(log)) lines.push_back(layout->Line());
  }
  return lines;
}

}  // namespace kx
