#pragma once

#include <optional>

#include "base/numbers.hpp"
#include "engine/ui.hpp"

namespace kx {

/// The validator of fields for counts: digits, and no 0 in front.
inline char32_t ValidateCount(const std::string&, int position, char32_t character) {
  return character >= (position == 0 ? '1' : '0') && character <= '9' ? character : 0;
}

/// None while the field is empty. It is wide enough for whatever is typed beyond the largest count.
inline std::optional<int64_t> CountIn(const engine::TextInput& field) { return base::TryParse<int64_t>(field.Text()); }

}  // namespace kx
