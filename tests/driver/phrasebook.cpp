/*
 * Translates what a test expects to read into the language of PLAY_IN. The phrases of the game's
 * text files are loaded once, at the first question that needs them, and each English text is
 * compared with all of them, literally and as a pattern with places. What stands in a place is
 * translated in the same way, and the answers are kept for the rest of the run.
 */
#include "tests/driver/phrasebook.hpp"

#include <cstdlib>
#include <filesystem>
#include <map>
#include <optional>

#include "base/text.hpp"
#include "base/translations.hpp"
#include "engine/data/files.hpp"
#include "engine/draw/text.hpp"

namespace engine {
namespace {

using namespace base;

struct Phrase {
  std::string english, other;
};

const std::vector<Phrase>& Phrases() {
  // The folders are relative, so the tests have to run where assets lies; a missing folder throws.
  static const auto phrases = [] {
    std::vector<Phrase> all;
    for (const char* folder : {"assets/texts", "assets/builtin"}) {
      for (const auto& file : std::filesystem::directory_iterator(folder)) {
        if (file.path().extension() != ".txt" || file.path().stem() == "config") continue;
        for (const auto& text : ReadTranslations(ReadFile(file.path()), [](int, const std::string&) {}))
          all.push_back({StripMarkup(text.In("en")), StripMarkup(text.In(Phrasebook::Language()))});
      }
    }
    return all;
  }();
  return phrases;
}

/// What stands in the places of a pattern such as "Mails deleted: {0}", by their numbers.
std::optional<std::map<std::string, std::string>> Match(std::string_view pattern, std::string_view text) {
  std::map<std::string, std::string> values;
  while (!pattern.empty()) {
    const size_t place = pattern.find('{');
    const std::string_view before = pattern.substr(0, place);
    if (!text.starts_with(before)) return {};
    text.remove_prefix(before.size());
    if (place == pattern.npos) break;
    const size_t end = pattern.find('}', place);
    if (end == pattern.npos) return {};
    const std::string_view name = pattern.substr(place + 1, end - place - 1);
    pattern.remove_prefix(end + 1);
    const std::string_view after = pattern.substr(0, pattern.find('{'));
    // A place reaches to the first occurrence of what follows it, or to the end: for "Mails
    // deleted: {0}" and "Mails deleted: 12", the place 0 holds "12".
    const size_t length = after.empty() ? text.size() : text.find(after);
    if (length == text.npos) return {};
    // A format after a colon isn't part of the name: "{0:N0}" is kept as "0".
    values[std::string(name.substr(0, name.find(':')))] = text.substr(0, length);
    text.remove_prefix(length);
  }
  // Text left over means no match, and neither is a pattern without places one.
  return text.empty() && !values.empty() ? std::optional(values) : std::nullopt;
}

}  // namespace

const std::string& Phrasebook::Language() {
  static const std::string language = std::getenv("PLAY_IN") ? std::getenv("PLAY_IN") : "";
  return language;
}

std::vector<std::string> Phrasebook::Readings(const std::string& english) {
  if (Language().empty()) return {english};
  static std::map<std::string, std::vector<std::string>> known;
  if (const auto found = known.find(english); found != known.end()) return found->second;
  std::vector<std::string> readings = {english};
  for (const Phrase& phrase : Phrases()) {
    if (phrase.english == english) readings.push_back(phrase.other);
    // A bare "{0}" would match every text with the whole of it as its value, and Readings would
    // ask itself the same question without end.
    if (phrase.english.size() < 5 || phrase.english.find('{') == phrase.english.npos) continue;
    const auto values = Match(phrase.english, english);
    if (!values) continue;
    std::string text = phrase.other;
    // The last reading is the translation if there is one, else the value itself, such as a
    // number.
    for (const auto& [name, value] : *values) text = Replace(text, "{" + name + "}", Readings(value).back());
    readings.push_back(text);
  }
  return known[english] = readings;
}

}  // namespace engine
