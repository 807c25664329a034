/*
 * Turns a unit's data into what cards and labels show: its picture, its name, its title with the
 * formation, and the technology of its owner.
 */
#include "battlefield/detail/unit_looks.hpp"

#include "base/text.hpp"
#include "config/combat.hpp"
#include "tech/TechAndPolicyManager.hpp"
#include "ui/goods/IconBundleManager.hpp"

namespace kx {

TexturePtr PortraitOf(const WeaponInfoBean* weapon) {
  if (!weapon) return Texture::Missing();
  const auto package =
      ActorKinds::IsBuildingTp(weapon->armyType) ? IconBundleType::icon_build : IconBundleType::icon_weapon;
  return IconBundleManager::Get(package, weapon->artPrefix.Get() + "_b");
}

std::string NameToShow(const Text& name) { return Verbatim(name.Get()); }

std::string TroopTitle(const Text& name, int32_t units, int32_t weaponId) {
  const std::string formation = ActorKinds::GetLevelNameByArmyNum(units, weaponId);
  // In UTF-8 a first byte below 0x80 is an ASCII character, so a formation in Latin letters is set
  // off by a space and a Chinese one follows the name directly.
  const bool needsSpace = !formation.empty() && static_cast<unsigned char>(formation.front()) < 0x80;  // not in Chinese
  return NameToShow(name) + (needsSpace ? " " : "") + formation;
}

void ShowTechOf(const MapObjId& troop, int32_t weaponId, const Ref<Label>& level, const Ref<SpriteWidget>& quality) {
  if (ActorKinds::IsMyId(troop.owner)) return TechAndPolicyManager::SetTechUI(weaponId, level, quality);
  // The weapon id of another's troop is not passed on; zeros stand for it.
  TechAndPolicyManager::SetTechUI(0, 0, level, quality);
}

}  // namespace kx
