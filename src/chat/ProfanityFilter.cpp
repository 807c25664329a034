/*
 * Matches phrases in two ways: EndOfMatch tries a pattern with wildcards at each position, between
 * word edges, and a plain search finds the phrase as it is written. Clean replaces what either
 * finds, phrase by phrase, so later phrases see the text as the earlier ones left it. HasProfanity
 * only looks, and is stricter, since its plain search ignores case.
 */
#include "chat/ProfanityFilter.hpp"

#include <algorithm>

#include "base/text.hpp"
#include "base/utf.hpp"

namespace kx {
namespace {

using Units = std::u16string_view;

std::u16string Lowered(std::string_view text) { return base::ToUtf16(base::ToLower(text)); }

/// Whether a word begins or ends there.
bool IsEdge(Units text, size_t at) {
  const bool isAfterWord = at > 0 && base::IsWordCharacter(text[at - 1]);
  const bool isBeforeWord = at < text.size() && base::IsWordCharacter(text[at]);
  return isAfterWord != isBeforeWord;
}

/// Where the shortest match from `at` on ends; `at` itself when there is none.
size_t EndOfMatch(Units text, size_t at, Units pattern) {
  const size_t start = at;
  if (!IsEdge(text, start)) return start;
  size_t next = 0;
  // afterStar is the place in the pattern behind the last star, runEnd the end of the text that
  // this star has taken. A star starts with nothing and grows by one after each failure, which
  // makes the match the shortest. For "b*d" in "bad" the star is first empty, "a" isn't "d", so it
  // takes the "a", and the match ends at 3.
  size_t afterStar = Units::npos, runEnd = 0;
  while (true) {
    if (next == pattern.size()) {
      // A pattern that is used up inside a word isn't a match yet; a star may still grow until the
      // word ends.
      if (IsEdge(text, at)) return at;
    } else if (pattern[next] == u'*') {
      afterStar = ++next;
      runEnd = at;
      continue;
    } else if (at < text.size() && (pattern[next] == u'?' ? text[at] != u'\n' : text[at] == pattern[next])) {
      ++next;
      ++at;
      continue;
    }
    // The last star takes one more.
    if (afterStar == Units::npos || runEnd == text.size() || text[runEnd] == u'\n') return start;
    next = afterStar;
    at = ++runEnd;
  }
}

}  // namespace

ProfanityFilter::ProfanityFilter(const std::vector<std::string>& blackListWords) {
  for (const std::string& word : blackListWords) {
    // Clean's plain search would find an empty phrase at every position and never end.
    if (word.empty()) continue;
    const std::u16string lower = Lowered(word);
    // The bool serves as an offset: "*bad" gets the pattern "bad". With its star a match could
    // begin at an earlier word and swallow all up to the phrase.
    _phrases.push_back({base::ToUtf16(word), lower, lower.substr(lower.starts_with(u'*'))});
  }
}

std::string ProfanityFilter::Clean(std::string_view text, bool isStarred) const {
  // Places found in `lower` are used in `units` too, so both must stay equally long; `replace`
  // makes each change in both and returns the place behind it.
  std::u16string units = base::ToUtf16(text), lower = Lowered(text);
  const auto replace = [&](size_t at, size_t count, size_t stars) {
    const std::u16string by(isStarred ? stars : 0, u'*');
    units.replace(at, count, by);
    lower.replace(at, count, by);
    return at + by.size();
  };
  for (const Phrase& phrase : _phrases) {
    for (size_t at = 0; at < lower.size();) {
      const size_t length = EndOfMatch(lower, at, phrase.pattern) - at;
      // A whole word gets as many stars as it has units, a phrase inside another word always
      // three. With the phrase "spam", "Spam spammer" becomes "**** ***mer".
      at = length > 0 ? replace(at, length, length) : at + 1;
    }
    for (size_t at = 0; (at = units.find(phrase.text, at)) != units.npos;) at = replace(at, phrase.text.size(), 3);
  }
  return base::ToUtf8(units);
}

bool ProfanityFilter::HasProfanity(std::string_view text) const {
  if (!_phrases.empty() && text.find('*') != text.npos) return true;  // what was starred out once
  const std::u16string lower = Lowered(text);
  return std::ranges::any_of(_phrases, [&](const Phrase& phrase) {
    // Here "*" and "?" in the phrase are ordinary characters; they are wildcards only in the
    // pattern below.
    if (lower.find(phrase.lower) != lower.npos) return true;
    for (size_t at = 0; at < lower.size(); ++at) {
      if (EndOfMatch(lower, at, phrase.pattern) > at) return true;
    }
    return false;
  });
}

}  // namespace kx
