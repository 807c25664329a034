/*
 * Looks goods up by id and shows them in a row's cell, which is hidden when the id is unknown.
 */
#include "alliance/widgets/goods_cell.hpp"

#include "config/goods.hpp"
#include "resources/GoodsManager.hpp"
#include "ui/goods/PanelPart_Good.hpp"

namespace kx {

void ShowGoodsIn(const Ref<Object>& row, int32_t goodsId, int32_t count) {
  const path::Goods* goods = GoodsManager::GetGoods(goodsId);
  const auto cell = row->FindDeep("Goods");
  cell->SetActive(goods != nullptr);
  // A count of 0 or less is passed on as 1.
  if (goods) cell->Get<PanelPart_Good>()->SetData(*goods, std::max(count, 1), false);
  if (const auto name = row->FindDeep("name")) name->Get<Label>()->SetText(goods ? goods->name.Get() : "");
}

}  // namespace kx
