#pragma once

#include <filesystem>

namespace engine {

/// Keeps other programs that ask for the same lock out of a folder, until it or its process ends.
class FolderLock {
 public:
  /// Makes the folder if need be. Throws a FileError when it can't be opened.
  explicit FolderLock(const std::filesystem::path& folder);
  ~FolderLock();
  FolderLock(const FolderLock&) = delete;
  FolderLock& operator=(const FolderLock&) = delete;

  /// False when somebody else has it.
  bool IsHeld() const { return _isHeld; }

 private:
  int _descriptor = -1;
  bool _isHeld = false;
};

}  // namespace engine
