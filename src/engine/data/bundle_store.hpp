#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

constexpr int64_t MAX_BUNDLE_STORE_BYTES = 350 << 20;

/// Keeps downloaded bundles on the disk by name and version, wherever they came from. A bundle's version is the CRC-32
/// of its bytes. When the store is full, the bundles go that were used the longest time ago.
class BundleStore {
 public:
  explicit BundleStore(std::filesystem::path folder, int64_t maxBytes = MAX_BUNDLE_STORE_BYTES);

  bool Has(std::string_view name, uint32_t version) const;

  /// None when it is not here or was damaged on the disk.
  std::optional<std::string> Load(std::string_view name, uint32_t version);

  /// Throws std::invalid_argument when the bytes are not those of this version, and FileError when they cannot be kept.
  void Keep(std::string_view name, uint32_t version, std::string_view bytes);

  void Clear();

 private:
  std::filesystem::path PathOf(std::string_view name, uint32_t version) const;
  void MakeRoomFor(int64_t bytes);

  std::filesystem::path _folder;
  int64_t _maxBytes;
};

}  // namespace engine
