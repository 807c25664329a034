#pragma once

#include <string>

#include "app/kx.hpp"

namespace kx {

/// Tells the lobby the token by which a push service reaches this device, so that players hear of their battles while
/// they are away. Desktops have no such service, and tell nothing.
class NotifySystem : public KeptSingleton<NotifySystem> {
  COMPONENT_CLASS(NotifySystem);

 public:
  static constexpr int32_t MobileSystem = 2;  ///< what servers call the kind of service
  /// Empty until the service has given one.
  static std::string DeviceToken();

  /// After each sign-in, as soon as there is a token.
  void Register();

 private:
  Task SendDeviceToken();

  Task _sending;
};

}  // namespace kx
