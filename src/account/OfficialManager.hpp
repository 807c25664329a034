#pragma once

#include "account/ChannelManager.hpp"
#include "base/per_world.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

/// The game's own accounts, by mail or phone.
struct OfficialManager {
  static inline auto& OnRegister = base::PerWorld<Event<>>();  ///< an account was bound to the role's

  /// Whether the player should bind a mail to his account, so as not to lose it.
  static bool CanBindMail() {
    const AppChannel* channel = ChannelManager::Instance().GetAppChannel();
    return channel && channel->accountClassName == "OfficialAccountChannel";
  }
  static void OpenMailRegister() { OpenPopup("panelOfficialMailRegister"); }
};

}  // namespace kx
