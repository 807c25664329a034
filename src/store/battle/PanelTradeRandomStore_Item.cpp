/*
 * Fills one cell of the trade market and passes a tap on it to the window above. SetData keeps a
 * copy of the ware, and OnClick hands on that copy, so the cell needs its data before it can be
 * tapped.
 */
#include "store/battle/PanelTradeRandomStore_Item.hpp"

#include "base/format.hpp"
#include "config/goods.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/Localization.hpp"
#include "store/battle/PanelTradeRandomStore.hpp"

namespace kx {

COMPONENT(PanelTradeRandomStore_Item) {
  Bind<&Self::_titleLabel, &Self::_bg, &Self::_ownGoodPart, &Self::_targetGoodPart, &Self::_flag, &Self::_mask,
       &Self::OnClick>(type);
}

void PanelTradeRandomStore_Item::SetData(const ls::protocol::market::TradingMarketWare& ware) {
  _data = ware;
  StandFor(GetObject(), ware.instanceId);
  _flag->SetActive(ware.mark > 0);
  _mask->SetActive(ware.wasBought);
  _bg->SetSprite(ware.mark > 0 ? "form_main13" : "form_main9");
  const auto *got = GoodsManager::GetGoods(ware.goodsId), *paid = GoodsManager::GetGoods(ware.costId);
  GetObject().SetActive(got && paid);  // nobody can judge a trade in unknown goods
  // The parts below take the goods by reference, so both must be known. A hidden cell keeps its
  // former texts.
  if (!got || !paid) return;
  _targetGoodPart->SetData(*got, ware.goodsNumber, false);
  _ownGoodPart->SetData(*paid, ware.costNumber, false);
  _titleLabel->SetText(Format(Localization::Get("TRADE_RANDOM_STORE_ITEM_TITLE"), got->name.Get()));
}

void PanelTradeRandomStore_Item::OnClick() {
  // A bought ware stays in view under its mask, but its tap ends here.
  if (!_data.wasBought) GetObject().Above<PanelTradeRandomStore>()->OnItemClick(_data);
}

}  // namespace kx
