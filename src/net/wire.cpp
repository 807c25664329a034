#include "net/wire.hpp"

#include "base/utf.hpp"

namespace kxio {

void Reader::Fail(const char* read) { throw MarshalException(read); }

void AppendCompact(Octets& out, int32_t number) {
  const auto x = static_cast<uint32_t>(number);
  if (x < 0x40) {
    AppendBigEndian<uint8_t>(out, x);
  } else if (x < 0x4000) {
    AppendBigEndian<uint16_t>(out, x | 0x8000);
  } else if (x < 0x20000000) {
    AppendBigEndian<uint32_t>(out, x | 0xC0000000);
  } else {
    AppendBigEndian<uint8_t>(out, 0xE0);
    AppendBigEndian<uint32_t>(out, x);
  }
}

void AppendBytes(Octets& out, std::span<const uint8_t> bytes) {
  AppendCompact(out, static_cast<int32_t>(bytes.size()));
  std::copy(bytes.begin(), bytes.end(), out.Extend(bytes.size()));
}

void AppendUtf16(Octets& out, std::string_view text) {
  const std::u16string units = base::ToUtf16(text);
  AppendBytes(out, {reinterpret_cast<const uint8_t*>(units.data()), units.size() * 2});
}

std::string ParseUtf16(std::span<const uint8_t> bytes) {
  std::u16string units(bytes.size() / 2, 0);
  std::memcpy(units.data(), bytes.data(), units.size() * 2);
  if (bytes.size() % 2) units += u'\uFFFD';
  return base::ToUtf8(units);
}

}  // namespace kxio
