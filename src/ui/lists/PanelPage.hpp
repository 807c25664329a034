#pragma once

#include <vector>

#include "ui/lists/PanelItem.hpp"
#include "ui/lists/PanelScrollView.hpp"

namespace kx {

/// A page with a fixed number of places, each a PanelItem of its template. Those without anything to show are hidden.
class PanelPage : public PanelItem {
  COMPONENT_CLASS(PanelPage);

 public:
  int Capacity() const { return static_cast<int>(_items.size()); }

  using PanelItem::SetData;
  /// Fills its places by the data from `startIdx` on.
  void SetData(int startIdx, int count, const FillDataHandler& onFillData);
  /// Gives each place one of the list.
  template <class List>
  void SetList(const List& list) {
    SetData(0, static_cast<int>(list.size()),
            [&](Ref<Object> place, int index) { place->Get<PanelItem>()->SetData(list[static_cast<size_t>(index)]); });
  }

 private:
  std::vector<Ref<PanelItem>> _items;
};

}  // namespace kx
