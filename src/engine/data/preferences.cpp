/*
 * Keeps small typed values in a text file, one line for each, with a checksum line at the end. The
 * constructor loads them into a map; getters read only the map, and a change writes the whole file
 * again. Save first keeps the present file as the former one through a hard link, so that Load has
 * something to fall back on. If neither file is whole, Load gathers the lines that can still be
 * read from both.
 */
#include "engine/data/preferences.hpp"

#include <fmt/format.h>

#include "base/log.hpp"
#include "base/text.hpp"
#include "engine/data/digest.hpp"
#include "engine/data/files.hpp"

namespace engine {

namespace fs = std::filesystem;

namespace {

// A line is a kind, a key and a value. The last one has the checksum of all before it; those of older files have none.
constexpr std::string_view INT = "int", FLOAT = "float", TEXT = "text", LAST_LINE = "end";

std::string LastLine(std::string_view lines) { return fmt::format("{}\t{:08x}\n", LAST_LINE, Crc32(lines)); }

// The search starts before the final line feed, and so finds where the last line begins. After a
// single line "int", "a", "1" that is at 8, and the checksum covers those first 8 characters. An
// empty text isn't whole.
bool IsWhole(std::string_view text) {
  const size_t end = text.rfind('\n', text.size() - 2) + 1;  // 0 for a single line
  const std::string_view last = text.substr(end);
  return last == LastLine(text.substr(0, end)) || last == std::string(LAST_LINE) + "\n";
}

// Backslashes go first; otherwise those that the other two steps add would be doubled.
std::string Escape(std::string_view text) {
  return base::Replace(base::Replace(base::Replace(text, "\\", "\\\\"), "\n", "\\n"), "\t", "\\t");
}

// Goes through in one pass, so that an escaped backslash before an n gives a backslash and an n,
// not a line feed. A lone backslash at the end stays.
std::string Unescape(std::string_view text) {
  std::string plain;
  for (size_t i = 0; i < text.size(); ++i) {
    if (text[i] != '\\' || i + 1 == text.size()) {
      plain += text[i];
      continue;
    }
    const char sign = text[++i];
    plain += sign == 'n' ? '\n' : sign == 't' ? '\t' : sign;
  }
  return plain;
}

}  // namespace

Preferences::Preferences(fs::path file) : _file(std::move(file)), _former(_file) {
  _former += ".old";
  if (!_file.parent_path().empty()) {
    std::error_code error;
    fs::create_directories(_file.parent_path(), error);  // a failure shows when a value is saved
  }
  Load();
}

template <class T>
T Preferences::Get(std::string_view key, T otherwise) const {
  const auto found = _values.find(key);
  const T* value = found == _values.end() ? nullptr : std::get_if<T>(&found->second);
  return value ? *value : otherwise;
}

int32_t Preferences::GetInt(std::string_view key, int32_t otherwise) const { return Get(key, otherwise); }
float Preferences::GetFloat(std::string_view key, float otherwise) const { return Get(key, otherwise); }
std::string Preferences::GetText(std::string_view key, std::string_view otherwise) const {
  return Get(key, std::string(otherwise));
}

void Preferences::Remove(std::string_view key) {
  const auto found = _values.find(key);
  if (found == _values.end()) return;
  _values.erase(found);
  Save();
}

// An equal value isn't written again, even if the last attempt to save failed; TrySaving does
// that. The same number as another kind counts as a change.
void Preferences::Set(std::string_view key, Value value) {
  const auto found = _values.find(key);
  if (found != _values.end() && found->second == value) return;
  _values.insert_or_assign(std::string(key), std::move(value));
  Save();
}

/// Takes over every line that can be read. Tells whether the text is whole.
bool Preferences::Read(std::string_view text, Values& values) {
  std::vector<std::string> lines = base::Split(text, "\n");
  lines.pop_back();  // what follows the last line feed: nothing, or half a line
  for (const std::string& line : lines) {
    const std::vector<std::string> parts = base::Split(line, "\t");
    if (parts.size() != 3) continue;
    const std::string key = Unescape(parts[1]);
    if (parts[0] == TEXT) values[key] = Unescape(parts[2]);
    if (const auto value = base::TryParse<int32_t>(parts[2]); value && parts[0] == INT) values[key] = *value;
    if (const auto value = base::TryParse<float>(parts[2]); value && parts[0] == FLOAT) values[key] = *value;
  }
  return IsWhole(text);
}

void Preferences::Load() {
  Values readable;
  bool isDamaged = false;
  std::error_code error;
  for (const fs::path& file : {_file, _former}) {
    if (!fs::exists(file, error)) continue;
    Values values;
    bool isWhole = false;
    base::Guard("preferences", [&] { isWhole = Read(ReadFile(file), values); });
    if (isWhole) {
      _values = std::move(values);
      if (file == _former) {
        base::Log::Warning("{} was damaged; the values before the last change hold", _file.string());
        fs::rename(_former, _file, error);  // or the next change would replace the good file by the damaged one
      }
      return;
    }
    // Keys that are there already stay, so the newer file wins: 5 in it and 3 in the former one
    // give 5.
    readable.merge(values);
    isDamaged = true;
  }
  if (isDamaged) {
    _isLossUntold = true;
    base::Log::Warning("{} is damaged; {} values could be read", _file.string(), readable.size());
    // The copy must be made now, as the next Save replaces the file.
    fs::copy_file(_file, fs::path(_file) += ".damaged", fs::copy_options::overwrite_existing, error);
  }
  _values = std::move(readable);
}

bool Preferences::TrySaving() {
  if (!_isSaved) Save();
  return _isSaved;
}

void Preferences::Save() {
  std::string text;
  for (const auto& [key, value] : _values) {
    if (const auto* number = std::get_if<int32_t>(&value)) {
      text += fmt::format("{}\t{}\t{}\n", INT, Escape(key), *number);
    } else if (const auto* real = std::get_if<float>(&value)) {
      text += fmt::format("{}\t{}\t{}\n", FLOAT, Escape(key), *real);
    } else {
      text += fmt::format("{}\t{}\t{}\n", TEXT, Escape(key), Escape(std::get<std::string>(value)));
    }
  }
  text += LastLine(text);
  std::error_code error;
  // The link can't be made while its name exists. WriteFile renames a new file over the old name,
  // so the link keeps the old bytes; writing in place would change both.
  fs::remove(_former, error);
  fs::create_hard_link(_file, _former, error);  // where the disk knows no links, there is no former file
  _isSaved = base::Guard("preferences", [&] { WriteFile(_file, text); });
}

}  // namespace engine
