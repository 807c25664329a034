#include "engine/data/folder_lock.hpp"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>

#include "engine/data/files.hpp"

namespace engine {

FolderLock::FolderLock(const std::filesystem::path& folder) {
  // A browser that the game starts must not inherit the lock.
  _descriptor = ::open(DataFolder(folder).Root().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (_descriptor < 0) throw FileError("cannot open " + folder.string() + ": " + std::strerror(errno));
  // A file system without locks keeps nobody out.
  _isHeld = ::flock(_descriptor, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

FolderLock::~FolderLock() { ::close(_descriptor); }

}  // namespace engine
