/*
 * Keeps the number of the tab last shown as a preference, apart for each panel name and for the
 * `roleId` and `id` in `EnterBattleData`.
 */
#include "ui/UIBasePanel.hpp"

#include "app/GameLobbyManager.hpp"
#include "app/Preference.hpp"

namespace kx {
namespace {

const Preference<int32_t> LastTab{"{0}_{1}_{2}"};

Preference<int32_t> LastTabOf(const Object& panel) {
  return LastTab.For(panel.name, GameLobbyManager::EnterBattleData.roleId, GameLobbyManager::EnterBattleData.id);
}

}  // namespace

COMPONENT(UIBasePanel) {}

void UIBasePanel::SetLastTabIndex(int lastTabIndex) { LastTabOf(GetObject()) = lastTabIndex; }
int UIBasePanel::GetLastTabIndex() const { return LastTabOf(GetObject()); }

}  // namespace kx
