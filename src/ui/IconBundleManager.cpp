#include "ui/IconBundleManager.hpp"

#include "config/goods.hpp"
#include "engine/draw/style.hpp"

namespace kx {

TexturePtr IconBundleManager::Get(IconBundleType, std::string_view iconName) {
  constexpr float Scale = 2;  // drawings are 64 units large
  if (const Sprite* sprite = Style::FindSprite(iconName)) return sprite->RenderScaled(Scale);
  if (iconName.ends_with("_b") || iconName.ends_with("_s")) iconName.remove_suffix(2);
  const Sprite* sprite = Style::FindSprite(iconName);
  return sprite ? sprite->RenderScaled(Scale) : Texture::Missing();
}

TexturePtr IconBundleManager::Get(const path::Goods& goods) {
  const bool hasSizes = goods.labelId == 0 || goods.labelId == 1;
  return Get(static_cast<IconBundleType>(goods.labelId), std::string(goods.icon) + (hasSizes ? "_b" : ""));
}

}  // namespace kx
