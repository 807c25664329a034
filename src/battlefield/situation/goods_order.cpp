/*
 * Filters goods ids by the goods table and sorts them best first.
 */
#include "battlefield/situation/goods_order.hpp"

#include "config/goods.hpp"
#include "resources/GoodsManager.hpp"

namespace kx {

std::vector<int32_t> BestGoodsFirst(const Map<int32_t, int32_t>& counts) {
  std::vector<int32_t> goods;
  for (const auto& [id, count] : counts) {
    // The sort key below dereferences the entry, so an id without one must not get in.
    if (GoodsManager::GetGoods(id)) goods.push_back(id);
  }
  // With ids 3 and 7 of quality 2 and id 5 of quality 4, the result is 5, 7, 3.
  std::ranges::sort(goods, std::greater(),
                    [](int32_t id) { return std::pair(GoodsManager::GetGoods(id)->quality, id); });
  return goods;
}

}  // namespace kx
