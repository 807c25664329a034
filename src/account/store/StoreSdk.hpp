#pragma once

#include <memory>
#include <string>

#include "account/store/QvSdk.hpp"
#include "engine/data/json.hpp"

namespace kx {

/// The program of the store that a build comes from, which signs players in and takes their money. It answers in its
/// own time, by `Answer`.
class StoreSdk {
 public:
  virtual ~StoreSdk() = default;

  virtual void Init() {}
  virtual void Login() = 0;
  virtual void Logout() {}
  /// It tells the pay centre itself when the order is paid.
  virtual void Pay(const std::string& waresId, const std::string& orderId, const std::string& channelKind,
                   const std::string& roleLevel) = 0;
  virtual void RequestUpdateRoleInfo(const qvsdk::GameRoleInfo&) {}

  /// Calls an entry point of `QvSDKListener` by its name.
  static void Answer(std::string_view entryPoint, const Json& message);
};

/// The store of this device: `PanelPracticeStore`, unless a platform puts its own here.
struct PlatformStore {
  explicit PlatformStore(World&);

  std::unique_ptr<StoreSdk> sdk;
};

}  // namespace kx
