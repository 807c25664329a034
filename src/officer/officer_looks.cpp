/*
 * Turns officer data into table rows, portraits, titles and sprite names for the screens. Nothing
 * is stored here: each call reads the configuration or the icon bundles.
 */
#include "officer/officer_looks.hpp"

#include "base/format.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/UIManager.hpp"
#include "ui/goods/IconBundleManager.hpp"

namespace kx {

const path::Officer* FindOfficerRow(int32_t prototypeId) {
  return ResourceLoader::ConfigSets()._configOfficer.officerMap.Find(prototypeId);
}

const path::OfficerRankPro* FindOfficerRank(const path::Officer& officer, int32_t rank) {
  return ResourceLoader::ConfigSets()._configOfficerRankPro.Get(officer.serviceType, rank);
}

TexturePtr OfficerPortrait(const path::Officer& officer) {
  return IconBundleManager::Get(IconBundleType::icon_hero, officer.icon.Stored() + "_b");
}

TexturePtr OfficerPortrait(const path::OfficerInfoNew& officer) {
  const Asset own = ResourceLoader::LoadFromKernelBundle("icon_officer", officer.icon.Stored() + "_b.png");
  // Falls back to the common hero icons both when the asset is missing and when it holds no
  // texture.
  const TexturePtr texture = own ? own.Texture() : nullptr;
  return texture ? texture : IconBundleManager::Get(IconBundleType::icon_hero, officer.icon.Stored() + "_b");
}

std::string OfficerTitle(const path::Officer& officer, int32_t enhanceLevel) {
  return UIManager::GetQualityColor(officer.quality) + officer.name.Get() +
         (enhanceLevel >= 1 ? Format(" +{0}", enhanceLevel) : "");
}

std::string ServiceSprite(int32_t serviceType) {
  constexpr std::array ARMY_TYPES = {"army_type", "navy_type", "air_type"};
  // Services count from 1 and the array from 0: 2 gives navy_type, while 0 and 4 give an empty
  // name.
  return serviceType >= 1 && serviceType <= std::ssize(ARMY_TYPES) ? ARMY_TYPES[serviceType - 1] : "";
}

}  // namespace kx
