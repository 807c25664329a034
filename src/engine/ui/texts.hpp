#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

/// The texts that templates name by key. The localization provides them.
class Texts {
 public:
  using Source = std::function<std::optional<std::string>(std::string_view key)>;

  /// Labels with a key follow at once. Called again when the language changes.
  static void SetSource(Source source);
  static bool HasSource();
  static bool Has(std::string_view key);
  /// An unknown key stands for itself, and the log tells of it.
  static std::string Get(std::string_view key);
  /// Grows with every source.
  static int Version();
};

}  // namespace engine
