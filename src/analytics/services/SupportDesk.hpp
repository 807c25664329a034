#pragma once

#include <memory>
#include <string>

#include "app/kx.hpp"
#include "engine/data/json.hpp"

namespace kx {

/// A service that answers players' questions. `player` describes who asks. It tells `HelpManager` when the player
/// comes and goes.
class SupportDesk {
 public:
  static constexpr const char* LOG = "output log";
  static constexpr const char* TAGS = "tags";

  virtual ~SupportDesk() = default;

  virtual void Identify(const std::string& /*userId*/, const std::string& /*userName*/) {}
  virtual void RegisterDeviceToken(const std::string&) {}
  virtual void ShowFAQs(const Json& player) = 0;
  virtual void ShowSection(int32_t id, const Json& player) = 0;
  virtual void ShowQuestion(int32_t id, const Json& player) = 0;
  /// Offers to search the questions first, and asks afterwards whether it has helped, where it can.
  virtual void ShowConversation(const Json& player) = 0;
};

/// The desk of this device. Unless a platform puts its own here, it is the help pages that the gateway's setting
/// "supportUrl" names, and they learn nothing about the player.
struct PlatformSupport {
  explicit PlatformSupport(World&);

  std::unique_ptr<SupportDesk> desk;
};

}  // namespace kx
