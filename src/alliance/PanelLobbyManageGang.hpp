#pragma once

namespace kx {

/// The window of the role's own alliance.
struct PanelLobbyManageGang {
  static inline bool IsOpened = false;
};

}  // namespace kx
