/*
 * Runs tester commands on the client: the constructor files each action under a digest from
 * CommonConfig, and SetCheatCode looks up the digest of the text it gets.
 */
#include "app/testers/CheatConfig.hpp"

#include "app/CommonConfig.hpp"
#include "base/per_world.hpp"
#include "battlefield/situation/SitutationManager.hpp"
#include "engine/data/digest.hpp"

namespace kx {

CheatConfig& CheatConfig::Instance() {
  static auto& instance = base::PerWorld<std::unique_ptr<CheatConfig>>();
  // The constructor is private; the first call in a world makes that world's instance.
  if (!instance) instance.reset(new CheatConfig);
  return *instance;
}

CheatConfig::CheatConfig() {
  const CommonConfig& config = CommonConfig::Instance();
  _commands.Set(config.CheatOpenAllView(), [this] { BOpenAllView = !BOpenAllView; });
  _commands.Set(config.CheatRefreshMap(), [] {
    if (const auto situation = SitutationManager::Instance()) situation->ResetLastTime();
  });
}

bool CheatConfig::SetCheatCode(const std::string& code) {
  const auto* command = _commands.Find(engine::Md5(code));
  if (command) (*command)();
  return command != nullptr;
}

}  // namespace kx
