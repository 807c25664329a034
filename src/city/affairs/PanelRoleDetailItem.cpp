/*
 * Fills one resource row with its name, icon, stock, limit and growth. The longer SetData builds
 * on the shorter one, which leaves the row in its plain state with a rate of 0 and the outputs
 * hidden, so the real rate and the sources have to be set after that call.
 */
#include "city/affairs/PanelRoleDetailItem.hpp"

#include "battlefield/detail/PanelActorDetail_Tooltips.hpp"
#include "city/construction/building_texts.hpp"
#include "config/goods.hpp"
#include "config/kinds.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/Localization.hpp"
#include "ui/UIManager.hpp"
#include "ui/widgets/share_of.hpp"

namespace kx {

COMPONENT(PanelRoleDetailItem) {
  Bind<&Self::_lbName, &Self::_lbStock, &Self::_lbGrow, &Self::_spIcon, &Self::_outputs, &Self::_tip,
       &Self::OnIconPress>(type);
  BindOptional<&Self::_fill>(type);
}

void PanelRoleDetailItem::SetData(const ResInfo& ri, int32_t goodsType, PanelPart_Outputs::Sources sources,
                                  Callback<> onCloseAction) {
  SetData(ri, goodsType);
  _lbGrow->SetText(PanelPart_Outputs::RateText(ri.rate));
  _outputs->GetObject().SetActive(true);
  _outputs->Show(std::move(sources), std::move(onCloseAction));
}

void PanelRoleDetailItem::SetData(const ResInfo& ri, int32_t goodsType) {
  // For a goodsType that isn't found, the name and icon stay as they were, while the numbers below
  // are still filled.
  if (const path::Goods* goods = GoodsManager::GetGoods(goodsType)) {
    _lbName->SetText(goods->name);
    _spIcon->SetSprite(goods->icon.Get() + "_s");
  }
  // A row bound without a slider leaves out the limit in the text too.
  const bool hasLimit = _fill && goodsType != Good::MONEY;
  _lbStock->SetText(UIManager::ChangeNumToFormatText(ri.num) +
                    (hasLimit ? "/" + UIManager::ChangeNumToFormatText(ri.max) : ""));
  if (_fill) {
    _fill->GetObject().SetActive(hasLimit);
    _fill->SetValue(ShareOf(ri.num, ri.max));
  }
  _lbGrow->SetText(PanelPart_Outputs::RateText(0));
  _outputs->GetObject().SetActive(false);
}

void PanelRoleDetailItem::OnIconPress(bool isDown) {
  // A release hides the tip, and so does a press while SetTip has given no key.
  if (!isDown || _tipKey.empty()) return _tip->Hide();
  _tip->Show(&_spIcon->GetObject(), Localization::Get(_tipKey));
}

}  // namespace kx
