/*
 * Finds the texture of an icon by turning its type into the name of a package. Goods go the same
 * way, with their `labelId` as the type.
 */
#include "ui/IconBundleManager.hpp"

#include "config/goods.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {

TexturePtr IconBundleManager::Get(IconBundleType type, std::string_view iconName) {
  // The type's value is the index, so the order must match `IconBundleType`. Values beyond the end
  // give an empty package name; so do negative ones, which become huge as `size_t`.
  static constexpr const char* PACKAGES[] = {
      "icon_goods",    "icon_weapon",  "icon_policy", "icon_medal", "icon_store",   "icon_equips",
      "icon_comp",     "icon_task",    "icon_campaign", "icon_build", "icon_hero",  "icon_skill",
      "icon_mission",  "icon_battle_result_win", "icon_battle_result_lose", "icon_battle_result_draw"};
  const auto index = static_cast<size_t>(type);
  return ResourceLoader::LoadTexture(index < std::size(PACKAGES) ? PACKAGES[index] : "", iconName);
}

TexturePtr IconBundleManager::Get(const path::Goods& goods) {
  // Under labels 0 and 1 an icon "x" is looked up as "x_b", under the others as "x".
  const bool hasSizes = goods.labelId == 0 || goods.labelId == 1;
  return Get(static_cast<IconBundleType>(goods.labelId), std::string(goods.icon) + (hasSizes ? "_b" : ""));
}

}  // namespace kx
