/*
 * Fills one row of chosen goods with picture, name, amount and total weight, and passes a press of
 * the delete button to the callback that came with the goods.
 */
#include "city/transport/PanelTransportGoodSelected.hpp"

#include "base/format.hpp"
#include "config/goods.hpp"

namespace kx {

COMPONENT(PanelTransportGoodSelected) {
  Bind<&Self::_picture, &Self::_lbName, &Self::_lbValue, &Self::_lbWeight, &Self::OnDelete>(type);
}

void PanelTransportGoodSelected::SetData(const path::Goods& goods, int32_t num, Callback<> onSelectedDelete) {
  _onSelectedDelete = std::move(onSelectedDelete);
  _picture->SetData(goods, 1, false);
  _lbName->SetText(goods.name);
  _lbValue->SetText(std::to_string(num));
  // The product is taken in double: a load factor of 0.5 for 300 goods gives 150.
  _lbWeight->SetText(Format("{0:N0}", double{goods.loadFactor} * num));
}

/// A copy is called, since the rows are filled anew meanwhile.
void PanelTransportGoodSelected::OnDelete() { Callback<>{_onSelectedDelete}(); }

}  // namespace kx
