#include "resources/BuiltIn.hpp"

#include "base/log.hpp"
#include "engine/data/files.hpp"

namespace kx {
namespace {

std::filesystem::path& TheAssets() {
  static std::filesystem::path folder = "assets";
  return folder;
}

}  // namespace

std::filesystem::path BuiltIn::Folder() { return TheAssets() / "builtin"; }
void BuiltIn::SetAssets(std::filesystem::path folder) { TheAssets() = std::move(folder); }
const std::filesystem::path& BuiltIn::Assets() { return TheAssets(); }

std::optional<std::string> BuiltIn::Read(std::string_view name) {
  std::optional<std::string> bytes;
  base::Guard("BuiltIn", [&] { bytes = engine::ReadFile(Folder() / name); });
  return bytes;
}

}  // namespace kx
