/*
 * Reads the built-in settings text into a map of strings and answers from it. A few getters ask
 * the gateway's game JSON first and fall back to the map.
 */
#include "app/CommonConfig.hpp"

#include "app/GameUtils.hpp"
#include "base/per_world.hpp"
#include "base/text.hpp"
#include "resources/BuiltIn.hpp"

namespace kx {

CommonConfig& CommonConfig::Instance() {
  static auto& instance = base::PerWorld<std::optional<CommonConfig>>();
  // Filled on the first call; a file that can't be read leaves every setting empty.
  if (!instance) instance.emplace(BuiltIn::Read("config.txt").value_or(""));
  return *instance;
}

void CommonConfig::LoadData(std::string_view text) {
  for (const std::string& line : base::SplitFilled(base::Trim(text), "\r\n")) {
    const size_t colon = line.find(':');
    // Splits at the first colon only, so "a:b:c" gives the key "a" and the value "b:c".
    if (line[0] != '#' && colon != line.npos) Set(line.substr(0, colon), line.substr(colon + 1));
  }
}

std::string CommonConfig::Get(std::string_view key) const {
  const std::string* value = _dataMap.Find(key);
  return value ? *value : "";
}

std::string CommonConfig::GetOrSent(const std::string& key) const {
  return GameUtils::TryGetValueInGameJson<std::string>("buildConfig_" + key).value_or(Get(key));
}

std::string CommonConfig::DisplayVersion() const { return GetOrSent("displayVersion"); }
int64_t CommonConfig::TesterCode() const { return base::ParseOr<int64_t>(Get("testerCode"), 0); }

bool CommonConfig::BRelease() const {
  return GameUtils::TryGetValueInGameJson<bool>("buildConfig_release").value_or(Is("bRelease"));
}

}  // namespace kx
