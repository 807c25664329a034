#pragma once

#include <atomic>
#include <fstream>
#include <string>

#include "app/kx.hpp"

namespace kx {

/// What a log is uploaded for. The names begin those of the files.
enum class LogHandleType {
  hlp,  ///< support
  pay,
  dev,  ///< testers
  dwn   ///< the game's data could not be loaded
};

/// Keeps the errors of this run in a file, below a description of the build and the machine, and sends it to the log
/// server when somebody wants to see it.
class LogHandler : public KeptSingleton<LogHandler> {
  COMPONENT_CLASS(LogHandler);

 public:
  static constexpr const char* DEV_LOG = "output.log";

  /// Begins the file anew, once in a run.
  void Init();
  /// Where the upload will be found, also while the one before is under way. Empty when there is nothing to send, or
  /// nowhere to send it.
  std::string UploadLastLog(LogHandleType type);
  /// Errors so far.
  int LogCount() const { return _logCount; }

 private:
  void Gone() override;
  void LogCallback(LogLevel level, const std::string& line);
  Task ProcessUpload(std::string bytes, std::string fileName);

  bool _initialized = false;
  int _sink = 0;
  std::atomic<int> _logCount = 0;
  std::string _uploadingUrl;  ///< empty while there is no upload

  // The log calls its sinks one at a time, from any thread.
  std::ofstream _writer;
  int64_t _size = 0;
};

}  // namespace kx
