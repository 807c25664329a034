/*
 * Keeps the journals of commanders and alliances, and answers clients that read or clear them. An
 * entry is built once in `AddLogEntry`, from a table row that chooses its tab and from the values
 * of the caller, and goes to the front of that tab. A commander gets all his tabs when he enters
 * and each later entry as it is written, while alliance entries wait until a member asks. Both
 * sorts of journal share one structure and differ in where their ids start. All lists are emptied
 * when the battle ends.
 */
#include "server/battle/logs/journal.hpp"

#include <fmt/format.h>

#include "base/text.hpp"
#include "config/client.hpp"
#include "protocol/ls/login.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/occasions.hpp"
#include "server/handlers.hpp"
#include "server/saved.hpp"
#include "server/words.hpp"

namespace server {

/// Of a commander or an alliance.
struct Journal {
  kxio::Map<int32_t, kx::ls::protocol::login::LogList> lists;  ///< by type; the newest entry first
  int32_t lastId = 0;
};

// State of the battle, not of a commander, so an alliance's entries don't depend on who is a
// member.
struct GangJournals {
  kxio::Map<int64_t, Journal> byGang;
};

namespace {

using namespace kx::ls::protocol::login;

// Finds the kind's key and fills in the first two values; a missing one becomes empty text. So the
// order in which callers list their values matters: for `Beaten` it is the troop, then the enemy.
kxio::Text LineOf(LogKind kind, std::initializer_list<LogValue> values) {
  using enum LogKind;
  // A new `LogKind` needs a row here, since the result of the search is used without a test for
  // the end. Alliance kinds may share a line with a commander's, as `GangLost` does with `Lost`.
  constexpr std::pair<LogKind, const char*> KEYS[] = {{Attacked, "LOG_LINE_ATTACKED"},
                                                      {Captured, "LOG_LINE_CAPTURED"},
                                                      {Lost, "LOG_LINE_LOST"},
                                                      {ConvoyArrived, "LOG_ARRIVED_TITLE"},
                                                      {Traded, "LOG_TRADED_TITLE"},
                                                      {Welcome, "LOG_WELCOME_TITLE"},
                                                      {Beaten, "LOG_LINE_BEATEN"},
                                                      {Defeated, "LOG_LINE_DEFEATED"},
                                                      {Struck, "LOG_LINE_STRUCK"},
                                                      {GangFounded, "LOG_LINE_GANG_FOUNDED"},
                                                      {GangBuilt, "LOG_LINE_GANG_BUILT"},
                                                      {GangUpgraded, "LOG_LINE_GANG_UPGRADED"},
                                                      {GangSpent, "LOG_LINE_GANG_SPENT"},
                                                      {GangConvoy, "LOG_LINE_GANG_CONVOY"},
                                                      {GangArmed, "LOG_LINE_GANG_ARMED"},
                                                      {GangAttacked, "LOG_LINE_ATTACKED"},
                                                      {GangLost, "LOG_LINE_LOST"},
                                                      {GangJoined, "LOG_LINE_GANG_JOINED"},
                                                      {GangLeft, "LOG_LINE_GANG_LEFT"},
                                                      {GangRelation, "LOG_LINE_GANG_RELATION"},
                                                      {GangReinforced, "LOG_LINE_GANG_REINFORCED"}};
  const auto value = [&](size_t index) { return index < values.size() ? values.begin()[index].value : kxio::Text(); };
  return Words(std::ranges::find(KEYS, kind, &std::pair<LogKind, const char*>::first)->second, value(0), value(1));
}

/// Gives the tab that it stands on now; null for a kind that the table lacks.
const LogList* AddLogEntry(const World& world, Journal& kept, LogKind kind, const Vector2D& place,
                           std::initializer_list<LogValue> values) {
  constexpr size_t MOST_ENTRIES = 100;
  const auto* layout = world.tables.GetConfig<kx::path::TLogTemplate>().logTemplateMap.Find(static_cast<int32_t>(kind));
  if (!layout) return nullptr;

  // The id is taken only after the table row is found, so an unknown kind uses none up. The date
  // is stored as finished text.
  Log log{++kept.lastId, base::FormatDate(world.clock.DateOf(world.clock.Now()), "MM-dd HH:mm:ss"),
          LineOf(kind, values), false, layout->id};
  // Fractions are cut off: 812.7 is sent as 812.
  log.paramMap.Add({"x", std::to_string(static_cast<int32_t>(place.x))});
  log.paramMap.Add({"y", std::to_string(static_cast<int32_t>(place.y))});
  // Four braces print as two, so the name "city" becomes the key "{city}".
  for (const LogValue& each : values) log.paramMap.Add({fmt::format("{{{}}}", each.name), each.value});

  LogList& list = kept.lists.GetOrAdd(layout->type);
  list.type = layout->type;
  // The newest stands at 0, so the last index holds the oldest. It goes before the new one is
  // inserted, which keeps the tab at a hundred.
  if (list.logs.Size() == MOST_ENTRIES) list.logs.RemoveAt(MOST_ENTRIES - 1);
  list.logs.Insert(0, log);
  return &list;
}

void TellJournal(Commander& commander) { commander.Send<SynRoleLog>({commander.id, commander.State<Journal>().lists}); }

// Goes through all tabs, as the request names only an id. An entry once read stays read, and an
// alliance entry's id matches nothing here because those start above a billion.
void MarkRead(Commander& commander, const ReadRoleLog::Data& ask) {
  for (auto& [type, list] : commander.State<Journal>().lists) {
    for (Log& log : list.logs) log.isRead |= log.id == ask.id;
  }
}

// Ids that aren't found are passed over, and a tab that loses its last entry stays in the map.
void RemoveLogEntries(Journal& kept, const kxio::List<int32_t>& ids) {
  for (auto& [type, list] : kept.lists) list.logs.RemoveIf([&](const Log& log) { return ids.Contains(log.id); });
}

/// Also those that are gone already count as deleted: his client may still show what made room for newer ones.
DelRoleLogRes::Data DeleteLogs(Commander& commander, const DelRoleLogReq::Data& ask) {
  RemoveLogEntries(commander.State<Journal>(), ask.ids);
  return {ask.ids};
}

Journal& JournalOfGang(Battle& battle, int64_t gangId) {
  constexpr int32_t FIRST_ID = 1'000'000'000;  // apart from a role's: `ReadRoleLog` comes for both, with the id alone
  Journal& kept = battle.State<GangJournals>().byGang.GetOrAdd(gangId);
  // Lifts a new journal from 0 to the start of its range, so its first entry gets 1'000'000'001;
  // later calls change nothing.
  kept.lastId = std::max(kept.lastId, FIRST_ID);
  return kept;
}

/// Empty for all but members.
GangLogListRes::Data ListGangLogs(Commander& commander, const GangLogListReq::Data& ask) {
  GangLogListRes::Data reply{ask.gangId, ask.type};
  const Alliance* alliance = GangOf(commander);
  // Tested before `JournalOfGang`, which adds a journal for whatever id it is given; asking for a
  // foreign alliance therefore creates none.
  if (!alliance || alliance->id != ask.gangId) return reply;
  if (const LogList* list = JournalOfGang(commander.battle, alliance->id).lists.Find(ask.type)) reply.logs = list->logs;
  return reply;
}

DelGangRoleLogRes::Data DeleteGangLogs(Commander& commander, const DelGangRoleLogReq::Data& ask) {
  // Has to come before the removal, as nothing further down asks for this right.
  CheckCommand(commander, Right::ClearLog);
  RemoveLogEntries(JournalOfGang(commander.battle, OwnGang(commander).id), ask.ids);
  return {ask.ids};
}

// A commander keeps his `lastId`, so his next entries don't reuse old ids. Alliance journals go
// entirely and count from the start of their range again.
void ForgetJournals(Battle& battle) {
  for (auto& [role, commander] : battle.commanders) commander.State<Journal>().lists = {};
  battle.State<GangJournals>() = {};
}

const Feature journal = {
    Saved<Journal>("journal"),
    Saved<GangJournals>("gangJournals"),
    When(CommanderEnters, TellJournal),
    When(BattleEnds, ForgetJournals),
    On<ReadRoleLog>(MarkRead),
    On<DelRoleLogReq, DelRoleLogRes>(DeleteLogs),
    On<GangLogListReq, GangLogListRes>(ListGangLogs),
    On<DelGangRoleLogReq, DelGangRoleLogRes>(DeleteGangLogs),
};

}  // namespace

// Clients take a bare word for a key, and a bar for the end of a cell.
LogValue::LogValue(std::string_view name, const kxio::Text& text) : name(name), value(text) {
  // Text that begins with either mark goes through as it is. All other text is quoted, with its
  // bars exchanged: "A|B" becomes "A¦B" and can't end a cell early.
  const std::string& stored = text.Stored();
  if (!stored.starts_with("##") && !stored.starts_with("@@"))
    value = Words("LOG_QUOTE", base::Replace(stored, "|", "¦"));
}

LogValue::LogValue(std::string_view name, const Amounts& goods) : name(name) {
  std::string list;
  // Here bars are wanted, between ids and counts alike: 200 of 3 and 50 of 101 give
  // "3|200|101|50". No goods give an empty value.
  for (const auto& [id, count] : goods) list += fmt::format("{}{}|{}", list.empty() ? "" : "|", id, count);
  value = list;
}

// The new entry is the first of the returned tab, so it can be sent from there. For a kind without
// a table row nothing is kept or sent.
void WriteLog(Commander& commander, LogKind kind, const Vector2D& place, std::initializer_list<LogValue> values) {
  if (const LogList* list = AddLogEntry(commander.battle.world, commander.State<Journal>(), kind, place, values))
    commander.Send<UpdateRoleLog>({commander.id, list->type, list->logs.First()});
}

void WriteGangLog(Battle& battle, int64_t gangId, LogKind kind, const Vector2D& place,
                  std::initializer_list<LogValue> values) {
  AddLogEntry(battle.world, JournalOfGang(battle, gangId), kind, place, values);
}

// The centre's owner must be an alliance: its id is used as the key of the journal without a test.
void WriteGangLog(const Unit& centre, LogKind kind, std::initializer_list<LogValue> values) {
  WriteGangLog(centre.battle, centre.OwnerId(), kind, centre.Place(), values);
}

}  // namespace server
