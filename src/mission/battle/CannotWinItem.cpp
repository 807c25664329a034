/*
 * Shows name, level, number and icon of a troop whose id is in the weapon table, and hides the
 * item otherwise.
 */
#include "mission/battle/CannotWinItem.hpp"

#include "battlefield/actors/Actor.hpp"
#include "config/combat.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/goods/IconBundleManager.hpp"

namespace kx {

COMPONENT(CannotWinItem) { Bind<&Self::_nameLabel, &Self::_levelLabel, &Self::_numLabel, &Self::_icon>(type); }

void CannotWinItem::Init(int32_t id, int32_t num, int32_t level) {
  const bool isKnown = ResourceLoader::ConfigSets().GetConfig<path::TCombatWeaponInfo>().Get(id) != nullptr;
  // Also shows an item again that an earlier unknown id had hidden.
  GetObject().SetActive(isKnown);
  if (!isKnown) return;
  _numLabel->SetText(std::to_string(num));
  _levelLabel->SetText(std::to_string(level));
  _nameLabel->SetText(Actor::GetArmyTypeString(id));
  // A separate lookup: if it finds nothing, the icon keeps its previous texture.
  if (const auto* weapon = Actor::FindWeapon(id))
    _icon->SetTexture(IconBundleManager::Get(IconBundleType::icon_weapon, weapon->artPrefix.Get() + "_b"));
}

}  // namespace kx
