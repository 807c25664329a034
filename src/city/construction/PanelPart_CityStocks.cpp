/*
 * Writes the money, steel, rubber and oil of a stock into four labels. Other goods in it have no
 * label here and are passed over.
 */
#include "city/construction/PanelPart_CityStocks.hpp"

#include "config/kinds.hpp"
#include "ui/UIManager.hpp"

namespace kx {

COMPONENT(PanelPart_CityStocks) { Bind<&Self::_lbMoney, &Self::_lbSteel, &Self::_lbRubber, &Self::_lboil>(type); }

void PanelPart_CityStocks::Show(const Stocks& held) {
  const auto show = [&](const Ref<Label>& label, int32_t goods) {
    // Goods that the stock has no entry for are shown as 0.
    const int32_t* amount = held.Find(goods);
    label->SetText(UIManager::ChangeNumToFormatText(amount ? *amount : 0));
  };
  show(_lbMoney, Good::MONEY);
  show(_lbSteel, Good::STEEL);
  show(_lbRubber, Good::RUBBER);
  show(_lboil, Good::OIL);
}

}  // namespace kx
