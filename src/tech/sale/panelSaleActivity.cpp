/*
 * Fills a list with the current sale offers, and does so again when OnTopAgain fires.
 */
#include "tech/sale/panelSaleActivity.hpp"

#include "tech/TechAndPolicyManager.hpp"
#include "tech/sale/SaleActivetyItem.hpp"
#include "ui/OnTopAgain.hpp"
#include "ui/UIManager.hpp"

namespace kx {

COMPONENT(panelSaleActivity) { Bind<&Self::_listView>(type); }

void panelSaleActivity::Wake() { OnTopAgain.Add(this, &Self::SetData); }

void panelSaleActivity::SetData() {
  // Kept in a member because fill reads the offers from there by row index, not from this call's
  // locals.
  _infos = TechAndPolicyManager::GetSaleActiveInfos();
  const auto fill = [this](Ref<Object> line, int index) {
    line->Get<SaleActivetyItem>()->SetData(_infos[static_cast<size_t>(index)]);
  };
  _listView->Init({}, static_cast<int>(_infos.size()), fill, false);
}

}  // namespace kx
