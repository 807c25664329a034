/*
 * Gives a test a folder of its own and deletes it with its content at the end. It can't be copied,
 * as two owners would delete the same folder.
 */
#pragma once

#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <string>

namespace engine {

/// A new folder that goes away with the test.
struct TempFolder {
  TempFolder() {
    std::string name = (std::filesystem::temp_directory_path() / "client-test-XXXXXX").string();
    if (!mkdtemp(name.data())) throw std::runtime_error("no temporary folder");
    path = name;
  }
  ~TempFolder() {
    // With an error code a failed removal is ignored; an exception leaving a destructor would end
    // the program.
    std::error_code error;
    std::filesystem::remove_all(path, error);
  }
  TempFolder(const TempFolder&) = delete;

  std::filesystem::path operator/(const char* name) const { return path / name; }

  std::filesystem::path path;
};

}  // namespace engine
