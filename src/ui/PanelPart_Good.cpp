/*
 * Fills a cell that shows some goods: icon, quality, name, number and, if wanted, a tip on touch.
 * `SetData` does it all and passes over the widgets that a template lacks, so templates of
 * different make can share it. The same cell may be filled again with other goods.
 */
#include "ui/PanelPart_Good.hpp"

#include "config/goods.hpp"
#include "resources/GoodsManager.hpp"
#include "ui/IconBundleManager.hpp"
#include "ui/PanelGoodsTip.hpp"
#include "ui/UIManager.hpp"

namespace kx {

constexpr int EXPERIENCE = 10;  // the id of these goods
constexpr int WEAPONS = 3;      // the type of these

COMPONENT(PanelPart_Good) {
  type.Extends<PanelItem>();
  type.Optional("_rootNode", &Self::_rootNode);
  type.Optional("_icon", &Self::_icon);
  type.Optional("_border", &Self::_border);
  type.Optional("_bgSprite", &Self::_bgSprite);
  type.Optional("_fragmentSprite", &Self::_fragmentSprite);
  type.Optional("_markSprite", &Self::_markSprite);
  type.Optional("_numLabel", &Self::_numLabel);
  type.Optional("_lblName", &Self::_lblName);
  type.Field("_big", &Self::_big);
  type.Carry(&Self::_iconSize);
}

void PanelPart_Good::ShowIcon(const path::Goods& good) {
  _icon->SetTexture(IconBundleManager::Get(good));
  // Weapons are drawn at different scales.
  if (_iconSize == Vec2{}) _iconSize = _icon->Size();
  const float scale = good.goodsType == WEAPONS ? GoodsManager::GetWeaponIconScale(std::string(good.icon) + "_b") : 1;
  // Scaled from the size that was remembered at first, not from the present one. A 100 wide icon
  // at scale 0.5 thus stays 50 however often it is filled, and gets its 100 back for goods at
  // scale 1.
  _icon->SetSize(_iconSize * scale);
}

void PanelPart_Good::SetData(const path::Goods& good, int num, bool needShowTip) {
  if (_rootNode) {
    // With a root node, a number below 1 hides the cell and leaves its old content as it is.
    // Without one, the cell is filled all the same and shows that number.
    _rootNode->SetActive(num >= 1);
    if (num < 1) return;
  }
  // Fractions are cut off: 5 at a rate of 1.5 becomes 7. Comes after the test above, which thus
  // judges the number as it was given.
  if (good.id == EXPERIENCE && ExpRate) num = static_cast<int>(static_cast<float>(num) * ExpRate());
  const std::string quality = std::to_string(good.quality);
  if (_icon) ShowIcon(good);
  if (_border) _border->SetSprite("quality_" + quality + (_big ? "_s" : ""));
  if (_bgSprite) _bgSprite->SetSprite("bg_quality_" + quality);
  if (_fragmentSprite) _fragmentSprite->SetEnabled(good.fragment == 1);
  if (_markSprite) _markSprite->SetSprite(good.mark < 1 ? "" : std::to_string(good.mark));
  if (_lblName) _lblName->SetText(UIManager::GetQualityColor(good.quality) + std::string(good.name) + "[-]");
  if (_numLabel) _numLabel->SetText(std::to_string(num));

  // A touch area is added only for a tip. Otherwise one that is already there is looked up, to
  // switch off what an earlier call may have left on.
  const auto area = needShowTip ? GetObject().GetOrAdd<TouchArea>() : GetObject().Get<TouchArea>();
  if (!area) return;
  area->SetEnabled(needShowTip);
  // Keeps a copy of the goods, as the caller's may be gone by the time of the touch. The position
  // is read only then, since the cell may have moved.
  area->onClick.Set(this, [this, good] { PanelGoodsTip::ShowPanel(good, GetObject().WorldPosition()); });
}

}  // namespace kx
