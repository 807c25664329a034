/*
 * Compares the role's level with the one up to which the player has seen the policies, and raises
 * an event if one opens in between. The seen level is stored on the click, so until then the
 * checks find the same news.
 */
#include "tech/GameLobbyPolicyManager.hpp"

#include "app/Preference.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "config/tech.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {
namespace {

Preference<int32_t> LastSeenLevel() {
  return Preference<int32_t>("TOLVEN_VAR_LAST_LEVEL_{0}").For(GameLobbyManager::EnterBattleData.roleId);
}

}  // namespace

COMPONENT(GameLobbyPolicyManager) {}

void GameLobbyPolicyManager::Check() {
  if (!ResourceLoader::HasConfigSets() || GameLobbyManager::EnterBattleData.roleId <= 0) return;
  _lastLevel = std::max(1, LastSeenLevel().Get());
  const int32_t level = GameLobbyManager::RoleData.level;
  // Seen up to 4 and now at 7, policies of 5 to 7 are news.
  const auto isNews = [&](const path::Policy& policy) { return _lastLevel < policy.level && policy.level <= level; };
  // Without a listener `_lastLevel` keeps its stored value, so a click can't mark unannounced
  // policies as seen.
  if (OnPolicyUnLock.IsEmpty() || std::ranges::none_of(ResourceLoader::ConfigSets()._configPolicy, isNews)) return;
  OnPolicyUnLock();
  _lastLevel = level;
}

void GameLobbyPolicyManager::OnClickPolicyBtn() {
  if (const auto self = Instance(); self && self->_lastLevel > 0) LastSeenLevel() = self->_lastLevel;
}

}  // namespace kx
