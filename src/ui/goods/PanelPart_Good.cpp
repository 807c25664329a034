/*
 * Fills whichever parts a template has with the picture, frame, texts and count of some goods, and
 * opens their tip on a tap. `Fill` does so for a whole grid, by way of `FillRows` and `SetData`.
 * The optional parts are tested before use, so templates may differ.
 */
#include "ui/goods/PanelPart_Good.hpp"

#include "config/goods.hpp"
#include "config/kinds.hpp"
#include "mission/BattleMissionManager.hpp"
#include "resources/GoodsManager.hpp"
#include "ui/UIManager.hpp"
#include "ui/goods/IconBundleManager.hpp"
#include "ui/goods/PanelGoodsTip.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

constexpr int WEAPONS = 3;  // the type of these

COMPONENT(PanelPart_Good) {
  type.Extends<PanelItem>();
  BindOptional<&Self::_rootNode, &Self::_icon, &Self::_border, &Self::_bgSprite, &Self::_fragmentSprite,
               &Self::_markSprite, &Self::_numLabel, &Self::_lblName>(type);
  Bind<&Self::_big>(type);
  type.Carry(&Self::_iconSize);
}

void PanelPart_Good::ShowIcon(const path::Goods& good) {
  _icon->SetTexture(IconBundleManager::Get(good));
  // Weapons are drawn at different scales.
  if (_iconSize == Vec2{}) _iconSize = _icon->Size();
  const float scale = good.goodsType == WEAPONS ? GoodsManager::GetWeaponIconScale(std::string(good.icon) + "_b") : 1;
  // Scaled from the remembered size, not the present one, as the same icon is filled repeatedly:
  // 100 at a scale of 0.8 stays 80 the second time instead of shrinking to 64.
  _icon->SetSize(_iconSize * scale);
}

void PanelPart_Good::Fill(const Ref<Grid>& grid, const Ref<Object>& item, const Map<int32_t, int32_t>& goods) {
  // Unknown ids are dropped before rows are made, so that they leave no empty row in between.
  std::vector<std::pair<const path::Goods*, int32_t>> known;
  for (const auto& [id, count] : goods) {
    if (const path::Goods* row = GoodsManager::GetGoods(id)) known.emplace_back(row, count);
  }
  FillRows<PanelPart_Good>(grid, item, known,
                           [](auto& icon, auto& each) { icon.SetData(*each.first, each.second, true); });
}

int PanelPart_Good::CountOf(const path::Goods& good, int num) {
  // The fraction is cut off: 15 at a rate of 1.5 gives 22.
  return good.id == Good::EXPERIENCE ? static_cast<int>(static_cast<float>(num) * BattleMissionManager::ExpRate) : num;
}

void PanelPart_Good::SetData(const path::Goods& good, int num, bool needShowTip) {
  if (_rootNode) {
    // Only a template with a root node hides itself; without one, a count below 1 is written like
    // any other.
    _rootNode->SetActive(num >= 1);
    if (num < 1) return;
  }
  const std::string quality = std::to_string(good.quality);
  if (_icon) ShowIcon(good);
  if (_border) _border->SetSprite("quality_" + quality + (_big ? "_s" : ""));
  if (_bgSprite) _bgSprite->SetSprite("bg_quality_" + quality);
  if (_fragmentSprite) _fragmentSprite->SetEnabled(good.fragment == 1);
  if (_markSprite) _markSprite->SetSprite(good.mark < 1 ? "" : std::to_string(good.mark));
  if (_lblName) _lblName->SetText(UIManager::GetQualityColor(good.quality) + std::string(good.name) + "[-]");
  if (_numLabel) _numLabel->SetText(std::to_string(CountOf(good, num)));

  // A touch area is added only for a tip. One that exists already is switched off when no tip is
  // wanted, which matters for rows that are used again.
  const auto area = needShowTip ? GetObject().GetOrAdd<TouchArea>() : GetObject().Get<TouchArea>();
  if (!area) return;
  area->SetEnabled(needShowTip);
  // The lambda holds a copy of the goods, so the caller's reference needn't outlive this call.
  area->onClick.Set(this, [this, good] { PanelGoodsTip::ShowPanel(good, GetObject().WorldPosition()); });
}

}  // namespace kx
