#pragma once

#include <initializer_list>
#include <string_view>

#include "server/battle/commander.hpp"

/// A commander's journal of the battle:
///
///   WriteLog(commander, LogKind::Traded, city.Place(), {{"city", city.seen.name}});
namespace server {

/// The rows of "tlogtemplate", which say on which tab an entry stands and which values it needs.
enum class LogKind : int32_t {
  Attacked = 1,
  Captured,
  Lost,
  ConvoyArrived,
  Traded,
  Welcome,
  Beaten,
  Defeated,
  GangFounded,
  GangBuilt,
  GangUpgraded,
  GangSpent,
  GangConvoy = 15,
  GangArmed,
  GangAttacked,
  GangLost,
  GangJoined,
  GangLeft = 21,
  GangRelation,
  GangReinforced,
  Struck,
};

/// What takes the place of "{name}" in an entry.
struct LogValue {
  /// A name, which may be a player's.
  LogValue(std::string_view name, const kxio::Text& text);
  LogValue(std::string_view name, int32_t number) : name(name), value(std::to_string(number)) {}
  LogValue(std::string_view name, const Amounts& goods);

  std::string_view name;
  kxio::Text value;
};

/// The first two values are also those of its line in the list. Of each tab the newest hundred entries are kept.
void WriteLog(Commander& commander, LogKind kind, const Vector2D& place, std::initializer_list<LogValue> values);
/// The same for an alliance. Its members ask for such entries; they aren't sent any.
void WriteGangLog(Battle& battle, int64_t gangId, LogKind kind, const Vector2D& place,
                  std::initializer_list<LogValue> values);
/// For the one that owns this centre.
void WriteGangLog(const Unit& centre, LogKind kind, std::initializer_list<LogValue> values);

}  // namespace server
