/*
 * Fills the places of a page with consecutive indices and hides the rest: from 12 with a count of
 * 3, places 0 to 2 get 12 to 14.
 */
#include "ui/lists/PanelPage.hpp"

namespace kx {

COMPONENT(PanelPage) {
  type.Extends<PanelItem>();
  Bind<&Self::_items>(type);
}

void PanelPage::SetData(int startIdx, int count, const FillDataHandler& onFillData) {
  for (int i = 0; i < Capacity(); ++i) {
    const Ref<Object> place = &_items[static_cast<size_t>(i)]->GetObject();
    place->SetActive(i < count);
    if (i < count) onFillData(place, startIdx + i);
  }
}

}  // namespace kx
