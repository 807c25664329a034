#pragma once

#include <string>

#include "app/session/GameLobbyManager.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

/// Opens the window about a role.
struct CharacterInfoManger {
  /// `tabBtnName` is the page to begin with: "Vip", "Account", "bt2Medal", or none.
  static void RequestCharacterInfo(int64_t roleId, const std::string& roleName, const std::string& tabBtnName) {
    if (GameLobbyManager::IsTeachBattle) return;
    UIManager::RemovePopupPanel(_window);
    _window = OpenPopup("PanelCharacterInfo");
    if (!_window) return;
    _window->Send("SetRole", {{}, std::pair(roleId, roleName)});
    _window->Send("SelectTab", {{}, tabBtnName});
  }

 private:
  static inline Ref<Object> _window;
};

}  // namespace kx
