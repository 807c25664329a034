/*
 * Finds out how long a sound lasts from its raw bytes, without decoding it. The constructor tells
 * Ogg from WAV by the first four bytes and lets the matching helper work out the seconds. The
 * helpers answer 0 for what they can't read, so a single check for a positive length at the end
 * refuses such input.
 */
#include "engine/audio/clip.hpp"

#include <cstdint>
#include <stdexcept>
#include <string_view>

namespace engine {
namespace {

/// A whole number whose lowest byte comes first; 0 behind the end.
uint64_t NumberAt(std::string_view bytes, size_t at, int size) {
  // The second test subtracts only once `at` is known to lie within the bytes, so it can't wrap
  // around.
  if (at > bytes.size() || bytes.size() - at < static_cast<size_t>(size)) return 0;
  uint64_t number = 0;
  for (int i = size - 1; i >= 0; --i) number = number << 8 | static_cast<uint8_t>(bytes[at + static_cast<size_t>(i)]);
  return number;
}

/// Seconds: the last page tells how many samples there are. 0 when it is no such file.
double LengthOfOgg(std::string_view bytes) {
  constexpr std::string_view HEAD = "\x01vorbis";
  const size_t head = bytes.substr(0, 256).find(HEAD), last = bytes.rfind("OggS");
  if (head == bytes.npos) return 0;
  const uint64_t rate = NumberAt(bytes, head + HEAD.size() + 5, 4);
  // The last page holds its sample position 6 bytes in: 96000 samples at a rate of 48000 give 2
  // seconds.
  return rate == 0 ? 0 : static_cast<double>(NumberAt(bytes, last + 6, 8)) / static_cast<double>(rate);
}

double LengthOfWav(std::string_view bytes) {
  uint64_t bytesASecond = 0;
  // The chunks begin behind the 12 bytes of the RIFF header.
  for (size_t at = 12; at + 8 <= bytes.size();) {
    const std::string_view kind = bytes.substr(at, 4);
    const uint64_t size = NumberAt(bytes, at + 4, 4);
    if (kind == "fmt ") bytesASecond = NumberAt(bytes, at + 16, 4);
    if (kind == "data") return bytesASecond == 0 ? 0 : static_cast<double>(size) / static_cast<double>(bytesASecond);
    // Chunks are padded to an even size: one of 5 bytes takes 8 + 5 + 1 = 14.
    at += 8 + size + size % 2;
  }
  return 0;
}

}  // namespace

AudioClip::AudioClip(std::string name, std::string bytes) : _name(std::move(name)), _bytes(std::move(bytes)) {
  const bool isOgg = _bytes.starts_with("OggS"), isWav = _bytes.starts_with("RIFF");
  _length = static_cast<float>(isOgg ? LengthOfOgg(_bytes) : isWav ? LengthOfWav(_bytes) : 0);
  if (!(_length > 0)) throw std::invalid_argument(_name + " is no sound in an Ogg or WAV file");
}

}  // namespace engine
