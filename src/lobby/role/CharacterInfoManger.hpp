#pragma once

#include <string>

#include "app/kx.hpp"

namespace kx {

/// Opens the window about a role.
struct CharacterInfoManger {
  /// `tabBtnName` is the page to begin with: "Vip", "Account", "bt2Medal", or none.
  static void RequestCharacterInfo(int64_t roleId, const std::string& roleName, const std::string& tabBtnName);
  /// About the player's own.
  static void ShowOwnRole(const std::string& tabBtnName = {});

  static inline Ref<Object> panel;  ///< the window, while it is open
};

}  // namespace kx
