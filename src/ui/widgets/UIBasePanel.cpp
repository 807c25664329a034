/*
 * Stores one number for each panel name, role and battle; reading and writing build the key
 * through the same function. Panels of the same name share their entry.
 */
#include "ui/widgets/UIBasePanel.hpp"

#include "app/Preference.hpp"
#include "app/session/GameLobbyManager.hpp"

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
