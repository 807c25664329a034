#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>

namespace engine {

struct ArchiveError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

constexpr int64_t MAX_ARCHIVE_BYTES = 1 << 30;

/// Unpacks a zip archive held in memory and hands over entry by entry, in the archive's order; folders are left out.
/// Throws at the first entry that is damaged, whose name leads out of a folder, or with which the entries together
/// would have more than `maxBytes`. Earlier ones stay handed over.
void Unpack(std::string_view archive, const std::function<void(const std::string& name, std::string bytes)>& take,
            int64_t maxBytes = MAX_ARCHIVE_BYTES);

/// A zip archive with these entries: names and bytes.
std::string Pack(std::span<const std::pair<std::string, std::string>> entries);

}  // namespace engine
