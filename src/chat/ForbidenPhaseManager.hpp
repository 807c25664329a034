#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/per_world.hpp"
#include "chat/ProfanityFilter.hpp"

namespace kx {

class ConfigSets;

/// What every text has to pass that a player writes for others to read. The phrases stand in the table
/// "tforbidden_phrase".
///
///     if (ForbidenPhaseManager::CheckHasForbidenPhase(name, true)) return;  // he has been told why
///     Send(ForbidenPhaseManager::ReplaceForbidenPhase(message));
class ForbidenPhaseManager {
 public:
  static constexpr int LIMIT_LEN = 16;  ///< the longest name of a role

  /// Without forbidden phrases, and with stars in their place.
  static std::string RemoveForbidenPhase(const std::string& msg) { return Filter().CleanTextProfanityEmpty(msg); }
  static std::string ReplaceForbidenPhase(const std::string& msg) { return Filter().CleanTextProfanity(msg); }
  static bool HasBlockWords(const std::string& msg) { return Filter().HasProfanity(msg); }
  /// Empty when the text holds a forbidden phrase. Phrases in Latin letters count as whole words only.
  static std::string RemoveForbidenPhaseByReplace(const std::string& msg);

  /// Whether a text can't be used, and tells the player why not. Names of roles also have their length and letters.
  static bool CheckHasForbidenPhase(const std::string& msg, bool isRoleName);
  /// The same without telling the player: `error` gets the last reason.
  static bool CheckHasForbidenPhase(const std::string& msg, std::string& error, bool isRoleName);

  /// The length that people see, where a Chinese character is as wide as two letters.
  static int LenStr(std::string_view str);
  /// As much of the beginning as is no longer than that.
  static std::string GetRightString(std::string_view text, int limitNum);

 private:
  static const ProfanityFilter& Filter();
  static std::vector<std::string> FaultsOf(const std::string& msg, bool isRoleName);
  static void InitData();

  static inline auto& _pf = base::PerWorld<std::optional<ProfanityFilter>>();
  static inline auto& _tables = base::PerWorld<const ConfigSets*>();  ///< that it was made from
};

}  // namespace kx
