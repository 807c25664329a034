/*
 * Holds the one Localization, made at first use, and the parts of Text that need the UTF helpers.
 */
#include "net/text.hpp"

#include <ostream>

#include "base/text.hpp"
#include "base/utf.hpp"

namespace kxio {

Localization& Localization::instance() {
  static Localization instance;
  return instance;
}

std::string Text::Verbatim() const { return base::Verbatim(_stored); }

size_t Text::Length() const { return base::LengthInUnits(_stored); }

int32_t Text::GetHashCode() const {
  uint32_t hash = 0;
  // Wraps as unsigned; "ab" gives 97 * 31 + 98 = 3105.
  for (char16_t unit : base::ToUtf16(_stored)) hash = hash * 31 + unit;
  return static_cast<int32_t>(hash);
}

std::ostream& operator<<(std::ostream& out, const Text& text) { return out << text._stored; }

}  // namespace kxio
