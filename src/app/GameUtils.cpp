#include "app/GameUtils.hpp"

#include <fmt/format.h>

#include "app/CommonConfig.hpp"
#include "base/log.hpp"

namespace kx {
namespace {

engine::Json& TheGameJson() {
  static engine::Json json;
  return json;
}

}  // namespace

void GameUtils::SetGameJson(std::string_view json) {
  base::Guard("GameUtils", [&] { TheGameJson() = engine::ParseJson(json); });
}

const engine::Json& GameUtils::GameJson() { return TheGameJson(); }
std::string GameUtils::StoreChannel() { return CommonConfig::Instance().StoreChannel(); }

std::string GameUtils::GetComputeSize(int64_t size) {
  constexpr int64_t KB = 1 << 10, MB = 1 << 20, GB = 1 << 30;
  const auto hundredths = [&](int64_t smaller) { return size / smaller * 100 / 1024 % 100; };
  if (size < KB) return fmt::format("{}B", size);
  if (size < MB) return fmt::format("{}KB", size / KB);
  if (size < GB) return fmt::format("{}.{:02}MB", size / MB, hundredths(KB));
  return fmt::format("{}.{:02}GB", size / GB, hundredths(MB));
}

}  // namespace kx
