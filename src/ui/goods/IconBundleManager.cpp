/*
 * Finds the texture for an icon name. The package chosen by the type is asked first, then the
 * sprites of the style, and the missing texture is the last resort. Goods get there by their
 * label, which serves as the type.
 */
#include "ui/goods/IconBundleManager.hpp"

#include <array>

#include "config/goods.hpp"
#include "engine/draw/style.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {

/// In the order of the types.
constexpr std::array BUNDLES = {"icon_goods",
                                "icon_weapon",
                                "icon_policy",
                                "icon_medal",
                                "icon_store",
                                "icon_equips",
                                "icon_comp",
                                "icon_task",
                                "icon_campaign",
                                "icon_build",
                                "icon_hero",
                                "icon_skill",
                                "icon_mission",
                                "icon_battle_result_win",
                                "icon_battle_result_lose",
                                "icon_battle_result_draw"};

TexturePtr IconBundleManager::Get(IconBundleType type, std::string_view iconName) {
  // A negative type becomes a huge index here, so the single comparison below rejects both ends.
  const auto index = static_cast<size_t>(type);
  const Asset own = index < BUNDLES.size() ? ResourceLoader::LoadFromKernelBundle(BUNDLES[index], iconName) : Asset();
  if (const TexturePtr texture = own ? own.Texture() : nullptr) return texture;

  const Sprite* icon = Style::FindSprite(iconName);
  // The whole name goes first: "sword_b" is looked up as it is, and only then as "sword".
  if (!icon && (iconName.ends_with("_b") || iconName.ends_with("_s"))) {
    icon = Style::FindSprite(iconName.substr(0, iconName.size() - 2));
  }
  return icon ? icon->RenderScaled(2) : Texture::Missing();
}

TexturePtr IconBundleManager::Get(const path::Goods& goods) {
  // Only labels 0 and 1 ask for a name with "_b"; the others use the plain icon name.
  const bool hasSizes = goods.labelId == 0 || goods.labelId == 1;
  return Get(static_cast<IconBundleType>(goods.labelId), std::string(goods.icon) + (hasSizes ? "_b" : ""));
}

}  // namespace kx
