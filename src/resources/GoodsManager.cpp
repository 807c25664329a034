/*
 * Looks up goods and their icons in the configuration and keeps the scales at which weapon icons
 * are drawn. Start runs LoadScales, which waits for the resources; until it has read the file,
 * GetWeaponIconScale answers 1 for every icon.
 */
#include "resources/GoodsManager.hpp"

#include "base/text.hpp"
#include "config/goods.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/goods/IconBundleManager.hpp"

namespace kx {

COMPONENT(GoodsManager) {}

const path::Goods* GoodsManager::GetGoods(int32_t id) {
  const path::Goods* goods = GetTGoods().Get(id);
  if (!goods) Log::Error("Cannot find Goods : id = {}", id);
  return goods;
}

path::TGoods& GoodsManager::GetTGoods() { return ResourceLoader::ConfigSets().GetConfig<path::TGoods>(); }

TexturePtr GoodsManager::GetGoodsTexture(int32_t goodsId) {
  const path::Goods* goods = GetGoods(goodsId);
  return goods ? IconBundleManager::Get(*goods) : nullptr;
}

float GoodsManager::GetWeaponIconScale(const std::string& icon) {
  const auto& scales = Instance()->_weaponIconScale;
  const auto found = scales.find(icon);
  return found == scales.end() ? 1 : found->second;
}

void GoodsManager::Start() { Run(LoadScales()); }

/// From the lines "icon,scale" of a file beside the icons.
Task GoodsManager::LoadScales() {
  // The bundle is asked for only after this, or the file could be missed and all icons would stay
  // at 1.
  co_await Until([] { return ResourceLoader::IsReady(); });
  const Asset file = ResourceLoader::LoadFromKernelBundle("icon_weapon", "iconscale.csv");
  if (!file) co_return;
  for (const std::string& whole : SplitFilled(file.Text(), "\r\n")) {
    const std::string_view line = Trim(whole);
    if (line.empty() || line[0] == '#') continue;
    const auto fields = Split(line, ",");
    // The first line for an icon wins, as emplace leaves an existing entry alone. "rifle,0.8"
    // stores 0.8; "rifle" alone or with an unreadable number stores 1.
    const bool isNew = _weaponIconScale.emplace(fields[0], fields.size() > 1 ? ParseOr(fields[1], 1.0f) : 1.0f).second;
    if (!isNew) Log::Error("repeat: key={0},value={1}", fields[0], fields.size() > 1 ? fields[1] : "");
  }
}

}  // namespace kx
