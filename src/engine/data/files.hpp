#pragma once

#include <cstdint>
#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <string>
#include <string_view>

namespace engine {

/// A file could not be read or written. The text names the file and the reason.
struct FileError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

/// A file whose checksum tells that its bytes are not those that were written.
struct DamagedFile : FileError {
  using FileError::FileError;
};

constexpr int64_t MAX_FILE_BYTES = 256 << 20;

/// A whole file. Throws when it is missing, unreadable or longer than `maxBytes`.
std::string ReadFile(const std::filesystem::path& path, int64_t maxBytes = MAX_FILE_BYTES);

/// Writes a whole file, or throws and leaves the old one as it was. It is on the disk when this returns.
void WriteFile(const std::filesystem::path& path, std::string_view bytes);

// The same with a checksum behind the bytes, on a line of its own. A file that has none is an older one, and is read as
// it stands. A wrong one throws a DamagedFile.
std::string ReadChecked(const std::filesystem::path& path, int64_t maxBytes = MAX_FILE_BYTES);
void WriteChecked(const std::filesystem::path& path, std::string_view bytes);

/// A relative name that stays below the folder it is joined to: "icons/tank.png", but neither "/tmp/x" nor "a/../../x".
bool IsInnerName(std::string_view name);

/// The folder where the game keeps its files. Names may hold sub-folders, which come to be when needed;
/// a name that leads out of the folder throws. Whole files carry their checksum, and a damaged one throws when it is
/// read.
class DataFolder {
 public:
  /// The folder belongs to the game alone: `Clear` empties it.
  explicit DataFolder(std::filesystem::path root);

  const std::filesystem::path& Root() const { return _root; }

  bool Has(std::string_view name) const;
  bool IsEmpty() const;
  /// Throws when nothing more can be kept here or in a folder below it: they belong to others, or the disk is full.
  void RequireRoom() const;
  int64_t Size(std::string_view name) const;

  std::string Read(std::string_view name, int64_t maxBytes = MAX_FILE_BYTES) const;
  void Write(std::string_view name, std::string_view bytes);

  /// A new text file that grows piece by piece. A piece can be read once it is flushed, and one that fails throws.
  std::ofstream Create(std::string_view name);

  /// A missing file is no error.
  void Remove(std::string_view name);
  void Clear();

 private:
  std::filesystem::path PathOf(std::string_view name) const;

  std::filesystem::path _root;
};

}  // namespace engine
