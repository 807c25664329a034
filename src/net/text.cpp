#include "net/text.hpp"

#include <ostream>

#include "net/wire.hpp"

namespace kxio {

Localization& Localization::instance() {
  static Localization instance;
  return instance;
}

size_t Text::Length() const { return Utf16Length(_stored); }

int32_t Text::GetHashCode() const {
  Octets units;
  AppendUtf16(units, _stored);
  Reader reader(units.Used());
  const auto bytes = reader.Bytes("Unmarshal_string");
  uint32_t hash = 0;
  for (size_t i = 0; i < bytes.size(); i += 2) hash = hash * 31 + (bytes[i] | bytes[i + 1] << 8);
  return static_cast<int32_t>(hash);
}

std::ostream& operator<<(std::ostream& out, const Text& text) { return out << text._stored; }

}  // namespace kxio
