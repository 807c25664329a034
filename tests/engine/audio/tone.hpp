#pragma once

#include <cmath>
#include <memory>

#include "engine/audio/clip.hpp"

namespace engine {

/// A tone in a WAV file: one channel of 8 bits at 8000 samples a second.
inline AudioClipPtr MakeTone(const std::string& name, float seconds) {
  const auto count = static_cast<uint32_t>(seconds * 8000);
  std::string bytes;
  const auto number = [&](uint32_t value, int size) {
    for (int i = 0; i < size; ++i) bytes += static_cast<char>(value >> 8 * i);
  };
  bytes += "RIFF";
  number(36 + count, 4);
  bytes += "WAVEfmt ";
  for (const auto& [value, size] : {std::pair(16u, 4), {1, 2}, {1, 2}, {8000, 4}, {8000, 4}, {1, 2}, {8, 2}})
    number(value, size);
  bytes += "data";
  number(count, 4);
  for (uint32_t i = 0; i < count; ++i) bytes += static_cast<char>(128 + 100 * std::sin(static_cast<float>(i) / 3));
  return std::make_shared<AudioClip>(name, bytes);
}

}  // namespace engine
