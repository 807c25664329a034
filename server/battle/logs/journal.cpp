#include "server/battle/logs/journal.hpp"

#include <fmt/format.h>

#include "base/text.hpp"
#include "config/client.hpp"
#include "protocol/ls/login.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/occasions.hpp"
#include "server/handlers.hpp"
#include "server/saved.hpp"
#include "server/words.hpp"

namespace server {

/// Of a commander.
struct Journal {
  kxio::Map<int32_t, kx::ls::protocol::login::LogList> lists;  ///< by type; the newest entry first
  int32_t lastId = 0;
};

namespace {

using namespace kx::ls::protocol::login;

kxio::Text LineOf(LogKind kind, std::initializer_list<LogValue> values) {
  constexpr const char* KEYS[] = {"LOG_LINE_ATTACKED", "LOG_LINE_CAPTURED", "LOG_LINE_LOST",   "LOG_ARRIVED_TITLE",
                                  "LOG_TRADED_TITLE",  "LOG_WELCOME_TITLE", "LOG_LINE_BEATEN", "LOG_LINE_DEFEATED"};
  const auto value = [&](size_t index) { return index < values.size() ? values.begin()[index].value : kxio::Text(); };
  return Words(KEYS[static_cast<size_t>(kind) - 1], value(0), value(1));
}

std::string TimeOfDay(const Clock& clock) {
  return base::FormatDate(base::FromUnixMilliseconds(clock.Now() + clock.HoursAheadOfUtc() * HOUR), "MM-dd HH:mm:ss");
}

void TellJournal(Commander& commander) { commander.Send<SynRoleLog>({commander.id, commander.State<Journal>().lists}); }

void MarkRead(Commander& commander, const ReadRoleLog::Data& ask) {
  for (auto& [type, list] : commander.State<Journal>().lists) {
    for (Log& log : list.logs) log.isRead |= log.id == ask.id;
  }
}

/// Also those that are gone already count as deleted: his client may still show what made room for newer ones.
DelRoleLogRes::Data DeleteLogs(Commander& commander, const DelRoleLogReq::Data& ask) {
  for (auto& [type, list] : commander.State<Journal>().lists) {
    list.logs.RemoveIf([&](const Log& log) { return ask.ids.Contains(log.id); });
  }
  return {ask.ids};
}

void ForgetJournals(Battle& battle) {
  for (auto& [role, commander] : battle.commanders) commander.State<Journal>().lists = {};
}

const Feature journal = {
    Saved<Journal>("journal"),
    When(CommanderEnters, TellJournal),
    When(BattleEnds, ForgetJournals),
    On<ReadRoleLog>(MarkRead),
    On<DelRoleLogReq, DelRoleLogRes>(DeleteLogs),
    // Nothing is noted for alliances.
    On<GangLogListReq, GangLogListRes>([](Commander&, const GangLogListReq::Data& ask) {
      return GangLogListRes::Data{ask.gangId, ask.type};
    }),
    On<DelGangRoleLogReq, DelGangRoleLogRes>(
        [](Commander&, const DelGangRoleLogReq::Data&) { return DelGangRoleLogRes::Data(); }),
};

}  // namespace

// Clients take a bare word for a key, and a bar for the end of a cell.
LogValue::LogValue(std::string_view name, const kxio::Text& text) : name(name), value(text) {
  const std::string& stored = text.Stored();
  if (!stored.starts_with("##") && !stored.starts_with("@@"))
    value = Words("LOG_QUOTE", base::Replace(stored, "|", "¦"));
}

LogValue::LogValue(std::string_view name, const Amounts& goods) : name(name) {
  std::string list;
  for (const auto& [id, count] : goods) list += fmt::format("{}{}|{}", list.empty() ? "" : "|", id, count);
  value = list;
}

void WriteLog(Commander& commander, LogKind kind, const Vector2D& place, std::initializer_list<LogValue> values) {
  constexpr size_t MOST_ENTRIES = 100;
  const World& world = commander.battle.world;
  const auto* layout = world.tables.GetConfig<kx::path::TLogTemplate>().logTemplateMap.Find(static_cast<int32_t>(kind));
  if (!layout) return;

  Journal& kept = commander.State<Journal>();
  Log log{++kept.lastId, TimeOfDay(world.clock), LineOf(kind, values), false, layout->id};
  log.paramMap.Add({"x", std::to_string(static_cast<int32_t>(place.x))});
  log.paramMap.Add({"y", std::to_string(static_cast<int32_t>(place.y))});
  for (const LogValue& each : values) log.paramMap.Add({fmt::format("{{{}}}", each.name), each.value});

  LogList& list = kept.lists.GetOrAdd(layout->type);
  list.type = layout->type;
  if (list.logs.Size() == MOST_ENTRIES) list.logs.RemoveAt(MOST_ENTRIES - 1);
  list.logs.Insert(0, log);
  commander.Send<UpdateRoleLog>({commander.id, layout->type, log});
}

}  // namespace server
