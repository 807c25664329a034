#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace kx {

/// Finds phrases in what players write: as whole words in any letter case, and inside other words as they are written.
/// In a phrase "*" stands for any run of characters and "?" for one.
class ProfanityFilter {
 public:
  explicit ProfanityFilter(const std::vector<std::string>& blackListWords);

  /// With stars in place of each phrase.
  std::string CleanTextProfanity(std::string_view text) const { return Clean(text, true); }
  /// Without the phrases.
  std::string CleanTextProfanityEmpty(std::string_view text) const { return Clean(text, false); }
  /// Also for phrases inside other words, in any letter case.
  bool HasProfanity(std::string_view text) const;

 private:
  struct Phrase {
    std::u16string text, lower;
    std::u16string pattern;  ///< for whole words
  };

  std::string Clean(std::string_view text, bool isStarred) const;

  std::vector<Phrase> _phrases;
};

}  // namespace kx
