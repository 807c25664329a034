#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace kx {

/// What all that comes as an archive has in common.
struct Utils {
  using FileHandler = std::function<void(const std::string& name, std::string bytes)>;

  /// In upper case; versions are written in lower case.
  static std::string MD5Hash(std::string_view bytes);

  /// Hands over every entry of an archive. False, and an error in the log, when it is damaged or the handler fails;
  /// earlier entries are then handed over already.
  static bool Unzip(std::string_view bytes, const FileHandler& handler);
};

}  // namespace kx
