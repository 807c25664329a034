/*
 * Reads and writes whole files, and keeps a folder of them under relative names. A write goes to a
 * draft beside the target, is flushed to the disk and then renamed over it, so that a reader finds
 * either the old bytes or the new ones. The checked pair adds a checksum line on the way out, and
 * on the way in tests it and takes it off. DataFolder puts this below one root, and sends the
 * names it is given through PathOf before it touches the disk.
 */
#include "engine/data/files.hpp"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#include <cerrno>
#include <cstring>

#include <fmt/format.h>

#include "base/text.hpp"
#include "engine/data/digest.hpp"

namespace engine {

namespace fs = std::filesystem;

namespace {

[[noreturn]] void Fail(std::string_view doing, const fs::path& path, int error) {
  throw FileError(fmt::format("cannot {} {}: {}", doing, path.string(), std::strerror(error)));
}

void Check(const std::error_code& error, std::string_view doing, const fs::path& path) {
  if (error) throw FileError(fmt::format("cannot {} {}: {}", doing, path.string(), error.message()));
}

void MakeFolder(const fs::path& folder) {
  std::error_code error;
  fs::create_directories(folder, error);
  Check(error, "make the folder", folder);
}

struct OpenFile {
  OpenFile(const fs::path& path, int flags) : number(::open(path.c_str(), flags | O_CLOEXEC, 0644)) {}
  ~OpenFile() {
    if (number >= 0) ::close(number);
  }
  const int number;
};

// One write may take only part of the bytes: of 100, say 60, and the last 40 go into the next
// round. One that a signal interrupts is tried again. On false, errno holds the reason, from write
// or from fsync.
bool WriteAll(int file, std::string_view bytes) {
  while (!bytes.empty()) {
    const ssize_t written = ::write(file, bytes.data(), bytes.size());
    if (written < 0 && errno != EINTR) return false;
    if (written > 0) bytes.remove_prefix(static_cast<size_t>(written));
  }
  return ::fsync(file) == 0;
}

}  // namespace

std::string ReadFile(const fs::path& path, int64_t maxBytes) {
  const OpenFile file(path, O_RDONLY);
  struct stat status {};
  if (file.number < 0 || ::fstat(file.number, &status) != 0) Fail("read", path, errno);
  if (status.st_size > maxBytes) {
    throw FileError(fmt::format("{} has {} bytes, more than {}", path.string(), status.st_size, maxBytes));
  }
  std::string bytes(static_cast<size_t>(status.st_size), '\0');
  size_t length = 0;
  while (length < bytes.size()) {
    const ssize_t count = ::read(file.number, bytes.data() + length, bytes.size() - length);
    if (count == 0) break;  // somebody has shortened it meanwhile
    if (count < 0 && errno != EINTR) Fail("read", path, errno);
    if (count > 0) length += static_cast<size_t>(count);
  }
  bytes.resize(length);
  return bytes;
}

void WriteFile(const fs::path& path, std::string_view bytes) {
  // The draft lies in the same folder, since rename can't cross file systems.
  fs::path draft = path;
  draft += ".new";
  int error = 0;
  {
    const OpenFile file(draft, O_WRONLY | O_CREAT | O_TRUNC);
    if (file.number < 0) Fail("write", path, errno);
    // Kept now, because closing the draft may set errno anew.
    if (!WriteAll(file.number, bytes)) error = errno;
  }
  if (!error && ::rename(draft.c_str(), path.c_str()) != 0) error = errno;
  if (error) {
    ::unlink(draft.c_str());
    Fail("write", path, error);
  }
}

/// "\n#crc32 1a2b3c4d"
static std::string SealOf(std::string_view bytes) { return fmt::format("\n#crc32 {:08x}", Crc32(bytes)); }

// The seal takes 16 bytes, a mark of 8 and 8 digits, which come on top of `maxBytes`. With a limit
// of 100, a sealed file of 116 bytes passes, while one of 110 without a seal gets through ReadFile
// and is refused by the second test.
std::string ReadChecked(const fs::path& path, int64_t maxBytes) {
  constexpr size_t DIGITS = 8;
  static const size_t size = SealOf("").size();
  static const std::string mark = SealOf("").substr(0, size - DIGITS);
  std::string bytes = ReadFile(path, maxBytes + static_cast<int64_t>(size));
  if (bytes.size() >= size && bytes.compare(bytes.size() - size, mark.size(), mark) == 0) {
    const std::string seal = bytes.substr(bytes.size() - size);
    bytes.resize(bytes.size() - size);
    if (seal != SealOf(bytes)) throw DamagedFile(path.string() + " is damaged: its checksum is wrong");
  }
  if (static_cast<int64_t>(bytes.size()) > maxBytes) {
    throw FileError(fmt::format("{} has {} bytes, more than {}", path.string(), bytes.size(), maxBytes));
  }
  return bytes;
}

void WriteChecked(const fs::path& path, std::string_view bytes) {
  WriteFile(path, std::string(bytes).append(SealOf(bytes)));
}

bool IsInnerName(std::string_view name) {
  // Joining a name that starts with a slash would drop the root, and a null byte would cut the
  // name short in system calls.
  if (name.empty() || name.front() == '/' || name.front() == '\\' || name.find('\0') != name.npos) return false;
  for (const std::string& part : base::Split(name, "/\\")) {
    if (part == "..") return false;
  }
  return true;
}

DataFolder::DataFolder(fs::path root) : _root(std::move(root)) { MakeFolder(_root); }

bool DataFolder::Has(std::string_view name) const {
  std::error_code error;
  return fs::is_regular_file(PathOf(name), error);
}

// False as well when the folder can't be read.
bool DataFolder::IsEmpty() const {
  std::error_code error;
  return fs::is_empty(_root, error);
}

// WriteFile waits for the disk, so a full one shows here. The folders below are asked for both
// rights, as making a file in them takes writing and searching. Links to folders are passed over.
void DataFolder::RequireRoom() const {
  constexpr size_t ROOM = 1 << 20;  // as much as a saved game may take
  const fs::path probe = _root / "room";
  WriteFile(probe, std::string(ROOM, ' '));
  std::error_code error;
  fs::remove(probe, error);
  for (const auto& entry : fs::recursive_directory_iterator(_root, error)) {
    const bool isFolder = entry.is_directory() && !entry.is_symlink();
    if (isFolder && ::access(entry.path().c_str(), W_OK | X_OK) != 0) Fail("write into", entry.path(), errno);
  }
  Check(error, "read", _root);
}

// Reads the whole file, so that the count leaves out the checksum; a damaged file throws.
int64_t DataFolder::Size(std::string_view name) const { return static_cast<int64_t>(Read(name).size()); }

std::string DataFolder::Read(std::string_view name, int64_t maxBytes) const {
  return ReadChecked(PathOf(name), maxBytes);
}

void DataFolder::Write(std::string_view name, std::string_view bytes) {
  const fs::path path = PathOf(name);
  MakeFolder(path.parent_path());
  WriteChecked(path, bytes);
}

// Writes straight into the file, with no draft and no checksum, and empties one that exists. Read
// takes a text without a seal as it stands.
std::ofstream DataFolder::Create(std::string_view name) {
  const fs::path path = PathOf(name);
  MakeFolder(path.parent_path());
  std::ofstream file(path, std::ios::binary);
  if (!file) Fail("write", path, errno);
  file.exceptions(std::ios::badbit | std::ios::failbit);  // never with unitbuf: then a full disk ends the program
  return file;
}

void DataFolder::Remove(std::string_view name) {
  std::error_code error;
  fs::remove(PathOf(name), error);
  Check(error, "remove", PathOf(name));
}

// The root itself stays. The first entry that can't be removed ends the work, with those before it
// already gone.
void DataFolder::Clear() {
  std::error_code error;
  for (const auto& entry : fs::directory_iterator(_root, error)) {
    std::error_code failed;
    fs::remove_all(entry.path(), failed);  // takes away a link, never what it leads to
    Check(failed, "remove", entry.path());
  }
  Check(error, "clear", _root);
}

fs::path DataFolder::PathOf(std::string_view name) const {
  if (!IsInnerName(name)) throw FileError(fmt::format("\"{}\" is not a file name for {}", name, _root.string()));
  return _root / name;
}

}  // namespace engine
