/*
 * Reads colours written in hexadecimal digits.
 */
#include "engine/draw/color.hpp"

#include <charconv>

namespace engine {

std::optional<Color> ParseColor(std::string_view text) {
  if (text.starts_with('#')) text.remove_prefix(1);
  if (text.size() != 6 && text.size() != 8) return {};
  uint32_t value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, 16);
  // The number must use up the whole text: "0x1234" stops at the x and gives nothing, as any other
  // stray character does.
  if (error != std::errc() || end != text.data() + text.size()) return {};
  return text.size() == 6 ? Rgb(value) : Rgb(value >> 8, (value & 255) / 255.f);
}

}  // namespace engine
