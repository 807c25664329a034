/*
 * Reads a hand-written list of keys and their texts in one pass over the lines, then drops the
 * entries that can't be used. An unindented line opens a translation, and the indented lines below
 * it add their texts to the one opened last. Faults go to the caller's callback and don't stop the
 * reading.
 */
#include "base/translations.hpp"

#include <algorithm>

#include "base/text.hpp"
#include "base/utf.hpp"

namespace base {
namespace {

bool IsLanguage(std::string_view name) {
  return !name.empty() &&
         std::all_of(name.begin(), name.end(), [](char letter) { return letter >= 'a' && letter <= 'z'; });
}

}  // namespace

const std::string& Translation::In(std::string_view language) const {
  static const std::string none;
  const std::string* text = texts.Find(language);
  return text ? *text : texts.IsEmpty() ? none : texts.begin()->second;
}

std::vector<Translation> ReadTranslations(std::string_view file,
                                          const std::function<void(int line, const std::string& fault)>& onFault) {
  std::vector<Translation> all;
  int number = 0;
  file = WithoutByteOrderMark(file);
  while (!file.empty()) {
    ++number;
    const std::string_view line = file.substr(0, file.find('\n'));
    // The last line may end without a newline, so the step is capped at what is left.
    file.remove_prefix(std::min(line.size() + 1, file.size()));
    const std::string_view content = Trim(line);
    if (content.empty() || content.front() == '#') continue;
    if (line.front() != ' ' && line.front() != '\t') {
      // Archives part keys from texts by a comma.
      if (content.find(',') != content.npos) onFault(number, "a key has no comma");
      // A key with a comma is added all the same, so that the texts below it don't land on the key
      // above. The last pass drops it.
      all.push_back({std::string(content), {}, number});
      continue;
    }
    const size_t colon = content.find(':');
    const std::string_view language = Trim(content.substr(0, colon));
    if (colon == content.npos || !IsLanguage(language)) {
      onFault(number, "this is no \"language: text\"");
    } else if (all.empty()) {
      onFault(number, "this text has no key above it");
    } else if (all.back().texts.Contains(language)) {
      onFault(number, all.back().key + " has a text in this language already");
    } else {
      // Trimming comes before the replacement, so a line break written at the end of a text stays.
      all.back().texts.Add(std::string(language), Replace(Trim(content.substr(colon + 1)), "\\n", "\n"));
    }
  }
  std::erase_if(all, [&](const Translation& translation) {
    const bool isEmpty = translation.texts.IsEmpty();
    if (isEmpty) onFault(translation.line, translation.key + " has no text");
    return isEmpty || translation.key.find(',') != std::string::npos;
  });
  return all;
}

}  // namespace base
