#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/data/json.hpp"

namespace kx {

/// Small helpers that all of the game shares.
struct GameUtils {
  /// The game settings that the gateway sent, a JSON object. Any other text takes them away; one that is no JSON is
  /// logged and changes nothing.
  static void SetGameJson(std::string_view json);

  /// A game setting, if it is there and of this kind: bool, int64_t, double or std::string. One for the build's store
  /// channel alone, "device_pauseTime", goes before the general "pauseTime".
  template <class T>
  static std::optional<T> TryGetValueInGameJson(std::string_view key) {
    const auto own = TryGetValueInGameJsonInternal<T>(StoreChannel() + "_" + std::string(key));
    return own ? own : TryGetValueInGameJsonInternal<T>(key);
  }

  /// A size for people: "1023B", "1KB", "1.50MB".
  static std::string GetComputeSize(int64_t size);

 private:
  static const engine::Json& GameJson();
  static std::string StoreChannel();

  template <class T>
  static std::optional<T> TryGetValueInGameJsonInternal(std::string_view key) {
    auto value = engine::FindJson<T>(GameJson(), key);
    if constexpr (std::same_as<T, double>) {
      if (const auto whole = engine::FindJson<int64_t>(GameJson(), key)) value = static_cast<double>(*whole);
    }
    return value;
  }
};

}  // namespace kx
