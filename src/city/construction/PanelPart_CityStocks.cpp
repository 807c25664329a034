#include "city/construction/PanelPart_CityStocks.hpp"

#include "ui/UIManager.hpp"

namespace kx {

COMPONENT(PanelPart_CityStocks) { Bind<&Self::_lbMoney, &Self::_lbSteel, &Self::_lbRubber, &Self::_lboil>(type); }

void PanelPart_CityStocks::Show(const Stocks& held) {
  const auto show = [&](const Ref<Label>& label, int32_t goods) {
    const int32_t* amount = held.Find(goods);
    label->SetText(UIManager::ChangeNumToFormatText(amount ? *amount : 0));
  };
  show(_lbMoney, STOCK_MONEY);
  show(_lbSteel, STOCK_STEEL);
  show(_lbRubber, STOCK_RUBBER);
  show(_lboil, STOCK_OIL);
}

}  // namespace kx
