/*
 * Shows one role window at a time, replacing the former one, and none during a teaching battle.
 */
#include "lobby/role/CharacterInfoManger.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "lobby/role/PanelCharacterInfo.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

void CharacterInfoManger::RequestCharacterInfo(int64_t roleId, const std::string& roleName,
                                               const std::string& tabBtnName) {
  if (GameLobbyManager::IsTeachBattle) return;
  // The old window must go before panel is overwritten, which is the only reference kept here.
  UIManager::RemovePopupPanel(panel);
  const auto window = OpenPopup<PanelCharacterInfo>();
  panel = &window->GetObject();
  window->Init(roleId, roleName, tabBtnName);
}

void CharacterInfoManger::ShowOwnRole(const std::string& tabBtnName) {
  // The own role is asked for by id, with an empty name.
  RequestCharacterInfo(GameLobbyManager::EnterBattleData.roleId, "", tabBtnName);
}

}  // namespace kx
