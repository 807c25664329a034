/*
 * Turns the log records of an alliance's cities into lines of text for one city. GangLogOf picks
 * the records that mention the city and passes each to AddLogLines, which takes a template, fills
 * in its placeholders and splits a list of goods into several lines. The placeholders are
 * themselves the keys of a record's parameters, so template and record meet through strings such
 * as "{0}". City names are compared in the long form made by WholeName, which briefly changes a
 * setting shared by all of Localization.
 */
#include "city/affairs/cities/gang_log.hpp"

#include <algorithm>

#include "base/text.hpp"
#include "config/combat.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {
namespace {

using ls::protocol::globallist::GangLogInfo;
using ls::protocol::login::LogProperty;

/// With the words for its kind, which cities usually go without.
std::string WholeName(const Text& name) {
  // The conversion to std::string has to happen between these two calls, as it is what the switch
  // affects. Leaving the switch on would change texts converted elsewhere.
  Localization::SetTryParseConfigNoOne(true);
  std::string whole = name;
  Localization::SetTryParseConfigNoOne(false);
  return whole;
}

// The key includes its braces. The result points into the record and is valid only as long as that
// is.
const LogProperty* FindLogParam(const GangLogInfo& log, const std::string& key) {
  const auto found = std::ranges::find(log.paramMap, key, [](const LogProperty& param) { return param.key.Stored(); });
  return found == log.paramMap.end() ? nullptr : &*found;
}

std::string LogTemplateOf(const GangLogInfo& log, const Text& cityName) {
  constexpr int32_t DELIVERY = 601;
  const std::string text = Localization::Get("Country_ResourcesLogTemplete_" + std::to_string(log.template_));
  const LogProperty* source = log.template_ == DELIVERY ? FindLogParam(log, "{0}") : nullptr;
  if (!source) return text;
  // The source may be written with or without the words for the city's kind, so both forms count
  // as this city. The heading put before the text then tells a delivery from here from one that
  // came from elsewhere.
  const bool isFromHere = source->value.Get() == cityName.Get() || source->value.Get() == WholeName(cityName);
  return Localization::Get(isFromHere ? "Country_ResourcesLogTemplete_title2" : "Country_ResourcesLogTemplete_title1") +
         text;
}

std::string LoggedWeapon(const std::string& id) {
  // An id that is not a number is looked up as 0; if no row is found, the id itself is shown.
  const auto* weapon = ResourceLoader::ConfigSets().GetConfig<path::TCombatWeaponInfo>().Get(ParseOr<int32_t>(id, 0));
  return weapon ? weapon->name.Get() : Verbatim(id);
}

std::string LoggedName(const std::string& stored) { return Verbatim(Localization::TryParse(stored)); }

/// A list comes in groups that begin with a name and end with a count. Each is an item, or all make one together.
std::vector<std::string> ParseLogParams(const LogProperty& param, const GangLogInfo& log,
                                        std::string (*nameOf)(const std::string&)) {
  constexpr int32_t IN_ONE_LINE = 7;
  const std::vector<std::string> parts = SplitFilled(param.value.Stored(), "|");
  // With type 7, "a|3|b|5" is read in pairs and becomes the one line "ax3、bx5", given names that
  // stay as they are. With other types, "a|b|c|5" is one group of four and becomes "ax5"; the two
  // middle parts are not used.
  const size_t size = log.type == IN_ONE_LINE ? 2 : 4;
  std::vector<std::string> items;
  // An incomplete group at the end is dropped: six parts in groups of four give one item.
  for (size_t i = 0; i + size <= parts.size(); i += size) {
    items.push_back(Format("{0}x{1}", nameOf(parts[i]), Verbatim(parts[i + size - 1])));
  }
  if (log.type != IN_ONE_LINE) return items;
  std::string line;
  for (const std::string& item : items) line += (line.empty() ? "" : "、") + item;
  // One string comes back even when there were no groups, so the caller still writes a line. The
  // other types return no items then, and so no lines.
  return {line};
}

void AddLogLines(std::vector<GangLogShow>& lines, const GangLogInfo& log, const Text& cityName) {
  const std::string pattern = LogTemplateOf(log, cityName);
  std::string text = pattern;
  const LogProperty *goods = nullptr, *carriers = nullptr;
  // Searches the untouched pattern and not the text, whose positions shift with each replacement
  // and whose inserted values might contain braces too.
  for (size_t at = pattern.find('{'); at != std::string::npos; at = pattern.find('{', at + 1)) {
    const LogProperty* param = FindLogParam(log, pattern.substr(at, pattern.find('}', at) + 1 - at));
    if (!param) continue;
    // A value with "|" is a list and is held back until the plain values are in. The first list
    // met in the pattern is the goods, a later one the carriers.
    if (param->value.Stored().find('|') != std::string::npos) {
      (goods ? carriers : goods) = param;
      continue;
    }
    const std::string value = param->value;
    text = Replace(text, param->key.Stored(), Localization::Has(value) ? Localization::Get(value) : Verbatim(value));
  }
  if (!goods) return lines.push_back({text, log.time});
  const auto carrier = carriers ? ParseLogParams(*carriers, log, LoggedWeapon) : std::vector<std::string>();
  // Each item gets a line of its own with the time of the record. Of the carriers only the first
  // entry is used, on every line.
  for (const std::string& item : ParseLogParams(*goods, log, LoggedName)) {
    std::string line = Replace(text, goods->key.Stored(), item);
    if (carriers) line = Replace(line, carriers->key.Stored(), carrier.empty() ? "" : carrier.front());
    lines.push_back({line, log.time});
  }
}

}  // namespace

std::vector<GangLogShow> GangLogOf(const List<GangLogInfo>& logs, const Text& cityName) {
  const std::string city = WholeName(cityName);
  std::vector<GangLogShow> lines;
  // Only a city whose long name contains the words for an alliance city has a log; for others the
  // result is empty.
  if (city.find(Localization::Get("ARMYTYPE_GANG_CITY")) == std::string::npos) return lines;
  const auto namesCity = [&](const LogProperty& param) { return WholeName(param.value) == city; };
  for (const GangLogInfo& log : logs) {
    // A record that names the city in several parameters is still added once.
    if (std::ranges::any_of(log.paramMap, namesCity)) AddLogLines(lines, log, cityName);
  }
  // Stable, because the lines of one record share its time and should stay in their order.
  std::ranges::stable_sort(lines, std::greater(), &GangLogShow::time);
  return lines;
}

std::string GangLogAge(int64_t milliseconds) {
  constexpr int64_t MINUTE = 60'000, HOUR = 60 * MINUTE, DAY = 24 * HOUR;
  // Goes from the largest unit down and cuts off the rest: 7,500,000 ms is less than a day and
  // gives 2 hours. Anything under 60,000 ms, negative values included, falls through to the text
  // without a number.
  for (const auto& [unit, key] : {std::pair(DAY, "Unit_Day"), {HOUR, "Unit_Hour"}, {MINUTE, "Unit_Minute"}}) {
    if (milliseconds < unit) continue;
    return Format(Localization::Get("Country_ResourcesLogTime2"), UtilityTools::CountOf(milliseconds / unit, key));
  }
  return Localization::Get("Country_ResourcesLogTime1");
}

}  // namespace kx
