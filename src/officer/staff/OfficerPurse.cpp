/*
 * Shows the player's diamonds, money and exchange goods. The two currencies are compared in every
 * frame, whereas the goods change only when the owner calls UpdateGold.
 */
#include "officer/staff/OfficerPurse.hpp"

#include "app/GameUtils.hpp"
#include "config/goods.hpp"
#include "resources/ResourceLoader.hpp"
#include "store/PanelGameStore.hpp"
#include "ui/UIManager.hpp"
#include "ui/goods/IconBundleManager.hpp"

namespace kx {

COMPONENT(OfficerPurse) {
  Bind<&Self::_diamond, &Self::_money, &Self::_gold, &Self::_goodsIcon, &Self::_goods, &Self::OnAddDiamodClick>(type);
}

void OfficerPurse::Frame() {
  const std::pair held = {GameUtils::GemNum(), GameUtils::MonyNum()};
  // Stores the new pair and compares the old one in a single step, so the labels are written only
  // after a change. The initial -1 values differ from real amounts, which makes the first frame
  // write them.
  if (std::exchange(_shown, held) == held) return;
  _diamond->SetText(std::to_string(held.first));
  _money->SetText(std::to_string(held.second));
}

void OfficerPurse::UpdateGold(const Map<int32_t, int32_t>& haveGoodsMap) {
  _goods->SetActive(!haveGoodsMap.IsEmpty());
  for (const auto& [id, count] : haveGoodsMap) {
    _gold->SetText(std::to_string(count));
    ShowGoodsIcon(*_goodsIcon, id);
  }
}

void OfficerPurse::ShowGoodsIcon(TextureWidget& icon, int32_t goodsId) {
  const path::Goods* goods = ResourceLoader::ConfigSets().GetConfig<path::TGoods>().Get(goodsId);
  icon.SetTexture(goods ? IconBundleManager::Get(*goods) : nullptr);
}

void OfficerPurse::OnAddDiamodClick() { UIManager::ShowPayStore(StoreTab::panelPayStore, false); }

}  // namespace kx
