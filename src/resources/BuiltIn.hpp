#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace kx {

/// The files that come with the program, and so are there before anything was downloaded.
struct BuiltIn {
  /// Where they lie: the folder "builtin" of the assets.
  static std::filesystem::path Folder();
  /// The assets next to the program.
  static const std::filesystem::path& Assets();

  /// By path, such as "config.txt". None, and an error in the log, when it can't be read.
  static std::optional<std::string> Read(std::string_view name);
};

}  // namespace kx
