#pragma once

#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "app/kx.hpp"

namespace kx {

/// An entry of a journal as the player reads it: the layout that it names in "tlogtemplate", filled with its values.
///
///     <log title='KEY'>
///       <text title='KEY' value='TEXT'/>
///       <reward title='KEY' data='TEXT'/>                                    goods|count|goods|count
///       <table title='KEY' value='TEXT' data='TEXT'><column name='KEY'/></table>   cell|cell|cell, row after row
///       <map><row key='KEY' value='TEXT|TEXT'/></map>
///     </log>
///
/// A TEXT is a key too, unless it has a "{". The keys of the entry's values that stand in it give way to these values.
struct LogLayout {
  struct EventView {
    std::string title, text;
  };
  struct RewardView {
    std::string title;
    std::vector<std::pair<int32_t, std::string>> goods;  ///< ids and counts
  };
  struct TableView {
    std::string title, value;
    std::vector<std::string> columns;
    std::vector<std::vector<std::string>> rows;  ///< each with a cell for every column
  };
  struct MapView {
    std::vector<std::vector<std::string>> rows;  ///< a name, then its values
  };
  using View = std::variant<EventView, RewardView, TableView, MapView>;
  using Values = std::vector<std::pair<Text, Text>>;  ///< keys and values, in the entry's order

  /// Of a battle's entry or an alliance's. None, and a line in the log, when its layout is unknown or no XML.
  template <class Entry>
  static std::optional<LogLayout> Of(const Entry& log) {
    Values values;
    for (const auto& [key, value] : log.paramMap) values.emplace_back(key, value);
    return Of(log.template_, values);
  }
  static std::optional<LogLayout> Of(int32_t templateId, const Values& values);
  static std::optional<LogLayout> ReadXmaLayout(const std::string& xml, const Values& values);
  static std::string SearchStringFromData(const std::string& text, const Values& values);

  /// Its first text; empty when it has none.
  std::string Line() const;

  std::string title;
  std::vector<View> views;
};

}  // namespace kx
