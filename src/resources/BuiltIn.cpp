/*
 * Reads the files that come with the program from a path relative to the working directory, and
 * gives an empty result when reading one throws.
 */
#include "resources/BuiltIn.hpp"

#include "base/log.hpp"
#include "engine/data/files.hpp"

namespace kx {

std::filesystem::path BuiltIn::Folder() { return Assets() / "builtin"; }

const std::filesystem::path& BuiltIn::Assets() {
  static const std::filesystem::path folder = "assets";
  return folder;
}

std::optional<std::string> BuiltIn::Read(std::string_view name) {
  std::optional<std::string> bytes;
  base::Guard("BuiltIn", [&] { bytes = engine::ReadFile(Folder() / name); });
  return bytes;
}

}  // namespace kx
