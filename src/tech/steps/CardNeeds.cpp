/*
 * Shows the cards and the gold of a step as two rows, with the amount held against the amount
 * needed.
 */
#include "tech/steps/CardNeeds.hpp"

#include "config/kinds.hpp"
#include "resources/GoodsManager.hpp"
#include "tech/CardFace.hpp"
#include "ui/goods/PanelPart_Good.hpp"
#include "ui/widgets/share_of.hpp"

namespace kx {
namespace {

void ShowNeed(Object& row, int32_t goodsId, int32_t held, int32_t needed) {
  const path::Goods* goods = GoodsManager::GetGoods(goodsId);
  // A row is hidden when the step takes none of its goods or the goods are unknown; the return
  // below also keeps a null pointer from being dereferenced.
  row.SetActive(goods && needed > 0);
  if (!row.IsActiveSelf()) return;
  row.Below<PanelPart_Good>(true)->SetData(*goods, needed, true);
  ShowQualityName(*row.FindDeep("name")->Get<Label>(), *goods);
  row.FindDeep("num")->Get<Label>()->SetText(GetNumStr(held, needed));
  row.Below<Slider>(true)->SetValue(ShareOf(held, needed));
}

}  // namespace

COMPONENT(CardNeeds) { Bind<&Self::_cardObj, &Self::_moneyObj>(type); }

void CardNeeds::Show(const CardState& state) {
  ShowNeed(*_cardObj, state.card.itemId, state.curNum, state.cost.weaponCost);
  ShowNeed(*_moneyObj, Good::GOLD, state.money, state.cost.Money());
}

}  // namespace kx
