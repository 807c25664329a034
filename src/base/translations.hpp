#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "base/ordered.hpp"

namespace base {

/// A text in the languages into which it was translated.
struct Translation {
  std::string key;
  OrderedMap<std::string, std::string> texts;  ///< by language: "en", "tc"
  int line = 0;                                ///< where it stands in its file

  /// In this language, or else in the one that comes first.
  const std::string& In(std::string_view language) const;
};

/// Reads a file of texts as people write them, all languages side by side. "\n" breaks a line.
///
///     # What stands above the field.
///     GIFT_CODE_TITLE
///       en: Gift code
///       tc: 禮品碼
///
/// What makes no sense is told with its line and left out.
std::vector<Translation> ReadTranslations(std::string_view file,
                                          const std::function<void(int line, const std::string& fault)>& onFault);

}  // namespace base
