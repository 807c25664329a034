#include "troops/PanelTroopMain.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "battlefield/actors/ActorKinds.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "config/battlefield.hpp"
#include "config/combat.hpp"
#include "config/production.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {

int32_t PanelTroopMain::GetMaxBuildTroopValue(int32_t weaponId) {
  const ConfigSets& tables = ResourceLoader::ConfigSets();
  const int32_t battlefield = GameLobbyManager::EnterBattleData.battleId;
  const auto* level =
      tables.GetConfig<path::TRoleLevel>().Get(battlefield, PlayerManager::Instance()->MainPlayer()._level);
  const auto* formation = level ? tables._configArmyOriganization.Get(battlefield, level->establishment) : nullptr;
  if (!formation) return std::numeric_limits<int32_t>::max();
  const WeaponInfoBean* weapon = ActorKinds::FindWeapon(weaponId);
  return static_cast<int32_t>(int64_t{formation->max} * (weapon ? weapon->maxBuildNum : 1));
}

}  // namespace kx
