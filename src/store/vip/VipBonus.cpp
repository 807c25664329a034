/*
 * Looks up what the role's VIP level grants, and shows a bonus beside that level; both read the
 * level anew at each call.
 */
#include "store/vip/VipBonus.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {

COMPONENT(VipBonus) { Bind<&Self::_level, &Self::_bonus>(type); }

const path::VipLevel& VipPrivileges() {
  static const path::VipLevel NONE;
  const int32_t level = GameLobbyManager::RoleData.vipLevel;
  // Level 0 and below get the empty static row, so the reference stays valid.
  return level > 0 ? ResourceLoader::ConfigSets().GetConfig<path::TVipLevel>().Privileges(level) : NONE;
}

void VipBonus::Show(int32_t bonus) {
  GetObject().SetActive(bonus > 0 && !GameLobbyManager::IsHideVip());
  _level->SetText(std::to_string(GameLobbyManager::RoleData.vipLevel));
  _bonus->SetText(Format("+{0}", bonus));
}

}  // namespace kx
