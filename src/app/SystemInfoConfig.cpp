/*
 * Tells whether the device has a notch and how much room it takes, from built-in values that the
 * game's JSON can replace.
 */
#include "app/SystemInfoConfig.hpp"

#include "app/Cheater.hpp"
#include "app/GameUtils.hpp"
#include "engine/core/world.hpp"
#include "engine/device/device.hpp"

namespace kx {

using engine::Device;
using engine::Vec2;
using engine::World;

bool SystemInfoConfig::IsiPhoneX() {
  const std::string models =
      GameUtils::TryGetValueInGameJson<std::string>("iphoneXModel").value_or("iPhone10,3;iPhone10,6");
  // The model is sought as a part of the whole list, so the list is never split.
  return models.find(World::Current().Service<Device>().info.model) != std::string::npos ||
         Cheater::GetValue("iPhoneX");
}

Vec2 SystemInfoConfig::GetiPhoneXBangsSize() {
  if (!IsiPhoneX()) return {};
  // Each side falls back by itself.
  const auto side = [](const char* key, int64_t usual) {
    return static_cast<float>(GameUtils::TryGetValueInGameJson<int64_t>(key).value_or(usual));
  };
  return {side("iphoneXBangsSize_x", 60), side("iphoneXBangsSize_y", 430)};
}

}  // namespace kx
