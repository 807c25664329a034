/*
 * Writes errors to a local file and uploads a copy on request. `Init` creates the file with its
 * header and then subscribes to the log, whose lines reach `LogCallback`. `UploadLastLog` reads
 * the file, names the copy and returns its address at once, while `ProcessUpload` goes on in the
 * background. `_uploadingUrl` links the two: as long as it is filled, no second upload begins.
 */
#include "analytics/LogHandler.hpp"

#include "app/CommonConfig.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "base/clock.hpp"
#include "base/enum_name.hpp"
#include "engine/data/storage.hpp"
#include "engine/device/device.hpp"
#include "resources/Downloads.hpp"

namespace kx {
namespace {

/// What the server takes. The file grows no longer.
constexpr int64_t MAX_BYTES = 2 << 20;

std::string HeaderOf(const DeviceInfo& device) {
  return fmt::format(
      "Game Version: {}\nDevice Name: {}\nPlatform: Linux\nOS : {}\nDevice Model: {}\nDevice Type: {}\nCPU Count: {}\n"
      "CPU MHZ: {}\nCPU Name: {}\nSystem Memory: {}\nGpu Name: {}\nGPU Vendor: {}\nGPU Version: {}\nGPU Memory: {}\n",
      CommonConfig::Instance().Version(), device.name, device.operatingSystem, device.model, device.type,
      device.processorCount, device.processorMegahertz, device.processor, device.memoryMegabytes, device.graphicsName,
      device.graphicsVendor, device.graphicsVersion, device.graphicsMegabytes);
}

}  // namespace

COMPONENT(LogHandler) {}

void LogHandler::Init() {
  if (std::exchange(_initialized, true)) return;
  Guard("Failed create log file", [this] {
    const std::string header = HeaderOf(World::Current().Service<Device>().info);
    _writer = GetFiles().Create(DEV_LOG);
    _writer << header << std::flush;
    _size = static_cast<int64_t>(header.size());
    // Subscribed last, so that no entry can come before the header or before `_size` has counted
    // it.
    _sink = Log::AddSink([this](LogLevel level, const std::string& line) { LogCallback(level, line); });
  });
}

void LogHandler::Gone() {
  // The sink holds `this`, so it must not outlive the component; 0 means that `Init` never got as
  // far as adding one.
  if (_sink) Log::RemoveSink(_sink);
}

void LogHandler::LogCallback(LogLevel level, const std::string& line) {
  if (level < LogLevel::Error) return;
  ++_logCount;
  const std::string entry = FormatDate(Clock::LocalNow(), "HH:mm:ss") + "\n" + line + "\n\n";
  // Counted before the check, so the first entry that doesn't fit ends the writing for good: from
  // 2,097,100 bytes, one of 100 passes the limit of 2,097,152, and a shorter one later is dropped
  // as well. `_logCount` goes on counting.
  _size += static_cast<int64_t>(entry.size());
  if (_size > MAX_BYTES) return;
  try {
    _writer << entry << std::flush;
  } catch (const std::ios_base::failure&) {
    _size = MAX_BYTES;  // no more is written; logging this would lead here again
  }
}

std::string LogHandler::UploadLastLog(LogHandleType type) {
  const std::string server = CommonConfig::Instance().LogServer();
  // A request during an upload gets the address of that one, even if its `type` differs.
  if (!_uploadingUrl.empty()) return _uploadingUrl;
  if (server.empty() || !GetFiles().Has(DEV_LOG)) {
    Log::Info("No log to upload");
    return {};
  }
  std::string bytes;
  if (!Guard("Error uploading log file", [&] { bytes = GetFiles().Read(DEV_LOG, MAX_BYTES); })) return {};
  const std::string fileName = fmt::format("{}_{}{}.log", EnumName(type), GameLobbyManager::EnterBattleData.userId,
                                           FormatDate(Clock::LocalNow(), "_MMdd_HHmmss"));
  _uploadingUrl = JoinUrl(server, "logs/" + fileName);
  // A copy, since `ProcessUpload` clears the member when it is done.
  const std::string address = _uploadingUrl;
  Run(ProcessUpload(std::move(bytes), fileName));
  return address;
}

Task LogHandler::ProcessUpload(std::string bytes, std::string fileName) {
  const auto upload = Downloads::Client().PostFile(JoinUrl(CommonConfig::Instance().LogServer(), "upload.php"),
                                                   {{"action", "level upload"}, {"file", "file"}},
                                                   {"file", fileName, "text/xml", std::move(bytes)});
  co_await Until([&] { return upload->IsDone(); });
  // Cleared after success and failure alike, or later requests would keep getting this address and
  // nothing new would be sent.
  _uploadingUrl.clear();
  if (upload->Error().empty()) {
    Log::Info("{} log file update suceess", fileName);
  } else {
    Log::Error("Upload log failed, {}", upload->Error());
  }
}

}  // namespace kx
