#pragma once

#include <filesystem>
#include <stdexcept>
#include <string>
#include <vector>

namespace kx {

/// Thrown for a command line that makes no sense, with what is wrong.
class UsageError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

/// What the command line asks for.
struct Options {
  static const char* const Help;
  static Options Parse(const std::vector<std::string>& arguments);

  bool help = false;
  bool headless = false;
  bool fullscreen = false;
  bool trace = false;  ///< write messages to the log
  int width = 1280, height = 720;
  bool hasSize = false;              ///< otherwise the window suits the display
  std::string panel;                 ///< show this template alone
  std::string model;                 ///< show this model alone, or a sheet of models
  std::string until;                 ///< end when the client has come this far
  std::filesystem::path screenshot;  ///< written before the end
  float timeout = 60;                ///< seconds to reach `until`
  std::string server;                ///< address of a gateway; empty: the practice server
  std::filesystem::path data;        ///< where the client keeps its files
  std::string language;              ///< for this run; empty: the player's
  std::string store;                 ///< for this run; empty: the build's
};

}  // namespace kx
