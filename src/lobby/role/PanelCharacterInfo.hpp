#pragma once

#include <string>

#include "app/kx.hpp"

namespace kx {

/// The window about a role, the player's own or another. `CharacterInfoManger` opens it. So far its pages are empty.
class PanelCharacterInfo : public Component {
  COMPONENT_CLASS(PanelCharacterInfo);

 public:
  void Init(int64_t targetId, const std::string& roleName, const std::string& tabBtnName) {
    _roleId = targetId;
    _roleName = roleName;
    _tabBtnName = tabBtnName;
  }
  /// Asks the lobby for the role anew, without keeping the player waiting.
  void RequestRoleInfo();

 private:
  int64_t _roleId = 0;
  std::string _roleName, _tabBtnName;
};

}  // namespace kx
