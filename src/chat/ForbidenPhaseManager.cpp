/*
 * Checks and cleans texts against the table of forbidden phrases. Most of it goes through one
 * ProfanityFilter, which Filter builds on first use and again when the config sets are another
 * object; RemoveForbidenPhaseByReplace reads the table itself with simpler rules. Both forms of
 * CheckHasForbidenPhase get their reasons from FaultsOf and differ in how they report them.
 * Lengths are measured in UTF-16 units, with extra weight for wide characters.
 */
#include "chat/ForbidenPhaseManager.hpp"

#include <algorithm>
#include <array>

#include "base/text.hpp"
#include "base/utf.hpp"
#include "config/client.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

bool IsIdeograph(char16_t unit) { return unit >= 0x4E00 && unit <= 0x9FA5; }
// Setting bit 32 turns an ASCII capital into its small letter, 'A' (0x41) into 'a' (0x61), so one
// range serves for both.
bool IsAsciiLetter(char16_t unit) { return (unit | 32) >= 'a' && (unit | 32) <= 'z'; }

bool IsRoleName(std::u16string_view name) {
  constexpr size_t LONGEST = 32;
  return !name.empty() && name.size() <= LONGEST && std::ranges::all_of(name, [](char16_t unit) {
    return IsIdeograph(unit) || IsAsciiLetter(unit) || (unit >= '0' && unit <= '9');
  });
}

/// Characters beyond Latin count twice, but only next to an ideograph or an "a": the servers measure names alike.
int Length(std::u16string_view units) {
  const auto countsTwice = [](char16_t unit) { return IsIdeograph(unit) || unit == 'a'; };
  // One ideograph or small "a" anywhere in the text is enough to make all units from 0x100 on
  // count twice. A Cyrillic letter with "b" measures 2, with "a" it measures 3.
  const auto wide = std::ranges::any_of(units, countsTwice)
                        ? std::ranges::count_if(units, [](char16_t unit) { return unit >= 0x100; })
                        : 0;
  return static_cast<int>(units.size()) + static_cast<int>(wide);
}

}  // namespace

void ForbidenPhaseManager::InitData() {
  std::vector<std::string> phrases;
  for (const auto& row : ResourceLoader::ConfigSets().GetConfig<path::TForbiddenPhrase>()) {
    phrases.push_back(row.phrase.Get());
  }
  _pf.emplace(phrases);
  // Must be set together with the filter: Filter dereferences _pf unchecked once this address
  // matches.
  _tables = &ResourceLoader::ConfigSets();
}

const ProfanityFilter& ForbidenPhaseManager::Filter() {
  if (_tables != &ResourceLoader::ConfigSets()) InitData();
  return *_pf;
}

std::string ForbidenPhaseManager::RemoveForbidenPhaseByReplace(const std::string& msg) {
  // The added spaces let a phrase at the very beginning or end match as a whole word too.
  const std::string words = " " + base::ToLower(msg) + " ";
  for (const auto& row : ResourceLoader::ConfigSets().GetConfig<path::TForbiddenPhrase>()) {
    const std::string phrase = row.phrase.Get();
    if (phrase.empty()) continue;
    // The first byte decides for the whole phrase. Those that don't begin with an ASCII letter,
    // such as Chinese ones, are searched anywhere in the text and in their exact case.
    const bool isLatin = IsAsciiLetter(static_cast<unsigned char>(phrase[0]));
    const bool isFound =
        isLatin ? words.find(" " + base::ToLower(phrase) + " ") != words.npos : msg.find(phrase) != msg.npos;
    if (isFound) return {};
  }
  return msg;
}

std::vector<std::string> ForbidenPhaseManager::FaultsOf(const std::string& msg, bool isRoleName) {
  std::vector<std::string> faults;
  if (msg.empty()) return faults;
  // A name that is too long isn't checked for its letters as well, so length and letters give one
  // fault at most. The search for phrases below runs in either case and may add a second.
  if (isRoleName && LenStr(msg) > LIMIT_LEN) {
    faults.push_back(Localization::Get("CREATE_CHARACTER_ERROR"));
  } else if (isRoleName && !IsRoleName(base::ToUtf16(msg))) {
    faults.push_back(Localization::Get("CREATE_CHARACTER_NOT_NULL"));
  }
  if (HasBlockWords(msg)) faults.push_back(Localization::Get("CREATE_CHARACTER_NOT_NULL"));
  return faults;
}

bool ForbidenPhaseManager::CheckHasForbidenPhase(const std::string& msg, std::string& error, bool isRoleName) {
  const auto faults = FaultsOf(msg, isRoleName);
  // Without a fault `error` keeps its former value. With two, the forbidden phrase wins, as it is
  // added last.
  if (!faults.empty()) error = faults.back();
  return !faults.empty();
}

bool ForbidenPhaseManager::CheckHasForbidenPhase(const std::string& msg, bool isRoleName) {
  const auto faults = FaultsOf(msg, isRoleName);
  for (const std::string& fault : faults) UIManager::ShowErrorMessage(fault);
  return !faults.empty();
}

int ForbidenPhaseManager::LenStr(std::string_view str) { return Length(base::ToUtf16(str)); }

std::string ForbidenPhaseManager::GetRightString(std::string_view text, int limitNum) {
  std::u16string units = base::ToUtf16(text);
  // Measured anew after each cut, because losing the last ideograph can make the rest narrower: a
  // Cyrillic letter before an ideograph measures 4, the letter alone 1. A limit of 0 gives an
  // empty text.
  while (!units.empty() && Length(units) > limitNum) {
    units.pop_back();
    // Half a character is none.
    if (!units.empty() && units.back() >= 0xD800 && units.back() < 0xDC00) units.pop_back();
  }
  return base::ToUtf8(units);
}

}  // namespace kx
