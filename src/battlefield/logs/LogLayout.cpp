/*
 * Turns the XML layout of a journal entry into typed views that hold the entry's values. Of finds
 * the layout by its id, ReadXmaLayout walks the children of the root, and LayoutReader makes a
 * view for each tag it knows, in the document's order. Titles and names are only translated; the
 * other attributes also pass through SearchStringFromData, which puts the values in.
 */
#include "battlefield/logs/LogLayout.hpp"

#include <pugixml.hpp>

#include "base/text.hpp"
#include "config/client.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {
namespace {

/// Bytes. Values may hold the keys of later ones, and could blow a text up beyond any memory.
constexpr size_t LONGEST_LOG_TEXT = 16'384;

std::string TranslateKey(const std::string& key) { return Localization::Has(key) ? Localization::Get(key) : key; }

/// What is neither a key nor a server's text may be a player's words: no colour and no key in it takes effect.
std::string TranslatePart(const std::string& part) {
  const std::string translated = Localization::TryParse(part);
  // An unchanged result means that nothing in the part was recognised. The mark after each "{"
  // breaks up a key such as "{name}", so that the search for later keys doesn't find it in a
  // player's words.
  return translated != part ? translated : Replace(Verbatim(part), "{", "{" + std::string(VERBATIM_MARK));
}

std::string TranslateValue(const Text& value) {
  const std::string& stored = value.Stored();
  // The whole value is tried first, as a key and then by Text itself; only if both leave it as it
  // was is it split.
  if (Localization::Has(stored)) return Localization::Get(stored);
  if (const std::string whole = value.Get(); whole != stored) return whole;
  std::string joined;
  for (const std::string& part : SplitFilled(stored, "|")) joined += (joined.empty() ? "" : "|") + TranslatePart(part);
  return joined;
}

/// Reads the elements of a layout with the values of one entry.
struct LayoutReader {
  // Only a reference: the values must outlive the reader.
  const LogLayout::Values& values;

  static std::string Key(pugi::xml_node node, const char* name) { return TranslateKey(node.attribute(name).value()); }
  std::string Filled(pugi::xml_node node, const char* name) const {
    return LogLayout::SearchStringFromData(node.attribute(name).value(), values);
  }

  LogLayout::EventView Event(pugi::xml_node node) const {
    // A text has no cells, so the bars between the parts of a value are taken out: "a|b" becomes
    // "ab".
    return {Key(node, "title"), Replace(Filled(node, "value"), "|", "")};
  }

  LogLayout::RewardView Reward(pugi::xml_node node) const {
    LogLayout::RewardView view{Key(node, "title")};
    const std::vector<std::string> parts = Split(Replace(Filled(node, "data"), VERBATIM_MARK, ""), "|");
    // "7|20|9|5" gives 20 of goods 7 and 5 of goods 9. A last id without a count is left out, and
    // so is a pair whose id is no number.
    for (size_t i = 0; i + 1 < parts.size(); i += 2) {
      if (const auto id = TryParse<int32_t>(parts[i])) view.goods.emplace_back(*id, parts[i + 1]);
    }
    return view;
  }

  LogLayout::TableView Table(pugi::xml_node node) const {
    LogLayout::TableView view{Key(node, "title"), Filled(node, "value")};
    for (const pugi::xml_node column : node.children("column")) view.columns.push_back(Key(column, "name"));
    const std::string data = Filled(node, "data");
    // Without columns the modulo below would divide by zero.
    if (view.columns.empty() || data.empty()) return view;
    size_t index = 0;
    for (std::string& cell : Split(data, "|")) {
      // With 3 columns and 7 cells, the indices 0, 3 and 6 each open a row. A row gets all its
      // cells at once, so the last one here keeps two empty strings.
      const size_t column = index++ % view.columns.size();
      if (column == 0) view.rows.emplace_back(view.columns.size());
      view.rows.back()[column] = std::move(cell);
    }
    return view;
  }

  LogLayout::MapView Rows(pugi::xml_node node) const {
    LogLayout::MapView view;
    for (const pugi::xml_node row : node.children("row")) {
      auto& cells = view.rows.emplace_back(1, Key(row, "key"));
      // Split before the values are put in, unlike a table's data: a value with bars stays within
      // one cell.
      for (const std::string& part : Split(row.attribute("value").value(), "|")) {
        cells.push_back(LogLayout::SearchStringFromData(part, values));
      }
    }
    return view;
  }
};

}  // namespace

std::string LogLayout::SearchStringFromData(const std::string& text, const Values& values) {
  std::string filled = text.find('{') == text.npos ? TranslateKey(text) : text;
  for (const auto& [name, value] : values) {
    const std::string key = name;
    const bool isPlace = key == "x" || key == "y";
    // An empty key would be found at every position, and "x" or "y" would hit letters inside
    // ordinary words.
    if (key.empty() || isPlace || filled.find(key) == filled.npos) continue;
    const std::string words = TranslateValue(value);
    // The search goes on behind the inserted words, so a value that contains its own key is not
    // filled in again without end.
    for (size_t at = filled.find(key); at != filled.npos; at = filled.find(key, at + words.size())) {
      // This ends the work on one value only; a shorter one after it may still fit.
      if (filled.size() + words.size() > LONGEST_LOG_TEXT) break;
      filled.replace(at, key.size(), words);
    }
  }
  return filled;
}

std::optional<LogLayout> LogLayout::Of(int32_t templateId, const Values& values) {
  const auto* row = ResourceLoader::ConfigSets()._configLogTemplates.logTemplateMap.Find(templateId);
  if (row) return ReadXmaLayout(row->template_, values);
  Log::Error("can't find logtemplate by id.");
  return {};
}

std::optional<LogLayout> LogLayout::ReadXmaLayout(const std::string& xml, const Values& values) {
  pugi::xml_document document;
  if (const pugi::xml_parse_result result = document.load_string(xml.c_str()); !result) {
    Log::Error("A log's layout can't be read: {}", result.description());
    return {};
  }
  const LayoutReader read{values};
  LogLayout layout{LayoutReader::Key(document.document_element(), "title")};
  // Bare text between the elements is a node too, but its name is empty and matches no tag.
  for (const pugi::xml_node node : document.document_element().children()) {
    const std::string_view tag = node.name();
    if (tag == "text") layout.views.emplace_back(read.Event(node));
    if (tag == "reward") layout.views.emplace_back(read.Reward(node));
    if (tag == "table") layout.views.emplace_back(read.Table(node));
    if (tag == "map") layout.views.emplace_back(read.Rows(node));
  }
  return layout;
}

std::string LogLayout::Line() const {
  for (const View& view : views) {
    if (const auto* event = std::get_if<EventView>(&view)) return event->text;
  }
  return {};
}

}  // namespace kx
