/*
 * Stores bundles as single files in one folder, with name and checksum in the file name, so the
 * folder itself is the whole index. Keep verifies the bytes, lets MakeRoomFor delete the files
 * unused for longest, and then writes. Load verifies them again and renews the file's modification
 * time, which is the order MakeRoomFor goes by.
 */
#include "engine/data/bundle_store.hpp"

#include <algorithm>
#include <stdexcept>
#include <vector>

#include <fmt/format.h>

#include "base/log.hpp"
#include "engine/data/digest.hpp"
#include "engine/data/files.hpp"

namespace engine {

namespace fs = std::filesystem;

BundleStore::BundleStore(fs::path folder, int64_t maxBytes)
    : _folder(DataFolder(std::move(folder)).Root()), _maxBytes(maxBytes) {}

bool BundleStore::Has(std::string_view name, uint32_t version) const {
  std::error_code error;
  return fs::is_regular_file(PathOf(name, version), error);
}

std::optional<std::string> BundleStore::Load(std::string_view name, uint32_t version) {
  if (!Has(name, version)) return {};
  const fs::path path = PathOf(name, version);
  std::error_code error;
  std::string bytes;
  // An unreadable file and one with the wrong checksum are treated alike: it is deleted, and the
  // caller gets none, as if it had never been kept.
  if (base::Guard("bundle", [&] { bytes = ReadFile(path, _maxBytes); }) && Crc32(bytes) == version) {
    fs::last_write_time(path, fs::file_time_type::clock::now(), error);  // its last use
    return bytes;
  }
  base::Log::Warning("bundle {} was damaged on the disk and goes", path.filename().string());
  fs::remove(path, error);
  return {};
}

void BundleStore::Keep(std::string_view name, uint32_t version, std::string_view bytes) {
  if (const uint32_t crc = Crc32(bytes); crc != version) {
    throw std::invalid_argument(fmt::format("bundle {} has the checksum {}, not {}", name, crc, version));
  }
  const auto size = static_cast<int64_t>(bytes.size());
  // Checked before making room: otherwise a bundle larger than the limit would empty the store and
  // still not fit.
  if (size > _maxBytes) throw FileError(fmt::format("bundle {} has {} bytes, too many to keep", name, size));
  MakeRoomFor(size);
  WriteFile(PathOf(name, version), bytes);
}

void BundleStore::Clear() { DataFolder(_folder).Clear(); }

/// "Panels.1a2b3c4d". What has a meaning in paths is written as its code.
fs::path BundleStore::PathOf(std::string_view name, uint32_t version) const {
  std::string file;
  for (const char sign : name) {
    // The percent sign is escaped as well, so that different names never meet: "a/b" becomes
    // "a%2Fb", while a literal "a%2Fb" becomes "a%252Fb".
    const bool isPlain = sign != '/' && sign != '%' && sign != '\0';
    file += isPlain ? std::string(1, sign) : fmt::format("%{:02X}", sign);
  }
  return _folder / fmt::format("{}.{:08x}", file, version);
}

void BundleStore::MakeRoomFor(int64_t bytes) {
  struct Kept {
    fs::file_time_type lastUse;
    int64_t size;
    fs::path path;
  };
  std::vector<Kept> all;
  // The total starts with the newcomer. With a limit of 100, files of 40 and 50 and 30 new bytes
  // it is 120; deleting the older file of 40 brings it to 80, and the loop ends.
  int64_t total = bytes;
  for (const auto& entry : fs::directory_iterator(_folder)) {
    all.push_back({entry.last_write_time(), static_cast<int64_t>(entry.file_size()), entry.path()});
    total += all.back().size;
  }
  std::sort(all.begin(), all.end(), [](const Kept& a, const Kept& b) { return a.lastUse < b.lastUse; });
  for (const Kept& oldest : all) {
    if (total <= _maxBytes) break;
    base::Log::Info("bundle {} makes room", oldest.path.filename().string());
    fs::remove(oldest.path);
    total -= oldest.size;
  }
}

}  // namespace engine
